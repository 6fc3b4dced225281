import { isCutByEnds } from './endsAcross'
import type { CurbReturn, StreetNet } from './net'
import { couldMeet, nextTo, Places } from './places'

/**
 * The curb returns that feel it when others come, go or move: the next ones on both sides along a touched
 * street, those that meet across its joints, and those with which they share room.
 */
export function neighboursOf(
  moved: readonly CurbReturn[],
  net: StreetNet,
  touched: ReadonlySet<number>,
): CurbReturn[] {
  const { curbReturns, byKey } = net
  const movedKeys = new Set(moved.map(({ key }) => key))
  const places = new Places(
    curbReturns.filter(({ key }) => !movedKeys.has(key)),
    touched,
  )
  const found = new Set<CurbReturn>()
  for (const { keyStreet, keyStripe, apexOffset } of moved.flatMap(({ stripes }) => stripes)) {
    const isLoop = byKey.get(keyStreet)?.isClosed
    const near = nextTo(apexOffset, places.on(keyStreet, keyStripe), isLoop)
    for (const { curbReturn } of near) found.add(curbReturn)
  }
  for (const curbReturn of [...moved, ...curbReturns]) {
    for (const { keyStreet, extendedInfo: next } of curbReturn.stripes) {
      if (!next || !touched.has(keyStreet)) continue
      if (!movedKeys.has(curbReturn.key)) found.add(curbReturn)
      for (const place of places.on(next.streetKey, next.stripeKey)) found.add(place.curbReturn)
    }
  }
  for (const curbReturn of places.all()) if (isCutByEnds(net, curbReturn)) found.add(curbReturn)
  for (const record of reached(found)) {
    const isLoop = byKey.get(record.keyStreet)?.isClosed
    for (const place of places.on(record.keyStreet, record.keyStripe)) {
      if (isLoop || couldMeet(record, place.record)) found.add(place.curbReturn)
    }
  }
  return [...found]
}

/** Goes on to what is added meanwhile. */
function* reached(found: ReadonlySet<CurbReturn>) {
  for (const { stripes } of found) yield* stripes
}
