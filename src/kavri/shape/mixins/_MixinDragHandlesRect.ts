/*
 * Gives a shape framed by a rectangle its corner, side and rotation handles, and turns drags of
 * them into rotations or resize results. Handle positions come from the controlling rectangle
 * carried through the shape's matrix, so they follow rotation and scaling. A drag begins by
 * restoring the start position where one is given, which makes dx and dy distances from the start
 * of the drag. Rotation is applied to the shape at once, whereas the resize methods return a
 * Resize for the caller to apply.
 */
import type { _PosnBase } from '../../position'
import { HandleBehavior, type SymbolAlignInfo, symbolAlignInfo } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import type { DragHandleDef } from '../DragHandleDef'
import { mixin } from '../mixin'
import { movedBy } from '../movedBy'
import type { _ShapeBase } from '../ShapeBase'
import type { DragOptions } from '../types'
import {
  CORNERS,
  type Corner,
  type Resize,
  resizeByCorner,
  resizeBySide,
  SIDES,
  type Side,
  turnByDrag,
  turnToAxis,
} from './rectHandles'
import { rotationHandleDef, rotationHandlePoint } from './rotationHandle'

/** The handles of a shape that is framed by a rectangle, and what a drag of each means. */
export interface WithDragHandlesRect {
  /** The rectangle that the handles stand on, in the shape's own coordinates. */
  getControllingRect(): GeomRect
  getDragHandleDefsRect(midLines: boolean, rotation: boolean): DragHandleDef[]
  dragHandleDefAddCorners(rect: GeomRect, defs: DragHandleDef[]): void
  dragHandleDefAddMidLines(rect: GeomRect, defs: DragHandleDef[]): void
  dragHandleDefAddRotation(rect: GeomRect, defs: DragHandleDef[]): void
  /** The side that carries the rotation handle. */
  getRotationHandlePlacement(): SymbolAlignInfo
  dragHandleRotation(start: _PosnBase | undefined, dx: number, dy: number, options: DragOptions): void
  dragHandleResizeProportional(start: _PosnBase | undefined, idHandle: string, dx: number, dy: number): Resize
  dragHandleResizeNonProportional(
    start: _PosnBase | undefined,
    idHandle: string,
    dx: number,
    dy: number,
  ): Resize
  _IsHandleOneOf(idHandle: string | undefined, suffixes: readonly string[]): boolean
  /** Moves the shape so that the vertex of its rectangle lies at the point. */
  alignTransformedVertex(index: number, point: GeomPoint): void
}

