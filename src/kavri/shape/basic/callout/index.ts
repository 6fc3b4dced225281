/*
 * Makes the callout a shape that can be drawn, edited and numbered. The core is a leader line from
 * tip to box; text, box, underline, arrowhead and visible line are derived from it and from the
 * metadata. Changes to points, text, line width and box type end in refreshNonCoreElements, which
 * works from the text to the box and then to the arrowhead. Rotation is kept on the box alone and
 * read from there. Numbered callouts get their text through the diagram manager and keep the box
 * clear of the tip. The editor draws through the mouse methods and later drags handles, whose
 * index picks the branch in dragHandle.
 */
import { type _PosnBase, PosnCallout } from '../../../position'
import {
  agentName,
  type CalloutBoxType,
  Color,
  calloutBoxType,
  DrawStatus,
  HandleBehavior,
  kvrMeta,
  Limits,
  role,
  strokePattern,
  svgAttr,
  Topic,
  terminatorStyle,
  terminatorType,
} from '../../../tenum'
import { publish } from '../../../topic'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { Measurement } from '../../../utility/Measurement'
import { parseBoolean } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { getMeasuredLines } from '../../../utility/UtilityText'
import { agentOf, registerShape } from '../../agents'
import { toBox } from '../../base/box'
import type { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinTerminators } from '../../mixins/_MixinTerminators'
import { _MixinText } from '../../mixins/_MixinText'
import type { TextAgent } from '../../mixins/_MixinTextBase'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import { rotationHandlePoint } from '../../mixins/rotationHandle'
import { rotationText } from '../../mixins/transformText'
import { movedBy } from '../../movedBy'
import { boxAround } from '../../partBoxes'
import { replacePart } from '../../parts'
import { _ShapeBase } from '../../ShapeBase'
import type { ActionButtonDefs, DragOptions, DrawEvent, DrawResult } from '../../types'
import { getNumberAppearance, getViewFontSize } from '../../viewFontSize'
import type { Rect } from '../closed/rect'
import { Line } from '../line'
import { createTerminator } from '../terminator/create'
import { CALLOUT_LINE_WIDTH } from './create'

/**
 * The overrides in Callout that call super, such as setLineWidth, setTextContent and notifyAdded,
 * continue into what is composed here.
 */
const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinText,
  _MixinLineStyle,
  _MixinTransparency,
  _MixinTerminators,
  _MixinViewVisibility,
)

/** Width of the box without a text, in text sizes. */
const EMPTY_WIDTH = 5
/** A part without a line of its own, or with that of the callout. */
const NO_STROKE = { [svgAttr.strokeOpacity]: 0, [svgAttr.strokeWidth]: 0 }
/**
 * Has the keys of NO_STROKE, so that switching between box and underline leaves no zero behind
 * from the type before.
 */
const OWN_STROKE = { [svgAttr.strokeOpacity]: null, [svgAttr.strokeWidth]: null }

/** Of the room that box and arrowhead take on the leader. */
const CLEARANCE = 1.1

/** Indices of handles; that of the rotation handle is -1. */
const TIP = 1
/**
 * dragHandle compares against these two and treats every other index as the rotation handle, so a
 * further handle needs a branch of its own there.
 */
const BOX = 2
/** Index of the side of the box that the floating button stands beside. */
const RIGHT = 2

/** A label that points to what it says something about. */
export class Callout extends Base {
  override version = 1
  /** How much of the leader the arrowhead covers, in inches. */
  private terminatorLength = 0
  override propertyUI = 'CalloutPropertyUI'

  // ── A leader from what the callout points to, its tip, to the middle of its box.

  get leader(): Line {
    // Always the full line from tip to middle of the box. The line on screen is a shortened copy
    // that each refresh replaces, so lengths and points have to be read here.
    return agentOf(this.core, Line)
  }
  /**
   * Undefined until drawBox has run once, which needs a text; callers therefore use it with a
   * question mark.
   */
  get box(): Rect | undefined {
    return this.getComponentAgent<Rect>(role.calloutRect)
  }

