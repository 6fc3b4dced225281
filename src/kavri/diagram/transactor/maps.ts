import { ShapeChangeAttribute } from '../../command/ShapeChangeAttribute'
import { kavri } from '../../kavri'
import { layerName, type TransactionKind, TransactionType } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { agentOf } from '../agents'
import { checkLocation } from '../geoLocation'
import type { GeoLocation, MapLayer } from '../MapLayer'
import { TransactorTexts } from './texts'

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
export abstract class TransactorMaps extends TransactorTexts {
  private getMapLayer(): SVGElement {
    return kavri.diagramManager.getLayer(layerName.map)!
  }
  private getMapAgent(): MapAgent {
    return agentOf<MapAgent>(this.getMapLayer())
  }

  /** Asks for a map of the place, or of the diagram's own. */
  getMap(location?: GeoLocation): void {
    this.getMapAgent().getMap?.(location)
  }

  setMap(service: unknown, pin: PointLike, location?: GeoLocation): void {
    this.changeMap(TransactionType.setMap, 'setMap', service, pin, location)
  }
  removeMap(): void {
    if (!this.getMapAgent().isEmpty()) this.changeMap(TransactionType.removeMap, 'removeMap')
  }
  private changeMap(type: TransactionKind, action: 'setMap' | 'removeMap', ...args: unknown[]): void {
    if (this.getMapAgent()[action]) this._changeShape(type, { idShape: this.getMapLayer().id, action, args })
  }

  /** Where on earth the diagram lies; throws when there is no such place. */
  setLocation(location?: GeoLocation): void {
    checkLocation(location)
    if (isSame(location, this.getMapAgent().getLocation())) return
    this.setMapAttribute(TransactionType.setMapLocation, 'Location', location)
  }
  setMapServiceConfiguration(_service: unknown, configuration: unknown): void {
    if (isSame(configuration, this.getMapAgent().getMapConfiguration?.())) return
    this.setMapAttribute(TransactionType.setMapConfiguration, 'MapConfiguration', configuration)
  }
  setMapOpacity(opacity: number): void {
    if (opacity === this.getMapAgent().getMapOpacity?.()) return
    this.setMapAttribute(TransactionType.setMapOpacity, 'MapOpacity', opacity)
  }
  private setMapAttribute(type: TransactionKind, attributeName: string, value: unknown): void {
    if (!(`set${attributeName}` in this.getMapAgent())) return
    const idShape = this.getMapLayer().id
    // A location alone neither fills nor empties the diagram.
    const emptyCheck = attributeName !== 'Location'
    const command = new ShapeChangeAttribute({ idShape, attributeName, value, emptyCheck })
    this.run(type, () => command.execute() && [command])
  }

  /** The diagram takes its place on earth from the selected picture. */
  alignMapToSelectedShape(): void {
    const shape = this.getOnlySelected()
    const location = (shape as Located | undefined)?.getLocation?.()
    if (location) this.setLocation(location)
  }
}

function isSame(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b)
}
