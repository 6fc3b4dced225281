import { kavri } from '../kavri'
import { Limits } from '../tenum'
import { GeomArc } from './GeomArc'
import type { GeomSegment } from './GeomIntersect'
import { GeomLine } from './GeomLine'
import type { GeomPoint, PointLike } from './GeomPoint'
import { GeomPolyArc } from './GeomPolyArc'
import { isCounterClockwise } from './UtilityMath'

/** A transition whose centre lies farther away than this is drawn straight. */
const FARTHEST_CENTER = 10_000
/** A smaller shift to the side, in inches, is none. */
const MIN_STOP_OFFSET = 1
/** From either end, in smallest shares. Any nearer, the curves have no length and the path folds back. */
const NEAREST_CROSSING = 1.2
/** Inches to the side for each inch along the axis. Curves that are any steeper swing out beyond their ends. */
const STEEPEST_CURVE = 3.7

function numberOr(value: number | null | undefined, standard: number): number {
  return typeof value === 'number' && !Number.isNaN(value) ? value : standard
}

/**
 * A path that runs beside its axis, crosses it in an S-curve and goes on along the other side. Call
 * `calculateOffsetPath` after each change of the axis or of a parameter.
 */
export class GeomOffsetArc {
  /** The axis: one line or arc. */
  arrAxisSegments: GeomSegment[]
  /** The path: start piece, two transition curves, end piece; or the axis when there is no shift. */
  arrOffsetArcSegments: GeomSegment[] = []
  /** The path starts that far to the right of the axis, and ends as far to its left. */
  stopOffset: number
  /** Where the path crosses the axis, as a fraction of its length. */
  transitionPercentFromStart: number
  /** Half the transition's length along the axis, as a fraction of the axis. */
  curveStartOffset: number
  /** Divides the largest shift that the axis allows. */
  transitionLengthFactor: number
  /** Kept for the owner; the curves follow from the other parameters. */
  transitionRadius: number
  transitionMidPoint: GeomPoint | null = null
  /** Of the axis: what half of the transition takes at least, and what it leaves at either end. */
  smallestShare: number = Limits.minOffsetArcCurveStartOffset

  constructor(
    axisSegments: readonly GeomSegment[],
    transitionRadius?: number | null,
    transitionLengthFactor?: number | null,
    transitionPercentFromStart?: number | null,
    stopOffset?: number | null,
    curveStartOffset?: number | null,
  ) {
    this.arrAxisSegments = axisSegments.map((segment) => segment.clone())
    this.transitionRadius = numberOr(transitionRadius, Limits.defaultOffsetArcTransitionRadius)
    this.transitionLengthFactor = numberOr(
      transitionLengthFactor,
      Limits.defaultOffsetArcTransitionLengthFactor,
    )
    this.transitionPercentFromStart = numberOr(
      transitionPercentFromStart,
      Limits.defaultOffsetArcTransitionPercentFromStart,
    )
    this.stopOffset = numberOr(stopOffset, 0)
    this.curveStartOffset = numberOr(curveStartOffset, Limits.defaultOffsetArcCurveStartOffset)
  }

  get declaredClass() {
    return 'kavri.GeomOffsetArc' as const
  }

  /** With smaller shares than drags allow, the transition takes the room that there is, however steep it gets. */
  private get isCramped(): boolean {
    return this.smallestShare < Limits.minOffsetArcCurveStartOffset
  }

  clone(): GeomOffsetArc {
    const copy = new GeomOffsetArc(
      this.arrAxisSegments,
      this.transitionRadius,
      this.transitionLengthFactor,
      this.transitionPercentFromStart,
      this.stopOffset,
      this.curveStartOffset,
    )
    copy.smallestShare = this.smallestShare
    copy.transitionMidPoint = this.transitionMidPoint?.clone() ?? null
    copy.arrOffsetArcSegments = this.arrOffsetArcSegments.map((segment) => segment.clone())
    return copy
  }

  /** Clamps the parameters to what the axis allows, then computes the path. */
  calculateOffsetPath(): void {
    const axis = new GeomPolyArc(this.arrAxisSegments)
    this.adjustPathParams(axis)
    const { stopOffset, transitionPercentFromStart: percent, curveStartOffset } = this
    const length = axis.getLength()
    const middle = axis.getPointAtLength(length * percent)
    this.transitionMidPoint = middle
    if (stopOffset === 0) {
      this.arrOffsetArcSegments = axis.arrSegments
      return
    }
    const start = axis.stretch(0, length * Math.max(0, percent - curveStartOffset))
    const stop = axis.stretch(length * Math.min(1, percent + curveStartOffset), length)
    start.offsetNormal(-stopOffset)
    stop.offsetNormal(stopOffset)
    const from = start.getPointStop()!
    const to = stop.getPointStart()!
    const isStraight = this.isCramped && length * curveStartOffset < Math.abs(stopOffset) / STEEPEST_CURVE
    this.arrOffsetArcSegments = [
      start.arrSegments[0],
      isStraight ? new GeomLine(from, middle) : transition(from, middle, normalAt(axis, from)),
      isStraight ? new GeomLine(middle, to) : transition(middle, to, normalAt(axis, to)),
      stop.arrSegments[0],
    ]
  }

