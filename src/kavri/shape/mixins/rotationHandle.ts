import { HandleBehavior } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { getHandleTouchRadius } from '../../utility/Utility'
import type { DragHandleDef } from '../DragHandleDef'
import { kavri } from '../engine'
import type { _ShapeBase } from '../ShapeBase'

/** How far outside the shape the handle stands, in touch radii. */
const DISTANCE = 2.5

/** Outside the side with that index, given the middles of all four; as far on the screen at any zoom. */
export function rotationHandlePoint(middles: GeomPoint[], side: number): GeomPoint {
  const pixels = DISTANCE * getHandleTouchRadius()
  const point = middles[side].clone()
  point.offsetToward(middles[(side + 2) % 4], -pixels * kavri.diagramManager.getUserUnitsPerPixel())
  return point
}

export function rotationHandleDef(shape: _ShapeBase, ptUser: GeomPoint, suffix = 'rot'): DragHandleDef {
  return shape.createHandleDef(suffix, { index: -1, behavior: HandleBehavior.rotate, ptUser })
}
