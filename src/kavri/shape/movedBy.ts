import { GeomPoint, type PointLike } from '../utility/GeomPoint'

/** A new point; the given one stays. */
export function movedBy({ x, y }: PointLike, dx: number, dy: number): GeomPoint {
  return new GeomPoint(x + dx, y + dy)
}
