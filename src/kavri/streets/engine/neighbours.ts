import type { CurbReturnStripeRecord } from '../records'
import { groupedBy } from './grouped'
import type { CurbReturn } from './net'

/** One side of a curb return, as a place on its stripe. */
interface Place {
  curbReturn: CurbReturn
  record: CurbReturnStripeRecord
}

/**
 * The curb returns that feel it when others come, go or move: the next ones on both sides along a touched
 * street, and those with which they share room.
 */
export function neighboursOf(
  moved: readonly CurbReturn[],
  all: readonly CurbReturn[],
  touched: ReadonlySet<number>,
): CurbReturn[] {
  const movedKeys = new Set(moved.map(({ key }) => key))
  const still = all.filter(({ key }) => !movedKeys.has(key)).flatMap(placesOf)
  const onStripe = groupedBy(
    still.filter(({ record }) => touched.has(record.keyStreet)),
    ({ record }) => stripeOf(record),
  )
  const found = new Set<CurbReturn>()
  for (const { record } of moved.flatMap(placesOf)) {
    const places = onStripe.get(stripeOf(record)) ?? []
    for (const place of nextTo(record.apexOffset, places)) found.add(place.curbReturn)
  }
  for (const curbReturn of found) {
    for (const { record } of placesOf(curbReturn)) {
      const places = onStripe.get(stripeOf(record)) ?? []
      for (const place of places) if (shareRoom(record, place.record)) found.add(place.curbReturn)
    }
  }
  return [...found]
}

function placesOf(curbReturn: CurbReturn): Place[] {
  return curbReturn.stripes.map((record) => ({ curbReturn, record }))
}

function stripeOf({ keyStreet, keyStripe }: CurbReturnStripeRecord): string {
  return `${keyStreet}:${keyStripe}`
}

/** The nearest ones before and behind; on a loop the first and the last are neighbours too. */
function nextTo(offset: number, places: readonly Place[]): Place[] {
  const offsets = places.map(({ record }) => record.apexOffset)
  const before = offsets.filter((at) => at <= offset)
  const behind = offsets.filter((at) => at >= offset)
  const near = [Math.max(...before), Math.min(...behind), Math.min(...offsets), Math.max(...offsets)]
  return places.filter(({ record }) => near.includes(record.apexOffset))
}

function shareRoom(a: CurbReturnStripeRecord, b: CurbReturnStripeRecord): boolean {
  return Math.abs(a.apexOffset - b.apexOffset) <= a.setbackPref + b.setbackPref
}
