import { kavri } from '../kavri'
import { GeomAlign } from './GeomAlign'
import { GeomPathOffset } from './GeomPathOffset'
import { GeomPoint, type PointLike } from './GeomPoint'
import type { AffineMatrix } from './Matrix'
import type { PathItem } from './pathData'
import { crossesRay, toDegrees } from './UtilityMath'

/** Segments shorter than this are written with every digit, so that they keep their length. */
const SHORT = 0.01

interface Proximity {
  fromStart: number
  fromStartPercent: number
  normal: number
  ptClosest: GeomPoint
  distance: number
}

/** A straight segment. Its left is the counter-clockwise side of the way from start to stop. */
export class GeomLine {
  ptStart: GeomPoint
  ptStop: GeomPoint
  /** Set by the sideways offset of a path: index of the segment that this one was made from. */
  declare _sourceIdx?: number

  constructor(ptStart: PointLike, ptStop: PointLike) {
    this.ptStart = new GeomPoint(ptStart.x, ptStart.y)
    this.ptStop = new GeomPoint(ptStop.x, ptStop.y)
  }

  get declaredClass() {
    return 'kavri.GeomLine' as const
  }

  /** Reads "M1,2 L3,4"; nothing when there aren't exactly four numbers. */
  static createFromPathString(text?: string | null): GeomLine | undefined {
    const parts = (text ?? '').replace('M', '').replace('L', ',').replace(' ', '').split(',')
    const numbers = parts.map(Number.parseFloat).filter((number) => !Number.isNaN(number))
    if (numbers.length !== 4) return undefined
    const [x1, y1, x2, y2] = numbers
    return new GeomLine({ x: x1, y: y1 }, { x: x2, y: y2 })
  }

  clone(): GeomLine {
    return new GeomLine(this.ptStart, this.ptStop)
  }

  cloneTransformed(matrix: AffineMatrix): GeomLine {
    const copy = this.clone()
    copy.transform(matrix)
    return copy
  }

  appendSvgPathSegment(items: PathItem[]): void {
    items.push({ type: 'L', x: this.ptStop.x, y: this.ptStop.y })
  }

  /** Cosine and sine of the direction of travel; a line without length runs along +x. */
  private direction(): [number, number] {
    const length = this.getLength()
    if (!length) return [1, 0]
    return [(this.ptStop.x - this.ptStart.x) / length, (this.ptStop.y - this.ptStart.y) / length]
  }

  /** The point moved to the left of the line. */
  pointOffsetNormal(point: PointLike, distance: number): GeomPoint {
    if (this.isDegenerate()) return new GeomPoint(point.x, point.y - distance)
    const [ux, uy] = this.direction()
    return new GeomPoint(point.x - distance * uy, point.y + distance * ux)
  }

  getAlignmentAtLength(along: number, normal = 0): GeomAlign {
    const [ux, uy] = this.direction()
    const { x, y } = this.ptStart
    return new GeomAlign({
      ptAlign: new GeomPoint(x + along * ux - normal * uy, y + along * uy + normal * ux),
      rotateDeg: toDegrees(this.ptStart.AngleFromHorizontal(this.ptStop)),
    })
  }

  /** A negative `to` means the stop. */
  getPartialSvgPathData(from: number, to: number, forceMove = false): string {
    if (from === to) return ''
    const stop = to < 0 ? this.ptStop : this.getPointAtLength(to)
    return from > 0 || forceMove ? `M${this.getPointAtLength(from)} L${stop}` : `L${stop}`
  }

  getPointClosest(point: PointLike): GeomPoint {
    const { fromStart } = this.getOffsetsToPoint(point)
    if (fromStart < 0) return this.getPointStart()
    return fromStart > this.getLength() ? this.getPointStop() : this.getPointAtLength(fromStart)
  }

  getPointFarthest(point: PointLike): GeomPoint {
    return this.ptStart.distanceSquared(point) > this.ptStop.distanceSquared(point)
      ? this.getPointStart()
      : this.getPointStop()
  }

  getPointInflateAndIntersect(line: GeomLine, distance: number): GeomPoint | undefined {
    return this.getPointOffsetInflateAndIntersect(0, line, 0, distance)
  }

