import { Limits } from '../tenum'
import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { isCounterClockwise, lowest, toFixed } from '../utility/UtilityMath'
import { clamp, lineBeside, moved, type Offset, towards } from './lines'

/** Inches. The positive side is on the left of a segment; a side without a width has half of the whole. */
export interface CounterWidths {
  width?: number
  widthPos?: number
  widthNeg?: number
}

/** A corner that is cut or rounded. Its id is "p" or "n" for the side, and its number from the start. */
export interface CornerOption {
  cornerId: string
  setback: number
  rounded: boolean
}

/** A band along the points, with widths for each segment between two of them. */
export interface Counter {
  points: readonly GeomPoint[]
  widths: readonly CounterWidths[]
  corners: readonly CornerOption[]
}

export interface Corner {
  cornerId: string
  point: GeomPoint
}

/** Inches. Shorter segments have no edges. */
const SHORTEST = 1
const MAX_RADIUS = 1_000_000
const SNAP_DEGREES = 5

export function segmentsOf({ points }: Counter): GeomLine[] {
  return points.slice(1).map((point, i) => new GeomLine(points[i], point))
}

export function sidesOf({ widths }: Counter, index: number): { pos: number; neg: number } {
  const { width, widthPos, widthNeg } = widths[index] ?? {}
  const first = (...values: unknown[]) => values.find(Number.isFinite) as number
  const half = first(width, Limits.defaultCounterWidth) / 2
  return { pos: first(widthPos, half), neg: first(widthNeg, half) }
}

/** The edges on both sides, in the direction of the segments. */
export function edgesOf(counter: Counter): { pos: GeomLine[]; neg: GeomLine[] } {
  const segments = segmentsOf(counter)
  const reach = 10 * segments.reduce((sum, segment) => sum + segment.getLength(), 0)
  const side = (offsetOf: (index: number) => number) => {
    const edges = segments.flatMap((segment, i) =>
      segment.getLength() > SHORTEST ? lineBeside(segment, offsetOf(i)) : [],
    )
    edges.slice(1).forEach((next, i) => {
      const corner = edges[i].getPointInflateAndIntersect(next, reach)
      if (!corner) return
      edges[i].setStop(corner)
      next.setStart(corner)
    })
    return edges
  }
  return { pos: side((i) => sidesOf(counter, i).pos), neg: side((i) => -sidesOf(counter, i).neg) }
}

function cornersOf(counter: Counter): Corner[][] {
  return Object.entries(edgesOf(counter)).map(([side, edges]) => {
    const points = [...edges.map(({ ptStart }) => ptStart), ...edges.slice(-1).map(({ ptStop }) => ptStop)]
    return points.map((point, k) => ({ cornerId: `${side[0]}${k}`, point }))
  })
}

export function closestCorner(counter: Counter, to: GeomPoint): Corner | undefined {
  return lowest(cornersOf(counter).flat(), ({ point }) => point.distanceSquared(to))
}

/** Along the positive side and back along the other; empty without edges. */
export function counterPathData(counter: Counter): string {
  const [pos, neg] = cornersOf(counter)
  const ring = [...pos, ...neg.reverse()]
  const items = ring.map(({ cornerId, point }, i) => {
    const option = counter.corners.find((one) => one.cornerId === cornerId)
    const [before, after] = [ring.at(i - 1)!.point, ring[(i + 1) % ring.length].point]
    return `${i ? 'L' : 'M'}${option ? cutCorner(before, point, after, option) : point}`
  })
  return items.length ? `${items.join(' ')} Z` : ''
}

/** Path data from the point where the cut begins. */
function cutCorner(before: GeomPoint, corner: GeomPoint, after: GeomPoint, option: CornerOption): string {
  const room = Math.min(corner.distance(before), corner.distance(after)) / 2
  const setback = clamp(option.setback || 0, 0, room)
  const [from, to] = [towards(corner, before, setback), towards(corner, after, setback)]
  const halfAngle = corner.AngleBetween(before, after) / 2
  if (!option.rounded || !setback || halfAngle >= Math.PI / 2) return `${from} L${to}`
  const r = toFixed(Math.min(setback * Math.tan(halfAngle), MAX_RADIUS), 8)
  return `${from} A${r},${r} 0 0,${isCounterClockwise(before, corner, after) ? 1 : 0} ${to}`
}

