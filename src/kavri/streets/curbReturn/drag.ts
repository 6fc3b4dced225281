import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { onLoop } from '../engine/paths'
import type { CurbReturnStripeRecord } from '../records'
import { isBeyondApex, moveSetback, type Side, stretchOf, trackOf } from './corner'

/** On a loop, a point farther from the apex than this part of it is nearer the other way round. */
const NEARLY_ROUND = 0.8
/** Setbacks that differ by less are dragged as equal ones. */
const SAME_SETBACK = 1

/** Distance along the stripe from the apex to the dragged point. */
export function distanceFromApex(side: Side, point: PointLike): number {
  const { path, record } = side
  if (path.isClosed) {
    const offset = path.getOffsetsToPoint(point)?.fromStart ?? record.setbackOffset
    const length = path.getLength()
    const ahead = isBeyondApex(record) ? offset - record.apexOffset : record.apexOffset - offset
    const distance = onLoop(ahead, length)
    return distance > NEARLY_ROUND * length ? length - distance : distance
  }
  const track = trackOf(side)
  const offset = track.path.getOffsetsToPoint(point)?.fromStart ?? 0
  return Math.abs(offset - track.before - record.apexOffset)
}

/** Moves the setback for good: corners are fitted by what the user wants. */
export function dragSetback(side: Side, distance: number): void {
  const { record } = side
  record.setbackPreDrag ??= record.setbackOffset
  record.setbackPref = distance
  moveSetback(side, distance)
}

/** The stretch of border that a dragged setback uncovers, or covers when it grows. */
export interface Preview {
  pathData: string
  isCovered: boolean
  strokeWidth: number
}

export function previewOf(side: Side, strokeWidth: number): Preview | undefined {
  const { apexOffset, setbackOffset, setbackPreDrag = setbackOffset } = side.record
  const growth = Math.abs(setbackOffset - apexOffset) - Math.abs(setbackPreDrag - apexOffset)
  if (growth === 0) return undefined
  const isCovered = growth > 0
  // The cover ends before the curb line begins.
  const gap = isCovered ? Math.min(strokeWidth, growth) : 0
  const stop = setbackOffset + (isBeyondApex(side.record) ? -gap : gap)
  const pathData = stretchOf(side, setbackPreDrag, stop).getSvgPathData()
  return pathData
    ? { pathData, isCovered, strokeWidth: isCovered ? 1.5 * strokeWidth : strokeWidth }
    : undefined
}

/** The distance of the middle handle from the apex, for each inch of the two setbacks. */
export type SetbackRatios = readonly [number, number]

export function getSetbackRatios(
  records: readonly CurbReturnStripeRecord[],
  distance: number,
): SetbackRatios | undefined {
  const [a, b] = records.map(({ apexOffset, setbackOffset }) => Math.abs(apexOffset - setbackOffset))
  if (!(a > 0 && b > 0 && distance > 0)) return undefined
  return [distance / a, distance / (Math.abs(a - b) < SAME_SETBACK ? a : b)]
}

/** The line on which the middle handle moves: as far as both setbacks have room. */
export function getProportionalDragConstraint(
  apex: GeomPoint,
  handle: GeomPoint,
  rooms: readonly GeomPolyArc[],
  ratios: SetbackRatios,
): string {
  const [first] = rooms
  const gap = Math.min(apex.distance(first.getPointStart()!), apex.distance(first.getPointStop()!))
  const farthest = Math.min(...rooms.map((room, i) => (room.getLength() + gap) * ratios[i]))
  const nearest = gap * Math.max(...ratios)
  const [from, to] = [nearest, Math.max(nearest, farthest)].map((distance) => {
    const point = apex.clone()
    point.offsetToward(handle, distance)
    return point
  })
  return `M${from} L${to}`
}
