/*
 * Brings the stripe elements of a street in line with its computed layout. Elements are matched to
 * records by key: known ones are kept and realigned, missing ones are inserted at their place, and
 * what is left over is removed.
 */
import type { PlacedStripe } from '../../../streets/layout'
import { kvrMeta, surfaceType, svgAttr } from '../../../tenum'
import { agentOf } from '../../agents'
import { createStripe, Stripe } from '../stripe'
import type { Street } from '.'

/** Roads without pavement show their borders only. */
export function drawStripes(street: Street, stripes: readonly PlacedStripe[]): void {
  const isPaved = street.getSurfaceType() === surfaceType.paved
  // The layout lists stripes across the street, so its first and last entries are the borders.
  const drawn = isPaved ? stripes : stripes.filter((_, i) => i === 0 || i === stripes.length - 1)
  const width = Number(street.node.getAttribute(svgAttr.strokeWidth)) || 0
  const existing = street.stripeElements()
  const byKey = new Map(existing.map((stripe) => [agentOf(stripe).getMetadata(kvrMeta.key), stripe]))
  // Marks where a new element goes: before the first existing stripe at the start, then right
  // after the stripe last handled. Null appends.
  let next: Element | null = existing[0] ?? null
  for (const { record, primary, axis } of drawn) {
    let stripe = byKey.get(record.key)
    // Taking a used stripe out of the map leaves those without a drawn record, which the last loop
    // removes.
    if (stripe) byKey.delete(record.key)
    else stripe = street.node.insertBefore(createStripe(primary, record, width), next)
    agentOf(stripe, Stripe).alignToAxis(primary, axis, record)
    next = stripe.nextElementSibling
  }
  for (const stripe of byKey.values()) stripe.remove()
}
