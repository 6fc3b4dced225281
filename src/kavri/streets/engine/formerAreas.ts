import { streetIntersectionLocation } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import type { IntersectionAreaRecord } from '../records'
import { commonPoints, crossingAt } from './crossingPoints'
import type { NetStreet, StreetNet } from './net'

// Every edit finds the areas along a street anew: the stretches where others cross or join it. What the user chose
// for the former ones comes along: how far before an area the lane lines end, and behind it, and whether they go on
// through it. For each new area this file decides where that comes from:
//
// 1. The same corners bound an area as before: it is that one, with all that was chosen.
// 2. Else each of its two sides looks for a line of its own among those that have lost their area (`findLines`).
// 3. A third street that lay over the crossing is gone: what was kept from before it came counts, unless the user has
//    chosen something else since (`isTakenOver`, `isNewChoice`).
//
// A line at the usual distance was not set by hand. It gives way to one that was, except where it still lies: there a
// line from elsewhere would be wrong.

type Area = IntersectionAreaRecord
export type AreaKeys = Pick<Area, 'startB1key' | 'startB2key' | 'stopB1key' | 'stopB2key'>
/** What is known of an area before it takes over what the user made of former ones. */
export type BareArea = AreaKeys & Pick<Area, 'edgeStart' | 'edgeStop'>
type Side = 'start' | 'stop'

/** Where an area takes over what the user chose. */
export interface Former {
  /** The area itself, as it was. */
  same?: Area
  /** How far its lane lines end before it, and behind it. */
  start?: Area
  stop?: Area
  /** Whether it shows them. */
  shown?: Area
}

/** Inches. */
const SAME = 1

const { streetStart, streetStop } = streetIntersectionLocation

/**
 * Finds the former areas of a street again, whatever other streets came or went: by their corners, else by
 * their places. `seen` are those that the edit may have changed. They count more than what a third street
 * covers, for that was chosen before.
 */
export function findFormer(
  { lastOutlines, settings }: StreetNet,
  street: NetStreet,
  areas: readonly BareArea[],
  seen: readonly Area[],
): Former[] {
  const isCopy = !lastOutlines.has(street.key)
  const covered = street.covered?.areas ?? []
  const isThere = (one: Area) => areas.some((area) => isSameArea(one, area) || isSameArea(one, turned(area)))
  const uncovered = covered.filter(isThere)
  const own = areas.map((area) => findSame(seen, area))
  const rest = seen.filter((one) => !isThere(one))
  const changed = areas.filter((_, i) => !own[i])
  const [starts, stops] = (['start', 'stop'] as const).map((side) =>
    findLines(street, changed, rest, side, isCopy, settings.interiorStripeSetback),
  )
  return areas.map((area, i) => {
    const same = own[i]
    if (same) return { same, start: same, stop: same, shown: same }
    const known = findSame(covered, area)
    const lineAt = (side: Side, found: typeof starts) =>
      found.get(area) ?? rest.find((one) => isSameEdge(one, area, side))
    const [start, stop] = [lineAt('start', starts), lineAt('stop', stops)]
    const linesAt = (side: Side, line: Area | undefined) =>
      line && !(known && isTakenOver(line, area, uncovered, side, settings.interiorStripeSetback))
        ? line
        : (known ?? covered.find((one) => shareCorner(one, area, side)))
    const former = { start: linesAt('start', start), stop: linesAt('stop', stop) }
    const isKnown = known && !isNewChoice([start, stop].find(isChosen), covered)
    return {
      ...former,
      same: known,
      shown: isKnown ? known : [start ?? former.start, stop ?? former.stop].find(isChosen),
    }
  })
}

