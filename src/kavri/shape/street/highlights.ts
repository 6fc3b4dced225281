import { regionClosest, stripeClosest } from '../../streets/closest'
import { isDivider, isRegion, isStripe, neighboursOf, stripesOf } from '../../streets/components'
import type { DividerRecord, StripeRecord } from '../../streets/records'
import type { StripeAtPoint } from '../../streets/StreetLike'
import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import { highlightAlong, highlightRegion, highlightSection } from './common/highlights'
import { StreetSelected } from './selected'

/** A stripe, with the undisplaced line of its turn bay. */
export interface StripeHighlight {
  primary: SVGElement
  axis?: SVGElement
}

const highlightStripe = ({ primary, axis }: StripeRecord): StripeHighlight => ({
  primary: highlightAlong(primary.profile),
  ...(axis && { axis: highlightAlong(axis.profile) }),
})

/** Shows what a tool of the library would act on. */
export abstract class StreetHighlights extends StreetSelected {
  /** What a divider that is dropped at the point takes the place of: an inner stripe, or the divider. */
  _getDividerTarget(point: GeomPoint): DividerRecord | StripeRecord | undefined {
    const components = this.getComponents()
    const region = regionClosest(components, point)
    if (!region || isDivider(region)) return region
    const stripe = stripeClosest(components, point, region.width / 2)?.stripe
    const stripes = stripesOf(components)
    if (!stripe || stripe === stripes[0] || stripe === stripes.at(-1)) return undefined
    return neighboursOf(components, stripe.key).find(isDivider) ?? stripe
  }
  /** False where nothing can take a divider. */
  addDividerAtPoint(name: string, point: GeomPoint): boolean {
    const target = this._getDividerTarget(point)
    const line = readPolyArc((isStripe(target) ? target.primary.profile : target?.profile) ?? '')
    const start = line.getPointStart()
    return !!start && this.addDividerAt(name, start)
  }
  _getDividerStripeHighlightElem(point: GeomPoint): SVGElement | undefined {
    const target = this._getDividerTarget(point)
    return target && highlightAlong(isStripe(target) ? target.primary.profile : target.profile)
  }

  _getShoulderHighlightElems(): { first: StripeHighlight; last: StripeHighlight } | undefined {
    const stripes = this.getStripes()
    const [first, last] = [stripes[0], stripes.at(-1)]
    return first && last && { first: highlightStripe(first), last: highlightStripe(last) }
  }
  _getClosestShoulderHighlightElem(point: GeomPoint): StripeHighlight | undefined {
    const isLeft = (this.getAxisPath().getOffsetsToPoint(point)?.normal ?? 0) > 0
    const border = this.getStripes().at(isLeft ? 0 : -1)
    return border && highlightStripe(border)
  }
  /** The region that a removal at the point takes away. */
  _getLaneHighlight(point: GeomPoint): SVGElement | undefined {
    const region = regionClosest(this.getComponents(), point)
    return isRegion(region) ? highlightRegion(region.profile) : undefined
  }
  _getPrimaryStripeHighlightElem(stripe?: StripeRecord): SVGElement | undefined {
    return stripe && highlightStripe(stripe).primary
  }
  _getAxiStripeHighlightElem(stripe?: StripeRecord): SVGElement | undefined {
    return stripe && highlightStripe(stripe).axis
  }
  _getStripeHighlightSegmentElem(hit: StripeAtPoint): SVGElement | undefined {
    return highlightSection(hit)
  }
}
