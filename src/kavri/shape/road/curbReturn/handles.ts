/*
 * Works out the three drag handles of a corner and the proportions that the middle one keeps. The
 * ends of the curve give the places of the handles, and the two sides give the paths they may run
 * along. proportionsOf is computed first, by the caller, and its result limits the middle handle.
 */
import type { Side } from '../../../streets/curbReturn/corner'
import { getProportionalDragConstraint, getSetbackRatios } from '../../../streets/curbReturn/drag'
import type { CurbReturnStripeRecord } from '../../../streets/records'
import { HandleBehavior } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { roundSceneDistance } from '../../../utility/Measurement'
import type { DragHandleFields } from '../../DragHandleDef'
import type { Proportions } from './position'

/** Index of the handle that drags both setbacks; those before it drag one each. */
export const MIDDLE = 2

/** A handle at each end of the curb line, and one between them. */
export function handlesOf(
  apex: GeomPoint,
  ends: readonly GeomPoint[],
  sides: readonly Side[],
  proportions?: Proportions,
): DragHandleFields[] {
  const behavior = HandleBehavior.endPointDrag
  // The record's own constraint comes first; without one the handle may run along the whole
  // border.
  const rooms = sides.map(({ record, path }) => record.pathConstraint || path.getSvgPathData())
  const handles = ends.map((ptUser, index): DragHandleFields => {
    const dragConstraintPathData = rooms[index]
    const handle = { index, behavior, priority: 1, ptUser, dragConstraintPathData }
    // A path of no length leaves no distances to choose from, so its handle gets no rounding.
    if (!readPolyArc(dragConstraintPathData).getLength()) return handle
    return { ...handle, roundingFunction: roundSceneDistance, ptRoundingRef: String(apex) }
  })
  const ptUser = ends[0].MidPoint(ends[1])
  // Without proportions the middle handle is still made, but with no path to hold it.
  const dragConstraintPathData = proportions && middleRoom(apex, rooms, proportions)
  return [...handles, { index: MIDDLE, behavior, priority: 0, ptUser, dragConstraintPathData }]
}

function middleRoom(apex: GeomPoint, rooms: readonly string[], proportions: Proportions): string {
  const { ptDragProportional, setbackRatioStripe0, setbackRatioStripe1 } = proportions
  const ratios = [setbackRatioStripe0, setbackRatioStripe1] as const
  return getProportionalDragConstraint(apex, ptDragProportional, rooms.map(readPolyArc), ratios)
}

export function proportionsOf(
  apex: GeomPoint | undefined,
  ends: readonly GeomPoint[] | undefined,
  records: readonly CurbReturnStripeRecord[],
): Proportions | undefined {
  if (!apex || !ends || records.length !== 2) return undefined
  // With an apex at 144,144 and ends at 204,144 and 144,204 the middle is 174,174, about 42.4
  // away; that distance is set against the setbacks.
  const ptDragProportional = ends[0].MidPoint(ends[1])
  const ratios = getSetbackRatios(records, apex.distance(ptDragProportional))
  return ratios && { ptDragProportional, setbackRatioStripe0: ratios[0], setbackRatioStripe1: ratios[1] }
}
