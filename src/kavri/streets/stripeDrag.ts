import { stripePattern } from '../tenum'
import type { GeomSegment } from '../utility/GeomIntersect'
import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'
import { movedBreak } from './GeomStripe/movedBreak'
import { createPattern } from './patternSections'
import { copyOf, type Editable, type StripeRecord, type StripeSection } from './records'
import {
  type BayEnd,
  type BayFields,
  bayPath,
  forgetClosedBays,
  hasBay,
  isStopBayInStartFields,
  NO_BAY,
  readBay,
  writeBay,
} from './turnBay'

/** Where a new bay crosses from one side of its segment to the other, and how. */
const NEW_BAY: Readonly<Record<BayEnd, BayFields>> = {
  Start: { trRadius: 30, trLen: 1.33, trPct: 0.66, trCurveOffset: 0.2 },
  Stop: { trRadius: 30, trLen: 1.33, trPct: 0.33, trCurveOffset: 0.2 },
}

export type Move = readonly [dx: number, dy: number]

// All drags answer the record as it is after the move; `before` is that from the start of the drag.

/** Pulls an end of the stripe sideways: a turn bay opens, changes or closes. */
export function draggedEnd(before: StripeRecord, end: BayEnd, move: Move): Editable<StripeRecord> {
  const stripe = copyOf(before)
  const line = readPolyArc((before.axis ?? before.primary).profile)
  const segment = line.arrSegments.at(end === 'Start' ? 0 : -1)
  if (!segment) return stripe
  const multiSegment = line.arrSegments.length > 1
  const atEnd = end === 'Stop'
  const slot: BayEnd = multiSegment ? end : 'Start'
  const fields = before.axis
    ? readBay(before, slot)
    : { ...NEW_BAY[end], stopOffset: before[`stopOffset${slot}`] }
  // A line of one segment has one bay: that of the other end makes way.
  if (!multiSegment && hasBay(before, 'Start') && isStopBayInStartFields(before) !== atEnd) {
    Object.assign(fields, { stopOffset: 0, trPct: NEW_BAY[end].trPct })
    delete stripe.axis
  }
  const sign = atEnd ? 1 : -1
  // On a street that was shortened, the bay is narrower than its record says.
  const offset = bayPath(segment, fields).stopOffset
  const from = segment.getAlignmentAtLength(atEnd ? segment.getLength() : 0, sign * offset).ptAlign
  const stopOffset = offset + (sign * sidewaysMove(segment, from, move)) / 2
  const path = bayPath(segment, { ...fields, stopOffset, arcOffset: sign * stopOffset })
  if (path.stopOffset === 0) {
    writeBay(stripe, slot, NO_BAY)
    forgetClosedBays(stripe)
    return stripe
  }
  stripe.axis ??= { profile: stripe.primary.profile, patterns: newBaySections(atEnd) }
  writeBay(stripe, slot, {
    arcOffset: sign * path.stopOffset,
    stopOffset: path.stopOffset,
    trLen: path.transitionLengthFactor,
    trPct: path.transitionPercentFromStart,
    trRadius: path.transitionRadius,
    trCurveOffset: path.curveStartOffset,
  })
  return stripe
}

/** Inches to the left of the segment. */
function sidewaysMove(segment: GeomSegment, from: GeomPoint, [dx, dy]: Move): number {
  const to = from.clone()
  to.offset(dx, dy)
  if (segment.declaredClass === 'kavri.GeomLine')
    return segment.getOffsetsToPoint(to).normal - segment.getOffsetsToPoint(from).normal
  const inward = segment.center.distance(from) - segment.center.distance(to)
  return segment.sweepFlag ? inward : -inward
}

/** The undisplaced line is painted up to the bay; what the bay's line covers isn't. */
function newBaySections(atEnd: boolean): Editable<StripeSection>[] {
  const painted = createPattern(stripePattern.singleSolid)
  const covered = { ...createPattern(stripePattern.invisible), paintable: false }
  return atEnd ? [covered, painted] : [painted, covered]
}

function bayOf(stripe: StripeRecord, slot: BayEnd) {
  const segment = readPolyArc(stripe.axis?.profile ?? '').arrSegments.at(slot === 'Start' ? 0 : -1)
  if (!segment) return undefined
  const fields = readBay(stripe, slot)
  const path = bayPath(segment, fields)
  const [axis] = path.arrAxisSegments
  const fractionAfter = (fraction: number, [dx, dy]: Move) => {
    const point = axis.getPointAtLength(axis.getLength() * fraction)
    point.offset(dx, dy)
    return axis.getOffsetsToPoint(point).fromStartPercent
  }
  return { segment, fields, path, fractionAfter }
}

/** Moves the place where a bay crosses from one side to the other. */
export function draggedTransition(before: StripeRecord, slot: BayEnd, move: Move): Editable<StripeRecord> {
  const stripe = copyOf(before)
  const bay = bayOf(before, slot)
  if (!bay) return stripe
  const trPct = bay.fractionAfter(bay.path.transitionPercentFromStart, move)
  const path = bayPath(bay.segment, { ...bay.fields, trPct }, bay.path.smallestShare)
  writeBay(stripe, slot, {
    trLen: path.transitionLengthFactor,
    trPct: path.transitionPercentFromStart,
    trRadius: path.transitionRadius,
    trCurveOffset: path.curveStartOffset,
  })
  return stripe
}

/** Changes how long the curve of a bay is. */
export function draggedCurve(before: StripeRecord, slot: BayEnd, move: Move): Editable<StripeRecord> {
  const stripe = copyOf(before)
  const bay = bayOf(before, slot)
  if (!bay) return stripe
  const sign = isAtStart(before, slot) ? -1 : 1
  const { transitionPercentFromStart: middle, curveStartOffset: half } = bay.path
  const trCurveOffset = sign * (bay.fractionAfter(middle + sign * half, move) - middle)
  const path = bayPath(bay.segment, { ...bay.fields, trCurveOffset }, bay.path.smallestShare)
  writeBay(stripe, slot, {
    trLen: path.transitionLengthFactor,
    trRadius: path.transitionRadius,
    trCurveOffset: path.curveStartOffset,
  })
  return stripe
}

export const isAtStart = (stripe: StripeRecord, slot: BayEnd) =>
  slot === 'Start' && !isStopBayInStartFields(stripe)

/** Moves the start of a section; `final` on the last step of the drag. */
export function draggedBreak(
  before: StripeRecord,
  part: 'primary' | 'axis',
  index: number,
  [dx, dy]: Move,
  final: boolean,
): Editable<StripeRecord> {
  const stripe = copyOf(before)
  const line = stripe[part]
  const section = line?.patterns[index]
  if (!line || !section) return stripe
  const path = readPolyArc(line.profile)
  const point = path.getPointAtLength(path.getLength() * section.startPct)
  point.offset(dx, dy)
  const fraction = path.getOffsetsToPoint(point)?.fromStartPercent ?? section.startPct
  line.patterns = movedBreak(line.patterns, index, fraction, final)
  return stripe
}
