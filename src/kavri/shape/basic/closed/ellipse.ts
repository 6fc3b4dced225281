/*
 * Keeps an ellipse in the attributes `cx`, `cy`, `rx` and `ry` and translates them to and from the
 * box that `FramedShape` works with. Moving, turning and dragging handles are inherited and reach
 * the attributes through `getBox`, `setBox` and `resizeTo`. Copying under a matrix first asks
 * whether the box gets sheared, and then picks the way to find the new axes.
 */
import { type _PosnBase, PosnEllipse } from '../../../position'
import { svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { toDegrees } from '../../../utility/UtilityMath'
import { agentOf, registerShape } from '../../agents'
import { boxDimensions } from '../../dimensions'
import { readNumber, writeAttributes } from '../../elements'
import type { Dimensions } from '../../types'
import { FramedShape } from './frame'
import { laneWidth } from './laneWidth'
import { isSheared, type Outline, outlineOf } from './outline'

export class Ellipse extends FramedShape {
  override getBox(): BoxLike {
    const { cx, cy, rx, ry } = this.readAttributes()
    // Centre 3,4 with radii 5 and 20 gives the box x -2, y -16, width 10, height 40. `setBox` is
    // the exact inverse, and neither touches the transform.
    return { x: cx - rx, y: cy - ry, width: 2 * rx, height: 2 * ry }
  }
  override setBox({ x, y, width, height }: BoxLike): void {
    const [rx, ry] = [width / 2, height / 2]
    writeAttributes(this.node, { cx: x + rx, cy: y + ry, rx, ry })
  }
  private readAttributes() {
    const read = (name: string) => readNumber(this.node, name)
    return { cx: read('cx'), cy: read('cy'), rx: read('rx'), ry: read('ry') }
  }
  protected override resizeTo(width: number, height: number): void {
    this.setWidth(width)
    this.setHeight(height)
  }
  setWidth(width: number): void {
    // The centre stays, so the ellipse grows to both sides; a rectangle would keep its corner
    // instead.
    writeAttributes(this.node, { rx: width / 2 })
  }
  setHeight(height: number): void {
    writeAttributes(this.node, { ry: height / 2 })
  }

  override newShapeDrawTo(ptStart: GeomPoint, pt: GeomPoint): void {
    // Taken before anything is written, since the check below looks at the shape as drawn and a
    // refused step must be taken back.
    const before = this.getPosition()
    const { x, y } = ptStart.MidPoint(pt)
    // The drag spans the box: from 0,0 to -40,10 the centre is -20,5 and the radii are 20 and 5.
    writeAttributes(this.node, { cx: x, cy: y, rx: Math.abs(pt.x - x), ry: Math.abs(pt.y - y) })
    if (!this.checkConstraints()) this.setPosition(before)
  }

  override getPosition(): PosnEllipse {
    return new PosnEllipse({ ...this.readAttributes(), transform: this.node.getAttribute(svgAttr.transform) })
  }
  override setPosition(record: _PosnBase): void {
    // The record must come from an ellipse; the cast checks nothing.
    const { cx, cy, rx, ry, transform } = record as PosnEllipse
    writeAttributes(this.node, { cx, cy, rx, ry, transform: transform || null })
  }

  override getDimensions(): Dimensions {
    return boxDimensions(this)
  }

  override canConvertToStreet(): boolean {
    // Both axes must hold two lanes: at least 240 with the default lane width of 120.
    return Math.min(this.getWidth(), this.getHeight()) >= 2 * laneWidth()
  }

  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const outline = isSheared(this.getCorners(matrix))
      ? this.getShearedOutline(matrix)
      : outlineOf(this, matrix)
    const copy = this.clone()
    // The outline already includes the old turn, so the transform goes. The copy still has its old
    // centre until `rotateAbsolute` places it.
    writeAttributes(copy, { rx: outline.width / 2, ry: outline.height / 2, transform: null })
    agentOf(copy, Ellipse).rotateAbsolute(outline.rotation, outline.center)
    return copy
  }
  /** The longer axis becomes the width. */
  private getShearedOutline(matrix: AffineMatrix): Outline {
    // The shape's own transform acts first, then the matrix.
    const combined = Matrix.from(matrix).multiply(this.getTransformMatrix())
    const [left, bottom, right, top] = new GeomRect(this.getBox()).getTransformedSegmentMidPoints(combined)
    const [from, to, across, back] =
      left.distanceSquared(right) > bottom.distanceSquared(top)
        ? [left, right, bottom, top]
        : [bottom, top, left, right]
    const center = from.MidPoint(to)
    const rotation = toDegrees(from.AngleFromHorizontal(to))
    // Turned level, the ends of the other axis differ in y by the height square to the width. A 40
    // by 20 ellipse whose top end is pushed 5 right and bottom end 5 left keeps height 20, though
    // that axis is now about 22.4 long.
    for (const point of [across, back]) point.rotateDeg(-rotation, center)
    return { width: from.distance(to), height: Math.abs(across.y - back.y), rotation, center }
  }
}

registerShape('ellipse', Ellipse)
