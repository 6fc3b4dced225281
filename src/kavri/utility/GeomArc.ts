import { kavri } from '../kavri'
import { GeomAlign } from './GeomAlign'
import { boxAround, type Circle, circleOf } from './GeomArcCircle'
import type { GeomSegment } from './GeomIntersect'
import { GeomLine } from './GeomLine'
import { GeomPathOffset } from './GeomPathOffset'
import { GeomPoint, type PointLike } from './GeomPoint'
import type { GeomRect } from './GeomRect'
import type { AffineMatrix } from './Matrix'
import type { PathItem } from './pathData'
import { isClockwise, normalizeAngleDeg, toDegrees, toFixed } from './UtilityMath'

/** Arcs whose ends are nearer than this are written with every digit, so that they keep their length. */
const SHORT = 0.01
/** Arcs shorter than this are taken for their chord where a point's place on them is asked. */
const NEARLY_STRAIGHT = 0.1
/** A bulge of less than this part of the distance to the ends makes no arc. */
const FLAT = 0.000001
/** How far bounding boxes may lie apart when a crossing is looked for. */
const SLACK = 0.01

export interface ArcFields {
  ptStart: PointLike
  ptStop: PointLike
  r: number
  largeArcFlag: boolean
  sweepFlag: boolean
}

/**
 * An arc of a circle, stored as path data writes it. With the sweep flag it runs counter-clockwise and
 * bulges to the right of its chord. Callers may change the five fields directly.
 */
export class GeomArc {
  ptStart: GeomPoint
  ptStop: GeomPoint
  r: number
  largeArcFlag: boolean
  sweepFlag: boolean
  /** Set by the sideways offset of a path: index of the segment that this one was made from. */
  declare _sourceIdx?: number
  private cache: Circle | undefined

  constructor({ ptStart, ptStop, r, largeArcFlag, sweepFlag }: ArcFields) {
    this.ptStart = new GeomPoint(ptStart.x, ptStart.y)
    this.ptStop = new GeomPoint(ptStop.x, ptStop.y)
    this.r = r
    this.largeArcFlag = largeArcFlag
    this.sweepFlag = sweepFlag
  }

  get declaredClass() {
    return 'kavri.GeomArc' as const
  }

  private get circle(): Circle {
    const { cache, ptStart, ptStop } = this
    if (
      cache &&
      cache.x1 === ptStart.x &&
      cache.y1 === ptStart.y &&
      cache.x2 === ptStop.x &&
      cache.y2 === ptStop.y &&
      cache.r === this.r &&
      cache.largeArcFlag === this.largeArcFlag &&
      cache.sweepFlag === this.sweepFlag
    )
      return cache
    this.cache = circleOf(this)
    return this.cache
  }

  /** The circle's centre, shared: `getCircleCenter` gives a copy. */
  get center(): Readonly<GeomPoint> {
    return this.circle.center
  }

  /** 1 when the arc turns counter-clockwise, -1 when clockwise. */
  private get sense(): 1 | -1 {
    return this.sweepFlag ? 1 : -1
  }

  private chord(): GeomLine {
    return new GeomLine(this.ptStart, this.ptStop)
  }

  clone(): GeomArc {
    return new GeomArc(this)
  }

  /** A line when the transformed arc is flat. */
  cloneTransformed(matrix: AffineMatrix): GeomSegment {
    const copy = this.clone()
    const middle = this.getMidPoint()
    for (const point of [copy.ptStart, copy.ptStop, middle]) point.transform(matrix)
    return copy.setMidPoint(middle) ? copy : copy.chord()
  }

  appendSvgPathSegment(items: PathItem[]): void {
    const { r, largeArcFlag, sweepFlag, ptStop } = this
    items.push({ type: 'A', r1: r, r2: r, angle: 0, largeArcFlag, sweepFlag, x: ptStop.x, y: ptStop.y })
  }

  /** The point moved to the left of travel, along the radius. */
  pointOffsetNormal(point: PointLike, distance: number): GeomPoint {
    const toCenter = distance * this.sense
    if (this.center.isEqual(point)) return this.chord().pointOffsetNormal(point, toCenter)
    const moved = new GeomPoint(point.x, point.y)
    moved.offsetToward(this.center, toCenter)
    return moved
  }

  getAlignmentAtLength(along: number, normal = 0): GeomAlign {
    const { center, ptStart, r, sense } = this
    const radius = center.distance(ptStart)
    if (!radius || !r) return this.chord().getAlignmentAtLength(along, normal)
    const radial = new GeomPoint((ptStart.x - center.x) / radius, (ptStart.y - center.y) / radius)
    radial.rotateRad((sense * along) / r)
    const distance = radius - sense * normal
    return new GeomAlign({
      ptAlign: new GeomPoint(center.x + distance * radial.x, center.y + distance * radial.y),
      rotateDeg: normalizeAngleDeg(toDegrees(Math.atan2(radial.y, radial.x)) + 90 * sense),
    })
  }

