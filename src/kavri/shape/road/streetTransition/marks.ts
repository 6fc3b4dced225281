/*
 * Builds the SVG group that marks what is selected in a transition. The selected key is looked up
 * among the stripes and lanes of the section first, then among the areas; with no selection the
 * axis is drawn instead. A lane is shaded and gets an arrow for its direction of travel, which is
 * placed by measuring the lane between its two stripes. A stripe gets a band with a solid copy of
 * itself on top.
 */
import { isTransitionStripe, runsWith } from '../../../streets/transition/lookup'
import type { TransitionRegion, TransitionStripe } from '../../../streets/transition/records'
import type { DirectionOfTravel } from '../../../tenum'
import { Color, svgAttr } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { UserSettings } from '../../../utility/UserSettings'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { writeAttributes } from '../../elements'
import { px } from '../common'
import { bandWidthUnder, createDirectionArrow, createPath, createSectionBand } from '../common/marks'
import { markArea } from '../common/setbacks'
import type { StreetTransition } from '.'

export const standardDirection = () => UserSettings.getSetting('dirOfTravel') as DirectionOfTravel
/** Device pixels from the end of a lane in which the arrow of its direction lies. */
const ARROW = { from: 10, to: 80 }

/** Inches: where a lane is narrower than this, the arrow moves to its other end. */
const NARROW = 24

export function selectionMarksOf(transition: StreetTransition): SVGElement {
  const marks = createSvgElement('g')
  const key = transition.idSelectedComponent
  // Compared with undefined, so that a key of 0 would still count as a selection.
  if (key === undefined) {
    marks.append(createPath(transition.getAxisPath().getSvgPathData()))
    return marks
  }
  const record = transition.getSection().find((one) => one.key === key)
  const area = transition.findArea(key)
  if (isTransitionStripe(record)) markStripe(transition, marks, record)
  else if (record) markRegion(transition, marks, record)
  else if (area) markArea(transition, marks, area)
  return marks
}

function markRegion(transition: StreetTransition, marks: SVGElement, region: TransitionRegion): void {
  const style = { fill: Color.gray, stroke: Color.gray, opacity: 0.6, [svgAttr.strokeOpacity]: 0.6 }
  if (region.path) marks.append(createPath(region.path, style))
  const isForward = runsWith(region, standardDirection())
  const [left, right] = [region.stripe1, region.stripe2].map((key) =>
    readPolyArc(transition.getStripePathDataPrimary(key) ?? ''),
  )
  // False means traffic against the path, so undefined alone, a lane without a direction, leaves
  // the arrow out.
  const line = isForward === undefined ? undefined : arrowLine(left, right, isForward)
  const arrow = line && createDirectionArrow(line, isForward!)
  if (arrow) marks.append(arrow)
}

function markStripe(
  transition: StreetTransition,
  marks: SVGElement,
  { key, primary }: TransitionStripe,
): void {
  const stripe = transition.getComponentByKey(key)
  if (!stripe) return
  const agent = agentOf(stripe)
  const width = Number(agent.getEffectiveAttribute(svgAttr.strokeWidth)) || 0
  const band = bandWidthUnder(width)
  const copy = agent.clone()
  // The colour is written on the copy itself, so it doesn't depend on the group it is put in, and
  // a dashed stripe shows as an unbroken line.
  writeAttributes(copy, {
    stroke: agent.getEffectiveAttribute(svgAttr.stroke),
    [svgAttr.strokeDashArray]: 'none',
  })
  const group = createSvgElement('g')
  // SVG paints in document order, so the band has to come before the copy to lie beneath it.
  group.append(createSectionBand(primary, transition.idSelectedSubComponent, band), copy)
  marks.append(group)
}

/** Path data: in the middle of the lane, near the end where traffic enters, unless that is narrow. */
function arrowLine(left: GeomPolyArc, right: GeomPolyArc, isForward: boolean): string | undefined {
  const [start, stop] = [0, 1].map((end) => middleAt(left, right, end ? right.getLength() : 0))
  const length = right.getLength()
  const [near, far] = [px(ARROW.from), px(ARROW.to)]
  // A lane must hold the line and its offset together, which also keeps `from` below from going
  // negative.
  if (!start || !stop || length < near + far) return undefined
  const [entry, exit] = isForward ? [start.width, stop.width] : [stop.width, start.width]
  // Going forward, a lane 12 wide at its start and 144 at its stop gives true !== true, so the
  // arrow moves to the stop. With a length of 300, `near` 10 and `far` 80, its line then runs from
  // 210 to 290.
  const atStart = isForward !== (entry < NARROW && exit > entry)
  // The arrow itself keeps off the end where its line begins.
  const offset = atStart === isForward ? 0 : near
  const from = atStart ? offset : length - far - offset
  const [a, b] = [middleAt(left, right, from), middleAt(left, right, from + far)]
  return a && b && `M${a.point} L${b.point}`
}

/**
 * Measures from whichever end is closer, so that the two points stay opposite each other at both
 * ends although the stripes differ in length. With right 100 and left 120 long, `at` 90 is 10 from
 * the stop, which gives 90 on the right and 110 on the left.
 */
function middleAt(left: GeomPolyArc, right: GeomPolyArc, at: number) {
  const fromStop = right.getLength() - at
  const isNearStart = at <= fromStop
  const [a, b] = [left, right].map((path) =>
    path.getPointAtLength(isNearStart ? at : path.getLength() - fromStop),
  )
  return Number.isNaN(a.x) || Number.isNaN(b.x) ? undefined : { point: a.MidPoint(b), width: a.distance(b) }
}
