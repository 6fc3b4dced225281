import type { AxisSection, StreetHints } from '../streets/StreetLike'
import { isNonEmptyString, isNumeric } from '../utility/Utility/values'
import { lastOf, lengthOf, type Polyline } from './polyline'
import type { StreetItem } from './record'

/** Inches from the end of one piece to the start of the next. */
const JOIN_DISTANCE = 24
const JOIN_BEND_DEGREES = 15
/** Inches: what is shorter is no street in its own right. */
export const SHORT = 120
/** Inches: shorter segments at a joint go. */
const CRUMB = 1
/** No road has more: a larger number is a slip in the data. */
const MOST_LANES = 50
export const USUAL_LANES = 2

export const LEVELS = ['bridge', 'tunnel'] as const
export type Level = (typeof LEVELS)[number]

/** The hints that tell of the cross-section. */
const LANE_HINTS = ['oneway', 'bikelane_left', 'bikelane_right', 'lanes_backward', 'lanes_forward'] as const

/** A street, or a piece of one, in inches of the diagram. */
export interface Way {
  line: Polyline
  name: string | undefined
  laneCount: number | undefined
  /** With the bike lanes. */
  effectiveLaneCount: number
  hints: StreetHints
  /** Where it is a bridge or a tunnel, measured from its start. */
  sections: Record<Level, AxisSection[]>
}

export function createWay({ name, laneCount, hints }: Omit<StreetItem, 'path'>, line: Polyline): Way {
  const lanes =
    isNumeric(laneCount) && Number(laneCount) >= 0
      ? Math.min(Math.trunc(Number(laneCount)), MOST_LANES)
      : undefined
  const bikeLanes = [hints?.bikelane_left, hints?.bikelane_right].filter(Boolean).length
  const given = LANE_HINTS.filter((hint) => hints?.[hint] != null).map((hint) => [hint, hints?.[hint]])
  return {
    line,
    name: isNonEmptyString(name) ? name : undefined,
    laneCount: lanes,
    effectiveLaneCount: (lanes || USUAL_LANES) + bikeLanes,
    hints: Object.fromEntries(given),
    sections: byLevel((level) => (hints?.[level] ? [{ start: 0, end: lengthOf(line) }] : [])),
  }
}

export function byLevel<Value>(of: (level: Level) => Value): Record<Level, Value> {
  return { bridge: of('bridge'), tunnel: of('tunnel') }
}

/** Degrees by which the second line turns away from the first, where one ends and the other starts. */
export function bendBetween(first: Polyline, second: Polyline): number {
  return Math.abs(second[0].angleBetweenDeg(second[1], first[first.length - 2]) - 180)
}

/** Makes one street of the pieces that continue one another. */
export function joinStreets(pieces: readonly Way[]): Way[] {
  const free = new Set(pieces)
  const streets: Way[] = []
  for (const piece of pieces.toReversed()) if (free.delete(piece)) streets.push(grow(piece, free))
  return streets
}

/** Takes what continues the piece out of the free ones. */
function grow(piece: Way, free: Set<Way>): Way {
  let street = piece
  /** A sliver takes after the first longer piece that it joins, and then is as choosy as that. */
  let isSliver = lengthOf(piece.line) < SHORT
  for (let count = -1; count !== free.size; ) {
    count = free.size
    for (const other of free) {
      const follows = continues(street.line, other.line)
      if (!follows && !continues(other.line, street.line)) continue
      const isShort = lengthOf(other.line) < SHORT
      if (!isSliver && !isShort && !isAlike(street, other)) continue
      const model = isSliver && !isShort ? other : street
      const course = follows ? concatenate(street, other) : concatenate(other, street)
      const ownLanes = lengthOf(course.line) < SHORT ? undefined : model.laneCount
      street = { ...model, ...course, laneCount: ownLanes ?? (isShort ? undefined : other.laneCount) }
      isSliver &&= isShort
      free.delete(other)
    }
  }
  return street
}

function continues(first: Polyline, second: Polyline): boolean {
  return lastOf(first).distance(second[0]) <= JOIN_DISTANCE && bendBetween(first, second) < JOIN_BEND_DEGREES
}

function isAlike(a: Way, b: Way): boolean {
  const haveSameLanes = a.laneCount === undefined || b.laneCount === undefined || a.laneCount === b.laneCount
  return a.name === b.name && haveSameLanes && LANE_HINTS.every((hint) => a.hints[hint] === b.hints[hint])
}

/** The second goes on exactly where the first ends. */
function concatenate(first: Way, second: Way): Pick<Way, 'line' | 'sections'> {
  const [head, tail] = [first.line, second.line]
  const endsInCrumb = head.length > 2 && lastOf(head).distance(head[head.length - 2]) < CRUMB
  const startsWithCrumb = tail[0].distance(tail[1]) < CRUMB
  const shift = lengthOf(head)
  return {
    line: [...(endsInCrumb ? head.slice(0, -1) : head), ...tail.slice(startsWithCrumb ? 2 : 1)],
    sections: byLevel((level) => [
      ...first.sections[level],
      ...second.sections[level].map(({ start, end }) => ({ start: start + shift, end: end + shift })),
    ]),
  }
}