  override initStart(): boolean {
    // The core has to be set up before the leader can be looked up in it. The test for the method
    // turns down a core that does not act as a line.
    return this.initCoreMixin() && typeof this.leader.setPointStart === 'function'
  }
  override initNew(): boolean {
    const defaults = {
      [kvrMeta.strokePattern]: strokePattern.solid,
      [kvrMeta.terminatorType]: terminatorType.startOnly,
      [kvrMeta.terminatorStyle]: terminatorStyle.arrowSimple,
      [kvrMeta.terminatorWidth]: this.getTerminatorProportions().usual * CALLOUT_LINE_WIDTH,
      [kvrMeta.calloutBoxType]: calloutBoxType.box,
      [kvrMeta.autoNumber]: false,
    }
    // Written before the line width is set below, because setLineWidth scales the arrowhead width
    // that is stored here.
    for (const [key, value] of Object.entries(defaults)) this.setMetadata(key, value)
    const size = this.getInitialFontSize()
    // The arrowhead follows in proportion. With a text size of 0.25 the line becomes 0.05, and an
    // arrowhead of five line widths becomes 0.25, as wide as the text is high. Without a view font
    // size the line keeps the width it was created with.
    if (size) this.setLineWidth(size / 5)
    return true
  }
  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }
  override getTerminatorProportions() {
    return { least: 2, usual: 5 }
  }

  getLength(): number {
    return this.leader.getLength()
  }
  getPointStart(): GeomPoint {
    return this.leader.getPointStart()
  }
  getPointStop(): GeomPoint {
    return this.leader.getPointStop()
  }
  /** The ends never meet. */
  setPointStart(point: PointLike): void {
    // A leader without length would have no direction for the arrowhead, so such a point is
    // ignored and the old one stays.
    if (this.getPointStop().isEqual(point)) return
    this.leader.setPointStart(point)
    this.refreshNonCoreElements()
  }
  setPointStop(point: PointLike): void {
    if (this.getPointStart().isEqual(point)) return
    this.leader.setPointStop(point)
    this.refreshNonCoreElements()
  }

  override offset(dx: number, dy: number): void {
    // Moving the leader is enough: the refresh centres text, box and underline on its new end.
    this.leader.offset(dx, dy)
    this.refreshNonCoreElements()
  }
  /** Only the box turns, with the text in it. */
  override getRotation(): number {
    // The callout stores no angle of its own. Before there is a box the answer is 0, which
    // placeAtStop relies on for the first drawing.
    return this.box?.getRotation() ?? 0
  }
  override getPosition(): PosnCallout {
    // The record of the box is there for its rotation as well; it is undefined as long as no box
    // is drawn.
    return new PosnCallout({ core: this.leader.getPosition(), rectangle: this.box?.getPosition() })
  }
  override setPosition(record: _PosnBase): void {
    const { core, rectangle } = record as PosnCallout
    this.leader.setPosition(core)
    // Brings back the angle that the refresh below reads through getRotation. The refresh then
    // works out the place and size of the box anew from the leader and the text.
    if (rectangle) this.box?.setPosition(rectangle)
    this.refreshNonCoreElements()
  }

  // ── Draws the text, the box around it, the arrowhead and the line between them.

  override refreshNonCoreElements(): void {
    // The order matters: without a text element there is nothing to measure and no place to insert
    // the box. A callout outside the document gets no text here, so only its arrowhead and line
    // are drawn until notifyAdded refreshes it.
    const text = this.getTextAgent() ?? this.addText()
    text?.refresh()
    if (text && text.getTextSize() > 0) this.drawBox(this.fitBox(text))
    this.refreshTerminators()
  }
  private addText(): TextAgent | undefined {
    // A text gives the diagram its text size: that must happen in the step that adds the shape.
    if (!this.node.isConnected) return undefined
    this.createTextChild()?.setAttribute(svgAttr.stroke, Color.black)
    return this.getTextAgent()
  }
  override getTextPlacementRect(size: number, length: number): GeomAlignRect {
    // The arguments change places: the length of the text runs along the width, its size along the
    // height.
    return this.placeAtStop(length, size)
  }
  private placeAtStop(width: number, height: number): GeomAlignRect {
    const rAlign = new GeomRect({ x: 0, y: 0, width, height }).CenterAt(this.getPointStop())
    return new GeomAlignRect({ rAlign, rotateDeg: this.getRotation() })
  }

  /** The box with some room around the text. */
  private fitBox(text: TextAgent): GeomAlignRect {
    // For an empty text five text sizes take the place of the measured length. With text size 0.2
    // and line width 0.03 the box is 1 + 0.2 + 0.06 = 1.26 wide, so there is still something to
    // see and to grab.
    const size = text.getTextSize()
    const { lines, maxTextLength } = getMeasuredLines(text.getTextContent(), text.node)
    const width = text.getTextContent() ? maxTextLength : EMPTY_WIDTH * size
    const border = 2 * this.getLineWidth()
    return this.placeAtStop(width + size + border, lines.length * size + size / 2 + border)
  }
  private drawBox(place: GeomAlignRect): void {
    const type = this.getBoxType()
    // Scaled by the line, so corners look alike at any width: a line of 0.03 gives a radius of
    // 0.12 with a box and 0.003 with the other types.
    const radius = (type === calloutBoxType.box ? 4 : 0.1) * this.getLineWidth()
    const { rotateDeg, rAlign } = place
    const center = rAlign.Center()
    // Undoes in advance what the transform does to the middle, as that turns about the origin. A
    // stop point of (6, 2) at 180 degrees is written as a middle of (-6, -2) and shown at (6, 2).
    center.rotateDeg(-rotateDeg, { x: 0, y: 0 })
    const { x, y, width, height } = toBox(rAlign.clone().CenterAt(center))
    writeAttributes(this.getBoxElement(), {
      ...{ x, y, width, height, rx: radius, ry: radius },
      transform: rotateDeg ? rotationText(rotateDeg) : null,
      ...(type === calloutBoxType.box ? OWN_STROKE : NO_STROKE),
    })
    // The second and third corners are bottom left and bottom right, already turned with the box,
    // so the line is written without a transform.
    const [, from, to] = place.getPolygonVertices()
    writeAttributes(this.getUnderlineElement(), {
      ...{ x1: from.x, y1: from.y, x2: to.x, y2: to.y },
      ...(type === calloutBoxType.underline ? OWN_STROKE : NO_STROKE),
    })
  }
  private getBoxElement(): SVGElement {
    const existing = this.getComponent(role.calloutRect)
    if (existing) return existing
    const box = createSvgElement('rect', role.calloutRect)
    // A fill of its own, since the group's fill is the colour of the lines and would be inherited.
    box.setAttribute(svgAttr.fill, Color.white)
    // SVG paints in document order, so the box has to stand before the text or it would cover it.
    this.getTextChild()?.before(box)
    return box
  }
  private getUnderlineElement(): SVGElement {
    const existing = this.getComponent(role.calloutUnderline)
    if (existing) return existing
    const underline = createSvgElement('line', role.calloutUnderline)
    this.getTextChild()?.after(underline)
    return underline
  }

  override refreshTerminators(): void {
    const { terminator, length } = createTerminator({
      tip: this.getPointStart(),
      // Passed as a function because the arrowhead asks for the direction at a distance from the
      // tip of its own choosing.
      angleAt: (distance) => this.leader.getStartAngle(distance),
      width: this.getTerminatorWidth() ?? 0,
      style: this.getTerminatorStyle(),
      lineWidth: this.getLineWidth(),
      color: this.getStrokeColor(),
      role: role.startTerminator,
    })
    // Kept for clearTip, which adds it to the room that the box needs.
    this.terminatorLength = length
    replacePart(this.node, role.startTerminator, terminator, (part) => this.node.append(part))
    // Only the tip end is shortened, by what the arrowhead covers; the other end runs on to the
    // middle of the box.
    const line = this.leader.copyTrimmedShape(length, 0, role.visibleCore)
    // Under the box, which hides its end.
    replacePart(this.node, role.visibleCore, line, (part) => this.core.before(part))
  }

  getBoxType(): CalloutBoxType {
    return this.getMetadata(kvrMeta.calloutBoxType) ?? calloutBoxType.box
  }
  setBoxType(type: CalloutBoxType): void {
    this.setMetadata(kvrMeta.calloutBoxType, type)
    this.refreshNonCoreElements()
  }
  /** The arrowhead grows and shrinks with the line. */
  override setLineWidth(width: number, noRefresh = false): void {
    // Written this way round so that NaN is turned down along with zero and negative widths.
    if (!(width > 0)) return
    const before = this.getLineWidth()
    super.setLineWidth(Math.min(width, Measurement.convertToStandardUnits(Limits.maxLineWidth)))
    // Leaves before the arrowhead is scaled, so a caller that passes noRefresh gets the new line
    // with the old arrowhead width.
    if (noRefresh) return
    const terminator = this.getTerminatorWidth()
    if (terminator && before && this.getTerminatorType() !== terminatorType.none)
      this.setTerminatorWidth((terminator * this.getLineWidth()) / before)
    this.refreshNonCoreElements()
  }

  /** The colour of the box; that of all lines is the stroke. */
  override getFillColor(): string | undefined {
    return this.box?.getFillColor()
  }
  override setFillColor(color: string | undefined): void {
    this.box?.setFillColor(color)
  }
  override setStrokeColor(color: string | undefined): void {
    this.setShapeAttr(svgAttr.stroke, color)
    // The group's fill goes with its stroke. The arrowhead is built with the colour as an
    // argument, hence the redraw.
    this.setShapeAttr(svgAttr.fill, color)
    this.refreshTerminators()
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    const parts = [role.core, role.calloutRect, role.startTerminator]
    return boxAround(parts.map((part) => this.getComponentAgent(part)?.getBoundingBox()))
  }

  // ── What the callout says: a text of the user, or the next free number.

  override canAutoNumber(): boolean {
    return true
  }
  override getAutoNumber(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.autoNumber))
  }
  /** Turned off, the number goes. */
  setAutoNumber(value: unknown): void {
    // Must be stored before the next line, which reads it back. When it is off, setTextContent
    // finds no numbering left to end.
    this.setMetadata(kvrMeta.autoNumber, parseBoolean(value))
    if (this.getAutoNumber()) kavri.diagramManager.updateAutoNumberedShapeText(this)
    else this.setTextContent('')
  }
  /** Takes a number, the size and line that numbers have, and its distance from the tip. */
  private becomeNumber(): void {
    // The number comes first and the text size last: setTextSize ends in clearTip, which needs the
    // final text, line and arrowhead to know how much room they take.
    kavri.diagramManager.updateAutoNumberedShapeText(this)
    const { textSize, lineWidth } = getNumberAppearance()
    this.setLineWidth(lineWidth)
    this.setTextSize(textSize)
  }
  override notifyAdded(isFirstTime?: boolean): void {
    super.notifyAdded(isFirstTime)
    // A plain callout gets its text and box here, now that it is in the document. A numbered one
    // takes the standard size and line only the first time; when it is added again it keeps its
    // own and just has its number updated.
    if (!this.getAutoNumber()) this.refreshNonCoreElements()
    else if (isFirstTime) this.becomeNumber()
    else kavri.diagramManager.updateAutoNumberedShapeText(this)
  }

  /** Whoever types over a number ends the numbering. */
  override setTextContent(text: string, keepAutoNumber?: unknown): void {
    // A truthy keepAutoNumber lets a caller write the text without ending the numbering.
    if (!keepAutoNumber && this.getAutoNumber()) this.setMetadata(kvrMeta.autoNumber, false)
    // The refresh creates the text element that super then fills.
    if (!this.getTextChild()) this.refreshNonCoreElements()
    super.setTextContent(text)
    this.onTextChange()
  }
  override setTextSize(size: number): void {
    super.setTextSize(size)
    // Redraws the box at its new size, which clearTip measures next.
    this.onTextChange()
    this.clearTip()
  }
  override adjustTextSize(factor: number): void {
    super.adjustTextSize(factor)
    this.onTextChange()
    this.clearTip()
  }
  override setTextBold(on: boolean): void {
    super.setTextBold(on)
    this.onTextChange()
  }
  override setTextItalic(on: boolean): void {
    super.setTextItalic(on)
    this.onTextChange()
  }
  private onTextChange(): void {
    this.refreshNonCoreElements()
    // The handle of the box is as large as the box, so it has to follow each change of the text.
    if (kavri.diagramManager.isShapeSelected(this.getId())) this.dragHandlesRefresh()
  }

  /** Moves the box of a number away from the arrowhead when it covers that. */
  private clearTip(): void {
    const box = this.box?.getBox()
    // A leader of length 0 gives no direction to move the box in.
    if (!box || !this.getAutoNumber() || !this.getLength()) return
    // Half the diagonal is as far as the box reaches from its middle, whatever its rotation. A box
    // of 0.6 by 0.8 and an arrowhead of 0.3 need 1.1 * (0.5 + 0.3) = 0.88, so a leader of 0.5 is
    // lengthened to 0.88 and one of 1 is left alone.
    const room = CLEARANCE * (Math.hypot(box.width, box.height) / 2 + this.terminatorLength)
    if (this.getLength() >= room) return
    const stop = this.getPointStart()
    stop.offsetToward(this.getPointStop(), room)
    this.setPointStop(stop)
    if (!kavri.diagramManager.isShapeSelected(this.getId())) return
    this.selectionMarksRefresh()
    this.dragHandlesRefresh()
  }

  // ── What the editor asks of it.

  override mustSelectAfterDraw(): boolean {
    return true
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override supportsMeasurementPointSnap(): boolean {
    return true
  }

  override drawOnMouseMove(_ptStart: GeomPoint, event: DrawEvent): DrawResult {
    this.drawTo(event.kavriUserPt)
    return DrawStatus.CONTINUE
  }
  override drawOnMouseUp(_ptStart: GeomPoint, event: DrawEvent): DrawResult {
    this.drawTo(event.kavriUserPt)
    return DrawStatus.COMPLETE
  }
  private drawTo(point: GeomPoint): void {
    const before = this.getPointStop()
    // Snapping works on a copy, so the point in the event stays as it came.
    const stop = point.clone()
    stop.SnapPoint(this.getPointStart())
    this.setPointStop(stop)
    this.refreshNonCoreElements()
    if (this.isInsideCanvasLimits()) return
    // Goes to the leader directly, because setPointStop refuses a point equal to the tip, and that
    // may be where the leader was before the first move.
    this.leader.setPointStop(before)
    this.refreshNonCoreElements()
  }
  /** What it says is asked for at once. */
  override drawComplete(): void {
    super.drawComplete()
    if (this.getAutoNumber()) {
      // clearTip does nothing while the leader has no length, so the number and its distance from
      // the tip are settled here, once the leader is drawn.
      this.becomeNumber()
      this.selectionMarksRefresh()
      this.dragHandlesRefresh()
    }
    kavri.diagramManager.shapeSelectById(this.getId())
    publish(Topic.cmdEditProperties)
  }

  /** The whole box is a handle. */
  override getDragHandleDefs(): DragHandleDef[] {
    const tip = this.createHandleDef(TIP, {
      index: TIP,
      behavior: HandleBehavior.endPointDrag,
      ptUser: this.getPointStart(),
    })
    const box = this.createHandleDef(BOX, {
      index: BOX,
      behavior: HandleBehavior.shapeDrag,
      ptUser: this.getPointStop(),
      largeHandleAlign: this.placeBox(),
    })
    // Of the box's own handles only the last, for rotation, is taken over; its size follows from
    // the text. Without a box there is none.
    const rotation = this.box?.getDragHandleDefsRect(false, true).slice(-1) ?? []
    return [tip, box, ...rotation]
  }
  private placeBox(): GeomAlignRect {
    // Only width and height are used: the x and y of the rect are values from before its
    // transform, so it is centred on the stop point again.
    const rAlign = new GeomRect(this.box?.getBox()).CenterAt(this.getPointStop())
    return new GeomAlignRect({ rAlign, rotateDeg: this.getRotation() })
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    // The position at the start of the drag; the distances count from there, not from the last
    // move.
    const { core, rectangle } = (start as PosnCallout | undefined) ?? this.getPosition()
    if (handle.index === TIP) {
      this.leader.dragHandle(core, handle, dx, dy, options)
    } else if (handle.index === BOX) {
      // Back to where the drag began, so that moves do not add up. From a start of (3, 2),
      // distances of 1 and -0.5 give (4, 1.5) however many moves came before.
      this.leader.setPosition(core)
      const { ptStart, ptStop } = core
      const stop = movedBy(ptStop, dx, dy)
      if (!options.suppressHandleSnap) stop.SnapPoint(ptStart)
      this.setPointStop(stop)
    } else {
      this.box?.dragHandleRotation(rectangle, dx, dy, options)
    }
    // After a rotation this turns the text and the underline along with the box.
    this.refreshNonCoreElements()
  }

  override getActionButtonDefs(): ActionButtonDefs {
    const tip = this.getPointStart()
    const [topLeft, bottomLeft, bottomRight, topRight] = this.placeBox().getPolygonVertices()
    const middles = [
      topLeft.MidPoint(bottomLeft),
      bottomLeft.MidPoint(bottomRight),
      bottomRight.MidPoint(topRight),
      topRight.MidPoint(topLeft),
    ]
    // Two buttons stand at the tip, each with a point of its own. The middles run left, bottom,
    // right, top, so index 2 is the right side, also when the box is turned.
    return { bl: tip, br: tip.clone(), tr: rotationHandlePoint(middles, RIGHT) }
  }
  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    for (const part of [this.leader, this.box]) {
      const mark = part?.getSelectionMarksShape()
      if (!mark) continue
      // Without a class and stroke attributes of their own, both marks inherit the stroke of the
      // group they are put in.
      mark.removeAttribute('class')
      agentOf(mark).removeStrokeAttributes()
      marks.append(mark)
    }
    return marks
  }
}

// Ties the class to the agent name that createCalloutShape gives its group.
registerShape(agentName.callout, Callout)