/** For each area the former one whose lines on that side are its own now; each goes to one area only. */
function findLines(
  street: NetStreet,
  areas: readonly BareArea[],
  former: readonly Area[],
  side: Side,
  isCopy: boolean,
  usual: number,
): Map<BareArea, Area> {
  const found = new Map<BareArea, Area>()
  if (areas.length === 0) return found
  // Of areas that are joined, or cut in two, the outermost lines stay.
  const fromOutside = <One>(list: readonly One[]) => (side === 'start' ? list : list.toReversed())
  const free = new Set(fromOutside(former.filter((area) => edgeAt(area, side))))
  const before = new Map([...free].map((area) => [area, isCopy ? placeOnCopy(area) : placeOf(street, area)]))
  const now = new Map(
    areas.map((area) => [area, inTurns(street, placeOf(street, area, Number.POSITIVE_INFINITY))]),
  )
  const lie = (how: typeof overlap) => (one: Area, area: BareArea) =>
    now.get(area)!.some((place) => how(before.get(one)!, place))
  const take = (
    belong: (one: Area, area: BareArea, side: Side) => boolean,
    isMeant: (one: Area) => boolean = () => true,
  ) => {
    for (const area of fromOutside(areas)) {
      const match =
        !found.has(area) &&
        edgeAt(area, side) &&
        [...free].find((one) => isMeant(one) && belong(one, area, side))
      if (!match) continue
      found.set(area, match)
      free.delete(match)
    }
  }
  const end = side === 'start' ? 0 : 1
  /** What has hardly moved: the nearest first. */
  const takeNearest = (isMeant: (one: Area) => boolean) => {
    const pairs = areas.flatMap((area) =>
      [...free].filter(isMeant).flatMap((one) => {
        const was = before.get(one)!
        const places = now.get(area)!.filter((place) => overlap(was, place))
        return places
          .filter((place) => Math.abs(place[end] - was[end]) < street.width / 2)
          .map((place) => ({
            area,
            one,
            distance: farness(was, place),
            isApart: +!shareCorner(one, area, side),
          }))
      }),
    )
    for (const { area, one } of pairs.sort((a, b) => a.isApart - b.isApart || a.distance - b.distance)) {
      if (found.has(area) || !free.has(one) || !edgeAt(area, side)) continue
      found.set(area, one)
      free.delete(one)
    }
  }
  const isByHand = (one: Area) => isSet(one, side, usual)
  // Each pass serves the areas that have no line yet, from the lines that are still free: the surest matches first.
  // A side street has moved, or left a crossing with two: a line goes along with the street that it lies before.
  take(isSameEdge, isByHand)
  // A usual line keeps its place before the same street, so that none of the following comes there.
  take((one, area) => isSameEdge(one, area, side) && lie(isOneInOther)(one, area))
  // Another street has come or gone beside it: a line stays where it was, though it now lies before another street.
  takeNearest(isByHand)
  takeNearest(() => true)
  // Lines set by hand that did move. Their area has grown or shrunk,
  take(lie(isOneInOther), isByHand)
  // has moved by less than its length,
  take(lie(overlap), isByHand)
  // or farther, and one of its corners is left.
  take(shareCorner, isByHand)
  // The same for usual lines. They only tell whether lane lines go on through the area.
  take(lie(isOneInOther))
  take(lie(overlap))
  take(shareCorner)
  return found
}

const setbacksOf = ({ stripeSetbacksStart, stripeSetbacksStop }: Area, side: Side) =>
  (side === 'start' ? stripeSetbacksStart : stripeSetbacksStop) ?? []

const isSet = (area: Area, side: Side, usual: number) =>
  setbacksOf(area, side).some(({ offset }) => offset !== usual)

const edgeAt = (area: BareArea, side: Side) => (side === 'start' ? area.edgeStart : area.edgeStop)

/** Distances along the axis, between which an area lies; not a number when the street has left the place. */
type Place = readonly [from: number, to: number]

function placeOf(
  { axis, width, isClosed }: NetStreet,
  { edgeStart, edgeStop }: BareArea,
  reach = width / 2,
): Place {
  const at = (edgePathData: string, direction: 1 | -1) => {
    const edge = readPolyArc(edgePathData)
    if (commonPoints(axis, edge).length > 0) return crossingAt(axis, edge, direction)
    const { fromStart, normal } = axis.getOffsetsToPoint(edge.getMidPoint())!
    return Math.abs(normal) < reach ? fromStart : Number.NaN
  }
  const from = edgeStart ? at(edgeStart, -1) : Number.NEGATIVE_INFINITY
  const to = edgeStop ? at(edgeStop, 1) : Number.POSITIVE_INFINITY
  return [from, isClosed && to < from ? to + axis.getLength() : to]
}

/** A copied street comes with the areas of its original, which lie elsewhere: the lane lines tell how far along. */
function placeOnCopy({ edgeStart, edgeStop, stripeSetbacksStart, stripeSetbacksStop }: Area): Place {
  const crossing = (setbacks: Area['stripeSetbacksStart'], direction: 1 | -1) => {
    const { fromStart = Number.NaN, offset = 0 } = setbacks?.[Math.floor(setbacks.length / 2)] ?? {}
    return fromStart - direction * offset
  }
  return [
    edgeStart ? crossing(stripeSetbacksStart, -1) : Number.NEGATIVE_INFINITY,
    edgeStop ? crossing(stripeSetbacksStop, 1) : Number.POSITIVE_INFINITY,
  ]
}

