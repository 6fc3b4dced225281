import { StreetsJoined } from '../../command/StreetsJoined'
import type { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { refreshStreetSurfaces } from '../../shape/road/streetSurface/refresh'
import type { StreetPlan } from '../../streets/engine/net'
import { recompute } from '../../streets/engine/recompute'
import type { Layer } from '../Layer'
import { applyPlan } from './applyPlan'
import { changesOf } from './changes'
import { showBreakLines } from './debug'
import { fillsBetween, fillsOf, type SurfaceFills } from './fills'
import { ensureKeys } from './keys'
import { type LayerShapes, readStreetNets, shapesOf } from './readNet'
import { refreshTransitions } from './transitions'

/** Joins the streets of a layer after an edit. It is made for one call. */
export class StreetRecomputeEngine {
  private readonly shapes: LayerShapes
  private plans: StreetPlan[] = []

  constructor(private readonly layer: SVGElement) {
    this.shapes = shapesOf(layer)
  }

  /** An undo or a redo has brought back how the streets were joined: then only the pavement follows. */
  compute(transaction: Transaction): void {
    const { layer, shapes } = this
    const start = performance.now()
    const isJoined = transaction.joined?.hasJoined(layer)
    const fills = isJoined ? readStreetNets(shapes).map(fillsBetween) : this.computeStreets(transaction)
    refreshStreetSurfaces(layer, Object.fromEntries(fills))
    for (const corner of shapes.curbReturns) {
      corner.show(true)
      // No shape was edited, but perhaps a setting.
      if (transaction.commands.length === 0) corner.refreshApexMarker()
    }
    agentOf<Layer>(layer).refreshStreetDropTargets()
    if (!kavri.config.intersectionDebug) return
    showBreakLines(layer, this.plans)
    console.debug('Street recompute took', performance.now() - start, 'ms')
  }

  /** What the streets become is computed before any of it is written. */
  private computeStreets(transaction: Transaction): SurfaceFills[] {
    const { layer, shapes } = this
    const joined = transaction.joined ?? new StreetsJoined()
    const newKeys = ensureKeys(shapes, joined)
    const changes = kavri.config.intersectionDebug ? {} : changesOf(transaction, newKeys)
    refreshTransitions(shapes, changes, joined)
    const nets = readStreetNets(shapes)
    let [{ nextKey }] = nets
    this.plans = nets.map((net) => {
      const plan = recompute({ ...net, nextKey }, changes)
      nextKey = plan.nextKey
      return plan
    })
    for (const [i, net] of nets.entries()) applyPlan(shapes, net, this.plans[i], transaction, joined)
    joined.complete(layer)
    transaction.joined = joined
    return this.plans.map(({ corners, junctionFills }, i) => fillsOf(nets[i], corners, junctionFills))
  }
}
