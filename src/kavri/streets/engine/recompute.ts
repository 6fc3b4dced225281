import { findSpans } from './areaSpans'
import { areasOf } from './areas'
import { findBreakLines } from './breakLines'
import { indexByStripe } from './grouped'
import { joinCorners } from './joinCorners'
import { junctionFills } from './junctionFills'
import type { CurbReturn, NetStreet, StreetChanges, StreetNet, StreetPlan } from './net'
import { planStreet } from './planStreet'
import { scopeOf, streetKeysOf } from './scope'

/** Joins the streets that an edit concerns. Nothing is written: the plan says what the drawing must become. */
export function recompute(net: StreetNet, changes: StreetChanges): StreetPlan {
  const { changed, touched } = scopeOf(net, changes)
  const corners = joinCorners(net, touched)
  const all = [...corners.byKey.values()]
  const curbReturnsOn = indexByStripe(all, (record) => record)
  const curbReturnsInto = indexByStripe(all, ({ extendedInfo }) => extendedInfo && nameOf(extendedInfo))
  const before = new Set(net.curbReturns)
  const isSettled = (one: CurbReturn) => before.has(one) && !streetKeysOf(one).some((key) => changed.has(key))
  const streets = net.streets.filter(({ key }) => touched.has(key))
  const areas = new Map(
    streets.map((street) => {
      const spans = findSpans(findBreakLines(net, street, curbReturnsOn), street.isClosed)
      return [street, areasOf(net, street, spans, corners.byKey, isSettled)]
    }),
  )
  const areasAlong = (street: NetStreet) => areas.get(street) ?? street.areas
  const surroundings = { net, areasAlong, curbReturnsOn, curbReturnsInto }
  const { added, deleted } = corners
  return {
    curbReturns: { added, changed: corners.changed, deleted },
    corners: all,
    streets: streets.map((street) => planStreet(street, changed.has(street.key), surroundings)),
    junctionFills: junctionFills(net.streets.flatMap(areasAlong), corners.byKey),
    nextKey: net.nextKey + added.length,
  }
}

function nameOf({ streetKey, stripeKey }: { streetKey: number; stripeKey: number }) {
  return { keyStreet: streetKey, keyStripe: stripeKey }
}
