import { isRegion, isStripe } from '../../../streets/components'
import { directionOf, runsForward } from '../../../streets/directions'
import { patternIsDouble } from '../../../streets/patternSections'
import type { RegionRecord, StripeLine, StripeRecord } from '../../../streets/records'
import { Color, kvrMeta, role, svgAttr } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { parseToGeomPoint } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import { dimensionLineBeside } from '../common'
import {
  bandWidthUnder,
  createBand,
  createDirectionArrow,
  createPath,
  createSectionBand,
} from '../common/marks'
import { StreetSelected } from './selected'

/** Stroke widths that the two lines of a double stripe take up. */
const DOUBLE = 2.5
/** Inches by which the band in place of a hidden street is narrower. */
const HIDDEN_MARGIN = 8

/** What shows that the street, or a part of it, is selected. */
export abstract class StreetMarks extends StreetSelected {
  isHidden(): boolean {
    return this.node.hasAttribute(svgAttr.opacity) && Number(this.node.getAttribute(svgAttr.opacity)) === 0
  }

  override getDragMarksShape(): SVGElement | undefined {
    return this.getSelectionMarksShape()
  }
  override getSelectionMarksShape(): SVGElement | undefined {
    if (this.node.getAttribute(svgAttr.display) === 'none') return undefined
    const marks = createSvgElement('g')
    const axis = this.getAxisPath().getSvgPathData()
    if (axis && this.isHidden()) {
      const band = { stroke: Color.lightGray, [svgAttr.strokeOpacity]: 0.8 }
      marks.append(createBand(axis, this.getStreetWidth() - HIDDEN_MARGIN, band))
    }
    if (axis) marks.append(createPath(axis))
    if (this.hasOffsetProfile() && !this.isAxisDragged()) marks.append(this.createAxisMarks())
    const record = this.selectedRecord()
    const area = this.findArea(record?.key)
    if (area) this.markArea(marks, area)
    else if (isRegion(record)) this.markRegion(marks, record)
    else if (isStripe(record)) this.markStripe(marks, record)
    for (const handle of this.getDragHandleDefs()) this.appendTurnbayDimensionLine(marks, handle)
    const text = !this.isHidden() && this.hasTextContent() && this.getTextAgent()?.getSelectionMarksShape()
    if (text) marks.append(text)
    return marks
  }

  /** Of an offset axis: what it runs beside. */
  private createAxisMarks(): SVGElement {
    const marks = this.axisAgent.getSelectionMarksShape()!
    marks.removeAttribute('class')
    agentOf(marks).removeStrokeAttributes()
    return marks
  }
  protected isAxisDragged(): boolean {
    return this.getMetadata(kvrMeta.editorEvent) === role.axis
  }

  private markRegion(marks: SVGElement, region: RegionRecord): void {
    if (!region.profile) return
    marks.append(
      createBand(region.profile, region.width, { stroke: Color.gray, [svgAttr.strokeOpacity]: 0.6 }),
    )
    this.addDirectionOfTravelSelectionMarkShape(region, marks)
  }
  /** Inches from the border of the directions to the region's centre line, positive to the left. */
  getNormalFromTravelDirBorderForRegion(key: number): number {
    const region = this._getComponentItem(key)
    const start = isRegion(region) && readPolyArc(region.profile).getPointStart()
    const border = readPolyArc(this.getMetadata<string>(kvrMeta.travelDirBorder) ?? '')
    return (start && border.getOffsetsToPoint(start)?.normal) || 0
  }
  /** An arrow where traffic enters the region; none where it has no direction or no room. */
  private addDirectionOfTravelSelectionMarkShape(region: RegionRecord, marks: SVGElement): void {
    const normal = this.getNormalFromTravelDirBorderForRegion(region.key)
    const isForward = runsForward(normal, directionOf(region))
    const arrow = isForward !== undefined && createDirectionArrow(region.profile, isForward)
    if (arrow) marks.append(arrow)
  }

  private markStripe(marks: SVGElement, { key, primary, axis }: StripeRecord): void {
    const stripe = this.getComponentByKey(key)
    if (!stripe) return
    const group = createSvgElement('g')
    const width = this.getStripeSelectionMarkWidth(stripe, primary)
    const number = this.idSelectedSubComponent
    const count = primary.patterns.length
    if (number === undefined || number < count) group.append(createSectionBand(primary, number, width))
    if (axis && (number === undefined || number >= count))
      group.append(createSectionBand(axis, number === undefined ? undefined : number - count, width))
    const agent = agentOf(stripe)
    const copy = agent.clone()
    writeAttributes(copy, {
      stroke: agent.getEffectiveAttribute('stroke'),
      [svgAttr.strokeWidth]: agent.getEffectiveAttribute(svgAttr.strokeWidth),
      [svgAttr.strokeDashArray]: 'none',
    })
    group.append(copy)
    marks.append(group)
  }
  getStripeSelectionMarkWidth(stripe: SVGElement, { patterns }: Pick<StripeLine, 'patterns'>): number {
    const width = Number(agentOf(stripe).getEffectiveAttribute(svgAttr.strokeWidth)) || 0
    const isDouble = patterns.some(({ pattern }) => patternIsDouble(pattern))
    return bandWidthUnder(isDouble ? DOUBLE * width : width)
  }

  /** How far the end of a stripe has been pulled to the side. */
  private appendTurnbayDimensionLine(marks: SVGElement, { ptHandle, ptAxisRef }: DragHandleDef): void {
    const [end, reference] = [parseToGeomPoint(ptHandle), parseToGeomPoint(ptAxisRef)]
    if (!end || !reference) return
    const line = dimensionLineBeside(end, reference, this.getAxisPath().getMidPoint())
    if (line) marks.append(line)
  }
}
