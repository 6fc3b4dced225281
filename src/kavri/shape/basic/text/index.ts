import { type _PosnBase, PosnText } from '../../../position'
import { agentName, kvrAttr, kvrMeta, role, svgAttr, TransparentColor } from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { getMeasuredLines } from '../../../utility/UtilityText'
import { agentOf, dropAgent, registerShape } from '../../agents'
import { toBox } from '../../base/box'
import { readNumber, writeAttributes } from '../../elements'
import type { TextAgent } from '../../mixins/_MixinTextBase'
import { createWrapper } from '../../symbol/cluster/create'
import { verticalScale } from '../../symbol/group/textMatrix'
import { createTextBox } from '../closed/create'
import { LaidOutText } from './layout'
import { scaleTextSize } from './sizes'

/** A text of a shape: its label, or what is written in it. */
export class Text extends LaidOutText implements TextAgent {
  override version = 2
  override propertyUI = 'GenericPropertyUI'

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
  adjustTextSizeNoRefresh(factor: number): void {
    this.adjustTextSize(factor)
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
    const text = agentOf<Text>(this.clone())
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

function asTextBox(area: SVGElement): SVGElement {
  area.setAttribute(kvrAttr.role, role.core)
  if (!area.hasAttribute(svgAttr.fill)) area.setAttribute(svgAttr.fill, TransparentColor)
  // An area that was sheared is no rectangle any more.
  if (area.localName === 'rect') area.setAttribute(kvrAttr.agent, agentName.textBox)
  dropAgent(area)
  return area
}

registerShape(agentName.text, Text)
