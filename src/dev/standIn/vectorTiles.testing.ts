/*
 * Turns map elements into vector tiles. The elements are sorted into named layers of GeoJSON
 * features, each layer gets its own index, and the returned function cuts one tile out of all
 * indexes and encodes it. The indexing is done once, so the function is worth keeping for further
 * tiles.
 */
import { fromGeojsonVt } from '@maplibre/vt-pbf'
import GeoJSONVT from 'geojson-vt'
import type { OsmElement } from '../../kavri/mapping/osm'

/** The classes of roads in a base map. */
const CLASSES: Readonly<Record<string, number>> = {
  motorway: 0,
  trunk: 1,
  motorway_link: 2,
  primary: 3,
  primary_link: 4,
  secondary: 5,
  tertiary: 5,
  secondary_link: 6,
  tertiary_link: 6,
  residential: 7,
  unclassified: 7,
  service: 8,
  footway: 9,
}

/** Makes the tiles of a base map of the place; there is none where it has nothing. */
export function cutIntoTiles(
  place: readonly OsmElement[],
): (z: number, x: number, y: number) => Uint8Array | undefined {
  const layers: Record<string, object[]> = {}
  for (const { tags = {}, geometry } of place) {
    // GeoJSON wants longitude before latitude.
    const line = geometry?.map((point) => [point!.lon, point!.lat])
    const add = (layer: string, properties: object, type = 'LineString', coordinates: unknown = line) => {
      layers[layer] ??= []
      layers[layer].push({ type: 'Feature', properties, geometry: { type, coordinates } })
    }
    const roads = tags.tunnel === 'yes' ? 'Road tunnel' : 'Road'
    if (!line) continue
    if (tags.building) add('Building', {}, 'Polygon', [line])
    if (tags.railway) add('Railroad', {})
    if (tags.highway) add(roads, { _symbol: CLASSES[tags.highway], Viz: Number(tags.viz ?? 0) })
    // A road with a name and a ref gives three features: the line itself and two labels, told
    // apart by their class.
    if (tags.highway && tags.name) add(`${roads}/label`, { _name: tags.name, _label_class: 5 })
    if (tags.highway && tags.ref) add(`${roads}/label`, { _name: tags.ref, _label_class: 30 })
  }
  const indexes = Object.entries(layers).map(
    ([name, features]) =>
      [name, new GeoJSONVT({ type: 'FeatureCollection', features } as never, { maxZoom: 18 })] as const,
  )
  return (z, x, y) => {
    // Layers with nothing in this tile are left out. If none remains the result is undefined,
    // which the server answers with 404.
    const tiles = indexes
      .map(([name, index]) => [name, index.getTile(z, x, y)] as const)
      .filter(([, tile]) => tile?.features.length)
    return tiles.length > 0
      ? fromGeojsonVt(Object.fromEntries(tiles) as never, { version: 2, extent: 4096 })
      : undefined
  }
}
