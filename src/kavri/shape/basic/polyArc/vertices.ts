import { arcOf } from '../../../utility/GeomPath'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import type { ArcItem, PathItem } from '../../../utility/pathData'

/** Item k of a path ends at vertex k; item 0 is the start. */
export type PathItems = PathItem[]

/** An arc of a larger radius is drawn straight. */
const MAX_RADIUS = 200_000

export function vertexAt(items: readonly PathItem[], k: number): GeomPoint | undefined {
  const item = items[k]
  return item && item.type !== 'Z' ? new GeomPoint(item.x, item.y) : undefined
}

export function lineTo({ x, y }: PointLike): PathItem {
  return { type: 'L', x, y }
}

export function arcTo({ x, y }: PointLike, fields: ArcShape): ArcItem {
  const { r, largeArcFlag, sweepFlag } = fields
  return { type: 'A', r1: r, r2: r, angle: 0, largeArcFlag, sweepFlag, x, y }
}

interface ArcShape {
  r: number
  largeArcFlag: boolean
  sweepFlag: boolean
}

/** Moves a vertex. The arcs on both sides of it keep their deflection. */
export function moveVertex(items: PathItems, k: number, target: PointLike): void {
  const before = vertexAt(items, k)
  const item = items[k]
  if (!before || item.type === 'Z') return
  if (item.type === 'A') {
    const arc = arcOf(vertexAt(items, k - 1)!, item)
    arc.setStop(target)
    items[k] = arcTo(arc.ptStop, arc)
  } else {
    items[k] = { ...item, x: target.x, y: target.y }
  }
  const next = items[k + 1]
  if (next?.type !== 'A') return
  const following = arcOf(before, next)
  following.setStart(vertexAt(items, k)!)
  items[k + 1] = arcTo(next, { ...next, r: following.r })
}

/** Moves a vertex and nothing else: arcs keep their radius. */
export function shiftVertex(items: PathItems, k: number, dx: number, dy: number): void {
  if (items[k]) items[k] = mapPoints(items[k], ({ x, y }) => ({ x: x + dx, y: y + dy }))
}

/** The item with its end, and the control points of a curve, in other places. */
export function mapPoints(item: PathItem, move: (point: PointLike) => PointLike): PathItem {
  if (item.type === 'Z') return item
  const { x, y } = move(item)
  if (item.type !== 'Q' && item.type !== 'C') return { ...item, x, y }
  const { x: x1, y: y1 } = move({ x: item.x1, y: item.y1 })
  if (item.type === 'Q') return { ...item, x, y, x1, y1 }
  const { x: x2, y: y2 } = move({ x: item.x2, y: item.y2 })
  return { ...item, x, y, x1, y1, x2, y2 }
}

/**
 * Drags the middle of a segment: a line becomes an arc, and an arc that comes nearer to its chord than
 * `flat`, or gets too large, becomes a line.
 */
export function bendSegment(items: PathItems, k: number, dx: number, dy: number, flat: number): void {
  const from = vertexAt(items, k - 1)
  const to = vertexAt(items, k)
  const item = items[k]
  if (!from || !to || (item.type !== 'L' && item.type !== 'A')) return
  const arc = arcOf(
    from,
    item.type === 'A' ? item : arcTo(to, { r: 0, largeArcFlag: false, sweepFlag: false }),
  )
  const middle = item.type === 'A' ? arc.getMidPoint() : from.MidPoint(to)
  middle.offset(dx, dy)
  const bent = arc.setMidPoint(middle) && arc.getMiddleOrdinateLength() > flat && arc.r < MAX_RADIUS
  items[k] = bent ? arcTo(to, arc) : lineTo(to)
}

/** Removes a vertex: the segments that meet there become one; at an end, the last one goes. */
export function removeVertex(items: PathItems, k: number): void {
  const start = vertexAt(items, k - 1)
  const vertex = vertexAt(items, k)
  if (k === 0) {
    const next = vertexAt(items, 1)
    if (next) items.splice(0, 2, { type: 'M', x: next.x, y: next.y })
    return
  }
  if (!start || !vertex) return
  const next = items[k + 1]
  if (next?.type === 'A') {
    const arc = arcOf(start, { ...next, x: vertex.x, y: vertex.y })
    arc.setStop(next)
    items[k + 1] = arcTo(next, { ...arc, r: Math.min(arc.r, MAX_RADIUS) })
  }
  items.splice(k, 1)
}

/** Puts a vertex into the middle of the segment that ends at vertex k. */
export function splitSegmentAt(items: PathItems, k: number): void {
  const from = vertexAt(items, k - 1)
  const to = vertexAt(items, k)
  const item = items[k]
  if (!from || !to) return
  if (item.type === 'L') items.splice(k, 1, lineTo(from.MidPoint(to)), lineTo(to))
  if (item.type !== 'A') return
  const half = { r: item.r1, largeArcFlag: false, sweepFlag: item.sweepFlag }
  items.splice(k, 1, arcTo(arcOf(from, item).getMidPoint(), half), arcTo(to, half))
}
