import type { CurbReturnStripeRecord } from '../records'
import type { CurbReturn } from './net'

/** What an edit asks of all corners, answered without going through them. */
export interface CornerIndex {
  /** The streets with which each has corners, by keys, whether they are there or not; 0 for a missing side. */
  partners: ReadonlyMap<number, ReadonlySet<number>>
  /** The sides that run on into a connected stripe. */
  extended: readonly CurbReturnStripeRecord[]
}

const indexes = new WeakMap<readonly CurbReturn[], CornerIndex>()

/** A net has the same list until one of its corners changes. */
export function indexOfCorners(curbReturns: readonly CurbReturn[]): CornerIndex {
  let index = indexes.get(curbReturns)
  if (!index) {
    index = makeIndex(curbReturns)
    indexes.set(curbReturns, index)
  }
  return index
}

function makeIndex(curbReturns: readonly CurbReturn[]): CornerIndex {
  const partners = new Map<number, Set<number>>()
  const add = (key: number, other: number) => {
    const known = partners.get(key)
    if (known) known.add(other)
    else partners.set(key, new Set([other]))
  }
  const extended: CurbReturnStripeRecord[] = []
  for (const { stripes } of curbReturns) {
    const a = stripes[0]?.keyStreet ?? 0
    const b = stripes[1]?.keyStreet ?? 0
    add(a, b)
    add(b, a)
    for (const record of stripes) if (record.extendedInfo) extended.push(record)
  }
  return { partners, extended }
}
