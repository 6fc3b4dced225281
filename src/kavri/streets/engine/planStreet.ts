import { surfaceType } from '../../tenum'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { IntersectionAreaRecord } from '../records'
import { StreetBorder } from './borders'
import { hiddenSegments, withoutShortGaps } from './hidden'
import { StreetInteriorStripe } from './interiors'
import { withMedianCaps } from './medianCaps'
import { bordersOf, type CurbReturn, type NetStreet, type StreetNet, type StreetPlanEntry } from './net'
import type { Places } from './places'
import { SharedPavement } from './sharedPavement'

/** What a street needs to know of the others. */
export interface Surroundings {
  net: StreetNet
  /** As they are after the edit. */
  areasAlong(street: NetStreet): readonly IntersectionAreaRecord[]
  /** Of the streets that the edit concerns. */
  places: Places
  /** Those on any street. */
  placesOf(street: NetStreet): Places
  /** The streets that pass over another one somewhere. */
  bridges: readonly NetStreet[]
  /** The curb returns that run on from one stripe into a connected one. */
  extended: readonly CurbReturn[]
}

export function planStreet(
  street: NetStreet,
  isRedrawn: boolean,
  surroundings: Surroundings,
): StreetPlanEntry {
  const { net, areasAlong } = surroundings
  const { stripes, surface } = street
  const areas = areasAlong(street)
  const borders = bordersOf(street)
  const shared = new SharedPavement(street, surroundings)
  const managers = stripes.map((stripe) =>
    borders.includes(stripe)
      ? new StreetBorder(street, stripe)
      : new StreetInteriorStripe(street, stripe, shared),
  )
  const stretches = managers.map((manager) => manager.computeVisibility(surroundings))
  const hiddenAxis = (axis: GeomPolyArc, i: number) => {
    const hiding = areas.filter(({ suppressStripes }) => suppressStripes)
    const hidden = hiding.map((area) => managers[i].computeAxisVisibility(axis, area))
    return hiddenSegments(withoutShortGaps(hidden, net.settings.interiorStripeSegmentMin), axis)
  }
  return {
    street,
    isRedrawn,
    areas:
      surface === surfaceType.paved
        ? areas.map((area) => withMedianCaps(net, street, area, stretches))
        : areas,
    nextComponentKey: Math.max(street.nextComponentKey, ...areas.map(({ key }) => key + 1)),
    stripes: stripes.map(({ path, axis }, i) => ({
      hidden: hiddenSegments(stretches[i], path),
      axisHidden: axis ? hiddenAxis(axis, i) : [],
    })),
  }
}
