import { kavri } from '../kavri'
import { agentOf, registerLayer, shapesIn, shapesWith } from '../shape/agents'
import type { StoreOptions } from '../shape/ShapeBase'
import type { Alignment } from '../shape/types'
import { agentName, Color, displayPxPerPt, id, kvrAttr, layerName } from '../tenum'
import type { GeomPoint, PointLike } from '../utility/GeomPoint'
import { UserSettings } from '../utility/UserSettings'
import { convertPointsToUserUnits, convertUserUnitsToPoints, getHandleTouchRadius } from '../utility/Utility'
import { createSvgElement } from '../utility/UtilitySvg'
import { createLayerElement } from './_LayerBase'
import { StreetLayer } from './streetLayer'

/** A layer to draw on: base, structures and symbols. */
export class Layer extends StreetLayer {
  protected readonly idHighlight: string = 'kvr-layer-highlight'

  static createLayer(name: string): SVGGElement {
    return createLayerElement(agentName.layer, name)
  }

  override layerReady(): void {
    super.layerReady()
    this.deactivate()
  }

  override afterLoad(): void {
    this.refreshStreetDropTargets()
    super.afterLoad()
  }

  /** Makes the layer the one that takes input. */
  activate(): void {
    this.node.removeAttribute('pointer-events')
    this.dim(false)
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
    const isDimmed = isInactive && UserSettings.getSetting('dimInactiveLayer') && !kavri.config.readOnlyMode
    if (isDimmed) {
      this.node.setAttribute('filter', `url(#${id.inactiveLayerFilter})`)
    } else {
      this.node.removeAttribute('opacity')
      this.node.removeAttribute('filter')
    }
  }

  override onZoomPan(isZoomed: boolean, _isPanned: boolean): void {
    if (isZoomed) this.onResolutionChange(kavri.diagramManager.getUserUnitsPerPixel())
  }

  /** Keeps what is measured in points, as texts and markers, at its size on the screen or on paper. */
  onResolutionChange(unitsPerPixel: number, { pxPerPt = displayPxPerPt }: StoreOptions = {}): void {
    const toUnits = (points: number, minimumPixels?: number) =>
      convertPointsToUserUnits(points, unitsPerPixel, pxPerPt, minimumPixels)
    const toPoints = (units: number) => convertUserUnitsToPoints(units, unitsPerPixel, pxPerPt)
    for (const shape of shapesWith(this.node, 'onResolutionChange')) {
      agentOf(shape).onResolutionChange?.(toUnits, toPoints)
    }
  }

  /** The topmost shape that takes the dropped library command. */
  getDropTarget(commandType: string, commandArgument: string, point: GeomPoint): SVGElement | null {
    const takes = (shape: SVGElement) => agentOf(shape).isDropTarget(commandType, commandArgument, point)
    return shapesIn(this.node).findLast(takes) ?? null
  }

  /** How a symbol at the point is to be turned, as the topmost shape that knows it says. */
  getAlignToRotation(
    point: GeomPoint,
    symbolAlign: string | undefined,
    extra: number,
  ): Alignment | undefined {
    for (const shape of shapesIn(this.node).reverse()) {
      const alignment = agentOf(shape).getAlignToRotation(point, symbolAlign, extra)
      if (alignment) return alignment
    }
    return undefined
  }

  /** Rings the point that something has snapped to. */
  showSnapHighlight(isShown: boolean, point?: PointLike): void {
    const ring = this.node.querySelector<SVGElement>(`:scope > #${this.idHighlight}`)
    if (!isShown) ring?.remove()
    else if (point) this.configureHighlightCircle(ring ?? this.addRing(), point)
  }

  private addRing(): SVGElement {
    const ring = createSvgElement('circle', null, agentName.circle)
    ring.setAttribute(kvrAttr.serialize, 'false')
    this.node.append(ring)
    return ring
  }

  configureHighlightCircle(ring: SVGElement, { x, y }: PointLike): void {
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
}

registerLayer('Layer', Layer)
