import { GeomLine } from '../../utility/GeomLine'
import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomPolyArc, type Intersection } from '../../utility/GeomPolyArc'
import { lineBeside } from '../lineBeside'
import { fillPathData, outlineBetween } from '../outline'
import { commonPoints, SAME_POINT } from './crossingPoints'
import { endsOf, findSideStreets, hasEnds, type StreetAt, type StreetEnd } from './cutRoads'
import {
  areJoined,
  bordersOf,
  goesOn,
  type NetStreet,
  type NetStripe,
  type PavedBorder,
  type StreetNet,
} from './net'
import { endLines, isInBox, isInStreet, outlineOf, outwardOf } from './outline'
import { pathOf, pieceOf, pointOnPath } from './paths'

/** Street widths by which a border is cut or lengthened: streets at a sharper angle run along each other. */
const FARTHEST = 3

/** Inches by which a transition is paved beyond its ends. */
const OVERLAP = 24

/** For the first and the last border the street in which it ends at a slant, if any. */
type SlantedEnd = readonly (NetStreet | undefined)[]

/** That end: the end of the axis, and for each border the other street with the line along it through that. */
interface EndLine {
  axisEnd: GeomPoint
  sides: readonly (Side | undefined)[]
}

interface Side {
  other: NetStreet
  along: GeomPolyArc
}

/**
 * The net with each street that ends in another one at a slant paved just as far as that: a border that
 * would come out on the far side is cut, and one that ends before the other street goes on into it.
 */
export function withSlantedEnds(net: StreetNet): StreetNet {
  const boxes = net.streets.map((street) => outlineOf(street).box)
  const streetAt: StreetAt = (point, street) =>
    net.streets.find(
      (other, i) =>
        isInBox(boxes[i], point) && other !== street && !areJoined(street, other) && isInStreet(other, point),
    )
  const sideStreetsAt = findSideStreets(net.streets, streetAt)
  const found = net.streets.map((street) => {
    if (!hasEnds(street)) return { street, others: [] }
    const [start, stop] = endsOf(street).map((end) => end && slantAt(street, end, streetAt, sideStreetsAt))
    return {
      street: start || stop ? slanted(street, start, stop) : street,
      others: [...(start ?? []), ...(stop ?? [])],
    }
  })
  const streets = net.streets.map((street, i) => {
    const { street: result, others } = found[i]
    // A turn bay that is cut itself leaves the room to the border beside it.
    const isFree = (point: GeomPoint) => {
      const other = streetAt(point, street)
      return !other || others.includes(other) || !isInStreet(found[net.streets.indexOf(other)].street, point)
    }
    return pointsAhead(result).every(isFree) ? result : street
  })
  if (streets.every((street, i) => street === net.streets[i])) return net
  return { ...net, streets, byKey: new Map(streets.map((street) => [street.key, street])) }
}

function slantAt(
  street: NetStreet,
  end: StreetEnd,
  streetAt: StreetAt,
  sideStreetsAt: (street: NetStreet, end: StreetEnd) => SlantedEnd,
): SlantedEnd | undefined {
  const [middle, ...corners] = end
  const crossed = streetAt(middle, street)
  const others =
    crossed && goesOnBeside(crossed, street, middle)
      ? corners.map((corner) => (streetAt(corner, street) ? undefined : crossed))
      : sideStreetsAt(street, end)
  return others.some(Boolean) ? others : undefined
}

/** Some points where the borders go on beyond their ends. */
function pointsAhead({ paved = [], stripes }: NetStreet): GeomPoint[] {
  return paved.flatMap(({ from, to }, i) => {
    const { path, length } = stripes.at(-i)!
    const [before, behind] = [Math.min(from, 0), Math.max(to - length, 0)]
    return [0.2, 0.4, 0.6, 0.8].flatMap((part) => [
      ...(before < 0 ? [pointOnPath(path, part * before)] : []),
      ...(behind > 0 ? [pointOnPath(path, length + part * behind)] : []),
    ])
  })
}

/** Two streets that end beside each other meet there as they are. */
function goesOnBeside(street: NetStreet, { width }: NetStreet, point: GeomPoint): boolean {
  const { kind, axis, isClosed } = street
  if (kind === 'transition') return false
  const at = axis.getOffsetsToPoint(point)!.fromStart
  const [before, behind] = [at, axis.getLength() - at]
  const [isJoinedBefore, isJoinedBehind] = goesOn(street)
  return isClosed || ((before > width || isJoinedBefore) && (behind > width || isJoinedBehind))
}

