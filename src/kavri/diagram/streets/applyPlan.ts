/*
 * Carries a computed plan over to the shapes of a layer: corners first, then the streets, and last
 * the caps and lane fills. At each stage the plan is compared with what the net or the picture
 * has, so that shapes without a difference aren't written. Before a corner or street is written it
 * is handed to `joined`, which has to see it in its old state.
 */
import type { StreetsJoined } from '../../command/StreetsJoined'
import type { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { StreetShape } from '../../shape/road/common'
import { writeCovered } from '../../shape/road/common/covered'
import { type BorderStyle, createCurbReturnShape } from '../../shape/road/curbReturn'
import { Stripe } from '../../shape/road/stripe'
import { storedArea } from '../../streets/areas'
import { stripesOf } from '../../streets/components'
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
import type { LayerNet } from './LayerNet'

/**
 * Writes what the plan changes. Curb returns that come and go are recorded in the transaction; all other
 * shapes are kept as they were before.
 */
export function applyPlan(
  kept: LayerNet,
  net: StreetNet,
  plan: StreetPlan,
  transaction: Transaction,
  joined: StreetsJoined,
): void {
  // Corners without any street still go on, so that the plan can delete them.
  if (net.streets.length === 0 && net.curbReturns.length === 0) return
  const gone = applyToCorners(kept, net, plan, joined)
  const added = plan.curbReturns.added.map((one) => createCurbReturnShape(one, bordersOf(net, one)))
  for (const shape of added) kavri.diagramManager.shapeAddToLayerOrdered(shape, kept.layer)
  // Recorded while the new shapes are already in the layer and the old ones still are; the
  // deletion has to come after it.
  transaction.trackCurbReturnAddDelete(added, gone)
  for (const shape of gone) kavri.diagramManager.shapeDelete(shape)
  applyToStreets(kept, plan, joined)
}

/** Answers those that are to be deleted. */
function applyToCorners(
  kept: LayerNet,
  net: StreetNet,
  plan: StreetPlan,
  joined: StreetsJoined,
): SVGElement[] {
  const { changed, deleted } = plan.curbReturns
  const redrawn = redrawnKeys(plan.streets)
  // Membership goes by identity: the changed corners must be the very objects that stand in the
  // list of corners, not equal copies.
  const refitted = new Set(changed)
  const gone = deleted.map(({ key }) => kept.getCorner(key)!.node)
  const written = plan.corners.flatMap((corner) => {
    const shape = kept.getCorner(corner.key)
    // A corner that keeps its shape may still need the new look of a redrawn street. Its first
    // stripe decides; a corner without stripes is never restyled. Added corners have no shape yet
    // and drop out here, since they are created with their final style.
    const isRestyled = () =>
      redrawn.has(corner.stripes[0]?.keyStreet) && !shape?.hasBorderStyle(bordersOf(net, corner)[0])
    return shape && (refitted.has(corner) || isRestyled()) ? { shape, corner } : []
  })
  for (const { shape, corner } of written) {
    joined.keep(shape.node)
    shape.setCurbReturn(corner, bordersOf(net, corner))
  }
  return gone
}

/**
 * The styles stand in the order of the corner's stripes, each of which must exist in the net.
 */
function bordersOf(net: StreetNet, { stripes }: CurbReturn): BorderStyle[] {
  return stripes.map(({ keyStreet, keyStripe }) => findStripe(net, keyStreet, keyStripe)!)
}

/** Caps and lane fills depend on the areas of other streets too, so they come last. */
function applyToStreets(kept: LayerNet, { streets }: StreetPlan, joined: StreetsJoined): void {
  const agents = new Map(kept.getStreets().map((agent) => [agent.getKey(), agent]))
  // Found for all streets before the first is written, because a transition has to know whether
  // its neighbours get other areas.
  const divided = new Set(streets.filter(hasNewAreas).map(({ street }) => street.key))
  // The filter does the writing as well: it applies each entry and keeps those that had something
  // to write.
  const written = streets.filter((entry) =>
    applyToStreet(agents.get(entry.street.key)!, entry, divided, joined),
  )
  for (const { street, areas } of written)
    if (street.surface === surfaceType.paved) agents.get(street.key)!.applyMedianEndcaps(areas)
  const redrawn = redrawnKeys(streets)
  // New areas or a new picture also affect the fills of connected streets. If street 4 touches 7
  // and 9 and only its hidden stretches change, 4 alone is refilled; with new areas it is 4, 7 and
  // 9. The set below keeps a street named twice from being refilled twice.
  const filled = written.flatMap(({ street }) =>
    (divided.has(street.key) || redrawn.has(street.key) ? [street, ...street.connected] : [street]).map(
      ({ key }) => key,
    ),
  )
  for (const key of new Set(filled)) {
    const agent = agents.get(key)!
    joined.keep(agent.node)
    agent.refreshLaneFillShapes()
  }
}

function redrawnKeys(streets: readonly StreetPlanEntry[]): Set<number> {
  return new Set(streets.filter(({ isRedrawn }) => isRedrawn).map(({ street }) => street.key))
}

/**
 * Areas are compared by position, so the same ones in another order count as new. Those that
 * aren't the same object are compared in their stored form.
 */
function hasNewAreas({ street, areas, covered }: StreetPlanEntry): boolean {
  return (
    !isSame(covered, street.covered) ||
    areas.length !== street.areas.length ||
    areas.some((area, i) => area !== street.areas[i] && !isSame(storedArea(area), street.areas[i]))
  )
}

/** A transition doesn't keep its hidden stretches: only its picture tells whether they are new. */
function looksRight(
  transition: StreetShape,
  { street, areas, stripes }: StreetPlanEntry,
  divided: ReadonlySet<number>,
): boolean {
  if (areas.length > 0 || [street, ...street.connected].some(({ key }) => divided.has(key))) return false
  return street.stripes.every(({ key, path, record }, i) => {
    // A stripe without an element makes the answer false, and so has the transition redrawn.
    const element = transition.getComponentByKey(key)
    return element && agentOf(element, Stripe).isDrawnAs(path, record, stripes[i].hidden)
  })
}

/** Answers whether there was something to write. `divided` are the keys of all that get other areas. */
function applyToStreet(
  agent: StreetShape,
  entry: StreetPlanEntry,
  divided: ReadonlySet<number>,
  joined: StreetsJoined,
): boolean {
  const { street, areas, nextComponentKey, stripes } = entry
  const isRedrawn = entry.isRedrawn || (isTransition(agent) && !looksRight(agent, entry, divided))
  if (isTransition(agent) && !isRedrawn) return false
  const isDivided = divided.has(street.key)
  // Each stripe keeps its index, which links it to the plan's stripes and to the stored records,
  // so all three lists must have one order. A record without hidden segments counts as having an
  // empty list; otherwise a plan that hides nothing would look like a change.
  const changed = [...street.stripes.entries()].filter(
    ([i, { axis, record }]) =>
      isRedrawn || (axis && isDivided) || !isSame(stripes[i].hidden, record.hiddenSegments ?? []),
  )
  if (!isDivided && changed.length === 0) return false
  joined.keep(agent.node)
  // It gets back the caps at its joints, which a crossing street may have taken.
  if (isTransition(agent)) agent.refreshNonCoreElements()
  // Nothing may return between here and the matching end, or the transaction would stay open.
  agent.beginMetaDataTransaction()
  if (!isTransition(agent))
    agent.changeComponents((components) => {
      const records = stripesOf(components)
      for (const [i] of changed) records[i].hiddenSegments = stripes[i].hidden
    })
  for (const [i, { key, record, path, axis }] of changed) {
    const element = agent.getComponentByKey(key)
    if (element) agentOf(element, Stripe).alignToAxis(path, axis, record, undefined, stripes[i])
  }
  agent.setIntersectionAreas(areas)
  writeCovered(agent, entry.covered)
  agent.setMetadata(kvrMeta.nextKey, nextComponentKey)
  agent.endMetaDataTransaction()
  return true
}
