import type { PointLike } from '../utility/GeomPoint'
import { WEB_MERCATOR } from '../utility/UtilityImage/geography'
import { toDegrees, toRadians } from '../utility/UtilityMath'
import type { GeoPosition } from './UtilityGis'

/** Pixels of the side of a picture tile. */
export const TILE_SIZE = 256
/** Metres of the equator for each pixel of the one tile that shows the world. */
const WORLD_RESOLUTION = 156543.04

export interface TileId {
  z: number
  x: number
  y: number
}

/** The sizes in pixels and the zooms that a map service can give. */
export interface PictureLimits {
  minWidthPx: number
  maxWidthPx: number
  minHeightPx: number
  maxHeightPx: number
  minZoomLevel: number
  maxZoomLevel: number
}

export interface PictureSize {
  widthPx: number
  heightPx: number
  zoom: number
}

/** What a picture shows: the position is its middle. */
export type MapView = GeoPosition & PictureSize

/** Metres for each pixel of a picture. */
export function getResolution(latitude: number, zoom: number): number {
  return (WORLD_RESOLUTION * Math.cos(toRadians(latitude))) / 2 ** Math.floor(zoom)
}

/** The lowest zoom whose pictures are at least as fine as that. */
export function getZoomLevel(latitude: number, metersPerPixel: number): number {
  const zoom = Math.ceil(Math.log2(getResolution(latitude, 0) / metersPerPixel))
  return Math.max(zoom, 0)
}

/** The finest picture of the area that is of use and not too large; nothing when there is none. */
export function choosePictureSize(
  latitude: number,
  widthMeters: number,
  heightMeters: number,
  metersPerPixel: number,
  limits: PictureLimits,
): PictureSize | undefined {
  const finest = Math.min(getZoomLevel(latitude, metersPerPixel), limits.maxZoomLevel)
  for (let zoom = finest; zoom >= limits.minZoomLevel; zoom--) {
    const resolution = getResolution(latitude, zoom)
    const [widthPx, heightPx] = [Math.ceil(widthMeters / resolution), Math.ceil(heightMeters / resolution)]
    if (widthPx <= limits.maxWidthPx && heightPx <= limits.maxHeightPx) return { widthPx, heightPx, zoom }
  }
  return undefined
}

/** The place in tiles of that zoom, counted from the north-west corner of the world. */
export function toTiles({ latitude, longitude }: GeoPosition, zoom: number): PointLike {
  const count = 2 ** zoom
  return {
    x: (count * (longitude + 180)) / 360,
    y: (count * (1 - Math.asinh(Math.tan(toRadians(latitude))) / Math.PI)) / 2,
  }
}

export function fromTiles({ x, y }: PointLike, zoom: number): GeoPosition {
  const count = 2 ** zoom
  return {
    latitude: toDegrees(Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / count)))),
    longitude: (360 * x) / count - 180,
  }
}

/** Row by row. Beyond the date line the columns count on; beyond the poles there is nothing. */
export function tilesBetween(northWest: PointLike, southEast: PointLike, z: number): TileId[] {
  const tiles: TileId[] = []
  for (let y = Math.max(0, Math.floor(northWest.y)); y < Math.min(southEast.y, 2 ** z); y++)
    for (let x = Math.floor(northWest.x); x < southEast.x; x++) tiles.push({ z, x, y })
  return tiles
}

/** The tiles that make the picture, each with the pixel of its top left corner. */
export function tilesOfView(view: MapView): (TileId & { left: number; top: number })[] {
  const { widthPx, heightPx, zoom } = view
  const center = toTiles(view, zoom)
  const left = Math.round(center.x * TILE_SIZE - widthPx / 2)
  const top = Math.round(center.y * TILE_SIZE - heightPx / 2)
  const corner = (x: number, y: number) => ({ x: x / TILE_SIZE, y: y / TILE_SIZE })
  return tilesBetween(corner(left, top), corner(left + widthPx, top + heightPx), zoom).map((tile) => ({
    ...tile,
    left: tile.x * TILE_SIZE - left,
    top: tile.y * TILE_SIZE - top,
  }))
}

/** Fills in a template as tile servers publish them: `{z}`, `{x}`, `{y}`, and `{-y}`, `{s}` and `{r}`. */
export function tileAddress(template: string, { z, x, y }: TileId): string {
  const count = 2 ** z
  const column = ((x % count) + count) % count
  const values = { z, x: column, y, '-y': count - 1 - y, s: 'abc'[(column + y) % 3], r: '' }
  return template.replace(/\{(-y|[zxysr])\}/g, (_, name: keyof typeof values) => String(values[name]))
}

export interface SpatialReference {
  wkid?: number
  latestWkid?: number
}

export function isWebMercator({ wkid, latestWkid }: SpatialReference): boolean {
  return WEB_MERCATOR.some((known) => known === wkid || known === latestWkid)
}
