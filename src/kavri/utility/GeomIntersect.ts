import { kavri } from '../kavri'
import type { GeomArc } from './GeomArc'
import type { GeomLine } from './GeomLine'
import { GeomPoint, type PointLike } from './GeomPoint'

export type GeomSegment = GeomLine | GeomArc

const NONE: readonly GeomPoint[] = []

/** How far a crossing of a lengthened line may lie from the line itself. */
const NEAR_LINE = 0.01
/** Offset segments whose ends are nearer than this are joined half-way. */
const SMALL_GAP = 0.1

/** All crossing points, the ends of lines included. */
export function getIntersectPoints(a: GeomSegment, b: GeomSegment): readonly GeomPoint[] {
  if (a.declaredClass === 'kavri.GeomLine') {
    if (b.declaredClass === 'kavri.GeomArc') return getPointsArcIntersectingLine(b, a, 0)
    const point = a.getPointIntersect(b)
    return point ? [point] : NONE
  }
  return b.declaredClass === 'kavri.GeomLine'
    ? getPointsArcIntersectingLine(a, b, 0)
    : getPointsArcIntersectingArc(a, b)
}

/** Where the whole circles of two arcs cross: none or two points. */
export function getCirclePointsArcIntersectingArc(a: GeomArc, b: GeomArc): readonly GeomPoint[] {
  const [larger, smaller] = a.r >= b.r ? [a, b] : [b, a]
  const from = smaller.center
  const to = larger.center
  const distance = from.distance(to)
  const r = smaller.r
  if (distance === 0 || r === 0 || distance >= r + larger.r) return NONE
  const along = (distance * distance + r * r - larger.r * larger.r) / (2 * distance)
  if (!(Math.abs(along) <= r)) return NONE
  const across = Math.sqrt((r - along) * (r + along))
  return besideLine(from, to, distance, along, across)
}

/** The two points that lie `along` from the start toward the end and `across` to the left and to the right. */
function besideLine(
  from: PointLike,
  to: PointLike,
  distance: number,
  along: number,
  across: number,
): [GeomPoint, GeomPoint] {
  const ux = (to.x - from.x) / distance
  const uy = (to.y - from.y) / distance
  const x = from.x + along * ux
  const y = from.y + along * uy
  return [new GeomPoint(x - across * uy, y + across * ux), new GeomPoint(x + across * uy, y - across * ux)]
}

export function getPointsArcIntersectingArc(a: GeomArc, b: GeomArc): readonly GeomPoint[] {
  if (!a.meetsBoxOf(b)) return NONE
  const points = getCirclePointsArcIntersectingArc(a, b)
  return points === NONE ? NONE : points.filter((point) => a.containsPoint(point) && b.containsPoint(point))
}

/** Where the arc's whole circle crosses the line, lengthened at both ends: the one nearer the line's stop first. */
export function getCirclePointsArcIntersectingLine(
  arc: GeomArc,
  line: GeomLine,
  lengthening: number,
): readonly GeomPoint[] {
  const { ptStart, ptStop } = line
  const length = line.getLength()
  if (!length) return NONE
  const ux = (ptStop.x - ptStart.x) / length
  const uy = (ptStop.y - ptStart.y) / length
  const center = arc.center
  const dx = center.x - ptStart.x
  const dy = center.y - ptStart.y
  const distance = Math.abs(dx * uy - dy * ux)
  if (!(distance <= arc.r)) return NONE
  const along = dx * ux + dy * uy
  const half = Math.sqrt((arc.r - distance) * (arc.r + distance))
  return [along + half, along - half]
    .filter((at) => at >= -lengthening && at <= length + lengthening)
    .map((at) => new GeomPoint(ptStart.x + at * ux, ptStart.y + at * uy))
}

export function getPointsArcIntersectingLine(
  arc: GeomArc,
  line: GeomLine,
  lengthening: number,
): readonly GeomPoint[] {
  if (!arc.meetsBoxOf(line)) return NONE
  const points = getCirclePointsArcIntersectingLine(arc, line, lengthening)
  if (points === NONE) return NONE
  return points.filter((point) => arc.containsPoint(point) && line.proximityTest(point, NEAR_LINE))
}

/** The two crossings of two circles: right, then left of the way from the first centre to the second. */
export function getCircleIntersections(
  center1: GeomPoint,
  radius1: number,
  center2: GeomPoint,
  radius2: number,
): [GeomPoint, GeomPoint] | undefined {
  const distance = center1.distance(center2)
  const meet = distance > 0 && distance <= radius1 + radius2 && distance >= Math.abs(radius1 - radius2)
  if (!meet) return undefined
  const along = (radius1 * radius1 - radius2 * radius2 + distance * distance) / (2 * distance)
  const across = Math.sqrt(Math.max(0, (radius1 - along) * (radius1 + along)))
  const [left, right] = besideLine(center1, center2, distance, along, across)
  return [right, left]
}

/** Rounds the outer corner between two segments that were moved sideways from `source` and what follows it. */
export function createTransitionArc(
  segment: GeomSegment,
  next: GeomSegment,
  source: GeomSegment,
  offset: number,
): GeomArc {
  return new kavri.GeomArc({
    ptStart: segment.ptStop,
    ptStop: next.ptStart,
    r: segment.ptStop.distance(source.ptStop),
    largeArcFlag: false,
    sweepFlag: offset < 0,
  })
}

/**
 * Makes two segments meet again after both were moved sideways: at their crossing, half-way over a
 * small gap, or by an arc around the corner, which is returned.
 */
export function joinOffsetSegments(
  segment: GeomSegment,
  next: GeomSegment,
  source: GeomSegment,
  offset: number,
): GeomArc | undefined {
  if (segment.ptStop.isEqual(next.ptStart)) return undefined
  const crossing = crossingAtCorner(segment, next, 3 * Math.abs(offset))
  if (crossing) {
    if (next.declaredClass === 'kavri.GeomArc') next.trim(next.getArcLengthToPoint(crossing), 0)
    if (segment.declaredClass === 'kavri.GeomArc') segment.trim(0, lengthFrom(segment, crossing))
    segment.ptStop.setEqual(crossing)
    next.ptStart.setEqual(crossing)
    return undefined
  }
  if (segment.ptStop.distance(next.ptStart) >= SMALL_GAP)
    return createTransitionArc(segment, next, source, offset)
  const middle = segment.ptStop.MidPoint(next.ptStart)
  segment.setStop(middle)
  next.setStart(middle)
  return undefined
}

function lengthFrom(arc: GeomArc, point: GeomPoint): number {
  return arc.getLength() - arc.getArcLengthToPoint(point)
}

/** Of several crossings the one nearest the corner, measured along an arc and no further than `reach`. */
function crossingAtCorner(segment: GeomSegment, next: GeomSegment, reach: number): GeomPoint | undefined {
  const points = getIntersectPoints(segment, next)
  if (segment.declaredClass === 'kavri.GeomLine' && next.declaredClass === 'kavri.GeomLine') return points[0]
  const toCorner = (point: GeomPoint) =>
    next.declaredClass === 'kavri.GeomArc'
      ? next.getArcLengthToPoint(point)
      : lengthFrom(segment as GeomArc, point)
  const near = points.filter((point) => toCorner(point) < reach)
  return near.length === 2 && toCorner(near[0]) < toCorner(near[1]) ? near[0] : near.at(-1)
}
