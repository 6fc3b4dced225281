import { kavri } from '../kavri'
import { getSnapDegrees, getSnapPixels } from './GeomScreen'
import { GeomSize } from './GeomSize'
import { GeomVector } from './GeomVector'
import type { AffineMatrix } from './Matrix'
import { cosDeg, isClockwise, sinDeg, toDegrees, toFixed } from './UtilityMath'

export interface PointLike {
  x: number
  y: number
}

export interface LineLike {
  ptStart: PointLike
  ptStop: PointLike
}

/** A position in inches, x to the right and y up. Positive angles turn counter-clockwise. */
export class GeomPoint {
  x: number
  y: number
  /** Set once a snapping service has placed the point; `SnapPoint` then leaves it alone. */
  declare snapped?: boolean

  constructor(x = Number.NaN, y = Number.NaN) {
    this.x = x
    this.y = y
  }

  get declaredClass() {
    return 'kavri.GeomPoint' as const
  }

  clone(): GeomPoint {
    return new GeomPoint(this.x, this.y)
  }

  isEqual(point: PointLike): boolean {
    return this.x === point.x && this.y === point.y
  }

  isNotEqual(point: PointLike): boolean {
    return !this.isEqual(point)
  }

  scale(sx: number, sy: number): void {
    this.x *= sx
    this.y *= sy
  }

  /** "x,y" with at most 4 decimals, or with every digit; empty without valid coordinates. */
  toString(fullPrecision = false): string {
    if (Number.isNaN(this.x) || Number.isNaN(this.y)) return ''
    return fullPrecision ? `${this.x},${this.y}` : `${toFixed(this.x)},${toFixed(this.y)}`
  }

  rotateDeg(degrees: number, center: PointLike): void {
    this.turn(cosDeg(degrees), sinDeg(degrees), center.x, center.y)
  }

  rotate(radians: number, center?: PointLike): void {
    this.rotateRad(radians, center)
  }

  rotateRad(radians: number, center?: PointLike): void {
    const about = center && !Number.isNaN(center.x) ? center : { x: 0, y: 0 }
    this.turn(Math.cos(radians), Math.sin(radians), about.x, about.y)
  }

  private turn(cos: number, sin: number, cx: number, cy: number): void {
    const dx = this.x - cx
    const dy = this.y - cy
    this.x = cx + dx * cos - dy * sin
    this.y = cy + dx * sin + dy * cos
  }

  setEqual(point: PointLike): void {
    this.x = point.x
    this.y = point.y
  }

  setX(x: number): void {
    this.x = x
  }

  setY(y: number): void {
    this.y = y
  }

  setXY(x: number, y: number): void {
    this.x = x
    this.y = y
  }

  /** Mirrors across the vertical line at `mirrorX`. */
  flipHorizontal(mirrorX: number): void {
    this.x = 2 * mirrorX - this.x
  }

  /** Mirrors across the horizontal line at `mirrorY`. */
  flipVertical(mirrorY: number): void {
    this.y = 2 * mirrorY - this.y
  }

  /** From this point to the other. */
  getVector(point: PointLike): GeomVector {
    return new GeomVector(point.x - this.x, point.y - this.y)
  }

  distance(point: PointLike): number {
    return Math.sqrt(this.distanceSquared(point))
  }

  distanceSquared(point: PointLike): number {
    const dx = point.x - this.x
    const dy = point.y - this.y
    return dx * dx + dy * dy
  }

  proximityTest(point: PointLike, tolerance: number): boolean {
    return (
      Math.abs(point.x - this.x) <= tolerance &&
      Math.abs(point.y - this.y) <= tolerance &&
      this.distanceSquared(point) <= tolerance * tolerance
    )
  }

  offset(dx: number, dy: number): void {
    this.x += dx
    this.y += dy
  }

  /** May pass beyond the target; a negative distance moves away from it. */
  offsetToward(target: PointLike, distance: number): void {
    const gap = this.distance(target)
    if (!gap || !distance) return
    this.offset(distance * ((target.x - this.x) / gap), distance * ((target.y - this.y) / gap))
  }

  /**
   * Moves the point one step along the line through the anchor when the nudge (dx, dy) has a part
   * along that line of at least `minimum`. Returns whether the point moved.
   */
  nudgeToward(anchor: PointLike, dx: number, dy: number, step: number, minimum = 0): boolean {
    const gap = this.distance(anchor)
    if (!gap) return false
    const along = (step * (dx * (this.x - anchor.x) + dy * (this.y - anchor.y))) / gap
    if (!along || Math.abs(along) < minimum) return false
    const { x, y } = this
    this.offsetToward(anchor, along > 0 ? -step : step)
    return this.x !== x || this.y !== y
  }

