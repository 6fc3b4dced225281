import type { CurbReturn, StreetNet } from '../engine/net'
import type { CurbReturnStripeRecord } from '../records'
import { isBeyondApex, limitsOf, type Side, setbackPoint, sideOf, stretchOf, wrap } from './corner'

/** A setback's handle stays this far from the apex. */
export const MIN_SETBACK = 12

/** Apexes on each border stripe: distances along the stripe, ascending. */
type Apexes = ReadonlyMap<string, readonly { key: number; offset: number }[]>

/** Sets the stretches along which the setbacks of the curb returns can be dragged: up to the next corner. */
export function computeDragConstraints(net: StreetNet, curbReturns: readonly CurbReturn[]): void {
  const apexes = apexesByStripe(curbReturns)
  for (const { key, stripes } of curbReturns) {
    for (const record of stripes) {
      const side = sideOf(net, record)
      const others = apexes.get(stripeOf(record))!.filter((apex) => apex.key !== key)
      if (side) {
        record.pathConstraint = constraintOf(
          side,
          others.map(({ offset }) => offset),
        )
      }
    }
  }
}

function apexesByStripe(curbReturns: readonly CurbReturn[]): Apexes {
  const apexes = new Map<string, { key: number; offset: number }[]>()
  for (const { key, stripes } of curbReturns) {
    for (const record of stripes) {
      const apex = { key, offset: record.apexOffset }
      const list = apexes.get(stripeOf(record))
      if (list) list.push(apex)
      else apexes.set(stripeOf(record), [apex])
    }
  }
  for (const list of apexes.values()) list.sort((a, b) => a.offset - b.offset)
  return apexes
}

function stripeOf({ keyStreet, keyStripe }: CurbReturnStripeRecord): string {
  return `${keyStreet} ${keyStripe}`
}

/** `apexes` are those of the other corners on the stripe. A handle without room stays where it is. */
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
    return Math.min(...distances.map((distance) => wrap(distance, length)))
  const [start, stop] = path.isClosed ? [0, length] : limitsOf(side)
  const toEnd = sign > 0 ? stop - apexOffset : apexOffset - start
  return Math.max(toEnd, Math.abs(setbackOffset - apexOffset))
}
