/*
 * Holds four edges and offers measuring, growing, clipping and transforming on them. Methods that
 * change the rectangle write through one private setter and mostly return the same object for
 * chaining, while those that produce corners, intersections or transformed boxes build new
 * objects. Edges are sorted only when two corners are given, so a negative size or a strong
 * negative inflation leaves left beyond right, and widths, areas and containment tests then follow
 * from the reversed edges.
 */
import { kavri } from '../kavri'
import { GeomPoint, type PointLike } from './GeomPoint'
import { type AffineMatrix, Matrix } from './Matrix'

export interface BoxLike extends PointLike {
  width: number
  height: number
}

/**
 * Zero coordinates pass; only null or undefined ones fail. The types of the coordinates are not
 * checked.
 */
function isPoint(value: unknown): value is PointLike {
  const point = value as PointLike | null | undefined
  return point?.x != null && point.y != null
}

/** An axis-parallel rectangle; y points up, so `top` is the larger y. */
export class GeomRect {
  left = 0
  right = 0
  top = 0
  bottom = 0

  /** Takes a box (x, y, width, height), one point, or two opposite corners in any order. */
  constructor(box?: (PointLike & Partial<BoxLike>) | null)
  constructor(corner: PointLike, opposite: PointLike)
  constructor(first?: unknown, second?: unknown) {
    // biome-ignore lint/complexity/noArguments: a list of its own for each rectangle takes longer than the rest.
    const { length } = arguments
    // The argument count matters: a lone null gives the zero rectangle, but a null second corner
    // falls through to the error.
    if (length === 0 || (length === 1 && first == null)) return
    if (length === 1 && isPoint(first)) {
      const { x, y, width, height } = first as PointLike & Partial<BoxLike>
      // Both sizes are needed; with only one the result collapses to the point. Signs are kept, so
      // x 4 with width -4 gives left 4 and right 0.
      const hasSize = width != null && height != null
      this.setEdges(x, hasSize ? x + width : x, hasSize ? y + height : y, y)
    } else if (length === 2 && isPoint(first) && isPoint(second)) {
      this.setEdges(
        Math.min(first.x, second.x),
        Math.max(first.x, second.x),
        Math.max(first.y, second.y),
        Math.min(first.y, second.y),
      )
    } else {
      throw new TypeError('Invalid arguments')
    }
  }

  /**
   * Mind the order: left, right, top, bottom. It stores the values as they come, without sorting
   * them.
   */
  private setEdges(left: number, right: number, top: number, bottom: number): this {
    this.left = left
    this.right = right
    this.top = top
    this.bottom = bottom
    return this
  }

  get declaredClass() {
    return 'kavri.GeomRect' as const
  }

  /**
   * Copies edge by edge, because the two-corner constructor would reorder reversed edges.
   */
  clone(): GeomRect {
    const copy = new GeomRect()
    copy.setEqual(this)
    return copy
  }

  setEqual(rect: GeomRect): void {
    this.setEdges(rect.left, rect.right, rect.top, rect.bottom)
  }

  isEqual(rect: GeomRect): boolean {
    return (
      this.left === rect.left &&
      this.right === rect.right &&
      this.top === rect.top &&
      this.bottom === rect.bottom
    )
  }

  isNotEqual(rect: GeomRect): boolean {
    return !this.isEqual(rect)
  }

  toString(): string {
    return `{left:${this.left},top:${this.top},right:${this.right},bottom:${this.bottom}}`
  }

  Width(): number {
    return this.right - this.left
  }

  Height(): number {
    return this.top - this.bottom
  }

  getArea(): number {
    return this.Width() * this.Height()
  }

  getPerimeter(): number {
    return 2 * (this.Width() + this.Height())
  }

  /** NaN for a rectangle without height. */
  getAspectRatio(): number {
    return this.Height() === 0 ? Number.NaN : this.Width() / this.Height()
  }

  Center(): GeomPoint {
    return new GeomPoint((this.left + this.right) / 2, (this.bottom + this.top) / 2)
  }

  /** Centre of a box; this rectangle plays no part. */
  getCenter(box: BoxLike): GeomPoint {
    return new GeomPoint(box.x + box.width / 2, box.y + box.height / 2)
  }

