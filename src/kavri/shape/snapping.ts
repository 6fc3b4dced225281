import { kavri } from '../kavri'
import type { GeomPoint } from '../utility/GeomPoint'
import type { DragHandleDef } from './DragHandleDef'
import type { DragOptions } from './types'

/** The point as the user means it: on a measurement point nearby, or else level with or above the anchor. */
export function snapTo(point: GeomPoint, anchor: GeomPoint): GeomPoint {
  const snapped = point.clone()
  kavri.diagramManager.snapToNearbyMeasurementPoint(snapped, anchor)
  snapped.SnapPoint(anchor)
  return snapped
}

/** Where a drag of the handle takes a point. With `align` it snaps to the axes through the anchor too. */
export function dragPoint(
  point: GeomPoint,
  handle: DragHandleDef,
  dx: number,
  dy: number,
  anchor: GeomPoint | undefined,
  { suppressHandleSnap }: DragOptions,
  align = true,
): GeomPoint {
  const target = point.clone()
  target.offset(dx, dy)
  if (suppressHandleSnap || !anchor) return target
  kavri.diagramManager.snapToNearbyMeasurementPoint(target, anchor)
  return target.snapped || !align ? target : handle.dragSnapCorresponding(point, dx, dy, anchor)
}
