import { registerLayer } from '../shape/agents'
import { agentName, kvrMeta, role } from '../tenum'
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

/** Keeps the place of the diagram on earth and the map beneath it. */
export class MapLayer extends _LayerBase {
  static createLayer(name: string): SVGGElement {
    return createLayerElement(agentName.mapLayer, name)
  }

  override isEmpty(): boolean {
    return !this.hasMapDefinition() && !this.getComponent(role.map)
  }

  getLocation(): GeoLocation | undefined {
    const [latitude, longitude] = [kvrMeta.latitude, kvrMeta.longitude].map((key) =>
      this.getMetadata<number>(key),
    )
    if (typeof latitude !== 'number' || typeof longitude !== 'number') return undefined
    const description = this.getMetadata<string>(kvrMeta.description)
    return { latitude, longitude, description: description || `[${latitude}, ${longitude}]` }
  }

  hasLocation(): boolean {
    return this.getLocation() !== undefined
  }

  hasMapDefinition(): boolean {
    return this.getMetadata(kvrMeta.mapConfiguration) != null
  }
}

registerLayer('MapLayer', MapLayer)
