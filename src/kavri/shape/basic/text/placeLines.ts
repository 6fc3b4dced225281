import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomPoint } from '../../../utility/GeomPoint'

/** From the top of a line to its baseline, in text sizes. */
const BASELINE = 0.83

const ANCHORS = { left: 'start', center: 'middle', right: 'end' } as const
const MIRRORED = { start: 'end', middle: 'middle', end: 'start' } as const

export type TextAnchor = keyof typeof MIRRORED

/**
 * Where the first baseline of a block of lines begins, which ends or is centred there by the anchor.
 * The block is turned about the rectangle's centre once the text turns about the origin.
 */
export function placeLines(
  { rAlign, rotateDeg, alignHorz, alignVert }: GeomAlignRect,
  size: number,
  count: number,
  isRightToLeft: boolean,
): { point: GeomPoint; anchor: TextAnchor } {
  const corners = { left: rAlign.PtTopLeft(), center: rAlign.PtMidTop(), right: rAlign.PtTopRight() }
  const point = corners[alignHorz] ?? corners.center
  const anchor = ANCHORS[alignHorz] ?? ANCHORS.center
  const room = rAlign.Height() - size * count
  const above = { top: 0, center: room / 2, bottom: room }[alignVert] ?? room / 2
  point.offset(0, -above - BASELINE * size)
  if (rotateDeg) {
    const center = rAlign.Center()
    const turned = center.clone()
    turned.rotateDeg(-rotateDeg, { x: 0, y: 0 })
    point.offset(turned.x - center.x, turned.y - center.y)
  }
  return { point, anchor: isRightToLeft ? MIRRORED[anchor] : anchor }
}
