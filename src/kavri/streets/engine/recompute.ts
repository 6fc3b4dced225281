/*
 * Turns a net and an edit into a plan of new corners, areas and stripes. The scope is found first,
 * then the corners are joined, then each touched street is divided into areas, and at last its
 * stripes are planned. This order matters, since every step reads the results of the one before.
 * Streets outside the scope are not planned, but their corners and areas can still be consulted.
 */
import type { IntersectionAreaRecord } from '../records'
import { indexOfCorners } from './cornerIndex'
import { coveredOn } from './covered'
import { divideStreet } from './divideStreet'
import { joinCorners } from './joinCorners'
import {
  type CurbReturn,
  type EndLines,
  type NetStreet,
  type StreetChanges,
  type StreetNet,
  type StreetPlan,
  streetKeysOf,
} from './net'
import { Places } from './places'
import { planStreet } from './planStreet'
import { scopeOf } from './scope'
import { setbacksAt } from './setbacks'
import { withSlantedEnds } from './slantedEnds'

/** Joins the streets that an edit concerns. Nothing is written: the plan says what the drawing must become. */
export function recompute(given: StreetNet, changes: StreetChanges): StreetPlan {
  const whole = withSlantedEnds(given)
  const { changed, touched } = scopeOf(whole, changes)
  const streets = whole.streets.filter(({ key }) => touched.has(key))
  // One joint farther than the touched streets, so that corners on the connected shapes are found
  // as well.
  const near = new Set([...touched, ...streets.flatMap(({ connected }) => connected.map(({ key }) => key))])
  const net = { ...whole, curbReturns: cornersNear(whole, near) }
  const { byKey, added, changed: refitted, deleted, covered, gone } = joinCorners(net, touched)
  const corners = [...byKey.values()]
  const before = new Set(net.curbReturns)
  // Compared by identity: a corner that was replaced by a new object counts as unsettled, even if
  // it looks the same.
  const isSettled = (one: CurbReturn) => before.has(one) && !streetKeysOf(one).some((key) => changed.has(key))
  const places = new Places(corners, near)
  let all: Places | undefined
  const placesOf = (street: NetStreet) => {
    if (near.has(street.key)) return places
    // Just the corners that were kept from joinCorners. Taking all the old ones would bring back
    // those it deleted or refitted.
    const others = () => whole.curbReturns.filter((one) => !before.has(one))
    // Built on first demand and then shared, as it covers every street of the net.
    all ??= new Places([...corners, ...others()], new Set(whole.byKey.keys()))
    return all
  }
  // All streets are divided before any is planned, because planning one may ask for the new areas
  // of another.
  const divided = new Map(
    streets.map((street) => {
      const found = divideStreet(net, street, places, { byKey, gone, isSettled })
      const endLines = changes.endLines?.get(street.key)
      const areas = endLines ? found.areas.map((area) => withEnds(net, street, area, endLines)) : found.areas
      return [street, { ...found, areas }]
    }),
  )
  // A street that was not touched keeps the areas it has.
  const areasAlong = (street: NetStreet) => divided.get(street)?.areas ?? street.areas
  const extended = corners.filter(({ stripes }) => stripes.some(({ extendedInfo }) => extendedInfo))
  const above = new Set(
    corners.flatMap(({ stripes }) => stripes.find((one) => one.isOverpass)?.keyStreet ?? []),
  )
  // Above a tunnel any street is a bridge.
  const hasTunnels = net.streets.some(({ hints }) => hints?.tunnelSections.length)
  const bridges = net.streets.filter(
    (one) =>
      above.has(one.key) ||
      hasTunnels ||
      !!one.hints?.bridgeSections.length ||
      areasAlong(one).some(({ isOverpass }) => isOverpass),
  )
  const surroundings = { net, areasAlong, places, placesOf, extended, bridges }
  return {
    curbReturns: { added, changed: refitted, deleted },
    corners,
    streets: streets.map((street) => ({
      ...planStreet(street, changed.has(street.key), surroundings),
      covered: coveredOn(street, areasAlong(street), byKey, covered),
    })),
    breakLines: [...divided.values()].flatMap(({ lines }) => lines),
    nextKey: net.nextKey + added.length,
  }
}

function withEnds(
  net: StreetNet,
  street: NetStreet,
  area: IntersectionAreaRecord,
  endLines: EndLines,
): IntersectionAreaRecord {
  // The setbacks are measured again from the edges that `endLines` gives, with -1 for the start
  // and 1 for the stop.
  const ended = endLines(area)
  const { edgeStart, edgeStop, stripeSetbacksStart, stripeSetbacksStop } = ended
  return {
    ...ended,
    stripeSetbacksStart: setbacksAt(net, street, stripeSetbacksStart, edgeStart, -1),
    stripeSetbacksStop: setbacksAt(net, street, stripeSetbacksStop, edgeStop, 1),
  }
}

/** Those of the given streets, and those that have lost a street. */
function cornersNear({ curbReturns, byKey }: StreetNet, near: ReadonlySet<number>): CurbReturn[] {
  const keys = [...indexOfCorners(curbReturns).partners.keys()]
  // A key that is no longer in the net belongs to a deleted street; its corners must be seen here
  // to be removed.
  const wanted = new Set(keys.filter((key) => near.has(key) || !byKey.has(key)))
  // Returns ahead of the filter, which would otherwise let through corners with fewer than two
  // stripes wherever they lie.
  if (wanted.size === 0) return []
  return curbReturns.filter(
    ({ stripes }) => stripes.length < 2 || stripes.some(({ keyStreet }) => wanted.has(keyStreet)),
  )
}
