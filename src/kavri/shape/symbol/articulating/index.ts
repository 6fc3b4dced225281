/*
 * Joins a controlling box, the parts, an optional projection, a data callout and a label into one
 * shape. A change goes to the box, a part or the projection first, and refreshNonCoreElements then
 * carries it on: the box takes up any stretch, its transform places the parts and the projection,
 * and the cached corners and the drop target come last. initStart has to find the box and the
 * content before that can work. Positions are recorded and restored together, and a dragged handle
 * starts from such a record each time. While a part is selected, much of what the editor may do
 * with the whole is switched off.
 */
import { nls } from '../../../nls'
import { type _PosnBase, PosnArticulating } from '../../../position'
import type { PartTurn } from '../../../symbols/aspects'
import { colorOutside, placeInside } from '../../../symbols/insideText'
import { reachOf } from '../../../symbols/reach'
import {
  type AutoTextSize,
  agentName,
  autoTextSize,
  type ChangeAspectType,
  Color,
  clusterTextPosition,
  kvrMeta,
  type ResizeHandleType,
  resizeHandleType,
  role,
  stretchLimits,
  svgAttr,
  type TerminatorStyle,
  Topic,
  TransparentColor,
} from '../../../tenum'
import { publish } from '../../../topic'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import type { GeomSize } from '../../../utility/GeomSize'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { parseToGeomRect } from '../../../utility/Utility'
import { round } from '../../../utility/UtilityMath'
import { getComponent, getTopLevelShape } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { createTextShape } from '../../basic/text/create'
import { changeCommand, changeShape } from '../../changeShape'
import type { DragHandleDef } from '../../DragHandleDef'
import { readNumber } from '../../elements'
import { kavri } from '../../engine'
import { compose, hasMixin } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinPerimeterText } from '../../mixins/_MixinPerimeterText'
import { _MixinStrokeOnly } from '../../mixins/_MixinStrokeOnly'
import { _MixinText } from '../../mixins/_MixinText'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import { movedBy } from '../../movedBy'
import { boxAround } from '../../partBoxes'
import { asSizedText, type LibrarySymbol } from '../../roles'
import { _ShapeBase, type StoreArguments } from '../../ShapeBase'
import type {
  ClickTarget,
  DragOptions,
  DrawEvent,
  MenuItem,
  MoveScope,
  ShapeAgent,
  ShapeCommand,
  ShapeState,
} from '../../types'
import { getViewFontSize } from '../../viewFontSize'
import { ringNext } from '../aspects'
import { outlineMenuItem, showOutlineOnly } from '../cluster/outlineOnly'
import { refreshDropTarget } from '../dropTarget'
import { findPlacement } from '../group/seen'
import { _MixinEvidence } from '../mixins/_MixinEvidence'
import { _MixinSymbolData } from '../mixins/_MixinSymbolData'
import { findAspect, isFromLibrary, isUnit, renameSource } from '../source'
import { ControllingBox } from './box'
import { PartsContainer } from './content'
import { dragBody, getHandleDefs } from './dragging'
import { Projection } from './projection'
import { cloneSeen, takeApart } from './ungrouping'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinLineStyle,
  _MixinText,
  _MixinPerimeterText,
  _MixinTransparency,
  _MixinSymbolData,
  _MixinViewVisibility,
  _MixinEvidence,
)

const {
  topPosition,
  rightPosition,
  bottomPosition,
  leftPosition,
  centerPosition: INSIDE,
} = clusterTextPosition
const OUTSIDE: readonly number[] = [topPosition, rightPosition, bottomPosition, leftPosition]

/**
 * What getState hands out and setState takes back. The key is undefined while the symbol is
 * selected as a whole.
 */
interface PartSelection {
  selectedComponentKey: number | undefined
}

/**
 * A symbol of parts that turn against each other, as a truck and its trailer; with a single part, a car or a
 * group of the user's shapes. An unseen box places the whole, and everything else follows it.
 */
