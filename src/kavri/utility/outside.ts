import { isNonEmptyString } from './Utility'
import { type Answers, get, post, RequestError, type RequestOptions } from './UtilityXhr'

/** Where the public services are. Tests put a stand-in's addresses here. */
export const serviceAddresses = {
  osmTiles: 'https://tile.openstreetmap.org',
  overpass: 'https://overpass-api.de/api/interpreter',
  esriMaps: 'https://server.arcgisonline.com/ArcGIS/rest/services',
  esriGeocoder: 'https://geocode.arcgis.com/arcgis/rest/services/World/GeocodeServer',
  esriVectorTiles: 'https://basemaps.arcgis.com/arcgis/rest/services/World_Basemap_v2/VectorTileServer',
  azure: 'https://atlas.microsoft.com',
  bing: 'https://dev.virtualearth.net',
  google: 'https://maps.googleapis.com/maps/api',
  vinDecoder: 'https://vpic.nhtsa.dot.gov',
  nearMap: 'https://{region}{host}.nearmap.com',
}

export interface OutsideOptions<As extends keyof Answers> extends RequestOptions<As> {
  /** The key in the address: no failure repeats it, not even in the words of the service. */
  secret?: unknown
}

/**
 * Asks a service that belongs to neither the editor nor its host: a POST when there are `data`, else a GET,
 * and never with the session token. It fails with a `RequestError`. In the desktop program the request
 * travels by way of the main process, so the service may speak plain http and needn't know of CORS.
 */
export async function askOutside<As extends keyof Answers = 'text'>(
  url: string,
  { secret, ...options }: OutsideOptions<As> = {},
): Promise<Answers[As]> {
  try {
    if (options.data === undefined) return await get(url, options)
    return await post(url, { ...options, headers: { ...options.headers, 'X-Requested-With': null } })
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    const { message, response } = error
    const data = response?.data && withoutSecret(response.data, secret)
    throw new RequestError(withoutSecret(message, secret), response && { ...response, data })
  }
}

export function withoutSecret(text: string, secret: unknown): string {
  if (!isNonEmptyString(secret)) return text
  return text.replaceAll(secret, '***').replaceAll(encodeURIComponent(secret), '***')
}
