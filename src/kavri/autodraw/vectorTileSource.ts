import { describeEsriService, esriAddress } from '../gis/esri'
import { inParallel } from '../mapping/inParallel'
import { isWebMercator, type TileId, tileAddress, tilesBetween, toTiles } from '../mapping/mercator'
import type { GeoBox, GeographicShapes } from '../mapping/record'
import type { SchemeProperties } from '../mapping/ServiceRegistry'
import { readVectorTiles, type TileData } from '../mapping/vectorTiles'
import { nls } from '../nls'
import { askOutside, serviceAddresses } from '../utility/outside'
import { RequestError } from '../utility/UtilityXhr'
import { type _AutoDrawSchemeBase, fetchingShapes, UnfitSource } from './_AutoDrawSchemeBase'

/** The finest tiles that are asked for: beyond it an area would take thousands. */
const DEEPEST_ZOOM = 16

interface VectorTileSource extends _AutoDrawSchemeBase {
  mapURL?: string
}

async function fetchShapes({ mapURL }: VectorTileSource, box: GeoBox): Promise<GeographicShapes> {
  const service = mapURL || serviceAddresses.esriVectorTiles
  const { tiles: [path] = [], maxLOD = DEEPEST_ZOOM, tileInfo } = await describeEsriService(service)
  if (tileInfo?.format !== 'pbf' || !path)
    throw new UnfitSource(nls.nlsGis.validateTileDataSourceInvalidFormat)
  if (!isWebMercator(tileInfo.spatialReference ?? {}))
    throw new UnfitSource(nls.nlsGis.validateTileDataSourceInvalidProjection)
  const zoom = Math.min(maxLOD, DEEPEST_ZOOM)
  const northWest = toTiles({ latitude: box.MaxLatitude, longitude: box.MinLongitude }, zoom)
  const southEast = toTiles({ latitude: box.MinLatitude, longitude: box.MaxLongitude }, zoom)
  const template = /^https?:/.test(path) ? path : esriAddress(service, `/${path}`)
  const tiles = await fetchTiles(template, tilesBetween(northWest, southEast, zoom))
  return { source: 'Vector Tile Data Source', ...readVectorTiles(tiles) }
}

/** Where little is to be shown the tiles end at a lower zoom. Each is fetched once. */
function fetchTiles(template: string, squares: readonly TileId[]): Promise<TileData[]> {
  const answers = new Map<string, Promise<Blob>>()
  const fetchTile = async (square: TileId, tile: TileId, signal: AbortSignal): Promise<TileData> => {
    const address = tileAddress(template, tile)
    if (!answers.has(address)) answers.set(address, askOutside(address, { handleAs: 'blob', signal }))
    try {
      return { square, tile, bytes: new Uint8Array(await (await answers.get(address)!).arrayBuffer()) }
    } catch (error) {
      const isMissing = error instanceof RequestError && error.response?.status === 404
      if (!isMissing || tile.z <= 0) throw error
      return fetchTile(square, { z: tile.z - 1, x: tile.x >> 1, y: tile.y >> 1 }, signal)
    }
  }
  return inParallel(squares, (square, signal) => fetchTile(square, square, signal))
}

/** The base map of an ArcGIS server of vector tiles. */
export const vectorTileSource: SchemeProperties<VectorTileSource> = {
  getLabel: () => nls.nlsGis.vectorTileDataSourceLabel,
  getServiceId() {
    return this.mapURL || null
  },
  addShapes: fetchingShapes(fetchShapes),
}
