import { format, nls } from '../nls'
import { Limits } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import { formatDistance, parseDistance, storedNumber } from './lengths'
import { type Frame, isOnCanvas, type StationMarker, stationPoint, type XYMarker, xyPoint } from './markers'
import type { Cells, Problem, SheetRules } from './Sheet'
import { formatStation, parseStation } from './stations'
import {
  inLabelOrder,
  pointsByLabel,
  type ReferenceEntry,
  SHADED,
  solve,
  type TriangulatedPoint,
  UNSHADED,
} from './triangulation'

/** Inches: as stored when there is a kept entry, else as typed. */
function lengthOf<Entry>(
  kept: Entry | undefined,
  key: keyof Entry,
  text: string,
  parse = parseDistance,
): number {
  return kept ? storedNumber(kept[key]) : parse(text)
}

function beyond(limit: number, field: string, inches: number, message: string): Problem[] {
  if (Math.abs(inches) <= limit) return []
  return [{ fields: [field], message: format(message, { val: formatDistance(limit) }) }]
}

function offCanvas(point: GeomPoint | undefined, message: string): Problem[] {
  return point && !isOnCanvas(point) ? [{ fields: [], message, isOfRow: true }] : []
}

/** Why the marker is refused. */
export function xyProblems(frame: Frame, marker: XYMarker): Problem[] {
  const { distanceErrorMsg, outOfDiagramMessage } = nls.nlsXYMeasurementMarkerGrid
  return [
    ...offCanvas(xyPoint(frame, marker), outOfDiagramMessage),
    ...beyond(Limits.maxXYMeasurementDistance, 'x', marker.x, distanceErrorMsg),
    ...beyond(Limits.maxXYMeasurementDistance, 'y', marker.y, distanceErrorMsg),
  ]
}

export function xyRules(frame: Frame): SheetRules<XYMarker> {
  return {
    id: { key: 'markerId' },
    distanceFields: ['x', 'y'],
    newCells: { x: '', y: '' },
    cellsOf: ({ x, y }) => ({ x: formatDistance(storedNumber(x)), y: formatDistance(storedNumber(y)) }),
    read(cells, kept) {
      const values = { x: lengthOf(kept('x'), 'x', cells.x), y: lengthOf(kept('y'), 'y', cells.y) }
      const problems = xyProblems(frame, values)
      return { values: problems.length ? undefined : values, problems }
    },
  }
}

/** The direction is the sign of the offset. A length beyond the limit is marked, but taken. */
export function stationRules(frame: Frame, increment: number): SheetRules<StationMarker> {
  const texts = nls.nlsStationLineMarkerGrid
  return {
    id: { key: 'markerId' },
    distanceFields: ['station', 'distance'],
    newCells: { station: '', distance: '', direction: '1' },
    cellsOf: ({ station, offset }) => ({
      station: formatStation(storedNumber(station), increment),
      distance: formatDistance(Math.abs(storedNumber(offset))),
      direction: storedNumber(offset) < 0 ? '-1' : '1',
    }),
    read(cells, kept) {
      const station = lengthOf(kept('station'), 'station', cells.station, (text) =>
        parseStation(text, increment),
      )
      const stored = kept('distance')
      // A row that was stored while it was typed in may still show a negative distance.
      const sign = cells.distance.trim().startsWith('-') ? -1 : 1
      const distance = stored ? sign * Math.abs(storedNumber(stored.offset)) : parseDistance(cells.distance)
      const values = { station, offset: Number(cells.direction) * distance + 0 }
      const point = stationPoint(frame, values)
      const isOnZero = station === 0 && distance === 0
      const problems = [
        ...offCanvas(point, texts.outOfDiagramMessage),
        ...beyond(Limits.maxStationLineDistance, 'station', station, texts.stationLineErrorMsg),
        ...beyond(Limits.maxStationLineDistance, 'distance', distance, texts.distanceErrorMsg),
        ...(isOnZero ? [{ fields: ['station', 'distance'], message: '', isOfRow: true }] : []),
      ]
      return { values: point && isOnCanvas(point) && !isOnZero ? values : undefined, problems }
    },
  }
}

const DISTANCES = ['distance1', 'distance2'] as const
const COUNTERPARTS: Cells = { pt1: 'pt2', pt2: 'pt1', distance1: 'distance2', distance2: 'distance1' }

export function triangulationRules(references: readonly ReferenceEntry[]): SheetRules<TriangulatedPoint> {
  const texts = nls.nlsTriangulationNetworkMeasurementsGrid
  const points = pointsByLabel(references)
  const [first = '', second = ''] = points.keys()

  function whyUnsolved(cells: Cells, values: TriangulatedPoint): Problem[] {
    const isZero = DISTANCES.some((field) => cells[field] === '0')
    const point = isZero ? undefined : solve(inLabelOrder(values), points)
    if (point) return offCanvas(point, format(texts.outsideCanvasErrorTxt, cells))
    return [{ fields: DISTANCES, message: format(texts.distanceErrorTxt, cells), isOfRow: true }]
  }

  return {
    id: { key: 'id', isNumber: true },
    distanceFields: DISTANCES,
    newCells: { pt1: first, pt2: second, distance1: '', distance2: '', direction: UNSHADED },
    cellsOf: ({ pt1, pt2, distance1, distance2, direction }) => ({
      pt1: String(pt1 ?? ''),
      pt2: String(pt2 ?? ''),
      distance1: formatDistance(storedNumber(distance1)),
      distance2: formatDistance(storedNumber(distance2)),
      direction: direction === UNSHADED ? UNSHADED : SHADED,
    }),
    read(cells, kept) {
      const { pt1, pt2, direction } = cells
      const [distance1, distance2] = DISTANCES.map((field) => lengthOf(kept(field), field, cells[field]))
      const values = { pt1, pt2, distance1, distance2, direction }
      const unread = DISTANCES.filter((field) => Number.isNaN(values[field]))
      // An empty cell is no fault yet.
      const problems: Problem[] = unread
        .filter((field) => cells[field].trim() || kept(field))
        .map((field) => ({ fields: [field], message: texts.distanceError }))
      if (pt1 === pt2) problems.unshift({ fields: ['pt1', 'pt2'], message: texts.rowPtError })
      else if (!unread.length) problems.push(...whyUnsolved(cells, values))
      return { values: unread.length || problems.length ? undefined : values, problems }
    },
    fieldAsStored: (field, { pt1, pt2 }) => (pt1 > pt2 && COUNTERPARTS[field]) || field,
  }
}
