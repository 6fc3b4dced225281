/*
 * Works out the places at which a stripe can be grabbed, each with the line it moves along. Both
 * ends always get a handle once the profiles have segments; open bays add two each, and breaks
 * between paintable sections add one. Nothing is changed here: the positions come from the same
 * bay fields and fractions that the drags in `stripeDrag` start from, so the two have to agree.
 */
import { HandleBehavior, Limits } from '../tenum'
import { GeomLine } from '../utility/GeomLine'
import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { isPaintable } from './patternSections'
import type { StripeRecord } from './records'
import { isAtStart } from './stripeDrag'
import { type BayEnd, bayPath, hasBay, readBay } from './turnBay'

/** A place by which a stripe is changed. */
export interface StripeHandle {
  behavior: (typeof HandleBehavior)[keyof typeof HandleBehavior]
  point: GeomPoint
  /** Degrees. */
  rotation?: number
  /** Path data of the line on which the handle moves. */
  constraint: string
  /** The bay, 1 at the start fields and 2 at the stop fields, or the section. */
  index?: number
  part?: 'primary' | 'axis'
  /** For the ends: where the undisplaced line ends. */
  axisEnd?: GeomPoint
}

/** `laneWidth` limits how far the ends can be pulled. */
export function stripeHandles(stripe: StripeRecord, laneWidth: number): StripeHandle[] {
  const axis = readPolyArc((stripe.axis ?? stripe.primary).profile)
  const primary = readPolyArc(stripe.primary.profile)
  // The helpers below take the first and last segment and the end points for granted, so a line
  // without segments has to stop here.
  if (!axis.arrSegments.length || !primary.arrSegments.length) return []
  const reach = Limits.turnBayMaxSizeFactor * laneWidth
  return [
    endHandle('Start', primary, axis, reach),
    endHandle('Stop', primary, axis, reach),
    ...(['Start', 'Stop'] as const).flatMap((slot) => bayHandles(stripe, axis, slot)),
    ...breakHandles(stripe, 'primary'),
    ...breakHandles(stripe, 'axis'),
  ]
}

function endHandle(end: BayEnd, primary: GeomPolyArc, axis: GeomPolyArc, reach: number): StripeHandle {
  const isStart = end === 'Start'
  const at = isStart ? 0 : axis.getLength()
  // Measured from the undisplaced line, so the range stays put while the end is pulled: with lanes
  // of 144 in it is 576 to either side.
  const beside = (normal: number) => axis.getAlignmentAtLength(at, normal)!.ptAlign
  const point = isStart ? primary.getPointStart()! : primary.getPointStop()!
  const [tangent] = primary.getTangentsAtPoints([point])
  return {
    behavior: HandleBehavior[`offsetArcPath${end}`],
    point,
    axisEnd: beside(0),
    rotation: -(tangent + 90),
    constraint: new GeomLine(beside(reach), beside(-reach)).getSvgPathData(),
  }
}

function bayHandles(stripe: StripeRecord, line: GeomPolyArc, slot: BayEnd): StripeHandle[] {
  if (!stripe.axis || !hasBay(stripe, slot)) return []
  // On a line of one segment both slots would pick the same segment; its single bay is in the
  // start fields and so gets index 1, even at the stop end.
  const path = bayPath(line.arrSegments.at(slot === 'Start' ? 0 : -1)!, readBay(stripe, slot))
  const [axis] = path.arrAxisSegments
  // The curve's grip lies on the side of the middle that faces the bay's own end: at 0.66 − 0.2 =
  // 0.46 for a bay at the start, at 0.33 + 0.2 = 0.53 for one at the stop.
  const sign = isAtStart(stripe, slot) ? -1 : 1
  const at = (fraction: number, normal = 0) => axis.getAlignmentAtLength(axis.getLength() * fraction, normal)
  const { transitionPercentFromStart: middle, curveStartOffset: half, stopOffset } = path
  const crossing = at(middle)
  const index = slot === 'Start' ? 1 : 2
  return [
    {
      behavior: HandleBehavior.offsetArcPathTransition,
      index,
      point: crossing.ptAlign,
      rotation: -crossing.rotateDeg,
      constraint: axis.getSvgPathData(),
    },
    {
      behavior: HandleBehavior.offsetArcTransitionRadius,
      index,
      point: at(middle + sign * half, sign * stopOffset).ptAlign,
      constraint: path.getSvgPathData(),
    },
  ]
}

/** One between any two sections that can be painted. */
function breakHandles(stripe: StripeRecord, part: 'primary' | 'axis'): StripeHandle[] {
  const line = stripe[part]
  if (!line) return []
  const path = readPolyArc(line.profile)
  const length = path.getLength()
  return line.patterns.flatMap((section, index) => {
    // The first section has none before it and so gets no handle: its start is the start of the
    // line, not a break.
    const before = line.patterns[index - 1]
    const place = before && path.getAlignmentAtLength(length * section.startPct)
    if (!place || !isPaintable(before) || !isPaintable(section)) return []
    return {
      behavior: HandleBehavior.patternBreak,
      index,
      part,
      point: place.ptAlign,
      rotation: -place.rotateDeg,
      constraint: line.profile,
    }
  })
}
