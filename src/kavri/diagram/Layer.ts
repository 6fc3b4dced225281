/*
 * Runs a drawing layer around one SVG group, in which the order of the children is the order of
 * painting. New shapes find their place by a search from the top down that compares order groups
 * and passes over children without an agent. Questions about streets go for the greater part to a
 * net that is made once and kept, and recompute gives the same net to the engine. Drop targets are
 * derived from the street surfaces and made anew after a load. The class registers itself when the
 * module is loaded.
 */
import type { Transaction } from '../command/Transaction'
import { kavri } from '../kavri'
import { nls } from '../nls'
import { agentOf, hasAgent, registerLayer, shapesIn, shapesWith } from '../shape/agents'
import type { StreetShape } from '../shape/road/common'
import { StreetCommon } from '../shape/road/common'
import { MedianEndcap } from '../shape/road/medianEndcap'
import { asStreet, type StreetLayer } from '../shape/road/roles'
import { createStreetDropTarget } from '../shape/road/streetDropTarget/create'
import { StreetSurface } from '../shape/road/streetSurface'
import { createStreetSurface } from '../shape/road/streetSurface/create'
import { asView } from '../shape/roles'
import type { StoreOptions } from '../shape/ShapeBase'
import type { Alignment } from '../shape/types'
import type { SurfaceType } from '../tenum'
import {
  agentName,
  Color,
  displayPxPerPt,
  id,
  kvrAttr,
  kvrMeta,
  layerName,
  shapeArrangeActivity,
  surfaceType,
  Topic,
} from '../tenum'
import { publish } from '../topic'
import type { PointLike } from '../utility/GeomPoint'
import { GeomPoint } from '../utility/GeomPoint'
import { UserSettings } from '../utility/UserSettings'
import { convertPointsToUserUnits, convertUserUnitsToPoints, getHandleTouchRadius } from '../utility/Utility'
import { childrenWith, createSvgElement } from '../utility/UtilitySvg'
import { _LayerBase, createLayerElement } from './_LayerBase'
import { MapLayer } from './MapLayer'
import { StreetRecomputeEngine } from './streets'
import { LayerNet } from './streets/LayerNet'

/** A layer to draw on: base, structures and symbols. */
export class Layer extends _LayerBase implements StreetLayer {
  protected readonly idHighlight: string = 'kvr-layer-highlight'
  private keptNet?: LayerNet

  // Input and display.

  static createLayer(name: string): SVGGElement {
    return createLayerElement(agentName.layer, name)
  }

  /**
   * The layer takes no input until activate is called.
   */
  override layerReady(): void {
    super.layerReady()
    this.deactivate()
  }

  override afterLoad(): void {
    // Done first, so that the base class finds the new targets in place when it goes on.
    this.refreshStreetDropTargets()
    super.afterLoad()
  }

  /** Makes the layer the one that takes input. */
  activate(): void {
    this.node.removeAttribute('pointer-events')
    this.dim(false)
    // Governs all three: where no shape can be added, streets and structures can't be added
    // either, whatever the layer's name.
    const canAdd = this.shapeAddValid()
    kavri.diagramManager.enableShapeAddActions(canAdd)
    kavri.diagramManager.enableStreetAddActions(canAdd && this.streetAddValid())
    kavri.diagramManager.enableStructureAddActions(canAdd && this.structureAddValid())
  }

  deactivate(): void {
    this.node.setAttribute('pointer-events', 'none')
    this.dim(true)
  }

  shapeAddValid(): boolean {
    return true
  }

  structureAddValid(): boolean {
    return this.getLayerName() === layerName.structures
  }

  /**
   * By these names no layer takes both: streets go on base and symbols, structures on the
   * structures layer.
   */
  streetAddValid(): boolean {
    const name = this.getLayerName()
    return name === layerName.base || name === layerName.symbols
  }

  canPaste(): boolean {
    return true
  }

  canCutCopy(): boolean {
    return true
  }

