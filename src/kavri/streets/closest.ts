import type { StreetRegionType } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { PointLike } from '../utility/GeomPoint'
import { regionsOf, stripesOf, widthOf } from './components'
import { isPaintable, sectionStop } from './patternSections'
import type { RegionRecord, StreetComponent, StripePart, StripeRecord, StripeSection } from './records'
import type { StripeAtPoint } from './StreetLike'

/** The region that holds the point, or the nearest one less than a street's width away. */
export function regionClosest(
  components: readonly StreetComponent[],
  point: PointLike,
  kind?: StreetRegionType,
): RegionRecord | undefined {
  let best: RegionRecord | undefined
  let least = widthOf(components)
  for (const region of regionsOf(components)) {
    if (!region.profile || (kind && region.__serializedType !== kind)) continue
    const offset = readPolyArc(region.profile).getOffsetsToPoint(point)
    if (!offset) continue
    const distance = Math.max(0, Math.abs(offset.normal) - region.width / 2)
    if (distance >= least) continue
    least = distance
    best = region
  }
  return best
}

/** The stripe line nearest the point, of those within the proximity. Records are shared. */
export function stripeClosest(
  components: readonly StreetComponent[],
  point: PointLike,
  proximity = Number.POSITIVE_INFINITY,
): StripeAtPoint | undefined {
  let best: StripeAtPoint | undefined
  let least = Number.POSITIVE_INFINITY
  const consider = (stripe: StripeRecord, part: StripePart) => {
    const line = stripe[part]
    const offset = line?.profile && readPolyArc(line.profile).getOffsetsToPoint(point)
    if (!offset) return
    const distance = Math.abs(offset.normal)
    const { fromStartPercent } = offset
    if (distance > proximity || distance >= least) return
    const section = sectionSpanAt(line.patterns, fromStartPercent)
    if (part === 'axis' && !(section && isPaintable(section))) return
    least = distance
    best = { stripe, part, fromStartPercent }
  }
  for (const stripe of stripesOf(components)) {
    consider(stripe, 'primary')
    consider(stripe, 'axis')
  }
  return best
}

/** A copy of the section that holds the fraction, both ends included, with the fraction where it ends. */
export function sectionSpanAt(
  sections: readonly StripeSection[],
  fraction: number,
): (StripeSection & { stopPct: number }) | undefined {
  const index = sections.findIndex(
    ({ startPct }, i) => startPct <= fraction && fraction <= sectionStop(sections, i),
  )
  return index < 0 ? undefined : { ...sections[index], stopPct: sectionStop(sections, index) }
}
