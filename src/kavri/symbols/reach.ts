import type { PointLike } from '../utility/GeomPoint'

/** The corners of a convex figure, in order. */
export type Outline = readonly PointLike[]

/**
 * How far the figures reach from the point in the direction, a vector of length 1, as seen by what is that
 * wide and comes straight towards the point. 0 where nothing lies in its way.
 */
export function reachOf(
  outlines: readonly Outline[],
  from: PointLike,
  direction: PointLike,
  width: number,
): number {
  const half = width / 2
  const reached = outlines.flatMap((outline) => {
    const corners = outline.map(({ x, y }) => ({
      beside: (x - from.x) * direction.y - (y - from.y) * direction.x,
      ahead: (x - from.x) * direction.x + (y - from.y) * direction.y,
    }))
    return corners.flatMap((corner, i) => {
      const next = corners[(i + 1) % corners.length]
      const crossings = [-half, half]
        .map((edge) => (edge - corner.beside) / (next.beside - corner.beside))
        .filter((share) => share > 0 && share < 1)
        .map((share) => corner.ahead + share * (next.ahead - corner.ahead))
      return Math.abs(corner.beside) <= half ? [corner.ahead, ...crossings] : crossings
    })
  })
  return Math.max(0, ...reached)
}
