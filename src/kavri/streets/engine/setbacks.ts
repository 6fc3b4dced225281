import { readPolyArc } from '../../utility/GeomPath'
import type { StripeSetback } from '../records'
import { crossingAt } from './crossingPoints'
import { findStripe, type NetStreet, type NetStripe, type StreetNet } from './net'
import { onLoop } from './paths'

/**
 * Where the lane lines end before the edge of an area: `direction` is -1 before its start edge and 1
 * behind its stop edge. Distances that the user set are kept, and a new line ends where all others do.
 */
export function setbacksAt(
  net: StreetNet,
  { stripes }: NetStreet,
  last: readonly StripeSetback[] | undefined,
  edgePathData: string | undefined,
  direction: 1 | -1,
): StripeSetback[] {
  const edge = edgePathData === undefined ? undefined : readPolyArc(edgePathData)
  const [common, ...others] = new Set(last?.map(({ offset }) => offset))
  const usual = others.length ? undefined : common
  return stripes.slice(1, -1).map((stripe) => {
    const { key } = stripe
    const known = last?.find((one) => one.key === key)
    const offset = known?.offset ?? usual ?? net.settings.interiorStripeSetback
    if (!edge) return known ?? { key, offset }
    return {
      key,
      offset,
      ...endOf(net, stripe, crossingAt(stripe.path, edge, direction) + direction * offset),
    }
  })
}

/** A lane line may end in the shape that is joined there. */
function endOf(net: StreetNet, stripe: NetStripe, end: number): Omit<StripeSetback, 'key' | 'offset'> {
  const { path, length, beforeStart, afterStop } = stripe
  if (path.isClosed) return { fromStart: onLoop(end, length) }
  if (end >= 0 && end <= length) return { fromStart: end }
  const extraOffset = end < 0 ? end : end - length
  const next = end < 0 ? beforeStart : afterStop
  const record = next && findStripe(net, next.streetKey, next.stripeKey)?.record
  if (!record) return { fromStart: end, extraOffset }
  // Its hidden stretches change with this area.
  const { hiddenSegments: _, ...copy } = record
  const otherStripe = { ...structuredClone(copy), backwards: next.backwards, streetKey: next.streetKey }
  return { fromStart: end, extraOffset, otherStripe }
}
