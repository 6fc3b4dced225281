import type { ActionButtonDefs } from '../shape/types'
import type { PointLike } from '../utility/GeomPoint'

/** Client pixels, y down. */
export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

const DIAGONAL = Math.SQRT1_2

/** The way from a shape to each of its anchors, clockwise from the top; y up. */
const DIRECTIONS: readonly (readonly [keyof ActionButtonDefs, number, number])[] = [
  ['mt', 0, 1],
  ['tr', DIAGONAL, DIAGONAL],
  ['mr', 1, 0],
  ['br', DIAGONAL, -DIAGONAL],
  ['mb', 0, -1],
  ['bl', -DIAGONAL, -DIAGONAL],
  ['ml', -1, 0],
  ['tl', -DIAGONAL, DIAGONAL],
]

/**
 * The points around a shape where its button may stand, the best first: the search begins with the
 * side that a rotation has brought to the top. Points and `distance` in inches, rotation in degrees.
 */
export function buttonPlaces(
  anchors: Partial<ActionButtonDefs>,
  rotation: number,
  distance: number,
): PointLike[] {
  const turn = (rotation * Math.PI) / 180
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
  const first = Math.floor((((rotation % 360) + 360) % 360) / 45)
  const ordered = [...DIRECTIONS.slice(first), ...DIRECTIONS.slice(0, first)]
  return ordered.flatMap(([name, x, y]) => {
    const anchor = anchors[name]
    if (!anchor) return []
    return { x: anchor.x + distance * (x * cos - y * sin), y: anchor.y + distance * (x * sin + y * cos) }
  })
}

export const boxAround = ({ x, y }: PointLike, halfWidth: number, halfHeight = halfWidth): Box => ({
  left: x - halfWidth,
  top: y - halfHeight,
  right: x + halfWidth,
  bottom: y + halfHeight,
})

export const isInside = (inner: Box, outer: Box): boolean =>
  inner.left >= outer.left &&
  inner.top >= outer.top &&
  inner.right <= outer.right &&
  inner.bottom <= outer.bottom

export const overlaps = (one: Box, other: Box): boolean =>
  one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom
