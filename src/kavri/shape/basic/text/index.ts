import { type _PosnBase, PosnText } from '../../../position'
import {
  type AutoTextSize,
  agentName,
  autoTextSize,
  kvrAttr,
  kvrMeta,
  role,
  svgAttr,
  TransparentColor,
  type TxtRotRule,
  txtRotRule,
} from '../../../tenum'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { Localization } from '../../../utility/Localization'
import { type AffineMatrix, Matrix, parseTransformItems } from '../../../utility/Matrix'
import { parseBoolean } from '../../../utility/Utility'
import { normalizeAngleDeg } from '../../../utility/UtilityMath'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import {
  computeAutoSizeMatrix,
  getAutoWrappedLines,
  getComputedTextLength,
  getFontExtent,
  getMeasuredLines,
  nonBreakingSpace,
  normalizeLineBreaks,
} from '../../../utility/UtilityText'
import { agentOf, dropAgent, registerShape } from '../../agents'
import { toBox } from '../../base/box'
import { readNumber, writeAttributes } from '../../elements'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import type { TextAgent } from '../../mixins/_MixinTextBase'
import { _ShapeBase } from '../../ShapeBase'
import { createWrapper } from '../../symbol/cluster/create'
import { findPlacement } from '../../symbol/group/seen'
import { findTurnBack, verticalScale } from '../../symbol/group/textMatrix'
import { isFromLibrary } from '../../symbol/source'
import { getTextPlacementRectFunction } from '../../textRoles'
import { createTextBox } from '../closed/create'
import { placeLines, type TextAnchor } from './placeLines'
import { constrainTextSize, scaleTextSize } from './sizes'

/** Such a text keeps the order of its words in a page of any direction. */
const RIGHT_TO_LEFT_SCRIPT = /[\p{Script=Arabic}\p{Script=Hebrew}]/u

/** A text of a shape: its label, or what is written in it. */
export class Text extends compose(_ShapeBase, _MixinLifeCycle, _MixinLineStyle) implements TextAgent {
  override version = 2
  override propertyUI = 'GenericPropertyUI'

  // ── What the text says, and how it fits itself to its place.

  getTextContent(): string {
    return this.getMetadata<string>(kvrMeta.text) ?? ''
  }
  setTextContent(text: string): void {
    this.setTextContentNoRefresh(text)
    this.refresh()
  }
  setTextContentNoRefresh(text: string): void {
    this.setMetadata(kvrMeta.text, normalizeLineBreaks(String(text)))
  }

  getAutoWrap(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.autoWrap))
  }
  setAutoWrap(on: unknown): void {
    this.setMetadata(kvrMeta.autoWrap, parseBoolean(on))
    this.refresh()
  }
  /** The rule has an effect only on a text that is wrapped. */
  getAutoTextSizeRule(): AutoTextSize | undefined {
    return this.getMetadata(kvrMeta.autoTextSize)
  }
  setAutoTextSizeRule(rule: AutoTextSize | undefined): void {
    this.setMetadata(kvrMeta.autoTextSize, rule)
    this.refresh()
  }
  getAutoTextSize(): boolean {
    const rule = this.getAutoTextSizeRule()
    return rule === autoTextSize.full || rule === autoTextSize.shrink
  }

  // ── The look of a text. Its colour and font are attributes of the group around its lines.

  private getLineElements(): SVGTextElement[] {
    return Array.from(this.node.children).filter((child) => child instanceof SVGTextElement)
  }

  /** Inches; a text without a size of its own has that of the diagram. */
  getTextSize(): number {
    return Number.parseFloat(this.getEffectiveAttribute(svgAttr.fontSize) ?? '')
  }
  setTextSize(size: number): void {
    this.setTextSizeNoRefresh(size)
    this.refresh()
  }
  setTextSizeNoRefresh(size: number): void {
    this.setShapeAttr(svgAttr.fontSize, constrainTextSize(size))
  }

  getTextBold(): boolean {
    return this.node.hasAttribute(svgAttr.fontWeight)
  }
  setTextBold(on: boolean): void {
    this.setShapeAttr(svgAttr.fontWeight, on ? 'bold' : undefined)
    this.refresh()
  }
  getTextItalic(): boolean {
    return this.node.getAttribute(svgAttr.fontStyle) === 'italic'
  }
  setTextItalic(on: boolean): void {
    this.setShapeAttr(svgAttr.fontStyle, on ? 'italic' : undefined)
    this.refresh()
  }
  getTextUnderline(): boolean {
    return this.node.hasAttribute(svgAttr.textDecoration)
  }
  setTextUnderline(on: boolean): void {
    this.setShapeAttr(svgAttr.textDecoration, on ? 'underline' : undefined)
    this.refresh()
  }

  getTextColor(): string | undefined {
    return this.getEffectiveAttribute(svgAttr.fill)
  }
  setTextColor(color: string | undefined): void {
    this.setShapeAttr(svgAttr.fill, color)
  }

  private getBackground(): SVGElement | undefined {
    return Array.from(this.node.children).find(
      (child) => child instanceof SVGRectElement && !child.hasAttribute(kvrAttr.role),
    ) as SVGElement | undefined
  }
  getBackgroundColor(): string {
    return this.getBackground()?.getAttribute(svgAttr.fill) ?? TransparentColor
  }
  setBackgroundColor(color: string): void {
    const background = this.getBackground()
    if (color === TransparentColor) {
      background?.remove()
      return
    }
    const rect = background ?? createSvgElement('rect')
    rect.setAttribute(svgAttr.fill, color)
    if (background) return
    this.node.insertBefore(rect, this.getLineElements()[0] ?? null)
    this.refresh()
  }

  // ── Lays the text out, one element for each line, where the shape around it says.

  /** Writes only what differs, so a text that hasn't changed costs little. */
  refresh(): void {
    const size = this.getTextSize()
    const layout = size > 0 && this.arrange(size)
    if (!layout) return
    const { placement, lines } = layout
    this.drawLines(lines, placement, size)
    this.sizeBackground()
    const turned = this.turnBack(placement)
    if (turned) this.setTransformMatrix(turned)
    else this.setTransformRotationValue(placement.rotateDeg)
  }
  /** In a mirrored group the text stands where it would, but reads as always. Nothing for a plain rotation. */
  private turnBack({ matrix, rotateDeg }: GeomAlignRect): AffineMatrix | null {
    const shape = this.node.parentElement
    const around = shape && findPlacement(shape)
    if (!around) return matrix
    const placement = matrix ? Matrix.from(matrix) : Matrix.rotation(rotateDeg)
    const own = Matrix.parse(shape.getAttribute(svgAttr.transform)).multiply(placement)
    const rule = matrix && agentOf(shape).getMetadata<TxtRotRule>(kvrMeta.txtRotRule)
    const isPainted = rule === txtRotRule.withShape || rule === txtRotRule.withLetters
    const turn = findTurnBack(own, around, { isPainted, isOfSymbol: isFromLibrary(agentOf(shape)) })
    if (turn.x > 0 && turn.y > 0) return matrix
    const { x, y } = this.getLinesBox().Center()
    return placement.translate(x, -y).scale(turn.x, turn.y).translate(-x, y)
  }
  override refreshTextPlacement(): void {
    this.refresh()
  }

  private arrange(size: number): { placement: GeomAlignRect; lines: readonly string[] } | undefined {
    const content = this.getTextContent()
    if (!this.getAutoWrap()) {
      const { lines, maxTextLength } = getMeasuredLines(content, this.node)
      const placement = this.getTextPlacementRect(size, maxTextLength)
      return placement && { placement, lines }
    }
    const placement = this.getTextPlacementRect(size, 0)
    if (!placement) return undefined
    const lines = [...getAutoWrappedLines(content, placement.rAlign, this.node)]
    if (this.getAutoTextSize()) {
      const grow = this.getAutoTextSizeRule() === autoTextSize.full
      computeAutoSizeMatrix(content, placement, size, lines, this.node, grow)
    }
    return { placement, lines }
  }
  /** `length` is that of the longest line, 0 for a text that is wrapped. */
  getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
    return getTextPlacementRectFunction(this)?.(
      size,
      length,
      this.getMetadata<TxtRotRule>(kvrMeta.txtRotRule),
    )
  }

  private drawLines(lines: readonly string[], placement: GeomAlignRect, size: number): void {
    const elements = this.getLineElements()
    const isRTL = Localization.isRTL() || RIGHT_TO_LEFT_SCRIPT.test(lines.join())
    const { point, anchor } = placeLines(placement, size, lines.length, isRTL)
    lines.forEach((line, i) => {
      const element = elements[i] ?? this.node.appendChild(createSvgElement('text'))
      writeAttributes(element, {
        x: point.x,
        y: -(point.y - i * size),
        [svgAttr.textAnchor]: anchor,
        // The anchor means the same in pictures, prints and other pages, and "49 ft 6 in" reads as such.
        [svgAttr.direction]: isRTL ? findDirection(line, anchor) : null,
        'unicode-bidi': isRTL ? 'plaintext' : null,
        // An empty line keeps its height.
        fill: line ? null : 'none',
        [svgAttr.textLength]: null,
        [svgAttr.textDecoration]: this.node.getAttribute(svgAttr.textDecoration),
      })
      const shown = line || nonBreakingSpace
      if (element.textContent !== shown) element.textContent = shown
    })
    for (const element of elements.slice(lines.length)) element.remove()
  }

  private sizeBackground(): void {
    const background = this.getBackground()
    if (!background) return
    const { left, bottom, ...box } = this.getLinesBox()
    writeAttributes(background, { x: left, y: bottom, width: box.right - left, height: box.top - bottom })
  }

  /** Around the lines, in the flipped coordinates of their group; for an empty text the place of the first. */
  private getLinesBox(): GeomRect {
    const size = this.getTextSize()
    const elements = this.getLineElements()
    const places = elements.map((line) => new GeomPoint(readNumber(line, 'x'), readNumber(line, 'y')))
    if (!places.length || !this.getTextContent() || !(size > 0)) return new GeomRect(places[0])
    const { ascent, descent } = getFontExtent(this.node)
    const rects = elements.map((line, i) => {
      const length = getComputedTextLength(line.textContent, this.node)
      const x = places[i].x - length * shareBefore(line)
      const height = (ascent + descent) * size
      return new GeomRect({ x, y: places[i].y - ascent * size, width: length, height })
    })
    return rects.reduce((box, rect) => box.IncludeRect(rect))
  }

  getTransformRotationValue(): number {
    const items = parseTransformItems(this.node.getAttribute(svgAttr.transform))
    return items.length === 2 ? normalizeAngleDeg(-items[1].values[0]) : 0
  }
  setTransformRotationValue(degrees: number): void {
    const angle = normalizeAngleDeg(degrees)
    writeAttributes(this.node, { transform: angle ? `scale(1, -1),rotate(${-angle})` : 'scale(1, -1)' })
  }
  /** From the coordinates of the shape, whose y axis points up, to where the text is drawn. */
  override setTransformMatrix(matrix: AffineMatrix): void {
    writeAttributes(this.node, { transform: Matrix.from(matrix).scale(1, -1).toString() })
  }

  // ── What the editor asks of it.

  override initNew(): boolean {
    this.setMetadata(kvrMeta.autoWrap, false)
    return true
  }
  override upgrade(): boolean {
    this.node.setAttribute(svgAttr.fillOpacity, '1')
    return true
  }

  /** Follows the text size of the diagram, which has changed by the factor, as far as the canvas allows. */
  adjustTextSize(factor: number): void {
    const own = readNumber(this.node, svgAttr.fontSize)
    if (own) this.setTextSizeNoRefresh(scaleTextSize(own, factor))
    this.refresh()
    if (!this.checkConstraints()) this.setTextSize(own || scaleTextSize(this.getTextSize(), 1 / factor))
  }

  /** An empty text has none. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const box = this.getLinesBox()
    return box.IsRectEmpty() ? undefined : toBox(box)
  }
  /** In the coordinates of the shape that the text belongs to. */
  override getCenter(): GeomPoint {
    return this.getTransformMatrix().apply(this.getLinesBox().Center())
  }
  override getPosition(): PosnText {
    return new PosnText({ point: this.getCenter() })
  }
  override setPosition(record: _PosnBase): void {
    const { cx, cy } = (record as PosnText).point.subtract(this.getCenter())
    this.offset(cx, cy)
  }

  override offset(dx: number, dy: number): void {
    if (/^\s*matrix/i.test(this.node.getAttribute(svgAttr.transform) ?? '')) {
      const transform = Matrix.translation(dx, dy).multiply(this.getTransformMatrix())
      writeAttributes(this.node, { transform: transform.toString() })
      return
    }
    const move = new GeomPoint(dx, dy)
    move.rotateDeg(-this.getTransformRotationValue(), { x: 0, y: 0 })
    const background = this.getBackground()
    for (const part of [...this.getLineElements(), ...(background ? [background] : [])]) {
      writeAttributes(part, { x: readNumber(part, 'x') + move.x, y: readNumber(part, 'y') - move.y })
    }
  }

  /** With the text area of the symbol that it is in, as the core of a text box. */
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const copy = this.clone()
    const placement = Matrix.from(matrix).multiply(this.getTransformMatrix())
    const size = readNumber(copy, svgAttr.fontSize)
    if (size) copy.setAttribute(svgAttr.fontSize, String(size * verticalScale(placement)))
    const area = this.getParentComponent(role.textPlacement)
    const core = area && agentOf(area).cloneTransformed(placement.scale(1, -1))
    if (core) copy.append(asTextBox(core))
    return copy
  }
  private getParentComponent(wanted: string): SVGElement | undefined {
    const siblings = Array.from(this.node.parentElement?.children ?? [])
    return siblings.find((child) => child.getAttribute(kvrAttr.role) === wanted) as SVGElement | undefined
  }

  /** Makes a shape of its own of a text that brings a text box along. */
  override wrap(): SVGElement | undefined {
    const core = this.getComponent(role.core)
    return core && this.putInto(core)
  }
  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    const shape = agentOf(this.cloneTransformed(matrix)).wrap?.()
    if (shape) this.applyStyleTo(shape)
    return shape
  }
  /** The text as a text box, where it stands now. */
  cloneAsTextWrap(): SVGElement | undefined {
    const size = this.getTextSize()
    const { maxTextLength } = getMeasuredLines(this.getTextContent(), this.node)
    const placement = this.getTextPlacementRect(size, maxTextLength)
    if (!placement) return undefined
    const { rAlign, rotateDeg } = placement
    const core = createTextBox(rAlign.PtBottomLeft(), rAlign.Width(), rAlign.Height(), role.core)
    if (rotateDeg) agentOf(core).rotate(rotateDeg)
    const text = agentOf(this.clone(), Text)
    text.setBackgroundColor(TransparentColor)
    text.setAutoWrap(true)
    const shape = text.putInto(core)
    shape.setAttribute(svgAttr.fill, this.getBackgroundColor())
    return shape
  }
  private putInto(box: SVGElement): SVGElement {
    const shape = createWrapper(box)
    this.node.setAttribute(kvrAttr.role, role.text)
    shape.append(this.node)
    setShapeStrokeNone(shape)
    return shape
  }
}

