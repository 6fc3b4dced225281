/*
 * Draws a counter top as a closed band around an axis of straight segments. The axis is the path
 * data of the core; widths and corner options lie in metadata, and the outline is derived from all
 * three. Edits by end point, handle or corner tool run through one routine that changes that
 * state, redraws the outline and then corrects the transform of a turned counter. Drawing with the
 * mouse works on the axis alone, and the widths follow when the drawing is complete. Boxes and the
 * centre are measured on the drawn outline, so it has to be redrawn before they are read.
 */
import { type _PosnBase, PosnCounterTop } from '../../../position'
import {
  agentName,
  Color,
  DrawStatus,
  HandleBehavior,
  kvrAttr,
  kvrMeta,
  Limits,
  role,
  strokePattern,
  svgAttr,
  symbolAlignInfo,
} from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { readPath, writePath } from '../../../utility/pathData'
import { getHandleTouchRadius } from '../../../utility/Utility'
import { ctrlKeyOnly } from '../../../utility/UtilityKeys'
import { createSvgElement } from '../../../utility/UtilitySvg'
import {
  type CornerOption,
  type Counter,
  type CounterWidths,
  closestCorner,
  counterDimensions,
  counterPathData,
  snapDirection,
} from '../../../walls/counterTop'
import { moved } from '../../../walls/lines'
import { agentOf, registerShape } from '../../agents'
import { toBox } from '../../base/box'
import { PolyArc } from '../../basic/polyArc'
import { changeShape } from '../../changeShape'
import type { DragHandleDef } from '../../DragHandleDef'
import { constructDimensionLineGroup, DIMENSION_TEXT_PIXELS, measuredLine } from '../../dimensionLines'
import { rotationDimension } from '../../dimensions'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinTransformTranslateRotate } from '../../mixins/_MixinTransformTranslateRotate'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { reconcileParts } from '../../parts'
import { _ShapeBase } from '../../ShapeBase'
import type {
  ActionButtonDefs,
  Dimensions,
  DragOptions,
  DrawEvent,
  DrawResult,
  ShapeCommand,
} from '../../types'
import { drawBand } from '../band'
import { takeItemDrops } from '../itemDrops'
import { counterHandles, draggedCounter } from './handles'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinLineStyle,
  _MixinTransformTranslateRotate,
  _MixinTransparency,
)

/**
 * This is the command name that a drop carries. The type 'counterCmd', by which hovering items are
 * accepted, is a separate string.
 */
const CORNER_COMMAND = 'cornerset'
/** Inches that a corner tool takes off each edge. */
const SETBACK = 8
/**
 * The same key has to serve for drawing the circle and for deleting it.
 */
const HIGHLIGHT = 'cornerHighlight'
/** Device pixels. What is no longer gets no dimension line. */
const SHORTEST_DIMENSION = 25
/** Device pixels. A last segment that is no longer comes from the click that ended the drawing. */
const STRAY_SEGMENT = 24
/** Inches by which the button stands clear of the counter. */
const BUTTON_CLEARANCE = { cx: 30, cy: 0 }

/** What is added to an alignment so that this side faces the wall; for stairs, left and right differ on purpose. */
const FACING = new Map<unknown, number>([
  [symbolAlignInfo.bottom, 180],
  [symbolAlignInfo.left, 270],
  [symbolAlignInfo.right, 90],
])

/** A band along straight segments, each with a width of its own; its corners can be cut or rounded. */
export class CounterTop extends Base {
  override version = 1
  override propertyUI = 'CounterTopPropertyUI'

