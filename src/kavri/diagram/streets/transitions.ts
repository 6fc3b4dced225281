import type { StreetsJoined } from '../../command/StreetsJoined'
import { findStreetLikes } from '../../shape/streetSurface/refresh'
import type { StreetChanges } from '../../streets/engine/net'
import { isTransition } from '../../streets/joints'

/** Transitions follow the streets that they join, before anything else is read of them. */
export function refreshTransitions(
  layer: SVGElement,
  { changed }: StreetChanges,
  joined: StreetsJoined,
): void {
  for (const transition of findStreetLikes(layer)) {
    if (!isTransition(transition)) continue
    const keys = [transition, ...transition.getConnectedStreets()].map((one) => one.getKey())
    if (changed && !keys.some((key) => changed.includes(key))) continue
    joined.keep(transition.node)
    transition.updateStripeConnections()
    transition.updateStripeMetadata()
    transition.refreshNonCoreElements()
  }
}
