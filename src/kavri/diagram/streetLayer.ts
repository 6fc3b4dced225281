/*
 * Finds the streets of a layer, and what belongs to them, by asking the agents of its shapes, and
 * makes the surfaces under the streets and the drop targets over them. The queries read the
 * elements anew at each call, so an edit leaves no list here to refresh. Surfaces must be there
 * before drop targets, which are made from those found in the layer; both get their place through
 * the order group of their agent.
 */
import type { Transaction } from '../command/Transaction'
import { kavri } from '../kavri'
import { agentOf, shapesIn } from '../shape/agents'
import type { CurbReturnShape } from '../shape/road/curbReturn'
import type { Street } from '../shape/road/street'
import { createStreetDropTarget } from '../shape/road/streetDropTarget/create'
import type { StreetSurface } from '../shape/road/streetSurface'
import { createStreetSurface } from '../shape/road/streetSurface/create'
import { asView } from '../shape/roles'
import { agentName, kvrAttr, kvrMeta, layerName, type SurfaceType, surfaceType, Topic } from '../tenum'
import { GeomPoint } from '../utility/GeomPoint'
import { childrenWith } from '../utility/UtilitySvg'
import type { MapLayer } from './MapLayer'
import { StackingLayer } from './stacking'
import { StreetRecomputeEngine } from './streets'

/** Answers about the streets of a layer, and the parts that lie under and over all of them. */
export abstract class StreetLayer extends StackingLayer {
  /**
   * The list is a copy in document order, so a caller may add or remove shapes while going through
   * it.
   */
  protected findShapes(name: string): SVGElement[] {
    return Array.from(this.node.querySelectorAll<SVGElement>(`[${kvrAttr.agent}="${name}"]`))
  }

  getStreetLikeShapesAtPoint(point: GeomPoint): SVGElement[] {
    return [...this.getStreetsAtPoint(point), ...this.getStreetTransitionsAtPoint(point)]
  }

  getStreetsAtPoint(point: GeomPoint): SVGElement[] {
    return this.findShapes(agentName.street).filter((street) =>
      agentOf<Street>(street).isPointInShape?.(point),
    )
  }

  getStreetTransitionsAtPoint(point: GeomPoint): SVGElement[] {
    return this.findShapes(agentName.streetTransition).filter((one) =>
      agentOf<Street>(one).isPointInShape?.(point),
    )
  }

  getCrosswalks(): SVGElement[] {
    return this.findShapes(agentName.crosswalk)
  }

  getStreetByKey(key: number): SVGElement | null {
    const names: unknown[] = [agentName.street, agentName.streetTransition]
    // The key is compared strictly: one kept as text wouldn't match a number. Of several shapes
    // with the key the first that shapesIn gives is taken.
    const isIt = (shape: SVGElement) =>
      names.includes(shape.getAttribute(kvrAttr.agent)) && agentOf(shape).getMetadata(kvrMeta.key) === key
    return shapesIn(this.node).find(isIt) ?? null
  }

  getCurbReturnsForStreet(key: number): SVGElement[] {
    const all = childrenWith(this.node, kvrAttr.agent, agentName.curbReturn)
    return all.filter((shape) => agentOf<CurbReturnShape>(shape).isConnectedToStreet?.(key))
  }

  getMedianEndcapsForStreet(key: number): SVGElement[] {
    return this.findShapes(agentName.medianEndcap).filter((cap) =>
      agentOf<CurbReturnShape>(cap).isConnectedToStreet?.(key),
    )
  }

  getStreetsBySurfaceType(type: SurfaceType): SVGElement[] {
    return this.findShapes(agentName.street).filter(
      (street) => agentOf<Street>(street).getSurfaceType?.() === type,
    )
  }

  /** The nearest end of a street under the point, moved one inch into the street. */
  getStreetEndPointInProximity(
    point: GeomPoint,
    maxDistance: number,
    type: SurfaceType,
  ): GeomPoint | undefined {
    let nearest: GeomPoint | undefined
    for (const street of this.getStreetsAtPoint(point)) {
      if (agentOf<Street>(street).getSurfaceType?.() !== type) continue
      const end = nearerEnd(street, point)
      const distance = end?.distance(point) ?? Number.POSITIVE_INFINITY
      // The distance is that of the end already moved inwards. While nothing is found, twice the
      // limit stands in, so that an end at exactly the limit passes: with a limit of 10, one at 10
      // is taken (10 < 20), then one at 7 replaces it. Of two equally near the earlier stays.
      if (distance <= maxDistance && distance < (nearest?.distance(point) ?? 2 * maxDistance)) nearest = end
    }
    return nearest
  }

