import { readPolyArc } from '../utility/GeomPath'
import { stripesOf } from './components'
import type { StreetComponent } from './records'

/** From the first border forward and along the last one back, not closed; nothing with fewer than two stripes. */
export function fillPathData(components: readonly StreetComponent[]): string | undefined {
  const stripes = stripesOf(components)
  if (stripes.length < 2) return undefined
  const back = readPolyArc(stripes.at(-1)!.primary.profile).clone()
  back.reverse()
  const segments = back.arrSegments.map((segment) => segment.getSegmentPathData())
  return `${stripes[0].primary.profile} L${back.getPointStart()} ${segments.join(' ')}`
}
