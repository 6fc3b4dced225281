import { svgAttr } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import { parseRotation, rotationText } from './transformText'

/**
 * The transform is a single rotation about the origin; the class has its own `getCenter` and `offset`,
 * which keep the shape in place while it turns.
 */
export interface WithTransformRotate {
  setTransformRotationValue(angleDeg: number): void
  /** Turns to the angle, in place. */
  setRotation(angleDeg: number): void
  /** Turns to the angle and puts the centre at the point. */
  rotateAbsolute(angleDeg: number, ptCenter: GeomPoint): void
}

export const _MixinTransformRotate = mixin<WithTransformRotate, _ShapeBase>([], (Base) => {
  abstract class TransformRotate extends Base implements WithTransformRotate {
    override getRotation() {
      return this.getExactRotation()
    }
    override getExactRotation() {
      return parseRotation(this.node.getAttribute(svgAttr.transform))
    }
    setTransformRotationValue(angleDeg: number) {
      this.node.setAttribute(svgAttr.transform, rotationText(angleDeg))
    }

    override rotate(angleDeg: number, ptPivot?: GeomPoint) {
      const center = this.getCenter()
      if (ptPivot) center.rotateDeg(angleDeg, ptPivot)
      this.rotateAbsolute(this.getRotation() + angleDeg, center)
    }
    setRotation(angleDeg: number) {
      this.rotateAbsolute(angleDeg, this.getCenter())
    }
    rotateAbsolute(angleDeg: number, ptCenter: GeomPoint) {
      this.setTransformRotationValue(angleDeg)
      this.centerShapeAt(ptCenter)
    }
  }
  return TransformRotate
})
