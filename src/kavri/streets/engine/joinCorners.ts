import { constraintOf } from '../curbReturn/constraints'
import { sideOf } from '../curbReturn/corner'
import { computeRenderPath } from '../curbReturn/curve'
import { createCurbReturn, resetCurbReturn, resetSetbacks } from '../curbReturn/fit'
import { negotiateOverlap, overlaps } from '../curbReturn/overlap'
import type { CurbReturnStripeRecord } from '../records'
import { type CornerMatch, matchCorners } from './corners'
import { findCrossings } from './crossings'
import { groupedBy, indexByStripe } from './grouped'
import { neighboursOf } from './neighbours'
import type { CurbReturn, StreetNet } from './net'
import { streetKeysOf } from './scope'

/** The curb returns of the net as they must become, by key, with what that changes. */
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
  const refitted = neighboursOf([...fitted, ...known], net.curbReturns, touched).map((one) => refit(net, one))
  const joined = [...refitted, ...fitted].sort((a, b) => a.key - b.key)
  shareRoom(net, joined)
  const byKey = new Map([...before, ...joined.map((one) => [one.key, one] as const)])
  for (const { key } of deleted) byKey.delete(key)
  limitDrags(net, joined, byKey)
  for (const one of joined) {
    keepUntouched(one, before.get(one.key), touched)
    computeRenderPath(net, one)
  }
  return {
    byKey,
    added: joined.filter(({ key }) => !before.has(key)),
    changed: joined.filter((one) => before.has(one.key) && !isSame(one, before.get(one.key)!)),
    deleted,
  }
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

/** Every pair on one stripe whose setbacks overlap finds a point where they meet, in the order of the keys. */
function shareRoom(net: StreetNet, curbReturns: readonly CurbReturn[]): void {
  const onStripes = groupedBy(
    curbReturns.flatMap((one, i) => stripesOf(one).map((stripe) => ({ stripe, i }))),
    ({ stripe }) => stripe,
  )
  for (const [i, one] of curbReturns.entries()) {
    const near = new Set(stripesOf(one).flatMap((stripe) => onStripes.get(stripe)!.map((entry) => entry.i)))
    for (const j of [...near].filter((index) => index > i).sort((a, b) => a - b)) {
      if (overlaps(net, one, curbReturns[j])) negotiateOverlap(net, one, curbReturns[j])
    }
  }
}

/** The border stripes that a curb return lies on, those into which its setbacks run on included. */
function stripesOf({ stripes }: CurbReturn): string[] {
  return stripes.flatMap(({ keyStreet, keyStripe, extendedInfo }) => [
    `${keyStreet}:${keyStripe}`,
    ...(extendedInfo ? [`${extendedInfo.streetKey}:${extendedInfo.stripeKey}`] : []),
  ])
}

/** A setback can be dragged as far as the next corner on its stripe. */
function limitDrags(
  net: StreetNet,
  joined: readonly CurbReturn[],
  all: ReadonlyMap<number, CurbReturn>,
): void {
  const cornersOn = indexByStripe(all.values(), (record) => record)
  for (const { key, stripes } of joined) {
    for (const record of stripes) {
      const side = sideOf(net, record)
      const others = cornersOn(record.keyStreet, record.keyStripe).filter((other) => other.key !== key)
      if (side)
        record.pathConstraint = constraintOf(
          side,
          others.map((other) => offsetOn(other, record)),
        )
    }
  }
}

function offsetOn({ stripes }: CurbReturn, { keyStreet }: CurbReturnStripeRecord): number {
  return stripes.find((record) => record.keyStreet === keyStreet)!.apexOffset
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
