import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import type { StripeLine, StripeSection } from './records'

/** Inches: points and lengths that differ by less are the same. */
const SAME = 0.01
/** Of a piece that was bent between two ends that stay: as much at each end keeps its distance from there. */
const NEAR_END = 1 / 3

/** The ends of a street that an edit of its course leaves where they are. */
export interface KeptEnds {
  start: boolean
  stop: boolean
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
 * the edit leaves alone, and the middle of the rest gives way. Without any, all keeps its proportions.
 */
export function placingOn(before: GeomPolyArc, after: GeomPolyArc, { start, stop }: KeptEnds): Placing {
  const [length, now] = [before.getLength(), after.getLength()]
  const growth = now - length
  if (Math.abs(growth) < SAME) return (distance) => distance
  if (!start && !stop) return (distance) => (distance * now) / length
  if (!stop) return (distance) => distance
  if (!start) return (distance) => distance + growth
  const shorter = Math.min(length, now)
  const first = Math.min(sharedLength(before, after), shorter)
  const last = Math.min(sharedLength(reversed(before), reversed(after)), shorter - first)
  const margin = (shorter - first - last) * NEAR_END
  const [from, to] = [first + margin, length - last - margin]
  return (distance) => {
    if (distance <= from) return distance
    if (distance >= to) return distance + growth
    return from + ((distance - from) * (to - from + growth)) / (to - from)
  }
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
  const place = placingOn(before, line, kept)
  const starts = sections.map(({ startPct }) => place(startPct * length) / now)
  const first = Math.max(
    0,
    starts.findLastIndex((start) => start <= 0),
  )
  return sections
    .map((section, i) => ({ ...section, startPct: i === first ? 0 : starts[i] }))
    .filter(({ startPct }, i) => i === first || (i > first && startPct < 1))
}
