/*
 * Works out the drag handles of an offset arc from its axis and stored parameters. Places are
 * fractions of the axis length, to which a distance to the side is added, so the handles follow a
 * straight or a curved axis alike. Each handle also carries the path along which it may be
 * dragged.
 */
import { HandleBehavior, type HandleBehaviorCode } from '../../../tenum'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { DragHandleDef } from '../../DragHandleDef'
import type { OffsetArc } from '.'

/** Suffixes of the handles where the curves begin and end. */
export const CURVE_START = '3-h'
const CURVE_STOP = '4-h'

/** Where along the axis the handles of the pieces stand, as fractions; they are moved to the pieces. */
export function pieceHandlePlaces(crossing: number): { start: number; stop: number } {
  // A crossing at 0.5 gives 0.125 and 0.875, a quarter of each piece's share in from the ends of
  // the axis.
  return { start: crossing / 4, stop: 1 - (1 - crossing) / 4 }
}

/** The handles that shift the path beside its axis. */
export function offsetArcHandles(shape: OffsetArc): DragHandleDef[] {
  const axis = shape.axisAgent.getGeomPolyArc()
  const length = axis.getLength()
  const crossing = shape.getTransitionPercentFromStart()
  const curve = shape.getCurveStartOffset()
  const offset = shape.getStopOffset()
  const place = pieceHandlePlaces(crossing)
  const axisData = axis.getSvgPathData()
  const drawnData = shape.getSvgPathData()
  const reach = farthestOffset(axis, shape.getTransitionLengthFactor())
  const { offsetArcPathTransition, offsetArcPathStart, offsetArcPathStop, offsetArcTransitionRadius } =
    HandleBehavior

  const handle = (
    suffix: string,
    behavior: HandleBehaviorCode,
    fraction: number,
    normal: number,
    fields: { priority?: number; dragConstraintPathData: string; turn?: number },
  ) => {
    const { turn, ...others } = fields
    const { ptAlign, rotateDeg } = axis.getAlignmentAtLength(length * fraction, normal)!
    return shape.createHandleDef(suffix, {
      index: 0,
      behavior,
      ptUser: ptAlign,
      rotationDeg: turn === undefined ? undefined : turn - rotateDeg,
      ...others,
    })
  }
  // A straight constraint through the axis, from the farthest offset on one side to the same on
  // the other.
  const across = (fraction: number) => ({
    turn: 90,
    dragConstraintPathData: [reach, -reach]
      .map((normal) => axis.getAlignmentAtLength(length * fraction, normal)!.ptAlign)
      .map((point, i) => `${i ? 'L' : 'M'}${point}`)
      .join(' '),
  })
  const alongPath = { priority: 10, dragConstraintPathData: drawnData }

  // Handles before the crossing take the negative offset and those after it the positive one, as
  // the path changes sides there. At offset zero the path has no crossing to drag, so that handle
  // is left out.
  return [
    ...(offset
      ? [handle('0-h', offsetArcPathTransition, crossing, 0, { turn: 0, dragConstraintPathData: axisData })]
      : []),
    handle('1-h', offsetArcPathStart, place.start, -offset, across(place.start)),
    handle(CURVE_START, offsetArcTransitionRadius, crossing - curve, -offset, alongPath),
    handle(CURVE_STOP, offsetArcTransitionRadius, crossing + curve, offset, alongPath),
    handle('2-h', offsetArcPathStop, place.stop, offset, across(place.stop)),
  ]
}

function farthestOffset(axis: GeomPolyArc, factor: number): number {
  const chord = axis.getPointStart()!.distance(axis.getPointStop()!)
  // A chord of 240 gives 60 with a factor of 1 and 30 with 2. A factor of zero or less counts as
  // 1, which avoids dividing by zero.
  return chord / 4 / (factor > 0 ? factor : 1)
}
