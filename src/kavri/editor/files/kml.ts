import { nls } from '../../nls'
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
  for (const placemark of findAll(root, 'Placemark')) {
    const name = textOf(placemark, 'name')
    const placesIn = (shape: string) => {
      const [found] = findAll(placemark, shape)
      return found ? readPlaces(textOf(found, 'coordinates')) : []
    }
    const addPath = (list: Line[], path: Place[], least: number) => {
      if (path.length >= least) list.push(name ? { path, name } : { path })
    }
    const [point] = placesIn('Point')
    if (point) symbols.push({ symbolName: MARKER, point, name })
    addPath(connectedLines, placesIn('LineString'), 2)
    addPath(closedShapes, placesIn('LinearRing'), 3)
  }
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
