/*
 * Lets the user search for a place with the current location service, then sets it as the map's
 * location, gets the map and moves auto-draw to step 2.
 */
import { kavri } from '../../kavri'
import { type GeoLocation, isPosition } from '../../mapping/UtilityGis'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { gis } from '../gis'
import { LocationSearch } from './LocationSearch'

/** The first step of auto-draw: the place that is picked gets its map. */
export class AutoDrawMapGeocodeUI extends LocationSearch {
  constructor() {
    super({
      prefix: 'kvr-autodraw-geocode',
      className: 'kavri-autodraw-map-geocode-ui',
      // Asked at each search, so a newly chosen service is used without rebuilding the widget.
      getService: () => gis.getCurrentLocationService(),
      onPick,
    })
  }
}

function onPick(location: GeoLocation): void {
  // A result without a position is dropped, and the step stays.
  if (!isPosition(location)) return
  publish(Topic.cmdSetMapLocation, location)
  kavri.diagramManager.getMapLayer().getMap()
  publish(Topic.showAutoDrawUIStep, 2)
}
