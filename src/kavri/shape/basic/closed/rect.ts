/*
 * Works on rectangles kept in a `rect` element, with a corner radius and mirroring added to the
 * framed shape. Every change of size goes through `resizeTo`, which subclasses can override, and
 * which brings the radius back within its limit. Positions carry the radius too, so that a drag
 * can start over from them. A copy under a matrix stays a rectangle as long as its corners stay
 * square, and otherwise becomes a path.
 */
import { type _PosnBase, PosnRect } from '../../../position'
import { agentName, type FlipType, flipType, kvrAttr, role, svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import type { AffineMatrix } from '../../../utility/Matrix'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { boxDimensions } from '../../dimensions'
import { readNumber, writeAttributes } from '../../elements'
import { compose } from '../../mixin'
import { _MixinFlip } from '../../mixins/_MixinFlip'
import { rotationText } from '../../mixins/transformText'
import type { Dimensions } from '../../types'
import { FramedShape } from './frame'
import { isSheared, type Outline, outlineOf } from './outline'

export class Rect extends compose(FramedShape, _MixinFlip) {
  override propertyUI = 'RectanglePropertyUI'

  override getBox(): BoxLike {
    const read = (name: string) => readNumber(this.node, name)
    return { x: read('x'), y: read('y'), width: read('width'), height: read('height') }
  }
  override setBox({ x, y, width, height }: BoxLike): void {
    writeAttributes(this.node, { x, y, width, height })
  }
  protected override resizeTo(width: number, height: number): void {
    // The size is written first because `setCornerRadius` reads its limit from the box. Narrowed
    // from 60 to 10, a rectangle with radius 30 ends with 5.
    this.setBox({ ...this.getBox(), width, height })
    this.setCornerRadius(this.getCornerRadius())
  }
  setWidth(width: number): void {
    this.resizeTo(width, this.getHeight())
  }
  setHeight(height: number): void {
    this.resizeTo(this.getWidth(), height)
  }

  getCornerRadius(): number {
    // `rx` speaks for both radii, as they are written together. A negative value counts as 0.
    return Math.max(readNumber(this.node, svgAttr.rx), 0)
  }
  /** At most half of the shorter side. */
  setCornerRadius(value: number): void {
    const { width, height } = this.getBox()
    // For 60 by 80 a value of 50 becomes 30. Negative values and NaN fail the comparison and give
    // 0.
    const radius = value >= 0 ? Math.min(value, Math.min(width, height) / 2) : 0
    writeAttributes(this.node, { rx: radius, ry: radius })
  }

  override newShapeDrawTo(ptStart: GeomPoint, pt: GeomPoint): void {
    // `bottom` is the smaller y, so the drag may go in any direction: from 10,50 to 0,20 the box
    // starts at 0,20.
    const { left, bottom } = new GeomRect(ptStart, pt)
    this.setBox({ x: left, y: bottom, width: Math.abs(pt.x - ptStart.x), height: Math.abs(pt.y - ptStart.y) })
  }

  override getPosition(): PosnRect {
    const transform = this.node.getAttribute(svgAttr.transform)
    return new PosnRect({ ...this.getBox(), cornerRadius: this.getCornerRadius(), transform })
  }
  override setPosition(record: _PosnBase): void {
    const { x, y, width, height, cornerRadius, transform } = record as PosnRect
    writeAttributes(this.node, { x, y, width, height, transform: transform || null })
    // Comes after the size, which limits the radius; set earlier, a radius of 30 could be cut by
    // the small box that is being replaced. An unchanged radius leaves its attributes untouched.
    if (cornerRadius !== this.getCornerRadius()) this.setCornerRadius(cornerRadius)
  }

  override getDimensions(): Dimensions {
    return {
      ...boxDimensions(this),
      cornerRadius: [() => this.getCornerRadius(), (value) => this.setCornerRadius(value)],
    }
  }

  /** Mirrors across the vertical line at `x`. Its text doesn't turn upside down. */
  flipHorizontal(x: number): void {
    // A rectangle is its own mirror image, so it is enough to mirror the centre and reverse the
    // turn. Across x 0, centre 20,5 at 30 degrees becomes -20,5 at -30.
    const center = this.getCenter()
    center.flipHorizontal(x)
    this.rotateAbsolute(-this.getRotation(), center)
  }
  /** Mirrors across the horizontal line at `y`. */
  flipVertical(y: number): void {
    const center = this.getCenter()
    center.flipVertical(y)
    this.rotateAbsolute(-this.getRotation(), center)
  }
  override flip(kind: FlipType): void {
    // The mirror line runs through the centre, so the shape stays in place and just its turn is
    // reversed.
    const { x, y } = this.getCenter()
    if (kind === flipType.horizontal) this.flipHorizontal(x)
    else this.flipVertical(y)
  }

  getSvgPathData(): string {
    // The corners come with the transform applied, so the path shows the rectangle where the user
    // sees it.
    return `M${this.getCorners().join(' L')} Z`
  }

  /** A box that the matrix shears becomes a closed path. */
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const corners = this.getCorners(matrix)
    const outline = outlineOf(this, matrix)
    return isSheared(corners) ? this.clonePath(corners, outline.rotation) : this.cloneFramed(outline)
  }

  private clonePath(corners: GeomPoint[], rotation: number): SVGElement {
    const path = createSvgElement('path', role.core, agentName.closedPolyArc)
    // Turns the corners back in place, about the same origin as the transform below, which turns
    // them forward again. The path so keeps a rotation of its own instead of losing it in its
    // coordinates.
    for (const corner of corners) corner.rotateDeg(-rotation, { x: 0, y: 0 })
    // The first corner is repeated to close the outline; it must be read after the turning above.
    const points = [...corners, corners[0]].map((corner) => corner.toString(true))
    writeAttributes(path, { d: `M${points.join('L')}`, transform: rotationText(rotation) })
    this.copyStyleTo(path)
    return path
  }

  protected cloneFramed(outline: Outline): SVGElement {
    const copy = this.clone()
    copy.setAttribute(kvrAttr.role, role.core)
    writeAttributes(copy, { width: outline.width, height: outline.height })
    // Done after the size is written, since the place that puts the centre right depends on it.
    agentOf(copy, Rect).rotateAbsolute(outline.rotation, outline.center)
    return copy
  }
}

registerShape('rect', Rect)
