/*
 * Keeps a rectangle's two sides equal in whatever way it is resized or drawn. The width leads:
 * `setWidth`, `setHeight` and handle drags all end in `resizeTo`, which ignores the height. A copy
 * under a matrix is a square again just when its sides come out nearly equal.
 */
import { agentName, role } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf, registerShape } from '../../agents'
import type { Dimensions } from '../../types'
import { createRectangle, createSquare } from './create'
import { isRegular, type Outline } from './outline'
import { Rect } from './rect'

export class Square extends Rect {
  override propertyUI = 'SquarePropertyUI'

  protected override resizeTo(width: number, _height: number): void {
    super.resizeTo(width, width)
  }
  /**
   * The inherited method would pass the old width along with the new height, and `resizeTo` would
   * drop the height, so nothing would change.
   */
  override setHeight(height: number): void {
    this.setWidth(height)
  }

  /** From the press toward the pointer, as long as its larger distance; never over the canvas limits. */
  override newShapeDrawTo(ptStart: GeomPoint, pt: GeomPoint): void {
    const before = this.getPosition()
    const side = Math.max(Math.abs(pt.x - ptStart.x), Math.abs(pt.y - ptStart.y))
    // The pressed point stays a corner. Dragged from 0,0 to -30,10, the side is 30 and the box
    // starts at x -30, y 0.
    const x = pt.x < ptStart.x ? ptStart.x - side : ptStart.x
    const y = pt.y < ptStart.y ? ptStart.y - side : ptStart.y
    this.setBox({ x, y, width: side, height: side })
    if (!this.checkConstraints()) this.setPosition(before)
  }

  override getDragHandleDefs() {
    return this.getDragHandleDefsRect(false, true)
  }
  override getDimensions(): Dimensions {
    // The height is left out because it equals the width.
    const { width, rotation, cornerRadius } = super.getDimensions()
    return { width, rotation, cornerRadius }
  }

  protected override cloneFramed(outline: Outline): SVGElement {
    const { width, height, rotation, center } = outline
    // Sides of 100 and 102 still count as equal: 2 is within 0.01 * 202. Sides of 100 and 103
    // don't. A square takes the width as its side.
    const copy = isRegular(outline)
      ? createSquare(center, width, role.core)
      : createRectangle(center, width, height, role.core)
    // `center` served as the corner above just to have a place; this puts the middle of the new
    // shape there.
    agentOf(copy, Rect).rotateAbsolute(rotation, center)
    this.copyStyleTo(copy)
    return copy
  }
}

registerShape(agentName.square, Square)
