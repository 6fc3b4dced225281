import { GeomArc } from '../utility/GeomArc'
import {
  type GeomSegment,
  getCirclePointsArcIntersectingArc,
  getCirclePointsArcIntersectingLine,
} from '../utility/GeomIntersect'
import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { lowest } from '../utility/UtilityMath'

/** Inches: the width lies across the path of the stairs, the depth along it. */
export interface Treads {
  width: number
  depth: number
}

/** Stored points are rounded: a path that much too short still holds its last tread. */
const SLACK = 0.01

export function countTreads(length: number, depth: number): number {
  return Math.floor((length + SLACK) / depth)
}

/** The part of the path that whole treads fill. */
function flightOf(path: GeomPolyArc, { depth }: Treads): GeomSegment[] {
  const length = path.getLength()
  const filled = Math.min(length, countTreads(length, depth) * depth)
  return filled ? path.stretch(0, filled).arrSegments.filter((segment) => segment.getLength() > 0) : []
}

/** The lines between the treads, then the outline; empty for a path without length. */
export function stairsPathData(path: GeomPolyArc, treads: Treads): string {
  const length = path.getLength()
  if (!length) return ''
  const half = treads.width / 2
  const beside = (along: number, left: number) => path.getAlignmentAtLength(along, left)!.ptAlign
  const lines = Array.from({ length: Math.max(0, countTreads(length, treads.depth) - 1) }, (_, i) => {
    const along = (i + 1) * treads.depth
    return `M${beside(along, -half)} L${beside(along, half)}`
  })
  const flight = flightOf(path, treads)
  const [left, right] = [half, -half].map((distance) => borderOf(flight, distance, 10 * length))
  right.reverse()
  const draw = ({ arrSegments }: GeomPolyArc) => arrSegments.map((piece) => piece.getSegmentPathData())
  const across = `L${right.getPointStart() ?? beside(0, -half)}`
  return [...lines, `M${beside(0, half)}`, ...draw(left), across, ...draw(right), 'Z'].join(' ')
}

/** The shaft of the arrow that shows the way, on the right of the first flight. */
export function directionShaft(path: GeomPolyArc, treads: Treads): GeomSegment | undefined {
  const shaft = flightOf(path, treads)[0]?.clone()
  if (!shaft) return undefined
  const length = shaft.getLength()
  shaft.trim(0.1 * length, 0.6 * length)
  return shifted(shaft, -treads.width / 3)
}

/** Moved to its left; an arc keeps its centre. */
function shifted(segment: GeomSegment, distance: number): GeomSegment {
  const [ptStart, middle, ptStop] = [segment.ptStart, segment.getMidPoint(), segment.ptStop].map((point) =>
    segment.pointOffsetNormal(point, distance),
  )
  const r = segment instanceof GeomArc ? segment.center.distance(middle) : 0
  if (!r || segment instanceof GeomLine) return new GeomLine(ptStart, ptStop)
  return new GeomArc({ ptStart, ptStop, r, largeArcFlag: segment.largeArcFlag, sweepFlag: segment.sweepFlag })
}

function borderOf(flight: readonly GeomSegment[], distance: number, reach: number): GeomPolyArc {
  const pieces = flight.map((segment) => shifted(segment, distance))
  pieces.slice(1).forEach((next, i) => {
    const corner = cornerOf(pieces[i], next, reach)
    if (!corner) return
    pieces[i].ptStop = corner.clone()
    next.ptStart = corner.clone()
  })
  return new GeomPolyArc(pieces)
}

/** Where two pieces cross when they are continued; of two crossings the one at the end of the arc. */
function cornerOf(piece: GeomSegment, next: GeomSegment, reach: number): GeomPoint | undefined {
  if (next instanceof GeomLine) {
    if (piece instanceof GeomLine) return piece.getPointInflateAndIntersect(next, reach)
    return nearest(getCirclePointsArcIntersectingLine(piece, next, reach), piece.ptStop)
  }
  const crossings =
    piece instanceof GeomLine
      ? getCirclePointsArcIntersectingLine(next, piece, reach)
      : getCirclePointsArcIntersectingArc(piece, next)
  return nearest(crossings, next.ptStart)
}

function nearest(points: readonly GeomPoint[], to: GeomPoint): GeomPoint | undefined {
  return lowest(points, (point) => point.distance(to))
}
