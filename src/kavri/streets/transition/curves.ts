import { GeomArc } from '../../utility/GeomArc'
import type { GeomSegment } from '../../utility/GeomIntersect'
import { GeomLine } from '../../utility/GeomLine'
import { GeomOffsetArc } from '../../utility/GeomOffsetArc'
import { GeomPoint } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { GeomVector } from '../../utility/GeomVector'
import type { PathInfo } from './records'

/** The last piece of a street's stripe before the transition. */
export interface StripeEnd {
  /** Runs as its street does. */
  segment: GeomSegment
  /** The transition is at the start of the segment. */
  atStart: boolean
}

/** Directions that differ by less, in radians, are the same. */
const PARALLEL = 1e-6
/** Inches by which a stripe may miss a straight line. */
const IN_LINE = 0.01
/** Inches. Arcs of a larger radius are drawn straight. */
const LARGEST_RADIUS = 200_000
/** Inches: stripes that lie less than this to the side of the middle run straight across. */
const LEAST_SHIFT = 24
const CURVE_START = 0.2

const pointOf = ({ segment, atStart }: StripeEnd) =>
  atStart ? segment.getPointStart() : segment.getPointStop()

/** The unit direction that leads out of the street into the transition. */
function directionOf({ segment, atStart }: StripeEnd): GeomVector {
  const { rotateDeg } = segment.getAlignmentAtLength(atStart ? 0 : segment.getLength())
  const angle = (rotateDeg * Math.PI) / 180 + (atStart ? Math.PI : 0)
  return new GeomVector(Math.cos(angle), Math.sin(angle))
}

/** Two arcs that leave both stripes in their directions and meet smoothly; a line between stripes in line. */
export function twoArcs(from: StripeEnd, to: StripeEnd): GeomPolyArc {
  const [start, stop] = [pointOf(from), pointOf(to)]
  const [out, back] = [directionOf(from), directionOf(to)]
  const across = start.getVector(stop)
  const turn = out.cross(back)
  const isParallel = Math.abs(turn) < PARALLEL
  if (isParallel && Math.abs(across.cross(back)) < IN_LINE)
    return new GeomPolyArc([new GeomLine(start, stop)])
  const ahead = isParallel ? Number.NaN : across.cross(back) / turn
  const joint =
    ahead >= 0 && ahead <= across.magnitude()
      ? jointInCorner(start, along(start, out, ahead), stop)
      : jointOfBend(start, out, stop, back)
  const last = arcToward(stop, back, joint)
  last.reverse()
  return new GeomPolyArc([arcToward(start, out, joint), last])
}

const along = ({ x, y }: GeomPoint, { vx, vy }: GeomVector, distance: number) =>
  new GeomPoint(x + distance * vx, y + distance * vy)

/** Where the stripes would meet in a corner: the centre of the circle that touches the triangle's sides. */
function jointInCorner(start: GeomPoint, corner: GeomPoint, stop: GeomPoint): GeomPoint {
  const [a, b, c] = [corner.distance(stop), start.distance(stop), start.distance(corner)]
  const sum = a + b + c
  return new GeomPoint(
    (a * start.x + b * corner.x + c * stop.x) / sum,
    (a * start.y + b * corner.y + c * stop.y) / sum,
  )
}

/** Elsewhere: the middle between two points equally far ahead of both stripes, that far from each other. */
function jointOfBend(start: GeomPoint, out: GeomVector, stop: GeomPoint, back: GeomVector): GeomPoint {
  const across = start.getVector(stop)
  // across - d * (out - back) must be 2 * d long.
  const ahead = out.subtract(back)
  const [a, b, c] = [4 - ahead.square(), 2 * across.dot(ahead), -across.square()]
  const inLine = b > 0 ? -c / b : across.magnitude()
  const distance = a < PARALLEL ? inLine : (Math.sqrt(b * b - 4 * a * c) - b) / (2 * a)
  return along(start, out, distance).MidPoint(along(stop, back, distance))
}

function arcToward(from: GeomPoint, direction: GeomVector, to: GeomPoint): GeomSegment {
  const chord = from.getVector(to)
  const aside = direction.cross(chord)
  const r = chord.square() / (2 * Math.abs(aside))
  if (!(r <= LARGEST_RADIUS)) return new GeomLine(from, to)
  const largeArcFlag = direction.dot(chord) < 0
  return new GeomArc({ ptStart: from, ptStop: to, r, largeArcFlag, sweepFlag: aside > 0 })
}

/** Runs along the core, and crosses from one side of it to the other where the stripes lie on both sides. */
export function offsetPath(
  core: GeomPolyArc,
  from: StripeEnd,
  to: StripeEnd,
  last?: PathInfo | null,
): { path: GeomPolyArc; pathInfo: PathInfo | null } {
  const [start, stop] = [pointOf(from), pointOf(to)]
  const shift = shiftBetween(start, stop, to)
  if (!shift) return { path: withEnds(core, start, stop), pathInfo: null }
  const axis = withEnds(core, moveAside(from, shift), moveAside(to, shift))
  const offsetArc = new GeomOffsetArc(
    axis.arrSegments,
    axis.getLength() / 2,
    undefined,
    last?.transitionPercentFromStart ?? 0.5,
    shift,
    last?.curveStartOffset ?? CURVE_START,
  )
  offsetArc.calculateOffsetPath()
  offsetArc.arrAxisSegments = withEnds(
    new GeomPolyArc(offsetArc.arrAxisSegments),
    movedBy(axis.getPointStart()!, offsetArc.getPointStart()!, start),
    movedBy(axis.getPointStop()!, offsetArc.getPointStop()!, stop),
  ).arrSegments
  offsetArc.calculateOffsetPath()
  const { curveStartOffset, stopOffset, transitionPercentFromStart } = offsetArc
  const axisPath = new GeomPolyArc(offsetArc.arrAxisSegments).getSvgPathData()
  return {
    path: withEnds(offsetArc.getGeomPolyArc(), start, stop),
    pathInfo: { curveStartOffset, stopOffset, transitionPercentFromStart, axisPath },
  }
}

/** Inches from the middle between the stripes to each of them, across the stop street. */
function shiftBetween(start: GeomPoint, stop: GeomPoint, { segment, atStart }: StripeEnd): number {
  const chord = new GeomLine(segment.ptStart, segment.ptStop)
  const { normal } = chord.getOffsetsToPoint(start.MidPoint(stop))
  return Math.abs(normal) < LEAST_SHIFT ? 0 : atStart ? -normal : normal
}

function moveAside(end: StripeEnd, distance: number): GeomPoint {
  const { segment, atStart } = end
  const chord = new GeomLine(segment.ptStart, segment.ptStop)
  return chord.pointOffsetNormal(pointOf(end), atStart ? -distance : distance)
}

function movedBy(point: GeomPoint, from: GeomPoint, to: GeomPoint): GeomPoint {
  return new GeomPoint(point.x + to.x - from.x, point.y + to.y - from.y)
}

/** A copy between other points; its arcs keep their bend. */
export function withEnds(path: GeomPolyArc, start: GeomPoint, stop: GeomPoint): GeomPolyArc {
  const copy = path.clone()
  const [first, last] = [copy.arrSegments[0], copy.arrSegments.at(-1)]
  if (first?.ptStart.isNotEqual(start)) first.setStart(start)
  if (last?.ptStop.isNotEqual(stop)) last.setStop(stop)
  return copy
}
