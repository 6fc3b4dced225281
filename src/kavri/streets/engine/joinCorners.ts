import { constraintOf } from '../curbReturn/constraints'
import { sideOf, stretchOf } from '../curbReturn/corner'
import { computeRenderPath } from '../curbReturn/curve'
import { resetSetbacks } from '../curbReturn/fit'
import { StreetBorderIsectTracker } from './corners'
import { coveredCorners } from './covered'
import { isSame } from './isSame'
import { neighboursOf } from './neighbours'
import { type CurbReturn, findStripe, pavedBorderOf, type StreetNet, streetKeysOf } from './net'
import { nextTo, Places } from './places'
import { curveAtSeam, isAtSeam, seamAt } from './seams'
import { shareRoom } from './shareRoom'

/** The curb returns of the net as they must become, by key: the same records where nothing changes. */
export interface JoinedCorners {
  byKey: ReadonlyMap<number, CurbReturn>
  added: CurbReturn[]
  changed: CurbReturn[]
  deleted: CurbReturn[]
  /** Those that are kept, unseen, while a third street covers them. */
  covered: CurbReturn[]
  /** The deleted and the changed ones as they were. */
  gone: CurbReturn[]
}

/** Puts a curb return at every corner between the touched streets, and gives it as much room as there is. */
export function joinCorners(net: StreetNet, touched: ReadonlySet<number>): JoinedCorners {
  const { curbReturns, covered = [] } = net
  const before = new Map(curbReturns.map((one) => [one.key, one]))
  const isTouched = (key: number) => touched.has(key) || !net.byKey.has(key)
  const isKnown = (one: CurbReturn) => streetKeysOf(one).every(isTouched)
  const known = curbReturns.filter(isKnown)
  const tracker = new StreetBorderIsectTracker(net, touched)
  const { fitted, deleted: unclaimed } = tracker.createCurbReturns([...known, ...covered.filter(isKnown)])
  const deleted = unclaimed.filter(({ key }) => before.has(key))
  const refitted = neighboursOf([...fitted, ...known], net, touched).map((one) => resetSetbacks(net, one))
  const joined = [...refitted, ...fitted].sort((a, b) => a.key - b.key)
  shareRoom(net, joined)
  const byKey = new Map([...before, ...joined.map((one) => [one.key, one] as const)])
  for (const { key } of deleted) byKey.delete(key)
  limitDrags(net, joined, new Places(byKey.values(), touched))
  for (const one of joined) {
    const old = before.get(one.key)
    keepUntouched(one, old, touched)
    // Documents have corners there that were drawn otherwise. An edit farther on leaves them so.
    if (old && !isKnown(one) ? isAtSeam(old) : seamAt(net, one)) {
      one.curve = curveAtSeam(one.apex)
      one.spans = []
      continue
    }
    paintUpTo(net, one)
    computeRenderPath(net, one)
  }
  const changed = joined.filter((one) => {
    const old = before.get(one.key)
    if (!old || !isSame(one, old)) return old !== undefined
    byKey.set(one.key, old)
    return false
  })
  const added = joined.filter(({ key }) => !before.has(key))
  return {
    byKey,
    added,
    changed,
    deleted,
    covered: [...covered.filter((one) => !isKnown(one)), ...coveredCorners(net, fitted, unclaimed)],
    gone: [...deleted, ...changed.map(({ key }) => before.get(key)!)],
  }
}

/** A setback can be dragged as far as the next corner on its stripe. */
function limitDrags(net: StreetNet, joined: readonly CurbReturn[], places: Places): void {
  for (const curbReturn of joined) {
    for (const record of curbReturn.stripes) {
      const near = places.on(record.keyStreet, record.keyStripe)
      const side = near.length > 0 && sideOf(net, record)
      if (!side) continue
      const others = nextTo(record.apexOffset, near, side.path.isClosed)
        .filter((place) => place.curbReturn !== curbReturn)
        .map((place) => place.record.apexOffset)
      record.pathConstraint = constraintOf(side, others)
    }
  }
}

/** A border that ends before the corner goes on as far as the corner leaves it, except beside a ring. */
function paintUpTo(net: StreetNet, curbReturn: CurbReturn): void {
  for (const [i, record] of curbReturn.stripes.entries()) {
    const side = sideOf(net, record)
    if (!side || side.path.isClosed) continue
    const { keyStreet, keyStripe, apexOffset, setbackOffset } = record
    const border = pavedBorderOf(net.byKey.get(keyStreet)!, findStripe(net, keyStreet, keyStripe)!)
    if (border.rings[apexOffset < 0 ? 0 : 1]) continue
    const reached = curbReturn.isHidden ? apexOffset : setbackOffset
    const end = apexOffset < 0 ? 0 : side.path.getLength()
    const isBefore = apexOffset < 0 ? reached < end : apexOffset > end && reached > end
    if (isBefore) curbReturn.spans[i] ??= stretchOf(side, end, reached).getSvgPathData()
  }
}

/** On a street that the edit doesn't concern, nothing moves. */
function keepUntouched(
  curbReturn: CurbReturn,
  before: CurbReturn | undefined,
  touched: ReadonlySet<number>,
): void {
  if (!before) return
  for (const [i, { keyStreet }] of curbReturn.stripes.entries()) {
    if (touched.has(keyStreet)) continue
    const at = before.stripes.findIndex((record) => record.keyStreet === keyStreet)
    curbReturn.stripes[i] = { ...before.stripes[at] }
    curbReturn.spans[i] = before.spans[at]
  }
}