const pavements = new WeakMap<NetStreet, string>()

/** Path data of the street's pavement, not closed. */
export function pavementOf(street: NetStreet): string {
  let pavement = pavements.get(street)
  if (pavement === undefined) {
    pavement =
      transitionOutline(street) ??
      pavedOutline(street)?.getSvgPathData() ??
      fillPathData(bordersOf(street).map(({ record }) => record)) ??
      ''
    pavements.set(street, pavement)
  }
  return pavement
}

/** It reaches straight under the streets that it joins: where two fills only touch, the ground shines through. */
function transitionOutline(street: NetStreet): string | undefined {
  const lines = street.kind === 'transition' ? endLines(street) : []
  if (lines.length < 2) return undefined
  const borders = bordersOf(street).map(({ path }) => path)
  const ahead = OVERLAP * outwardOf(street, borders[0])
  const [before, behind] = lines.map(({ ptStart, ptStop }, i) => {
    const line = new GeomLine(ptStart.clone(), ptStop.clone())
    line.offsetNormal(i === 0 ? -ahead : ahead)
    return [line.ptStart, line.ptStop]
  })
  const [first, last] = borders.map((path, i) => {
    const [start, stop] = [path.getPointStart()!, path.getPointStop()!]
    return new GeomPolyArc([
      new GeomLine(before[i], start),
      ...path.arrSegments,
      new GeomLine(stop, behind[i]),
    ])
  })
  return outlineBetween(first.getSvgPathData(), last)
}

function pavedOutline({ paved, pavedEnds }: NetStreet): GeomPolyArc | undefined {
  if (!paved || !pavedEnds) return undefined
  const [last, start] = [paved[1].path.clone(), pavedEnds[0].clone()]
  last.reverse()
  start.reverse()
  const closing = start.isStraight() ? [] : start.arrSegments
  return new GeomPolyArc([
    ...paved[0].path.arrSegments,
    ...pavedEnds[1].arrSegments,
    ...last.arrSegments,
    ...closing,
  ])
}

/** Whether the ends of an unedited street have been cut or lengthened since it had that pavement, or no longer are. */
export function hasNewEnds(street: NetStreet, before: string): boolean {
  const now = pavementOf(street)
  if (now === before || !hasEnds(street)) return false
  const [a, b] = [now, before].map((text) => readPolyArc(text).arrSegments)
  const isMoved = (point: GeomPoint, last: GeomPoint) => !point.proximityTest(last, SAME_POINT)
  return (
    a.length !== b.length ||
    a.some(({ ptStart, ptStop }, i) => isMoved(ptStart, b[i].ptStart) || isMoved(ptStop, b[i].ptStop))
  )
}

const known = new WeakMap<NetStreet, { ends: unknown; result: NetStreet }>()

/** The same street as long as those that it ends in are the same. */
function slanted(street: NetStreet, start?: SlantedEnd, stop?: SlantedEnd): NetStreet {
  const last = known.get(street)
  const ends = [start?.[0], start?.[1], stop?.[0], stop?.[1]]
  if (Array.isArray(last?.ends) && last.ends.every((end, i) => end === ends[i])) return last.result
  const result = pave(street, start, stop)
  known.set(street, { ends, result })
  return result
}

function pave(street: NetStreet, slantedStart?: SlantedEnd, slantedStop?: SlantedEnd): NetStreet {
  const borders = bordersOf(street)
  const start = slantedStart && endLine(slantedStart, street.axis.getPointStart()!)
  const stop = slantedStop && endLine(slantedStop, street.axis.getPointStop()!)
  const starts = start && fitEnds(street, borders, start, true)
  const stops = stop && fitEnds(street, borders, stop, false)
  const paved = borders.map(({ path, length }, i): PavedBorder => {
    const [from, to] = [starts?.[i] ?? 0, stops?.[i] ?? length]
    const piece = pieceOf(path, from, to)
    const ringAt = (end: EndLine | undefined, isWhole: boolean) =>
      isWhole && end?.sides[i]?.other.isClosed ? end.sides[i].other : undefined
    const rings = [ringAt(start, from === 0), ringAt(stop, to === length)]
    return { path: piece, box: piece.getBoundingBox()!, from, to, rings }
  })
  if (paved.some(({ from, to }) => to - from <= SAME_POINT)) return street
  const atStart = paved.map(({ path }) => path.getPointStart()!)
  const atStop = paved.map(({ path }) => path.getPointStop()!)
  const pavedEnds = [lineAcross(atStart, starts && start), lineAcross(atStop, stops && stop)]
  const onAxis = (point: GeomPoint) => street.axis.getOffsetsToPoint(point)!.fromStart
  const pavedAxis = { from: Math.max(0, ...atStart.map(onAxis)), to: Math.min(...atStop.map(onAxis)) }
  return { ...street, paved, pavedEnds, pavedAxis }
}

