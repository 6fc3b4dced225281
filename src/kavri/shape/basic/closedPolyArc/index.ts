import { type _PosnBase, PosnClosedPolyArc } from '../../../position'
import { agentName, type FlipType, flipType, svgAttr, TransparentColor } from '../../../tenum'
import type { GeomAlign } from '../../../utility/GeomAlign'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { itemsOf } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { GeomRect } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { normalizeAngleDeg, snapToAxis, toDegrees } from '../../../utility/UtilityMath'
import { agentOf, registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { rotationDimension } from '../../dimensions'
import { compose } from '../../mixin'
import { _MixinTransformRotate } from '../../mixins/_MixinTransformRotate'
import { turnByDrag } from '../../mixins/rectHandles'
import { rotationHandleDef, rotationHandlePoint } from '../../mixins/rotationHandle'
import { movedBy } from '../../movedBy'
import { segmentMenuItem } from '../../segmentMenu'
import { isNearOnScreen } from '../../snapping'
import { createWrapper } from '../../symbol/cluster/create'
import type { ActionButtonDefs, Dimensions, DragOptions, DrawEvent, DrawResult, MenuItem } from '../../types'
import { bearsText, readableRotation } from '../closed/outline'
import { PolyArc } from '../polyArc'
import { lineTo, moveVertex, type PathItems, removeVertex, vertexAt } from '../polyArc/vertices'

/** Ends the id of the handle that moves the vertex where the loop closes. */
const CLOSING = '-flpd'
/** Ends the id of the rotation handle. */
const ROTATION = '-rot'
/** Inches. Points that differ by less are the same. */
const ROUNDING = 1e-6
/** Index of the side that carries the rotation handle: the right one. */
const RIGHT = 2

/**
 * A loop of lines and arcs. Its path ends with a line back to the start and lies in a frame of its own,
 * which the transform turns about the origin.
 */
export class ClosedPolyArc extends compose(PolyArc, _MixinTransformRotate) {
  override propertyUI = 'ClosedShapePropertyUI'

  override getPropertyUI(): string {
    return this.propertyUI
  }
  override getPrimaryColor(): string | undefined {
    return this.getFillColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    this.setFillColor(color)
  }
  override canConvertToStreet(): boolean {
    return true
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override wrap(): SVGElement {
    return createWrapper(this.node)
  }

  /** As the user sees it, and closed. */
  override getSvgPathData(): string {
    const matrix = this.getTransformMatrix()
    const path = new GeomPolyArc()
    path.arrSegments = this.readPath().arrSegments.map((segment) => segment.cloneTransformed(matrix))
    return `${path.getSvgPathData()} Z`
  }
  override setPath(segments: readonly GeomSegment[]): void {
    if (segments.length) this.setItems([...itemsOf(segments), { type: 'Z' }])
  }
  /** Beyond the end the loop goes on from its start. */
  override getAlignmentAtLength(distance: number, normal = 0): GeomAlign | undefined {
    const length = this.getLength()
    return super.getAlignmentAtLength(length && distance > length ? distance % length : distance, normal)
  }

  override setTransformRotationValue(angleDeg: number): void {
    if (normalizeAngleDeg(angleDeg)) super.setTransformRotationValue(angleDeg)
    else this.node.removeAttribute(svgAttr.transform)
  }
  override getPosition(): PosnClosedPolyArc {
    return new PosnClosedPolyArc({ ...super.getPosition(), rotation: this.getRotation() })
  }
  override setPosition(record: _PosnBase): void {
    super.setPosition(record)
    const { rotation } = record as PosnClosedPolyArc
    if (rotation !== this.getRotation()) this.setTransformRotationValue(rotation)
  }
  override getCenter(): GeomPoint {
    return this.getTransformMatrix().apply(this.getBoxCenter())
  }
  override offset(dx: number, dy: number): void {
    const move = this.toFrame(dx, dy)
    super.offset(move.x, move.y)
  }
  /** A displacement as the path data has it. */
  private toFrame(dx: number, dy: number): GeomPoint {
    const move = new GeomPoint(dx, dy)
    move.rotateDeg(-this.getRotation(), { x: 0, y: 0 })
    return move
  }

  override flip(kind: FlipType): void {
    const center = this.getCenter()
    const rotation = this.getRotation()
    const pivot = this.getBoxCenter()
    this.rotatePoints(rotation, pivot)
    if (kind === flipType.horizontal) this.flipHorizontal(pivot.x)
    else this.flipVertical(pivot.y)
    this.rotatePoints(-rotation, pivot)
    this.centerShapeAt(center)
  }
  /** Moves every segment away from the centre. */
  inflate(distance: number): void {
    const center = this.getBoxCenter()
    this.changePath((path) => path.inflate(center, distance))
  }
  override getDimensions(): Dimensions {
    return rotationDimension(this)
  }

  /** What the matrix turns goes into the rotation, the rest into the path. */
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const combined = Matrix.from(matrix).multiply(this.getTransformMatrix())
    const [topLeft, , , topRight] = this.getBox().getTransformedVertices(combined)
    const rotation = bearsText(this)
      ? readableRotation(matrix, this.getRotation())
      : toDegrees(topLeft.AngleFromHorizontal(topRight))
    const layout = Matrix.rotation(-rotation).multiply(combined)
    const copy = this.clone()
    const agent = agentOf(copy, ClosedPolyArc)
    agent.setPath(this.readPath().arrSegments.map((segment) => segment.cloneTransformed(layout)))
    agent.setTransformRotationValue(rotation)
    return copy
  }
  private getBox(): GeomRect {
    return new GeomRect(this.getUntransformedBoundingBox())
  }

  override getSelectionMarksShape(): SVGElement {
    const marks = this.cloneShape()
    marks.setAttribute(svgAttr.fill, 'none')
    return marks
  }
  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const { center, ...anchors } = this.getPerimeterPlacementPoints() ?? {}
    return center && anchors
  }

  override drawOnMouseMove(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    this.node.setAttribute(svgAttr.fill, 'none')
    return super.drawOnMouseMove(ptStart, event)
  }
  override drawOnMouseDown(event: DrawEvent): DrawResult {
    this.node.setAttribute(svgAttr.fill, TransparentColor)
    return super.drawOnMouseDown(event)
  }
  /** Closes the loop, which then shows the fill of its wrapper. */
  protected override completePath(): void {
    this.changeItems((items) => {
      // Whoever ends on the start has drawn the closing line already.
      if (items.length > 3 && isNearOnScreen(vertexAt(items, items.length - 1), vertexAt(items, 0)))
        items.pop()
      items.push(lineTo(vertexAt(items, 0)!), { type: 'Z' })
    })
    this.node.removeAttribute(svgAttr.fill)
  }

  /** The start shares its handle with the end of the closing segment. */
  override getDragHandleDefs(): DragHandleDef[] {
    const matrix = this.getTransformMatrix()
    const handles = super.getDragHandleDefs().slice(1)
    for (const handle of handles) {
      handle.ptUser?.transform(matrix)
      if (handle.rotationDeg !== undefined) handle.rotationDeg -= this.getRotation()
    }
    const closing = handles.at(-1)
    if (closing) closing.idHandle = this._getHandleId(`${handles.length - 1}${CLOSING}`)
    return [...handles, rotationHandleDef(this, this.getRotationHandlePoint(), ROTATION)]
  }
  private getRotationHandlePoint(): GeomPoint {
    const middles = this.getBox().getTransformedSegmentMidPoints(this.getTransformMatrix())
    return rotationHandlePoint(middles, RIGHT)
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    if (start) this.setPosition(start)
    if (handle.idHandle?.endsWith(ROTATION)) this.dragRotation(dx, dy, options)
    else if (handle.idHandle?.endsWith(CLOSING)) this.dragClosingVertex(handle, dx, dy, options)
    else super.dragHandle(undefined, handle, dx, dy, options)
  }
  private dragRotation(dx: number, dy: number, { suppressHandleSnap }: DragOptions): void {
    const handle = this.getRotationHandlePoint()
    const rotation = this.getRotation() + turnByDrag(this.getCenter(), handle, movedBy(handle, dx, dy))
    this.setRotation(suppressHandleSnap ? rotation : snapToAxis(rotation))
  }
  /** Moves the start and the end of the loop together, aligned with one of their neighbours. */
  private dragClosingVertex(handle: DragHandleDef, dx: number, dy: number, options: DragOptions): void {
    const drag = { handle, dx, dy, options }
    this.changeItems((items) => {
      const last = handle.index ?? 0
      const vertex = vertexAt(items, last)
      if (!vertex) return
      const exact = this.dragPoint(vertex, undefined, drag, false)
      const targets = [last - 1, 1].map((k) => this.dragPoint(vertex, vertexAt(items, k), drag, true))
      const target = targets.find((point) => point.distance(exact) > ROUNDING) ?? exact
      moveVertex(items, last, target)
      moveVertex(items, 0, target)
    })
  }

  /** A loop of three segments keeps them. Without its start, it closes at the next vertex. */
  override mergeSegment(vertex: number): void {
    this.changeItems((items) => {
      closeLoop(items)
      if (items.length <= 5) return
      const closing = items.length - 2
      const isStart = vertex === 0 || vertex === closing
      if (isStart) moveVertex(items, closing, vertexAt(items, 1)!)
      removeVertex(items, isStart ? 0 : vertex)
    })
  }

  override addCustomSegmentMenus(items: MenuItem[], point: GeomPoint): void {
    const { arrSegments } = this.readPath()
    if (arrSegments.length > 3) items.push(segmentMenuItem('segmentMerge', this.getNearestVertex(point)))
    items.push(segmentMenuItem('segmentSplit', this.getIndexOfSegmentClosestToPt(arrSegments, point)))
    if (arrSegments.length > 1) items.push(segmentMenuItem('smoothPath'))
  }
}

/** Files may leave out the line back to the start, or the mark after it. */
function closeLoop(items: PathItems): void {
  if (items.at(-1)?.type === 'Z') items.pop()
  const [start, stop] = [vertexAt(items, 0), vertexAt(items, items.length - 1)]
  if (start && stop && start.distance(stop) > ROUNDING) items.push(lineTo(start))
  items.push({ type: 'Z' })
}

registerShape(agentName.closedPolyArc, ClosedPolyArc)
