import { HandleBehavior } from '../../../tenum'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { DragHandleDef } from '../../DragHandleDef'
import { movedBy } from '../../movedBy'
import type { OffsetArc } from '.'
import { CURVE_START, pieceHandlePlaces } from './handles'

/** Inches. A smaller shift to the side is none. */
const SMALLEST_OFFSET = 1

const drags: Record<number, typeof dragStartPiece> = {
  [HandleBehavior.offsetArcPathStart]: dragStartPiece,
  [HandleBehavior.offsetArcPathStop]: dragStopPiece,
  [HandleBehavior.offsetArcPathTransition]: dragCrossing,
  [HandleBehavior.offsetArcTransitionRadius]: dragCurveEnd,
}

export function isOffsetArcHandle({ behavior }: DragHandleDef): boolean {
  return behavior !== undefined && behavior in drags
}

/** Changes the axis or a parameter of the shape, which is still as it was at the press. */
export function dragOffsetArc(shape: OffsetArc, handle: DragHandleDef, dx: number, dy: number): void {
  drags[handle.behavior!](shape, handle, dx, dy)
}

/** The start piece follows the pointer sideways, the other one stays: axis and offset share the move. */
function dragStartPiece(shape: OffsetArc, _handle: DragHandleDef, dx: number, dy: number): void {
  const offset = shape.getStopOffset()
  const { start } = pieceHandlePlaces(shape.getTransitionPercentFromStart())
  const move = sidewaysMove(shape.axisAgent.getGeomPolyArc(), start, -offset, dx, dy)
  const changed = roundOffset(offset - move / 2)
  shape.setStopOffset(changed)
  shape.axisAgent.offsetNormal(offset - changed)
}

function dragStopPiece(shape: OffsetArc, _handle: DragHandleDef, dx: number, dy: number): void {
  const offset = shape.getStopOffset()
  const { stop } = pieceHandlePlaces(shape.getTransitionPercentFromStart())
  const move = sidewaysMove(shape.axisAgent.getGeomPolyArc(), stop, offset, dx, dy)
  const changed = roundOffset(offset + move / 2)
  shape.setStopOffset(changed)
  shape.axisAgent.offsetNormal(changed - offset)
}

function roundOffset(offset: number): number {
  return Math.abs(offset) < SMALLEST_OFFSET ? 0 : offset
}

function dragCrossing(shape: OffsetArc, _handle: DragHandleDef, dx: number, dy: number): void {
  const crossing = shape.getTransitionPercentFromStart()
  shape.setTransitionPercentFromStart(dragAlongAxis(shape, crossing, dx, dy))
}

function dragCurveEnd(shape: OffsetArc, handle: DragHandleDef, dx: number, dy: number): void {
  const crossing = shape.getTransitionPercentFromStart()
  const side = handle.idHandle?.endsWith(CURVE_START) ? -1 : 1
  const end = crossing + side * shape.getCurveStartOffset()
  shape.setCurveStartOffset(side * (dragAlongAxis(shape, end, dx, dy) - crossing))
}

/** The fraction of the axis to which a drag takes the point at another fraction. */
function dragAlongAxis(shape: OffsetArc, fraction: number, dx: number, dy: number): number {
  const axis = shape.axisAgent
  const point = axis.getPointAtLength(axis.getLength() * fraction)
  return axis.getOffsetsToPoint(movedBy(point, dx, dy))?.fromStartPercent ?? fraction
}

/** How far a drag takes a point beside the axis, which is one line or arc, to the left. */
function sidewaysMove(axis: GeomPolyArc, fraction: number, normal: number, dx: number, dy: number): number {
  const [segment] = axis.arrSegments
  const from = axis.getAlignmentAtLength(axis.getLength() * fraction, normal)!.ptAlign
  const to = movedBy(from, dx, dy)
  if (segment.declaredClass === 'kavri.GeomLine')
    return segment.getOffsetsToPoint(to).normal - segment.getOffsetsToPoint(from).normal
  const growth = segment.center.distance(to) - segment.center.distance(from)
  return segment.sweepFlag ? -growth : growth
}
