import type { PointLike } from '../utility/GeomPoint'
import { GeomPoint } from '../utility/GeomPoint'
import { lastOf, type Polyline } from './polyline'

/** Inches between ends that meet. */
const MEETING = 2
/** Inches: a label that is nearer to another one moves down by a line. */
const CROWDED = 10
const LINE_HEIGHT = 75

/** The outer wall of a building, or a piece of it. */
export interface Outline {
  line: Polyline
  name?: string
  houseNumber?: string
  /** Nothing is missing but what lies outside the area. */
  isWhole?: boolean
}

const leadsTo = (first: Polyline, second: Polyline) => lastOf(first).distance(second[0]) <= MEETING
const isDone = ({ line, isWhole }: Outline) => isWhole || leadsTo(line, line)
const chain = (first: Polyline, second: Polyline) => [...first.slice(0, -1), ...second]

/** The piece as it goes on from the line: mappers draw the pieces of an outline in any direction. */
const following = (line: Polyline, piece: Polyline) =>
  [piece, piece.toReversed()].find((one) => leadsTo(line, one))

/** Makes whole buildings of the pieces, as far as they meet. */
export function joinOutlines(pieces: readonly Outline[]): Outline[] {
  const entries: Outline[] = []
  for (const piece of pieces) {
    const closes = (entry: Outline) => {
      const next = isDone(entry) || isDone(piece) ? undefined : following(entry.line, piece.line)
      return next && leadsTo(next, entry.line) ? next : undefined
    }
    const otherHalf = entries.find(closes)
    if (otherHalf) otherHalf.line = chain(otherHalf.line, closes(otherHalf)!)
    else entries.push({ ...piece })
  }
  const outlines: Outline[] = []
  for (let outline = entries.pop(); outline; outline = entries.pop()) outlines.push(absorb(outline, entries))
  return outlines
}

/** Takes the open pieces of the same house that continue the outline out of the others. */
function absorb(outline: Outline, others: Outline[]): Outline {
  const extended = (other: Outline): Polyline | undefined => {
    const isSameHouse = other.name === outline.name && other.houseNumber === outline.houseNumber
    if (!isSameHouse || isDone(other)) return undefined
    const next = following(outline.line, other.line)
    if (next) return chain(outline.line, next)
    const before = following(outline.line.toReversed(), other.line)
    return before && chain(before.toReversed(), outline.line)
  }
  while (!isDone(outline)) {
    const index = others.findIndex(extended)
    if (index < 0) break
    outline.line = extended(others.splice(index, 1)[0])!
  }
  return outline
}

export interface Label {
  text: string
  position: PointLike
}

/** Each text once, and none on top of another. */
export function spreadLabels(labels: readonly Label[]): Label[] {
  const placed: Label[] = []
  for (const label of labels) {
    if (placed.some(({ text }) => text === label.text)) continue
    const position = new GeomPoint(label.position.x, label.position.y)
    for (const earlier of placed)
      if (position.distance(earlier.position) < CROWDED) position.offset(0, -LINE_HEIGHT)
    placed.push({ text: label.text, position })
  }
  return placed
}
