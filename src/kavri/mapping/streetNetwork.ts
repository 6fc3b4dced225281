import type { AxisSection, StreetHints } from '../streets/StreetLike'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { createGeomPolyArcFromPoints } from '../utility/UtilityGeom'
import { cosDeg } from '../utility/UtilityMath'
import { bendBetween, byLevel, LEVELS, type Level, SHORT, USUAL_LANES, type Way } from './joinStreets'
import { lastOf, lengthOf, type Polyline, pointsOf } from './polyline'

/** Inches between two ends that get a transition. */
const REACH = 36
const MOST_BEND_DEGREES = 40
/** Inches that a street gives way to a transition, for each lane. */
const SETBACK = 150
/** Inches: sections end within this of where they were meant to. */
const ROUNDING = 0.01

export interface NetworkStreet {
  gpaAxis: GeomPolyArc
  name: string | undefined
  laneCount: number | undefined
  hints: StreetHints
}

/** The streets are given by their indexes; `End` is true where it meets the start of the street. */
export interface NetworkTransition {
  startStreet: number
  startEnd: boolean
  startPoint: GeomPoint
  stopStreet: number
  stopEnd: boolean
  stopPoint: GeomPoint
  trimHints: StreetHints
}

interface End {
  street: Way
  isStart: boolean
}

/** An end that was trimmed. What was cut off is measured from the cut toward the transition. */
interface Side extends End {
  setback: number
  sections: Record<Level, AxisSection[]>
}

interface Transition {
  start: Side
  stop: Side
  /** What it is between the two parts that were cut off. */
  middle: Record<Level, boolean>
}

/** Of the two streets of a pair, in the order in which they are tried: which end of each. */
const END_PAIRS = [
  [false, true],
  [true, false],
  [true, true],
  [false, false],
]

/** Puts transitions between the streets that meet end to end, and trims these to make room. */
export function connectStreets(joined: readonly Way[]): {
  streets: NetworkStreet[]
  transitions: NetworkTransition[]
} {
  const all = joined.map((street) => ({ ...street }))
  const transitions: Transition[] = []
  const isTaken = ({ street, isStart }: End) =>
    sidesOf(transitions, street).some(({ side }) => side.isStart === isStart)
  for (const [a, b] of findJoints(all)) {
    if (isTaken(a) || isTaken(b) || doFold(a, b)) continue
    const [stop, start] = [trim(a), trim(b)]
    const middle = byLevel((level) => reachesJoint(start, level) && reachesJoint(stop, level))
    transitions.push({ start, stop, middle })
  }
  const streets = all.filter((street) => !foldIntoTransition(street, transitions))
  return {
    streets: streets.map(({ line, name, laneCount, hints, sections }) => ({
      gpaAxis: createGeomPolyArcFromPoints(line),
      name,
      laneCount,
      hints: { ...hints, ...levelHints(sections) },
    })),
    transitions: transitions.map((transition) => describe(transition, streets)),
  }
}

/** The street's line as it leaves that end. */
function leaving({ street, isStart }: End): Polyline {
  return isStart ? street.line : street.line.toReversed()
}

function pointOf({ street, isStart }: End): GeomPoint {
  return isStart ? street.line[0] : lastOf(street.line)
}

/** The likeliest first: at a fork the road goes on as the branch that is most like it. */
function findJoints(streets: readonly Way[]): [End, End][] {
  const joints = streets.flatMap((first, i) =>
    streets.slice(i + 1).flatMap((second) => {
      const ends = END_PAIRS.map(([a, b]): [End, End] => [
        { street: first, isStart: a },
        { street: second, isStart: b },
      ]).find(([a, b]) => pointOf(a).distance(pointOf(b)) < REACH)
      if (!ends) return []
      const bend = bendBetween(leaving(ends[0]).toReversed(), leaving(ends[1]))
      const lanes = Math.abs((first.laneCount || USUAL_LANES) - (second.laneCount || USUAL_LANES))
      return bend < MOST_BEND_DEGREES ? { ends, bend, lanes } : []
    }),
  )
  return joints.sort((a, b) => a.lanes - b.lanes || a.bend - b.bend).map(({ ends }) => ends)
}

