import { type GeomSegment, getIntersectPoints, joinOffsetSegments } from '../utility/GeomIntersect'
import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'

/** Inches: an arc with a smaller radius is a corner, and a smaller gap is no bend. */
const SMALL = 0.5
/** Inches: how exactly the last room inside of a bend is found. */
const PRECISION = 0.05

/**
 * The line that runs that far to the left of the axis. It cuts across the inside of a bend that is too
 * tight for it, and where it has no room at all, it lies as far out as there is some.
 */
export function lineBeside(axis: GeomPolyArc, offset: number): GeomPolyArc {
  let line = offset ? movedAside(axis, offset) : axis.clone()
  if (line) return line
  let [fits, fails] = [0, offset]
  while (Math.abs(fails - fits) > PRECISION) {
    const middle = (fits + fails) / 2
    const tried = movedAside(axis, middle)
    if (tried) [line, fits] = [tried, middle]
    else fails = middle
  }
  return line ?? axis.clone()
}

function movedAside(axis: GeomPolyArc, offset: number): GeomPolyArc | undefined {
  const sources = axis.arrSegments.filter((segment) => segment.getLength() > 0)
  const pieces = sources.flatMap((source, i) => movedSegment(source, i, offset) ?? [])
  const isLoop = axis.isClosed && sources.length > 1
  const line = new GeomPolyArc([], axis.isClosed)
  const gaps = new Set<GeomSegment>()
  for (const [i, piece] of pieces.entries()) {
    line.arrSegments.push(piece)
    const next = pieces[i + 1] ?? (isLoop && pieces[0])
    const source = sources[piece._sourceIdx!]
    const corner = next && joinOffsetSegments(piece, next, source, offset)
    if (!corner) continue
    const isNeighbour = next._sourceIdx === (piece._sourceIdx! + 1) % sources.length
    const isOuter = isNeighbour && turnBetween(source, sources[next._sourceIdx!]) * offset <= 0
    if (isOuter || piece.ptStop.distance(next.ptStart) < SMALL) line.arrSegments.push(corner)
    else gaps.add(piece)
  }
  for (const piece of gaps) if (!closeGap(line, piece, Math.abs(offset))) return undefined
  const hasRoom = (piece: GeomSegment) =>
    !isLoop || distanceTo(axis, piece.getMidPoint()) > Math.abs(offset) - SMALL
  return line.arrSegments.some(hasRoom) ? line : undefined
}

/** Nothing of an arc that would shrink past its centre. */
function movedSegment(source: GeomSegment, index: number, offset: number): GeomSegment | undefined {
  const piece = source.clone()
  piece._sourceIdx = index
  if (piece.declaredClass === 'kavri.GeomLine') piece.offsetNormal(offset)
  else {
    const growth = piece.sweepFlag ? -offset : offset
    if (piece.r + growth < SMALL) return undefined
    piece.inflate(growth)
  }
  return piece
}

/** Positive where the way turns left from one segment to the next. */
function turnBetween(a: GeomSegment, b: GeomSegment): number {
  const degrees = b.getAlignmentAtLength(0).rotateDeg - a.getAlignmentAtLength(a.getLength()).rotateDeg
  return Math.sin((degrees * Math.PI) / 180)
}

const distanceTo = (path: GeomPolyArc, point: GeomPoint) => path.getPointClosest(point)!.distance(point)

/** Joins the piece with what follows it inside of a bend; false when that leaves nothing of a loop. */
function closeGap(line: GeomPolyArc, piece: GeomSegment, reach: number): boolean {
  const pieces = line.arrSegments
  const at = pieces.indexOf(piece)
  const next = pieces[(at + 1) % pieces.length]
  // The cut at an earlier gap may have taken this one along.
  if (at < 0 || piece.ptStop.isEqual(next.ptStart) || cutAtCrossing(line, at)) return true
  if (line.isClosed) return false
  const [before, after] = [pieces.slice(0, at + 1), pieces.slice(at + 1)]
  const isStub = (side: GeomSegment[]) => new GeomPolyArc(side).getLength() < reach
  if (isStub(after)) line.arrSegments = before
  else if (isStub(before)) line.arrSegments = after
  else pieces.splice(at + 1, 0, new GeomLine(piece.ptStop, next.ptStart))
  return true
}

/** Cuts out what lies between the nearest two pieces that cross, one on each side of the gap. */
function cutAtCrossing(line: GeomPolyArc, gap: number): boolean {
  const pieces = line.arrSegments
  const pieceAt = (index: number) => (line.isClosed ? pieces.at(index % pieces.length) : pieces[index])
  for (let skipped = 0; skipped < pieces.length - (line.isClosed ? 2 : 1); skipped++)
    for (let first = gap - skipped; first <= gap; first++) {
      const [a, b] = [pieceAt(first), pieceAt(first + skipped + 1)]
      const crossings = a && b ? getIntersectPoints(a, b) : []
      if (!a || !b || !crossings.length) continue
      const along = (piece: GeomSegment, point: GeomPoint) => piece.getOffsetsToPoint(point).fromStart
      const crossing = crossings.reduce((best, one) => (along(a, one) > along(a, best) ? one : best))
      a.trim(0, a.getLength() - along(a, crossing))
      b.trim(along(b, crossing), 0)
      a.ptStop.setEqual(crossing)
      b.ptStart.setEqual(crossing)
      const between = Array.from({ length: skipped }, (_, i) => pieceAt(first + 1 + i))
      line.arrSegments = pieces.filter((piece) => !between.includes(piece))
      return true
    }
  return false
}
