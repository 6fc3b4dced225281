import { getResolution, getZoomLevel } from '../../mapping/mercator'
import { type MapRequest, type MapService, Service } from '../../mapping/services'
import { type GeoPosition, offsetPosition } from '../../mapping/UtilityGis'
import { GeomRect } from '../../utility/GeomRect'

export interface CachedMapImage extends GeoPosition {
  imageDataURL: string
  mapConfiguration: object | undefined
  /** Longitudes along x, latitudes along y. */
  rect: GeomRect
  widthPx: number
  heightPx: number
  zoomLevel: number
  attributionText: string | undefined
}

type Area = [latitude: number, longitude: number, widthPx: number, heightPx: number, zoom: number]

/** What every source of maps has; hosts declare their own on it. */
export class _MapSchemeBase extends Service implements MapService {
  /** Characters of all pictures that are kept; without it none is. */
  declare maxCacheSize?: number
  /** The one that was used last comes first. */
  private readonly cache: CachedMapImage[] = []

  updateMap(..._request: MapRequest): void {}

  /** Above 0 when the id, though not its own, stands for the same map; the more the surer. */
  getLikeness(_storedServiceId: string): number {
    return 0
  }

  /** Metres for each pixel. */
  getResolution(latitude: number, _longitude: number, zoom: number): number {
    return getResolution(latitude, zoom)
  }

  getZoomLevel(latitude: number, _longitude: number, metersPerPixel: number): number {
    return getZoomLevel(latitude, metersPerPixel)
  }

  createMapImageRectangle(...[latitude, longitude, widthPx, heightPx, zoom]: Area): GeomRect {
    const half = (pixels: number) => Math.floor(pixels * getResolution(latitude, zoom)) / 2
    const corner = (sign: number) => {
      const position = offsetPosition(latitude, longitude, sign * half(heightPx), sign * half(widthPx))
      return { x: position.longitude, y: position.latitude }
    }
    return new GeomRect(corner(-1), corner(1))
  }

  cacheMapImage(imageDataURL: string, ...values: [...Area, attribution?: string]): void {
    const { cache, maxCacheSize = 0 } = this
    if (maxCacheSize <= 0) return
    const [latitude, longitude, widthPx, heightPx, zoomLevel, attributionText] = values
    const size = () => cache.reduce((sum, entry) => sum + entry.imageDataURL.length, imageDataURL.length)
    while (cache.length > 0 && size() > maxCacheSize) cache.pop()
    const rect = this.createMapImageRectangle(latitude, longitude, widthPx, heightPx, zoomLevel)
    const about = { mapConfiguration: this.getConfiguration(), attributionText }
    cache.unshift({ imageDataURL, rect, latitude, longitude, widthPx, heightPx, zoomLevel, ...about })
  }

  /** A picture that holds the whole area. */
  getCachedMapImage(...area: Area): CachedMapImage | undefined {
    const wanted = this.createMapImageRectangle(...area)
    const configuration = JSON.stringify(this.getConfiguration())
    const index = this.cache.findIndex(
      ({ zoomLevel, mapConfiguration, rect }) =>
        zoomLevel === area[4] &&
        JSON.stringify(mapConfiguration) === configuration &&
        rect.IsRectInside(wanted),
    )
    if (index < 0) return undefined
    this.cache.unshift(...this.cache.splice(index, 1))
    return this.cache[0]
  }
}
