import { ShapeChangeAttribute } from '../../command/ShapeChangeAttribute'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { layerName, type TransactionKind, TransactionType } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { checkLocation } from '../geoLocation'
import type { GeoLocation, MapLayer } from '../MapLayer'
import type { Transactor } from '.'

/** The map layer, with what needs map services. */
interface MapAgent extends MapLayer {
  getMap?(location?: GeoLocation): void
  setMap?(service: unknown, pin: PointLike, location?: GeoLocation): void
  getMapConfiguration?(): unknown
  getMapOpacity?(): number | undefined
}

interface Located {
  getLocation?(): GeoLocation | undefined
}

/** Changes the map beneath the drawing. */
export const maps = {
  /** Asks for a map of the place, or of the diagram's own. */
  getMap(location?: GeoLocation): void {
    getMapAgent().getMap?.(location)
  },

  setMap(service: unknown, pin: PointLike, location?: GeoLocation): void {
    changeMap(this, TransactionType.setMap, 'setMap', service, pin, location)
  },
  removeMap(): void {
    if (!getMapAgent().isEmpty()) changeMap(this, TransactionType.removeMap, 'removeMap')
  },
  /** Where on earth the diagram lies; throws when there is no such place. */
  setLocation(location?: GeoLocation): void {
    checkLocation(location)
    if (isSame(location, getMapAgent().getLocation())) return
    setMapAttribute(this, TransactionType.setMapLocation, 'Location', location)
  },
  setMapServiceConfiguration(_service: unknown, configuration: unknown): void {
    if (isSame(configuration, getMapAgent().getMapConfiguration?.())) return
    setMapAttribute(this, TransactionType.setMapConfiguration, 'MapConfiguration', configuration)
  },
  setMapOpacity(opacity: number): void {
    if (opacity === getMapAgent().getMapOpacity?.()) return
    setMapAttribute(this, TransactionType.setMapOpacity, 'MapOpacity', opacity)
  },
  /** The diagram takes its place on earth from the selected picture. */
  alignMapToSelectedShape(): void {
    const shape = this.getOnlySelected()
    const location = (shape as Located | undefined)?.getLocation?.()
    if (location) this.setLocation(location)
  },
} satisfies ThisType<Transactor>

function getMapLayer(): SVGElement {
  return kavri.diagramManager.getLayer(layerName.map)!
}

function getMapAgent(): MapAgent {
  return agentOf<MapAgent>(getMapLayer())
}

function changeMap(
  transactor: Transactor,
  type: TransactionKind,
  action: 'setMap' | 'removeMap',
  ...args: unknown[]
): void {
  if (getMapAgent()[action]) transactor._changeShape(type, { idShape: getMapLayer().id, action, args })
}

function setMapAttribute(
  transactor: Transactor,
  type: TransactionKind,
  attributeName: string,
  value: unknown,
): void {
  if (!(`set${attributeName}` in getMapAgent())) return
  const idShape = getMapLayer().id
  // A location alone neither fills nor empties the diagram.
  const emptyCheck = attributeName !== 'Location'
  const command = new ShapeChangeAttribute({ idShape, attributeName, value, emptyCheck })
  transactor.run(type, () => command.execute() && [command])
}

function isSame(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b)
}
