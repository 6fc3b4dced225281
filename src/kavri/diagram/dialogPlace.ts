import type { PlacementPoints } from '../shape/types'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import { GeomRect } from '../utility/GeomRect'

/** The visible part of the window, in client pixels. */
export interface ViewArea {
  l: number
  t: number
  w: number
  h: number
}

const INSET = 5
const GAP = 10

/** For each anchor the way outward, and the corner of the dialog as parts of its size; y points down. */
const ANCHORS = {
  mr: [1, 0, 0, -0.5],
  ml: [-1, 0, -1, -0.5],
  tr: [1, -1, 0, -1],
  br: [1, 1, 0, 0],
  tl: [-1, -1, -1, -1],
  bl: [-1, 1, -1, 0],
  mb: [0, 1, -0.5, 0],
  mt: [0, -1, -0.5, -1],
} as const

/**
 * The corner of a dialog beside a shape: of the places that fit into the area, the one whose middle is
 * nearest to the shape's. Anchors, area and answer are in client pixels; nothing when no place fits.
 */
export function placeDialog(
  area: ViewArea,
  width: number,
  height: number,
  points: Partial<PlacementPoints> & { center: PointLike },
): GeomPoint | undefined {
  const usable = new GeomRect({ x: area.l, y: area.t }, { x: area.l + area.w, y: area.t + area.h })
  usable.InflateRect(-INSET, -INSET)
  let nearest: { corner: GeomPoint; distance: number } | undefined
  for (const [name, [outX, outY, partX, partY]] of Object.entries(ANCHORS)) {
    const anchor = points[name as keyof typeof ANCHORS]
    if (!anchor) continue
    const corner = new GeomPoint(
      anchor.x + GAP * outX + width * partX,
      anchor.y + GAP * outY + height * partY,
    )
    const opposite = new GeomPoint(corner.x + width, corner.y + height)
    if (!usable.IsPtInside(corner) || !usable.IsPtInside(opposite)) continue
    const distance = Math.round(corner.MidPoint(opposite).distance(points.center))
    if (!nearest || distance < nearest.distance) nearest = { corner, distance }
  }
  return nearest?.corner
}
