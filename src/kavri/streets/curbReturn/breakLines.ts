import { streetBreakLineType } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { parseToGeomPoint } from '../../utility/Utility'
import { commonPoints } from '../engine/crossingPoints'
import type { BreakLineProposal, CurbReturn, NetStreet, NetStripe } from '../engine/net'
import { onLoop, pathOf } from '../engine/paths'
import type { CurbReturnStripeRecord } from '../records'
import { isBeyondApex } from './corner'

/** A curb return, one of its stripes, the other one, and where a line across the first may start. */
interface Start {
  curbReturn: CurbReturn
  own: CurbReturnStripeRecord
  cross: CurbReturnStripeRecord
  point: GeomPoint
}

/** Between two curb returns at the same side of one cross street that runs through. */
export function getBreakLineType1(
  street: NetStreet,
  one: CurbReturn,
  other: CurbReturn,
  setback: number,
): BreakLineProposal | undefined {
  const pair = findPair(one, other, setback, (a, b) => {
    const isThrough = a.cross.keyStreet === b.cross.keyStreet && a.cross.keyStripe === b.cross.keyStripe
    return isThrough && areOnStreet(street, a, b) && isBeyondApex(a.own) === isBeyondApex(b.own)
  })
  return pair && between(street, streetBreakLineType.opposingCurbReturnsTwoThroughStreets, ...pair)
}

/** Between two curb returns that face each other, whatever streets they lead to. */
export function getBreakLineType3(
  street: NetStreet,
  one: CurbReturn,
  other: CurbReturn,
  maxAxisDistance: number,
  setback: number,
): BreakLineProposal | undefined {
  const pair = findPair(
    one,
    other,
    setback,
    (a, b) =>
      areOnStreet(street, a, b) &&
      isBeyondApex(a.own) === isBeyondApex(b.own) &&
      axisDistance(street, a.point, b.point) <= maxAxisDistance,
  )
  return pair && between(street, streetBreakLineType.opposingCurbReturnsMidStreet, ...pair)
}

/**
 * Between a curb return of the street and one of a connected shape, on the other side of a street that
 * both meet. `isBackwards` says that the connected shape runs against the street.
 */
export function getBreakLineAlternateStreet(
  street: NetStreet,
  one: CurbReturn,
  other: CurbReturn,
  maxAxisDistance: number,
  setback: number,
  isBackwards: boolean,
): BreakLineProposal | undefined {
  const shareStripe = one.stripes.some((mine) => other.stripes.some((theirs) => isSameStripe(mine, theirs)))
  if (!shareStripe) return undefined
  const pair = findPair(
    one,
    other,
    setback,
    (a, b) =>
      a.own.keyStreet === street.key &&
      b.own.keyStreet !== a.cross.keyStreet &&
      (isBeyondApex(a.own) === isBeyondApex(b.own)) !== isBackwards &&
      axisDistance(street, a.point, b.point) <= maxAxisDistance,
  )
  if (!pair) return undefined
  const isFlipped = pair[0].own.keyStripe !== street.stripes[0]?.key
  return {
    ...between(street, streetBreakLineType.opposingCurbReturnsDifferentStreets, ...pair),
    isFlipped,
  }
}

/** From a curb return without a partner straight across to the opposite border. */
export function getBreakLineType4(
  street: NetStreet,
  curbReturn: CurbReturn,
  border: NetStripe,
  opposite: NetStripe,
  setback: number,
): BreakLineProposal | undefined {
  const start = startsOf(curbReturn, setback).find(
    ({ own }) => own.keyStreet === street.key && own.keyStripe === border.key,
  )
  if (!start) return undefined
  const { own, cross, point } = start
  const stop = acrossTo(opposite.path, street.axis, point)
  const closest = opposite.path.getPointClosest(curbReturn.apex)
  if (!stop || !closest) return undefined
  // Inside a sharp bend the apex may be nearest to the other leg of the border.
  const apex = closest.distance(stop) > street.width + setback ? stop : closest
  return {
    type: streetBreakLineType.unmatchedCurbReturnToOppositeSide,
    axisOffset: offsetOnAxis(street.axis, point, stop),
    closes: isBeyondApex(own),
    curbReturnKeys: [curbReturn.key, 0],
    points: [point, stop],
    stripeKeys: [own.keyStripe, opposite.key],
    crossStreetKeys: [cross.keyStreet, cross.keyStreet],
    isOverpass: own.isOverpass,
    isUnderpass: cross.isOverpass,
    apexes: [curbReturn.apex, apex],
  }
}

