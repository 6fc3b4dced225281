import { isPoint } from '../../mapping/record'
import { format, nls } from '../../nls'
import { parseXml } from '../../utility/UtilityXml'

interface Place {
  lat: string
  lon: string
}

interface Line {
  path: Place[]
  name?: string
}

/** The marker that stands for a single point. */
const MARKER = 'Lateral_Marker_Green'

const findAll = (parent: Element, name: string) => [...parent.getElementsByTagNameNS('*', name)]
const textOf = (parent: Element, name: string) => findAll(parent, name)[0]?.textContent.trim() ?? ''

function isPartOf({ parentElement }: Element, name: string): boolean {
  return !!parentElement && (parentElement.localName === name || isPartOf(parentElement, name))
}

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

/** Turns the places, lines and areas of a map file into a record of geographic shapes. */
export function readKml(text: string) {
  const root = parseXml(text)
  if (!root) throw new Error(nls.errorMessages.diagramDataInvalid1060)
  const symbols: { symbolName: string; point: Place; name: string }[] = []
  const connectedLines: Line[] = []
  const closedShapes: Line[] = []
  findAll(root, 'Placemark').forEach((placemark, index) => {
    const name = textOf(placemark, 'name')
    const placesIn = (shape: Element) => {
      const places = readPlaces(textOf(shape, 'coordinates'))
      if (places.every(isPoint)) return places
      const part = name || `Placemark ${index + 1}`
      throw new Error(format(nls.errorMessages.geographicShapesInvalid, { part }))
    }
    const addPath = (list: Line[], path: Place[], least: number) => {
      if (path.length >= least) list.push(name ? { path, name } : { path })
    }
    for (const point of findAll(placemark, 'Point').flatMap((shape) => placesIn(shape).slice(0, 1)))
      symbols.push({ symbolName: MARKER, point, name })
    for (const line of findAll(placemark, 'LineString')) addPath(connectedLines, placesIn(line), 2)
    // Of an area only the outer ring, which comes first.
    const areas = findAll(placemark, 'Polygon').flatMap((area) => findAll(area, 'LinearRing').slice(0, 1))
    const rings = findAll(placemark, 'LinearRing').filter((ring) => !isPartOf(ring, 'Polygon'))
    for (const ring of [...areas, ...rings]) addPath(closedShapes, placesIn(ring), 3)
  })
  return {
    source: 'kml import',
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
}
