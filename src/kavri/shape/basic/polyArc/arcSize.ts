import { arcOf } from '../../../utility/GeomPath'
import type { ArcItem } from '../../../utility/pathData'
import { movedBy } from '../../movedBy'
import { arcTo, lineTo, type PathItems, vertexAt } from './vertices'

/** Size of a path that is one segment. Paths of more have none, and don't change. */

export function isOneSegment(items: PathItems): boolean {
  return items.length === 2 && items[1].type !== 'Z'
}

export function getChord(items: PathItems): number {
  return vertexAt(items, 0)!.distance(vertexAt(items, 1)!)
}

export function getRadius([, item]: PathItems): number {
  return item.type === 'A' ? item.r1 : 0
}

/** How far the middle of the segment is from its chord. */
export function getMiddleOrdinate(items: PathItems): number {
  const item = items[1]
  return item.type === 'A' ? arcOf(vertexAt(items, 0)!, item).getMiddleOrdinateLength() : 0
}

/** Moves both ends alike; ends that have met part sideways. An arc keeps its middle ordinate. */
export function setChord(items: PathItems, chord: number): void {
  const ordinate = getMiddleOrdinate(items)
  const [start, stop] = [vertexAt(items, 0)!, vertexAt(items, 1)!]
  const middle = start.MidPoint(stop)
  const ahead = start.isEqual(stop) ? movedBy(middle, 1, 0) : stop
  const [from, to] = [middle.clone(), middle.clone()]
  from.offsetToward(ahead, -Math.max(0, chord) / 2)
  to.offsetToward(ahead, Math.max(0, chord) / 2)
  items[0] = { type: 'M', x: from.x, y: from.y }
  items[1] = { ...items[1], x: to.x, y: to.y } as (typeof items)[1]
  setMiddleOrdinate(items, ordinate)
}

export function setMiddleOrdinate(items: PathItems, value: number): void {
  const ordinate = Math.max(0, value)
  const arc = toArc(items, ordinate)
  if (!arc) return
  const half = getChord(items) / 2
  const r = (ordinate * ordinate + half * half) / (2 * ordinate)
  items[1] = arcTo(arc, { r, largeArcFlag: ordinate >= half, sweepFlag: arc.sweepFlag })
}

/** At least half the chord: a half circle. */
export function setRadius(items: PathItems, value: number): void {
  const arc = toArc(items, value)
  if (arc) items[1] = arcTo(arc, { ...arc, r: Math.max(value, getChord(items) / 2) })
}

/** The segment as an arc; without a size it becomes a line. */
function toArc(items: PathItems, size: number): ArcItem | undefined {
  const to = vertexAt(items, 1)!
  const item = items[1]
  if (!size) {
    items[1] = lineTo(to)
    return undefined
  }
  return item.type === 'A' ? item : arcTo(to, { r: 0, largeArcFlag: false, sweepFlag: false })
}
