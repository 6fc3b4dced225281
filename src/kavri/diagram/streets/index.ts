import { StreetsJoined } from '../../command/StreetsJoined'
import type { Transaction } from '../../command/Transaction'
import { ensureStreetKeys, findStreetLikes, refreshStreetSurfaces } from '../../shape/streetSurface/refresh'
import { recompute } from '../../streets/engine/recompute'
import { layerAgentOf } from '../agents'
import { applyPlan } from './applyPlan'
import { changesOf } from './changes'
import { fillsBetween, fillsOf, type SurfaceFills } from './fills'
import { findCurbReturns, readStreetNets } from './readNet'
import { refreshTransitions } from './transitions'

/**
 * Joins the streets of the layer after an edit. What they become is computed before anything is written.
 * An undo or a redo has brought back how they were joined.
 */
export function joinStreets(layer: SVGElement, transaction: Transaction): void {
  const isJoined = transaction.joined?.hasJoined(layer)
  const fills = isJoined ? readStreetNets(layer).map(fillsBetween) : joinAnew(layer, transaction)
  for (const corner of findCurbReturns(layer)) {
    if (corner.isHidden()) corner.show(true)
    corner.refreshApexMarker()
  }
  refreshStreetSurfaces(layer, Object.fromEntries(fills))
  layerAgentOf(layer).refreshStreetDropTargets?.()
}

function joinAnew(layer: SVGElement, transaction: Transaction): SurfaceFills[] {
  const joined = transaction.joined ?? new StreetsJoined()
  for (const street of findStreetLikes(layer)) if (!street.getKey()) joined.keep(street.node)
  ensureStreetKeys(layer)
  const changes = changesOf(transaction)
  refreshTransitions(layer, changes, joined)
  const nets = readStreetNets(layer)
  let [{ nextKey }] = nets
  const plans = nets.map((net) => {
    const plan = recompute({ ...net, nextKey }, changes)
    nextKey = plan.nextKey
    return plan
  })
  for (const [i, net] of nets.entries()) applyPlan(layer, net, plans[i], transaction, joined)
  joined.complete(layer)
  transaction.joined = joined
  return nets.map((net, i) => fillsOf(net, plans[i].corners, plans[i].junctionFills))
}