  /** Crossing of copies that are first moved to their left, then lengthened at both ends. */
  getPointOffsetInflateAndIntersect(
    offset: number,
    line: GeomLine,
    lineOffset: number,
    distance: number,
  ): GeomPoint | undefined {
    const moved = this.clone()
    const other = line.clone()
    moved.offsetNormal(offset)
    other.offsetNormal(lineOffset)
    moved.inflate(distance)
    other.inflate(distance)
    return moved.getPointIntersect(other)
  }

  /** Where the two segments cross or touch; nothing for parallel ones. */
  getPointIntersect(line: GeomLine): GeomPoint | undefined {
    const { x: x1, y: y1 } = this.ptStart
    const { x: x2, y: y2 } = this.ptStop
    const { x: x3, y: y3 } = line.ptStart
    const { x: x4, y: y4 } = line.ptStop
    if (x1 < x3 && x2 < x3 && x1 < x4 && x2 < x4) return undefined
    if (x1 > x3 && x2 > x3 && x1 > x4 && x2 > x4) return undefined
    if (y1 < y3 && y2 < y3 && y1 < y4 && y2 < y4) return undefined
    if (y1 > y3 && y2 > y3 && y1 > y4 && y2 > y4) return undefined

    const ax = x2 - x1
    const ay = y2 - y1
    const bx = x3 - x4
    const by = y3 - y4
    const cx = x1 - x3
    const cy = y1 - y3
    const denominator = ay * bx - ax * by
    const alpha = by * cx - bx * cy
    const beta = ax * cy - ay * cx
    if (denominator === 0) return undefined
    if (denominator > 0) {
      if (!(alpha >= 0 && alpha <= denominator && beta >= 0 && beta <= denominator)) return undefined
    } else if (!(alpha <= 0 && alpha >= denominator && beta <= 0 && beta >= denominator)) return undefined

    // Segments along an axis give their exact coordinate.
    const part = alpha / denominator
    const x = ax === 0 ? x1 : bx === 0 && ay === 0 ? x3 : x1 + ax * part
    const y = ay === 0 ? y1 : by === 0 && ax === 0 ? y3 : y1 + ay * part
    return Number.isNaN(x) || Number.isNaN(y) ? undefined : new GeomPoint(x, y)
  }

  getLength(): number {
    return this.ptStart.distance(this.ptStop)
  }

  getMidPoint(): GeomPoint {
    return this.ptStart.MidPoint(this.ptStop)
  }

  /** Not clamped: before the start the distance is negative, beyond the stop it exceeds the length. */
  getOffsetsToPoint(point: PointLike): GeomPathOffset {
    const length = this.getLength()
    const [ux, uy] = this.direction()
    const dx = point.x - this.ptStart.x
    const dy = point.y - this.ptStart.y
    const fromStart = dx * ux + dy * uy
    return new GeomPathOffset(fromStart, length ? fromStart / length : 0, dy * ux - dx * uy)
  }

  getPointAtLength(distance: number): GeomPoint {
    const point = this.getPointStart()
    point.offsetToward(this.ptStop, distance)
    return point
  }

  getPointAtPercent(fraction: number, clamp = false): GeomPoint {
    if (fraction === 0 || (clamp && fraction < 0)) return this.getPointStart()
    if (fraction === 1 || (clamp && fraction > 1)) return this.getPointStop()
    return this.getPointAtLength(this.getLength() * fraction)
  }

  getTangentsAtPoints(points?: readonly PointLike[] | null): number[] {
    const { rotateDeg } = this.getAlignmentAtLength(0)
    return (points ?? []).map(() => rotateDeg)
  }

  getPointStart(): GeomPoint {
    return this.ptStart.clone()
  }

  getPointStop(): GeomPoint {
    return this.ptStop.clone()
  }

  getSegmentPathData(move = false): string {
    const full = !this.isDegenerate() && this.ptStart.proximityTest(this.ptStop, SHORT)
    const stop = `L${this.ptStop.toString(full)}`
    return move ? `M${this.ptStart.toString(full)} ${stop}` : stop
  }

  getSvgPathData(): string {
    return this.getSegmentPathData(true)
  }

  /** Lengthens the line at both ends; a negative distance shortens it. */
  inflate(distance: number): void {
    this.ptStart.offsetToward(this.ptStop, -distance)
    this.ptStop.offsetToward(this.ptStart, -distance)
  }