/** How far both ends lie from each other. Where both streets end there, they are one. */
const farness = (a: Place, b: Place) =>
  a.reduce((sum, end, i) => sum + (end === b[i] ? 0 : Math.abs(end - b[i]!)), 0)
const overlap = (a: Place, b: Place) => a[0] < b[1] && b[0] < a[1]
const holds = (a: Place, b: Place) => a[0] <= b[0] + SAME && a[1] >= b[1] - SAME
const isOneInOther = (a: Place, b: Place) => holds(a, b) || holds(b, a)

/** Round a loop, the same place comes again. */
function inTurns({ axis, isClosed }: NetStreet, [from, to]: Place): Place[] {
  const turns = isClosed ? [0, axis.getLength(), -axis.getLength()] : [0]
  return turns.map((turn) => [from + turn, to + turn])
}

const cornersAt = (area: AreaKeys, side: Side) =>
  side === 'start' ? [area.startB1key, area.startB2key] : [area.stopB1key, area.stopB2key]

function shareCorner(a: AreaKeys, b: AreaKeys, side: Side): boolean {
  const other = cornersAt(b, side)
  return cornersAt(a, side).some((key) => key && other.includes(key))
}

/** Where a crossing is pulled apart, a line goes along with the street that it ends before. */
function isSameEdge(a: AreaKeys, b: AreaKeys, side: Side): boolean {
  return shareCorner(a, b, side) && cornersAt(a, side).every((key) => cornersAt(b, side).includes(key))
}

/** Areas are the same as long as the same curb returns bound them. */
export function isSameArea(a: AreaKeys, b: AreaKeys): boolean {
  const areSame = (a1: number, a2: number, b1: number, b2: number) =>
    Math.min(a1, a2) === Math.min(b1, b2) && Math.max(a1, a2) === Math.max(b1, b2)
  return (
    areSame(a.startB1key, a.startB2key, b.startB1key, b.startB2key) &&
    areSame(a.stopB1key, a.stopB2key, b.stopB1key, b.stopB2key)
  )
}

function turned({ startB1key, startB2key, stopB1key, stopB2key }: AreaKeys): AreaKeys {
  return { startB1key: stopB1key, startB2key: stopB2key, stopB1key: startB1key, stopB2key: startB2key }
}

/**
 * A street that was turned round comes into the area where it left it. Its lines keep their distances at both
 * sides, for they turned with it; where the street ends in the area there is one side only.
 */
function findSame(known: readonly Area[], area: AreaKeys): Area | undefined {
  const same = known.find((one) => isSameArea(one, area))
  if (same) return same
  const last = known.find((one) => isSameArea(one, turned(area)))
  if (!last || (last.edgeStart && last.edgeStop)) return last
  const { stripeSetbacksStart, stripeSetbacksStop } = last
  return { ...last, stripeSetbacksStart: stripeSetbacksStop, stripeSetbacksStop: stripeSetbacksStart }
}

/** Whether the user has said what becomes of the lane lines. At an end of a street they are hidden anyway. */
function isChosen(area: Area | undefined): area is Area {
  if (!area || area.stripeVisibilityAuto || area.isOverpass || area.isUnderpass) return false
  const isAtEnd = area.intLocation === streetStart || area.intLocation === streetStop
  return !(isAtEnd && area.suppressStripes)
}

/** An area that came to cover others took over the choice for one of them; that says nothing of the rest. */
function isNewChoice(chosen: Area | undefined, covered: readonly Area[]): boolean {
  return !!chosen && !covered.some((one) => isChosen(one) && one.suppressStripes === chosen.suppressStripes)
}

/** An area that came to cover others has lines of theirs, too, and those of a third street that nobody set. */
function isTakenOver(
  line: Area,
  area: AreaKeys,
  uncovered: readonly Area[],
  side: Side,
  usual: number,
): boolean {
  if (isSameEdge(line, area, side)) return false
  if (!shareCorner(line, area, side) && !isSet(line, side, usual)) return true
  const distances = (one: Area) => String(setbacksOf(one, side).map(({ offset }) => offset))
  const owners = uncovered.filter((one) => distances(one) === distances(line))
  return owners.length > 0 && !owners.some((one) => shareCorner(one, area, side))
}
