import type { PointLike } from '../../../utility/GeomPoint'
import type { GeomRect } from '../../../utility/GeomRect'

interface CropDrag {
  /** The crop rectangle at the press, and after the step before this one. */
  start: GeomRect
  previous: GeomRect
  /** The whole picture. */
  picture: GeomRect
  /** Two letters for the corner or side: "rt", "ml". */
  handle: string
  /** The drag since the press, in the picture's own coordinates. */
  drag: PointLike
  minimum: { width: number; height: number }
}

/** Moves the edges that the handle owns, within the picture; none across or too near to the opposite one. */
export function dragCropRect({ start, previous, picture, handle, drag, minimum }: CropDrag): GeomRect {
  const rect = start.clone()
  if (/r/.test(handle)) rect.right = Math.min(start.right + drag.x, picture.right)
  if (/l/.test(handle)) rect.left = Math.max(start.left + drag.x, picture.left)
  if (/t/.test(handle)) rect.top = Math.min(start.top + drag.y, picture.top)
  if (/b/.test(handle)) rect.bottom = Math.max(start.bottom + drag.y, picture.bottom)
  if (rect.Width() < minimum.width) {
    rect.left = previous.left
    rect.right = previous.right
  }
  if (rect.Height() < minimum.height) {
    rect.top = previous.top
    rect.bottom = previous.bottom
  }
  return rect
}