  /**
   * The mixin must succeed before coreAgent is read. The test for setPointStart refuses a core
   * that can't act as the axis.
   */
  override initStart(): boolean {
    return this.initCoreMixin() && 'setPointStart' in this.coreAgent
  }
  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    return true
  }
  /**
   * An outline is drawn only when no selectable part is there yet, but the element is made a drop
   * target in either case.
   */
  override initComplete(): boolean {
    if (!this.getComponent(role.selectable)) this.refreshNonCoreElements()
    takeItemDrops(this.node, 'counterCmd', {
      // Corners are compared before the transform, so the pointer's place is normalized first.
      // Returning false keeps the dragged picture visible beside the circle.
      show: ({ point }) => {
        this.highlightClosestCorner(this.getNormalizedPoint(point))
        return false
      },
      hide: () => this.removeCornerHighlight(),
    })
    return true
  }

  // ── Its axis, widths and corners, before the transform.

  private get path(): PolyArc {
    return agentOf(this.core, PolyArc)
  }
  /**
   * The points are new on each call, so a caller may change them in place without touching the
   * path. A closing Z has no point and is left out.
   */
  private getVertices(): GeomPoint[] {
    const items = readPath(this.path.getSvgPathData())
    return items.flatMap((item) => (item.type === 'Z' ? [] : new GeomPoint(item.x, item.y)))
  }
  /**
   * Writes the axis only: (0,0) and (120,0) become an M and an L item. The outline stays as it was
   * until refreshNonCoreElements runs.
   */
  private setVertices(points: readonly PointLike[]): void {
    this.path.setSvgPathData(writePath(points.map(({ x, y }, i) => ({ type: i ? 'L' : 'M', x, y }))))
  }
  /**
   * Anything but an array counts as an empty list; the entries themselves are not checked.
   */
  private getList<Entry>(key: string): Entry[] {
    const list = this.getMetadata(key)
    return Array.isArray(list) ? (list as Entry[]) : []
  }
  /**
   * Widths go by segment, so a finished counter of three points has two of them. Until
   * drawComplete has run on a new counter, the list is empty.
   */
  getCounter(): Counter {
    const widths = this.getList<CounterWidths>(kvrMeta.counterSegments)
    return { points: this.getVertices(), widths, corners: this.getAllCornerOptions() }
  }
  /**
   * An empty list is stored as undefined, which getList reads back as an empty list.
   */
  private setWidths(widths: readonly CounterWidths[]): void {
    this.setMetadata(kvrMeta.counterSegments, widths.length ? widths : undefined)
  }
  getAllCornerOptions(): CornerOption[] {
    return this.getList<CornerOption>(kvrMeta.corners)
  }
  /** Without a setback the corner is square. */
  setCornerOptions(cornerId: string, setback: number, rounded: boolean): void {
    // Taking out the old entry first keeps a corner id from occurring twice. With a setback of 0
    // nothing is put in its place.
    const others = this.getAllCornerOptions().filter((option) => option.cornerId !== cornerId)
    this.setMetadata(kvrMeta.corners, setback ? [...others, { cornerId, setback, rounded }] : others)
  }

  getLength(): number {
    return this.path.getLength()
  }
  getPointStart(): GeomPoint | null {
    return this.path.getPointStart()
  }
  getPointStop(): GeomPoint | null {
    return this.path.getPointStop()
  }
  /**
   * A start that equals the stop is ignored, so a counter of one segment can't shrink to nothing.
   * While there is no stop, the start moves freely.
   */
  setPointStart(point: PointLike): void {
    if (!this.getPointStop()?.isEqual(point)) this.reshape(() => this.path.setPointStart(point))
  }
  setPointStop(point: PointLike): void {
    if (!this.getPointStart()?.isEqual(point)) this.reshape(() => this.path.setPointStop(point))
  }

  /**
   * When counterPathData yields no outline, the band that is already drawn stays untouched.
   */
  override refreshNonCoreElements(): void {
    const outline = counterPathData(this.getCounter())
    if (outline) drawBand(this.node, outline, this.path.getSvgPathData())
  }
  /** Afterwards it turns about its new centre. */
  private reshape(change: () => void): void {
    // This box must be taken before the change, since afterwards the old centre is lost. The
    // second box is read from the drawn outline and so has to wait for the redraw. Without a
    // rotation the centre doesn't matter and the transform stays.
    const before = this.getLocalBox()
    change()
    this.refreshNonCoreElements()
    if (this.getRotation()) this.refreshTransform(before, this.getLocalBox())
  }

  // ── Where it is.

  override getUntransformedBoundingBox(): BoxLike | undefined {
    // The drawn outline is measured because the axis has no breadth: a level counter 24 wide
    // reaches 12 to either side of it. Only when the outline gives no box does the axis serve
    // instead.
    const outline = readPolyArc(this.getComponent(role.drawPath)?.getAttribute(svgAttr.d) ?? '')
    const box = outline.getBoundingBox()
    return box ? toBox(box) : this.path.getUntransformedBoundingBox()
  }
  private getLocalBox(): GeomRect {
    return new GeomRect(this.getUntransformedBoundingBox())
  }
  /**
   * Mapped gives the centre in the diagram, unmapped the centre before the transform.
   */
  override getRotationPin(mapped: boolean): GeomPoint {
    const center = this.getLocalBox().Center()
    return mapped ? this.getTransformMatrix().apply(center) : center
  }
  override getCenter(): GeomPoint {
    return this.getRotationPin(true)
  }
  override getDimensions(): Dimensions {
    return rotationDimension(this)
  }
  /**
   * Rotation is the one dimension known here; setDimension ignores other names.
   */
  override getDimension(name: string): number | undefined {
    return name === 'rotation' ? this.getRotation() : undefined
  }
  override setDimension(name: string, value: number): void {
    if (name === 'rotation') this.setRotation(value)
  }
  /**
   * Corner options are not in the record, so setPosition leaves them as they are.
   */
  override getPosition(): PosnCounterTop {
    return new PosnCounterTop({
      core: this.path.getPosition(),
      segments: this.getCounter().widths,
      transform: this.node.getAttribute(svgAttr.transform),
      rSource: this.getLocalBox(),
    })
  }
  /**
   * This goes round reshape on purpose: the recorded transform already fits the recorded axis and
   * widths, and a correction for a new centre would shift the counter. The outline comes last
   * because it needs both.
   */
  override setPosition(record: _PosnBase): void {
    const { core, segments, transform } = record as PosnCounterTop
    this.path.setPosition(core)
    this.setWidths(segments)
    this.setShapeAttr(svgAttr.transform, transform)
    this.refreshNonCoreElements()
  }
  override canFlip(): boolean {
    return false
  }
  /**
   * Unlike stairs, a counter top aligns only when its metadata asks for it.
   */
  override isAlignable(): boolean {
    return !!this.getSymbolAlign()
  }
  override setAlignmentRotation(angleDeg: number): boolean {
    // With the left side to the wall, an angle of 0 becomes 270. The top side, or a missing entry,
    // adds nothing.
    return super.setAlignmentRotation(angleDeg + (FACING.get(this.getMetadata(kvrMeta.symbolAlignInfo)) ?? 0))
  }

  // ── Drawing it.

  override canDrawContinuous(): boolean {
    return false
  }
  override drawOnMouseMove(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    const points = this.getVertices()
    // The last vertex is the one that follows the pointer, so snapping starts from the one before
    // it, and the vertex before that gives the direction of the previous segment. With a single
    // point, that point is the origin.
    const [vertex, before] = [points.at(-2) ?? points[0], points.at(-3)]
    const point = event.kavriUserPt
    // The Ctrl key alone turns snapping off.
    const kavriUserPt = ctrlKeyOnly(event) ? point : snapDirection(point, vertex, before)
    return super.drawOnMouseMove(ptStart, { kavriUserPt })
  }
  override drawOnMouseDown({ isRepeated, button }: DrawEvent): DrawResult {
    const points = this.getVertices()
    // The click takes the last vertex, which the mouse move has already snapped, and not the raw
    // place of the pointer.
    const result = super.drawOnMouseDown({ kavriUserPt: points.at(-1)!, isRepeated, button })
    // A stray segment is looked for only when the drawing ended and this click left the number of
    // vertices unchanged.
    if (result === DrawStatus.COMPLETE && this.getVertices().length === points.length) this.dropStraySegment()
    return result
  }
  private dropStraySegment(): void {
    const points = this.getVertices()
    // The limit is fixed on the screen: at half a unit per pixel, 24 pixels reach 12 units. A
    // counter of two points keeps its only segment, however short.
    const reach = STRAY_SEGMENT * kavri.diagramManager.getUserUnitsPerPixel()
    if (points.length > 2 && points.at(-1)!.distance(points.at(-2)!) <= reach)
      this.setVertices(points.slice(0, -1))
  }
  override drawComplete(): void {
    // A double click leaves the same point twice: (0,0), (120,0), (120,160), (120,160) becomes
    // three points. A segment without length would otherwise get a width too.
    const points = this.getVertices().filter((point, i, all) => !i || point.isNotEqual(all[i - 1]))
    this.setVertices(points)
    // Counted from the cleaned points, so that there is exactly one width for each segment.
    this.setWidths(points.slice(1).map(() => ({ width: Limits.defaultCounterWidth })))
    this.refreshNonCoreElements()
    if (kavri.diagramManager.isShapeSelected(this.getId())) kavri.diagramManager.refreshSelectedShapes()
  }

  // ── While it is selected.

  override getDragHandleDefs(): DragHandleDef[] {
    const handles = counterHandles(this)
    // The rotation handle is appended to the same array, which is then returned.
    this.dragHandleDefAddRotation(this.getLocalBox(), handles)
    return handles
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    if (handle.behavior === HandleBehavior.rotate) {
      this.dragHandleRotation(start, dx, dy, { suppressHandleSnap: true })
      return
    }
    // Going back to the start each time means that dx and dy count from the beginning of the drag
    // and don't add up. It must precede draggedCounter, which reads the axis and widths from this
    // shape.
    if (start) this.setPosition(start)
    this.reshape(() => {
      const { points, widths } = draggedCounter(this, { handle, dx, dy, options })
      this.setVertices(points)
      this.setWidths(widths)
    })
  }

  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const points = this.getVertices()
    if (points.length < 2) return undefined
    // The points are moved into the diagram in place, so left, right, up and down below are meant
    // as they appear on the page.
    this.applyTransformToPoints(points)
    const [first, second, last] = [points[0], points[1], points.at(-1)!]
    const beside = moved(first, BUTTON_CLEARANCE)
    if (first.x < second.x) return { br: last, tl: first }
    // A counter from (0,100) straight down to (0,0) gets br at its last point and, having only two
    // points, mr beside the first. If it runs straight up instead, br beside the first point is
    // all there is.
    return first.y > last.y ? { br: last, mr: points.length > 2 ? first : beside } : { br: beside }
  }

  /**
   * Units show only in the dimension lines of the selection marks, so an unselected counter needs
   * no redraw.
   */
  override onUOMChange(): void {
    if (kavri.diagramManager.isShapeSelected(this.getId())) this.selectionMarksRefresh()
  }
  override getSelectionMarksShape(): SVGElement {
    const lines = createSvgElement('g')
    // The copied path data is from before the transform, so this group carries the matrix. The
    // dimension lines stay outside it, as they are given the transform values themselves.
    lines.setAttribute(svgAttr.transform, String(this.getTransformMatrix()))
    for (const part of [this.core, this.getComponent(role.drawPath)]) {
      if (part)
        writeAttributes(lines.appendChild(createSvgElement('path')), { d: part.getAttribute(svgAttr.d) })
    }
    const marks = createSvgElement('g')
    const dimensions = this.getDimensionLinesShape()
    marks.append(lines, ...(dimensions ? [dimensions] : []))
    return marks
  }
  private getDimensionLinesShape(): SVGElement | undefined {
    const pixel = kavri.diagramManager.getUserUnitsPerPixel()
    // Multiplying by units per pixel keeps the text equally large on the screen at any zoom.
    const size = DIMENSION_TEXT_PIXELS * pixel
    // At 2 units per pixel, lines of 50 units or less are left out.
    const lines = counterDimensions(this.getCounter(), size)
      .filter((line) => line.getLength() > SHORTEST_DIMENSION * pixel)
      .map(({ ptStart, ptStop }) => measuredLine(ptStart, ptStop))
    const handles = this.getDragHandleDefs().map(({ ptUser }) => ptUser)
    return constructDimensionLineGroup(size, lines, handles, undefined, this.getTransformValues())
  }

  // ── Corner tools.

  override isDropTarget(command: string): boolean {
    return command === CORNER_COMMAND
  }
  onDropCommand(command: string, argument: unknown, point?: GeomPoint): ShapeCommand[] {
    // The circle goes first, so that it also disappears when the drop is refused below.
    this.removeCornerHighlight()
    const corner = point && closestCorner(this.getCounter(), this.getNormalizedPoint(point))
    if (command !== CORNER_COMMAND || !corner) return []
    const rounded = argument === 'rounded'
    // Any other argument gives 0, which makes the corner square again.
    const setback = rounded || argument === 'angled' ? SETBACK : 0
    // The change is made on the shape that the callback receives; use that parameter here and not
    // this. Running it in reshape keeps a turned counter in place.
    return changeShape(this, (shape) =>
      shape.reshape(() => shape.setCornerOptions(corner.cornerId, setback, rounded)),
    )
  }
  private highlightClosestCorner(point: GeomPoint): void {
    const corner = closestCorner(this.getCounter(), point)?.point
    const pixel = kavri.diagramManager.getUserUnitsPerPixel()
    // Radius and stroke grow with the units per pixel, so the circle looks the same at any zoom.
    // The serialize attribute marks it as something not to be stored.
    const attributes = {
      cx: corner?.x,
      cy: corner?.y,
      r: 1.75 * getHandleTouchRadius() * pixel,
      fill: 'none',
      stroke: Color.red,
      'stroke-width': pixel,
      'stroke-dasharray': 'none',
      opacity: '1.0',
      [kvrAttr.serialize]: 'false',
    }
    reconcileParts(this.node, { [HIGHLIGHT]: corner && { tag: 'circle', attributes } })
  }
  private removeCornerHighlight(): void {
    this.deleteComponent(HIGHLIGHT)
  }
}

// Runs when the module is loaded, so importing it is what makes the shape known.
registerShape(agentName.counterTop, CounterTop)
