import type { GeomRect } from '../../utility/GeomRect'

/** "middle" lines up heights, "center" widths. */
export type AlignKind = 'top' | 'bottom' | 'left' | 'right' | 'middle' | 'center'

const moves: Record<AlignKind, (shape: GeomRect, around: GeomRect) => [dx: number, dy: number]> = {
  top: (shape, around) => [0, around.top - shape.top],
  bottom: (shape, around) => [0, around.bottom - shape.bottom],
  left: (shape, around) => [around.left - shape.left, 0],
  right: (shape, around) => [around.right - shape.right, 0],
  middle: (shape, around) => [0, around.Center().y - shape.Center().y],
  center: (shape, around) => [around.Center().x - shape.Center().x, 0],
}

/** What lines the shape up inside the box; nothing when it is in line. */
export function alignmentMove(
  kind: AlignKind,
  shape: GeomRect,
  around: GeomRect,
): [number, number] | undefined {
  const move = moves[kind]?.(shape, around)
  return move?.some((distance) => distance !== 0) ? move : undefined
}
