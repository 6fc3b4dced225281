import { HandleBehavior, Limits } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import {
  type Counter,
  dragEdge,
  edgeMiddles,
  recenterSegment,
  segmentsOf,
  sidesOf,
  snapDirection,
  stretchSegment,
} from '../../../walls/counterTop'
import { directionOf, moved } from '../../../walls/lines'
import { DragHandleDef, type DragHandleFields } from '../../DragHandleDef'
import { dragPoint, type HandleDrag } from '../../snapping'
import type { CounterTop } from '.'

const { endPointDrag, borderWidthPos, borderWidthNeg, segmentStretchStart, segmentStretchStop } =
  HandleBehavior

/** Inches from the middle of a segment up to which it can be stretched in one drag. */
const STRETCH = 1000

/** At the vertices, on both edges of each segment, and where segments meet. */
export function counterHandles(shape: CounterTop): DragHandleDef[] {
  const counter = shape.getCounter()
  const matrix = shape.getTransformMatrix()
  const segments = segmentsOf(counter)
  const vertices = counter.points.map((point, index) =>
    shape.createHandleDef(index, { index, behavior: endPointDrag, ptUser: matrix.apply(point) }),
  )
  const ofSegments = segments.flatMap((segment, index) => {
    const handle = (suffix: string, at: GeomPoint, turn: number, way: GeomPoint[], own: DragHandleFields) =>
      new DragHandleDef({
        idShape: shape.getId(),
        idHandle: `${shape.getId()}-s${index}-${suffix}`,
        index,
        ptUser: matrix.apply(at),
        rotationDeg: turn - directionOf(segment) - shape.getRotation(),
        dragConstraintPathData: `M${way.map((point) => matrix.apply(point).toString(true)).join(' L')}`,
        ...own,
      })
    const { pos, neg } = edgeMiddles(counter, index)
    const widths = (from: GeomPoint, side: number) =>
      [Limits.minCounterWidth, Limits.maxCounterWidth].map((width) =>
        segment.pointOffsetNormal(from, side * width),
      )
    const handles = [
      handle('w1', pos, 90, widths(neg, 1), { behavior: borderWidthPos, priority: 1 }),
      handle('w2', neg, 270, widths(pos, -1), { behavior: borderWidthNeg, priority: 1 }),
    ]
    const length = segment.getLength()
    const stretch = (side: -1 | 1) => {
      const neighbour = sidesOf(counter, index + side)
      const fromMiddle = (length - neighbour.pos - neighbour.neg) / 2
      const [at, ...way] = [fromMiddle, Math.min(0, fromMiddle), STRETCH].map((distance) =>
        segment.getPointAtLength(length / 2 + side * distance),
      )
      return side < 0
        ? handle('s1', at, 0, way, { behavior: segmentStretchStart, priority: 2 })
        : handle('s2', at, 180, way, { behavior: segmentStretchStop, priority: 3 })
    }
    if (index > 0) handles.push(stretch(-1))
    if (index < segments.length - 1) handles.push(stretch(1))
    return handles
  })
  return [...vertices, ...ofSegments]
}

/** What the drag makes of the counter top as it was at the press. */
export function draggedCounter(shape: CounterTop, drag: HandleDrag): Counter {
  const counter = shape.getCounter()
  const { behavior, index = 0 } = drag.handle
  if (behavior === endPointDrag)
    return { ...counter, points: counter.points.with(index, dragVertex(shape, drag)) }
  const offset = shape.getNormalizedOffset(drag.dx, drag.dy)
  if (behavior === segmentStretchStart || behavior === segmentStretchStop)
    return stretchSegment(counter, index, behavior === segmentStretchStart, offset)
  const widened = dragEdge(counter, index, behavior === borderWidthPos ? 'pos' : 'neg', offset)
  return drag.options.bFinal ? recenterSegment(widened, index) : widened
}

/** The two ends turn in steps. */
function dragVertex(shape: CounterTop, drag: HandleDrag): GeomPoint {
  const { points } = shape.getCounter()
  const { index = 0 } = drag.handle
  const inward = index === 0 ? 1 : -1
  const [vertex, neighbour, next] = [0, 1, 2].map((steps) => points[index + steps * inward])
  const isEnd = index === 0 || index === points.length - 1
  if (isEnd && neighbour && !drag.options.suppressHandleSnap)
    return snapDirection(moved(vertex, shape.getNormalizedOffset(drag.dx, drag.dy)), neighbour, next)
  const matrix = shape.getTransformMatrix()
  return shape.getNormalizedPoint(
    dragPoint(matrix.apply(vertex), neighbour && matrix.apply(neighbour), drag, false),
  )
}