/** The point turned about the vertex in steps, against the reference or else against the axes. */
export function snapDirection(point: GeomPoint, vertex: GeomPoint, reference?: GeomPoint): GeomPoint {
  const snapped = point.clone()
  if (reference?.isNotEqual(vertex)) snapped.snapToAngle(reference, vertex, SNAP_DEGREES)
  else snapped.snapToAxisAlignedAngle(vertex, SNAP_DEGREES)
  return snapped
}

/** The middles of the two edges of a segment. */
export function edgeMiddles(counter: Counter, index: number): { pos: GeomPoint; neg: GeomPoint } {
  const segment = segmentsOf(counter)[index]
  const { pos, neg } = sidesOf(counter, index)
  const middle = segment.getMidPoint()
  return { pos: segment.pointOffsetNormal(middle, pos), neg: segment.pointOffsetNormal(middle, -neg) }
}

function withWidths(counter: Counter, index: number, widths: CounterWidths): Counter {
  const all = segmentsOf(counter).map((_, i) => counter.widths[i] ?? { width: Limits.defaultCounterWidth })
  return { ...counter, widths: all.with(index, widths) }
}

/** One edge of a segment is dragged; the other stays. */
export function dragEdge(counter: Counter, index: number, side: 'pos' | 'neg', offset: Offset): Counter {
  const other = side === 'pos' ? 'neg' : 'pos'
  const middles = edgeMiddles(counter, index)
  const asked = middles[other].distance(moved(middles[side], offset))
  const own = clamp(asked, Limits.minCounterWidth, Limits.maxCounterWidth) - sidesOf(counter, index)[other]
  const widths = side === 'pos' ? { widthPos: own } : { widthNeg: own }
  return withWidths(counter, index, { ...counter.widths[index], ...widths })
}

/** Moves the segment midway between its edges; its neighbours meet it there. */
export function recenterSegment(counter: Counter, index: number): Counter {
  const segments = segmentsOf(counter)
  const { pos, neg } = sidesOf(counter, index)
  const axis = lineBeside(segments[index], (pos - neg) / 2)
  const meet = (neighbour?: GeomLine) =>
    neighbour && axis.getPointInflateAndIntersect(neighbour, 10 * axis.getLength())
  const ends = [meet(segments[index - 1]) ?? axis.ptStart, meet(segments[index + 1]) ?? axis.ptStop]
  const points = counter.points.toSpliced(index, 2, ...ends)
  return { ...withWidths(counter, index, { width: pos + neg }), points }
}

/** Stretches a segment at one end; all that lies beyond that end moves along. */
export function stretchSegment(counter: Counter, index: number, atStart: boolean, offset: Offset): Counter {
  const segment = segmentsOf(counter)[index]
  if (atStart) segment.reverse()
  const { fromStart } = segment.getOffsetsToPoint(moved(segment.ptStop, offset))
  const move = segment.getPointAtLength(Math.max(fromStart, 2 * SHORTEST)).subtract(segment.ptStop)
  const points = counter.points.map((point, k) => (k <= index === atStart ? moved(point, move) : point))
  return { ...counter, points }
}

/** The widths, and the lengths of the edges `gap` outside them; each has the room for its label on its left. */
export function counterDimensions(counter: Counter, gap: number): GeomLine[] {
  const widths = segmentsOf(counter).map((segment, i) => {
    const { pos, neg } = sidesOf(counter, i)
    const at = segment.getPointAtPercent(1 / 3)
    return new GeomLine(segment.pointOffsetNormal(at, -neg), segment.pointOffsetNormal(at, pos))
  })
  const { pos, neg } = edgesOf(counter)
  return [...widths, ...[...neg.map((edge) => edge.reverse()), ...pos].map((edge) => lineBeside(edge, gap))]
}
