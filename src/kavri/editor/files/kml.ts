import { strFromU8 } from 'fflate'
import { isPoint, KML_SOURCE } from '../../mapping/record'
import { decodeCsv } from '../../measuring/csv'
import { format, nls } from '../../nls'
import { TransparentColor } from '../../tenum'
import { parseXml } from '../../utility/UtilityXml'

interface Place {
  lat: string
  lon: string
}

interface Line {
  path: Place[]
  name?: string
  color?: string
}

/** The text as its first line says that it is written; one that doesn't say is like other texts. */
export function decodeXml(bytes: Uint8Array): string {
  const start = strFromU8(bytes.subarray(0, 200), true)
  const [, encoding = ''] = /^<\?xml[^>]*?\sencoding\s*=\s*["']([^"']+)/.exec(start) ?? []
  try {
    if (encoding && !/^utf/i.test(encoding)) return new TextDecoder(encoding).decode(bytes)
  } catch {
    // A name that no browser knows.
  }
  return decodeCsv(bytes)
}

/** The marker that stands for a single point. */
const MARKER = 'Lateral_Marker_Green'

const findAll = (parent: Element, name: string) => [...parent.getElementsByTagNameNS('*', name)]
const textOf = (parent: Element, name: string) => findAll(parent, name)[0]?.textContent.trim() ?? ''

/** Its ring is drawn over the area. */
const isHole = (ring: Element) => ring.parentElement?.localName === 'innerBoundaryIs'

/** "longitude,latitude,altitude", apart from others by white space. Some programs write blanks after commas. */
function readPlaces(text: string): Place[] {
  return text
    .replace(/\s*,\s*/g, ',')
    .split(/\s+/)
    .flatMap((tuple) => {
      const [lon, lat] = tuple.split(',')
      return lon !== undefined && lat !== undefined ? [{ lat, lon }] : []
    })
}

/** The points of a track, each as "longitude latitude altitude". */
const trackOf = (track: Element) =>
  findAll(track, 'coord')
    .map(({ textContent }) => textContent.trim().replace(/\s+/g, ','))
    .join(' ')

/** Turns the places, lines and areas of a map file into a record of geographic shapes. */
export function readKml(text: string) {
  const root = parseXml(text)
  if (!root) throw new Error(nls.errorMessages.mapFileDamaged)
  const symbols: { symbolName: string; point: Place; name: string }[] = []
  const connectedLines: Line[] = []
  const closedShapes: Line[] = []
  findAll(root, 'Placemark').forEach((placemark, index) => {
    const name = textOf(placemark, 'name')
    const placesIn = (coordinates: string) => {
      const places = readPlaces(coordinates)
      if (places.every(isPoint)) return places
      const part = name || `Placemark ${index + 1}`
      throw new Error(format(nls.errorMessages.geographicShapesInvalid, { part }))
    }
    const pathsOf = (kind: string, least: number) =>
      findAll(placemark, kind)
        .map((shape) => ({ shape, path: placesIn(textOf(shape, 'coordinates') || trackOf(shape)) }))
        .filter(({ path }) => path.length >= least)
    const named = (path: Place[]) => (name ? { path, name } : { path })
    for (const { path } of pathsOf('Point', 1)) symbols.push({ symbolName: MARKER, point: path[0], name })
    for (const { path } of [...pathsOf('LineString', 2), ...pathsOf('Track', 2)])
      connectedLines.push(named(path))
    for (const { shape, path } of pathsOf('LinearRing', 3))
      closedShapes.push(isHole(shape) ? { path, color: TransparentColor } : named(path))
  })
  const record = {
    source: KML_SOURCE,
    streets: [],
    symbols,
    linearSymbols: [],
    shapes: [],
    crosswalks: [],
    structures: [],
    textShapes: [],
    connectedLines,
    closedShapes,
  }
  const [pictureCount, linkCount] = ['GroundOverlay', 'NetworkLink'].map((name) => findAll(root, name).length)
  return { record, pictureCount, linkCount }
}
