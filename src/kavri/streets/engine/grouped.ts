import type { CurbReturnStripeRecord } from '../records'
import type { CurbReturn } from './net'

/** The items by key, each group in their order. */
export function groupedBy<Key, Item>(items: Iterable<Item>, keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>()
  for (const item of items) {
    const key = keyOf(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

type StripeName = Pick<CurbReturnStripeRecord, 'keyStreet' | 'keyStripe'>

/** The curb returns on a border stripe, given its street's key and its own. */
export type CurbReturnsOn = (streetKey: number, stripeKey: number) => readonly CurbReturn[]

/** The curb returns by the stripes that their records name. */
export function indexByStripe(
  curbReturns: Iterable<CurbReturn>,
  stripeOf: (record: CurbReturnStripeRecord) => StripeName | undefined,
): CurbReturnsOn {
  const entries = [...curbReturns].flatMap((curbReturn) =>
    curbReturn.stripes.flatMap((record) => ({ curbReturn, stripe: stripeOf(record) })),
  )
  const groups = groupedBy(entries, ({ stripe }) => stripe && `${stripe.keyStreet}:${stripe.keyStripe}`)
  return (streetKey, stripeKey) =>
    groups.get(`${streetKey}:${stripeKey}`)?.map(({ curbReturn }) => curbReturn) ?? []
}
