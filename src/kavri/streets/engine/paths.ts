import type { GeomSegment } from '../../utility/GeomIntersect'
import type { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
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

/** The piece between two distances, the smaller one first; beyond its ends the path goes on as it was. */
export function pieceOf(path: GeomPolyArc, from: number, to: number): GeomPolyArc {
  const length = path.getLength()
  const piece = path.stretch(from, to)
  const goOn = (segment: GeomSegment, a: number, b: number) => {
    const copy = segment.clone()
    copy.ptStart = pointOnPath(path, a)
    copy.ptStop = pointOnPath(path, b)
    if (copy.declaredClass === 'kavri.GeomArc') copy.largeArcFlag = b - a > Math.PI * copy.r
    return copy
  }
  if (from < 0) piece.arrSegments.unshift(goOn(path.arrSegments[0], from, Math.min(to, 0)))
  if (to > length) piece.arrSegments.push(goOn(path.arrSegments.at(-1)!, Math.max(from, length), to))
  return piece
}

export function pathOf(line: GeomLine): GeomPolyArc {
  return new GeomPolyArc([line])
}

/** The distance as one on the first round of a loop. */
export function onLoop(distance: number, length: number): number {
  const rest = distance % length || 0
  return rest < 0 ? rest + length : rest
}

/** On a loop `to` as the distance that lies about that many rounds ahead of `from`; elsewhere as it is. */
export function aheadOf(path: GeomPolyArc, from: number, to: number, rounds: number): number {
  const length = path.getLength()
  return path.isClosed ? to + length * Math.round(rounds - (to - from) / length) : to
}

/** On a loop any distance is a point of it; elsewhere the path goes on beyond its ends as it was. */
export function pointOnPath(path: GeomPolyArc, distance: number, toLeft = 0): GeomPoint {
  const at = path.isClosed ? onLoop(distance, path.getLength()) : distance
  return path.getAlignmentAtLength(at, toLeft)?.ptAlign ?? path.getPointAtLength(at)
}
