import type { StreetsJoined } from '../../command/StreetsJoined'
import type { StreetChanges } from '../../streets/engine/net'
import { isTransition } from '../../streets/joints'
import type { LayerShapes } from './readNet'

/** Transitions follow the streets that they join, before anything else is read of them. */
export function refreshTransitions(
  { streets }: LayerShapes,
  { changed }: StreetChanges,
  joined: StreetsJoined,
): void {
  for (const transition of streets) {
    if (!isTransition(transition)) continue
    const keys = [transition, ...transition.getConnectedStreets()].map((one) => one.getKey())
    if (changed && !keys.some((key) => changed.includes(key))) continue
    joined.keep(transition.node)
    transition.updateStripeConnections()
    transition.updateStripeMetadata()
    transition.refreshNonCoreElements()
    for (const crosswalk of transition.findParticipatingCrosswalks()) joined.keep(crosswalk)
    transition.snapCrosswalks()
  }
}