  /** Inactive layers are greyed out when the user wants it. */
  override dim(isInactive: boolean): void {
    // Read-only mode goes before the user's setting and keeps inactive layers undimmed.
    const isDimmed = isInactive && UserSettings.getSetting('dimInactiveLayer') && !kavri.config.readOnlyMode
    if (isDimmed) {
      this.node.setAttribute('filter', `url(#${id.inactiveLayerFilter})`)
    } else {
      // Dimming sets only the filter; this clears an opacity that the node has got in another way.
      this.node.removeAttribute('opacity')
      this.node.removeAttribute('filter')
    }
  }

  override onZoomPan(isZoomed: boolean, _isPanned: boolean): void {
    // Panning alone doesn't change how many units a pixel covers, so the sizes still hold.
    if (isZoomed) this.onResolutionChange(kavri.diagramManager.getUserUnitsPerPixel())
  }

  /** Keeps what is measured in points, as texts and markers, at its size on the screen or on paper. */
  onResolutionChange(unitsPerPixel: number, { pxPerPt = displayPxPerPt }: StoreOptions = {}): void {
    // Both conversions are bound to one resolution, so all shapes of a run are measured alike. The
    // caller can give another pxPerPt than that of the display.
    const toUnits = (points: number, minimumPixels?: number) =>
      convertPointsToUserUnits(points, unitsPerPixel, pxPerPt, minimumPixels)
    const toPoints = (units: number) => convertUserUnitsToPoints(units, unitsPerPixel, pxPerPt)
    for (const shape of shapesWith(this.node, 'onResolutionChange')) {
      agentOf(shape).onResolutionChange?.(toUnits, toPoints)
    }
  }

  /** How a symbol at the point is to be turned, as the topmost shape that knows it says. */
  getAlignToRotation(
    point: GeomPoint,
    symbolAlign: string | undefined,
    extra: number,
  ): Alignment | undefined {
    // Reversed so that the shape on top is asked first; the first answer ends the search.
    for (const shape of shapesIn(this.node).reverse()) {
      const alignment = agentOf(shape).getAlignToRotation(point, symbolAlign, extra)
      if (alignment) return alignment
    }
    return undefined
  }

  /** Rings the point that something has snapped to. */
  showSnapHighlight(isShown: boolean, point?: PointLike): void {
    // Looks only at direct children, so an element with this id deeper inside a shape is not
    // touched.
    const ring = this.node.querySelector<SVGElement>(`:scope > #${this.idHighlight}`)
    // Without a point nothing is drawn, and a ring that is there stays where it is.
    if (!isShown) ring?.remove()
    else if (point) this.configureHighlightCircle(ring ?? this.addRing(), point)
  }

  private addRing(): SVGElement {
    const ring = createSvgElement('circle', null, agentName.circle)
    // The ring is a sign on the screen and no part of the drawing, so it must not be stored.
    ring.setAttribute(kvrAttr.serialize, 'false')
    this.node.append(ring)
    return ring
  }

  configureHighlightCircle(ring: SVGElement, { x, y }: PointLike): void {
    // Sizes are multiplied by the units of a pixel, so the ring looks equally large at any zoom
    // when it is placed. At 2 units per pixel the line is 2 units wide, which is one pixel, and
    // the radius is 3.5 times the handle radius.
    const unit = kavri.diagramManager.getUserUnitsPerPixel()
    const attributes = {
      id: this.idHighlight,
      cx: x,
      cy: y,
      r: 1.75 * getHandleTouchRadius() * unit,
      'stroke-dasharray': 'none',
      fill: 'none',
      stroke: Color.red,
      'stroke-width': unit,
      opacity: '1.0',
    }
    for (const [name, value] of Object.entries(attributes)) ring.setAttribute(name, String(value))
  }

  touchBegin(): void {
    this.showSnapHighlight(false)
  }

  touchEnd(): void {
    this.showSnapHighlight(false)
  }

  // Shapes are kept in ascending order group, each new one above its equals.

