import type { PointLike } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'

/** What a hit test needs of a street. */
export interface StreetOutline {
  axis: GeomPolyArc
  /** The first and the last stripe. */
  borders: readonly [GeomPolyArc, GeomPolyArc] | null
  width: number
}

/** Whether the point lies on the street, or as near beside it as the tolerance allows. */
export function isPointOnStreet(
  { axis, borders, width }: StreetOutline,
  point: PointLike,
  tolerance: number,
): boolean {
  if (borders?.every((border) => isOutsideBox(border, point, 2 * width + tolerance))) return false
  const onAxis = axis.getOffsetsToPoint(point)
  if (!onAxis) return false
  if (isAlong(onAxis) && Math.abs(onAxis.normal) < width / 2 + tolerance) return true
  if (!borders) return false
  const [first, last] = borders.map((border) => border.getOffsetsToPoint(point))
  if (!first || !last || !isAlong(first)) return false
  if (tolerance && Math.min(Math.abs(first.normal), Math.abs(last.normal)) < tolerance) return true
  if (axis.arrSegments.length > 1 && isBeyondBend(borders, point)) return false
  return first.normal * last.normal < 0
}

const isAlong = ({ fromStartPercent }: { fromStartPercent: number }) =>
  fromStartPercent > 0 && fromStartPercent < 1

/** Too far from the border for a point of the street, also at a sharp bend. */
function isOutsideBox(border: GeomPolyArc, { x, y }: PointLike, reach: number): boolean {
  const box = border.getBoundingBox()
  if (!box) return false
  return x < box.left - reach || x > box.right + reach || y < box.bottom - reach || y > box.top + reach
}

/** Farther from a border than the street is wide there. */
function isBeyondBend([first, last]: readonly [GeomPolyArc, GeomPolyArc], point: PointLike): boolean {
  const [a, b] = [first.getPointClosest(point)!, last.getPointClosest(point)!]
  const isFirstNearer = a.distance(point) <= b.distance(point)
  const near = isFirstNearer ? a : b
  const opposite = (isFirstNearer ? last : first).getPointClosest(near)!
  const width = near.distance(opposite)
  return near.distance(point) > width || opposite.distance(point) > width
}