  /** Direction to the point in radians, in (-π, π]. */
  getInclineAngle(point: PointLike): number {
    // Adding 0 makes a plain zero of -0, which would point the other way.
    return Math.atan2(point.y - this.y + 0, point.x - this.x)
  }

  /** Unsigned angle at this point between the directions to p and q, in [0, π]; a quarter turn without a direction. */
  AngleBetween(p: PointLike, q: PointLike): number {
    const px = p.x - this.x
    const py = p.y - this.y
    const qx = q.x - this.x
    const qy = q.y - this.y
    if ((px === 0 && py === 0) || (qx === 0 && qy === 0)) return Math.PI / 2
    return Math.atan2(Math.abs(px * qy - py * qx), px * qx + py * qy)
  }

  angleBetweenDeg(p: PointLike, q: PointLike): number {
    return toDegrees(this.AngleBetween(p, q))
  }

  /** Clockwise angle from +x to the direction toward the point, in [0, 2π). */
  AngleToHorizontal(point: PointLike): number {
    const angle = this.AngleFromHorizontal(point)
    return angle === 0 ? 0 : (2 * Math.PI - angle) % (2 * Math.PI)
  }

  /** Counter-clockwise angle from +x to the direction toward the point, in [0, 2π). */
  AngleFromHorizontal(point: PointLike): number {
    const angle = this.getInclineAngle(point)
    return angle < 0 ? (angle + 2 * Math.PI) % (2 * Math.PI) : angle
  }

  MidPoint(point: PointLike): GeomPoint {
    return new GeomPoint(
      this.x === point.x ? this.x : (this.x + point.x) / 2,
      this.y === point.y ? this.y : (this.y + point.y) / 2,
    )
  }

  /** Aligns the point with the anchor when it is nearly level with or above it on the screen. */
  SnapPoint(anchor: GeomPoint): void {
    if (this.snapped) return
    const snapped = this.clone()
    const device = kavri.diagramManager.userPtToDevicePt(this)
    const deviceAnchor = kavri.diagramManager.userPtToDevicePt(anchor)
    const degrees = toDegrees(this.AngleToHorizontal(anchor)) % 180
    if (Math.abs(device.x - deviceAnchor.x) < getSnapPixels()) snapped.x = anchor.x
    else if (Math.abs(device.y - deviceAnchor.y) < getSnapPixels()) snapped.y = anchor.y
    else if (Math.abs(degrees - 90) < getSnapDegrees()) snapped.x = anchor.x
    else if (Math.min(degrees, 180 - degrees) < getSnapDegrees()) snapped.y = anchor.y
    if (snapped.isNotEqual(anchor)) this.setEqual(snapped)
  }

  /** Turns the point about the anchor to the nearest multiple of the step; nothing when they are equal. */
  snapToAxisAlignedAngle(anchor: GeomPoint, stepDegrees = 15): true | undefined {
    if (this.isEqual(anchor)) return undefined
    const angle = Math.round(toDegrees(anchor.AngleFromHorizontal(this)) / stepDegrees) * stepDegrees
    const distance = this.distance(anchor)
    this.setXY(anchor.x + distance * cosDeg(angle), anchor.y + distance * sinDeg(angle))
    return true
  }

  /** Turns the point about the vertex until its angle from the reference is the nearest multiple of the step. */
  snapToAngle(reference: GeomPoint, vertex: GeomPoint, stepDegrees = 15): true | undefined {
    if (this.isEqual(vertex)) return undefined
    const angle = Math.round(vertex.angleBetweenDeg(reference, this) / stepDegrees) * stepDegrees
    const sense = isClockwise(reference, vertex, this) ? 1 : -1
    const distance = this.distance(vertex)
    this.setEqual(vertex)
    this.offsetToward(reference, distance)
    this.rotateDeg(angle * sense, vertex)
    return true
  }

  transform(matrix: AffineMatrix): void {
    const { x, y } = this
    this.x = matrix.a * x + matrix.c * y + matrix.e
    this.y = matrix.b * x + matrix.d * y + matrix.f
  }

  /** From the other point to this one. */
  subtract(point: PointLike): GeomSize {
    return new GeomSize(this.x - point.x, this.y - point.y)
  }
}

declare module '../kavri' {
  interface Kavri {
    GeomPoint: typeof GeomPoint
  }
}
kavri.GeomPoint = GeomPoint