  shapeAddOrdered(shape: SVGElement): void {
    // The shape is told before its place is sought, so whatever it changes in the layer is already
    // taken into account.
    agentOf(shape).onShapeWillArrange(this.node, shapeArrangeActivity.addShape)
    const above = this.getIdShapeInsertBefore(agentOf(shape).getOrderGroup())
    // The end is the right place when no higher group is there. Otherwise the shape moves down:
    // with groups 0, 0 and 2, a new shape of group 0 ends directly below the 2.
    this.node.append(shape)
    if (above) this.shapeRestorePosition(shape, above)
  }

  /** Id of the lowest shape that lies above the whole order group; none when the group is on top. */
  getIdShapeInsertBefore(orderGroup: number): string | undefined {
    return this.lowestAbove((group) => group <= orderGroup)?.id
  }

  /** The shape directly above the topmost one whose group passes; the lowest of all when none does. */
  private lowestAbove(passes: (orderGroup: number) => boolean): SVGElement | undefined {
    // Remembers the last shape that did not pass. With groups 0, 1, 1, 3 and a test for at most 1,
    // the 3 is remembered, the upper 1 passes, and the 3 is the answer. Undefined means that the
    // topmost shape passed or that there is no shape.
    let above: SVGElement | undefined
    for (let shape = this.node.lastElementChild; shape; shape = shape.previousElementSibling) {
      // Children without an agent have no order group; they neither end the search nor serve as a
      // place.
      if (!hasAgent(shape)) continue
      if (passes(agentOf(shape).getOrderGroup())) break
      above = shape
    }
    return above
  }

  /**
   * Goes to the very end and does not compare order groups. Appending a node that is in the layer
   * already moves it.
   */
  shapeBringToFront(shape: SVGElement): void {
    agentOf(shape).onShapeWillArrange(this.node, shapeArrangeActivity.bringToFront)
    this.reportFailure(() => this.node.append(shape))
  }

  /** Below everything, whatever the order groups say. */
  shapeSendToBack(shape: SVGElement): void {
    const lowest = this.getFirstShapeInLayer()
    // Nothing is left to do when the shape is the lowest already or the layer has none.
    if (lowest && lowest !== shape) this.reportFailure(() => lowest.before(shape))
  }

  /** To the bottom of the shape's order group. */
  shapeSendToBackOrdered(shape: SVGElement): void {
    agentOf(shape).onShapeWillArrange(this.node, shapeArrangeActivity.sendToBack)
    const group = agentOf(shape).getOrderGroup()
    // The shape itself is in the search too. With groups 0, 2, 2 the upper 2 goes below the other
    // one. With groups 0 and 2 the answer is the shape itself, and shapeRestorePosition leaves it
    // alone. Group 0 needs no search and goes below everything.
    const above = group !== 0 && this.lowestAbove((other) => other < group)
    if (above) this.shapeRestorePosition(shape, above.id)
    else this.shapeSendToBack(shape)
  }

  /** Puts the shape directly below the one with that id; without an id, to the front. */
  shapeRestorePosition(shape: SVGElement, idAbove: string | null | undefined): void {
    if (!idAbove) {
      this.shapeBringToFront(shape)
      return
    }
    // Found among the direct children only. When the id is no longer there, the shape stays where
    // it is.
    const above = this.node.children.namedItem(idAbove)
    if (above && above !== shape) above.before(shape)
  }

  getFirstShapeInLayer(): SVGElement | undefined {
    // Children without an agent at the bottom are passed over, so a shape that is sent to the back
    // still stays above them.
    let first = this.node.firstElementChild
    while (first && !hasAgent(first)) first = first.nextElementSibling
    return first ?? undefined
  }

  /**
   * A failed move is published and not thrown, so the caller goes on and gets no sign of it.
   */
  private reportFailure(move: () => void): void {
    try {
      move()
    } catch (error) {
      publish(Topic.exceptionOccurred, error, 1340, nls.errorMessages.shapeArrangeException1340)
    }
  }

  // Answers about the streets of a layer, and the parts that lie under and over all of them.