  /** The point of the whole circle nearest to the given one. */
  getCirclePointClosest(point: PointLike): GeomPoint {
    if (this.ptStart.isEqual(this.ptStop)) return this.getPointStart()
    if (this.center.isEqual(point)) return this.getMidPoint()
    const closest = this.getCircleCenter()
    closest.offsetToward(point, this.r)
    return closest
  }

  /** A negative `to` means the stop. */
  getPartialSvgPathData(from: number, to: number, forceMove = false): string {
    if (from === to) return ''
    if (from === 0 && to < 0) return this.getSegmentPathData(forceMove)
    const part = this.clone()
    part.trim(from, to < 0 ? 0 : this.getLength() - to)
    return part.getSegmentPathData(forceMove || from > 0)
  }

  getPointClosest(point: PointLike): GeomPoint {
    if (this.ptStart.isEqual(point) || this.ptStart.isEqual(this.ptStop)) return this.getPointStart()
    const closest = this.getCirclePointClosest(point)
    if (this.isOnArcSide(closest)) return closest
    return this.ptStop.distanceSquared(closest) < this.ptStart.distanceSquared(closest)
      ? this.getPointStop()
      : this.getPointStart()
  }

  /** Whether the point lies on the same side of the chord line as the arc. */
  private isOnArcSide(point: PointLike): boolean {
    const { ptStart, ptStop } = this
    return isClockwise(ptStart, point, ptStop) === isClockwise(ptStart, this.circle.middle, ptStop)
  }

  getCircleCenter(): GeomPoint {
    return this.center.clone()
  }

  /** Bulge divided by the chord: 0.5 for a half circle. */
  getDeflectionFactor(): number {
    const chord = this.ptStart.distance(this.ptStop)
    return chord ? this.getMiddleOrdinateLength() / chord : 0
  }

  getLength(): number {
    return this.circle.length
  }

  getMiddleOrdinateLength(): number {
    return this.ptStart.MidPoint(this.ptStop).distance(this.circle.middle)
  }

  getMidPoint(): GeomPoint {
    return this.circle.middle.clone()
  }

  /** Distance travelled from the start to a point of the circle, up to the whole circumference. */
  getArcLengthToPoint(point: PointLike): number {
    const { center, ptStart, r } = this
    if (ptStart.isEqual(point)) return 0
    if (this.getLength() < NEARLY_STRAIGHT) return this.chord().getOffsetsToPoint(point).fromStart
    const ax = ptStart.x - center.x
    const ay = ptStart.y - center.y
    const bx = point.x - center.x
    const by = point.y - center.y
    const angle = Math.atan2(this.sense * (ax * by - ay * bx), ax * bx + ay * by)
    if (angle >= 0) return angle * r
    // Rounding may put a point at the start just before it.
    return -angle * r < FLAT ? 0 : (angle + 2 * Math.PI) * r
  }

  /** Beyond the ends the sideways distance is that to the nearer end. */
  getOffsetsToPoint(point: PointLike): GeomPathOffset {
    const length = this.getLength()
    if (!length) return new GeomPathOffset()
    const closest = this.getPointClosest(point)
    const fromStart = closest.isEqual(this.ptStop)
      ? length
      : Math.min(length, this.getArcLengthToPoint(closest))
    const { center } = this
    const toCenter =
      (center.x - closest.x) * (point.x - closest.x) + (center.y - closest.y) * (point.y - closest.y)
    const side = toCenter * this.sense < 0 ? -1 : 1
    return new GeomPathOffset(fromStart, fromStart / length, side * closest.distance(point))
  }

  /** Goes on around the circle beyond the stop. */
  getPointAtLength(distance: number): GeomPoint {
    const point = this.getPointStart()
    if (distance > 0 && this.r) point.rotateRad((this.sense * distance) / this.r, this.center)
    return point
  }

  getPointStart(): GeomPoint {
    return this.ptStart.clone()
  }

  getPointStop(): GeomPoint {
    return this.ptStop.clone()
  }

  getSegmentPathData(move = false): string {
    const { ptStart, ptStop, largeArcFlag, sweepFlag } = this
    const full = ptStart.proximityTest(ptStop, SHORT)
    const start = move ? `M${ptStart.toString(full)}` : ''
    if (ptStart.isEqual(ptStop)) return start
    const r = toFixed(this.r, 8)
    return `${start}${move ? ' ' : ''}A${r} ${r} 0 ${+largeArcFlag} ${+sweepFlag} ${ptStop.toString(full)}`
  }

  getSvgPathData(): string {
    return this.getSegmentPathData(true)
  }

  /** For a point of the circle: whether the arc passes it. The stop itself counts for clockwise arcs only. */
  containsPoint(point: PointLike): boolean {
    if (this.getLength() >= NEARLY_STRAIGHT) return this.isOnArcSide(point)
    const { fromStartPercent, normal } = this.chord().getOffsetsToPoint(point)
    return fromStartPercent >= 0 && fromStartPercent <= 1 && Math.abs(normal) < 0.01
  }