export class Articulating extends Base implements LibrarySymbol {
  override version = 3
  override propertyUI = 'ArticulatingPropertyUI'
  declare content: PartsContainer
  /** Whether the drag that is going on began on the projection. */
  private isHeldByProjection = false

  // ── Its components, and its life cycle.

  get box(): ControllingBox {
    return agentOf(this.core, ControllingBox)
  }
  get projection(): Projection | undefined {
    const projection = this.getComponentAgent(role.projection)
    return projection instanceof Projection ? projection : undefined
  }

  /**
   * Fails unless the core is a controlling box and the content a parts container, which the rest
   * of the class takes for granted. The tree of parts is built here, since refreshPlacement and
   * getTurns walk it from its roots. adoptDrawing runs this again for exchanged elements.
   */
  override initStart(): boolean {
    const content = this.getComponentAgent(role.content)
    if (!this.initCoreMixin() || !(this.coreAgent instanceof ControllingBox)) return false
    if (!(content instanceof PartsContainer)) return false
    this.content = content
    content.registerLogicalChildren()
    return true
  }
  override upgrade(storedVersion: number): boolean {
    renameSource(this)
    // Version 1 held a boolean here: true becomes the shrink rule, and anything else becomes no. A
    // label has its own copy of the rule, which must change along with it.
    if (storedVersion !== 1) return true
    const rule = this.getMetadata(kvrMeta.autoTextSize) === true ? autoTextSize.shrink : autoTextSize.no
    this.setMetadata(kvrMeta.autoTextSize, rule)
    this.getTextAgent()?.setMetadata(kvrMeta.autoTextSize, rule)
    return true
  }
  /** In the drawing, where each undo starts it anew, it keeps its label's place; in a group, it isn't touched. */
  override initComplete(): boolean {
    const shape = getTopLevelShape(this.node)
    // A symbol with text keeps its position wherever it is. One without text keeps a stored
    // position if it stands in a top-level shape; otherwise a unit is given a new one.
    const keepsPlace = this.hasTextContent() || (shape && this.getTextPosition() !== undefined)
    if (isUnit(this) && !keepsPlace) this.initializeTextPosition()
    if (shape === this.node && this.isInDom()) this.refreshNonCoreElements()
    return true
  }
  override onShapeAdd(): boolean {
    this.refreshNonCoreElements()
    return super.onShapeAdd()
  }

  override refreshNonCoreElements(): void {
    // The order matters. The box settles its stretch first, then its transform places the parts
    // and the projection, and the corners are cached from the finished box. Without the endStretch
    // branch, a box would stay long after its parts had gone back to the size at which they were
    // drawn.
    const { box, content } = this
    if (content.isStretched()) box.followStretch(content.getBoundingRect(), content.getStraightRect())
    else box.endStretch()
    const placement = box.getTransformMatrix()
    content.refreshPlacement(placement)
    this.projection?.refreshPlacement(placement)
    super.refreshNonCoreElements()
    this.cacheVertices()
    // Two bent parts give one path with two closed pieces, as in "Ma La La La Z Mb Lb Lb Lb Z"
    // without the spaces. An unbent symbol passes no outline.
    const outline = content.isBent() ? `M${this.getOutlines().map(closePath).join('M')}` : undefined
    refreshDropTarget(this, agentName.articulatingDropTarget, isUnit(this) ? box : undefined, outline)
  }
  refreshCoreRect(rect: GeomRect): void {
    this.box.refreshCoreRect(rect)
  }

  /** The corners of all that the symbol covers: of its box, unless parts are turned out of that. */
  private getOutlines(): GeomPoint[][] {
    // Unbent parts are covered by the corners of the box as one outline. Once a part is turned,
    // each part gives its own outline and the box no longer counts.
    const { box, content } = this
    return content.isBent() ? content.getOutlines(box.getTransformMatrix()) : [box.getCorners()]
  }
  override getBodyCorners(): GeomPoint[] {
    return this.getOutlines().flat()
  }
  /** The same with what sticks out of the box, such as mirrors. */
  private getDrawnOutlines(): GeomPoint[][] {
    const { box, content } = this
    const parts = content.getOutlines(box.getTransformMatrix())
    return content.isBent() ? parts : [box.getCorners(), ...parts]
  }

