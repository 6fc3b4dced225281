import { formatDistance, storedNumber, toDisplay } from './lengths'
import { type Marker, SIDE_TEXTS, type StationMarker, sideOf, type XYMarker } from './markers'
import { formatStation } from './stations'
import { type TriangulatedPoint, UNSHADED } from './triangulation'

/** The measurements taken at a scene, as hosts and the report get them: in the user's unit of measure. */
export interface FieldMeasurements {
  units: string
  stationLines: ReturnType<typeof stationLineEntry>[]
  xyMeasurements: ReturnType<typeof xyEntry>[]
  triangulationMeasurements: { markerPoints: ReturnType<typeof triangulationEntry>[] }
  angleMeasurements: { id?: string; angle: number }[]
}

const named = ({ markerId, description }: Marker) => ({ id: String(markerId ?? ''), description })

/** The key is there only when there are markers. */
const listed = <Entry>(markers: Entry[]): { markers?: Entry[] } => (markers.length ? { markers } : {})

export function xyEntry(markers: readonly XYMarker[]) {
  const entry = (marker: XYMarker) => {
    const [x, y] = [marker.x, marker.y].map(storedNumber)
    return {
      ...named(marker),
      xDistance: toDisplay(x),
      formattedXDistance: formatDistance(x),
      yDistance: toDisplay(y),
      formattedYDistance: formatDistance(y),
    }
  }
  return listed(markers.map(entry))
}

export function stationLineEntry(markers: readonly StationMarker[], increment: number, head: unknown) {
  const entry = (marker: StationMarker) => {
    const [station, offset] = [marker.station, marker.offset].map(storedNumber)
    const side = sideOf(head, offset)
    return {
      ...named(marker),
      station: Number.isNaN(station) ? '' : toDisplay(station).toFixed(2),
      formattedStation: formatStation(station, increment),
      distance: toDisplay(Math.abs(offset)),
      formattedDistance: formatDistance(Math.abs(offset)),
      direction: side,
      formattedDirection: SIDE_TEXTS[side],
    }
  }
  return {
    stationLineIncrement: toDisplay(increment),
    formattedStationLineIncrement: formatDistance(increment),
    ...listed(markers.map(entry)),
  }
}

export function triangulationEntry(point: TriangulatedPoint) {
  const [distance1, distance2] = [point.distance1, point.distance2].map(storedNumber)
  return {
    ...named({ markerId: point.id, description: point.description }),
    refPt1: point.pt1,
    refPt2: point.pt2,
    distance1: toDisplay(distance1),
    distance2: toDisplay(distance2),
    formattedDistance1: formatDistance(distance1),
    formattedDistance2: formatDistance(distance2),
    // Hosts know the unshaded side by this letter.
    direction: point.direction === UNSHADED ? 'R' : 'L',
  }
}