function setbackOf({ line, effectiveLaneCount: lanes }: Way): number {
  return Math.min(lengthOf(line) / 2, SETBACK * (lanes > 3 ? 2 * lanes : lanes))
}

/** Whether the streets turn back toward each other so soon that a transition would cut across. */
function doFold(a: End, b: End): boolean {
  const [s1, s2] = [setbackOf(a.street), setbackOf(b.street)]
  const at = (end: End, setback: number) =>
    createGeomPolyArcFromPoints(leaving(end)).getPointAtLength(setback)
  return at(a, s1).distanceSquared(at(b, s2)) < s1 ** 2 + s2 ** 2 - 2 * s1 * s2 * cosDeg(MOST_BEND_DEGREES)
}

function trim({ street, isStart }: End): Side {
  const [setback, length, { sections }] = [setbackOf(street), lengthOf(street.line), street]
  const [from, to] = isStart ? [setback, length] : [0, length - setback]
  street.line = pointsOf(createGeomPolyArcFromPoints(street.line).stretch(from, to))
  street.sections = byLevel((level) => between(sections[level], from, to))
  const cutOff = (level: Level) =>
    isStart ? mirrored(between(sections[level], 0, setback), setback) : between(sections[level], to, length)
  return { street, isStart, setback, sections: byLevel(cutOff) }
}

/** What lies of the sections in that stretch, measured from its start. */
function between(sections: readonly AxisSection[], from: number, to: number): AxisSection[] {
  return sections
    .map(({ start, end }) => ({ start: Math.max(start, from) - from, end: Math.min(end, to) - from }))
    .filter(({ start, end }) => end - start > ROUNDING)
}

/** Measured from the other end of a line of that length. */
function mirrored(sections: readonly AxisSection[], length: number): AxisSection[] {
  return sections.map(({ start, end }) => ({ start: length - end, end: length - start }))
}

function reachesJoint({ sections, setback }: Side, level: Level): boolean {
  return sections[level].some(({ end }) => end > setback - ROUNDING)
}

function sidesOf(transitions: readonly Transition[], street: Way) {
  return transitions.flatMap((transition) =>
    (['start', 'stop'] as const)
      .filter((name) => transition[name].street === street)
      .map((name) => ({ transition, name, side: transition[name] })),
  )
}

/** What is left of a street between two transitions may be too short to stay: the first then spans it all. */
function foldIntoTransition(street: Way, transitions: Transition[]): boolean {
  const [first, second] = sidesOf(transitions, street)
  if (!second || first.transition === second.transition || lengthOf(street.line) >= SHORT) return false
  const { transition } = first
  transition[first.name] = second.transition[second.name === 'start' ? 'stop' : 'start']
  transition.middle = byLevel((level) => street.sections[level].length > 0)
  transitions.splice(transitions.indexOf(second.transition), 1)
  return true
}

function describe({ start, stop, middle }: Transition, streets: readonly Way[]): NetworkTransition {
  const [startPoint, stopPoint] = [pointOf(start), pointOf(stop)]
  const length = startPoint.distance(stopPoint)
  const along = (level: Level) => [
    ...mirrored(stop.sections[level], length),
    ...(middle[level] ? [{ start: start.setback, end: length - stop.setback }] : []),
    ...start.sections[level],
  ]
  return {
    startStreet: streets.indexOf(start.street),
    startEnd: start.isStart,
    startPoint,
    stopStreet: streets.indexOf(stop.street),
    stopEnd: stop.isStart,
    stopPoint,
    trimHints: levelHints(byLevel((level) => between(along(level), 0, length))),
  }
}

function levelHints(sections: Record<Level, AxisSection[]>): StreetHints {
  const hints: StreetHints = {}
  for (const level of LEVELS.filter((level) => sections[level].length > 0)) {
    hints[level] = true
    hints[`${level}Sections`] = sections[level]
  }
  return hints
}
