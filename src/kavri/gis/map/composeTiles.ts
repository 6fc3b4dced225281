import { inParallel } from '../../mapping/inParallel'
import { type MapView, TILE_SIZE, tileAddress, tilesOfView } from '../../mapping/mercator'
import { format, nls } from '../../nls'
import { askOutside } from '../../utility/outside'

const JPEG_QUALITY = 0.8

export interface TileLayer {
  /** The address of its tiles, with `{z}`, `{x}` and `{y}`. */
  template: string
  /** What a failure may call it: a template can hold a key. */
  url?: string
  attribution?: string
}

/** One picture of the layers, the first lowest, as a data address. One tile that fails makes it fail. */
export async function composeTiles(
  layers: readonly TileLayer[],
  view: MapView,
  type = 'png',
): Promise<string> {
  const tiles = layers.flatMap((layer) => tilesOfView(view).map((tile) => ({ layer, tile })))
  const pictures = await inParallel(tiles, async ({ layer: { template, url }, tile }, signal) => {
    try {
      return await createImageBitmap(
        await askOutside(tileAddress(template, tile), { handleAs: 'blob', signal }),
      )
    } catch {
      const { getLeafletMapImageError, getLeafletMapImageErrorUrl } = nls.nlsGis
      throw new Error(url ? format(getLeafletMapImageErrorUrl, { url }) : getLeafletMapImageError)
    }
  })
  const canvas = Object.assign(document.createElement('canvas'), {
    width: view.widthPx,
    height: view.heightPx,
  })
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  pictures.forEach((picture, i) => {
    context.drawImage(picture, tiles[i].tile.left, tiles[i].tile.top, TILE_SIZE, TILE_SIZE)
    picture.close()
  })
  // A blob would only be written while the page is idle, which takes several times as long.
  return canvas.toDataURL(`image/${type}`, JPEG_QUALITY)
}
