import { kavri } from '../kavri'
import { registerLayer } from '../shape/agents'
import { agentName, kvrMeta, role, Topic } from '../tenum'
import { publish } from '../topic'
import type { PointLike } from '../utility/GeomPoint'
import { oneMeter } from '../utility/Measurement'
import { round, toDegrees, toRadians } from '../utility/UtilityMath'
import { _LayerBase, createLayerElement } from './_LayerBase'

export interface GeoPosition {
  latitude: number
  longitude: number
}

export interface GeoLocation extends GeoPosition {
  description?: string
}

/** Least size of a diagram that shows a map, in inches; the map services may set another. */
export const mapSize = { minWidth: 2400, minHeight: 2400 }

const LOCATION_KEYS = [
  kvrMeta.latitude,
  kvrMeta.longitude,
  kvrMeta.description,
  kvrMeta.pinX,
  kvrMeta.pinY,
] as const

const MAP_KEYS = [
  kvrMeta.schemeId,
  kvrMeta.serviceId,
  kvrMeta.serviceLabel,
  kvrMeta.mapConfiguration,
  kvrMeta.error,
]

/** Metres. */
const EARTH_RADIUS = 6378137

/** Keeps the place of the diagram on earth, and the map that came with it. */
export class MapLayer extends _LayerBase {
  static createLayer(name: string): SVGGElement {
    return createLayerElement(agentName.mapLayer, name)
  }

  override isEmpty(): boolean {
    return !this.hasMapDefinition() && !this.getComponent(role.map)
  }

  override erase(_notify: boolean): void {
    this.removeMap()
  }

  getLocation(): GeoLocation | undefined {
    const [latitude, longitude] = [kvrMeta.latitude, kvrMeta.longitude].map((key) =>
      this.getMetadata<number>(key),
    )
    if (typeof latitude !== 'number' || typeof longitude !== 'number') return undefined
    const description = this.getMetadata<string>(kvrMeta.description)
    return { latitude, longitude, description: description || `[${latitude}, ${longitude}]` }
  }

  /** The place belongs to a point of the drawing: the middle of the view when none is given. */
  setLocation(location?: GeoLocation & { ptPin?: PointLike }): void {
    const pin = location?.ptPin ?? kavri.diagramManager.getViewportCenter()
    const stored = location && { ...location, pinX: round(pin.x, 4), pinY: round(pin.y, 4) }
    for (const key of LOCATION_KEYS) this.setMetadata(key, stored?.[key])
    publish(Topic.mapLocationChanged, this.getLocation())
  }

  hasLocation(): boolean {
    return this.getLocation() !== undefined
  }

  /** Where on earth a point of the drawing lies; north is up. */
  getMapPosition({ x, y }: PointLike): GeoPosition | undefined {
    const pin = this.getLocation()
    if (!pin) return undefined
    const arc = (inches: number) => toDegrees(inches / oneMeter / EARTH_RADIUS)
    const north = arc(y - (this.getMetadata<number>(kvrMeta.pinY) ?? 0))
    const east = arc(x - (this.getMetadata<number>(kvrMeta.pinX) ?? 0))
    return {
      latitude: pin.latitude + north,
      longitude: pin.longitude + east / Math.cos(toRadians(pin.latitude)),
    }
  }

  hasMapDefinition(): boolean {
    return this.getMetadata(kvrMeta.mapConfiguration) != null
  }

  /** The place on earth stays. */
  removeMap(): void {
    for (const key of MAP_KEYS) this.removeMetadata(key)
    this.deleteMap()
    publish(Topic.mapRemoved)
  }

  /** Only the picture goes, with the text that names its source. */
  deleteMap(): void {
    super.erase(false)
  }

  // Commands that change the map treat the layer as a shape.

  cloneShape(): SVGElement {
    this.saveMetadata()
    return this.node.cloneNode(true) as SVGElement
  }
  checkConstraints(): boolean {
    return true
  }
  getState(): void {}
  setState(): void {}
  transactionPending(): void {}
}

registerLayer('MapLayer', MapLayer)
