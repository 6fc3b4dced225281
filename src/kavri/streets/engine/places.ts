import type { CurbReturnStripeRecord } from '../records'
import type { CurbReturn } from './net'

/** One side of a curb return, as a place on its stripe. */
export interface Place {
  curbReturn: CurbReturn
  record: CurbReturnStripeRecord
}

const NONE: readonly Place[] = []

/** The corners on the borders of some streets, each list in the order of the apexes. */
export class Places {
  private readonly lists = new Map<number, Place[]>()

  constructor(curbReturns: Iterable<CurbReturn>, streetKeys: ReadonlySet<number>) {
    for (const curbReturn of curbReturns) {
      for (const record of curbReturn.stripes) {
        if (streetKeys.has(record.keyStreet)) this.add({ curbReturn, record })
      }
    }
    for (const list of this.lists.values()) list.sort((a, b) => a.record.apexOffset - b.record.apexOffset)
  }

  private add(place: Place): void {
    const name = stripeName(place.record.keyStreet, place.record.keyStripe)
    const list = this.lists.get(name)
    if (list) list.push(place)
    else this.lists.set(name, [place])
  }

  all(): Set<CurbReturn> {
    return new Set([...this.lists.values()].flatMap((list) => list.map(({ curbReturn }) => curbReturn)))
  }

  on(streetKey: number, stripeKey: number): readonly Place[] {
    return this.lists.get(stripeName(streetKey, stripeKey)) ?? NONE
  }
}

/** One number for both keys. */
export function stripeName(streetKey: number, stripeKey: number): number {
  return streetKey * 2 ** 20 + stripeKey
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
