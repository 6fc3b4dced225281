/*
 * Keeps a straight line in the x1, y1, x2 and y2 attributes of its node, with no second copy of
 * the geometry in the class. Reading the path, the position record, turning and dragging go
 * through the getters and setters of the two ends, so a change written by one method is what the
 * next one reads. Loading the module also registers the class for line elements.
 */
import { type _PosnBase, PosnLine } from '../../../position'
import { HandleBehavior } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { GeomLine } from '../../../utility/GeomLine'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { AffineMatrix } from '../../../utility/Matrix'
import { registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { readNumber, writeAttributes } from '../../elements'
import { PathCore } from '../../pathCore'
import { segmentMenuItem } from '../../segmentMenu'
import { dragPoint, snapTo } from '../../snapping'
import type { ActionButtonDefs, Dimensions, DragOptions, MenuItem } from '../../types'
import { createSegment } from './create'

/** A straight line between two points. */
export class Line extends PathCore {
  override propertyUI = 'LinePropertyUI'

  override getPointStart(): GeomPoint {
    return new GeomPoint(readNumber(this.node, 'x1'), readNumber(this.node, 'y1'))
  }
  override getPointStop(): GeomPoint {
    return new GeomPoint(readNumber(this.node, 'x2'), readNumber(this.node, 'y2'))
  }
  setPointStart({ x, y }: PointLike): void {
    writeAttributes(this.node, { x1: x, y1: y })
  }
  setPointStop({ x, y }: PointLike): void {
    writeAttributes(this.node, { x2: x, y2: y })
  }
  protected override readPath(): GeomPolyArc {
    return new GeomPolyArc([new GeomLine(this.getPointStart(), this.getPointStop())])
  }
  override setPath([segment]: readonly GeomSegment[]): void {
    // An empty path leaves the line as it was. Of a longer path the first segment alone counts,
    // and of that just its two ends.
    if (!segment) return
    this.setPointStart(segment.ptStart)
    this.setPointStop(segment.ptStop)
  }
  protected override createPart([{ ptStart, ptStop }]: readonly GeomSegment[], role?: string | null) {
    return createSegment(ptStart, ptStop, role, this.getAgentName())
  }

  /** Moves the stop along the line. */
  setLength(length: number): void {
    const [line] = this.readPath().arrSegments
    // A line of length zero has no direction to go along, so it stays as it is. From 0,0 to 0,4, a
    // length of 10 puts the stop at 0,10.
    if (line.getLength()) this.setPointStop(line.getPointAtLength(length))
  }
  override getDimensions(): Dimensions {
    return { length: [() => this.getLength(), (length) => this.setLength(length)] }
  }

  override newShapeDrawTo(_ptStart: GeomPoint, pt: GeomPoint): void {
    // The start comes from the node, not from the first argument. With it at 10,10, a pointer at
    // 110,12 snaps to 110,10; a pointer that ends up on the start is dropped and the former stop
    // remains.
    const start = this.getPointStart()
    const stop = snapTo(pt, start)
    if (stop.isNotEqual(start)) this.setPointStop(stop)
  }

  override getPosition(): PosnLine {
    return new PosnLine({ ptStart: this.getPointStart(), ptStop: this.getPointStop() })
  }
  override setPosition(record: _PosnBase): void {
    // The cast checks nothing: the record has to carry both ends.
    const { ptStart, ptStop } = record as PosnLine
    this.setPointStart(ptStart)
    this.setPointStop(ptStop)
  }
  override offset(dx: number, dy: number): void {
    this.changePath((path) => path.offset(dx, dy))
  }
  override rotate(angleDeg: number, ptPivot = this.getMidPoint()): void {
    // Both ends are read before either is written, and the default pivot is worked out once on
    // entry, so the two turn about the same point. rotateDeg changes the points in place.
    const [start, stop] = [this.getPointStart(), this.getPointStop()]
    start.rotateDeg(angleDeg, ptPivot)
    stop.rotateDeg(angleDeg, ptPivot)
    this.setPointStart(start)
    this.setPointStop(stop)
  }
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const copy = this.clone()
    // The geometry comes from this line and the result goes to the copy alone.
    const [line] = this.getGeomSegments()
    const { ptStart, ptStop } = line.cloneTransformed(matrix)
    writeAttributes(copy, { x1: ptStart.x, y1: ptStart.y, x2: ptStop.x, y2: ptStop.y })
    return copy
  }

  override getSelectionMarksShape(): SVGElement {
    return this.clone()
  }
  override getActionButtonDefs(): ActionButtonDefs {
    const [start, stop, middle] = [this.getPointStart(), this.getPointStop(), this.getMidPoint()]
    // The start takes the top corner on its own side: from 5,5 to -5,5 the stop is further left,
    // so the start gets the right one. A vertical line uses the left one.
    return { [stop.x < start.x ? 'tr' : 'tl']: start, br: stop, mr: middle, ml: middle }
  }

  override getDragHandleDefs(): DragHandleDef[] {
    return [this.getPointStart(), this.getPointStop()].map((ptUser, i) =>
      this.createHandleDef(i + 1, { index: i + 1, behavior: HandleBehavior.endPointDrag, ptUser }),
    )
  }
  /** An end that would meet the other one stays where the last step put it. */
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    // With a record, each step counts from the recorded ends, so the moves of successive calls do
    // not add up. Without one, the present ends serve.
    const { ptStart, ptStop } = (start as PosnLine | undefined) ?? this.getPosition()
    const [dragged, fixed] = handle.index === 1 ? [ptStart, ptStop] : [ptStop, ptStart]
    const target = dragPoint(dragged, fixed, { handle, dx, dy, options })
    if (target.isEqual(fixed)) return
    if (handle.index === 1) this.setPointStart(target)
    else this.setPointStop(target)
  }

  override addCustomSegmentMenus(items: MenuItem[]): void {
    items.push(segmentMenuItem('segmentSplit'))
  }
}

registerShape('line', Line)
