import { divideStreet } from './divideStreet'
import { joinCorners } from './joinCorners'
import { junctionFills } from './junctionFills'
import {
  type CurbReturn,
  type NetStreet,
  type StreetChanges,
  type StreetNet,
  type StreetPlan,
  streetKeysOf,
} from './net'
import { Places } from './places'
import { planStreet } from './planStreet'
import { scopeOf } from './scope'

/** Joins the streets that an edit concerns. Nothing is written: the plan says what the drawing must become. */
export function recompute(net: StreetNet, changes: StreetChanges): StreetPlan {
  const { changed, touched } = scopeOf(net, changes)
  const streets = net.streets.filter(({ key }) => touched.has(key))
  const { byKey, added, changed: refitted, deleted, gone } = joinCorners(net, touched)
  const corners = [...byKey.values()]
  const before = new Set(net.curbReturns)
  const isSettled = (one: CurbReturn) => before.has(one) && !streetKeysOf(one).some((key) => changed.has(key))
  const joints = streets.flatMap(({ connected }) => connected.map(({ key }) => key))
  const places = new Places(corners, new Set([...touched, ...joints]))
  const divided = new Map(
    streets.map((street) => [street, divideStreet(net, street, places, { byKey, gone, isSettled })]),
  )
  const areasAlong = (street: NetStreet) => divided.get(street)?.areas ?? street.areas
  const extended = corners.filter(({ stripes }) => stripes.some(({ extendedInfo }) => extendedInfo))
  const surroundings = { net, areasAlong, places, extended }
  return {
    curbReturns: { added, changed: refitted, deleted },
    corners,
    streets: streets.map((street) => planStreet(street, changed.has(street.key), surroundings)),
    junctionFills: junctionFills(net.streets.flatMap(areasAlong), byKey),
    breakLines: [...divided.values()].flatMap(({ lines }) => lines),
    nextKey: net.nextKey + added.length,
  }
}
