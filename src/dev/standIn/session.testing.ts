import type { OsmElement } from '../../kavri/mapping/osm'
import type { serviceAddresses } from '../../kavri/utility/outside'

/** A key that every service of the stand-in refuses. */
export const WRONG_KEY = 'wrong-key'

/** How the stand-in treats one test. */
export interface Behaviour {
  /** "rubbish" is a page where a picture or JSON was wanted; "fake picture" calls it a picture besides. */
  mode?: 'work' | 'refuse' | 'drop' | 'stall' | 'rubbish' | 'fake picture'
  /** Every request gets this as JSON, with status 200. */
  answer?: unknown
  /** What there is to draw: the elements, or the name of one of the real places. */
  place?: OsmElement[] | string
  /** Beyond this zoom there are no vector tiles. */
  deepestTiles?: number
  /** Tiles of maps that begin east of this longitude get the status instead. */
  beyond?: { longitude: number; status: number }
  /** Milliseconds that each answer takes. */
  delay?: number
}

export interface Heard {
  /** Without what names the session. */
  url: string
  headers: Record<string, unknown>
  body: string
  /** How many requests were open then, this one included. */
  open: number
}

/** One test's own stand-in for all outside services, on the server at that address. */
export function openSession(server: string) {
  const base = `${server}/${Math.random().toString(36).slice(2)}`
  const addresses: Partial<typeof serviceAddresses> = {
    osmTiles: `${base}/osm`,
    overpass: `${base}/overpass`,
    esriMaps: `${base}/esri`,
    esriGeocoder: `${base}/GeocodeServer`,
    esriVectorTiles: `${base}/VectorTileServer`,
    azure: `${base}/azure`,
    bing: `${base}/bing`,
    google: `${base}/google`,
    nearMap: `${base}/nearmap/{region}{host}`,
  }
  return {
    base,
    addresses,
    async behave(behaviour: Behaviour): Promise<void> {
      const answer = await fetch(`${base}/behave`, { method: 'POST', body: JSON.stringify(behaviour) })
      if (!answer.ok) throw new Error(await answer.text())
    },
    async heard(): Promise<Heard[]> {
      return (await fetch(`${base}/heard`)).json()
    },
  }
}

const way = (tags: Record<string, string>, ...points: number[][]): OsmElement => ({
  type: 'way',
  tags,
  geometry: points.map(([north, east]) => ({ lat: 45 + north / 10_000, lon: -90 + east / 10_000 })),
})

/** What every search finds first. The vector tiles of every zoom have a border on its meridian. */
export const MAIN_AND_FIFTH = { latitude: 45, longitude: -90, description: 'Main St & 5th Ave <b>Town</b>' }

/** The place of a session that names no other. */
export const crossroads: OsmElement[] = [
  way({ highway: 'primary', name: 'Main St', ref: 'US 1' }, [0, -40], [0, 2]),
  way({ highway: 'primary', name: 'Main St' }, [0, 2], [0, 40]),
  way({ highway: 'residential', name: '5th Ave' }, [-30, 2], [30, 2]),
  way({ highway: 'footway', footway: 'crossing' }, [-0.4, 3.2], [0.4, 3.2]),
  way({ building: 'yes', 'addr:housenumber': '12' }, [1, -1], [1, 0.6], [2, 0.6], [2, -1], [1, -1]),
]