/**
 * Browsers read a line by its first letter, other programs by this: "12 ft" would be "ft 12" there. The sides of a text
 * are named by the direction of the whole.
 */
function findDirection(line: string, anchor: TextAnchor): 'ltr' | 'rtl' {
  const letter = /\p{L}/u.exec(line)?.[0] ?? ''
  return anchor !== 'middle' || !letter || RIGHT_TO_LEFT_SCRIPT.test(letter) ? 'rtl' : 'ltr'
}

/** How much of a line lies to the left of its point. */
function shareBefore(line: SVGElement): number {
  const anchor = line.getAttribute(svgAttr.textAnchor)
  if (anchor !== 'start' && anchor !== 'end') return 0.5
  const isRTL = line.getAttribute(svgAttr.direction) === 'rtl'
  return (anchor === 'end') === isRTL ? 0 : 1
}

function asTextBox(area: SVGElement): SVGElement {
  area.setAttribute(kvrAttr.role, role.core)
  if (!area.hasAttribute(svgAttr.fill)) area.setAttribute(svgAttr.fill, TransparentColor)
  // An area that was sheared is no rectangle any more.
  if (area.localName === 'rect') area.setAttribute(kvrAttr.agent, agentName.textBox)
  dropAgent(area)
  return area
}

registerShape(agentName.text, Text)