  /** Moves both ends away from the point. */
  inflateRelative(point: PointLike, distance: number): void {
    this.ptStart.offsetToward(point, -distance)
    this.ptStop.offsetToward(point, -distance)
  }

  isVerticalOrHorizontal(): boolean {
    return this.isVertical() || this.isHorizontal()
  }

  isDegenerate(): boolean {
    return this.ptStart.isEqual(this.ptStop)
  }

  isEqual(line: GeomLine): boolean {
    return this.ptStart.isEqual(line.ptStart) && this.ptStop.isEqual(line.ptStop)
  }

  isNotEqual(line: GeomLine): boolean {
    return !this.isEqual(line)
  }

  /** Hands out the common y in `out`. */
  isHorizontal(out?: { scalar?: number }): boolean {
    const horizontal = this.ptStart.y === this.ptStop.y
    if (horizontal && out) out.scalar = this.ptStart.y
    return horizontal
  }

  /** Hands out the common x in `out`. */
  isVertical(out?: { scalar?: number }): boolean {
    const vertical = this.ptStart.x === this.ptStop.x
    if (vertical && out) out.scalar = this.ptStart.x
    return vertical
  }

  reverse(): this {
    const start = this.ptStart
    this.ptStart = this.ptStop
    this.ptStop = start
    return this
  }

  flipHorizontal(x: number): void {
    this.ptStart.flipHorizontal(x)
    this.ptStop.flipHorizontal(x)
  }

  flipVertical(y: number): void {
    this.ptStart.flipVertical(y)
    this.ptStop.flipVertical(y)
  }

  offset(dx: number, dy: number): void {
    this.ptStart.offset(dx, dy)
    this.ptStop.offset(dx, dy)
  }

  /** Moves the line to its left. */
  offsetNormal(distance: number): void {
    if (this.isDegenerate()) return
    const [ux, uy] = this.direction()
    this.offset(-distance * uy, distance * ux)
  }

  /** Nothing when the point is farther than the tolerance. */
  proximityTest(point: PointLike, tolerance: number): Proximity | undefined {
    const { ptStart: a, ptStop: b } = this
    const { x, y } = point
    if (x < Math.min(a.x, b.x) - tolerance || x > Math.max(a.x, b.x) + tolerance) return undefined
    if (y < Math.min(a.y, b.y) - tolerance || y > Math.max(a.y, b.y) + tolerance) return undefined
    const { fromStart, fromStartPercent, normal } = this.getOffsetsToPoint(point)
    const ptClosest = this.getPointAtPercent(fromStartPercent, true)
    const distance = ptClosest.distance(point)
    return distance <= tolerance ? { fromStart, fromStartPercent, normal, ptClosest, distance } : undefined
  }

  /** Whether the ray from the point toward +x crosses the line. */
  crossesRayFrom(point: PointLike): boolean {
    return crossesRay(point, this.ptStart, this.ptStop)
  }

  rotateDeg(degrees: number, center: PointLike): void {
    this.ptStart.rotateDeg(degrees, center)
    this.ptStop.rotateDeg(degrees, center)
  }

  setEqual(line: GeomLine): void {
    this.ptStart.setEqual(line.ptStart)
    this.ptStop.setEqual(line.ptStop)
  }

  setStart(point: PointLike): void {
    this.ptStart = new GeomPoint(point.x, point.y)
  }

  setStop(point: PointLike): void {
    this.ptStop = new GeomPoint(point.x, point.y)
  }

  sharesEndPoint(line: GeomLine): boolean {
    return [this.ptStart, this.ptStop].some((end) => end.isEqual(line.ptStart) || end.isEqual(line.ptStop))
  }

  transform(matrix: AffineMatrix): void {
    this.ptStart.transform(matrix)
    this.ptStop.transform(matrix)
  }

  /** Shortens the line at its ends; changes nothing and gives false when it isn't long enough. */
  trim(start: number, stop: number): boolean {
    const fromStart = Math.max(0, start)
    const fromStop = Math.max(0, stop)
    if (!(fromStart + fromStop <= this.getLength())) return false
    const ptStop = this.getPointStop()
    ptStop.offsetToward(this.ptStart, fromStop)
    this.ptStart.offsetToward(this.ptStop, fromStart)
    this.ptStop = ptStop
    return true
  }
}

declare module '../kavri' {
  interface Kavri {
    GeomLine: typeof GeomLine
  }
}
kavri.GeomLine = GeomLine
