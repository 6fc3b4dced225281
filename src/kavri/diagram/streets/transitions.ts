import type { StreetsJoined } from '../../command/StreetsJoined'
import type { StreetShape } from '../../shape/road/common'
import { followersOf } from '../../shape/road/common/followers'
import { META } from '../../shape/road/streetTransition/names'
import type { StreetChanges } from '../../streets/engine/net'
import { isTransition } from '../../streets/joints'
import type { LayerNet } from './LayerNet'

/** Transitions follow the streets that they join, before anything else is read of them. */
export function refreshTransitions(kept: LayerNet, { changed }: StreetChanges, joined: StreetsJoined): void {
  const keys = new Set(changed)
  const follows = (transition: StreetShape) =>
    keys.has(transition.getKey()) ||
    [META.streetStart, META.streetStop].some((end) => keys.has(transition.getMetadata<number>(end) ?? 0))
  for (const transition of kept.getStreets()) {
    if (!isTransition(transition) || (changed && !follows(transition))) continue
    joined.keep(transition.node)
    const followers = followersOf(transition)
    transition.updateStripeConnections()
    transition.updateStripeMetadata()
    transition.refreshNonCoreElements()
    for (const { crosswalk, follow } of followers()) {
      joined.keep(crosswalk.node)
      follow(crosswalk)
    }
  }
}