  /** Read when it is first asked for. */
  get streetNet(): LayerNet {
    this.keptNet ??= new LayerNet(this.node)
    return this.keptNet
  }
  /**
   * The net also holds shapes of other kinds that behave like streets, so the agent's name has to
   * decide.
   */
  private findStreets(name: string): StreetShape[] {
    return this.streetNet.getStreets().filter((street) => street.getAgentName() === name)
  }
  /** Damaged ones aren't what they are named. */
  protected findShapes(name: string): SVGElement[] {
    // Searches the markup anew each time and at any depth, independently of the net.
    const selector = `[${kvrAttr.agent}="${name}"]:not([${kvrAttr.damaged}])`
    return Array.from(this.node.querySelectorAll<SVGElement>(selector))
  }

  getStreetLikeShapesAtPoint(point: GeomPoint): SVGElement[] {
    return nodesAt(this.streetNet.getStreets(), point)
  }

  getStreetsAtPoint(point: GeomPoint): SVGElement[] {
    return nodesAt(this.findStreets(agentName.street), point)
  }

  getStreetSurfaces(): SVGElement[] {
    // The lowest order group comes first.
    const surfaces = this.streetNet.getSurfaces().sort((a, b) => a.getOrderGroup() - b.getOrderGroup())
    return surfaces.map(({ node }) => node)
  }

  getCrosswalks(): SVGElement[] {
    return this.streetNet.find(agentName.crosswalk)
  }

  getStreetByKey(key: number): SVGElement | null {
    return this.streetNet.getStreet(key)?.node ?? null
  }

  getTransitionsForStreet(key: number): SVGElement[] {
    return this.streetNet.getTransitionsAt(key).map(({ node }) => node)
  }

  getCurbReturnsForStreet(key: number): SVGElement[] {
    const corners = this.streetNet.getCorners().filter((corner) => corner.isConnectedToStreet(key))
    // Sorted by key, so the answer does not depend on the order in which the net lists the
    // corners.
    return corners.sort((a, b) => a.getKey() - b.getKey()).map(({ node }) => node)
  }

  getMedianEndcapsForStreet(key: number): SVGElement[] {
    return this.findShapes(agentName.medianEndcap).filter((cap) =>
      agentOf(cap, MedianEndcap).isConnectedToStreet(key),
    )
  }

  getStreetsBySurfaceType(type: SurfaceType): SVGElement[] {
    return this.findStreets(agentName.street)
      .filter((street) => street.getSurfaceType() === type)
      .map(({ node }) => node)
  }

  /** The nearest end of a street under the point, moved one inch into the street. */
  getStreetEndPointInProximity(
    point: GeomPoint,
    maxDistance: number,
    type: SurfaceType,
  ): GeomPoint | undefined {
    let nearest: GeomPoint | undefined
    for (const street of this.getStreetsAtPoint(point)) {
      if (asStreet(street)?.getSurfaceType() !== type) continue
      const end = nearerEnd(street, point)
      // A street without an end counts as infinitely far and drops out.
      const distance = end?.distance(point) ?? Number.POSITIVE_INFINITY
      // With a maxDistance of 10, an end at 8 is within reach and below the starting limit of 20,
      // so it is kept. One at 6 then replaces it, one at 9 does not.
      if (distance <= maxDistance && distance < (nearest?.distance(point) ?? 2 * maxDistance)) nearest = end
    }
    return nearest
  }

  override connect(): void {
    // Each of these can change whether a map is to be seen, so each has the dimming worked out
    // anew.
    for (const channel of [Topic.mapSet, Topic.mapRemoved, Topic.viewStateChange])
      this.subscriptions.subscribe(channel, () => this.dimStreetSurfaces())
  }
  /** A map beneath shows through the pavement. */
  private dimStreetSurfaces(): void {
    const map = kavri.diagramManager.getLayer(layerName.map)
    const view = kavri.diagramManager.findActiveView()
    const isHidden = asView(view)?.getViewState().suppressMap
    // Takes a map layer, a map defined in it and a view that doesn't suppress it. Without an
    // active view nothing is suppressed.
    const isShown = !!map && agentOf(map, MapLayer).hasMapDefinition() && !isHidden
    for (const surface of this.findShapes(agentName.streetSurface))
      agentOf(surface, StreetSurface).dim(isShown)
  }

