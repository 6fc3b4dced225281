import type { PointLike } from '../../utility/GeomPoint'
import type { GeomRect } from '../../utility/GeomRect'

/** "middle" lines up heights, "center" widths. */
export type AlignKind = 'top' | 'bottom' | 'left' | 'right' | 'middle' | 'center'

interface Placed {
  box: GeomRect
  center: PointLike
}

const moves: Record<AlignKind, (shape: Placed, around: GeomRect) => [dx: number, dy: number]> = {
  top: ({ box }, around) => [0, around.top - box.top],
  bottom: ({ box }, around) => [0, around.bottom - box.bottom],
  left: ({ box }, around) => [around.left - box.left, 0],
  right: ({ box }, around) => [around.right - box.right, 0],
  middle: ({ center }, around) => [0, around.Center().y - center.y],
  center: ({ center }, around) => [around.Center().x - center.x, 0],
}

/** What lines the shape up inside the box; nothing when it is in line. */
export function alignmentMove(
  kind: AlignKind,
  shape: Placed,
  around: GeomRect,
): [number, number] | undefined {
  const move = moves[kind]?.(shape, around)
  return move?.some((distance) => distance !== 0) ? move : undefined
}
