import type { Way } from './joinStreets'
import { crossingsOf } from './junctions'
import { lengthOf, type Polyline, pathOf } from './polyline'

/** Inches between the pavements of two carriageways, or from a crosswalk to a junction, that belong to one crossing. */
const WITHIN = 480

/** A stretch of a street in fractions of its length. */
export interface Stretch {
  start: number
  end: number
}

/**
 * Where a street has no lane lines besides the junctions themselves: between the carriageways of a road that
 * it crosses, and from a crosswalk to the junction.
 */
export function stretchesWithoutLines(
  street: Way,
  streets: readonly Way[],
  crosswalks: readonly Polyline[],
): Stretch[] {
  const marks = crosswalks.flatMap((line) => pathOf(street.line).getIntersection(pathOf(line)))
  const carriageways = streets.filter(({ name, hints }) => name && hints.oneway)
  const crossings = crossingsOf(street, marks.length > 0 ? streets : carriageways)
  const between = crossings.flatMap((first, i) =>
    crossings
      .slice(i + 1)
      .filter(
        ({ at, other }) =>
          other !== first.other &&
          other.name === first.other.name &&
          carriageways.includes(other) &&
          carriageways.includes(first.other) &&
          Math.abs(at - first.at) < (other.width + first.other.width) / 2 + WITHIN,
      )
      .map(({ at }) => [first.at, at]),
  )
  const before = marks.flatMap(({ offset0 }) =>
    crossings
      .filter(({ at, other }) => Math.abs(at - offset0) < other.width / 2 + WITHIN)
      .map(({ at }) => [offset0, at]),
  )
  const length = lengthOf(street.line)
  const stretches: Stretch[] = []
  for (const [start, end] of [...between, ...before]
    .map((pair) => pair.map((at) => at / length).sort((a, b) => a - b))
    .sort((a, b) => a[0] - b[0])) {
    const last = stretches.at(-1)
    if (last && start <= last.end) last.end = Math.max(last.end, end)
    else if (end > start) stretches.push({ start, end })
  }
  return stretches
}