  recompute(transaction: Transaction): void {
    // The engine is made for this one transaction, while the net it works on stays with the layer.
    new StreetRecomputeEngine(this.streetNet).compute(transaction)
  }

  /** One drop target over each street surface; it keeps its id. */
  refreshStreetDropTargets(): void {
    // The old targets have to go first: their ids are free only then, and the surfaces of the same
    // type take them over below.
    const ids = this._discardStreetDropTargets()
    for (const surface of childrenWith(this.node, kvrAttr.agent, agentName.streetSurface)) {
      const target = createStreetDropTarget(surface)
      if (!target) continue
      const oldId = ids.get(agentOf(surface, StreetSurface).getSurfaceType())
      // An id that another element of the layer bears by now is not used again, since it would
      // then exist twice. It is escaped because it may hold characters with a meaning in
      // selectors.
      const isFree = oldId && !this.node.querySelector('#' + CSS.escape(oldId))
      target.id = isFree ? oldId : kavri.diagramManager.getNextShapeId()
      this.insertByGroup(target)
    }
  }

  _discardStreetDropTargets(): Map<string, string> {
    const ids = new Map<string, string>()
    for (const target of childrenWith(this.node, kvrAttr.agent, agentName.streetDropTarget)) {
      const type = agentOf(target).getMetadata<string>(kvrMeta.surfaceType)
      // Without a type or an id there is nothing to hand on, but the target is removed all the
      // same. Of two targets of one type, the later id is kept.
      if (type && target.id) ids.set(type, target.id)
      target.remove()
    }
    return ids
  }

  protected insertByGroup(shape: SVGElement): boolean {
    const group = agentOf(shape).getOrderGroup()
    const above = this.lowestAbove((other) => other <= group)
    // With null the shape goes to the end. The answer tells whether something lies above it, so
    // false means that it is now on top.
    this.node.insertBefore(shape, above ?? null)
    return above !== undefined
  }

  /** Layers of the first version have the fills in the streets themselves. */
  _addStreetSurfaceShapes(): void {
    // Streets without a surface type become paved before anything is collected. The loop below
    // goes by type and would pass them over.
    for (const street of this.findShapes(agentName.street)) {
      const agent = agentOf(street)
      if (!agent.getMetadata(kvrMeta.surfaceType)) agent.setMetadata(kvrMeta.surfaceType, surfaceType.paved)
    }
    for (const type of Object.values(surfaceType)) {
      const streets = this.getStreetsBySurfaceType(type)
      const surface = streets.length > 0 && createStreetSurface(streets)
      if (!surface) continue
      surface.id = kavri.diagramManager.getNextShapeId()
      // When no shape has a higher order group, the surface has landed on top of everything, and
      // so it is moved to the bottom.
      if (!this.insertByGroup(surface)) this.shapeSendToBack(surface)
    }
  }

  /**
   * Answers whether the layer was changed; one of another stored version is left as it is.
   */
  override upgrade(storedVersion: number): boolean {
    if (storedVersion !== 1) return false
    this._addStreetSurfaceShapes()
    return true
  }
}

function nodesAt(streets: readonly StreetShape[], point: GeomPoint): SVGElement[] {
  return streets.filter((street) => street.isPointInShape(point)).map(({ node }) => node)
}

function nearerEnd(street: SVGElement, point: GeomPoint): GeomPoint | undefined {
  const axis = agentOf(street, StreetCommon).getAxisPath()
  // Without segments the axis has no ends to compare.
  if (!axis.arrSegments.length) return undefined
  const middle = axis.getMidPoint()
  const [start, stop] = [axis.getPointStart()!, axis.getPointStop()!].map((end) => {
    // A copy, because offsetToward changes the point that it is called on, and the end of the axis
    // itself must stay.
    const inner = new GeomPoint(end.x, end.y)
    inner.offsetToward(middle, 1)
    return inner
  })
  // When both ends are equally near, the start is taken.
  return stop.distance(point) < start.distance(point) ? stop : start
}

// Done on loading, so the module has to be imported before the name is looked up.
registerLayer('Layer', Layer)
