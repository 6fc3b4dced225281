import { isRing, LEVELS, type Way } from './joinStreets'
import { leaving } from './junctions'
import { lengthOf, mayMeet, type Polyline, pathOf } from './polyline'

/** Inches before a junction in which specks are looked for, and how exactly. */
const BEFORE = 480
const STEP = 12
/** Inches of ground along a street that are no island if there is pavement all around, at one of these depths. */
const LONGEST = 120
const DEPTHS = Array.from({ length: 15 }, (_, i) => 2 * i + 2)
/** Inches by which the pavements reach over each other then. */
const OVERLAP = 9
/** Inches along a street in which it may go aside by one. */
const SWERVE = 15

/** The line of a carriageway, which turns a little if there is only a speck of ground beside its end: so does the other one. */
export function withoutSpeck(way: Way, streets: readonly Way[]): Polyline {
  const isOnGround = ({ sections }: Way) => LEVELS.every((level) => sections[level].length === 0)
  if (!way.hints.oneway || isRing(way) || !isOnGround(way)) return way.line
  const near = streets.filter(
    (other) => other !== way && isOnGround(other) && mayMeet(way.line, other.line, way.width + other.width),
  )
  for (const isStart of [true, false]) {
    const line = leaving({ street: way, isStart })
    const speck = findSpeck(line, way.width, near)
    if (!speck) continue
    const turned = line.map((_, i) => {
      const at = lengthOf(line.slice(0, i + 1))
      const aside = Math.max(0, speck.aside - Math.max(0, at - speck.to) / SWERVE)
      return pathOf(line).getAlignmentAtLength(at, speck.side * aside)!.ptAlign
    })
    return isStart ? turned : turned.toReversed()
  }
  return way.line
}

/** Up to where it reaches from the start of the line, on which side, and how far the street must go there. */
function findSpeck(line: Polyline, width: number, streets: readonly Way[]) {
  const path = pathOf(line)
  const isPaved = (at: number, aside: number) => {
    const point = path.getAlignmentAtLength(at, aside)!.ptAlign
    return streets.some(
      (other) => pathOf(other.line).getPointClosest(point)!.distance(point) < other.width / 2,
    )
  }
  const count = Math.floor(Math.min(BEFORE, path.getLength()) / STEP)
  for (const side of [1, -1]) {
    const isOpen = Array.from({ length: count }, (_, i) => !isPaved(i * STEP, side * (width / 2 + 1)))
    const starts = isOpen.flatMap((open, i) => (i > 0 && open && !isOpen[i - 1] ? i : []))
    for (const first of starts) {
      const next = isOpen.indexOf(false, first)
      if (next < 0 || (next - first) * STEP > LONGEST) continue
      const depths = Array.from({ length: next - first }, (_, i) =>
        DEPTHS.find((depth) => isPaved((first + i) * STEP, side * (width / 2 + depth))),
      )
      if (depths.every((depth) => depth !== undefined))
        return { to: next * STEP, side, aside: (Math.max(...depths) + OVERLAP) / 2 }
    }
  }
  return undefined
}
