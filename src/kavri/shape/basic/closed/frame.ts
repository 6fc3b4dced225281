/*
 * Gives shapes that a box describes their common behaviour: corners, centre, moving and handle
 * drags. A subclass says how its attributes map to a box and which sizes it accepts; everything
 * else here is derived from that. Places the user sees are found by applying the transform to the
 * box, and moves the user makes are turned back before they reach it. The mixins work out turns
 * and new sizes for the handles.
 */
import type { _PosnBase } from '../../../position'
import { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import type { DragHandleDef } from '../../DragHandleDef'
import { compose } from '../../mixin'
import { _MixinActionButtonRect } from '../../mixins/_MixinActionButtonRect'
import { _MixinDragHandlesRect } from '../../mixins/_MixinDragHandlesRect'
import { _MixinTransformRotate } from '../../mixins/_MixinTransformRotate'
import { CORNERS } from '../../mixins/rectHandles'
import { _ShapeBase } from '../../ShapeBase'
import { createWrapper } from '../../symbol/cluster/create'
import type { DragOptions } from '../../types'

const Base = compose(_ShapeBase, _MixinTransformRotate, _MixinDragHandlesRect, _MixinActionButtonRect)

/**
 * A shape that its box describes: rectangles, circles and ellipses. The attributes hold the unrotated
 * box, the transform turns it about the origin.
 */
export abstract class FramedShape extends Base {
  abstract getBox(): BoxLike
  /**
   * Has to leave the transform alone: `offset` writes a shifted box and relies on the turn staying
   * as it is.
   */
  abstract setBox(box: BoxLike): void
  /** Takes the size, or the nearest that this kind of shape can have; the place is put right afterwards. */
  protected abstract resizeTo(width: number, height: number): void

  override getUntransformedBoundingBox(): BoxLike {
    return this.getBox()
  }
  getWidth(): number {
    return this.getBox().width
  }
  getHeight(): number {
    return this.getBox().height
  }

  /** Top-left, bottom-left, bottom-right, top-right; under a further transform when one is given. */
  getCorners(matrix: AffineMatrix = Matrix.identity): GeomPoint[] {
    // The shape's own transform acts first, so the result is where the corners lie after the
    // matrix has moved the shape as it is seen.
    const placement = Matrix.from(matrix).multiply(this.getTransformMatrix())
    return new GeomRect(this.getBox()).getTransformedVertices(placement)
  }

  override getCenter(): GeomPoint {
    const { x, y, width, height } = this.getBox()
    return this.getTransformMatrix().apply({ x: x + width / 2, y: y + height / 2 })
  }
  override offset(dx: number, dy: number): void {
    const move = new GeomPoint(dx, dy)
    // The attributes are read before the transform turns them, so the move is turned the other
    // way. For a shape turned by 90 degrees, a move of 10,5 shifts the box by 5,-10.
    move.rotateDeg(-this.getRotation(), { x: 0, y: 0 })
    const box = this.getBox()
    this.setBox({ ...box, x: box.x + move.x, y: box.y + move.y })
  }

  override getActionButtonDefs() {
    return this.getActionButtonDefsRect()
  }
  override getDragHandleDefs(): DragHandleDef[] {
    return this.getDragHandleDefsRect(true, true)
  }
  /**
   * `dx` and `dy` count from `start`, the position when the drag began, and not from the previous
   * call.
   */
  override dragHandle(
    start: _PosnBase | undefined,
    { idHandle = '' }: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    // Turning changes no size, so it is done before any of the resizing below.
    if (this._IsHandleOneOf(idHandle, ['rot'])) {
      this.dragHandleRotation(start, dx, dy, options)
      return
    }
    // Corner handles keep the proportions; the remaining ones don't.
    const { widthNew, heightNew, indexAlignVertex, ptAlign } = this._IsHandleOneOf(idHandle, CORNERS)
      ? this.dragHandleResizeProportional(start, idHandle, dx, dy)
      : this.dragHandleResizeNonProportional(start, idHandle, dx, dy)
    // A size that can't be computed leaves the attributes unwritten, as NaN or infinity there
    // would spoil the shape.
    if (!Number.isFinite(widthNew) || !Number.isFinite(heightNew)) return
    this.resizeTo(widthNew, heightNew)
    // Must follow the resizing: a square may take another size than the one asked for, and just
    // the final size tells how far the fixed vertex has to be moved back to `ptAlign`.
    this.alignTransformedVertex(indexAlignVertex, ptAlign)
  }

  override canAutoNumber(): boolean {
    return true
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override wrap(): SVGElement {
    return createWrapper(this.node)
  }
}
