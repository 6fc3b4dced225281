/*
 * Derives the visible parts of a callout from its leader and its text. refreshNonCoreElements runs
 * first through the text, whose size and measured lines give the box, then through the arrowhead,
 * whose length decides where the visible line begins. Parts are looked up by role in the node, so
 * a redraw reuses the box and underline and replaces the arrowhead and line. Changes to box type
 * and line width end in that same refresh, while a new stroke colour redraws only arrowhead and
 * line. Subclasses can read terminatorLength, which is up to date only after refreshTerminators.
 */
import {
  type CalloutBoxType,
  Color,
  calloutBoxType,
  kvrMeta,
  Limits,
  role,
  svgAttr,
  terminatorType,
} from '../../../tenum'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { Measurement } from '../../../utility/Measurement'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { getMeasuredLines } from '../../../utility/UtilityText'
import { toBox } from '../../base/box'
import { writeAttributes } from '../../elements'
import type { TextAgent } from '../../mixins/_MixinTextBase'
import { rotationText } from '../../mixins/transformText'
import { boxAround } from '../../partBoxes'
import { replacePart } from '../../parts'
import { createTerminator } from '../terminator/create'
import { CalloutBase } from './base'

/** Width of the box without a text, in text sizes. */
const EMPTY_WIDTH = 5
/** A part without a line of its own, or with that of the callout. */
const NO_STROKE = { [svgAttr.strokeOpacity]: 0, [svgAttr.strokeWidth]: 0 }
/**
 * Holds the same two keys as NO_STROKE, so a change of box type overwrites whatever the previous
 * type wrote on the part.
 */
const OWN_STROKE = { [svgAttr.strokeOpacity]: null, [svgAttr.strokeWidth]: null }

/** Draws the text, the box around it, the arrowhead and the line between them. */
export abstract class DecoratedCallout extends CalloutBase {
  /** How much of the leader the arrowhead covers, in inches. */
  protected terminatorLength = 0

  /**
   * The text has to come first: the box is sized by it and inserted next to its element. With a
   * text size of 0 the box is left as it was, but arrowhead and line are still drawn.
   */
  override refreshNonCoreElements(): void {
    const text = this.getTextAgent() ?? this.addText()
    text?.refresh()
    if (text && text.getTextSize() > 0) this.drawBox(this.fitBox(text))
    this.refreshTerminators()
  }
  private addText(): TextAgent | undefined {
    // The group carries the stroke colour of the callout; a stroke on the text element itself
    // keeps the letters from inheriting it.
    this.createTextChild()?.setAttribute(svgAttr.stroke, Color.black)
    return this.getTextAgent()
  }
  override getTextPlacementRect(size: number, length: number): GeomAlignRect {
    return this.placeAtStop(length, size)
  }
  private placeAtStop(width: number, height: number): GeomAlignRect {
    const rAlign = new GeomRect({ x: 0, y: 0, width, height }).CenterAt(this.getPointStop())
    return new GeomAlignRect({ rAlign, rotateDeg: this.getRotation() })
  }

  /** The box with some room around the text. */
  private fitBox(text: TextAgent): GeomAlignRect {
    // Half a text size of room goes to each side and a quarter above and below, plus one line
    // width all round. Text size 0.2, line width 0.02 and two lines with the longest 1.5 give a
    // width of 1.5 + 0.2 + 0.04 = 1.74 and a height of 0.4 + 0.1 + 0.04 = 0.54.
    const size = text.getTextSize()
    const { lines, maxTextLength } = getMeasuredLines(text.getTextContent(), text.node)
    const width = text.getTextContent() ? maxTextLength : EMPTY_WIDTH * size
    const border = 2 * this.getLineWidth()
    return this.placeAtStop(width + size + border, lines.length * size + size / 2 + border)
  }
  private drawBox(place: GeomAlignRect): void {
    const type = this.getBoxType()
    const radius = (type === calloutBoxType.box ? 4 : 0.1) * this.getLineWidth()
    const { rotateDeg, rAlign } = place
    const center = rAlign.Center()
    // The transform turns the rect about the origin, not about its own middle, so the middle is
    // first turned back by the same angle. At 180 degrees a middle of (10, 4) is written as (-10,
    // -4), and the transform brings it to (10, 4) again.
    center.rotateDeg(-rotateDeg, { x: 0, y: 0 })
    const { x, y, width, height } = toBox(rAlign.clone().CenterAt(center))
    writeAttributes(this.getBoxElement(), {
      ...{ x, y, width, height, rx: radius, ry: radius },
      transform: rotateDeg ? rotationText(rotateDeg) : null,
      ...(type === calloutBoxType.box ? OWN_STROKE : NO_STROKE),
    })
    // These corners are already turned, so the underline needs no transform.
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
    box.setAttribute(svgAttr.fill, Color.white)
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
      angleAt: (distance) => this.leader.getStartAngle(distance),
      width: this.getTerminatorWidth() ?? 0,
      style: this.getTerminatorStyle(),
      lineWidth: this.getLineWidth(),
      color: this.getStrokeColor(),
      role: role.startTerminator,
    })
    this.terminatorLength = length
    replacePart(this.node, role.startTerminator, terminator, (part) => this.node.append(part))
    // Cuts the arrowhead's length off the start only, so that the line does not show through the
    // tip. The core itself keeps its full length.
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
    if (!(width > 0)) return
    // Read before the change, since the arrowhead is scaled by the width really set, after the
    // cap. From 0.02 to 0.04, an arrowhead of 0.1 becomes 0.2.
    const before = this.getLineWidth()
    super.setLineWidth(Math.min(width, Measurement.convertToStandardUnits(Limits.maxLineWidth)))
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
    this.setShapeAttr(svgAttr.fill, color)
    this.refreshTerminators()
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    // The core stands in for the trimmed line, and a part that is not drawn yet counts as
    // undefined.
    const parts = [role.core, role.calloutRect, role.startTerminator]
    return boxAround(parts.map((part) => this.getComponentAgent(part)?.getBoundingBox()))
  }
}
