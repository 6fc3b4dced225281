import { constraintOf } from '../curbReturn/constraints'
import { sideOf } from '../curbReturn/corner'
import { computeRenderPath } from '../curbReturn/curve'
import { createCurbReturn, resetCurbReturn, resetSetbacks } from '../curbReturn/fit'
import { negotiateOverlap, overlaps } from '../curbReturn/overlap'
import { type CornerMatch, matchCorners } from './corners'
import { findCrossings } from './crossings'
import { groupedBy } from './grouped'
import { neighboursOf } from './neighbours'
import type { CurbReturn, StreetNet } from './net'
import { nextTo, placesAlong, stripeName } from './places'
import { streetKeysOf } from './scope'

/** The curb returns of the net as they must become, by key: the same records where nothing changes. */
export interface JoinedCorners {
  byKey: ReadonlyMap<number, CurbReturn>
  added: CurbReturn[]
  changed: CurbReturn[]
  deleted: CurbReturn[]
}

/** Puts a curb return at every corner between the touched streets, and gives it as much room as there is. */
export function joinCorners(net: StreetNet, touched: ReadonlySet<number>): JoinedCorners {
  const before = new Map(net.curbReturns.map((one) => [one.key, one]))
  const isTouched = (key: number) => touched.has(key) || !net.byKey.has(key)
  const known = net.curbReturns.filter((one) => streetKeysOf(one).every(isTouched))
  const { fitted, deleted } = fitCorners(net, touched, known)
  const refitted = neighboursOf([...fitted, ...known], net, touched).map((one) => refit(net, one))
  const joined = [...refitted, ...fitted].sort((a, b) => a.key - b.key)
  shareRoom(net, joined)
  const byKey = new Map([...before, ...joined.map((one) => [one.key, one] as const)])
  for (const { key } of deleted) byKey.delete(key)
  limitDrags(net, joined, byKey.values())
  for (const one of joined) {
    keepUntouched(one, before.get(one.key), touched)
    computeRenderPath(net, one)
  }
  const changed = joined.filter((one) => {
    const old = before.get(one.key)
    if (!old || !isSame(one, old)) return old !== undefined
    byKey.set(one.key, old)
    return false
  })
  return { byKey, added: joined.filter(({ key }) => !before.has(key)), changed, deleted }
}

function fitCorners(net: StreetNet, touched: ReadonlySet<number>, known: readonly CurbReturn[]) {
  const streets = net.streets.filter(({ key }) => touched.has(key))
  const setback = net.settings.curbReturnSetback[net.surface]
  const matches = matchCorners(findCrossings(streets, net.streets), known, setback)
  const matched = new Set(matches.map(({ existing }) => existing))
  let { nextKey } = net
  return {
    fitted: matches.map((match) => fitTo(net, match, () => nextKey++)),
    deleted: known.filter((one) => !matched.has(one)),
  }
}

function fitTo(net: StreetNet, { crossing, fits, existing }: CornerMatch, newKey: () => number): CurbReturn {
  if (existing) {
    const copy = copyOf(existing)
    resetCurbReturn(net, copy, crossing, fits)
    return copy
  }
  const isHidden = fits.some(({ isOverpass }) => isOverpass)
  return { ...createCurbReturn(net, crossing, fits), key: newKey(), isHidden }
}

function refit(net: StreetNet, curbReturn: CurbReturn): CurbReturn {
  const copy = copyOf(curbReturn)
  resetSetbacks(net, copy)
  return copy
}

function copyOf(curbReturn: CurbReturn): CurbReturn {
  return { ...curbReturn, stripes: curbReturn.stripes.map((record) => ({ ...record })) }
}

/** Every pair whose setbacks overlap on a stripe finds a point where they meet, in the order of the keys. */
function shareRoom(net: StreetNet, curbReturns: readonly CurbReturn[]): void {
  const groups = groupedBy(
    curbReturns.flatMap((one, i) =>
      stripesOf(one).map((stripe) => ({ stripe, i, ...roomOf(net, one, stripe) })),
    ),
    ({ stripe }) => stripe,
  )
  const pairs = new Map<number, Set<number>>()
  for (const group of groups.values()) {
    const ascending = group.toSorted((a, b) => a.from - b.from)
    for (const [n, a] of ascending.entries()) {
      for (let m = n + 1; m < ascending.length && ascending[m].from <= a.to; m++) {
        const [i, j] = [Math.min(a.i, ascending[m].i), Math.max(a.i, ascending[m].i)]
        pairs.set(i, (pairs.get(i) ?? new Set()).add(j))
      }
    }
  }
  for (const [i, others] of [...pairs].sort(([a], [b]) => a - b)) {
    for (const j of [...others].sort((a, b) => a - b)) {
      if (overlaps(net, curbReturns[i], curbReturns[j])) negotiateOverlap(net, curbReturns[i], curbReturns[j])
    }
  }
}

/** The stretch of the stripe that the corner may take; on a loop or over a joint it could be anywhere. */
function roomOf({ byKey }: StreetNet, { stripes }: CurbReturn, stripe: string): { from: number; to: number } {
  const record = stripes.find((one) => stripeName(one) === stripe)
  if (!record || record.extendedInfo || byKey.get(record.keyStreet)?.isClosed) {
    return { from: Number.NEGATIVE_INFINITY, to: Number.POSITIVE_INFINITY }
  }
  const { apexOffset, setbackPref } = record
  return { from: apexOffset - setbackPref, to: apexOffset + setbackPref }
}

/** The border stripes that a curb return lies on, those into which its setbacks run on included. */
function stripesOf({ stripes }: CurbReturn): string[] {
  return stripes.flatMap((record) => {
    const { extendedInfo: next } = record
    return next
      ? [stripeName(record), stripeName({ keyStreet: next.streetKey, keyStripe: next.stripeKey })]
      : [stripeName(record)]
  })
}

/** A setback can be dragged as far as the next corner on its stripe. */
function limitDrags(net: StreetNet, joined: readonly CurbReturn[], all: Iterable<CurbReturn>): void {
  const places = placesAlong(all, joined)
  for (const curbReturn of joined) {
    for (const record of curbReturn.stripes) {
      const side = sideOf(net, record)
      if (!side) continue
      const near = nextTo(record.apexOffset, places.get(stripeName(record))!, side.path.isClosed)
      const others = near.filter((place) => place.curbReturn !== curbReturn)
      record.pathConstraint = constraintOf(
        side,
        others.map((place) => place.record.apexOffset),
      )
    }
  }
}

/** On a street that the edit doesn't concern, nothing moves. */
function keepUntouched(
  curbReturn: CurbReturn,
  before: CurbReturn | undefined,
  touched: ReadonlySet<number>,
): void {
  if (!before) return
  curbReturn.stripes = curbReturn.stripes.map((record) =>
    touched.has(record.keyStreet)
      ? record
      : { ...before.stripes.find(({ keyStreet }) => keyStreet === record.keyStreet)! },
  )
}

function isSame(a: CurbReturn, b: CurbReturn): boolean {
  return JSON.stringify(a) === JSON.stringify(b)
}
