import { kavri } from '../../../kavri'
import type { _PosnBase } from '../../../position'
import { HandleBehavior } from '../../../tenum'
import { arcOf } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { GeomVector } from '../../../utility/GeomVector'
import { toDegrees } from '../../../utility/UtilityMath'
import type { DragHandleDef } from '../../DragHandleDef'
import { dragPoint, type HandleDrag } from '../../snapping'
import type { DragOptions } from '../../types'
import { DrawnPath } from './drawing'
import { smoothSegments } from './smooth'
import {
  bendSegment,
  moveVertex,
  type PathItems,
  removeVertex,
  shiftVertex,
  splitSegmentAt,
  vertexAt,
} from './vertices'

/** Device pixels. A segment that is bent less stays straight. */
const FLAT = 3
/** Ends the id of a handle that bends a segment. */
const BEND = '-amp'

/** Changing a finished path by its handles and by commands on its segments. */
export abstract class EditedPath extends DrawnPath {
  /** One at each vertex and one in the middle of each segment. */
  override getDragHandleDefs(): DragHandleDef[] {
    const items = this.getItems()
    return items.flatMap((item, k) => {
      const point = vertexAt(items, k)
      const before = vertexAt(items, k - 1)
      if (!point || (item.type !== 'M' && !before)) return []
      const suffix = item.type === 'A' ? `${k}-2` : k
      const end = this.createHandleDef(suffix, {
        index: k,
        behavior: HandleBehavior.endPointDrag,
        ptUser: point,
      })
      if (!before || (item.type !== 'L' && item.type !== 'A')) return item.type === 'M' ? [end] : []
      const bend = this.createHandleDef(`${k}${BEND}`, {
        index: k,
        behavior: HandleBehavior.arcCurve,
        priority: k + 1,
        rotationDeg: 90 - toDegrees(before.AngleFromHorizontal(point)),
        ptUser: item.type === 'A' ? arcOf(before, item).getMidPoint() : before.MidPoint(point),
      })
      return [bend, end]
    })
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    if (start) this.setPosition(start)
    const drag = { handle, dx, dy, options }
    const k = handle.index ?? 0
    this.changeItems((items) => {
      if (handle.idHandle?.endsWith(BEND)) this.dragMiddle(items, k, drag)
      else this.dragVertex(items, k, drag)
    })
  }
  private dragMiddle(items: PathItems, k: number, { dx, dy, options }: HandleDrag): void {
    const { a, b, c, d } = this.getTransformMatrix().inverse()
    const pixels = options.suppressHandleSnap ? 0 : FLAT
    const flat = pixels * kavri.diagramManager.getUserUnitsPerPixel()
    bendSegment(items, k, a * dx + c * dy, b * dx + d * dy, flat)
  }
  /** The ends of a path also snap to the axes through their neighbour. */
  private dragVertex(items: PathItems, k: number, drag: HandleDrag): void {
    const vertex = vertexAt(items, k)
    const anchor = vertexAt(items, k === 0 ? 1 : k - 1)
    const isEnd = k === 0 || k === items.length - 1
    if (vertex) moveVertex(items, k, this.dragPoint(vertex, anchor, drag, isEnd))
  }
  /** Snaps where the user sees the point, not where the path data has it. */
  protected dragPoint(
    point: GeomPoint,
    anchor: GeomPoint | undefined,
    drag: HandleDrag,
    align: boolean,
  ): GeomPoint {
    const matrix = this.getTransformMatrix()
    const target = dragPoint(matrix.apply(point), anchor && matrix.apply(anchor), drag, align)
    return matrix.inverse().apply(target)
  }

  /** Removes a vertex; the last segment that is left stays. */
  deleteSegment(vertex: number): void {
    this.changeItems((items) => {
      if (items.length > 2) removeVertex(items, vertex)
    })
  }
  mergeSegment(vertex: number): void {
    this.deleteSegment(vertex)
  }
  splitSegment(segment: number): void {
    this.changeItems((items) => splitSegmentAt(items, segment + 1))
  }

  /** Moves the start of the segment that ends at vertex k. */
  offsetSegmentStart(k: number, { vx, vy }: GeomVector): void {
    this.changeItems((items) => shiftVertex(items, k - 1, vx, vy))
  }
  offsetSegmentStop(k: number, { vx, vy }: GeomVector): void {
    this.changeItems((items) => shiftVertex(items, k, vx, vy))
  }
  offsetSegment(k: number, vector: GeomVector): void {
    this.offsetSegmentStart(k, vector)
    this.offsetSegmentStop(k, vector)
  }

  smoothPath(): void {
    this.setPath(smoothSegments(this.getGeomSegments(), /z\s*$/i.test(this.getSvgPathData())))
  }

  /** Whether a click at the point hits the path as it is drawn, or comes within the tolerance. */
  proximityTest(point: GeomPoint, tolerance: number): boolean {
    const segments = this.readPath().arrSegments
    const width = Number.parseFloat(this.getEffectiveAttribute('stroke-width') ?? '') || 0
    const reach = Math.max(tolerance, width / 2)
    const beyondEnds = (this.getEffectiveAttribute('stroke-linecap') ?? 'butt') === 'butt' ? tolerance : reach
    return segments.some((segment, i) => {
      const { fromStartPercent, normal } = segment.getOffsetsToPoint(point)
      if (fromStartPercent < 0) return i === 0 && segment.ptStart.distance(point) < beyondEnds
      if (fromStartPercent > 1)
        return i === segments.length - 1 && segment.ptStop.distance(point) < beyondEnds
      return Math.abs(normal) < reach
    })
  }
}
