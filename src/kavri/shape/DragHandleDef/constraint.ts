import { GeomPoint } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { Matrix } from '../../utility/Matrix'
import { parseToGeomPoint } from '../../utility/Utility'
import { getGeomSegments } from '../../utility/UtilityGeom'
import { kavri } from '../engine'
import type { DragHandleFields, HandleRecord } from './fields'

/** The place on the path for a pointer at the point, at a rounded distance from the reference. */
export function constrain(path: GeomPolyArc, point: GeomPoint, handle: DragHandleFields): GeomPoint {
  const closest = path.getPointClosest(point) ?? point
  const reference = parseToGeomPoint(handle.ptRoundingRef)
  if (!handle.roundingFunction || !reference) return closest
  reference.offsetToward(closest, handle.roundingFunction(reference.distance(closest)))
  return reference
}

export function constraintPath(pathData: string): GeomPolyArc {
  return new GeomPolyArc(getGeomSegments(pathData))
}

/** The record of a handle that was dragged to the point: the outline shown with it turns with the path. */
export function moveRecord(record: HandleRecord, path: GeomPolyArc, pointer: GeomPoint, to: GeomPoint) {
  const reference = parseToGeomPoint(record.ptRef) ?? new GeomPoint(0, 0)
  const [atReference, atPointer] = path.getTangentsAtPoints([reference, pointer])
  const turn = atPointer === undefined ? undefined : atReference - atPointer
  const move = Matrix.translation(to.x - reference.x, to.y - reference.y)
  const placed = Matrix.rotation(-(turn ?? 0), to).multiply(move)
  return {
    ...record,
    ptHandle: to.toString(),
    handleRotation: turn ?? null,
    transform: kavri.diagramManager.viewportCTM.multiply(placed).toString(),
  }
}