  /** The corners of the box are stored for readers that don't evaluate transforms. */
  private cacheVertices(): void {
    // Metadata is written when the rounded corners differ from the stored ones, so a refresh that
    // moves nothing changes nothing.
    const vertices = this.getVertices()
    if (!this.areCached(vertices)) this.setMetadata(kvrMeta.cachedVertices, vertices)
  }
  private getVertices(): PointLike[] {
    // Four decimals keep tiny differences in the matrix arithmetic from counting as a move:
    // 1.00001 and 1.00002 are both stored as 1.
    return this.box.getCorners().map(({ x, y }) => ({ x: round(x, 4), y: round(y, 4) }))
  }
  private areCached(vertices: readonly PointLike[]): boolean {
    const cached = this.getMetadataRef<unknown>(kvrMeta.cachedVertices)
    // Compared as text, so the order of the corners and of x and y within them counts as well as
    // the numbers.
    return JSON.stringify(cached) === JSON.stringify(vertices)
  }
  override beforeStore(...output: StoreArguments): void {
    super.beforeStore(...output)
    this.cacheVertices()
  }
  override isReadyToStore(): boolean {
    // A symbol whose box has moved since its corners were cached isn't ready; beforeStore brings
    // the cache up to date.
    return super.isReadyToStore() && this.areCached(this.getVertices())
  }

  // ── How a group of the user's shapes looks: as they do.

  private getMembers(): ShapeAgent[] {
    // A library symbol gives no members, so the colour, text size and handle rules that ask for
    // them fall back on the symbol itself.
    return isFromLibrary(this) ? [] : this.content.getMembers()
  }
  /** Lines have nothing to fill, and texts keep the ground on which they can be read. */
  private getFigures(): ShapeAgent[] {
    const isText = (shape: ShapeAgent) =>
      shape.getComponentAgent(role.core)?.getAgentName() === agentName.textBox
    return this.getMembers().filter((member) => !isText(member) && !hasMixin(member, _MixinStrokeOnly))
  }
  override getFillColor(): string | undefined {
    // Figures that are all red give red, while two red ones and a blue one give undefined, as no
    // single colour is true of the whole. Without figures, the symbol's own colour is the answer.
    const colors = new Set(this.getFigures().map((figure) => figure.getFillColor()))
    if (!colors.size) return super.getFillColor()
    return colors.size === 1 ? [...colors][0] : undefined
  }
  override setFillColor(color: string | undefined): void {
    // The symbol takes the colour too, so that it has one to report when it has no figures.
    super.setFillColor(color)
    for (const figure of this.getFigures()) figure.setFillColor(color)
  }
  override adjustTextSize(factor: number, textRole?: string): void {
    super.adjustTextSize(factor, textRole)
    // This goes through all members, not just the figures, because texts are among those that have
    // to grow. The role isn't passed on: it was meant for the symbol's own texts.
    for (const { node } of this.getMembers()) asSizedText(node)?.adjustTextSize(factor)
  }

  // ── What the editor may do with it.

