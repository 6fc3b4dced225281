import { readPolyArc, readSegments } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { IntersectionAreaRecord } from '../records'
import { isInside, type Outline, outlineThrough } from './outline'

const outlines = new WeakMap<IntersectionAreaRecord, Outline>()

/** The first of the areas that holds the point. */
export function areaAt(
  areas: readonly IntersectionAreaRecord[],
  point: GeomPoint,
): IntersectionAreaRecord | undefined {
  return areas.find((area) => isInside(areaOutline(area), point))
}

/** The sides of an area: the lines across the street and, where they are known, the edges along it. */
function areaOutline(area: IntersectionAreaRecord): Outline {
  let outline = outlines.get(area)
  if (!outline) {
    outline = outlineThrough(sidesOf(area))
    outlines.set(area, outline)
  }
  return outline
}

function sidesOf({ border1, border2, edge1, edge2 }: IntersectionAreaRecord) {
  const [start, stop] = [border1, border2].map(readPolyArc)
  const sides = [
    edge1 ?? between(start, stop, 'getPointStart'),
    edge2 ?? between(start, stop, 'getPointStop'),
  ]
  return [...start.arrSegments, ...stop.arrSegments, ...sides.flatMap(readSegments)]
}

function between(a: GeomPolyArc, b: GeomPolyArc, end: 'getPointStart' | 'getPointStop'): string {
  return `M${a[end]()} L${b[end]()}`
}
