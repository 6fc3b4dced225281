import type { StreetsJoined } from '../../command/StreetsJoined'
import type { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { type BorderStyle, createCurbReturnShape } from '../../shape/curbReturn'
import type { Stripe } from '../../shape/stripe'
import { storedArea } from '../../streets/areas'
import type {
  CurbReturn,
  NetStreet,
  StreetNet,
  StreetPlan,
  StreetPlanEntry,
  StripePlanEntry,
} from '../../streets/engine/net'
import { findStripe } from '../../streets/engine/net'
import type { StripeRecord } from '../../streets/records'
import { kvrMeta, surfaceType } from '../../tenum'
import { findCurbReturns, type StreetAgent } from './readNet'

/**
 * Writes what the plan changes. Curb returns that come and go are recorded in the transaction; all other
 * shapes are kept as they were before.
 */
export function applyPlan(
  layer: SVGElement,
  net: StreetNet,
  plan: StreetPlan,
  transaction: Transaction,
  joined: StreetsJoined,
): void {
  const { added, changed, deleted } = plan.curbReturns
  const shapes = new Map(findCurbReturns(layer).map((agent) => [agent.getKey(), agent]))
  const newShapes = added.map((one) => {
    const shape = createCurbReturnShape(one, bordersOf(net, one))
    kavri.diagramManager.shapeAddToLayerOrdered(shape, layer)
    return shape
  })
  for (const one of changed) {
    const agent = shapes.get(one.key)
    if (agent) joined.keep(agent.node)
    agent?.setCurbReturn(one, bordersOf(net, one))
  }
  const gone = deleted.flatMap(({ key }) => shapes.get(key)?.node ?? [])
  transaction.trackCurbReturnAddDelete(newShapes, gone)
  for (const shape of gone) kavri.diagramManager.shapeDelete(shape)
  const written = plan.streets.filter((entry) => applyToStreet(entry, joined))
  const connected = written.flatMap(({ street }) => street.connected.map(({ key }) => net.byKey.get(key)?.id))
  for (const id of new Set([...written.map(({ street }) => street.id), ...connected])) {
    const shape = id && kavri.diagramManager.findById(id)
    if (!shape) continue
    joined.keep(shape)
    agentOf<StreetAgent>(shape).refreshLaneFillShapes()
  }
}

function bordersOf(net: StreetNet, { stripes }: CurbReturn): BorderStyle[] {
  return stripes.map(({ keyStreet, keyStripe }) => findStripe(net, keyStreet, keyStripe)!)
}

/** Answers whether there was something to write. */
function applyToStreet(entry: StreetPlanEntry, joined: StreetsJoined): boolean {
  const { street, areas, nextComponentKey, stripes, isRedrawn } = entry
  const shape = kavri.diagramManager.findById(street.id)
  if (!shape) return false
  const agent = agentOf<StreetAgent>(shape)
  const changed = stripes.filter(
    (plan, i) => isRedrawn || !isSame(plan.hidden, street.stripes[i].record.hiddenSegments ?? []),
  )
  const hasNewAreas = !isSame(areas.map(storedArea), street.areas)
  if (!hasNewAreas && changed.length === 0) return false
  joined.keep(shape)
  agent.beginMetaDataTransaction()
  const records = new Map(agent.getStripes().map((record) => [record.key, record]))
  for (const plan of changed) {
    const record = records.get(plan.stripeKey)!
    record.hiddenSegments = plan.hidden
    drawStripe(agent, record, plan, street)
  }
  agent.setIntersectionAreas(areas)
  agent.setMetadata(kvrMeta.nextKey, nextComponentKey)
  agent.endMetaDataTransaction()
  if (street.surface === surfaceType.paved) agent.applyMedianEndcaps(areas)
  return true
}

function drawStripe(
  agent: StreetAgent,
  record: StripeRecord,
  plan: StripePlanEntry,
  { stripes }: NetStreet,
): void {
  const element = agent.getComponentByKey(plan.stripeKey)
  const stripe = stripes.find(({ key }) => key === plan.stripeKey)
  if (element && stripe)
    agentOf<Stripe>(element).alignToAxis(stripe.path, stripe.axis, record, undefined, plan)
}

function isSame(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b)
}
