import { readPolyArc } from '../utility/GeomPath'
import type { PointLike } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { isPointInPolygon } from '../utility/UtilityMath'
import type { IntersectionAreaRecord } from './records'

/** What a street keeps of an area; the engine knows more of it while it joins the streets. */
const STORED = [
  'key',
  'startB1key',
  'startB2key',
  'stopB1key',
  'stopB2key',
  'border1',
  'border2',
  'edge1',
  'edge2',
  'edgeStart',
  'edgeStop',
  'intLocation',
  'suppressStripes',
  'stripeVisibilityAuto',
  'medianEndCapAuto',
  'isOverpass',
  'isUnderpass',
  'isTeeOverpass',
  'isTeeUnderpass',
  'stripeSetbacksStart',
  'stripeSetbacksStop',
] as const satisfies (keyof IntersectionAreaRecord)[]

export function storedArea(area: IntersectionAreaRecord): IntersectionAreaRecord {
  const fields = STORED.filter((name) => area[name] !== undefined).map((name) => [name, area[name]])
  return { __serializedType: 'isectarea', ...Object.fromEntries(fields) }
}

export function areaAt(
  areas: readonly IntersectionAreaRecord[],
  point: PointLike,
): IntersectionAreaRecord | undefined {
  return areas.find((area) => isInArea(area, point))
}

/** The area lies between its two lines across the street and, where they are known, its edges along it. */
function isInArea({ border1, border2, edge1, edge2 }: IntersectionAreaRecord, point: PointLike): boolean {
  if (!border1 || !border2) return false
  const [start, stop] = [border1, border2].map(readPolyArc)
  if (edge1 && edge2) {
    const back = [stop, readPolyArc(edge1)].map((path) => path.clone())
    for (const path of back) path.reverse()
    const outline = new GeomPolyArc([], true)
    outline.append(start, readPolyArc(edge2), ...back)
    return outline.isPointInShape(point)
  }
  const corners = [start.getPointStart(), start.getPointStop(), stop.getPointStop(), stop.getPointStart()]
  return corners.every((corner) => corner !== null) && isPointInPolygon(point, corners)
}

/** Keys of the curb returns at the corners of the area; a corner without one has 0. */
export function curbReturnKeys(area: IntersectionAreaRecord): number[] {
  return [area.startB1key, area.stopB1key, area.startB2key, area.stopB2key].filter(Boolean)
}

export function areasMatch(a: IntersectionAreaRecord, b: IntersectionAreaRecord): boolean {
  const keys = curbReturnKeys(b)
  return curbReturnKeys(a).some((key) => keys.includes(key))
}
