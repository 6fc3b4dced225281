import type { GeomPoint } from '../../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { boxDimensions } from '../../dimensions'
import { compose } from '../../mixin'
import { _MixinActionButtonRect } from '../../mixins/_MixinActionButtonRect'
import { _MixinTransformMatrix } from '../../mixins/_MixinTransformMatrix'
import { _ShapeBase } from '../../ShapeBase'
import type { ActionButtonDefs, Dimensions } from '../../types'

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
    if (pivot) {
      super.rotate(degrees, pivot)
      return
    }
    const middle = this.getMiddle()
    const { a, b, c, d } = Matrix.rotation(degrees).multiply(this.getTransformMatrix())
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