  override connect(): void {
    for (const channel of [Topic.mapSet, Topic.mapRemoved, Topic.viewStateChange])
      this.subscriptions.subscribe(channel, () => this.dimStreetSurfaces())
  }
  /** A map beneath shows through the pavement. */
  private dimStreetSurfaces(): void {
    const map = kavri.diagramManager.getLayer(layerName.map)
    const view = kavri.diagramManager.findActiveView()
    const isHidden = asView(view)?.getViewState().suppressMap
    // Without an active view isHidden is undefined, which counts as not hidden. False is passed on
    // too, so that the surfaces learn when the map has gone.
    const isShown = !!map && agentOf<MapLayer>(map).hasMapDefinition() && !isHidden
    for (const surface of this.findShapes(agentName.streetSurface))
      agentOf<StreetSurface>(surface).dim(isShown)
  }

  recompute(transaction: Transaction): void {
    new StreetRecomputeEngine(this.node).compute(transaction)
  }

  /** One drop target over each street surface; it keeps its id. */
  refreshStreetDropTargets(): void {
    const ids = this._discardStreetDropTargets()
    for (const surface of childrenWith(this.node, kvrAttr.agent, agentName.streetSurface)) {
      const target = createStreetDropTarget(surface)
      if (!target) continue
      const oldId = ids.get(agentOf<Street>(surface).getSurfaceType?.() ?? '')
      // Of two surfaces of one type the first takes the old id. Its target is inserted before the
      // next turn, so the second finds the id in use and gets a new one.
      const isFree = oldId && !this.node.querySelector('#' + CSS.escape(oldId))
      target.id = isFree ? oldId : kavri.diagramManager.getNextShapeId()
      this.insertByGroup(target)
    }
  }

  _discardStreetDropTargets(): Map<string, string> {
    const ids = new Map<string, string>()
    for (const target of childrenWith(this.node, kvrAttr.agent, agentName.streetDropTarget)) {
      const type = agentOf(target).getMetadata<string>(kvrMeta.surfaceType)
      // Of several targets of one type the id of the last is kept. One without a type or id is
      // removed all the same.
      if (type && target.id) ids.set(type, target.id)
      target.remove()
    }
    return ids
  }

  protected insertByGroup(shape: SVGElement): boolean {
    // Asked before the shape is in the layer, so that the answer can't be the shape itself.
    // Without an answer the shape stays at the end, above the others, and the caller gets false.
    const above = this.getIdShapeInsertBefore(agentOf(shape).getOrderGroup())
    this.node.append(shape)
    if (above) this.shapeRestorePosition(shape, above)
    return above !== undefined
  }

  /** Layers of the first version have the fills in the streets themselves. */
  _addStreetSurfaceShapes(): void {
    // This comes before the surfaces are made, because the next loop picks the streets of each by
    // their type. A type already set is kept.
    for (const street of this.findShapes(agentName.street)) {
      const agent = agentOf(street)
      if (!agent.getMetadata(kvrMeta.surfaceType)) agent.setMetadata(kvrMeta.surfaceType, surfaceType.paved)
    }
    for (const type of Object.values(surfaceType)) {
      const streets = this.getStreetsBySurfaceType(type)
      const surface = streets.length > 0 && createStreetSurface(streets)
      if (!surface) continue
      surface.id = kavri.diagramManager.getNextShapeId()
      // With no place found for its group the surface would lie over the streets and cover them.
      if (!this.insertByGroup(surface)) this.shapeSendToBack(surface)
    }
  }

  override upgrade(storedVersion: number): boolean {
    if (storedVersion !== 1) return false
    this._addStreetSurfaceShapes()
    return true
  }
}

interface Axis {
  getPointStart(): GeomPoint
  getPointStop(): GeomPoint
  getMidPoint(): GeomPoint
}

function nearerEnd(street: SVGElement, point: GeomPoint): GeomPoint | undefined {
  const axis = agentOf<Street>(street).axis
  const agent = axis && agentOf<Axis>(axis)
  if (!agent) return undefined
  const middle = agent.getMidPoint()
  // The ends are copied because offsetToward changes the point it is called on. For an axis from
  // (0, 0) to (100, 0) they become (1, 0) and (99, 0); a point at (90, 0) is 9 from the second and
  // 89 from the first, so it gets the stop. A tie goes to the start.
  const [start, stop] = [agent.getPointStart(), agent.getPointStop()].map((end) => {
    const inner = new GeomPoint(end.x, end.y)
    inner.offsetToward(middle, 1)
    return inner
  })
  return stop.distance(point) < start.distance(point) ? stop : start
}
