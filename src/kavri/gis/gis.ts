/*
 * Keeps two registries, one of map sources and one of services that find places, and publishes on
 * topics when their lists or current choices change. The constructor fills both with schemes, and
 * services are then created from these, singly or through `setGisConfiguration`. Commands about
 * map services arrive by topic between `startup` and `destroy`. A change goes to a registry first
 * and is then told to the notices, whose callbacks read the registry when they run. A request for
 * a place opens a dialog on the current location service and publishes what was picked.
 */
import { kavri } from '../kavri'
import { isGisConfiguration, type SchemeOptions } from '../mapping/configuration'
import { type Declaration, NONE, Notices, type Scheme, ServiceRegistry } from '../mapping/ServiceRegistry'
import type { MapService, Service, ServiceSelection } from '../mapping/services'
import type { GeoLocation } from '../mapping/UtilityGis'
import { nls } from '../nls'
import { Topic } from '../tenum'
import { publish, Subscriptions } from '../topic'
import { _GeocodeSchemeBase } from './location/_GeocodeSchemeBase'
import { geocodeSchemes } from './location/geocodeSchemes'
import { GeocodeUI } from './location/MapGeocodeUI'
import { _MapSchemeBase } from './map/_MapSchemeBase'
import { pictureSchemes } from './map/pictureSchemes'
import { tileSchemes } from './map/tileSchemes'

/** Inches. */
const LEAST_MAP_SIDE = 2400
const texts = nls.nlsGis

type LocationService = _GeocodeSchemeBase
type LocationSelection = Pick<ServiceSelection, 'value' | 'label'>

/** Knows the sources of maps and the services that find places, and which of them are in use. */
class Gis {
  /**
   * Both sides start at 2400 inches, which is 200 feet, and `destroy` puts them back to that.
   */
  private minMapWidth = LEAST_MAP_SIDE
  private minMapHeight = LEAST_MAP_SIDE
  private dialog: GeocodeUI | undefined
  private readonly subscriptions = new Subscriptions()

  /**
   * The callbacks mention registries that are declared further down. That works because they read
   * `this.maps` and `this.locations` when they run, not when this field is set. For the same
   * reason a notice carries the state at the time of publishing, not at the time of the change.
   */
  private readonly notices = new Notices({
    locations: () => publish(Topic.locationServicesUpdate, this.getLocationServiceSelections()),
    currentLocation: () =>
      publish(
        Topic.currentLocationServiceChanged,
        this.locations.current?.getLabel(),
        this.locations.currentIndex,
      ),
    maps: () => {
      publish(Topic.mapServicesUpdate, this.getMapServiceSelections())
      publish(Topic.cmdRefreshMapFromMetadata)
    },
    currentMap: () =>
      publish(Topic.currentMapServiceChanged, this.maps.current?.getLabel(), this.maps.currentIndex),
  })

  private readonly maps: ServiceRegistry<_MapSchemeBase> = new ServiceRegistry({
    base: _MapSchemeBase,
    firstIndex: 0,
    texts: {
      duplicate: texts.duplicateMapScheme,
      unknown: texts.unknownMapScheme,
      noSuchService: texts.unableToSetCurrentMapService,
    },
    retellsUnnamed: true,
    onListChange: () => this.notices.tell('maps'),
  })

  private readonly locations: ServiceRegistry<LocationService> = new ServiceRegistry({
    base: _GeocodeSchemeBase,
    firstIndex: NONE,
    texts: {
      duplicate: texts.duplicateGeocodeScheme,
      unknown: texts.unknownGeolocationScheme,
      noSuchService: texts.unableToSetCurrentLocationService,
    },
    // When the list changes while no location service is current, the first one becomes current
    // before the list is told. With an empty list `useFirstLocationService` does nothing, and the
    // current index stays `NONE`.
    onListChange: () => {
      if (this.locations.currentIndex === NONE) this.useFirstLocationService()
      this.notices.tell('locations')
    },
  })

  constructor() {
    // Where both objects hold the same id, the spread keeps the declaration from `tileSchemes`.
    // Declaring creates no service.
    for (const [id, declaration] of Object.entries({ ...pictureSchemes, ...tileSchemes }))
      this.declareMapScheme(id, ...declaration)
    for (const [id, declaration] of Object.entries(geocodeSchemes))
      this.declareLocationScheme(id, ...declaration)
  }

  startup(): void {
    this.subscriptions.subscribe(Topic.cmdSetMapService, (index) => this.setCurrentMapService(index))
    this.subscriptions.subscribe(Topic.cmdConfigureMapService, () => this.configureMapService())
    this.notices.open()
  }

