import type { GeomLine } from '../../utility/GeomLine'
import type { PointLike } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'

/** The piece from one point of the path to another: on a loop the way in which the path runs. */
export function pieceBetween(path: GeomPolyArc, a: PointLike, b: PointLike): GeomPolyArc | undefined {
  if (!path.isClosed) return path.cutBetweenPoints(a, b)
  const from = path.getOffsetsToPoint(a)?.fromStart ?? 0
  const to = path.getOffsetsToPoint(b)?.fromStart ?? 0
  if (from <= to) return path.stretch(from, to)
  const piece = path.stretch(from, path.getLength())
  piece.arrSegments.push(...path.stretch(0, to).arrSegments)
  return piece
}

export function pathOf(line: GeomLine): GeomPolyArc {
  return new GeomPolyArc([line])
}

/** Where the edge crosses the path, as a distance along it; without a crossing where it comes nearest. */
export function crossingAt(path: GeomPolyArc, edge: GeomPolyArc): number {
  const [crossing] = path.getIntersection(edge)
  if (crossing) return crossing.offset0
  const offset = path.getOffsetsToPoint(edge.getMidPoint())?.fromStart ?? 0
  return Math.min(Math.max(offset, 0), path.getLength())
}

/** The distance as one on the first round of a loop. */
export function onLoop(distance: number, length: number): number {
  return length > 0 ? ((distance % length) + length) % length : distance
}
