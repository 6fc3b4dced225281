import type { Edges } from '../utility/GeomCrop'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { createGeomPolyArcFromPoints } from '../utility/UtilityGeom'

/** At least two points, joined by straight lines. */
export type Polyline = readonly GeomPoint[]

export const lastOf = (line: Polyline) => line[line.length - 1]

export function lengthOf(line: Polyline): number {
  return line.reduce((sum, point, i) => sum + (i && point.distance(line[i - 1])), 0)
}

export function pointsOf({ arrSegments }: GeomPolyArc): Polyline {
  return [arrSegments[0].ptStart, ...arrSegments.map(({ ptStop }) => ptStop)]
}

/** The pieces that lie inside; none is without length. */
export function crop(points: readonly PointLike[], rect: Edges): Polyline[] {
  const line = points
    .map(({ x, y }) => new GeomPoint(x, y))
    .filter((point, i, all) => i === 0 || point.isNotEqual(all[i - 1]))
  if (line.length < 2) return []
  return createGeomPolyArcFromPoints(line)
    .cropToBoundingBox(rect)
    .filter((piece) => piece.getLength() > 0)
    .map(pointsOf)
}
