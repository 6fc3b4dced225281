import { ShapeChangeAttribute } from '../../command/ShapeChangeAttribute'
import { kavri } from '../../kavri'
import type { MapConfiguration, MapService } from '../../mapping/services'
import { formatDistance } from '../../measuring/lengths'
import { format, nls } from '../../nls'
import type { ShapeAttributes } from '../../shape/attributes'
import { pictureIn } from '../../shape/basic/image/role'
import { asLocated } from '../../shape/roles'
import { Topic, type TransactionKind, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import type { PointLike } from '../../utility/GeomPoint'
import { Measurement } from '../../utility/Measurement'
import { checkLocation } from '../geoLocation'
import type { GeoLocation } from '../MapLayer'
import type { Transactor } from '.'

const map = () => kavri.diagramManager.getMapLayer()

/** Changes the map beneath the drawing. */
export const maps = {
  /** Asks for a map of the place, or of the diagram's own. */
  getMap(location?: GeoLocation): void {
    map().getMap(location)
  },
  setMap(service: MapService, pin: PointLike, location: GeoLocation): void {
    checkLocation(location)
    const action = () => map().setMap(service, pin, location)
    this._changeShape(TransactionType.setMap, { idShape: map().getLayerId(), action })
  },
  removeMap(): void {
    const action = () => map().removeMap()
    if (!map().isEmpty())
      this._changeShape(TransactionType.removeMap, { idShape: map().getLayerId(), action })
  },
  /** Where on earth the diagram lies; throws when there is no such place. */
  setLocation(location?: GeoLocation): void {
    checkLocation(location)
    if (isSame(location, map().getLocation())) return
    setMapAttribute(this, TransactionType.setMapLocation, 'Location', location)
  },
  setMapServiceConfiguration(_service: MapService | undefined, configuration: MapConfiguration): void {
    if (!map().hasMap() || isSame(configuration, map().getMapConfiguration())) return
    setMapAttribute(this, TransactionType.setMapConfiguration, 'MapConfiguration', configuration)
  },
  /** Before the first picture there is nothing to fade. */
  setMapOpacity(opacity: number): void {
    const current = map().getMapOpacity()
    if (current === undefined || opacity === current) return
    setMapAttribute(this, TransactionType.setMapOpacity, 'MapOpacity', opacity)
  },
  /** The diagram takes its place on earth from the selected picture. One that shows no direction leaves north where it is. */
  alignMapToSelectedShape(): void {
    const shape = this.getOnlySelected()
    const location = asLocated(shape?.node)?.getLocation()
    if (!shape || !location) return
    this.setLocation({ ...location, rotation: location.rotation ?? map().getLocation()?.rotation })
    const distance = pictureIn(shape)?.getDistanceFromMap()
    if (distance) publish(Topic.showWarningMessage, explainDistance(distance), '', Topic.mapLocationChanged)
  },
} satisfies ThisType<Transactor>

function setMapAttribute<Name extends 'Location' | 'MapConfiguration' | 'MapOpacity'>(
  transactor: Transactor,
  type: TransactionKind,
  attributeName: Name,
  value: ShapeAttributes[Name] | undefined,
): void {
  // A location alone neither fills nor empties the diagram.
  const emptyCheck = attributeName !== 'Location'
  const command = new ShapeChangeAttribute({ idShape: map().getLayerId(), attributeName, value, emptyCheck })
  transactor.run(type, () => command.execute() && [command])
}

function explainDistance(inches: number): string {
  const distance = formatDistance(Measurement.roundSceneDistance(inches))
  return format(nls.errorMessages.mapFitsOnlyMiddle, { distance, resetScale: nls.core.resetScale })
}

function isSame(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b)
}
