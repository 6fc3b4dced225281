import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { layerName } from '../tenum'
import { isTypeofString } from '../utility/Utility'
import { checkLocation } from './geoLocation'
import { type GeoLocation, MapLayer } from './MapLayer'

function getMap(): MapLayer | undefined {
  const map = kavri.diagramManager.getLayer(layerName.map)
  return map ? agentOf(map, MapLayer) : undefined
}

/** Where on earth the diagram lies; nothing when nobody has said so. */
export function getDiagramLocation(): GeoLocation | undefined {
  return getMap()?.getLocation()
}

/** Takes a location or its JSON text; without one, location and map go. Not an edit that can be undone. */
export function setDiagramLocation(value: unknown): void {
  const location: unknown = isTypeofString(value) ? JSON.parse(value) : value
  checkLocation(location)
  getMap()?.setLocation(location)
}
