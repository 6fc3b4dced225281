import { areasMatch, curbReturnKeys } from '../areas'
import type { IntersectionAreaRecord } from '../records'
import { StreetBorderIsectTracker } from './corners'
import { groupedBy } from './grouped'
import { type Covered, type CurbReturn, type NetStreet, type StreetNet, streetKeysOf } from './net'

// A third street may cover a crossing for a while: when a copy is dragged away from it, or when a street is
// drawn across and deleted. What the user made of the corners and areas there is kept, unseen, until then.

/** Those of the unclaimed corners whose borders still cross. `fitted` are the ones that are seen. */
export function coveredCorners(
  net: StreetNet,
  fitted: readonly CurbReturn[],
  unclaimed: readonly CurbReturn[],
): CurbReturn[] {
  const pairs = groupedBy(unclaimed, (corner) => streetKeysOf(corner).sort().join())
  return [...pairs.values()].flatMap((corners) => {
    const keys = new Set(streetKeysOf(corners[0]))
    const streets = net.streets.filter(({ key }) => keys.has(key))
    const seen = fitted.filter((corner) => streetKeysOf(corner).every((key) => keys.has(key)))
    const alone = new StreetBorderIsectTracker({ ...net, streets }, keys)
    const own = new Set(corners.map(({ key }) => key))
    return alone
      .createCurbReturns([...seen, ...corners])
      .fitted.filter(({ key }) => own.has(key))
      .map((corner) => ({ ...corner, curve: '', spans: [] }))
  })
}

/** What the street keeps of them, and the areas that it had there; nothing where there are none. */
export function coveredOn(
  street: NetStreet,
  areas: readonly IntersectionAreaRecord[],
  seen: ReadonlyMap<number, CurbReturn>,
  covered: readonly CurbReturn[],
): Covered | undefined {
  const corners = covered.filter((corner) => streetKeysOf(corner).includes(street.key))
  const unseen = new Set(corners.map(({ key }) => key))
  const bounding = new Set(areas.flatMap(curbReturnKeys))
  /** A copied street comes with the areas of its original. */
  const isOwn = (key: number) => {
    const corner = seen.get(key)
    return unseen.has(key) || (!!corner && streetKeysOf(corner).includes(street.key))
  }
  const gone = [...street.areas, ...(street.covered?.areas ?? [])].filter((area) => {
    const keys = curbReturnKeys(area)
    return keys.some((key) => !bounding.has(key)) && keys.every(isOwn)
  })
  const isInside = (area: IntersectionAreaRecord) => !curbReturnKeys(area).some((key) => bounding.has(key))
  /** Whether a third street beside the area has made it one with another. */
  const isJoined = (area: IntersectionAreaRecord) =>
    areas.some(
      (now) =>
        areasMatch(now, area) &&
        gone.some((other) => other !== area && (areasMatch(now, other) || isInside(other))),
    )
  const known = gone.filter(
    (area) => curbReturnKeys(area).some((key) => unseen.has(key)) || isInside(area) || isJoined(area),
  )
  return corners.length + known.length > 0 ? { corners, areas: known } : undefined
}
