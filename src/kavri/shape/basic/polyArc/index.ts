import { type _PosnBase, PosnPath } from '../../../position'
import { agentName, DrawStatus, HandleBehavior, svgAttr } from '../../../tenum'
import { Compatibility } from '../../../utility/Compatibility'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { arcOf, itemsOf, readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { BoxLike } from '../../../utility/GeomRect'
import type { AffineMatrix } from '../../../utility/Matrix'
import { readPath, writePath } from '../../../utility/pathData'
import { toDegrees } from '../../../utility/UtilityMath'
import { createSvgElement, getTopLevelShape } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { boxOf } from '../../base/box'
import type { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { PathCore } from '../../pathCore'
import { segmentMenuItem } from '../../segmentMenu'
import { dragPoint, type HandleDrag, isNearOnScreen, snapTo } from '../../snapping'
import type { ActionButtonDefs, Dimensions, DragOptions, DrawEvent, DrawResult, MenuItem } from '../../types'
import * as arcSize from './arcSize'
import { createPolyArcOf } from './create'
import { smoothSegments } from './smooth'
import {
  arcTo,
  bendSegment,
  lineTo,
  mapPoints,
  moveVertex,
  type PathItems,
  removeVertex,
  shiftVertex,
  splitSegmentAt,
  vertexAt,
} from './vertices'

/** Device pixels. While a press is held, a vertex is set whenever the pointer is farther than this. */
const FREEHAND_STEP = 50
/** Inches. Shorter arcs are drawn as lines. */
const SHORTEST_ARC = 10
const RIGHT_BUTTON = 2

/** Device pixels. A segment that is bent less stays straight. */
const FLAT = 3
/** Ends the id of a handle that bends a segment. */
const BEND = '-amp'

/** An open path of lines and arcs. */
export class PolyArc extends PathCore {
  declare drawAsLine?: boolean
  declare drawAsArc?: boolean
  override propertyUI = 'ArcPropertyUI'

  // ── A path element: its data as items, and what moves it as a whole.

  /** The text of the path, with every digit. */
  override getSvgPathData(): string {
    return this.node.getAttribute(svgAttr.d) ?? ''
  }
  setSvgPathData(pathData: string): void {
    this.node.setAttribute(svgAttr.d, pathData)
  }
  protected override readPath(): GeomPolyArc {
    return readPolyArc(this.node.getAttribute(svgAttr.d) ?? '')
  }
  /** A list that may be changed and given back to `setItems`. */
  protected getItems(): PathItems {
    return [...readPath(this.node.getAttribute(svgAttr.d) ?? '')]
  }
  protected setItems(items: PathItems): void {
    this.setSvgPathData(writePath(items))
  }
  protected changeItems(change: (items: PathItems) => void): void {
    const items = this.getItems()
    change(items)
    this.setItems(items)
  }

  override setPath(segments: readonly GeomSegment[]): void {
    if (segments.length) this.setItems(itemsOf(segments))
  }
  protected override createPart(segments: readonly GeomSegment[], role?: string | null): SVGElement {
    return createPolyArcOf(segments, role)
  }

  /** Only files bring them. */
  private hasCurves(): boolean {
    return /[QTCS]/i.test(this.node.getAttribute(svgAttr.d) ?? '')
  }
  /** Curves can't be cut: they are shown whole. */
  override copyTrimmedShape(
    startTrim: number,
    endTrim: number,
    role?: string | null,
  ): SVGElement | undefined {
    if (!this.hasCurves()) return super.copyTrimmedShape(startTrim, endTrim, role)
    const copy = createSvgElement('path', role, agentName.polyArc)
    writeAttributes(copy, { [svgAttr.d]: this.getSvgPathData(), [svgAttr.fill]: 'none' })
    return copy
  }

  override getPointStart(): GeomPoint | null {
    return vertexAt(this.getItems(), 0) ?? null
  }
  override getPointStop(): GeomPoint | null {
    const items = this.getItems()
    return vertexAt(items, items.length - 1) ?? vertexAt(items, 0) ?? null
  }
  setPointStart(point: PointLike): void {
    this.changeItems((items) => placeVertex(items, 0, point))
  }
  setPointStop(point: PointLike): void {
    this.changeItems((items) => placeVertex(items, items.length - 1, point))
  }

  /** While only the start is drawn, the box is that point. Of curves only the page knows it. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const ofCurves = this.hasCurves() && boxOf(this.node)
    if (ofCurves) return ofCurves
    const start = this.getPointStart()
    return (
      super.getUntransformedBoundingBox() ??
      (start ? { x: start.x, y: start.y, width: 0, height: 0 } : undefined)
    )
  }

  override getPosition(): PosnPath {
    return new PosnPath({ pathData: this.node.getAttribute(svgAttr.d) ?? '' })
  }
  override setPosition(record: _PosnBase): void {
    this.setSvgPathData((record as PosnPath).pathData)
  }

  override offset(dx: number, dy: number): void {
    this.changeItems((items) => {
      for (const k of items.keys()) shiftVertex(items, k, dx, dy)
    })
  }
  override rotate(angleDeg: number, ptPivot?: GeomPoint): void {
    this.rotatePoints(angleDeg, ptPivot)
  }
  /** Turns the path itself; without a pivot, about the centre of its box. */
  rotatePoints(angleDeg: number, ptPivot?: PointLike): void {
    const center = ptPivot ?? this.getBoxCenter()
    const turn = ({ x, y }: PointLike) => {
      const point = new GeomPoint(x, y)
      point.rotateDeg(angleDeg, center)
      return point
    }
    this.setItems(this.getItems().map((item) => mapPoints(item, turn)))
  }
  /** In the coordinates of the path data. */
  protected getBoxCenter(): GeomPoint {
    return this.readPath().getBoundingBox()?.Center() ?? this.getBoundingBoxCenter()
  }

  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const copy = this.clone()
    const segments = this.readPath().arrSegments.map((segment) => segment.cloneTransformed(matrix))
    agentOf(copy, PolyArc).setPath(segments)
    return copy
  }
  override getSelectionMarksShape(): SVGElement {
    return this.cloneShape()
  }

  // ── Drawing a path vertex by vertex. Its last vertex follows the pointer until a press fixes it.
  // With one of the flags the path is a single segment, drawn by one drag.

  private isOneSegmentDrawing(): boolean {
    return !!(this.drawAsLine || this.drawAsArc)
  }

  override drawOnMouseMove(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    if (this.isOneSegmentDrawing()) return super.drawOnMouseMove(ptStart, event)
    this.changeItems((items) => {
      for (const point of passedPoints(event)) {
        if (items.length === 1) items.push(lineTo(point))
        else this.drawLastVertexTo(items, point, event)
      }
    })
    return DrawStatus.CONTINUE
  }
  private drawLastVertexTo(items: PathItems, point: GeomPoint, event: DrawEvent): void {
    const before = vertexAt(items, items.length - 2)
    if (!before) return
    const snapped = snapTo(point, before)
    const target = snapped.isEqual(before) ? point : snapped
    items[items.length - 1] = lineTo(target)
    const far = FREEHAND_STEP * kavri.diagramManager.getUserUnitsPerPixel()
    if (isPressed(event) && target.distance(before) > far && this.canDrawFreehand())
      items.push(lineTo(target))
  }
  private canDrawFreehand(): boolean {
    return agentOf(getTopLevelShape(this.node) ?? this.node).canDrawContinuous()
  }

  override drawOnMouseDown(event: DrawEvent): DrawResult {
    if (this.isOneSegmentDrawing()) return super.drawOnMouseDown(event)
    const items = this.getItems()
    const isRepeated = this.isRepeated(event)
    const isLast = items.length > 2 && event.button === RIGHT_BUTTON
    if (!isRepeated) this.setItems([...items, lineTo(event.kavriUserPt)])
    return (isRepeated || isLast) && this.drawFinish() ? DrawStatus.COMPLETE : DrawStatus.CONTINUE
  }
  /** Whether the press is on the vertex that was set last. */
  isRepeated({ kavriUserPt, isRepeated = false }: DrawEvent): boolean {
    const items = this.getItems()
    return isRepeated || isNearOnScreen(kavriUserPt, vertexAt(items, items.length - 2))
  }

  override drawOnMouseUp(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    if (this.isOneSegmentDrawing()) {
      const result = super.drawOnMouseUp(ptStart, event)
      if (result === DrawStatus.COMPLETE) {
        this.drawAsLine = undefined
        this.drawAsArc = undefined
      }
      return result
    }
    return Compatibility.isTouch(event) ? this.endAtFinger() : DrawStatus.CONTINUE
  }
  /** The vertex that followed the finger stays, unless it stands on the one before; a tap draws nothing. */
  private endAtFinger(): DrawResult {
    const items = this.getItems()
    const last = vertexAt(items, items.length - 1)!
    if (!this.isRepeated({ kavriUserPt: last })) this.setItems([...items, lineTo(last)])
    return this.drawFinish() ? DrawStatus.COMPLETE : DrawStatus.CANCEL
  }

  /** Runs when free drawing ends. */
  protected completePath(): void {}

  /** Takes back the vertex that was set last; without one, the whole drawing. */
  override drawDelete(): DrawResult {
    const items = this.getItems()
    if (items.length <= 2) return DrawStatus.CANCEL
    items.pop()
    items.push(lineTo(vertexAt([items.pop()!], 0)!))
    this.setItems(items)
    return DrawStatus.CONTINUE
  }

  override drawUndo(): DrawResult {
    return this.drawDelete()
  }
  override drawFinish(): boolean {
    const items = this.getItems().slice(0, -1)
    if (this.isOneSegmentDrawing() || items.length < 2) return false
    this.setItems(items)
    this.completePath()
    return true
  }

  override newShapeDrawTo(ptStart: GeomPoint, pt: GeomPoint): void {
    if (!this.isOneSegmentDrawing()) return
    const position = this.getPosition()
    const anchor = this.getPointStart() ?? ptStart
    const target = snapTo(pt, anchor)
    if (target.isEqual(anchor)) return
    const r = ptStart.distance(target)
    const straight = this.drawAsLine || r <= SHORTEST_ARC
    const segment = straight ? lineTo(target) : arcTo(target, { r, largeArcFlag: false, sweepFlag: false })
    this.setItems([...this.getItems().slice(0, 1), segment])
    if (!this.checkConstraints()) this.setPosition(position)
  }

  // ── Changing a finished path by its handles and by commands on its segments.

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

  // ── What the editor asks of it.

  /** Only a single segment has properties. */
  override getPropertyUI(): string | undefined {
    return arcSize.isOneSegment(this.getItems()) ? this.propertyUI : undefined
  }

  /** A path of several lines is straight too: it has no arcs. */
  isStraight(): boolean {
    return this.readPath().arrSegments.every((segment) => segment.declaredClass === 'kavri.GeomLine')
  }
  /** Of a path that is one arc. */
  getCircleCenter(): GeomPoint | undefined {
    const [segment, another] = this.readPath().arrSegments
    return !another && segment?.declaredClass === 'kavri.GeomArc' ? segment.getCircleCenter() : undefined
  }

  getChord(): number | undefined {
    return this.readSize(arcSize.getChord)
  }
  setChord(chord: number): void {
    this.changeSize((items) => arcSize.setChord(items, chord))
  }
  getMiddleOrdinate(): number | undefined {
    return this.readSize(arcSize.getMiddleOrdinate)
  }
  setMiddleOrdinate(ordinate: number): void {
    this.changeSize((items) => arcSize.setMiddleOrdinate(items, ordinate))
  }
  getRadius(): number | undefined {
    return this.readSize(arcSize.getRadius)
  }
  setRadius(radius: number): void {
    this.changeSize((items) => arcSize.setRadius(items, radius))
  }
  private readSize(read: (items: PathItems) => number): number | undefined {
    const items = this.getItems()
    return arcSize.isOneSegment(items) ? read(items) : undefined
  }
  private changeSize(change: (items: PathItems) => void): void {
    if (arcSize.isOneSegment(this.getItems())) this.changeItems(change)
  }
  override getDimensions(): Dimensions | undefined {
    if (!arcSize.isOneSegment(this.getItems())) return undefined
    return {
      chord: [() => this.getChord() ?? 0, (chord) => this.setChord(chord)],
      ordinate: [() => this.getMiddleOrdinate() ?? 0, (ordinate) => this.setMiddleOrdinate(ordinate)],
      radius: [() => this.getRadius() ?? 0, (radius) => this.setRadius(radius)],
    }
  }

  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const [start, stop] = [this.getPointStart(), this.getPointStop()]
    if (!start || !stop) return undefined
    const middle = this.getMidPoint()
    const [atStart, atStop] =
      stop.x < start.x
        ? stop.y < start.y
          ? (['tr', 'bl'] as const)
          : (['br', 'tl'] as const)
        : stop.y < start.y
          ? (['tl', 'br'] as const)
          : (['bl', 'tr'] as const)
    return { [atStart]: start, [atStop]: stop, mr: middle, ml: middle }
  }

  override addCustomSegmentMenus(items: MenuItem[], point: GeomPoint): void {
    const { arrSegments } = this.readPath()
    const several = arrSegments.length > 1
    const vertex = this.getNearestVertex(point)
    const isInner = vertex > 0 && vertex < arrSegments.length
    if (several) items.push(segmentMenuItem(isInner ? 'segmentMerge' : 'segmentDelete', vertex))
    items.push(segmentMenuItem('segmentSplit', this.getIndexOfSegmentClosestToPt(arrSegments, point)))
    if (several) items.push(segmentMenuItem('smoothPath'))
    const isClosed = /z\s*$/i.test(this.getSvgPathData())
    if (several && !isClosed && this.getTopLevelAgent().canSetClosedPathProfile())
      items.push(segmentMenuItem('closePath'))
  }
  /** The first of several that are equally near. */
  protected getNearestVertex(point: GeomPoint): number {
    const { arrSegments } = this.readPath()
    const vertices = [
      ...arrSegments.map((segment) => segment.ptStart),
      ...arrSegments.slice(-1).map((s) => s.ptStop),
    ]
    const distances = vertices.map((vertex) => vertex.distanceSquared(point))
    return Math.max(0, distances.indexOf(Math.min(...distances)))
  }
  private getTopLevelAgent() {
    return agentOf(getTopLevelShape(this.node) ?? this.node)
  }
}

function placeVertex(items: PathItems, k: number, { x, y }: PointLike): void {
  const item = items[k]
  if (item && item.type !== 'Z') items[k] = { ...item, x, y }
}

/** On a busy page one move stands for several: a line that is drawn by hand leads past all of them. */
function passedPoints(event: DrawEvent): GeomPoint[] {
  const moves = isPressed(event) ? (event.getCoalescedEvents?.() ?? []) : []
  const passed = moves
    .slice(0, -1)
    .map(({ clientX: x, clientY: y }) => kavri.diagramManager.clientPtToUserPt({ x, y }))
  for (const point of passed) kavri.diagramManager.constrainPtToCanvasLimits(point)
  return [...passed, event.kavriUserPt]
}

function isPressed(event: DrawEvent): boolean {
  return Compatibility.isLeftButtonDown({ buttons: event.buttons ?? 0 })
}

registerShape(agentName.polyArc, PolyArc)
