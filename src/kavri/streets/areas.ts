import { streetIntersectionLocation } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint, PointLike } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { isPointInPolygon } from '../utility/UtilityMath'
import { areasOf } from './components'
import type { IntersectionAreaRecord, StreetComponent } from './records'

/** What a street keeps of an area; the engine knows more of it while it joins the streets. */
export function storedArea(area: IntersectionAreaRecord): IntersectionAreaRecord {
  return {
    __serializedType: 'isectarea',
    key: area.key,
    startB1key: area.startB1key,
    startB2key: area.startB2key,
    stopB1key: area.stopB1key,
    stopB2key: area.stopB2key,
    border1: area.border1,
    border2: area.border2,
    edge1: area.edge1,
    edge2: area.edge2,
    edgeStart: area.edgeStart,
    edgeStop: area.edgeStop,
    intLocation: area.intLocation,
    suppressStripes: area.suppressStripes,
    stripeVisibilityAuto: area.stripeVisibilityAuto,
    medianEndCapAuto: area.medianEndCapAuto,
    isOverpass: area.isOverpass,
    isUnderpass: area.isUnderpass,
    isTeeOverpass: area.isTeeOverpass,
    isTeeUnderpass: area.isTeeUnderpass,
    stripeSetbacksStart: area.stripeSetbacksStart,
    stripeSetbacksStop: area.stripeSetbacksStop,
  }
}

const { streetStart, streetStop } = streetIntersectionLocation

/** The end at no junction, of a street that has its only junction at the other one. */
export function freeEnd(components: readonly StreetComponent[]): 'start' | 'stop' | undefined {
  const [area, ...others] = areasOf(components)
  if (!area || others.length) return undefined
  if (area.intLocation === streetStart) return 'stop'
  return area.intLocation === streetStop ? 'start' : undefined
}

export function areaAt(
  areas: readonly IntersectionAreaRecord[],
  point: PointLike,
): IntersectionAreaRecord | undefined {
  return areas.find((area) => isInArea(area, point))
}

/** The area lies between its two lines across the street and, where they are known, its edges along it. */
function isInArea(area: IntersectionAreaRecord, point: PointLike): boolean {
  const { border1, border2, edge1, edge2 } = area
  const corners = cornersOf(area)
  if (!corners) return false
  if (!edge1 || !edge2) return isPointInPolygon(point, corners)
  const back = [border2, edge1].map((text) => readPolyArc(text).clone())
  for (const path of back) path.reverse()
  const outline = new GeomPolyArc([], true)
  outline.append(readPolyArc(border1), readPolyArc(edge2), ...back)
  return outline.isPointInShape(point)
}

/** The ends of the area's lines across the street, all round; nothing while the street is dragged. */
export function cornersOf({ border1, border2 }: IntersectionAreaRecord): GeomPoint[] | undefined {
  const [start, stop] = [border1, border2].map((line) => readPolyArc(line ?? ''))
  const corners = [start.getPointStart(), start.getPointStop(), stop.getPointStop(), stop.getPointStart()]
  return corners.every((corner) => corner !== null) ? corners : undefined
}

/** Keys of the curb returns at the corners of the area; a corner without one has 0. */
export function curbReturnKeys(area: IntersectionAreaRecord): number[] {
  return [area.startB1key, area.stopB1key, area.startB2key, area.stopB2key].filter(Boolean)
}

export function areasMatch(a: IntersectionAreaRecord, b: IntersectionAreaRecord): boolean {
  const keys = curbReturnKeys(b)
  return curbReturnKeys(a).some((key) => keys.includes(key))
}
