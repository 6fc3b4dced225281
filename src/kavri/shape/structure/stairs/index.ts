/*
 * Draws a straight flight of stairs along a core path, with an arrow for the direction and an
 * optional text. The path holds the place and length, while metadata holds the tread sizes and
 * whether the arrow shows. Setters change one of these and then redraw, which derives the outline,
 * the shaft and the arrowhead anew before the inherited parts are refreshed. There is no rotation
 * to read back from the path, so the alignment angle is remembered in a field and only the
 * difference is turned.
 */
import { type _PosnBase, PosnStairs } from '../../../position'
import {
  agentName,
  Color,
  kvrMeta,
  Limits,
  role,
  strokePattern,
  symbolAlign,
  symbolAlignInfo,
  terminatorStyle,
  textPosition,
} from '../../../tenum'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { oneFoot } from '../../../utility/Measurement'
import { parseBoolean } from '../../../utility/Utility'
import { directionShaft, stairsPathData, type Treads } from '../../../walls/stairs'
import { agentOf, registerShape } from '../../agents'
import { placeText } from '../../basic/axial/textPlace'
import { PolyArc } from '../../basic/polyArc'
import { createTerminator } from '../../basic/terminator/create'
import type { DragHandleDef } from '../../DragHandleDef'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinSegmentEdits } from '../../mixins/_MixinSegmentEdits'
import { _MixinText } from '../../mixins/_MixinText'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { reconcileParts, replacePart } from '../../parts'
import { _ShapeBase } from '../../ShapeBase'
import type { DragOptions, MenuItem } from '../../types'
import { drawBand } from '../band'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinLineStyle,
  _MixinText,
  _MixinTransparency,
  _MixinSegmentEdits,
)

/** Inches, as all lengths here. */
const DEFAULT_WIDTH = Limits.defaultTreadWidth * oneFoot
/**
 * The limits count feet, hence the factor.
 */
const DEFAULT_DEPTH = Limits.defaultTreadDepth * oneFoot
/** A stored tread that is shallower can't be meant. */
const LEAST_DEPTH = 0.5
/** In line widths. */
const ARROW_WIDTH = 4

/**
 * What is added to an alignment so that this side faces the wall. Left and right are the other way round than
 * for counter tops, on purpose: items of libraries rely on both.
 */
const FACING = new Map<unknown, number>([
  [symbolAlignInfo.bottom, 180],
  [symbolAlignInfo.left, 90],
  [symbolAlignInfo.right, 270],
])

/** A flight of stairs seen from above: as many whole treads as fit along a path. */
export class Stairs extends Base {
  override version = 1
  override propertyUI = 'StairsPropertyUI'
  /** Degrees. The path has no rotation of its own from which an alignment could count. */
  private _alignRotation = 0

