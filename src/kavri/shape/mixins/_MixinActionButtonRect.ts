/*
 * Places the action buttons of a boxed shape. The untransformed bounding box is carried through
 * the shape's matrix, its corners are named by their winding, and the side middles are taken
 * between neighbouring named corners.
 */
import { GeomRect } from '../../utility/GeomRect'
import { isCounterClockwise } from '../../utility/UtilityMath'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import type { ActionButtonDefs } from '../types'

export interface WithActionButtonRect {
  /** The corners and side middles of the shape's box, as the user sees them. */
  getActionButtonDefsRect(): ActionButtonDefs
}

export const _MixinActionButtonRect = mixin<WithActionButtonRect, _ShapeBase>([], (Base) => {
  abstract class ActionButtonRect extends Base implements WithActionButtonRect {
    getActionButtonDefsRect() {
      const rect = new GeomRect(this.getUntransformedBoundingBox())
      const vertices = rect.getTransformedVertices(this.getTransformMatrix())
      const [a, b, c, d] = vertices
      // A mirroring matrix reverses the winding; swapping a with b and c with d makes it
      // counter-clockwise again.
      const [tl, bl, br, tr] = isCounterClockwise(a, b, c) ? vertices : [b, a, d, c]
      const middles = { ml: tl.MidPoint(bl), mb: bl.MidPoint(br), mr: br.MidPoint(tr), mt: tr.MidPoint(tl) }
      return { tl, bl, br, tr, ...middles }
    }
  }
  return ActionButtonRect
})
