import { inParallel } from '../../mapping/inParallel'
import { type MapView, TILE_SIZE, tileAddress, tilesOfView } from '../../mapping/mercator'
import { format, nls } from '../../nls'
import { askOutside } from '../../utility/outside'
import { packMosaic } from './mosaic'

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
  return packMosaic({
    pieces: pictures.map((picture, i) => ({ picture, left: tiles[i].tile.left, top: tiles[i].tile.top })),
    pieceSize: TILE_SIZE,
    width: view.widthPx,
    height: view.heightPx,
    type: `image/${type}`,
    quality: JPEG_QUALITY,
  })
}