  override isGroupable(): boolean {
    return true
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override isAlignable(): boolean {
    return !!this.getSymbolAlign()
  }
  override isDropTarget(kind: string, subKind: string): boolean {
    return kind === 'addText' && subKind === 'unit'
  }
  override canArrangeSelf(): boolean {
    return this.isComponentSelected()
  }
  override canAttachText(): boolean {
    return !this.isComponentSelected()
  }
  override canCutCopy(): boolean {
    return !this.isComponentSelected()
  }
  override canFlip(): boolean {
    return !this.isComponentSelected()
  }
  override hasProperties(): boolean {
    return !this.isComponentSelected()
  }
  override canControlResizing(): boolean {
    return super.canControlResizing() && !this.isComponentSelected()
  }
  /** A group is as fixed as what is in it: a scale bar that was stretched would lie. */
  override getResizeHandleType(): ResizeHandleType | undefined {
    // One member that can't be resized is enough to take the handles from the whole group.
    const isFixed = this.getMembers().some((member) => member.getResizeHandleType() === resizeHandleType.none)
    return isFixed ? resizeHandleType.none : super.getResizeHandleType()
  }
  override canDelete(): boolean {
    // With no part selected, this is about the whole symbol. A root can't go by itself, as the
    // other parts hang from it; a part whose parent is missing is no root and may be deleted.
    const part = this.content.getSelectedPart()
    return !part || !this.content.isRoot(part)
  }
  override canUngroup(): boolean {
    return !this.getComponent(role.projection) && !this.isComponentSelected()
  }

  override getPropertyUI(): string | undefined {
    // The first match wins: a symbol with data gets the unit panel even if it also has a text
    // placement or a projection.
    if (this.getData().length) return 'ArticulatingUnitPropertyUI'
    if (this.getComponent(role.textPlacement)) return 'ArticulatingCenterTextPropertyUI'
    return this.projection ? 'ArticulatingProjectionNodeUI' : super.getPropertyUI()
  }
  override getCustomMenuItems(): MenuItem[] {
    if (this.isComponentSelected()) return []
    const limits = this.getStretchLimits()
    // A fixed symbol isn't offered the switch for stretching. For any other limit the item is
    // there, and it is ticked when stretching is unlocked.
    if (limits === stretchLimits.fixed) return [outlineMenuItem]
    const checked = limits === stretchLimits.unlocked
    const run = () => publish(Topic.cmdToggleStretchHandles)
    return [{ id: 'stretchable', label: nls.core.stretchable, checked, run }, outlineMenuItem]
  }
  override getManifestData(): object {
    return {
      source: this.getMetadata(kvrMeta.source),
      rotation: this.getRotation(),
      data: this.getMetadata(kvrMeta.data),
      text: this.getTextAgent()?.getTextContent(),
    }
  }

  // ── Where it is. Inches and degrees, those of the box.

  getWidth(): number {
    return this.box.getWidth()
  }
  setWidth(width: number): void {
    this.setDimension('width', width)
  }
  getHeight(): number {
    return this.box.getHeight()
  }
  setHeight(height: number): void {
    this.setDimension('height', height)
  }
  setRotation(degrees: number): void {
    this.setDimension('rotation', degrees)
  }
  override getExactRotation(): number {
    return this.box.getExactRotation()
  }

  /** The middle of a jackknifed truck's box lies on the open road. */
  override getLeaderStart(): GeomPoint {
    return this.content.followParts(super.getLeaderStart(), this.box.getTransformMatrix())
  }

  override getOutlinesBelowTable(): GeomPoint[][] {
    const label = this.getTextAgent()
    const box = new GeomRect(label?.getUntransformedBoundingBox())
    // Without a label, or with one that has no extent, the drawing alone counts. Otherwise the
    // label's corners are added where its own transform puts them.
    if (!label || box.IsRectEmpty()) return this.getDrawnOutlines()
    return [...this.getDrawnOutlines(), box.getTransformedVertices(label.getTransformMatrix())]
  }

  /** Around what is seen; the box itself doesn't count. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const parts = [role.content, role.projection, role.text, role.dataCallout]
    const boxes = parts.map((part) => this.getComponentAgent(part)?.getBoundingBox())
    // If none of these yields a box, the controlling box stands in, so that a symbol with nothing
    // to show still has a place.
    return boxAround(boxes.filter((box) => !box?.IsRectEmpty())) ?? boxAround([this.box.getBoundingBox()])
  }

  override getTurningBox(): GeomRect | undefined {
    // Leaves out the label, the projection and the callout, which getUntransformedBoundingBox
    // takes in.
    return this.box.getBoundingBox()
  }

  override offset(dx: number, dy: number): void {
    // The content is moved as well as the box, because refreshPlacement reaches just the parts in
    // the tree. A part whose parent is missing would otherwise stay behind.
    this.box.offset(dx, dy)
    this.content.offset(dx, dy)
    this.projection?.offset(dx, dy)
    this.dataCallout?.follow(Matrix.translation(dx, dy))
    this.refreshNonCoreElements()
  }
  /** Of a symbol with a projection only that turns, and the body follows its pin. */
  override rotate(degrees: number, pivot?: GeomPoint): void {
    const { projection } = this
    if (projection) {
      // Both points are read before anything moves. With the pin at (0, 0), the end at (10, 0), no
      // pivot and a turn of 180 degrees, the middle (5, 0) is the centre: the body is moved by
      // (10, 0) without being turned, and the end goes to (0, 0). The end is set last because
      // offset moves the whole projection.
      const [pin, end] = [projection.getProjectionPinPt(), projection.getProjectionHandlePt()]
      const turn = Matrix.rotation(degrees, pivot ?? pin.MidPoint(end))
      const { cx, cy } = turn.apply(pin).subtract(pin)
      this.offset(cx, cy)
      projection.setProjectionHandlePt(turn.apply(end))
    } else {
      this.box.rotate(degrees, pivot)
      // With no pivot given, the callout stays where it is while the box turns.
      if (pivot) this.dataCallout?.follow(Matrix.rotation(degrees, pivot))
    }
    this.refreshNonCoreElements()
  }

  override getPosition(): PosnArticulating {
    // Parts are recorded by key, not by their place in the drawing order, so a record still fits
    // after a part was brought to the front or sent to the back.
    return new PosnArticulating({
      core: this.box.getPosition()!,
      content: new Map(this.content.getParts().map((part) => [part.getKey(), part.getPosition()])),
      projection: this.projection?.getPosition(),
      dataCallout: this.dataCallout?.getPosition(),
    })
  }
  override setPosition(record: _PosnBase): void {
    this.restore(record)
    this.refreshNonCoreElements()
  }
  private restore(record: _PosnBase | undefined): void {
    // A record of another kind is ignored. Keys whose part is gone are skipped, and a projection
    // or callout that the record lacks is left as it is. Nothing is refreshed here, so that
    // dragHandle can restore and then refresh once, at its end.
    if (!(record instanceof PosnArticulating)) return
    this.box.setPosition(record.core)
    for (const [key, position] of record.content) this.content.getPart(key)?.setPosition(position)
    if (record.projection) this.projection?.setPosition(record.projection)
    if (record.dataCallout) this.dataCallout?.setPosition(record.dataCallout)
  }

  // ── Drags.

  override getClickTarget(hitElement: Element, ptUser: GeomPoint): ClickTarget {
    // The projection is asked before the parts. A hit on neither, such as on the label, leaves the
    // key undefined.
    const keyed = [this.projection, ...this.content.getParts()].find((part) =>
      part?.node.contains(hitElement),
    )
    return { ...super.getClickTarget(hitElement, ptUser), eventTargetComponentKey: keyed?.getKey() }
  }
  override notifyDragStart(target?: ClickTarget): void {
    const key = target?.idShape === this.getId() && target.eventTargetComponentKey
    // The key must be there at all: a press beside every part of a symbol without a projection
    // would otherwise compare undefined with undefined and count as held.
    this.isHeldByProjection = !!key && key === this.projection?.getKey()
  }
  override get isDraggedAsItIs(): boolean {
    return !this.projection
  }
  override dragShape(
    step: GeomSize,
    total: GeomSize,
    start: _PosnBase | undefined,
    _: boolean,
    { isAlone }: MoveScope,
  ): void {
    // Together with other shapes, or without a usable record, the symbol moves on by each step.
    // Alone, it goes back to its start and moves by the total: after three steps of 10, offset has
    // been given 10 three times, while dragBody applies 30 to the start.
    if (!isAlone || !(start instanceof PosnArticulating)) this.offset(step.cx, step.cy)
    else dragBody(this, total, start, this.isHeldByProjection)
  }

  override getDragHandleDefs(): DragHandleDef[] {
    return getHandleDefs(this)
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    const { box, dataCallout, projection } = this
    const key = Number(handle.componentKey)
    const canStretch = this.getStretchLimits() === stretchLimits.unlocked
    // Going back to the start first makes dx and dy count from there, so that successive calls
    // don't add up.
    this.restore(start)
    if (dataCallout?.ownsHandle(handle)) dataCallout.followHandle(handle, dx, dy, options)
    else if (!key) box.dragHandle(undefined, handle, dx, dy, options)
    else if (key === projection?.getKey()) projection.followHandle(dx, dy, options)
    else this.content.getPart(key)?.followHandle(box.getTransformMatrix(), dx, dy, canStretch)
    this.refreshNonCoreElements()
  }

  // ── Its parts, where they can be selected one by one.

  getCanSelectComponents(): boolean {
    return this.getMetadata(kvrMeta.canSelectComponents) === true
  }
  isComponentSelected(): boolean {
    return !!this.content.getSelectedPart()
  }
  override getState(): PartSelection {
    return { selectedComponentKey: this.content.selectedComponentKey }
  }
  override setState(state: ShapeState | undefined): void {
    // A key is taken over if its part still exists and the symbol is selected; otherwise the whole
    // is selected.
    const part = this.content.getPart((state as PartSelection | undefined)?.selectedComponentKey)
    this.content.selectedComponentKey = kavri.diagramManager.isShapeSelected(this.getId())
      ? part?.getKey()
      : undefined
  }
  /** A click on the selected part, or beside all parts, selects the whole again. */
  override notifyMouseUp({ target }: DrawEvent): boolean {
    if (!this.getCanSelectComponents()) return false
    publish(Topic.closePropertyUI)
    const before = this.content.selectedComponentKey
    const key = this.content
      .getParts()
      .find(({ node }) => node.contains((target ?? null) as Node | null))
      ?.getKey()
    // With part 2 selected, a click on part 3 selects 3, while a click on 2 or beside the parts
    // leaves none. The result tells whether that was a change, so a click beside the parts with
    // none selected gives false.
    this.content.selectedComponentKey = key && key !== before ? key : undefined
    kavri.diagramManager.publishSelectionChanged()
    return this.content.selectedComponentKey !== before
  }
  override notifyUnselected(): void {
    this.content.selectedComponentKey = undefined
  }
  override getSelectionMarksShape(): SVGElement {
    return (this.isComponentSelected() ? this.content : this.box).getSelectionMarksShape()
  }

  override deletionCommandsPrepare(commands: ShapeCommand[]): void {
    const key = this.content.selectedComponentKey
    // Without a selected part the whole symbol is deleted. For a selected root, no command is
    // added at all.
    if (!key) super.deletionCommandsPrepare(commands)
    else if (this.canDelete()) commands.push(changeCommand(this, (symbol) => symbol.deleteComponent(key)))
  }
  /** By its key, a part with all that hangs from it; the box shrinks to what is left. */
  override deleteComponent(component: string | number): void {
    if (typeof component === 'string') {
      super.deleteComponent(component)
      return
    }
    this.content.deleteComponent(component)
    // The rest is measured as it was drawn. refreshCoreRect drops the rectangle saved from before
    // a stretch, and the refresh after it saves and stretches the new one if a remaining part is
    // still stretched. An empty rest leaves the box alone.
    const rest = this.content.getBoundingRect()
    if (!rest.IsRectEmpty()) this.refreshCoreRect(rest)
    this.refreshNonCoreElements()
    publish(Topic.selectedShapesChanging)
    kavri.diagramManager.enableShapeActions()
  }
  selectedComponentBringToFront(commands: ShapeCommand[]): void {
    // A root is moved by itself, any other part with all that hangs from it. Without a key nothing
    // moves.
    const key = this.content.selectedComponentKey
    commands.push(...changeShape(this, ({ content }) => content.componentBringToFront(key)))
  }
  selectedComponentSendToBack(commands: ShapeCommand[]): void {
    const key = this.content.selectedComponentKey
    commands.push(...changeShape(this, ({ content }) => content.componentSendToBack(key)))
  }

  // ── Its label: beside the box, or in an area that the symbol keeps for it.

  private getTextArea(): GeomRect | undefined {
    return parseToGeomRect(this.getMetadata(kvrMeta.txtRectangle))
  }
  override getSupportedTextPositions(): number[] {
    // Without an area of its own, a label can go on the four sides. With one, a symbol with a
    // projection allows the inside alone, and others allow all five positions.
    if (!this.getTextArea()) return [...OUTSIDE]
    return this.projection ? [INSIDE] : [...OUTSIDE, INSIDE]
  }
  override getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
    // Both the position and the area are needed; a label that lacks either is placed beside the
    // box by the inherited method.
    const area = this.getTextPosition() === INSIDE && this.getTextArea()
    if (!area) return super.getTextPlacementRect(size, length)
    const rule = this.getMetadata<string>(kvrMeta.txtRotRule)
    const box = this.box.getTransformMatrix()
    return placeInside(area, box, this.getLineWidth(), rule, findPlacement(this.node)?.multiply(box))
  }
  /** Beside the part that lies at the middle of the side, and clear of all that is drawn there. */
  override getTextAnchors(size: number, length: number): GeomPoint[] {
    const middles = super.getTextAnchors(size, length)
    const position = this.getTextPosition()
    if (position === undefined || !OUTSIDE.includes(position)) return middles
    // Turns a position into an index among the four middles, with the opposite one two further on:
    // position 1 gives 2 and 0, and position 0 gives 3 and 1.
    const [side, opposite] = [3 - position, (5 - position) % 4]
    const { cx, cy } = middles[side].subtract(middles[opposite])
    const extent = Math.hypot(cx, cy)
    // Middles that coincide give no direction, and dividing by their distance would yield NaN.
    if (!extent) return middles
    const start = this.content.followParts(middles[side], this.box.getTransformMatrix())
    const direction = { x: cx / extent, y: cy / extent }
    // A label whose length isn't known yet is taken to be five times as long as its font size.
    const reach = reachOf(this.getDrawnOutlines(), start, direction, length || 5 * size)
    // Both middles are shifted, so that their distance and direction stay the same. With the side
    // at (10, 0), its opposite at (0, 0), unbent parts and a reach of 2, they end up at (12, 0)
    // and (2, 0).
    middles[side] = movedBy(start, reach * direction.x, reach * direction.y)
    middles[opposite] = movedBy(middles[side], -cx, -cy)
    return middles
  }
  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }
  override getAutoTextSizeRule(): AutoTextSize | undefined {
    return this.getMetadata(kvrMeta.autoTextSize)
  }
  override getAutoTextSize(): boolean {
    const rule = this.getAutoTextSizeRule()
    return rule === autoTextSize.full || rule === autoTextSize.shrink
  }

  override createTextChild(): SVGElement {
    const child = createTextShape(this.box.getMiddle(), role.text)
    // The label goes below the drop target in drawing order, or to the end if there is none.
    this.node.insertBefore(child, this.getComponent(role.dropTarget) ?? null)
    // A font size that is missing or 0 on the symbol gives way to that of the view.
    const size = readNumber(this.node, svgAttr.fontSize) || this.getInitialFontSize()
    if (size) this.setTextSizeNoRefresh(size)
    this.dressText()
    return child
  }
  /** Beside the symbol it has a background; in it, it is wrapped. */
  private dressText(): void {
    const text = this.getTextAgent()
    // A symbol without a stored position is treated as if its label were inside.
    const isInside = (this.getTextPosition() ?? INSIDE) === INSIDE
    text?.setMetadata(kvrMeta.autoTextSize, this.getAutoTextSizeRule())
    text?.setBackgroundColor(isInside ? TransparentColor : Color.white)
    text?.setAutoWrap(isInside)
  }
  /** Outside, it remembers the colour that it had inside. */
  override setTextPosition(position: number): void {
    const before = this.getTextPosition()
    if (position === before || !this.isValidTextPosition(position)) return
    this.setMetadata(kvrMeta.textPosn, position)
    const color = this.getTextColor()
    // Leaving the inside saves the colour and puts on one for the outside. Coming back takes the
    // saved colour, or keeps the present one if none was saved. A move from one side to another
    // leaves the colour alone.
    if (before === INSIDE && color) {
      this.setMetadata(kvrMeta.textInSymbolColor, color.toUpperCase())
      this.setTextColor(colorOutside(color))
    } else if (position === INSIDE) {
      this.setTextColor(this.getMetadata<string>(kvrMeta.textInSymbolColor) || color)
    }
    // Background and wrapping depend on the new position, so they are set before the label is
    // placed.
    this.dressText()
    this.refreshTextPlacement()
  }

  // ── Its look.

  override setStrokeColor(color: string | undefined): void {
    super.setStrokeColor(color)
    this.refreshNonCoreElements()
  }
  override setLineWidth(width: number | undefined): void {
    super.setLineWidth(width)
    this.refreshNonCoreElements()
  }
  getTerminatorStyle(): TerminatorStyle | undefined {
    return this.projection?.getTerminatorStyle()
  }
  setTerminatorStyle(style: TerminatorStyle): void {
    // Without a projection there is no terminator: the setters then change nothing and the getters
    // give undefined.
    this.projection?.setTerminatorStyle(style)
    this.refreshNonCoreElements()
  }
  getTerminatorWidth(): number | undefined {
    return this.projection?.getTerminatorWidth()
  }
  setTerminatorWidth(width: number): void {
    this.projection?.setTerminatorWidth(width)
    this.refreshNonCoreElements()
  }
  showOutlineOnly(): void {
    showOutlineOnly(this.node, this.content.node)
  }

  // ── Other aspects, copies, and its pieces.

  override getRingNextSymbolName(direction?: ChangeAspectType): string | undefined {
    return findAspect(this, direction)
  }
  ringNext(symbolText: string, commands: ShapeCommand[]): SVGElement | undefined {
    // The selected key belongs to a part of the present drawing, so the selection is dropped
    // before that is exchanged.
    this.notifyUnselected()
    return ringNext(this, symbolText, commands)
  }
  adoptDrawing(other: Articulating): void {
    // The elements are moved out of the other symbol, which is left without them. initStart has to
    // follow, as the content field would otherwise still point to the container that was replaced.
    this.core.replaceWith(other.core)
    this.content.node.replaceWith(other.content.node)
    this.initStart()
  }
  getTurns(): PartTurn[] {
    return this.content.getTurns()
  }
  setTurns(turns: readonly PartTurn[]): PartTurn[] {
    // Gives back the turns that didn't take, because their part is missing or refused them. If
    // there is a part 2 but no part 5, turns for both return the one for 5, provided that 2
    // accepts its own.
    return turns.filter((turn) => !this.content.getPart(turn.key)?.setTurn(turn))
  }

  override clone(): SVGElement {
    const copy = super.clone()
    // The copy goes without the drop target, which refreshNonCoreElements looks after for a symbol
    // in the drawing.
    getComponent(copy, role.dropTarget)?.remove()
    return copy
  }
  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement {
    return cloneSeen(this, Matrix.from(matrix))
  }
  unGroup(): SVGElement[] {
    return takeApart(this)
  }
}

/**
 * Three corners a, b and c give "aLbLcZ"; the leading M is left to the caller, which also joins
 * several outlines with it.
 */
const closePath = (corners: readonly GeomPoint[]) => `${corners.join('L')}Z`

registerShape(agentName.articulating, Articulating)
