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
}

const leadsTo = (first: Polyline, second: Polyline) => lastOf(first).distance(second[0]) <= MEETING
const isClosed = (line: Polyline) => leadsTo(line, line)
const chain = (first: Polyline, second: Polyline) => [...first.slice(0, -1), ...second]

/** Makes whole buildings of the pieces, as far as they meet. */
export function joinOutlines(pieces: readonly Outline[]): Outline[] {
  const entries: Outline[] = []
  for (const piece of pieces) {
    const otherHalf = entries.find(
      ({ line }) => !isClosed(line) && leadsTo(line, piece.line) && leadsTo(piece.line, line),
    )
    if (otherHalf) otherHalf.line = chain(otherHalf.line, piece.line)
    else entries.push({ ...piece })
  }
  const outlines: Outline[] = []
  for (let outline = entries.pop(); outline; outline = entries.pop()) outlines.push(absorb(outline, entries))
  return outlines
}

/** Takes the open pieces of the same house that continue the outline out of the others. */
function absorb(outline: Outline, others: Outline[]): Outline {
  while (!isClosed(outline.line)) {
    const index = others.findIndex(
      ({ line, name, houseNumber }) =>
        name === outline.name &&
        houseNumber === outline.houseNumber &&
        !isClosed(line) &&
        (leadsTo(outline.line, line) || leadsTo(line, outline.line)),
    )
    if (index < 0) break
    const [{ line }] = others.splice(index, 1)
    outline.line = leadsTo(outline.line, line) ? chain(outline.line, line) : chain(line, outline.line)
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
