import { kavri } from '../../kavri'
import type { _PosnBase } from '../../position/_PosnBase'
import { type FlipType, Limits, svgAttr, type TransformType } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../utility/GeomRect'
import type { GeomSize } from '../../utility/GeomSize'
import { Matrix } from '../../utility/Matrix'
import { round, toDegrees } from '../../utility/UtilityMath'
import { childAgents } from '../agents'
import type { ClientArea, Dimensions, PlacementPoints, ShapeState } from '../types'
import { Appearance } from './appearance'
import { boxOf, meets } from './box'
import { matrixToLayer } from './tree'

const canvas = new GeomRect(
  { x: -Limits.maxDiagramCoordinate, y: -Limits.maxDiagramCoordinate },
  { x: Limits.maxDiagramCoordinate, y: Limits.maxDiagramCoordinate },
)

/** Where the shape is, how large and how turned; and moving it. Inches, y up. */
export abstract class Placement extends Appearance {
  /** Everything that fixes the place and size of the shape, to be given back to `setPosition`. */
  getPosition(): _PosnBase | undefined {
    return undefined
  }
  setPosition(_record: _PosnBase): void {}

  /** What an undo must give back besides the element. */
  getState(): ShapeState | undefined {
    return undefined
  }
  setState(_state: ShapeState | undefined): void {}

  getDimensions(): Dimensions | undefined {
    return undefined
  }

  offset(dx: number, dy: number): void {
    this.offsetChildElements(dx, dy)
  }
  offsetChildElements(dx: number, dy: number): void {
    for (const child of childAgents(this.node)) child.offset(dx, dy)
  }
  /** A move by an arrow key. */
  nudge(dx: number, dy: number): void {
    this.offset(dx, dy)
  }
  /** Degrees, counter-clockwise; about the shape's own centre when there is no pivot. */
  rotate(_angleDeg: number, _ptPivot?: GeomPoint): void {}
  /** Mirrors the shape in place; only for shapes that `canFlip`. */
  flip(_kind: FlipType): void {}

  /** Around a transform; the start may name further elements that take part in it. */
  startTransform(_kind: TransformType, _arg?: unknown): SVGElement[] | undefined {
    return undefined
  }
  endTransform(): void {}

  /** From the element's coordinates to those of its parent. */
  getTransformMatrix(): Matrix {
    return Matrix.parse(this.node.getAttribute(svgAttr.transform))
  }

  /** The box in the element's own coordinates. */
  getUntransformedBoundingBox(): BoxLike | undefined {
    return boxOf(this.node)
  }
  /** The box in the coordinates of the parent. */
  getBoundingBox(): GeomRect | undefined {
    const box = this.getUntransformedBoundingBox()
    return box && new GeomRect(box).getTransformedBoundingBox(this.getTransformMatrix())
  }

  getCenter(): GeomPoint {
    return this.getBoundingBoxCenter()
  }
  /** In the coordinates of the layer, also for a part of a shape. */
  getBoundingBoxCenter(): GeomPoint {
    const box = new GeomRect(this.getUntransformedBoundingBox())
    return this.getMatrixToLayer().apply(box.Center())
  }
  getMatrixToLayer(): Matrix {
    return matrixToLayer(this.node)
  }
  centerShapeAt(pt: GeomPoint): void {
    const { cx, cy } = pt.subtract(this.getCenter())
    this.offset(cx, cy)
  }

  /** Degrees to one decimal: the direction of the top edge. */
  getRotation(): number {
    return round(this.getExactRotation(), 1) % 360
  }
  getExactRotation(): number {
    const rect = new GeomRect(this.getUntransformedBoundingBox())
    if (rect.IsRectEmpty()) return 0
    const [topLeft, , , topRight] = rect.getTransformedVertices(this.getTransformMatrix())
    return toDegrees(topLeft.AngleFromHorizontal(topRight))
  }

  getCanvasConstrainedOffset(offset: GeomSize, rectBox: GeomRect): GeomSize {
    const allowed = offset.clone()
    allowed.constrainToCanvas(rectBox)
    return allowed
  }
  /** A command whose shape fails them fails. */
  checkConstraints(): boolean {
    return this.isInsideCanvasLimits()
  }
  isInsideCanvasLimits(): boolean {
    return this.isInsideRectangle(canvas)
  }
  isInsideRectangle(rect: GeomRect): boolean {
    const box = this.getBoundingBox()
    return !box || rect.IsRectInside(box)
  }
  /** A shape that is too large is aligned to the left or top edge. */
  ensureInsideRectangle(rect: GeomRect): void {
    const box = this.getBoundingBox()
    if (!box) return
    const dx = Math.max(rect.left - box.left, 0) || Math.min(rect.right - box.right, 0)
    const dy = Math.min(rect.top - box.top, 0) || Math.max(rect.bottom - box.bottom, 0)
    if (dx || dy) this.offset(dx, dy)
  }

  /** Whether any of the shape's box lies in the visible part of the canvas. */
  isVisible(): boolean {
    const box = this.getUntransformedBoundingBox()
    const corners = box && new GeomRect(box).getTransformedVertices(this.getTransformMatrix())
    return !!corners && meets(corners, kavri.diagramManager.getVisibleCanvasRect())
  }
  isInDom(): boolean {
    return this.node.isConnected
  }

  getPerimeterPlacementPoints(): PlacementPoints | undefined {
    const box = this.getUntransformedBoundingBox()
    if (!box) return undefined
    const rect = new GeomRect(box)
    const matrix = this.getTransformMatrix()
    const [tl, bl, br, tr] = rect.getTransformedVertices(matrix)
    const [ml, mb, mr, mt] = rect.getTransformedSegmentMidPoints(matrix)
    return { tl, bl, br, tr, ml, mb, mr, mt, center: tl.MidPoint(br) }
  }
  getPropertyDialogPosition(area: ClientArea, width: number, height: number): GeomPoint | undefined {
    const anchors = this.getPerimeterPlacementPoints()
    return kavri.diagramManager.getPropertyDialogPosition(area, width, height, anchors)
  }
}
