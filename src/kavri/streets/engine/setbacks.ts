import { readPolyArc } from '../../utility/GeomPath'
import type { StripeSetback } from '../records'
import { crossingAt } from './crossingPoints'
import { findStripe, type NetStreet, type NetStripe, type StreetNet } from './net'
import { onLoop } from './paths'
import { setbackToCrosswalk } from './stayingCrosswalks'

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
  const inner = stripes.slice(1, -1)
  const ends =
    last &&
    new Map(
      inner.flatMap((stripe) => {
        const known = last.find((one) => one.key === stripe.key)
        return known ? [[stripe, known]] : []
      }),
    )
  return inner.map((stripe) => {
    const { key } = stripe
    const known = ends?.get(stripe)
    const lastOffset = known?.offset ?? usual ?? net.settings.interiorStripeSetback
    if (!edge) return known ?? { key, offset: lastOffset }
    const crossing = crossingAt(stripe.path, edge, direction)
    const offset = setbackToCrosswalk(net, stripe, crossing, direction, ends) ?? lastOffset
    return { key, offset, ...endOf(net, stripe, crossing + direction * offset) }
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