  PtTopLeft(): GeomPoint {
    return new GeomPoint(this.left, this.top)
  }

  PtTopRight(): GeomPoint {
    return new GeomPoint(this.right, this.top)
  }

  PtBottomLeft(): GeomPoint {
    return new GeomPoint(this.left, this.bottom)
  }

  PtBottomRight(): GeomPoint {
    return new GeomPoint(this.right, this.bottom)
  }

  PtMidLeft(): GeomPoint {
    return new GeomPoint(this.left, (this.top + this.bottom) / 2)
  }

  PtMidTop(): GeomPoint {
    return new GeomPoint((this.left + this.right) / 2, this.top)
  }

  PtMidRight(): GeomPoint {
    return new GeomPoint(this.right, (this.top + this.bottom) / 2)
  }

  PtMidBottom(): GeomPoint {
    return new GeomPoint((this.left + this.right) / 2, this.bottom)
  }

  /** The box of a vertical or horizontal line is not empty. */
  IsRectEmpty(): boolean {
    return this.Width() <= 0 && this.Height() <= 0
  }

  /** Grows to hold the other rectangle; an empty one becomes its copy. */
  AccumRect(rect: GeomRect): this {
    if (!this.IsRectEmpty()) return this.IncludeRect(rect)
    this.setEqual(rect)
    return this
  }

  /**
   * Unlike AccumRect, this counts its own edges even when both sides are zero, so a fresh
   * rectangle pulls the origin into the result. It changes this object, which is why GeomPolyArc
   * clones its first box before folding in the others.
   */
  IncludeRect(rect: GeomRect): this {
    return this.setEdges(
      Math.min(this.left, rect.left),
      Math.max(this.right, rect.right),
      Math.max(this.top, rect.top),
      Math.min(this.bottom, rect.bottom),
    )
  }

  IncludePoint({ x, y }: PointLike): this {
    return this.setEdges(
      Math.min(this.left, x),
      Math.max(this.right, x),
      Math.max(this.top, y),
      Math.min(this.bottom, y),
    )
  }

  /**
   * Each side moves by the full amount, so the width changes by twice dx. Negative amounts shrink,
   * and nothing stops the edges from crossing: left 0, right 4 with dx -3 gives left 3, right 1.
   */
  InflateRect(dx: number, dy: number): this {
    return this.setEdges(this.left - dx, this.right + dx, this.top + dy, this.bottom - dy)
  }

  OffsetRect(dx: number, dy: number): this {
    return this.setEdges(this.left + dx, this.right + dx, this.top + dy, this.bottom + dy)
  }

  CenterAt(point: PointLike): this {
    const center = this.Center()
    return this.OffsetRect(point.x - center.x, point.y - center.y)
  }

  /** Lengthens the short side (`grow`) or shortens the long one; the centre stays. */
  matchAspectRatio(ratio: number, grow = false): void {
    const current = this.getAspectRatio()
    // A ratio of 0 or NaN, or a rectangle without height, leaves everything unchanged, which also
    // keeps the division by the ratio below from dividing by zero.
    if (!ratio || Number.isNaN(current) || current === ratio) return
    // Being too narrow while growing, or too wide while shrinking, means the width must change;
    // otherwise the height does. For 4 by 2 and ratio 1, growing adds (4 / 1 - 2) / 2 = 1 above
    // and below, and shrinking takes 1 off the left and right.
    if (current < ratio === grow) this.InflateRect((this.Height() * ratio - this.Width()) / 2, 0)
    else this.InflateRect(0, (this.Width() / ratio - this.Height()) / 2)
  }

  IsPtInside(point: PointLike): boolean {
    return this.left <= point.x && point.x <= this.right && this.bottom <= point.y && point.y <= this.top
  }

  /**
   * Two opposite corners are enough as the sides are parallel to the axes. Shared edges count as
   * inside.
   */
  IsRectInside(rect: GeomRect): boolean {
    return this.IsPtInside(rect.PtTopLeft()) && this.IsPtInside(rect.PtBottomRight())
  }

  /** Rectangles that only touch don't intersect. */
  DoesIntersect(rect: GeomRect): boolean {
    return (
      Math.max(this.left, rect.left) < Math.min(this.right, rect.right) &&
      Math.min(this.top, rect.top) > Math.max(this.bottom, rect.bottom)
    )
  }

