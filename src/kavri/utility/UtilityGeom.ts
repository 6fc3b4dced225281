import { GeomArc } from './GeomArc'
import type { GeomSegment } from './GeomIntersect'
import { GeomLine } from './GeomLine'
import { readSegments } from './GeomPath'
import { GeomPoint, type PointLike } from './GeomPoint'
import { GeomPolyArc } from './GeomPolyArc'
import { isClockwise } from './UtilityMath'

export {
  createTransitionArc,
  getCircleIntersections,
  getCirclePointsArcIntersectingArc,
  getCirclePointsArcIntersectingLine,
  getIntersectPoints,
  getPointsArcIntersectingArc,
  getPointsArcIntersectingLine,
} from './GeomIntersect'

/** An ellipse is drawn with this many arcs in each quadrant. */
const ARCS_IN_QUADRANT = 8
/** Arcs of a larger radius are drawn straight. */
const MAX_ELLIPSE_RADIUS = 1_000_000

/** Straight segments from point to point. */
export function createGeomPolyArcFromPoints(points: readonly PointLike[]): GeomPolyArc {
  return new GeomPolyArc(points.slice(1).map((point, i) => new GeomLine(points[i], point)))
}

/** The segments of path data, as the caller's own. */
export function getGeomSegments(pathData: string | null | undefined, reversed = false): GeomSegment[] {
  const path = new GeomPolyArc(pathData ? readSegments(pathData) : [])
  if (reversed) path.reverse()
  return path.arrSegments
}

/** A circle as four arcs, counter-clockwise from its leftmost point. */
export function getCircleSegments(center: PointLike, r: number): GeomArc[] {
  const vertices = [0, 90, 180, 270, 0].map((degrees) => {
    const point = new GeomPoint(center.x - r, center.y)
    point.rotateDeg(degrees, center)
    return point
  })
  return vertices.slice(1).map((ptStop, i) => smallArc(vertices[i], ptStop, r))
}

function smallArc(ptStart: PointLike, ptStop: PointLike, r: number): GeomArc {
  return new GeomArc({ ptStart, ptStop, r, largeArcFlag: false, sweepFlag: true })
}

/** An ellipse as 32 arcs, counter-clockwise from the end of its first half axis. */
export function getEllipseSegments(center: PointLike, a: number, b: number, rotationDeg = 0): GeomSegment[] {
  const quadrant = getQuadrantSegments(a, b)
  const half = [...quadrant, ...mirroredBack(quadrant, (segment) => segment.flipHorizontal(0))]
  const segments = [...half, ...mirroredBack(half, (segment) => segment.flipVertical(0))]
  for (const { ptStart, ptStop } of segments) {
    for (const point of [ptStart, ptStop]) {
      point.offset(center.x, center.y)
      point.rotateDeg(rotationDeg, center)
    }
  }
  return segments
}

/** The way back along the mirror image. */
function mirroredBack(
  segments: readonly GeomSegment[],
  mirror: (segment: GeomSegment) => void,
): GeomSegment[] {
  return segments.toReversed().map((segment) => {
    const copy = segment.clone()
    mirror(copy)
    copy.reverse()
    return copy
  })
}

/** From (a, 0) to (0, b), in steps of equal change of curvature. */
function getQuadrantSegments(a: number, b: number): GeomSegment[] {
  const points = getQuadrantPoints(a, b === a ? b + 0.0001 : b)
  const last = points.length - 1
  const before = { x: points[1].x, y: -points[1].y }
  const after = { x: -points[last - 1].x, y: points[last - 1].y }
  return points.slice(1).map((point, k) => {
    const through = k === last - 1 ? after : k === 0 ? before : points[k - 1]
    const r = getRadiusThrough(through, points[k], point)
    return r > 0 && r <= MAX_ELLIPSE_RADIUS ? smallArc(points[k], point, r) : new GeomLine(points[k], point)
  })
}

function getQuadrantPoints(a: number, b: number): PointLike[] {
  const points: PointLike[] = [{ x: a, y: 0 }]
  for (let k = 1; k < ARCS_IN_QUADRANT; k++) {
    const part = k / ARCS_IN_QUADRANT
    const curvature = (1 - part) * (a / b ** 2) + part * (b / a ** 2)
    const h = ((a * b) / curvature) ** (2 / 3)
    const square = b ** 2 - a ** 2
    points.push({
      x: a * Math.sqrt(Math.abs((h - a ** 2) / square)),
      y: b * Math.sqrt(Math.abs((h - b ** 2) / square)),
    })
  }
  return [...points, { x: 0, y: b }]
}

/** Radius of the circle through three points; 0 when they lie in a line. */
function getRadiusThrough(p: PointLike, q: PointLike, s: PointLike): number {
  const area = Math.abs((q.x - p.x) * (s.y - p.y) - (q.y - p.y) * (s.x - p.x))
  const sides = [
    Math.hypot(q.x - p.x, q.y - p.y),
    Math.hypot(s.x - q.x, s.y - q.y),
    Math.hypot(p.x - s.x, p.y - s.y),
  ]
  return area ? (sides[0] * sides[1] * sides[2]) / (2 * area) : 0
}

/**
 * The three points of the small square that marks a right angle, moved into the inner corner of two
 * legs of some width. `out` receives the vertex moved in the same way.
 */
export function getRightAngleIndicatorPoints(
  size: number,
  vertex: GeomPoint,
  point1: GeomPoint,
  width1: number,
  point2: GeomPoint,
  width2: number,
  out?: GeomPoint,
): GeomPoint[] {
  const leg1 = new GeomLine(vertex, point1)
  const leg2 = new GeomLine(vertex, point2)
  const side = isClockwise(point1, vertex, point2) ? size : -size
  const corner = leg1.getAlignmentAtLength(size, side).ptAlign
  const shift1 = leg1.getPointAtLength(width2 / 2).subtract(vertex)
  const shift2 = leg2.getPointAtLength(width1 / 2).subtract(vertex)
  const points = [leg1.getPointAtLength(size), corner, leg2.getPointAtLength(size)]
  out?.setEqual(vertex)
  for (const point of out ? [...points, out] : points) {
    point.offset(shift1.cx + shift2.cx, shift1.cy + shift2.cy)
  }
  return points
}
