import { type NetStreet, type StreetChanges, type StreetNet, streetKeysOf } from './net'
import { type Outline, outlineOf, outlinesMeet, readOutline } from './outline'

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
  const reshaped = withTransitions(net, changedKeys(net, changes))
  const changed = withJoined(net, reshaped)
  const touched = new Set(changed)
  for (const [a, b] of net.curbReturns.map(streetKeysOf)) {
    if (changed.has(a) && net.byKey.has(b)) touched.add(b)
    if (changed.has(b) && net.byKey.has(a)) touched.add(a)
  }
  const areas = coveredAreas(net, reshaped)
  for (const street of net.streets) {
    if (touched.has(street.key)) continue
    const isHidden = hidersOf(street).some((key) => reshaped.has(key) || !net.byKey.has(key))
    if (isHidden || areas.some((area) => outlinesMeet(area, outlineOf(street)))) touched.add(street.key)
  }
  return { changed, touched: withWholeRoads(net, touched) }
}

/** Corners and lane lines reach over joints, from one to the next. */
function withWholeRoads({ byKey }: StreetNet, keys: ReadonlySet<number>): Set<number> {
  const all = new Set(keys)
  for (const key of all)
    for (const next of byKey.get(key)?.connected ?? []) if (byKey.has(next.key)) all.add(next.key)
  return all
}

/** The streets under which its stripes vanished until now. */
function hidersOf({ stripes }: NetStreet): number[] {
  return stripes.flatMap(({ record }) =>
    (record.hiddenSegments ?? []).flatMap(({ relatedStreetKey }) => relatedStreetKey ?? []),
  )
}

/** A street that lost the other one of a corner has changed too. */
function changedKeys({ streets, byKey, curbReturns }: StreetNet, { changed }: StreetChanges): Set<number> {
  const keys = new Set(changed?.filter((key) => byKey.has(key)) ?? streets.map((street) => street.key))
  for (const [a, b] of curbReturns.map(streetKeysOf)) {
    if (!byKey.has(a) && byKey.has(b)) keys.add(b)
    if (!byKey.has(b) && byKey.has(a)) keys.add(a)
  }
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
