import { streetIntersectionLocation } from '../../tenum'
import type { IntersectionAreaRecord, StripeSetback } from '../records'
import { cornersOf } from './areas'
import { type CurbReturn, type NetStreet, type StreetNet, streetKeysOf } from './net'
import { isInStreet } from './outline'

/** What an edit did to the corners. */
export interface CornerChanges {
  byKey: ReadonlyMap<number, CurbReturn>
  /** Those that are gone or changed, as they were. */
  gone: readonly CurbReturn[]
  /** Whether the corner is as it was, between streets that are as they were. */
  isSettled(corner: CurbReturn): boolean
}

/** An area with the stretch of the axis between its corners. */
interface Range {
  area: IntersectionAreaRecord
  corners: CurbReturn[]
  from: number
  to: number
}

/** The areas that an edit elsewhere along the street leaves alone, and the corners of all others. */
export function settledAreas(
  net: StreetNet,
  street: NetStreet,
  corners: readonly CurbReturn[],
  changes: CornerChanges,
): { settled: IntersectionAreaRecord[]; left: ReadonlySet<CurbReturn> } {
  const reach = street.width + 2 * net.settings.interiorStripeSetback
  let settled = isSimple(street) ? street.areas.flatMap((area) => rangeOf(street, area, changes) ?? []) : []
  const known = cornersIn(settled)
  let moving = [
    ...corners.filter((corner) => !known.has(corner)),
    ...changes.gone.filter((corner) => streetKeysOf(corner).includes(street.key)),
  ]
  while (moving.length > 0 && settled.length > 0) {
    const marks = moving.map((corner) => markOf(net, street, corner))
    const shaken = settled.filter((range) => isShaken(street, range, marks, reach))
    settled = settled.filter((range) => !shaken.includes(range))
    moving = [...cornersIn(shaken)]
  }
  const kept = cornersIn(settled)
  return {
    settled: settled.map(({ area }) => area),
    left: new Set(corners.filter((corner) => !kept.has(corner))),
  }
}

/** Where a street comes back beside itself, its corners have no clear order. */
function isSimple({ axis, isClosed }: NetStreet): boolean {
  const turns = axis.splitAtCorners(90).length - 1
  return !isClosed && turns === 0
}

function cornersIn(ranges: readonly Range[]): Set<CurbReturn> {
  return new Set(ranges.flatMap((range) => range.corners))
}

function rangeOf(
  street: NetStreet,
  area: IntersectionAreaRecord,
  { byKey, isSettled }: CornerChanges,
): Range | undefined {
  const corners = cornersOf(area, byKey)
  const keys = [area.startB1key, area.startB2key, area.stopB1key, area.stopB2key].filter(Boolean)
  // A copied street comes with the areas of its original.
  const isOwn = corners.every((corner) => streetKeysOf(corner).includes(street.key))
  const hasAll = keys.length > 0 && corners.length === keys.length && isOwn
  if (!hasAll || !corners.every(isSettled) || !isComplete(area)) return undefined
  const { streetStart, streetStop } = streetIntersectionLocation
  const places = corners.map((corner) => placeOf(street, corner))
  return {
    area,
    corners,
    from: area.intLocation === streetStart ? 0 : Math.min(...places),
    to: area.intLocation === streetStop ? street.axis.getLength() : Math.max(...places),
  }
}

function placeOf({ axis }: NetStreet, { apex }: CurbReturn): number {
  return axis.getOffsetsToPoint(apex)?.fromStart ?? 0
}

/** Where another street has a corner that moves. */
interface Mark {
  others: number[]
  /** How far that street may take up this one: to its end, when it ends there. */
  from: number
  to: number
}

function markOf({ byKey }: StreetNet, street: NetStreet, corner: CurbReturn): Mark {
  const at = placeOf(street, corner)
  const others = streetKeysOf(corner).filter((key) => key !== street.key)
  const [start, stop] = [street.axis.getPointStart(), street.axis.getPointStop()].map((end) =>
    others.some((key) => end && byKey.has(key) && isInStreet(byKey.get(key)!, end)),
  )
  return { others, from: start ? 0 : at, to: stop ? street.axis.getLength() : at }
}

/** Areas change with what comes near, with other crossings of the same street, and between two that change. */
function isShaken(
  street: NetStreet,
  { corners, from, to }: Range,
  marks: readonly Mark[],
  reach: number,
): boolean {
  const own = new Set(corners.flatMap(streetKeysOf).filter((key) => key !== street.key))
  const isBetween = marks.some((mark) => mark.from < from) && marks.some((mark) => mark.to > to)
  return (
    isBetween ||
    marks.some(
      (mark) => (mark.to > from - reach && mark.from < to + reach) || mark.others.some((key) => own.has(key)),
    )
  )
}

/** Older documents don't say where the lane lines end. */
function isComplete({
  edgeStart,
  edgeStop,
  stripeSetbacksStart,
  stripeSetbacksStop,
}: IntersectionAreaRecord) {
  const hasEnds = (setbacks?: readonly StripeSetback[]) =>
    setbacks?.every(({ fromStart }) => fromStart !== undefined) ?? false
  return (!edgeStart || hasEnds(stripeSetbacksStart)) && (!edgeStop || hasEnds(stripeSetbacksStop))
}
