import { getIntersectPoints } from './GeomIntersect'
import { GeomLine } from './GeomLine'
import type { PointLike } from './GeomPoint'
import type { GeomPolyArc } from './GeomPolyArc'

/** Pieces and gaps shorter than this are rounding. */
const SLIVER = 1e-9

export interface Edges {
  left: number
  top: number
  right: number
  bottom: number
}

/** A stretch of a path, as distances from its start. */
interface Stretch {
  from: number
  to: number
}

/** The pieces of the path inside the rectangle; the path itself when nothing is cut off. */
export function cropPath(path: GeomPolyArc, rect: Edges): GeomPolyArc[] {
  const length = path.getLength()
  const inside = stretchesInside(path, rect)
  const pieces = inside.map(({ from, to }) => path.stretch(from, to))
  const keepsStart = inside.length > 0 && inside[0].from <= SLIVER
  const keepsStop = inside.length > 0 && inside[inside.length - 1].to >= length - SLIVER
  if (pieces.length === 1 && keepsStart && keepsStop) return [path]
  if (pieces.length > 1 && keepsStart && keepsStop && isLoop(path)) pieces.at(-1)!.append(pieces.shift()!)
  return pieces
}

function isLoop(path: GeomPolyArc): boolean {
  const stop = path.getPointStop()
  return path.isClosed || Boolean(stop && path.getPointStart()?.isEqual(stop))
}

/** Cuts every segment where it meets the frame, and joins the cuts whose middle is inside. */
function stretchesInside(path: GeomPolyArc, rect: Edges): Stretch[] {
  const frame = frameOf(rect)
  const result: Stretch[] = []
  let before = 0
  for (const segment of path.arrSegments) {
    const length = segment.getLength()
    const crossings = frame
      .flatMap((side) => getIntersectPoints(segment, side))
      .map((point) => segment.getOffsetsToPoint(point).fromStart)
    let from = 0
    for (const to of [...crossings, length].sort((a, b) => a - b)) {
      if (to - from <= SLIVER) continue
      if (isInside(segment.getPointAtLength((from + to) / 2), rect)) keep(result, before + from, before + to)
      from = to
    }
    before += length
  }
  return result
}

function keep(stretches: Stretch[], from: number, to: number): void {
  const last = stretches.at(-1)
  if (last && from - last.to <= SLIVER) last.to = to
  else stretches.push({ from, to })
}

function isInside({ x, y }: PointLike, { left, top, right, bottom }: Edges): boolean {
  return left <= x && x <= right && bottom <= y && y <= top
}

function frameOf({ left, top, right, bottom }: Edges): GeomLine[] {
  const corners = [
    { x: left, y: top },
    { x: right, y: top },
    { x: right, y: bottom },
    { x: left, y: bottom },
  ]
  return corners.map((corner, i) => new GeomLine(corner, corners[(i + 1) % 4]))
}
