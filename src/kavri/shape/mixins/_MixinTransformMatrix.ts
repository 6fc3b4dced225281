import { type _PosnBase, PosnTransform } from '../../position'
import { type FlipType, flipType, role, svgAttr } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../utility/Matrix'
import type { DragHandleDef } from '../DragHandleDef'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import type { DragOptions } from '../types'
import { _MixinDragHandlesRect, type WithDragHandlesRect } from './_MixinDragHandlesRect'
import { _MixinFlip, type WithFlip } from './_MixinFlip'
import { CORNERS, SIDES } from './rectHandles'

/** The whole placement is one matrix: moving, turning, scaling and mirroring rewrite it. */
export interface WithTransformMatrix extends WithFlip, WithDragHandlesRect {
  setTransformMatrix(matrix: AffineMatrix): void
  transform(matrix: AffineMatrix): void
  /** Along the shape's own edges. The vertex with that index stays in place; with -1, the centre. */
  scaleUniform(factor: number, indexAlign: number): void
  scaleNonUniform(factorX: number, factorY: number, indexAlign: number): void
  /** Turns to the angle about the centre of the box. */
  setRotation(angleDeg: number): void
  /** Only in classes that can keep their proportions. */
  getPreserveAspectRatio?(): boolean
}

type Needs = _ShapeBase & WithFlip & WithDragHandlesRect

export const _MixinTransformMatrix = mixin<WithTransformMatrix, Needs>(
  [_MixinFlip, _MixinDragHandlesRect],
  (Base) => {
    abstract class TransformMatrix extends Base implements WithTransformMatrix {
      getPreserveAspectRatio?(): boolean

      override getPosition(): PosnTransform {
        return new PosnTransform({ transform: this.node.getAttribute(svgAttr.transform) })
      }
      override setPosition(record: _PosnBase) {
        const { transform } = record as PosnTransform
        if (transform) this.node.setAttribute(svgAttr.transform, transform)
        else this.setTransformMatrix(Matrix.identity)
      }

      override setTransformMatrix(matrix: AffineMatrix) {
        this.node.setAttribute(svgAttr.transform, Matrix.from(matrix).toString())
      }
      transform(matrix: AffineMatrix) {
        this.setTransformMatrix(Matrix.from(matrix).multiply(this.getTransformMatrix()))
      }

      override offset(dx: number, dy: number) {
        this.transform(Matrix.translation(dx, dy))
      }
      override rotate(angleDeg: number, ptPivot?: GeomPoint) {
        this.transform(Matrix.rotation(angleDeg, ptPivot ?? this.getBoundingBox()?.Center()))
      }
      setRotation(angleDeg: number) {
        this.rotate(angleDeg - this.getExactRotation())
      }

      scaleUniform(factor: number, indexAlign: number) {
        this.scaleNonUniform(factor, factor, indexAlign)
      }
      scaleNonUniform(factorX: number, factorY: number, indexAlign: number) {
        if (!isFactor(factorX) || !isFactor(factorY)) return
        const before = this.getAnchor(indexAlign)
        this.setTransformMatrix(this.getTransformMatrix().scale(factorX, factorY))
        const { cx, cy } = before.subtract(this.getAnchor(indexAlign))
        this.offset(cx, cy)
      }
      private getAnchor(index: number) {
        const vertices = this.getControllingRect().getTransformedVertices(this.getTransformMatrix())
        return vertices[index] ?? vertices[0].MidPoint(vertices[2])
      }

      /** The label doesn't count for the centre line about which the shape is mirrored. */
      override flip(kind: FlipType) {
        const text = this.getComponent(role.text)
        const display = text?.getAttribute(svgAttr.display) ?? null
        text?.setAttribute(svgAttr.display, 'none')
        const { x, y } = this.getControllingRect().Center()
        if (display === null) text?.removeAttribute(svgAttr.display)
        else text?.setAttribute(svgAttr.display, display)
        const horizontal = this.adjustFlipTypeForRotation(kind) === flipType.horizontal
        const mirror = horizontal ? new Matrix(-1, 0, 0, 1, 2 * x, 0) : new Matrix(1, 0, 0, -1, 0, 2 * y)
        this.setTransformMatrix(this.getTransformMatrix().multiply(mirror))
      }

      override getDragHandleDefs() {
        return this.getDragHandleDefsRect(!this.getPreserveAspectRatio?.(), true)
      }
      override dragHandle(
        start: _PosnBase | undefined,
        { idHandle = '' }: DragHandleDef,
        dx: number,
        dy: number,
        options: DragOptions,
      ) {
        if (this._IsHandleOneOf(idHandle, ['rot'])) {
          this.dragHandleRotation(start, dx, dy, options)
        } else if (this._IsHandleOneOf(idHandle, CORNERS)) {
          const size = this.dragHandleResizeProportional(start, idHandle, dx, dy)
          this.scaleUniform(size.widthNew / size.widthPreDrag, size.indexAlignVertex)
        } else if (this._IsHandleOneOf(idHandle, SIDES)) {
          const size = this.dragHandleResizeNonProportional(start, idHandle, dx, dy)
          const factorX = size.widthNew / size.widthPreDrag
          this.scaleNonUniform(factorX, size.heightNew / size.heightPreDrag, size.indexAlignVertex)
        }
      }
    }
    return TransformMatrix
  },
)

/** Nothing is scaled to nothing: that could never be undone by a further scaling. */
function isFactor(factor: number): boolean {
  return Number.isFinite(factor) && factor !== 0
}
