import { Service } from '../../mapping/services'
import { type GeoLocation, isPosition } from '../../mapping/UtilityGis'
import { handleError } from '../../utility/UtilityXhr'

export type LocationError = Error & { errorNumber?: number }

/** A service that finds places by their address or name. */
export class _GeocodeSchemeBase extends Service {
  searchForLocations(
    _text: string,
    _onSuccess: (found: GeoLocation[]) => void,
    _onError: (error: Error) => void,
  ): void {}

  containsValidLatLong(location: unknown): location is GeoLocation {
    return isPosition(location)
  }

  createGeoLocation(latitude: number, longitude: number, description?: string): GeoLocation {
    return { latitude, longitude, description: String(description || `[${latitude},${longitude}]`) }
  }

  /** Logs the failure, and puts it in words for the user. */
  handleLocationRequestError(error: LocationError): LocationError {
    return handleError(error, false, true)
  }
}
