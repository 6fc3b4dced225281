import type { CurbReturnStripeRecord } from '../records'
import type { CurbReturn } from './net'

/** One side of a curb return, as a place on its stripe. */
export interface Place {
  curbReturn: CurbReturn
  record: CurbReturnStripeRecord
}

/** The corners on each stripe, in the order of their apexes. */
export type Places = ReadonlyMap<string, readonly Place[]>

export function stripeName({ keyStreet, keyStripe }: { keyStreet: number; keyStripe: number }): string {
  return `${keyStreet}:${keyStripe}`
}

/** Only those on the stripes of `near`, which is much quicker in a large net. */
export function placesAlong(curbReturns: Iterable<CurbReturn>, near: Iterable<CurbReturn>): Places {
  const places = new Map<string, Place[]>()
  for (const { stripes } of near) for (const record of stripes) places.set(stripeName(record), [])
  for (const curbReturn of curbReturns) {
    for (const record of curbReturn.stripes) places.get(stripeName(record))?.push({ curbReturn, record })
  }
  for (const list of places.values()) list.sort((a, b) => a.record.apexOffset - b.record.apexOffset)
  return places
}

/** The nearest places before and behind. On a loop the first and the last are neighbours too. */
export function nextTo(offset: number, places: readonly Place[], isLoop = false): Place[] {
  const first = places.findIndex(({ record }) => record.apexOffset >= offset)
  const behind = places.findIndex(({ record }) => record.apexOffset > offset)
  const near = [
    places[first < 0 ? places.length - 1 : first - 1],
    ...places.slice(first < 0 ? places.length : first, behind < 0 ? places.length : behind + 1),
    ...(isLoop ? [places[0], places.at(-1)] : []),
  ]
  return [...new Set(near.filter((place) => place !== undefined))]
}

/** Whether the setbacks of two corners on one stripe could reach each other if both had all they want. */
export function couldMeet(a: CurbReturnStripeRecord, b: CurbReturnStripeRecord): boolean {
  return Math.abs(a.apexOffset - b.apexOffset) <= a.setbackPref + b.setbackPref
}
