import { curbReturnKeys } from '../areas'
import type { IntersectionAreaRecord } from '../records'
import { StreetBorderIsectTracker } from './corners'
import { isSameArea } from './formerAreas'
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
  seen: Pick<ReadonlyMap<number, CurbReturn>, 'has'>,
  covered: readonly CurbReturn[],
): Covered | undefined {
  const corners = covered.filter((corner) => streetKeysOf(corner).includes(street.key))
  if (corners.length === 0) return undefined
  const unseen = new Set(corners.map(({ key }) => key))
  const known = [...street.areas, ...(street.covered?.areas ?? [])].filter((area) => {
    const keys = curbReturnKeys(area)
    return (
      keys.some((key) => unseen.has(key)) &&
      keys.every((key) => unseen.has(key) || seen.has(key)) &&
      !areas.some((now) => isSameArea(now, area))
    )
  })
  return { corners, areas: known }
}