function between(street: NetStreet, type: BreakLineProposal['type'], one: Start, other: Start) {
  return {
    type,
    axisOffset: offsetOnAxis(street.axis, one.point, other.point),
    closes: isBeyondApex(one.own),
    curbReturnKeys: [one.curbReturn.key, other.curbReturn.key],
    points: [one.point, other.point],
    stripeKeys: [one.own.keyStripe, other.own.keyStripe],
    crossStreetKeys: [one.cross.keyStreet, other.cross.keyStreet],
    isOverpass: one.own.isOverpass,
    isUnderpass: one.cross.isOverpass,
    apexes: [one.curbReturn.apex, other.curbReturn.apex],
  } satisfies BreakLineProposal
}

function findPair(
  one: CurbReturn,
  other: CurbReturn,
  setback: number,
  fits: (one: Start, other: Start) => boolean,
): [Start, Start] | undefined {
  const others = startsOf(other, setback)
  for (const a of startsOf(one, setback)) {
    const b = others.find((start) => fits(a, start))
    if (b) return [a, b]
  }
  return undefined
}

/** A stripe without a setback has no start. */
function startsOf(curbReturn: CurbReturn, setback: number): Start[] {
  const { apex, stripes } = curbReturn
  if (stripes.length !== 2) return []
  return stripes.flatMap((own, i) => {
    const toward = parseToGeomPoint(own.ptSetback)
    if (!toward || own.apexOffset === own.setbackOffset) return []
    const point = apex.clone()
    point.offsetToward(toward, setback)
    return [{ curbReturn, own, cross: stripes[1 - i], point }]
  })
}

function areOnStreet({ key }: NetStreet, a: Start, b: Start): boolean {
  return a.own.keyStreet === key && b.own.keyStreet === key
}

function isSameStripe(a: CurbReturnStripeRecord, b: CurbReturnStripeRecord): boolean {
  return a.keyStreet === b.keyStreet && a.keyStripe === b.keyStripe
}

/** How far apart along the street two points lie: on a loop the shorter way. */
function axisDistance({ axis, isClosed }: NetStreet, a: GeomPoint, b: GeomPoint): number {
  const from = axis.getOffsetsToPoint(a)?.fromStart ?? Number.NaN
  const to = axis.getOffsetsToPoint(b)?.fromStart ?? Number.NaN
  const distance = Math.abs(from - to)
  if (!isClosed) return distance
  const rest = onLoop(distance, axis.getLength())
  return Math.min(rest, axis.getLength() - rest)
}

/** Where the line crosses the axis or, when that isn't at one point, passes nearest to it. */
function offsetOnAxis(axis: GeomPolyArc, from: GeomPoint, to: GeomPoint): number {
  const crossings = commonPoints(axis, pathOf(new GeomLine(from, to)))
  if (crossings.length === 1) return crossings[0].offset0
  const offset = axis.getOffsetsToPoint(from.MidPoint(to))?.fromStart ?? 0
  return Math.min(Math.max(offset, 0), axis.getLength())
}

function acrossTo(border: GeomPolyArc, axis: GeomPolyArc, point: GeomPoint): GeomPoint | null {
  const closest = border.getPointClosest(point)
  const middle = axis.getPointClosest(point)
  if (!closest || !middle) return null
  const line = new GeomLine(point, middle)
  line.inflate(point.distance(closest))
  const crossings = commonPoints(border, pathOf(line))
  return crossings.length === 1 ? crossings[0].pt : closest
}
