import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { HiddenSegment } from '../records'
import { crossingAt } from './crossingPoints'
import type { NetStripe } from './net'

/** Shorter pieces are what rounding left over. Painted, one of an arc may become a whole circle. */
const SLIVER = 0.01

/** A stretch in inches from the start of a path; of a loop it may run past the path's ends. */
export interface Stretch {
  from: number
  to: number
  /** The street that hides it, where it is known. */
  streetKey?: number
  /** Shorter pieces beside it aren't painted. */
  least?: number
}

/**
 * The stretches as a stripe stores them: within the path, ascending and apart. Of two that overlap the
 * later one is cut, or joined to the first when the same street hides both.
 */
export function hiddenSegments(stretches: readonly Stretch[], path: GeomPolyArc): HiddenSegment[] {
  const length = path.getLength()
  const within = stretches.flatMap((stretch) =>
    path.isClosed ? roundLoop(stretch, length) : [{ ...stretch }],
  )
  const result: Stretch[] = []
  for (const stretch of within.toSorted((a, b) => a.from - b.from)) {
    const last = result.at(-1)
    const painted = last?.to ?? 0
    const from = stretch.from < painted + SLIVER ? painted : stretch.from
    const to = stretch.to > length - SLIVER ? length : stretch.to
    if (to < from + SLIVER) continue
    if (last && last.to === from && last.streetKey === stretch.streetKey) last.to = to
    else result.push({ ...stretch, from, to })
  }
  return result.map((stretch) => segmentOf(stretch, length))
}

function roundLoop({ from, to, streetKey }: Stretch, length: number): Stretch[] {
  if (to - from >= length) return [{ from: 0, to: length, streetKey }]
  return [-length, 0, length].map((shift) => ({ from: from + shift, to: to + shift, streetKey }))
}

function segmentOf({ from, to, streetKey }: Stretch, length: number): HiddenSegment {
  const offsets = { startOffset: from, startPct: from / length, stopOffset: to, stopPct: to / length }
  return streetKey === undefined ? offsets : { ...offsets, relatedStreetKey: streetKey }
}

/** Joins stretches between which less than the minimum would be painted. */
export function withoutShortGaps(stretches: readonly Stretch[], minimum: number): Stretch[] {
  const result: Stretch[] = []
  for (const stretch of stretches.toSorted((a, b) => a.from - b.from)) {
    const last = result.at(-1)
    const least = Math.max(minimum, last?.least ?? 0, stretch.least ?? 0)
    if (last && stretch.from - last.to < least) {
      if (stretch.to >= last.to) Object.assign(last, { to: stretch.to, least: stretch.least })
    } else result.push({ ...stretch })
  }
  return result
}

/** From a setback before one line across the path to a setback behind another; without a line to the path's end. */
export function stretchBetween(
  path: GeomPolyArc,
  start: string | undefined,
  stop: string | undefined,
  setback: number,
): Stretch {
  return {
    from: start ? crossingAt(path, readPolyArc(start), -1) - setback : 0,
    to: stop ? crossingAt(path, readPolyArc(stop), 1) + setback : path.getLength(),
  }
}

/** The first inches of a stripe, or the last ones. */
export function endStretch(
  { length }: Pick<NetStripe, 'length'>,
  reach: number,
  isFirst: boolean,
  streetKey?: number,
): Stretch {
  return isFirst ? { from: 0, to: reach, streetKey } : { from: length - reach, to: length, streetKey }
}
