import type { StreetsJoined } from '../../command/StreetsJoined'
import type { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { type BorderStyle, createCurbReturnShape } from '../../shape/road/curbReturn'
import type { Stripe } from '../../shape/road/stripe'
import { storedArea } from '../../streets/areas'
import { isSame } from '../../streets/engine/isSame'
import {
  type CurbReturn,
  findStripe,
  type StreetNet,
  type StreetPlan,
  type StreetPlanEntry,
} from '../../streets/engine/net'
import { isTransition } from '../../streets/joints'
import { kvrMeta, surfaceType } from '../../tenum'
import type { LayerShapes, StreetAgent } from './readNet'

/**
 * Writes what the plan changes. Curb returns that come and go are recorded in the transaction; all other
 * shapes are kept as they were before.
 */
export function applyPlan(
  shapes: LayerShapes,
  net: StreetNet,
  plan: StreetPlan,
  transaction: Transaction,
  joined: StreetsJoined,
): void {
  if (net.streets.length === 0 && net.curbReturns.length === 0) return
  const gone = applyToCorners(shapes, net, plan, joined)
  const added = plan.curbReturns.added.map((one) => createCurbReturnShape(one, bordersOf(net, one)))
  for (const shape of added) kavri.diagramManager.shapeAddToLayerOrdered(shape, shapes.layer)
  transaction.trackCurbReturnAddDelete(added, gone)
  for (const shape of gone) kavri.diagramManager.shapeDelete(shape)
  applyToStreets(shapes, plan, joined)
}

/** Answers those that are to be deleted. */
function applyToCorners(
  shapes: LayerShapes,
  net: StreetNet,
  plan: StreetPlan,
  joined: StreetsJoined,
): SVGElement[] {
  const changed = new Map(plan.curbReturns.changed.map((one) => [one.key, one]))
  const deleted = new Set(plan.curbReturns.deleted)
  const redrawn = new Set(plan.streets.filter(({ isRedrawn }) => isRedrawn).map(({ street }) => street.key))
  const gone: SVGElement[] = []
  for (const shape of shapes.curbReturns) {
    const before = shape.getCurbReturn()
    const after = changed.get(before.key)
    if (deleted.has(before)) gone.push(shape.node)
    else if (
      after ||
      (redrawn.has(before.stripes[0]?.keyStreet) && !shape.hasBorderStyle(bordersOf(net, before)[0]))
    ) {
      joined.keep(shape.node)
      shape.setCurbReturn(after ?? before, bordersOf(net, after ?? before))
    }
  }
  return gone
}

function bordersOf(net: StreetNet, { stripes }: CurbReturn): BorderStyle[] {
  return stripes.map(({ keyStreet, keyStripe }) => findStripe(net, keyStreet, keyStripe)!)
}

/** Caps and lane fills depend on the areas of other streets too, so they come last. */
function applyToStreets(shapes: LayerShapes, { streets }: StreetPlan, joined: StreetsJoined): void {
  const agents = new Map(shapes.streets.map((agent) => [agent.getKey(), agent]))
  const written = streets.filter((entry) => applyToStreet(agents.get(entry.street.key)!, entry, joined))
  for (const { street, areas } of written)
    if (street.surface === surfaceType.paved) agents.get(street.key)!.applyMedianEndcaps(areas)
  const filled = written.flatMap(({ street }) => [street, ...street.connected].map(({ key }) => key))
  for (const key of new Set(filled)) {
    const agent = agents.get(key)!
    joined.keep(agent.node)
    agent.refreshLaneFillShapes()
  }
}

/** Answers whether there was something to write. */
function applyToStreet(agent: StreetAgent, entry: StreetPlanEntry, joined: StreetsJoined): boolean {
  const { street, areas, nextComponentKey, stripes, isRedrawn } = entry
  const hasNewAreas =
    areas.length !== street.areas.length ||
    areas.some((area, i) => area !== street.areas[i] && !isSame(storedArea(area), street.areas[i]))
  const changed = [...street.stripes.entries()].filter(
    ([i, { axis, record }]) =>
      isRedrawn || (axis && hasNewAreas) || !isSame(stripes[i].hidden, record.hiddenSegments ?? []),
  )
  if (!hasNewAreas && changed.length === 0) return false
  joined.keep(agent.node)
  // It gets back the caps at its joints, which a crossing street may have taken.
  if (isTransition(agent)) agent.refreshNonCoreElements()
  agent.beginMetaDataTransaction()
  for (const [i, { key, record, path, axis }] of changed) {
    record.hiddenSegments = stripes[i].hidden
    const element = agent.getComponentByKey(key)
    if (element) agentOf<Stripe>(element).alignToAxis(path, axis, record, undefined, stripes[i])
  }
  agent.setIntersectionAreas(areas)
  agent.setMetadata(kvrMeta.nextKey, nextComponentKey)
  agent.endMetaDataTransaction()
  return true
}
