import { surfaceType } from '../../tenum'
import type { IntersectionAreaRecord } from '../records'
import { hiddenBorder } from './borders'
import { hiddenSegments } from './hidden'
import { hiddenAxis, hiddenLaneLine } from './interiors'
import { withMedianCaps } from './medianCaps'
import type { CurbReturn, NetStreet, StreetNet, StreetPlanEntry } from './net'
import type { Places } from './places'

/** What a street needs to know of the others. */
export interface Surroundings {
  net: StreetNet
  /** As they are after the edit. */
  areasAlong(street: NetStreet): readonly IntersectionAreaRecord[]
  places: Places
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
  const isBorder = (i: number) => i === 0 || i === stripes.length - 1
  const stretches = stripes.map((stripe, i) =>
    isBorder(i)
      ? hiddenBorder(street, stripe, surroundings)
      : hiddenLaneLine(net, street, stripe, areasAlong),
  )
  return {
    street,
    // A transition doesn't keep its hidden stretches, so there is no telling which are new.
    isRedrawn: isRedrawn || street.kind === 'transition',
    areas:
      surface === surfaceType.paved
        ? areas.map((area) => withMedianCaps(net, street, area, stretches))
        : [...areas],
    nextComponentKey: Math.max(street.nextComponentKey, ...areas.map(({ key }) => key + 1)),
    stripes: stripes.map((stripe, i) => ({
      stripeKey: stripe.key,
      hidden: hiddenSegments(stretches[i], stripe),
      axisHidden: stripe.axis
        ? hiddenSegments(hiddenAxis(net, stripe, areas, isBorder(i)), {
            path: stripe.axis,
            length: stripe.axis.getLength(),
          })
        : [],
    })),
  }
}