  /** The schemes stay declared. */
  destroy(): void {
    // The commands are cut off first, so that none arrives while the registries are being emptied.
    // The dialog is forgotten as well as destroyed, because `showLocationDialog` makes a new one
    // just when the field is undefined.
    this.subscriptions.remove()
    this.maps.clear()
    this.locations.clear()
    this.notices.reset()
    this.minMapWidth = this.minMapHeight = LEAST_MAP_SIDE
    this.dialog?.destroy()
    this.dialog = undefined
  }

  /** Nothing removes every service. */
  setGisConfiguration(given: unknown): void {
    // Null and undefined count as an empty configuration. The check stands before the first
    // change, so a configuration that fails it throws and leaves the services as they were.
    const config = given ?? {}
    if (!isGisConfiguration(config)) throw new Error(nls.errorMessages.mapConfigValidationError)
    const { geoCodeScheme: geocoder, mapSchemes = [] } = config
    // Remembered before anything is created or removed, because `removeMapService` may move the
    // current index or set it to `NONE`.
    const before = this.maps.current
    this.notices.tellAfter(() => {
      // The wanted service is created before the others are removed, since `allBut` needs it to
      // know what to keep. Without a geocoder the list is empty, and all location services go. The
      // maps below follow the same order.
      const geocoders = geocoder ? [this.createLocationService(geocoder.schemeId, geocoder.options)] : []
      for (const service of this.locations.allBut(geocoders)) this.removeLocationService(...idsOf(service))
      const sources = mapSchemes.map((entry) =>
        this.createMapService(entry.schemeId, entry.displayName, entry.options),
      )
      for (const service of this.maps.allBut(sources)) this.removeMapService(...idsOf(service))
      // The earlier choice is looked up by its ids, as its index may have shifted. If no service
      // has these ids now, the choice becomes `NONE`. If there was no choice before, nothing is
      // selected here.
      if (before && this.notices.isDue('maps'))
        this.setCurrentMapService(this.maps.find(...idsOf(before)) ?? NONE)
    })
  }

  // Maps

  declareMapScheme(id: string, ...declaration: Declaration<_MapSchemeBase>): Scheme<_MapSchemeBase> {
    return this.maps.declare(id, ...declaration)
  }
  createMapService(
    schemeId: string | undefined,
    displayName?: string,
    options?: SchemeOptions,
  ): _MapSchemeBase {
    return this.maps.create(schemeId, displayName, options)
  }
  removeMapService(schemeId: string, serviceId?: string | null): boolean {
    // Keeps the choice on the same service when the indexes shift. With index 3 current, removing
    // 1 makes 2 current, removing 3 leaves none current, and removing 5 changes nothing.
    return this.maps.remove(this.maps.find(schemeId, serviceId), (index) => {
      if (index === this.maps.currentIndex) this.setCurrentMapService(NONE)
      else if (index < this.maps.currentIndex) this.setCurrentMapService(this.maps.currentIndex - 1)
    })
  }

  /** For the ids that a diagram keeps, which may be from another language or another key. */
  findStoredMapService(schemeId: string | undefined, serviceId?: string | null): MapService | undefined {
    // Zero means no match: the scheme differs, or there is no stored service id to compare.
    const likeness = (service: _MapSchemeBase) =>
      service.getSchemeId() === schemeId && typeof serviceId === 'string' ? service.getLikeness(serviceId) : 0
    // The filter drops likeness 0 and the sort puts the highest first, so likenesses 0, 2 and 5
    // leave 5 and 2, and the 5 is offered. Equal ones keep their order in the registry. An exact
    // match on the ids still goes before these.
    const alike = this.maps.services.filter(likeness).sort((a, b) => likeness(b) - likeness(a))
    return this.maps.find(schemeId, serviceId) ?? alike[0]
  }

  getMapServiceSelections(): ServiceSelection[] {
    return this.maps.getSelections()
  }
  configureMapService(): void {
    if (this.maps.current?.hasConfigDialog()) this.maps.current.configure()
  }
  setCurrentMapService(choice: number | Service): void {
    // Select first and tell afterwards, because the notice reads the label and index from the
    // registry.
    this.maps.select(choice)
    this.notices.tell('currentMap')
  }
  /** False when there is none. */
  setDefaultMapService(): boolean {
    // With at least one service, index 0 is selected whatever was current before.
    if (this.maps.services.length === 0) return false
    this.setCurrentMapService(0)
    return true
  }
  getCurrentMapService(): MapService | undefined {
    return this.maps.current
  }