  /**
   * coreAgent may be read only after the mixin has succeeded, and it must be able to take end
   * points.
   */
  override initStart(): boolean {
    return this.initCoreMixin() && 'setPointStart' in this.coreAgent
  }
  /**
   * The entries are only stored here; nothing is drawn yet. The top side is the one that adds
   * nothing to an alignment.
   */
  override initNew(): boolean {
    this.setMetadata(kvrMeta.stairTreadWidth, DEFAULT_WIDTH)
    this.setMetadata(kvrMeta.stairTreadDepth, DEFAULT_DEPTH)
    this.setMetadata(kvrMeta.textPosn, textPosition.center)
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.showDirection, true)
    this.setMetadata(kvrMeta.symbolAlign, symbolAlign.wall)
    this.setMetadata(kvrMeta.symbolAlignInfo, symbolAlignInfo.top)
    return true
  }
  override initComplete(): boolean {
    // A shape that already has its selectable part keeps what is drawn. Otherwise just the treads
    // and arrow are made, without the inherited refresh.
    if (!this.getComponent(role.selectable)) this.drawTreads()
    return true
  }

  // ── The path and the treads.

  private get path(): PolyArc {
    return agentOf(this.core, PolyArc)
  }
  /**
   * Goes through the getters, so that drawing and position records work with checked sizes and not
   * with the raw metadata.
   */
  private getTreads(): Treads {
    return { width: this.getTreadWidth(), depth: this.getTreadDepth() }
  }
  /**
   * The value is stored as given; it is the getters that replace what they can't use.
   */
  private change(key: string, value: unknown): void {
    this.setMetadata(key, value)
    this.refreshNonCoreElements()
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
  setPointStart(point: PointLike): void {
    // Ignoring a start that equals the stop keeps the path from losing its length. The same holds
    // the other way round below.
    if (this.getPointStop()?.isEqual(point)) return
    this.path.setPointStart(point)
    this.refreshNonCoreElements()
  }
  setPointStop(point: PointLike): void {
    if (this.getPointStart()?.isEqual(point)) return
    this.path.setPointStop(point)
    this.refreshNonCoreElements()
  }

  getTreadDepth(): number {
    const depth = Number(this.getMetadata(kvrMeta.stairTreadDepth))
    // 0.5 is still accepted, while 0.4, or an entry that is no number, gives the default. The
    // limit also keeps a depth of 0 from the code that fits treads into the length.
    return Number.isFinite(depth) && depth >= LEAST_DEPTH ? depth : DEFAULT_DEPTH
  }
  setTreadDepth(depth: number): void {
    this.change(kvrMeta.stairTreadDepth, depth)
  }
  getTreadWidth(): number {
    const width = Number(this.getMetadata(kvrMeta.stairTreadWidth))
    // An undefined entry turns into NaN and so gives the default.
    return Number.isFinite(width) ? width : DEFAULT_WIDTH
  }
  setTreadWidth(width: number): void {
    this.change(kvrMeta.stairTreadWidth, width)
  }
  getShowDirection(): boolean {
    // Without an entry the arrow is shown.
    return parseBoolean(this.getMetadata(kvrMeta.showDirection) ?? true)
  }
  setShowDirection(show: unknown): void {
    this.change(kvrMeta.showDirection, parseBoolean(show))
  }
  override setStrokeColor(color: string | undefined): void {
    // The arrowhead is built with the stroke color as a fixed value, so it has to be made again
    // after the color is set.
    super.setStrokeColor(color)
    this.refreshNonCoreElements()
  }
  override setLineWidth(width: number | undefined): void {
    // The size of the arrowhead and its distance from the shaft depend on the line width, so the
    // redraw comes after it.
    super.setLineWidth(width)
    this.refreshNonCoreElements()
  }

  // ── What is drawn.

  override refreshNonCoreElements(): void {
    // Own parts come first and the inherited refresh last.
    this.drawTreads()
    super.refreshNonCoreElements()
  }
  private drawTreads(): void {
    // When no outline comes back, the old band stays, but the arrow is still brought up to date.
    const outline = stairsPathData(this.path.getGeomPolyArc(), this.getTreads())
    if (outline) drawBand(this.node, outline, this.path.getSvgPathData())
    // Undefined when the direction is hidden or no shaft is found; both parts of the arrow below
    // depend on it.
    const shaft = this.getShaft()
    const attributes = { fill: 'none', d: shaft?.getSvgPathData() }
    reconcileParts(this.node, {
      [role.directionIndicator]: shaft && { tag: 'path', agent: agentName.polyArc, attributes },
    })
    // The head is made anew each time and placed right after the shaft line, which therefore has
    // to exist already. Coming later in the document, it is painted over the line.
    replacePart(this.node, role.stopTerminator, shaft && this.createArrowhead(shaft), (head) =>
      this.getComponent(role.directionIndicator)?.after(head),
    )
  }
  private getShaft(): GeomSegment | undefined {
    return this.getShowDirection() ? directionShaft(this.path.getGeomPolyArc(), this.getTreads()) : undefined
  }
  private createArrowhead(shaft: GeomSegment): SVGElement {
    const lineWidth = this.getLineWidth()
    const width = ARROW_WIDTH * lineWidth
    // With a line width of 2 the head is 8 wide and its tip lies 12 beyond the end of the shaft,
    // on the same straight line.
    const tip = shaft.getAlignmentAtLength(shaft.getLength() + 1.5 * width).ptAlign
    const { terminator } = createTerminator({
      tip,
      angleAt: () => shaft.ptStop.getInclineAngle(tip),
      width,
      style: terminatorStyle.arrowSimple,
      lineWidth,
      color: this.getStrokeColor(),
      role: role.stopTerminator,
    })
    // Set on the head itself, so that a fill opacity inherited from the group can't make it
    // see-through.
    terminator.setAttribute('fill-opacity', '1')
    return terminator
  }

  // ── The text.

  override getSupportedTextPositions(): number[] {
    const { topLeft, topMiddle, topRight, bottomRight, bottomMiddle, bottomLeft, center } = textPosition
    return [topLeft, topMiddle, topRight, bottomRight, bottomMiddle, bottomLeft, center]
  }
  private hasTextOnTreads(): boolean {
    // A missing position counts as the centre. Wherever this is false, a position is therefore
    // set, which getTextPlacementRect relies on.
    return (this.getTextPosition() ?? textPosition.center) === textPosition.center
  }
  override getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
    const text = { size, length, pathLength: this.getLength(), startTerminator: 0, stopTerminator: 0 }
    if (!this.hasTextOnTreads()) {
      // Beside the stairs the text must clear the whole width: treads 36 wide with a line of 1
      // count as a path 37 wide.
      const pathWidth = this.getLineWidth() + this.getTreadWidth()
      return placeText({ ...text, position: this.getTextPosition()!, pathWidth }, (along, normal) =>
        this.path.getAlignmentAtLength(along, normal),
      )
    }
    // On the treads the text belongs at the middle of the shaft, whatever place along the path is
    // asked for. Without a shaft it goes by the path.
    const shaft = this.getShaft()
    const place = placeText(
      { ...text, position: textPosition.topMiddle, pathWidth: this.getLineWidth() },
      (along, normal) =>
        shaft?.getAlignmentAtLength(shaft.getLength() / 2, normal) ?? this.path.getAlignmentAtLength(along),
    )
    // The place was worked out as if the text stood above the line; this moves it onto the line.
    if (place) place.alignVert = 'center'
    return place
  }
  override createTextChild(): SVGElement | undefined {
    const child = super.createTextChild()
    // Set without a refresh, because the one at the end covers size and background together.
    if (this.hasTextOnTreads()) this.setTextSizeNoRefresh(Limits.defaultStairTextSize)
    // The white ground covers the part of the arrow that runs behind the text.
    this.getTextAgent()?.setBackgroundColor(Color.white)
    this.refreshNonCoreElements()
    return child
  }
  override adjustTextSize(factor: number, role?: string): void {
    // Text on the treads keeps its size; only text beside them is scaled.
    if (!this.hasTextOnTreads()) super.adjustTextSize(factor, role)
  }

  // ── Moving and changing it.

  override offset(dx: number, dy: number): void {
    // The path itself is moved, and everything derived from it is drawn again at the new place.
    this.path.offset(dx, dy)
    this.refreshNonCoreElements()
  }
  override getPosition(): PosnStairs {
    // These are the sizes in effect, so a record holds the default where the metadata had no
    // usable value.
    const { width: treadWidth, depth: treadDepth } = this.getTreads()
    return new PosnStairs({ core: this.path.getPosition(), treadWidth, treadDepth })
  }
  override setPosition(record: _PosnBase): void {
    const { core, treadWidth, treadDepth } = record as PosnStairs
    this.path.setPosition(core)
    // Both sizes are written in one metadata transaction, and the single redraw follows when path
    // and sizes are all in place.
    this.beginMetaDataTransaction()
    this.setMetadata(kvrMeta.stairTreadDepth, treadDepth)
    this.setMetadata(kvrMeta.stairTreadWidth, treadWidth)
    this.endMetaDataTransaction()
    this.refreshNonCoreElements()
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    // The inherited drag works on the path, so it gets the path's own record out of the one for
    // the stairs. No start is passed on as none.
    super.dragHandle(start && (start as PosnStairs).core, handle, dx, dy, options)
  }
  override getCustomMenuItems(point: GeomPoint): MenuItem[] {
    const items: MenuItem[] = []
    // The path adds its entries to the array it is given.
    this.path.addCustomSegmentMenus(items, point)
    return items
  }

  /**
   * Stairs can be aligned whatever their metadata says, unlike counter tops.
   */
  override isAlignable(): boolean {
    return true
  }
  override setAlignmentRotation(angleDeg: number): boolean {
    const target = angleDeg + (FACING.get(this.getMetadata(kvrMeta.symbolAlignInfo)) ?? 0)
    // For the right side and an angle of 0 the target is 270: the first call turns by 270 and
    // returns true, the second finds a difference of 0 and returns false. An angle of 90 after
    // that turns by 90 more.
    const turn = target - this._alignRotation
    this._alignRotation = target
    if (turn) this.rotate(turn)
    return turn !== 0
  }
}

// Runs on import and ties the agent name to this class.
registerShape(agentName.stairs, Stairs)
