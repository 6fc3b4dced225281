import type { _PosnBase } from '../../position'
import { svgAttr } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { GeomSize } from '../../utility/GeomSize'
import { normalizeAngleDeg } from '../../utility/UtilityMath'
import type { DragHandleDef } from '../DragHandleDef'
import { mixin } from '../mixin'
import { movedBy } from '../movedBy'
import type { _ShapeBase } from '../ShapeBase'
import type { DragOptions } from '../types'
import {
  applyPinned,
  parsePinnedTransform,
  pinnedTransformText,
  type TransformValues,
  undoPinned,
} from './pinnedTransform'
import { turnByDrag, turnToAxis } from './rectHandles'
import { rotationHandleDef, rotationHandlePoint } from './rotationHandle'

/** The transform is a rotation about a pin and then a move; the geometry itself stays unrotated. */
export interface WithTransformTranslateRotate {
  getTransformValues(): TransformValues
  setTransformValues(values: TransformValues): void
  /** The centre of the local controlling box; `mapped` through the transform or not. */
  getRotationPin(mapped: boolean): GeomPoint
  setRotation(angleDeg: number): void
  /** Keeps the shape in place after its local box has changed. */
  refreshTransform(oldRect: GeomRect, newRect: GeomRect, force?: boolean): void
  dragHandleRotation(start: _PosnBase | undefined, dx: number, dy: number, options: DragOptions): void
  /** From local coordinates to those of the parent, in place. */
  applyTransformToPoints(points: GeomPoint[]): void
  /** The point in local coordinates. */
  getNormalizedPoint(point: GeomPoint): GeomPoint
  /** Moves in the diagram become local ones, in place. */
  normalizeOffsets(sizes: GeomSize[]): void
  getNormalizedOffset(cx: number, cy: number): GeomSize
  getRotationHandleUserPoint(rect: GeomRect): GeomPoint
  dragHandleDefAddRotation(rect: GeomRect, defs: DragHandleDef[]): void
}

/** Index of the side that carries the rotation handle. */
const RIGHT = 2

export const _MixinTransformTranslateRotate = mixin<WithTransformTranslateRotate, _ShapeBase>([], (Base) => {
  abstract class TransformTranslateRotate extends Base implements WithTransformTranslateRotate {
    abstract getRotationPin(mapped: boolean): GeomPoint

    getTransformValues() {
      return parsePinnedTransform(this.node.getAttribute(svgAttr.transform))
    }
    setTransformValues(values: TransformValues) {
      const text = pinnedTransformText(values, () => this.getRotationPin(false))
      this.node.setAttribute(svgAttr.transform, text)
    }

    override getRotation() {
      return this.getExactRotation()
    }
    override getExactRotation() {
      return this.getTransformValues().angleDeg
    }
    setRotation(angleDeg: number) {
      this.setTransformValues({ ...this.getTransformValues(), angleDeg: normalizeAngleDeg(angleDeg) })
    }

    override offset(dx: number, dy: number) {
      const values = this.getTransformValues()
      const { cx, cy } = values.translate ?? new GeomSize()
      this.setTransformValues({ ...values, translate: new GeomSize(cx + dx, cy + dy) })
    }
    override rotate(angleDeg: number, ptPivot?: GeomPoint) {
      const target = ptPivot && this.getRotationPin(true)
      if (target) target.rotateDeg(angleDeg, ptPivot)
      this.setRotation(this.getRotation() + angleDeg)
      if (target) this.moveFromTo(this.getRotationPin(true), target)
    }
    private moveFromTo(from: GeomPoint, to: GeomPoint) {
      if (from.isNotEqual(to)) this.offset(to.x - from.x, to.y - from.y)
    }

    refreshTransform(oldRect: GeomRect, newRect: GeomRect, force = false) {
      if (oldRect.isEqual(newRect) && !force) return
      const topLeftStays = oldRect.PtTopLeft().isEqual(newRect.PtTopLeft())
      const anchor = topLeftStays ? oldRect.PtTopLeft() : oldRect.PtBottomRight()
      const values = this.getTransformValues()
      const before = this.mapPoint(anchor)
      this.setTransformValues({ ...values, ptPin: values.angleDeg ? newRect.Center() : undefined })
      this.moveFromTo(this.mapPoint(anchor), before)
    }
    private mapPoint(point: GeomPoint) {
      const mapped = point.clone()
      this.applyTransformToPoints([mapped])
      return mapped
    }

    dragHandleRotation(start: _PosnBase | undefined, dx: number, dy: number, options: DragOptions) {
      const { rSource } = (start ?? {}) as { rSource?: GeomRect }
      if (!start || !rSource) return
      this.setPosition(start)
      const handle = this.getRotationHandleUserPoint(rSource)
      const center = this.getTransformMatrix().apply(rSource.Center())
      const turn = turnByDrag(center, handle, movedBy(handle, dx, dy))
      if (!turn) return
      this.rotate(turn)
      const rest = options.suppressHandleSnap ? 0 : turnToAxis(this.getRotation())
      if (rest) this.rotate(rest, center)
    }

    applyTransformToPoints(points: GeomPoint[]) {
      applyPinned(this.getTransformValues(), points)
    }
    getNormalizedPoint(point: GeomPoint) {
      return undoPinned(this.getTransformValues(), point)
    }
    normalizeOffsets(sizes: GeomSize[]) {
      const corner = (this.getBoundingBox() ?? new GeomRect()).PtTopLeft()
      const local = this.getNormalizedPoint(corner)
      for (const size of sizes) {
        const moved = movedBy(corner, size.cx, size.cy)
        size.setEqual(this.getNormalizedPoint(moved).subtract(local))
      }
    }
    getNormalizedOffset(cx: number, cy: number) {
      const size = new GeomSize(cx, cy)
      this.normalizeOffsets([size])
      return size
    }

    getRotationHandleUserPoint(rect: GeomRect) {
      return rotationHandlePoint(rect.getTransformedSegmentMidPoints(this.getTransformMatrix()), RIGHT)
    }
    dragHandleDefAddRotation(rect: GeomRect, defs: DragHandleDef[]) {
      defs.push(rotationHandleDef(this, this.getRotationHandleUserPoint(rect)))
    }
  }
  return TransformTranslateRotate
})