/** By index of the side. */
const PLACEMENTS: SymbolAlignInfo[] = [
  symbolAlignInfo.left,
  symbolAlignInfo.bottom,
  symbolAlignInfo.right,
  symbolAlignInfo.top,
]
export const _MixinDragHandlesRect = mixin<WithDragHandlesRect, _ShapeBase>([], (Base) => {
  abstract class DragHandlesRect extends Base implements WithDragHandlesRect {
    /**
     * A subclass that overrides this moves the handles, the rotation centre and the vertices used
     * for resizing together, as they all start from this rectangle.
     */
    getControllingRect() {
      return new GeomRect(this.getUntransformedBoundingBox())
    }

    getDragHandleDefsRect(midLines: boolean, rotation: boolean) {
      const rect = this.getControllingRect()
      const defs: DragHandleDef[] = []
      this.dragHandleDefAddCorners(rect, defs)
      if (midLines) this.dragHandleDefAddMidLines(rect, defs)
      if (rotation) this.dragHandleDefAddRotation(rect, defs)
      return defs
    }

    dragHandleDefAddCorners(rect: GeomRect, defs: DragHandleDef[]) {
      const vertices = rect.getTransformedVertices(this.getTransformMatrix())
      const behavior = HandleBehavior.resizeProportional
      // Corner and vertex are matched by index, so CORNERS must keep the order in which the
      // rectangle lists its vertices.
      CORNERS.forEach((suffix, index) => {
        defs.push(this.createHandleDef(suffix, { index, behavior, ptUser: vertices[index] }))
      })
    }
    dragHandleDefAddMidLines(rect: GeomRect, defs: DragHandleDef[]) {
      const middles = rect.getTransformedSegmentMidPoints(this.getTransformMatrix())
      const behavior = HandleBehavior.resizeNonProportional
      SIDES.forEach((suffix, side) => {
        // Sides 0 and 2, left and right, get priority 1; sides 1 and 3, bottom and top, get 2.
        // Their handle indexes run from 4 to 7, after the corners' 0 to 3.
        const priority = side % 2 === 0 ? 1 : 2
        defs.push(
          this.createHandleDef(suffix, { index: side + 4, behavior, priority, ptUser: middles[side] }),
        )
      })
    }
    dragHandleDefAddRotation(rect: GeomRect, defs: DragHandleDef[]) {
      defs.push(rotationHandleDef(this, this.getRotationHandlePoint(rect)))
    }

    getRotationHandlePlacement(): SymbolAlignInfo {
      return symbolAlignInfo.right
    }
    private getRotationHandlePoint(rect: GeomRect) {
      const middles = rect.getTransformedSegmentMidPoints(this.getTransformMatrix())
      // The placement is turned into a side index, for example right into 2, so PLACEMENTS has to
      // list the sides in the same order as the middles.
      return rotationHandlePoint(middles, PLACEMENTS.indexOf(this.getRotationHandlePlacement()))
    }

    dragHandleRotation(start: _PosnBase | undefined, dx: number, dy: number, options: DragOptions) {
      // Must come before the handle and centre are measured; otherwise the whole dx and dy would
      // be added to a shape already turned by earlier moves of the same drag.
      if (start) this.setPosition(start)
      const rect = this.getControllingRect()
      const handle = this.getRotationHandlePoint(rect)
      const center = this.getTransformMatrix().apply(rect.Center())
      // Turning about the shape's own centre leaves that point in place, so the same centre serves
      // for the second turn below.
      this.rotate(turnByDrag(center, handle, movedBy(handle, dx, dy)), center)
      if (options.suppressHandleSnap) return
      // The exact angle after the drag decides whether a small turn remains to be made; without
      // one the shape stays as dragged.
      const rest = turnToAxis(this.getExactRotation())
      if (rest) this.rotate(rest, center)
    }

    dragHandleResizeProportional(start: _PosnBase | undefined, idHandle: string, dx: number, dy: number) {
      // An id that matches no corner is handled as the corner 'lt'; the side variant falls back to
      // 'mt'.
      const corner = this.findSuffix(idHandle, CORNERS) ?? 'lt'
      return resizeByCorner(this.getStartVertices(start), corner as Corner, dx, dy)
    }
    dragHandleResizeNonProportional(start: _PosnBase | undefined, idHandle: string, dx: number, dy: number) {
      const side = this.findSuffix(idHandle, SIDES) ?? 'mt'
      return resizeBySide(this.getStartVertices(start), side as Side, dx, dy)
    }
    /**
     * Without a start position the shape's present place is the basis. The vertices already
     * include the matrix, so dx and dy are applied to transformed corners.
     */
    private getStartVertices(start: _PosnBase | undefined) {
      if (start) this.setPosition(start)
      return this.getControllingRect().getTransformedVertices(this.getTransformMatrix())
    }

    _IsHandleOneOf(idHandle: string | undefined, suffixes: readonly string[]) {
      return this.findSuffix(idHandle, suffixes) !== undefined
    }
    private findSuffix(idHandle: string | undefined, suffixes: readonly string[]) {
      // Each suffix is expanded to this shape's full handle id and compared whole, so a handle of
      // another shape with the same ending does not match if its id differs.
      return suffixes.find((suffix) => this._getHandleId(suffix) === idHandle)
    }

    alignTransformedVertex(index: number, point: GeomPoint) {
      // With the vertex at (10, 20) and the point at (15, 18), the shape is offset by (5, -2); its
      // size and angle are not touched.
      const vertex = this.getControllingRect().getTransformedVertices(this.getTransformMatrix())[index]
      this.offset(point.x - vertex.x, point.y - vertex.y)
    }
  }
  return DragHandlesRect
})
