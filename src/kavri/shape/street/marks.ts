import { areasOf, isRegion, isStripe } from '../../streets/components'
import { directionOf, runsForward } from '../../streets/directions'
import { patternIsDouble, sectionStop } from '../../streets/patternSections'
import type { IntersectionAreaRecord, RegionRecord, StripeLine, StripeRecord } from '../../streets/records'
import {
  agentName,
  Color,
  customColor,
  type DirectionOfTravel,
  kvrMeta,
  role,
  svgAttr,
  terminatorStyle,
  terminatorType,
} from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { parseToGeomPoint } from '../../utility/Utility'
import { createSvgElement } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import type { Axial } from '../axial'
import { createWrapper } from '../create/axial'
import type { DragHandleDef } from '../DragHandleDef'
import { writeAttributes } from '../elements'
import { dimensionLineBeside, px } from './common'
import { StreetHighlights } from './highlights'

/** Device pixels: where an arrow begins and how long it is, its line and its head. */
const ARROW = { start: 10, length: 70, line: 3, head: 12 }
/** By how many device pixels the band under a selected stripe is wider than the stripe. */
const STRIPE_MARGIN = 12
/** Stroke widths that the two lines of a double stripe take up. */
const DOUBLE = 2.5
/** Inches by which the band in place of a hidden street is narrower. */
const HIDDEN_MARGIN = 8

/** What shows that the street, or a part of it, is selected. */
export abstract class StreetMarks extends StreetHighlights {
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
    const area = areasOf(record ? [record] : [])[0]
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

  private markArea(marks: SVGElement, area: IntersectionAreaRecord): void {
    const [start, stop] = [area.border1, area.border2].map((line) => readPolyArc(line ?? ''))
    const corners = [start.getPointStart(), start.getPointStop(), stop.getPointStop(), stop.getPointStart()]
    if (corners.some((corner) => !corner)) return
    const outline = createPath(`M${corners.join('L')}Z`)
    writeAttributes(outline, { fill: Color.gray, [svgAttr.fillOpacity]: 0.4, [svgAttr.strokeOpacity]: 0 })
    marks.append(outline)
    if (area.suppressStripes) this.appendStripeSetbackDimensionLines(marks, area)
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
  getDirectionOfTravelForRegion(normal: number, direction: DirectionOfTravel): boolean | undefined {
    return runsForward(normal, direction)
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
    return (isDouble ? DOUBLE * width : width) + STRIPE_MARGIN * Math.max(1, px(1))
  }

  /** How far the end of a stripe has been pulled to the side. */
  private appendTurnbayDimensionLine(marks: SVGElement, { ptHandle, ptAxisRef }: DragHandleDef): void {
    const [end, reference] = [parseToGeomPoint(ptHandle), parseToGeomPoint(ptAxisRef)]
    if (!end || !reference) return
    const line = dimensionLineBeside(end, reference, this.getAxisPath().getMidPoint())
    if (line) marks.append(line)
  }
}

function createPath(d: string): SVGElement {
  const path = createSvgElement('path', null, agentName.polyArc)
  writeAttributes(path, { d, fill: 'none' })
  return path
}

function createBand(d: string, width: number, style: Record<string, string | number>): SVGElement {
  const band = createPath(d)
  writeAttributes(band, {
    [svgAttr.strokeWidth]: width,
    [svgAttr.strokeDashArray]: 'none',
    [svgAttr.strokeLineCap]: 'butt',
    ...style,
  })
  return band
}

/** Under the whole line, or one section of it. */
export function createSectionBand(line: StripeLine, index: number | undefined, width: number): SVGElement {
  const { profile, patterns } = line
  const path = readPolyArc(profile)
  const length = path.getLength()
  const isWhole = index === undefined || patterns.length === 1 || !patterns[index]
  const d = isWhole
    ? profile
    : path.stretch(patterns[index].startPct * length, sectionStop(patterns, index) * length).getSvgPathData()
  return createBand(d, width, { stroke: customColor.streetStripeSelectionMarks })
}

/** Near the end where traffic comes from; nothing on a path that is too short. */
export function createDirectionArrow(pathData: string, isForward: boolean): SVGElement | undefined {
  const path = readPolyArc(pathData)
  const length = path.getLength()
  const [near, far] = [px(ARROW.start), Math.min(length, px(ARROW.start + ARROW.length))]
  const stretch = isForward ? path.stretch(near, far) : path.stretch(length - far, length - near)
  if (near >= far || !stretch.arrSegments.length) return undefined
  const arrow = createWrapper(createPath(stretch.getSvgPathData()))
  agentOf<Axial>(arrow).configureZoomAwareArrow(
    ARROW.line,
    isForward ? terminatorType.stopOnly : terminatorType.startOnly,
    terminatorStyle.arrowSimple,
    ARROW.head,
    customColor.streetDirectionArrow,
  )
  agentOf<Axial>(arrow).refreshNonCoreElements()
  return arrow
}
