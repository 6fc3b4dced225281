import type { GeomPolyArc } from '../../../utility/GeomPolyArc'

/** More than this many would only fill the line, and hold up the page. */
const MOST = 10000

export interface Ticks {
  interval: number
  /** Of one mark, across the path. */
  length: number
  /** Kept free at the ends, where arrowheads stand. */
  startClearance: number
  stopClearance: number
}

/** Marks across the path at whole intervals from its start; empty when there is none to draw. */
export function ticksPathData(path: GeomPolyArc, ticks: Ticks): string {
  const { interval, length, startClearance } = ticks
  const end = path.getLength() - ticks.stopClearance
  if (!(interval > 0) || end / interval > MOST) return ''
  const marks: string[] = []
  for (let i = Math.ceil(startClearance / interval); i * interval < end; i++) {
    const [from, to] = [length / 2, -length / 2].map(
      (normal) => path.getAlignmentAtLength(i * interval, normal)?.ptAlign,
    )
    marks.push(`M${from} L${to}`)
  }
  return marks.join(' ')
}
