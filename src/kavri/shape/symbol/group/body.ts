import type { GeomPoint } from '../../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { boxDimensions } from '../../dimensions'
import { compose } from '../../mixin'
import { _MixinActionButtonRect } from '../../mixins/_MixinActionButtonRect'
import { _MixinTransformMatrix } from '../../mixins/_MixinTransformMatrix'
import { _ShapeBase } from '../../ShapeBase'
import type { ActionButtonDefs, Dimensions } from '../../types'

/** Cosine between the axes from which they no longer count as upright to each other. */
const SKEWED = 1e-9
/** So much may get lost when transforms are written down. */
const ROUNDED = 1e-5

/** What is placed, turned and scaled as a whole by one matrix: a group, or the box of a multi-part symbol. */
export abstract class Body extends compose(_ShapeBase, _MixinTransformMatrix, _MixinActionButtonRect) {
  /** Top-left, bottom-left, bottom-right, top-right; in the coordinates of the shape around it. */
  getCorners(): GeomPoint[] {
    return this.getControllingRect().getTransformedVertices(this.getTransformMatrix())
  }
  getWidth(): number {
    const [topLeft, , , topRight] = this.getCorners()
    return topLeft.distance(topRight)
  }
  getHeight(): number {
    const [topLeft, bottomLeft] = this.getCorners()
    return topLeft.distance(bottomLeft)
  }
  /** The bottom-left corner stays in place. A body without width keeps it. */
  setWidth(width: number): void {
    this.scaleNonUniform(width / this.getWidth(), 1, 1)
  }
  setHeight(height: number): void {
    this.scaleNonUniform(1, height / this.getHeight(), 1)
  }
  override getDimensions(): Dimensions {
    return boxDimensions(this)
  }
  /** In the coordinates of the shape around it. */
  getMiddle(): GeomPoint {
    return this.getTransformMatrix().apply(this.getControllingRect().Center())
  }

  /** Without a pivot it turns in place: its middle stays to the last digit. */
  override rotate(degrees: number, pivot?: GeomPoint): void {
    if (pivot) super.rotate(degrees, pivot)
    else this.setAxes(Matrix.rotation(degrees).multiply(this.getTransformMatrix()))
  }
  /**
   * A box that was stretched aslant gets right angles again. Its middle stays, and so do the lengths of its
   * axes and the direction of the longer one.
   */
  squareUp(): void {
    const { a, b, c, d, determinant } = this.getTransformMatrix()
    const [level, upright] = [Math.hypot(a, b), Math.hypot(c, d)]
    if (Math.abs(a * c + b * d) <= SKEWED * level * upright) return
    const side = Math.sign(determinant)
    const [wider, higher] = [(side * level) / upright, (side * upright) / level]
    const isWide = this.getWidth() >= this.getHeight()
    this.setAxes(isWide ? new Matrix(a, b, -b * higher, a * higher) : new Matrix(d * wider, -c * wider, c, d))
  }
  /** As large as it was drawn, whatever `around` does to it. Its middle stays, and where its width runs. */
  restoreSize(around = Matrix.identity): boolean {
    const { a, b, c, d, determinant } = around.multiply(this.getTransformMatrix())
    const [level, upright] = [Math.hypot(a, b), Math.hypot(c, d)]
    const isTrue = [level - 1, upright - 1, a * c + b * d].every((part) => Math.abs(part) < ROUNDED)
    if (isTrue || !determinant) return false
    const [x, y, side] = [a / level, b / level, Math.sign(determinant)]
    this.setAxes(around.inverse().multiply(new Matrix(x, y, -side * y, side * x)))
    return true
  }
  private setAxes({ a, b, c, d }: AffineMatrix): void {
    const middle = this.getMiddle()
    const turned = new Matrix(a, b, c, d).apply(this.getControllingRect().Center())
    this.setTransformMatrix(new Matrix(a, b, c, d, middle.x - turned.x, middle.y - turned.y))
  }

  override getActionButtonDefs(): ActionButtonDefs {
    return this.getActionButtonDefsRect()
  }
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const copy = this.clone()
    copy.setAttribute('transform', Matrix.from(matrix).multiply(this.getTransformMatrix()).toString())
    return copy
  }
}
