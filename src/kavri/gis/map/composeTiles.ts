import { inParallel } from '../../mapping/inParallel'
import { type MapView, TILE_SIZE, tileAddress, tilesOfView } from '../../mapping/mercator'
import { format, nls } from '../../nls'
import { askOutside } from '../../utility/outside'
import { RequestError } from '../../utility/UtilityXhr'
import { packMosaic } from './mosaic'

const JPEG_QUALITY = 0.8

export interface TileLayer {
  /** The address of its tiles, with `{z}`, `{x}` and `{y}`. */
  template: string
  /** What a failure may call it: a template can hold a key. */
  url?: string
  attribution?: string
}

function failureOf({ url }: TileLayer): Error {
  const { getLeafletMapImageError, getLeafletMapImageErrorUrl } = nls.nlsGis
  return new Error(url ? format(getLeafletMapImageErrorUrl, { url }) : getLeafletMapImageError)
}

/** Photographs end somewhere, and what lies beyond isn't there: that is no failure of the service. */
const isMissing = (error: unknown) =>
  error instanceof RequestError && [404, 410].includes(error.response?.status ?? 0)

/** One picture of the layers, the first lowest, as a data address. A missing tile stays blank, unless all are. */
export async function composeTiles(
  layers: readonly TileLayer[],
  view: MapView,
  type = 'png',
): Promise<string> {
  const tiles = layers.flatMap((layer) => tilesOfView(view).map((tile) => ({ layer, tile })))
  const pictures = await inParallel(tiles, async ({ layer, tile }, signal) => {
    try {
      const answer = await askOutside(tileAddress(layer.template, tile), { handleAs: 'blob', signal })
      // Some services say so by an empty answer.
      return answer.size > 0 ? await createImageBitmap(answer) : undefined
    } catch (error) {
      if (isMissing(error)) return undefined
      throw failureOf(layer)
    }
  })
  const pieces = pictures.flatMap((picture, i) => {
    const { left, top } = tiles[i].tile
    return picture ? { picture, left, top } : []
  })
  if (pieces.length === 0) throw failureOf(layers[0])
  return packMosaic({
    pieces,
    pieceSize: TILE_SIZE,
    width: view.widthPx,
    height: view.heightPx,
    type: `image/${type}`,
    quality: JPEG_QUALITY,
  })
}