  /** Whether the ray from the point toward +x crosses the arc an odd number of times. */
  crossesRayFrom(point: PointLike): boolean {
    const { center, ptStart, ptStop, sweepFlag } = this
    const radius = center.distance(ptStart)
    const dy = point.y - center.y
    const reach = Math.sqrt(Math.max(0, (radius - dy) * (radius + dy)))
    // Between its highest and lowest points the arc only rises or only falls.
    const turns = [center.y - radius, center.y + radius]
      .map((y) => ({ y, at: this.getArcLengthToPoint({ x: center.x, y }) }))
      .filter(({ at }) => at > 0 && at < this.getLength())
      .sort((a, b) => a.at - b.at)
    let crosses = false
    let from = ptStart.y
    for (const to of [...turns.map(({ y }) => y), ptStop.y]) {
      const x = center.x + (to > from === sweepFlag ? reach : -reach)
      if (from > point.y !== to > point.y && point.x < x) crosses = !crosses
      from = to
    }
    return crosses
  }

  /** The smallest rectangle around the arc, shared: don't change it. */
  getBoundingBox(): GeomRect {
    const circle = this.circle
    circle.box ??= boxAround(this)
    return circle.box
  }

  /** A quick test: false when the two can't cross. */
  meetsBoxOf(segment: GeomSegment): boolean {
    const box = this.getBoundingBox()
    if (segment.declaredClass === 'kavri.GeomArc') {
      const { left, right, top, bottom } = segment.getBoundingBox()
      return (
        left - box.right <= SLACK &&
        box.left - right <= SLACK &&
        bottom - box.top <= SLACK &&
        box.bottom - top <= SLACK
      )
    }
    const { ptStart: a, ptStop: b } = segment
    return (
      Math.min(a.x, b.x) - box.right <= SLACK &&
      box.left - Math.max(a.x, b.x) <= SLACK &&
      Math.min(a.y, b.y) - box.top <= SLACK &&
      box.bottom - Math.max(a.y, b.y) <= SLACK
    )
  }

  /** Enlarges the radius; the centre stays. */
  inflate(distance: number): void {
    const center = this.getCircleCenter()
    this.inflateRelative(center, distance)
  }

  /** Moves both ends away from the point. */
  inflateRelative(point: PointLike, distance: number): void {
    const center = this.getCircleCenter()
    this.ptStart.offsetToward(point, -distance)
    this.ptStop.offsetToward(point, -distance)
    this.r = this.ptStart.distance(center)
  }

  reverse(): void {
    const start = this.ptStart
    this.ptStart = this.ptStop
    this.ptStop = start
    this.sweepFlag = !this.sweepFlag
  }

  flipHorizontal(x: number): void {
    this.ptStart.flipHorizontal(x)
    this.ptStop.flipHorizontal(x)
    this.sweepFlag = !this.sweepFlag
  }

  flipVertical(y: number): void {
    this.ptStart.flipVertical(y)
    this.ptStop.flipVertical(y)
    this.sweepFlag = !this.sweepFlag
  }

  setDeflectionFactor(factor: number): void {
    if (factor > 0) this.setBulge(-this.sense * factor * this.ptStart.distance(this.ptStop))
  }

  /**
   * Bends the arc until it is as far from its chord as the point, on the same side. False, and no
   * change, for a point on the chord line.
   */
  setMidPoint(point: PointLike): boolean {
    return this.setBulge(this.chord().getOffsetsToPoint(point).normal)
  }

  /** Positive to the left of the chord. */
  private setBulge(bulge: number): boolean {
    const half = this.ptStart.distance(this.ptStop) / 2
    const height = Math.abs(bulge)
    if (!(height > FLAT * Math.hypot(half, height))) return false
    this.r = (half * (half / height) + height) / 2
    this.largeArcFlag = height > half
    this.sweepFlag = bulge < 0
    return true
  }

  /** The arc keeps its deflection; one whose ends are equal stays as it is. */
  setStart(point: PointLike): void {
    const factor = this.getDeflectionFactor()
    if (!(factor > 0)) return
    this.ptStart = new GeomPoint(point.x, point.y)
    this.setDeflectionFactor(factor)
  }

  /** The arc keeps its deflection; one whose ends are equal stays as it is. */
  setStop(point: PointLike): void {
    const factor = this.getDeflectionFactor()
    if (!(factor > 0)) return
    this.ptStop = new GeomPoint(point.x, point.y)
    this.setDeflectionFactor(factor)
  }

  /** Shortens the arc at its ends; changes nothing and gives false when it isn't long enough. */
  trim(start: number, stop: number): boolean {
    const fromStart = Math.max(0, start)
    const fromStop = Math.max(0, stop)
    const rest = this.getLength() - fromStart - fromStop
    if (fromStart === 0 && fromStop === 0) return true
    if (!(rest >= 0)) return false
    const { r, sense } = this
    const center = this.getCircleCenter()
    const half = this.ptStart.distance(this.ptStop) / 2
    this.ptStart.rotateRad((sense * fromStart) / r, center)
    this.ptStop.rotateRad((-sense * fromStop) / r, center)
    this.largeArcFlag = rest > Math.PI * r
    this.r = Math.max(r, half)
    return true
  }
}

declare module '../kavri' {
  interface Kavri {
    GeomArc: typeof GeomArc
  }
}
kavri.GeomArc = GeomArc