  IntersectRect(rect: GeomRect): GeomRect | undefined {
    if (!this.DoesIntersect(rect)) return undefined
    return new GeomRect().setEdges(
      Math.max(this.left, rect.left),
      Math.min(this.right, rect.right),
      Math.min(this.top, rect.top),
      Math.max(this.bottom, rect.bottom),
    )
  }

  /**
   * Changes the point that is passed in.
   */
  constrainPtToRect(point: PointLike): void {
    point.x = Math.min(this.right, Math.max(this.left, point.x))
    point.y = Math.min(this.top, Math.max(this.bottom, point.y))
  }

  /**
   * One range serves both axes, and each edge is clamped on its own. A box from 5 to 8 held to 0
   * to 3 therefore collapses to a line at 3.
   */
  constrainCoordinates(min: number, max: number): void {
    const clamp = (edge: number) => Math.min(max, Math.max(min, edge))
    this.setEdges(clamp(this.left), clamp(this.right), clamp(this.top), clamp(this.bottom))
  }

  /** Top-left, bottom-left, bottom-right, top-right. */
  getVertices(): GeomPoint[] {
    return [this.PtTopLeft(), this.PtBottomLeft(), this.PtBottomRight(), this.PtTopRight()]
  }

  /** Top-left, bottom-left, bottom-right, top-right. */
  getTransformedVertices(matrix: AffineMatrix): GeomPoint[] {
    // The corners are new points, so transforming them in place leaves this rectangle as it was.
    const vertices = this.getVertices()
    for (const vertex of vertices) vertex.transform(matrix)
    return vertices
  }

  getTransformedBoundingBox(matrix: AffineMatrix): GeomRect {
    // Compares by reference, so only the shared identity takes this way. The two-corner
    // constructor puts reversed edges in order, as the minima and maxima below do.
    if (matrix === Matrix.identity) return new GeomRect(this.PtTopLeft(), this.PtBottomRight())
    const [a, b, c, d] = this.getTransformedVertices(matrix)
    return new GeomRect().setEdges(
      Math.min(a.x, b.x, c.x, d.x),
      Math.max(a.x, b.x, c.x, d.x),
      Math.max(a.y, b.y, c.y, d.y),
      Math.min(a.y, b.y, c.y, d.y),
    )
  }

  /** Left, bottom, right and top side, as they lie before the transform. */
  getTransformedSegmentMidPoints(matrix: AffineMatrix): GeomPoint[] {
    const vertices = this.getTransformedVertices(matrix)
    // The corners run round the rectangle, so each neighbours the next; the remainder closes the
    // last side back to the first corner.
    return vertices.map((vertex, i) => vertex.MidPoint(vertices[(i + 1) % 4]))
  }

  /** Fits this rectangle into the target: one scale for both directions, centred. Nothing without a height. */
  getTransformToRect(target: GeomRect): Matrix | undefined {
    if (this.Height() === 0 || target.Height() === 0) return undefined
    // Picks the smaller of the two scales so that nothing sticks out. A 2 by 1 source in a 4 by 4
    // target has 1 < 2, so the width decides and the scale is 4 / 2 = 2.
    const byWidth = target.getAspectRatio() < this.getAspectRatio()
    const scale = byWidth ? target.Width() / this.Width() : target.Height() / this.Height()
    const center = this.Center()
    const targetCenter = target.Center()
    // Scaling works about the origin and moves the centre too, so the shift covers what is left.
    // With scale 2, centre 1,0.5 and target centre 12,12 the shift is 10,11.
    return new Matrix(
      scale,
      0,
      0,
      scale,
      targetCenter.x - scale * center.x,
      targetCenter.y - scale * center.y,
    )
  }

  /** The two lines that cross in the centre. */
  getBisectorsSvgPathData(): string {
    // The points write themselves as "x,y". The trailing blank is part of the result and keeps
    // path text appended after it apart.
    return `M${this.PtMidLeft()} L${this.PtMidRight()} M${this.PtMidTop()} L${this.PtMidBottom()} `
  }
}

declare module '../kavri' {
  interface Kavri {
    GeomRect: typeof GeomRect
  }
}
// Importing the module has this side effect; the declaration above only gives the property its
// type.
kavri.GeomRect = GeomRect