function endLine(others: SlantedEnd, axisEnd: GeomPoint): EndLine {
  const sides = others.map((other) => {
    if (!other) return undefined
    return { other, along: lineBeside(other.axis, other.axis.getOffsetsToPoint(axisEnd)!.normal) }
  })
  return { axisEnd, sides }
}

/**
 * Straight, unless that would come out of the street that it ends in: then from the end of the axis along
 * that street, and to a border that ends elsewhere as the street was drawn.
 */
function lineAcross(corners: GeomPoint[], end?: EndLine): GeomPolyArc {
  const straight = pathOf(new GeomLine(corners[0], corners[1]))
  if (!end) return straight
  const { axisEnd, sides } = end
  const staysIn = (other: NetStreet) => {
    const beside = corners.filter((corner, i) => sides[i]?.other === other && !isInStreet(other, corner))
    return commonPoints(straight, outlineOf(other).sides).length <= beside.length
  }
  if (sides.every((side) => !side || staysIn(side.other))) return straight
  // A border that ends elsewhere may still lie in the street in which the other one ends.
  const [toFirst, toLast] = corners.map((corner, i) => halfAcross(corner, axisEnd, sides[i] ?? sides[1 - i]!))
  toFirst.reverse()
  return new GeomPolyArc([...toFirst.arrSegments, ...toLast.arrSegments])
}

/** From the end of the axis to that of a border. */
function halfAcross(corner: GeomPoint, axisEnd: GeomPoint, { other, along }: Side): GeomPolyArc {
  const half = isInStreet(other, corner) ? along.cutBetweenPoints(axisEnd, corner) : undefined
  if (!half?.arrSegments.length) return pathOf(new GeomLine(axisEnd, corner))
  if (half.getPointStop()!.distance(axisEnd) < half.getPointStart()!.distance(axisEnd)) half.reverse()
  // The other street may end before either of them.
  const [first, last] = [
    new GeomLine(axisEnd, half.getPointStart()!),
    new GeomLine(half.getPointStop()!, corner),
  ]
  if (first.getLength() > SAME_POINT) half.arrSegments.unshift(first)
  if (last.getLength() > SAME_POINT) half.arrSegments.push(last)
  return half
}

/** How far the borders go, as distances along them: to the line through the axis' end along the other street. */
function fitEnds(
  street: NetStreet,
  borders: readonly NetStripe[],
  { sides }: EndLine,
  atStart: boolean,
): number[] | undefined {
  const reach = FARTHEST * street.width
  const fits = borders.map(({ path, length }, i) => {
    const end = atStart ? 0 : length
    const side = sides[i]
    if (!side) return end
    const { other, along } = side
    const from = Math.max(end - reach, atStart ? -reach : 0)
    const piece = pieceOf(path, from, Math.min(end + reach, atStart ? length : length + reach))
    // Through a ring it rather ends there than goes on across the island.
    const far = (at: number) =>
      Math.abs(at - end) * (other.isClosed && (atStart ? at < end : at > end) ? 2 : 1)
    const nearest = (distances: number[]) =>
      distances
        .filter((at) => isInStreet(other, pointOnPath(piece, at)))
        .map((at) => from + at)
        .sort((a, b) => far(a) - far(b))[0]
    const reached = nearest(commonPoints(piece, along).map(({ offset0 }) => offset0))
    const passed = reached ?? nearest(middlesBetween(commonPoints(piece, outlineOf(other).sides)))
    // Beside a ring there may be nothing to go on to, but its island stays clear.
    return passed ?? (other.isClosed ? end : undefined)
  })
  return fits.every((fit) => fit !== undefined) ? fits : undefined
}

/** A border may pass along the side of a ring without coming as far as the axis. */
function middlesBetween(crossings: readonly Intersection[]): number[] {
  const places = crossings.map(({ offset0 }) => offset0).sort((a, b) => a - b)
  return places.slice(1).map((place, i) => (places[i] + place) / 2)
}
