import { negotiateOverlap, overlaps } from '../curbReturn/overlap'
import { groupedBy } from './grouped'
import type { CurbReturn, StreetNet } from './net'
import { stripeName } from './places'

/** What a corner may take of a stripe, in inches from its start. */
interface Room {
  stripe: number
  index: number
  from: number
  to: number
}

const ANYWHERE = { from: Number.NEGATIVE_INFINITY, to: Number.POSITIVE_INFINITY }

/** Every two corners whose setbacks overlap on a stripe find a point where they meet, in their order. */
export function shareRoom(net: StreetNet, curbReturns: readonly CurbReturn[]): void {
  for (const [i, j] of pairsNear(net, curbReturns)) {
    const [one, other] = [curbReturns[i], curbReturns[j]]
    if (overlaps(net, one, other)) negotiateOverlap(net, one, other)
  }
}

/** Pairs of indexes, ascending. */
function pairsNear(net: StreetNet, curbReturns: readonly CurbReturn[]): [number, number][] {
  const rooms = curbReturns.flatMap((one, index) => roomsOf(net, one, index))
  const pairs = new Map<number, [number, number]>()
  for (const group of groupedBy(rooms, ({ stripe }) => stripe).values()) {
    group.sort((a, b) => a.from - b.from)
    for (const [n, room] of group.entries()) {
      for (let m = n + 1; m < group.length && group[m].from <= room.to; m++) {
        const pair: [number, number] = [room.index, group[m].index]
        pair.sort((a, b) => a - b)
        pairs.set(pair[0] * curbReturns.length + pair[1], pair)
      }
    }
  }
  return [...pairs].sort(([a], [b]) => a - b).map(([, pair]) => pair)
}

/** On a loop, and where a setback runs on into another stripe, the room could be anywhere. */
function roomsOf({ byKey }: StreetNet, { stripes }: CurbReturn, index: number): Room[] {
  return stripes.flatMap(({ keyStreet, keyStripe, apexOffset, setbackPref, extendedInfo: next }) => {
    const isBound = !next && !byKey.get(keyStreet)?.isClosed
    const range = isBound ? { from: apexOffset - setbackPref, to: apexOffset + setbackPref } : ANYWHERE
    const own = { stripe: stripeName(keyStreet, keyStripe), index, ...range }
    return next ? [own, { ...own, stripe: stripeName(next.streetKey, next.stripeKey) }] : [own]
  })
}
