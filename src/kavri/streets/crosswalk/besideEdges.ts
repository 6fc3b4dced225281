import { GeomLine } from '../../utility/GeomLine'
import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { cachedByText } from '../../utility/pathData'
import { sinDeg } from '../../utility/UtilityMath'
import { crossingAt } from '../engine/crossingPoints'
import { type KeptEnds, placingOn } from '../keptPlaces'
import type { IntersectionAreaRecord } from '../records'

/** Inches from the edge of an intersection within which things keep their distance, if there is room. */
export const REACH = 480
/** How much of the way between two edges may be within reach of each. */
const SHARE = 0.4

/** The way of a street, and where others meet it. */
export interface Course {
  axis: GeomPolyArc
  areas: readonly IntersectionAreaRecord[]
}

export interface NewPlace {
  point: GeomPoint
  /** Degrees by which the street turns there. */
  turn: number
  /** The same for the edge of the intersection beside it. */
  edgeTurn: number
}

const SIDES = ['start', 'stop'] as const
type Side = (typeof SIDES)[number]

/** Where a line along the street meets the edge of an intersection, or its own end. */
interface Edge {
  at: number
  /** Degrees from the line to the edge. */
  angle: number
}

/** The edges of an intersection on such a line. At an end of the street there is one only. */
interface Span {
  area: IntersectionAreaRecord
  start?: Edge
  stop?: Edge
}

/** An edge before and after an edit. */
interface Bound {
  from: Edge
  to: Edge
}

/** The street's own end. */
function endAt(at: number): Bound {
  const end = { at, angle: 90 }
  return { from: end, to: end }
}

/**
 * Where a point on a street comes to lie: it keeps its distance from the edge of the intersection beside it. What lies
 * farther off gives way the less, the farther it is: nothing overtakes another, and all comes back with the edge.
 * Nothing for points beyond the street's ends, or where it would get into an intersection or out of it.
 */
export function placeBeside(
  before: Course,
  after: Course,
  kept: KeptEnds,
  point: GeomPoint,
): NewPlace | undefined {
  const offsets = before.axis.getOffsetsToPoint(point)
  if (!offsets) return undefined
  const [line, newLine] = [before, after].map(({ axis }) => lineBeside(axis, offsets.normal))
  const length = line.getLength()
  const at = line.getOffsetsToPoint(point)?.fromStart ?? -1
  if (at < 0 || at > length) return undefined
  const carry = placingOn(line, newLine, kept, [at])
  const [spans, newSpans] = [spansOn(line, before), spansOn(newLine, after)]
  const found = spans.flatMap((span) =>
    SIDES.flatMap((side): Bound | [] => {
      const [from, to] = [span[side], findAgain(newSpans, span, side)?.[side]]
      return from && to ? { from: { ...from, at: carry(from.at) }, to } : []
    }),
  )
  const place = follow(carry(at), found, newLine.getLength())
  if (!place || isWithin(spans, at) !== isWithin(newSpans, place.at)) return undefined
  const [was, now] = [line.getAlignmentAtLength(at)!, newLine.getAlignmentAtLength(place.at)!]
  const turn = now.rotateDeg - was.rotateDeg
  return { point: now.ptAlign, turn, edgeTurn: turn + place.turn }
}

function lineBeside(axis: GeomPolyArc, normal: number): GeomPolyArc {
  const line = axis.clone()
  line.offsetNormal(normal)
  return line
}

const spansOn = (line: GeomPolyArc, { areas }: Course): Span[] =>
  areas.map((area) => ({
    area,
    start: edgeOn(line, area.edgeStart, -1),
    stop: edgeOn(line, area.edgeStop, 1),
  }))

function edgeOn(line: GeomPolyArc, text: string | undefined, direction: 1 | -1): Edge | undefined {
  if (!text) return undefined
  const edge = readEdge(text)
  const at = crossingAt(line, edge, direction)
  const { ptAlign, rotateDeg } = line.getAlignmentAtLength(at)!
  return { at, angle: edge.getTangentsAtPoints([ptAlign])[0] - rotateDeg }
}

const isWithin = (spans: readonly Span[], at: number) =>
  spans.some(({ start, stop }) => {
    const [isBehind, isBefore] = [!start || at >= start.at, !stop || at <= stop.at]
    // Round a loop, it may run across the start.
    return start && stop && start.at > stop.at ? isBehind || isBefore : isBehind && isBefore
  })

/** Goes on beyond the borders, for what was painted on lanes that the street has lost. */
const readEdge = cachedByText((text) => {
  const edge = readPolyArc(text)
  const length = edge.getLength()
  const [before, start, stop, behind] = [-REACH, 0, length, length + REACH].map((at) =>
    edge.getPointAtLength(at),
  )
  return new GeomPolyArc([new GeomLine(before, start), ...edge.arrSegments, new GeomLine(stop, behind)])
})

/** The area that the same street bounds there: others may have joined it on the other side. */
function findAgain(spans: readonly Span[], { area }: Span, side: Side): Span | undefined {
  const cornersOf = ({ startB1key, startB2key, stopB1key, stopB2key }: IntersectionAreaRecord) =>
    String(side === 'start' ? [startB1key, startB2key] : [stopB1key, stopB2key])
  return (
    spans.find((one) => cornersOf(one.area) === cornersOf(area)) ??
    spans.find((one) => one.area.key === area.key)
  )
}

const steepness = ({ angle }: Edge) => Math.abs(sinDeg(angle))

/** Nothing when one edge has passed another. */
function follow(
  at: number,
  edges: readonly Bound[],
  length: number,
): { at: number; turn: number } | undefined {
  const last = edges.filter(({ from }) => from.at <= at).sort((a, b) => b.from.at - a.from.at)[0] ?? endAt(0)
  const next =
    edges.filter(({ from }) => from.at > at).sort((a, b) => a.from.at - b.from.at)[0] ?? endAt(length)
  const room = Math.min(next.from.at - last.from.at, next.to.at - last.to.at)
  const least = Math.min(...[last, next].flatMap(({ from, to }) => [steepness(from), steepness(to)]))
  const reach = Math.min(REACH, SHARE * room * least)
  if (!(reach > 0)) return undefined
  const limitOf = ({ from, to }: Bound, way: 1 | -1) =>
    [from, to].map((edge) => edge.at + (way * reach) / steepness(edge))
  const [[first, firstNow], [end, endNow]] = [limitOf(last, 1), limitOf(next, -1)]
  const beside = at <= first ? last : at >= end ? next : undefined
  if (beside) {
    const { from, to } = beside
    const distance = ((at - from.at) * steepness(from)) / steepness(to)
    return { at: to.at + distance, turn: smallestTurn(to.angle - from.angle) }
  }
  const still = [Math.max(first, firstNow) + REACH, Math.min(end, endNow) - REACH]
  const marks = [
    [first, firstNow],
    ...(still[0] < still[1] ? still.map((one) => [one, one]) : []),
    [end, endNow],
  ]
  const i = marks.findIndex(([from]) => at <= from)
  const [[a, aNow], [b, bNow]] = [marks[i - 1], marks[i]]
  return { at: aNow + ((at - a) * (bNow - aNow)) / (b - a), turn: 0 }
}

/** Between lines, which have no direction. */
const smallestTurn = (degrees: number) => degrees - 180 * Math.round(degrees / 180)
