import {
  agentName,
  HandleBehavior,
  kvrMeta,
  NoColor,
  role,
  shapeOrder,
  strokePattern,
  svgAttr,
  TransparentColor,
} from '../../../tenum'
import { GeomRect } from '../../../utility/GeomRect'
import { registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinPerimeterText } from '../../mixins/_MixinPerimeterText'
import { _MixinText } from '../../mixins/_MixinText'
import { reconcileParts } from '../../parts'
import { _ShapeBase } from '../../ShapeBase'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinLineStyle,
  _MixinText,
  _MixinPerimeterText,
)

/** Marks a rectangular area of the drawing on the screen; it is never printed. */
export class Lasso extends Base {
  override version = 1

  override initStart(): boolean {
    return this.initCoreMixin()
  }
  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.dashDot)
    return true
  }
  override initExisting(): boolean {
    if (this.node.getAttribute(svgAttr.display) === 'none') this.node.setAttribute(svgAttr.display, 'block')
    if (this.node.getAttribute(svgAttr.fill) === TransparentColor)
      this.node.setAttribute(svgAttr.fill, NoColor)
    return true
  }
  override initComplete(): boolean {
    this.initializeTextPosition(this.getTextPosition())
    this.coreAgent.initComplete?.()
    return true
  }
  override beforeStore(): void {
    this.node.setAttribute(svgAttr.display, 'none')
  }

  override offset(dx: number, dy: number): void {
    this.coreAgent.offset(dx, dy)
    this.refreshNonCoreElements()
  }
  override refreshNonCoreElements(): void {
    const box = new GeomRect(this.coreAgent.getUntransformedBoundingBox())
    const [topLeft, bottomLeft, bottomRight, topRight] = box.getVertices()
    const d = `M${[topLeft, topRight, bottomRight, bottomLeft, topLeft].join('L')}`
    reconcileParts(this.node, { [role.visibleCore]: { tag: 'path', attributes: { d } } })
    super.refreshNonCoreElements()
  }

  override setLineWidth(width: number | undefined): void {
    super.setLineWidth(width)
    this.refreshNonCoreElements()
  }

  /** It stays parallel to the axes. */
  override rotate(): void {}
  override canFlip(): boolean {
    return false
  }
  override canArrange(): boolean {
    return false
  }
  override getOrderGroup(): number {
    return shapeOrder.lasso
  }
  override getDragHandleDefs(): DragHandleDef[] {
    return super.getDragHandleDefs().filter(({ behavior }) => behavior !== HandleBehavior.rotate)
  }

  override getFillColor(): string | undefined {
    const fill = this.coreAgent.getFillColor()
    return fill === NoColor ? TransparentColor : fill
  }
  override setFillColor(color: string | undefined): void {
    this.coreAgent.setFillColor(color === TransparentColor ? NoColor : color)
  }
  override getSupportedTextPositions(): number[] {
    return [0, 1, 2, 3]
  }
}

registerShape(agentName.lasso, Lasso)
