/*
 * Gets a map picture for an area and keeps it for later requests. updateMap works out a size and
 * zoom within the scheme's limits, looks in the inherited cache, and only on a miss calls
 * getPicture, which the source supplies. Type and format form the configuration; the cache
 * compares it too, so a picture of another type isn't reused.
 */
import { choosePictureSize, getResolution, type MapView, type PictureLimits } from '../../mapping/mercator'
import type { MapConfiguration, MapRequest } from '../../mapping/services'
import { getOffsetBetweenPositions } from '../../mapping/UtilityGis'
import { nls } from '../../nls'
import { _MapSchemeBase } from './_MapSchemeBase'
import { MapTypeDialog, type MapTypes } from './MapTypeDialog'

export interface MapPicture {
  dataURL: string
  attribution?: string
}

/** The same for both sides. */
export const sizeLimits = (least: number, most: number) => ({
  minWidthPx: least,
  maxWidthPx: most,
  minHeightPx: least,
  maxHeightPx: most,
  minZoomLevel: 12,
})

/** A source of maps on the web, which has pictures in steps of zoom and up to some size. */
export class WebMapScheme extends _MapSchemeBase implements PictureLimits {
  /**
   * These are declared only, so the class makes no field that would hide a supplied value with
   * undefined.
   */
  declare minWidthPx: number
  declare maxWidthPx: number
  declare minHeightPx: number
  declare maxHeightPx: number
  declare minZoomLevel: number
  declare maxZoomLevel: number
  declare mapType?: string
  declare mapFormat?: string
  /** What the user may choose from. */
  declare mapTypes?: MapTypes
  /** Fails with words for the user. */
  declare getPicture: (view: MapView) => Promise<MapPicture>
  private dialog: MapTypeDialog | undefined

  override setConfiguration(configuration?: MapConfiguration): void {
    if (!configuration) return
    this.mapType = configuration.type
    this.mapFormat = configuration.format
  }

  override getConfiguration(): MapConfiguration {
    return { type: this.mapType, format: this.mapFormat }
  }

  override hasConfigDialog(): boolean {
    return this.mapTypes !== undefined
  }

  override configure(): void {
    if (!this.mapTypes) return
    this.dialog ??= new MapTypeDialog(this.mapTypes)
    this.dialog.show(this.mapType)
  }

  override destroy(): void {
    this.dialog?.destroy()
    this.dialog = undefined
  }

  override updateMap(...request: MapRequest): void {
    const [latitude, longitude, widthMeters, heightMeters, metersPerPixel, onImage, onError] = request
    const size = choosePictureSize(latitude, widthMeters, heightMeters, metersPerPixel, this)
    if (!size) {
      onError(new Error(nls.nlsGis.mapUnavailableError))
      return
    }
    const { zoom } = size
    const resolution = getResolution(latitude, zoom)
    // How many of the wanted pixels one pixel of the picture spans: 0.6 metres against 0.3 gives
    // 2.
    const scale = resolution / metersPerPixel
    // Looks with the size before it is raised to the least one, as a kept picture need only hold
    // the area asked for.
    const cached = this.getCachedMapImage(latitude, longitude, size.widthPx, size.heightPx, zoom)
    if (cached) {
      // A kept picture may have another centre. Its offset is divided by the resolution to count
      // in pixels of the picture, so 30 metres at 0.5 become 60.
      const { x, y } = getOffsetBetweenPositions(latitude, longitude, cached.latitude, cached.longitude)
      const { imageDataURL, widthPx, heightPx, attributionText } = cached
      this.attributionText = attributionText
      onImage(imageDataURL, widthPx, heightPx, x / resolution, y / resolution, scale, attributionText)
      return
    }
    // A size below the least is raised, from 50 to 80 pixels for instance, and the picture then
    // shows more ground at the same scale.
    const widthPx = Math.max(size.widthPx, this.minWidthPx)
    const heightPx = Math.max(size.heightPx, this.minHeightPx)
    this.getPicture({ latitude, longitude, widthPx, heightPx, zoom }).then(({ dataURL, attribution }) => {
      this.attributionText = attribution
      this.cacheMapImage(dataURL, latitude, longitude, widthPx, heightPx, zoom, attribution)
      onImage(dataURL, widthPx, heightPx, 0, 0, scale, attribution)
    }, onError)
  }
}
