import { readPolyArc } from '../utility/GeomPath'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { stripesOf } from './components'
import type { StreetComponent } from './records'

/** From the first border forward and along the last one back, not closed; nothing with fewer than two stripes. */
export function fillPathData(components: readonly StreetComponent[]): string | undefined {
  const stripes = stripesOf(components)
  if (stripes.length < 2) return undefined
  return outlineBetween(stripes[0].primary.profile, readPolyArc(stripes.at(-1)!.primary.profile))
}

/** Path data: on from the end of the first border, which is path data, and along the last one back. */
export function outlineBetween(first: string, last: GeomPolyArc): string {
  const back = last.clone()
  back.reverse()
  const segments = back.arrSegments.map((segment) => segment.getSegmentPathData())
  return `${first} L${back.getPointStart()} ${segments.join(' ')}`
}
