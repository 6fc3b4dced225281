import { streetIntersectionLocation } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import type { IntersectionAreaRecord } from '../records'
import { commonPoints, crossingAt } from './crossingPoints'
import type { NetStreet, StreetNet } from './net'

// An area is the stretch of a street where others cross or join it. The street's lane lines end some way before it,
// begin again some way behind it, or go on through it; users set these distances by hand, or leave them as usual. Each
// edit finds the areas anew, and this file says from which former area a new one takes over what was chosen:
//
// 1. The same corners bound it as before: from that one, with all that was chosen.
// 2. Another street has come, gone or moved there, so that it has other corners: the ends of the lane lines before it
//    and those behind it each come from a former area that is gone, found by `findLines`.
// 3. A street that had made one area of several (these are kept in `covered`) is gone: they come back as they were,
//    but for what the user has changed since (`isTakenOver`, `isNewChoice`).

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

/** For each area the former one from which it takes the ends of its lane lines on that side; each serves one only. */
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
  // Where one area comes of two, or two of one, the outermost ends stay.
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
  /** What has hardly moved: first where a corner is the same, then the nearest. */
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
  // The surest matches first: each pass serves areas that have found none yet, with former ones that are still free.
  // One of two side streets is pulled out of their common area: what was set before it goes along.
  take(isSameEdge, isByHand)
  // A street joins two narrow ones beside a wide road: what is as usual stays so, whatever was set between them.
  take((one, area) => isSameEdge(one, area, side) && lie(isOneInOther)(one, area))
  // One of its streets moves on, and the next one comes to the area: what was set stays at its place.
  takeNearest(isByHand)
  // A street with a distance of its own joins an area: what was usual there stays so.
  takeNearest(() => true)
  // A street leaves an area, which shrinks by more than half the road's width: it keeps what was set,
  take(lie(isOneInOther), isByHand)
  // also if the street comes back to the road on the other side of it.
  take(lie(overlap), isByHand)
  // A street takes what was set behind it along to another area.
  take(shareCorner, isByHand)
  // The same for what is as usual: it still tells whether the lane lines go on through the area.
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

/** Whether the same street bounds them on that side. */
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
 * A street that was itself turned by 180° comes into the area where it left it. What was chosen has turned with it;
 * but where the street ends in the area, there are lane lines on one side only, and that is now the other one.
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

/**
 * Whether the user has shown or hidden the lane lines while one area covered several. It may also have had that from
 * one of these.
 */
function isNewChoice(chosen: Area | undefined, covered: readonly Area[]): boolean {
  return !!chosen && !covered.some((one) => isChosen(one) && one.suppressStripes === chosen.suppressStripes)
}

/**
 * Whether what was found for an area that comes back isn't its own. The one that covered it also had distances of its
 * neighbours, and usual ones of the street that is gone.
 */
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
