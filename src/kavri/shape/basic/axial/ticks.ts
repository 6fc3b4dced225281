import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { SeenPath } from './seenPath'

/** More than this many would only fill the line, and hold up the page. */
const MOST = 10000
/** Inches: a mark that would stand no further from the end of the path stands on it. */
const ROUNDING = 1e-3

export interface Ticks {
  interval: number
  /** Of one mark, across the path. */
  length: number
  /** Kept free at the ends, where arrowheads stand. */
  startClearance: number
  stopClearance: number
}

/**
 * Marks across the path at whole intervals from its start; empty when there is none to draw. The intervals
 * are those that are seen.
 */
export function ticksPathData(path: GeomPolyArc, ticks: Ticks, seen?: SeenPath): string {
  const { interval, length, startClearance } = ticks
  const end = path.getLength() - ticks.stopClearance - ROUNDING
  if (!(interval > 0) || (seen ?? path).getLength() / interval > MOST) return ''
  const placeOf = (index: number) => seen?.toOwn(index * interval) ?? index * interval
  const marks: string[] = []
  for (let i = 0; placeOf(i) < end; i++) {
    if (placeOf(i) < startClearance) continue
    const [from, to] = [length / 2, -length / 2].map(
      (normal) => path.getAlignmentAtLength(placeOf(i), normal)?.ptAlign,
    )
    marks.push(`M${from} L${to}`)
  }
  return marks.join(' ')
}
