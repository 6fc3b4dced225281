import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'

/** Inches: streets that are nearer are shortened, so that the transition is this long. */
const ROOM = 1200

/** An end of a street that is to be joined. */
export interface JoinedEnd {
  atStart: boolean
  point: GeomPoint
  /** The axis as far as the transition leaves it; only when it is shortened. */
  trimmed?: GeomPolyArc
}

/** The nearest ends of the two axes, with room for a transition between them. */
export function nearestEnds(a: GeomPolyArc, b: GeomPolyArc): [JoinedEnd, JoinedEnd] | undefined {
  const distanceBetween = (first: boolean, second: boolean) =>
    endOf(a, first)?.distance(endOf(b, second) ?? { x: Number.NaN, y: Number.NaN }) ?? Number.NaN
  const pairs = [
    [true, true],
    [false, true],
    [false, false],
    [true, false],
  ].map(([first, second]) => ({ first, second, distance: distanceBetween(first, second) }))
  const nearest = pairs.reduce((best, pair) => (pair.distance < best.distance ? pair : best))
  if (Number.isNaN(nearest.distance)) return undefined
  const missing = (ROOM - nearest.distance) / 2
  return [joinedEnd(a, nearest.first, missing), joinedEnd(b, nearest.second, missing)]
}

const endOf = (axis: GeomPolyArc, atStart: boolean) => (atStart ? axis.getPointStart() : axis.getPointStop())

/** At most half of the street goes. */
function joinedEnd(axis: GeomPolyArc, atStart: boolean, missing: number): JoinedEnd {
  const length = axis.getLength()
  const cut = Math.min(length / 2, missing)
  if (!(cut > 0)) return { atStart, point: endOf(axis, atStart)! }
  const trimmed = atStart ? axis.stretch(cut, length) : axis.stretch(0, length - cut)
  return { atStart, point: endOf(trimmed, atStart)!, trimmed }
}