  /** Inches: a small drawing on a map is output at least as large. */
  getMinMapWidth(): number {
    return this.minMapWidth
  }
  setMinMapWidth(inches: number): void {
    this.minMapWidth = inches
  }
  getMinMapHeight(): number {
    return this.minMapHeight
  }
  setMinMapHeight(inches: number): void {
    this.minMapHeight = inches
  }

  // Places

  declareLocationScheme(id: string, ...declaration: Declaration<LocationService>): Scheme<LocationService> {
    return this.locations.declare(id, ...declaration)
  }
  createLocationService(schemeId: string | undefined, options?: SchemeOptions): LocationService {
    return this.locations.create(schemeId, undefined, options)
  }
  removeLocationService(schemeId: string, serviceId?: string | null): boolean {
    // Unlike the callback for maps, this one ignores the index: the service that is then first in
    // the list becomes current, or `NONE` if the list is empty.
    return this.locations.remove(this.locations.find(schemeId, serviceId), () =>
      this.setCurrentLocationService(this.locations.services[0] ?? NONE),
    )
  }
  setCurrentLocationService(choice: number | Service): void {
    // The second argument is true just when the list is empty, the case in which removal passes
    // `NONE`.
    this.locations.select(choice, this.locations.services.length === 0)
    this.notices.tell('currentLocation')
  }
  private useFirstLocationService(): void {
    if (this.locations.services.length > 0) this.setCurrentLocationService(0)
  }
  getCurrentLocationService(): LocationService | undefined {
    return this.locations.current
  }
  getLocationServiceSelections(): LocationSelection[] {
    // Copies two fields, so that the `data` of a selection doesn't reach the subscribers.
    return this.locations.getSelections().map(({ value, label }) => ({ value, label }))
  }
  locationServiceIsAvailable(): boolean {
    return this.locations.current !== undefined
  }

  /** `onComplete` gets nothing when the user cancels. Without a service that finds places nothing happens. */
  showLocationDialog(
    isCasebook: boolean,
    location: GeoLocation | undefined,
    onComplete: (chosen?: GeoLocation) => void,
  ): void {
    // `onComplete` isn't called in this case, not even with nothing, so a caller can't count on an
    // answer.
    if (!this.locations.current) return
    // One dialog serves later requests too, until `destroy`.
    this.dialog ??= new GeocodeUI()
    this.dialog.show(this.locations.current, isCasebook, location, onComplete)
  }
  requestLocationAndPublish(
    isCasebook: boolean,
    location: GeoLocation | undefined,
    channel: typeof Topic.casebookLocationChanged | typeof Topic.cmdSetMapLocation | typeof Topic.cmdGetMap,
  ): void {
    this.showLocationDialog(isCasebook, location, (chosen) => {
      // After a cancel nothing is published and the action button isn't refreshed.
      if (!chosen) return
      publish(channel, chosen)
      kavri.diagramManager.refreshActionButton()
    })
  }
  requestCasebookLocation(location?: GeoLocation): void {
    this.requestLocationAndPublish(true, location, Topic.casebookLocationChanged)
  }
  requestLocation(location?: GeoLocation): void {
    this.requestLocationAndPublish(false, location, Topic.cmdSetMapLocation)
  }
  requestLocationAndGetMap(location?: GeoLocation): void {
    this.requestLocationAndPublish(false, location, Topic.cmdGetMap)
  }
}

/**
 * The order matches the parameters of `find` and of the remove methods, so the pair can be spread
 * into them.
 */
function idsOf(service: Service): [schemeId: string, serviceId: string | null] {
  return [service.getSchemeId(), service.getServiceId()]
}

/**
 * The one instance is made when this module loads, so the schemes are declared by then, while
 * commands wait for `startup`.
 */
export const gis = new Gis()
kavri.gis = gis

declare module '../kavri' {
  interface Kavri {
    gis: Gis
  }
}

/**
 * These tuples type the arguments of `publish`, so they must change together with the callbacks in
 * `notices`. The label is undefined when no service is current.
 */
declare module '../topic' {
  interface TopicValues {
    [Topic.mapServicesUpdate]: [selections: ServiceSelection[]]
    [Topic.currentMapServiceChanged]: [label: string | undefined, index: number]
    [Topic.locationServicesUpdate]: [selections: LocationSelection[]]
    [Topic.currentLocationServiceChanged]: [label: string | undefined, index: number]
  }
}
