import type { CurbReturn, StreetNet } from './net'
import { couldMeet, nextTo, placesAlong, stripeName } from './places'

/**
 * The curb returns that feel it when others come, go or move: the next ones on both sides along a touched
 * street, and those with which they share room.
 */
export function neighboursOf(
  moved: readonly CurbReturn[],
  { curbReturns, byKey }: StreetNet,
  touched: ReadonlySet<number>,
): CurbReturn[] {
  const movedKeys = new Set(moved.map(({ key }) => key))
  const still = curbReturns.filter(({ key }) => !movedKeys.has(key))
  const places = placesAlong(still, moved)
  const placesOn = (record: { keyStreet: number; keyStripe: number }) =>
    touched.has(record.keyStreet) ? (places.get(stripeName(record)) ?? []) : []
  const isLoop = ({ keyStreet }: { keyStreet: number }) => byKey.get(keyStreet)?.isClosed
  const found = new Set<CurbReturn>()
  for (const record of moved.flatMap(({ stripes }) => stripes)) {
    const near = nextTo(record.apexOffset, placesOn(record), isLoop(record))
    for (const { curbReturn } of near) found.add(curbReturn)
  }
  for (const record of reached(found)) {
    for (const place of placesOn(record)) {
      if (isLoop(record) || couldMeet(record, place.record)) found.add(place.curbReturn)
    }
  }
  return [...found]
}

/** Goes on to what is added meanwhile. */
function* reached(found: ReadonlySet<CurbReturn>) {
  for (const { stripes } of found) yield* stripes
}
