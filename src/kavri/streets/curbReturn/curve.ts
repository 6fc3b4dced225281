import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { isClockwise, isCounterClockwise } from '../../utility/UtilityMath'
import type { CurbReturn, StreetNet } from '../engine/net'
import { besideSetback, type Corner, cornerOf, isBeyondApex, type Side, setbackPoint } from './corner'

/** How much nearer the centre may be to one end of an arc than to the other. */
const CENTER_TOLERANCE = 4

/** Draws the curb line anew; a corner without its streets keeps the one that it has. */
export function computeRenderPath(net: StreetNet, curbReturn: CurbReturn): void {
  const corner = cornerOf(net, curbReturn)
  if (corner) curbReturn.curve = curveOf(corner)
}

/** Path data of the curb line: an arc where one fits both stripes, else a curve that leaves them smoothly. */
export function curveOf(corner: Corner): string {
  const { apex, sides, strokeWidth } = corner
  const [start, stop] = sides.map(setbackPoint)
  const isEven = Math.abs(apex.distance(start) - apex.distance(stop)) < strokeWidth / 4
  const center = isEven && getPointArcCenter(corner)
  if (!center) return `M${start} Q${tangentCrossing(corner)} ${stop}`
  const r = center.distance(start)
  const sweepFlag = isCounterClockwise(start, apex, stop) ? 1 : 0
  return `M${start} A${r} ${r} 0 0 ${sweepFlag} ${stop}`
}

/** Where the stripes would meet if they went straight on from the setbacks: the apex, unless they bend. */
function tangentCrossing(corner: Corner): GeomPoint {
  const { apex } = corner
  const [one, other] = getStripeNormalSegments(corner).map((normal) => tangentToward(apex, normal))
  return one.getPointIntersect(other) ?? apex
}

function tangentToward(apex: GeomPoint, { ptStart, ptStop }: GeomLine): GeomLine {
  const tangent = new GeomLine(ptStart, ptStop)
  tangent.rotateDeg(90, ptStart)
  const { fromStart } = tangent.getOffsetsToPoint(apex)
  return new GeomLine(ptStart, tangent.getPointAtLength(3 * fromStart))
}

/** Centre of the arc that touches both stripes at the setback points, if there is one. */
function getPointArcCenter(corner: Corner): GeomPoint | undefined {
  const [one, other] = getStripeNormalSegments(corner)
  const center = one.getPointIntersect(other)
  if (!center) return undefined
  const difference = center.distance(one.ptStart) - center.distance(other.ptStart)
  return Math.abs(difference) < CENTER_TOLERANCE ? center : undefined
}

/** From the setback points into the corner, at right angles to the stripes. */
export function getStripeNormalSegments({ apex, sides }: Corner): [GeomLine, GeomLine] {
  const [one, other] = sides.map(setbackPoint)
  const length = one.distanceSquared(other)
  const toLeft = isClockwise(apex, one, other) ? -length : length
  return [normal(sides[0], toLeft), normal(sides[1], -toLeft)]
}

/** `toLeft` is the length to the left of the way from the apex to the setback. */
function normal(side: Side, toLeft: number): GeomLine {
  const aside = isBeyondApex(side.record) ? toLeft : -toLeft
  return new GeomLine(setbackPoint(side), besideSetback(side, aside))
}
