import { onLoop } from '../engine/paths'
import { isBeyondApex, limitsOf, type Side, setbackPoint, stretchOf } from './corner'

/** A setback's handle stays this far from the apex. */
const MIN_SETBACK = 12

/**
 * Path data of the stretch along which the setback can be dragged: up to the next of the stripe's other
 * `apexes`. A handle without room stays where it is.
 */
export function constraintOf(side: Side, apexes: readonly number[]): string {
  const { apexOffset } = side.record
  const farthest = reachOf(side, apexes)
  if (farthest <= MIN_SETBACK) {
    const point = setbackPoint(side)
    return `M${point} L${point}`
  }
  const sign = isBeyondApex(side.record) ? 1 : -1
  return stretchOf(side, apexOffset + sign * MIN_SETBACK, apexOffset + sign * farthest).getSvgPathData()
}

/** How far from the apex the next corner lies on the side of the setback, or else the stripe's end. */
function reachOf(side: Side, apexes: readonly number[]): number {
  const { path, record } = side
  const { apexOffset, setbackOffset } = record
  const length = path.getLength()
  const sign = isBeyondApex(record) ? 1 : -1
  const distances = apexes.map((apex) => sign * (apex - apexOffset))
  const ahead = distances.filter((distance) => distance > 0)
  if (ahead.length) return Math.min(...ahead)
  const isAcrossSeam = path.isClosed && (setbackOffset < 0 || setbackOffset > length)
  if (apexes.length && path.isClosed && (apexes.length > 1 || isAcrossSeam))
    return Math.min(...distances.map((distance) => onLoop(distance, length)))
  const [start, stop] = path.isClosed ? [0, length] : limitsOf(side)
  const toEnd = sign > 0 ? stop - apexOffset : apexOffset - start
  return Math.max(toEnd, Math.abs(setbackOffset - apexOffset))
}
