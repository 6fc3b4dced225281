import { GeomArc } from './GeomArc'
import type { GeomSegment } from './GeomIntersect'
import { GeomLine } from './GeomLine'
import { GeomPolyArc } from './GeomPolyArc'
import { cachedByText, type PathItem, readPath } from './pathData'

/** The lines and arcs of a path. Curves of other kinds give no segment, and the path goes on from their end. */
export function segmentsOf(items: readonly Readonly<PathItem>[]): GeomSegment[] {
  const segments: GeomSegment[] = []
  let ptStart: { x: number; y: number } | undefined
  for (const item of items) {
    if (item.type === 'Z') continue
    if (ptStart && item.type === 'L') segments.push(new GeomLine(ptStart, item))
    if (ptStart && item.type === 'A') segments.push(arcOf(ptStart, item))
    ptStart = item
  }
  return segments
}

/** The arc that an item draws from the end of the one before. */
export function arcOf(ptStart: { x: number; y: number }, item: PathItem & { type: 'A' }): GeomArc {
  return new GeomArc({
    ptStart,
    ptStop: item,
    r: item.r1,
    largeArcFlag: item.largeArcFlag,
    sweepFlag: item.sweepFlag,
  })
}

/** The path through the segments, each beginning where the one before ends. */
export function itemsOf(segments: readonly GeomSegment[]): PathItem[] {
  if (segments.length === 0) return []
  const { x, y } = segments[0].ptStart
  const items: PathItem[] = [{ type: 'M', x, y }]
  for (const segment of segments) segment.appendSvgPathSegment(items)
  return items
}

/** The path that the data draws, shared by all callers: clone it before a change. */
export const readPolyArc: (text: string) => GeomPolyArc = cachedByText((text) => {
  const path = new GeomPolyArc()
  path.arrSegments = segmentsOf(readPath(text))
  return path
})

/** Its segments, shared in the same way. */
export function readSegments(text: string): readonly GeomSegment[] {
  return readPolyArc(text).arrSegments
}
