import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { SAME_POINT } from './crossingPoints'
import { bordersOf, goesOn, type NetStreet } from './net'
import { isInStreet } from './outline'

/** Inches at most between the parts of a road that is cut in two. */
const BETWEEN_PARTS = 2

/** The cosine of 165 degrees: streets that meet at less of an angle don't go on as each other. */
const STRAIGHT_ON = -0.966

/** The street on which the point lies, other than the given one and what is joined to that. */
export type StreetAt = (point: GeomPoint, street: NetStreet) => NetStreet | undefined

/** The end of a street: that of its axis, then those of its first and its last border. */
export type StreetEnd = readonly GeomPoint[]

/** A road that is cut in two, and where. */
interface Cut {
  at: GeomPoint
  /** Inches: other streets that end so near to it end in both parts of the road. */
  reach: number
  parts: readonly NetStreet[]
}

/** A border that ends at a cut. */
interface BorderEnd {
  street: NetStreet
  corner: GeomPoint
  isBay: boolean
}

/**
 * Finds for each border at the end of a street the side street along which it ends. A street that ends where another
 * road is cut in two ends along that as if it were whole. Where a side street ends at the cut, both parts of the road
 * end along it if a turn bay would come out beside it: any other border goes on along the other part.
 */
export function findSideStreets(streets: readonly NetStreet[], streetAt: StreetAt) {
  const cuts = findCuts(streets)
  const sidesAt = (street: NetStreet, middle: GeomPoint): readonly NetStreet[] => {
    const near = cuts.filter(({ at, reach }) => at.proximityTest(middle, reach))
    if (near.length === 0) return []
    const own = near.find(({ at, parts }) => parts.includes(street) && areTogether(at, middle))
    const road = own?.parts ?? [street]
    const borders = road.flatMap((part) => borderEnds(part, middle))
    const crossed = near.find(({ parts }) => !parts.some((part) => road.includes(part)))?.parts
    if (crossed) {
      const isBeside = ({ corner }: BorderEnd) => !crossed.some((part) => isInStreet(part, corner))
      return borders.some(isBeside) ? crossed : []
    }
    const bays = borders.filter(({ street, corner, isBay }) => isBay && !streetAt(corner, street))
    return bays.flatMap((bay) => {
      const side = streetAt(middle.MidPoint(middle.MidPoint(bay.corner)), bay.street)
      return side && !road.includes(side) ? side : []
    })
  }
  return (street: NetStreet, [middle, ...corners]: StreetEnd): (NetStreet | undefined)[] => {
    const sides = sidesAt(street, middle)
    if (sides.length === 0) return []
    return corners.map((corner) => {
      const other = streetAt(corner, street)
      return sides.find((side) => leadsToward(side, middle, corner) && (!other || other === side))
    })
  }
}

function findCuts(streets: readonly NetStreet[]): Cut[] {
  const ends = streets
    .filter(hasEnds)
    .flatMap((street) => axisEnds(street).map((at) => ({ street, at })))
    .sort((a, b) => a.at.x - b.at.x)
  return ends.flatMap(({ street, at }, i) => {
    const cuts: Cut[] = []
    for (let j = i + 1; j < ends.length && ends[j].at.x - at.x <= BETWEEN_PARTS; j++) {
      const other = ends[j].street
      if (areTogether(at, ends[j].at) && goesOnAs(street, other, at))
        cuts.push({ at, reach: Math.min(street.width, other.width) / 2, parts: [street, other] })
    }
    return cuts
  })
}

/** Whether the two are parts of a road that is cut in two. */
export function arePartsOfOne(one: NetStreet, other: NetStreet): boolean {
  return axisEnds(one).some(
    (at) => axisEnds(other).some((end) => areTogether(at, end)) && goesOnAs(one, other, at),
  )
}

/** Whether the one street goes straight on as the other, where both end. */
function goesOnAs(one: NetStreet, other: NetStreet, at: GeomPoint): boolean {
  return one !== other && headingFrom(one, at).dot(headingFrom(other, at)) < STRAIGHT_ON
}

/** One inch long, from the end at the point into the street. */
function headingFrom({ axis }: NetStreet, at: GeomPoint) {
  const [start, length] = [axis.getPointStart()!, axis.getLength()]
  const [from, to] = areTogether(start, at) ? [0, 1] : [length, length - 1]
  return axis.getPointAtLength(from).getVector(axis.getPointAtLength(to))
}

function axisEnds({ axis, isClosed }: NetStreet): GeomPoint[] {
  return isClosed ? [] : [axis.getPointStart(), axis.getPointStop()].flatMap((end) => end ?? [])
}

function areTogether(a: GeomPoint, b: GeomPoint): boolean {
  return a.proximityTest(b, BETWEEN_PARTS)
}

/** Those of the street's end at the point. */
function borderEnds(street: NetStreet, middle: GeomPoint): BorderEnd[] {
  const atStart = areTogether(street.axis.getPointStart()!, middle)
  const endOf = (path: GeomPolyArc) => (atStart ? path.getPointStart()! : path.getPointStop()!)
  return bordersOf(street).map(({ path, axis }) => {
    const corner = endOf(path)
    return { street, corner, isBay: !!axis && !endOf(axis).proximityTest(corner, SAME_POINT) }
  })
}

/** Whether the street, which ends near the middle, comes from the side on which the corner lies. */
function leadsToward({ axis, width }: NetStreet, middle: GeomPoint, corner: GeomPoint): boolean {
  const at = axis.getOffsetsToPoint(middle)!.fromStart
  const from = axis.getPointAtLength(at < axis.getLength() / 2 ? at + width : at - width)
  return middle.getVector(from).dot(middle.getVector(corner)) > 0
}

/** Whether it has ends, and borders. */
export function hasEnds(street: NetStreet): boolean {
  const borders = bordersOf(street)
  const isOpen = street.kind === 'street' && !street.isClosed && street.axis.arrSegments.length > 0
  return isOpen && borders.length > 0 && borders.every(({ length }) => length > 0)
}

/** At the start, and at the stop. The road goes on at a joint. */
export function endsOf(street: NetStreet): (StreetEnd | undefined)[] {
  const paths = [street.axis, ...bordersOf(street).map(({ path }) => path)]
  const [atStart, atEnd] = goesOn(street)
  return [
    atStart ? undefined : paths.map((path) => path.getPointStart()!),
    atEnd ? undefined : paths.map((path) => path.getPointStop()!),
  ]
}
