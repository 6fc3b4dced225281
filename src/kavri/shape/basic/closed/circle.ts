/*
 * Keeps a circle as centre, radius and transform on its SVG element and translates between these
 * and the boxes, drag points and records that the editor works with. Nothing is cached: each
 * getter reads the attributes, and each setter writes them. Drawing, resizing and setting a box
 * all come down to one radius, and only cloneTransformed can yield another kind of shape.
 */
import { type _PosnBase, PosnCircle } from '../../../position'
import { agentName, role, svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import type { AffineMatrix } from '../../../utility/Matrix'
import { agentOf, registerShape } from '../../agents'
import { rotationDimension } from '../../dimensions'
import { readNumber, writeAttributes } from '../../elements'
import type { Dimensions } from '../../types'
import { createCircle, createEllipse } from './create'
import { FramedShape } from './frame'
import { laneWidth } from './laneWidth'
import { isRegular, outlineOf } from './outline'

export class Circle extends FramedShape {
  override propertyUI = 'CirclePropertyUI'

  override getBox(): BoxLike {
    const [cx, cy, r] = ['cx', 'cy', 'r'].map((name) => readNumber(this.node, name))
    return { x: cx - r, y: cy - r, width: 2 * r, height: 2 * r }
  }
  override setBox({ x, y, width }: BoxLike): void {
    // The height is ignored and the top left corner kept: a box of 4 by 2 at (0, 0) gives radius 2
    // around (2, 2).
    const r = width / 2
    writeAttributes(this.node, { cx: x + r, cy: y + r, r })
  }
  protected override resizeTo(width: number, height: number): void {
    // The longer side wins and the centre stays, so 4 by 2 gives radius 2.
    this.setRadius(Math.max(width, height) / 2)
  }

  getRadius(): number {
    return readNumber(this.node, svgAttr.r)
  }
  setRadius(radius: number): void {
    writeAttributes(this.node, { r: radius })
  }

  /** The two points are the ends of a diameter. */
  override newShapeDrawTo(ptStart: GeomPoint, pt: GeomPoint): void {
    const before = this.getPosition()
    const { x, y } = ptStart.MidPoint(pt)
    // From (0, 0) to (6, 8) the centre is (3, 4) and the radius 5.
    writeAttributes(this.node, { cx: x, cy: y, r: ptStart.distance(pt) / 2 })
    // The new size has to be written before it can be checked; if it fails, the circle returns to
    // its last valid state.
    if (!this.checkConstraints()) this.setPosition(before)
  }

  override getPosition(): PosnCircle {
    const [cx, cy, r] = ['cx', 'cy', 'r'].map((name) => readNumber(this.node, name))
    return new PosnCircle({ cx, cy, r, transform: this.node.getAttribute(svgAttr.transform) })
  }
  override setPosition(record: _PosnBase): void {
    const { cx, cy, r, transform } = record as PosnCircle
    writeAttributes(this.node, { cx, cy, r, transform: transform || null })
  }

  override getDragHandleDefs() {
    return this.getDragHandleDefsRect(false, true)
  }
  override getDimensions(): Dimensions {
    return {
      radius: [() => this.getRadius(), (value) => this.setRadius(value)],
      ...rotationDimension(this),
    }
  }

  override canConvertToStreet(): boolean {
    // The diameter has to hold at least four lanes.
    return this.getRadius() >= 2 * laneWidth()
  }

  /** Stretched in one direction it becomes an ellipse. */
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const outline = outlineOf(this, matrix)
    const { width, height, rotation, center } = outline
    // With equal sides the width alone describes the copy.
    const copy = isRegular(outline)
      ? createCircle(center, width, role.core)
      : createEllipse(center, width, height, role.core)
    this.copyStyleTo(copy)
    // The new element starts unturned, so the rotation found in the outline is applied about its
    // centre.
    agentOf(copy, FramedShape).rotateAbsolute(rotation, center)
    return copy
  }
}

registerShape(agentName.circle, Circle)
