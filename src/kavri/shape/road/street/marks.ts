/*
 * Builds the SVG group that marks a selected street: its axis, the selected area, region or
 * stripe, dimension lines for pulled stripe ends, and the text. One entry function makes the group
 * and passes it to helpers, which append to it or leave it alone when they lack data. Later marks
 * paint over earlier ones, so the order of the calls matters.
 */
import { isRegion, isStripe } from '../../../streets/components'
import { directionOf, runsForward } from '../../../streets/directions'
import type { RegionRecord, StripeRecord } from '../../../streets/records'
import { Color, svgAttr } from '../../../tenum'
import { parseToGeomPoint } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import { dimensionLineBeside } from '../common'
import { createBand, createDirectionArrow, createPath, createSectionBand } from '../common/marks'
import { markArea } from '../common/setbacks'
import type { Street } from '.'

/** Inches by which the band in place of a hidden street is narrower. */
const HIDDEN_MARGIN = 8

export function selectionMarksOf(street: Street): SVGElement | undefined {
  if (street.node.getAttribute(svgAttr.display) === 'none') return undefined
  const marks = createSvgElement('g')
  const axis = street.getAxisPath().getSvgPathData()
  // This is a different state from display none above: such a street still gets marks, with a
  // translucent band in its place. A street 40 wide gets a band of 32.
  if (axis && street.isHidden()) {
    const band = { stroke: Color.lightGray, [svgAttr.strokeOpacity]: 0.8 }
    marks.append(createBand(axis, street.getStreetWidth() - HIDDEN_MARGIN, band))
  }
  if (axis) marks.append(createPath(axis))
  if (street.hasOffsetProfile() && !street.isAxisDragged()) marks.append(createAxisMarks(street))
  const record = street.selectedRecord()
  const area = street.findArea(record?.key)
  // An area found under the selected key wins over the record's own kind, so at most one of these
  // three marks is drawn. With nothing selected the key is undefined.
  if (area) markArea(street, marks, area)
  else if (isRegion(record)) markRegion(street, marks, record)
  else if (isStripe(record)) markStripe(street, marks, record)
  // This runs whatever is selected; handles without both points add nothing.
  for (const handle of street.getDragHandleDefs()) appendTurnbayDimensionLine(street, marks, handle)
  const text =
    !street.isHidden() && street.hasTextContent() && street.getTextAgent()?.getSelectionMarksShape()
  if (text) marks.append(text)
  return marks
}

/** Of an offset axis: what it runs beside. */
function createAxisMarks(street: Street): SVGElement {
  const marks = street.axisAgent.getSelectionMarksShape()!
  marks.removeAttribute('class')
  agentOf(marks).removeStrokeAttributes()
  return marks
}

function markRegion(street: Street, marks: SVGElement, region: RegionRecord): void {
  if (!region.profile) return
  marks.append(createBand(region.profile, region.width, { stroke: Color.gray, [svgAttr.strokeOpacity]: 0.6 }))
  addDirectionOfTravelSelectionMarkShape(street, region, marks)
}

/** An arrow where traffic enters the region; none where it has no direction or no room. */
function addDirectionOfTravelSelectionMarkShape(
  street: Street,
  region: RegionRecord,
  marks: SVGElement,
): void {
  const normal = street.getNormalFromTravelDirBorderForRegion(region.key)
  const isForward = runsForward(normal, directionOf(region))
  // The comparison must be with undefined, because false is a real direction and still needs its
  // arrow.
  const arrow = isForward !== undefined && createDirectionArrow(region.profile, isForward)
  if (arrow) marks.append(arrow)
}

function markStripe(street: Street, marks: SVGElement, { key, primary, axis }: StripeRecord): void {
  const stripe = street.getComponentByKey(key)
  if (!stripe) return
  const group = createSvgElement('g')
  const width = street.getStripeSelectionMarkWidth(stripe, primary)
  const number = street.idSelectedSubComponent
  const count = primary.patterns.length
  // Sections are numbered through the primary patterns first and then on into the axis. With 2
  // primary patterns, number 1 is the second primary section and number 3 is axis section 1. With
  // no number, both bands are made without a section.
  if (number === undefined || number < count) group.append(createSectionBand(primary, number, width))
  if (axis && (number === undefined || number >= count))
    group.append(createSectionBand(axis, number === undefined ? undefined : number - count, width))
  const agent = agentOf(stripe)
  const copy = agent.clone()
  // The stroke values are read from the drawn stripe and written on the copy, which sits in
  // another group and could inherit different ones there. Dashes are turned off so that the
  // outline is solid.
  writeAttributes(copy, {
    stroke: agent.getEffectiveAttribute('stroke'),
    [svgAttr.strokeWidth]: agent.getEffectiveAttribute(svgAttr.strokeWidth),
    [svgAttr.strokeDashArray]: 'none',
  })
  group.append(copy)
  marks.append(group)
}

/** How far the end of a stripe has been pulled to the side. */
function appendTurnbayDimensionLine(
  street: Street,
  marks: SVGElement,
  { ptHandle, ptAxisRef }: DragHandleDef,
): void {
  const [end, reference] = [parseToGeomPoint(ptHandle), parseToGeomPoint(ptAxisRef)]
  // A handle may lack either point, and without both there is no distance to show.
  if (!end || !reference) return
  const line = dimensionLineBeside(end, reference, street.getAxisPath().getMidPoint())
  if (line) marks.append(line)
}