  adjustPathParams(axis: GeomPolyArc): void {
    const length = axis.getLength()
    const chord = axis.getPointStart()?.distance(axis.getPointStop()!) ?? 0
    const limit = chord / 4 / (this.transitionLengthFactor || 1)
    const shift = Math.abs(this.stopOffset)
    if (shift < MIN_STOP_OFFSET || limit === 0) this.stopOffset = 0
    else if (shift > limit && !this.isCramped) this.stopOffset = limit * Math.sign(this.stopOffset)
    if (!length) return
    const minimum = this.smallestShare
    const half = Math.max(minimum, this.curveStartOffset)
    const wanted = Math.abs(this.stopOffset) / length
    const room = this.isCramped ? Math.min(wanted, half + minimum) : wanted
    const nearest = Math.max(room, NEAREST_CROSSING * minimum)
    const percent = Math.max(nearest, Math.min(1 - nearest, this.transitionPercentFromStart))
    this.transitionPercentFromStart = percent
    this.curveStartOffset = Math.min(half, Math.min(percent, 1 - percent) - minimum)
  }

  /** Moves the axis to its left; an arc keeps its centre. */
  inflateAxis(distance: number): void {
    for (const axis of this.arrAxisSegments) {
      if (axis.declaredClass === 'kavri.GeomLine') axis.offsetNormal(distance)
      else axis.inflate(axis.sweepFlag ? -distance : distance)
    }
  }

  offset(dx: number, dy: number): void {
    const axis = new GeomPolyArc(this.arrAxisSegments)
    axis.offset(dx, dy)
    this.arrAxisSegments = axis.arrSegments
    this.calculateOffsetPath()
  }

  getGeomPolyArc(): GeomPolyArc {
    return new GeomPolyArc(this.arrOffsetArcSegments)
  }

  getLength(): number {
    return this.getGeomPolyArc().getLength()
  }

  getPointAtLength(length: number): GeomPoint {
    return this.getGeomPolyArc().getPointAtLength(length)
  }

  getPointStart(): GeomPoint | null {
    return this.getGeomPolyArc().getPointStart()
  }

  getPointStop(): GeomPoint | null {
    return this.getGeomPolyArc().getPointStop()
  }

  getSvgPathData(): string {
    return this.getGeomPolyArc().getSvgPathData()
  }

  /** The path is open: nothing follows its end. */
  getPartialSvgPathData(from: number, to: number): string {
    return this.getGeomPolyArc().getPartialSvgPathData(from, from > to ? -1 : to)
  }

  getTangentsAtPoints(points: readonly PointLike[]): number[] {
    return this.getGeomPolyArc().getTangentsAtPoints(points)
  }

  getIndexOfSegmentClosestToPt(segments: readonly GeomSegment[], point: PointLike): number {
    return this.getGeomPolyArc().getIndexOfSegmentClosestToPt(segments, point)
  }
}

/** The line across the path at a point. */
function normalAt(path: GeomPolyArc | GeomLine, point: PointLike): GeomLine {
  return new GeomLine(
    path.pointOffsetNormal(point, -FARTHEST_CENTER)!,
    path.pointOffsetNormal(point, FARTHEST_CENTER)!,
  )
}

/** A curve between two points whose centre lies on the given line: tangent to the piece that the line crosses. */
function transition(ptStart: GeomPoint, ptStop: GeomPoint, normal: GeomLine): GeomSegment {
  const chord = new GeomLine(ptStart, ptStop)
  const center = normal.getPointIntersect(normalAt(chord, chord.getMidPoint()))
  if (!center) return chord
  return new GeomArc({
    ptStart,
    ptStop,
    r: ptStop.distance(center),
    largeArcFlag: false,
    sweepFlag: isCounterClockwise(ptStart, ptStop, center),
  })
}

declare module '../kavri' {
  interface Kavri {
    GeomOffsetArc: typeof GeomOffsetArc
  }
}
kavri.GeomOffsetArc = GeomOffsetArc
