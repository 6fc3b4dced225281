import { cornersOf } from '../areas'
import type { IntersectionAreaRecord } from '../records'
import { indexOfCorners } from './cornerIndex'
import type { NetStreet, StreetChanges, StreetNet } from './net'
import { type Outline, outlineOf, outlinesMeet, readOutline } from './outline'
import { isAtSeam, SEAM, seamAt } from './seams'
import { hasNewEnds } from './slantedEnds'

/** Through a transition into the street behind it. */
const JOINTS_REACHED = 2

/** Keys of the streets that an edit concerns. */
export interface Scope {
  /** Those whose lines or joints changed. */
  changed: ReadonlySet<number>
  /**
   * The changed ones, all that they meet or met before, and what is joined to those. Everything between two
   * of them is found anew; what else there is stays exactly as it was.
   */
  touched: ReadonlySet<number>
}

export function scopeOf(net: StreetNet, changes: StreetChanges): Scope {
  const edited = withTransitions(net, changedKeys(net, changes))
  const reshaped = withSlanted(net, edited)
  const changed = withJoined(net, reshaped)
  const touched = new Set(changed)
  const { partners } = indexOfCorners(net.curbReturns)
  for (const key of changed)
    for (const other of partners.get(key) ?? []) if (net.byKey.has(other)) touched.add(other)
  const areas = coveredAreas(net, reshaped)
  for (const street of net.streets) {
    if (touched.has(street.key)) continue
    const isHidden = isHiddenBy(street, (key) => reshaped.has(key) || !net.byKey.has(key))
    if (isHidden || areas.some((area) => outlinesMeet(area, outlineOf(street), SEAM))) touched.add(street.key)
  }
  return { changed, touched: alongRoads(net, withSeams(net, withStreetsBelow(net, withRings(net, touched)))) }
}

/** What covers the end of a street beside a ring changes their corner, also where it doesn't come to the ring. */
function withRings({ byKey, curbReturns }: StreetNet, keys: ReadonlySet<number>): Set<number> {
  const { partners } = indexOfCorners(curbReturns)
  const rings = [...keys].flatMap((key) => [
    ...(byKey.get(key)?.paved ?? []).flatMap((border) => border.rings.flatMap((ring) => ring?.key ?? [])),
    ...[...(partners.get(key) ?? [])].filter((other) => byKey.get(other)?.isClosed),
  ])
  return new Set([...keys, ...rings])
}

/** A street that ends at a slant is paved as far as the others let it. */
function withSlanted({ streets, lastOutlines }: StreetNet, keys: ReadonlySet<number>) {
  const slanted = streets.filter((street) => {
    const last = lastOutlines.get(street.key)
    return last !== undefined && hasNewEnds(street, last)
  })
  return slanted.length > 0 ? new Set([...keys, ...slanted.map(({ key }) => key)]) : keys
}

/** What a bridge hides changes with its area, also of a street with which it has no corner. */
function withStreetsBelow({ streets }: StreetNet, keys: ReadonlySet<number>): Set<number> {
  const bridges = streets
    .flatMap(({ key, areas }) => (keys.has(key) ? areas.filter(({ isOverpass }) => isOverpass) : []))
    .map((area) => readOutline(`M${cornersOf(area)?.join(' L') ?? '0,0'}`))
  const below = streets.filter((street) => bridges.some((bridge) => outlinesMeet(bridge, outlineOf(street))))
  return new Set([...keys, ...below.map(({ key }) => key)])
}

/** The line between two carriageways ends as the lane lines of both do. */
function withSeams(net: StreetNet, keys: ReadonlySet<number>): Set<number> {
  const seams = net.curbReturns.filter(isAtSeam).flatMap((corner) => seamAt(net, corner) ?? [])
  return new Set([...keys, ...seams.flatMap(({ street, other }) => (keys.has(other.key) ? street.key : []))])
}

/** Corners and lane lines reach over joints: into the next shapes always, and on from there where they do now. */
function alongRoads({ byKey, curbReturns }: StreetNet, keys: ReadonlySet<number>): Set<number> {
  const jointsOf = (key: number) =>
    byKey.get(key)?.connected.flatMap((next) => byKey.get(next.key) ?? []) ?? []
  const all = new Set(keys)
  for (let i = 0; i < JOINTS_REACHED; i++)
    for (const key of [...all]) for (const next of jointsOf(key)) all.add(next.key)
  const { extended } = indexOfCorners(curbReturns)
  const reachesInto = (one: NetStreet, other: NetStreet) =>
    extended.some(
      ({ keyStreet, extendedInfo }) => keyStreet === one.key && extendedInfo?.streetKey === other.key,
    ) || one.areas.some((area) => endsIn(area, other))
  for (const key of all) {
    const street = byKey.get(key)!
    for (const next of jointsOf(key))
      if (!all.has(next.key) && (reachesInto(street, next) || reachesInto(next, street))) all.add(next.key)
  }
  return all
}

/** Whether a lane line that the area hides is hidden in the other shape too. */
function endsIn(
  { stripeSetbacksStart = [], stripeSetbacksStop = [] }: IntersectionAreaRecord,
  { key }: NetStreet,
) {
  return [...stripeSetbacksStart, ...stripeSetbacksStop].some(
    ({ otherStripe }) => otherStripe?.streetKey === key,
  )
}

/** Whether its stripes vanished under such a street until now. */
function isHiddenBy({ stripes }: NetStreet, isMeant: (key: number) => boolean): boolean {
  return stripes.some(({ record }) =>
    record.hiddenSegments?.some(({ relatedStreetKey: key }) => key !== undefined && isMeant(key)),
  )
}

/** A street that lost the other one of a corner has changed too. */
function changedKeys({ streets, byKey, curbReturns }: StreetNet, { changed }: StreetChanges): Set<number> {
  const keys = new Set(changed?.filter((key) => byKey.has(key)) ?? streets.map((street) => street.key))
  for (const [key, others] of indexOfCorners(curbReturns).partners)
    if (!byKey.has(key)) for (const other of others) if (byKey.has(other)) keys.add(other)
  return keys
}

/** A transition follows the streets that it joins. */
function withTransitions({ streets }: StreetNet, keys: ReadonlySet<number>): Set<number> {
  const follows = ({ kind, connected }: NetStreet) =>
    kind === 'transition' && connected.some(({ key }) => keys.has(key))
  return new Set([...keys, ...streets.filter(follows).map(({ key }) => key)])
}

/** Corners near a joint reach from one shape into the other. */
function withJoined({ streets, byKey }: StreetNet, keys: ReadonlySet<number>): Set<number> {
  const joined = streets.filter(({ kind, key }) => kind === 'transition' && keys.has(key))
  const neighbours = joined.flatMap(({ connected }) => connected.map(({ key }) => key))
  return new Set([...keys, ...neighbours.filter((key) => byKey.has(key))])
}

/** Where the changed streets lie, and where they and the deleted ones lay before. */
function coveredAreas({ streets, byKey, lastOutlines }: StreetNet, changed: ReadonlySet<number>): Outline[] {
  const now = streets.filter(({ key }) => changed.has(key)).map(outlineOf)
  const before = [...lastOutlines].filter(([key]) => changed.has(key) || !byKey.has(key))
  return [...now, ...before.map(([, pathData]) => readOutline(pathData))]
}
