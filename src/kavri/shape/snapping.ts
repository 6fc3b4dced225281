import type { GeomPoint } from '../utility/GeomPoint'
import { getSnapPixels } from '../utility/Utility'
import type { DragHandleDef } from './DragHandleDef'
import { kavri } from './engine'
import { movedBy } from './movedBy'
import type { DragOptions } from './types'

/** The point as the user means it: on a measurement point nearby, or else level with or above the anchor. */
export function snapTo(point: GeomPoint, anchor: GeomPoint): GeomPoint {
  const snapped = point.clone()
  kavri.diagramManager.snapToNearbyMeasurementPoint(snapped, anchor)
  snapped.SnapPoint(anchor)
  return snapped
}

/** Whether a user takes both points for one. */
export function isNearOnScreen(a: GeomPoint | undefined, b: GeomPoint | undefined): boolean {
  if (!a || !b) return false
  const { diagramManager } = kavri
  return diagramManager.userPtToDevicePt(a).distance(diagramManager.userPtToDevicePt(b)) < getSnapPixels()
}

/** One step of a drag: the handle, and how far it has come since the press. */
export interface HandleDrag {
  handle: DragHandleDef
  dx: number
  dy: number
  options: DragOptions
}

/** Where the drag takes a point. With `align` it also snaps to the axes through the anchor. */
export function dragPoint(
  point: GeomPoint,
  anchor: GeomPoint | undefined,
  { handle, dx, dy, options }: HandleDrag,
  align = true,
): GeomPoint {
  const target = movedBy(point, dx, dy)
  if (options.suppressHandleSnap || !anchor) return target
  kavri.diagramManager.snapToNearbyMeasurementPoint(target, anchor)
  return target.snapped || !align ? target : handle.dragSnapCorresponding(point, dx, dy, anchor)
}
