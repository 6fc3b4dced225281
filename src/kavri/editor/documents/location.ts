import { layerAgentOf } from '../../diagram/agents'
import type { GeoLocation, MapLayer } from '../../diagram/MapLayer'
import { notBuilt } from '../../diagram/notBuilt'
import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import { agentOf } from '../../shape/agents'
import { layerName } from '../../tenum'
import { isTypeofString } from '../../utility/Utility'

/** Where on earth the diagram lies; nothing when nobody has said so. */
export function getDiagramLocation(): GeoLocation | undefined {
  const map = kavri.diagramManager.getLayer(layerName.map)
  return map ? agentOf<MapLayer>(map).getLocation() : undefined
}

/** Takes a location or its JSON text; without one, location and map go. Not an edit that can be undone. */
export function setDiagramLocation(value: unknown): void {
  const location = readLocation(isTypeofString(value) ? JSON.parse(value) : value)
  const map = kavri.diagramManager.getLayer(layerName.map)
  if (!map) return
  const agent = layerAgentOf(map)
  if (agent.setLocation) agent.setLocation(location)
  else notBuilt('setLocation')
}

function readLocation(value: unknown): GeoLocation | undefined {
  const { mustBeObjectOrUndefined, mustBeString } = nls.errorMessages
  if (value === undefined) return undefined
  if (typeof value !== 'object' || value === null)
    throw new Error(format(mustBeObjectOrUndefined, { name: 'location' }))
  const { latitude, longitude, description } = value as Partial<Record<string, unknown>>
  checkDegrees('latitude', latitude, 90)
  checkDegrees('longitude', longitude, 180)
  if (description && !isTypeofString(description))
    throw new Error(format(mustBeString, { name: 'description' }))
  return value as GeoLocation
}

function checkDegrees(name: string, value: unknown, max: number): void {
  if (typeof value === 'number' && Math.abs(value) <= max) return
  throw new Error(format(nls.errorMessages.mustBeBetween, { name, min: -max, max }))
}
