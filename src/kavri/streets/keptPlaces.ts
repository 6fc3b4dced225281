import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import type { StripeLine, StripeSection } from './records'
import type { AxisSection } from './StreetLike'

/** Inches: points and lengths that differ by less are the same. */
const SAME = 0.01
/** Inches: what lies in the middle of a street, as far as one can tell, stays there. */
const EVEN = 12

/** The ends of a street that an edit of its course leaves where they are. */
export interface KeptEnds {
  start: boolean
  stop: boolean
  /** Nobody measures from this one: what the edit changes has its junctions at the other side. */
  free?: 'start' | 'stop'
}

/** Where something is found again that lay that far along a line. Beyond its ends when the line is cut off. */
export type Placing = (distance: number) => number

export function keptEnds(before: GeomPolyArc, after: GeomPolyArc): KeptEnds {
  const isSame = (a: GeomPoint | null, b: GeomPoint | null) => !!a && !!b && a.proximityTest(b, SAME)
  return {
    start: isSame(before.getPointStart(), after.getPointStart()),
    stop: isSame(before.getPointStop(), after.getPointStop()),
  }
}

/**
 * What was set by hand keeps its distance from the end that stays. Between two such ends it stays on what
 * the edit leaves alone. Of the rest, the longest stretch between two `marks` gives way, or that at the free
 * end: they keep their distance from an end, and from each other. Without any end, all keeps its proportions.
 */
export function placingOn(
  before: GeomPolyArc,
  after: GeomPolyArc,
  { start, stop, free }: KeptEnds,
  marks: readonly number[],
): Placing {
  const [length, now] = [before.getLength(), after.getLength()]
  const growth = now - length
  if (Math.abs(growth) < SAME) return (distance) => distance
  if (!start && !stop) return (distance) => (distance * now) / length
  if (!stop) return (distance) => distance
  if (!start) return (distance) => distance + growth
  const [first, end] = changedStretch(before, after)
  const giving = stretchesFor(growth, [first, ...marks.filter((at) => at > first && at < end), end], free)
  const room = totalOf(giving)
  return (distance) => {
    if (distance <= first) return distance
    const passed = totalOf(giving.map(([from, to]) => [from, Math.max(from, Math.min(distance, to))]))
    return distance + (room ? (growth * passed) / room : growth)
  }
}

/** What an edit changed of a line, between the pieces at both ends that it left alone. */
export function changedStretch(before: GeomPolyArc, after: GeomPolyArc): Stretch {
  const length = before.getLength()
  const shorter = Math.min(length, after.getLength())
  const first = Math.min(sharedLength(before, after), shorter)
  const last = Math.min(sharedLength(reversed(before), reversed(after)), shorter - first)
  return [first, length - last]
}

type Stretch = readonly [from: number, to: number]

const lengthOf = ([from, to]: Stretch) => to - from
const totalOf = (stretches: readonly Stretch[]) =>
  stretches.reduce((total, stretch) => total + lengthOf(stretch), 0)

/** The stretches between the places that give way; all of them share a loss that is too much for those. */
function stretchesFor(growth: number, places: readonly number[], free: KeptEnds['free']): Stretch[] {
  const stretches = places.slice(1).map((to, i): Stretch => [places[i], to])
  const longest = Math.max(...stretches.map(lengthOf))
  const giving = free
    ? [stretches.at(free === 'start' ? 0 : -1)!]
    : stretches.filter((one) => lengthOf(one) > longest - EVEN)
  return totalOf(giving) + growth > 0 ? giving : stretches
}

function reversed(path: GeomPolyArc): GeomPolyArc {
  const copy = path.clone()
  copy.reverse()
  return copy
}

/** How far two lines run together from their start. */
function sharedLength(a: GeomPolyArc, b: GeomPolyArc): number {
  let shared = 0
  for (const [i, segment] of a.arrSegments.entries()) {
    const other = b.arrSegments[i]
    if (!other?.ptStart.proximityTest(segment.ptStart, SAME)) break
    const length = Math.min(segment.getLength(), other.getLength())
    const [one, another] = [segment, other].map((piece) => piece.getPointAtLength(length))
    const [middle, otherMiddle] = [segment, other].map((piece) => piece.getPointAtLength(length / 2))
    if (!one.proximityTest(another, SAME) || !middle.proximityTest(otherMiddle, SAME)) break
    shared += length
    if (Math.abs(segment.getLength() - other.getLength()) > SAME) break
  }
  return shared
}

/** The sections of a line at their places on the new one; those beyond its ends are gone. */
export function keptSections(
  { profile, patterns: sections }: StripeLine,
  line: GeomPolyArc,
  kept: KeptEnds,
): StripeSection[] {
  if (sections.length < 2) return [...sections]
  const before = new GeomPolyArc(readPolyArc(profile).arrSegments, line.isClosed)
  const [length, now] = [before.getLength(), line.getLength()]
  if (Math.abs(now - length) < SAME) return [...sections]
  const marks = sections.slice(1).map(({ startPct }) => startPct * length)
  const place = placingOn(before, line, kept, marks)
  const starts = sections.map(({ startPct }) => place(startPct * length) / now)
  const first = Math.max(
    0,
    starts.findLastIndex((start) => start <= 0),
  )
  return sections
    .map((section, i) => ({ ...section, startPct: i === first ? 0 : starts[i] }))
    .filter(({ startPct }, i) => i === first || (i > first && startPct < 1))
}

/** Where the street is a bridge or a tunnel after an edit of its axis. One that reaches an end goes on with it. */
export function keptStretches(
  stretches: readonly AxisSection[],
  before: GeomPolyArc,
  after: GeomPolyArc,
  kept: KeptEnds,
): AxisSection[] {
  const [length, now] = [before.getLength(), after.getLength()]
  const marks = stretches.flatMap(({ start, end }) => [start, end])
  const place = placingOn(before, after, kept, marks)
  const placed = (at: number) =>
    at < SAME ? 0 : at > length - SAME ? now : Math.min(Math.max(place(at), 0), now)
  return stretches
    .map((stretch) => ({ ...stretch, start: placed(stretch.start), end: placed(stretch.end) }))
    .filter(({ start, end }) => end - start > SAME)
}
