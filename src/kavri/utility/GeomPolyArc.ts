import { kavri } from '../kavri'
import type { GeomAlign } from './GeomAlign'
import { cropPath, type Edges } from './GeomCrop'
import { edgesMeet, edgesOf } from './GeomEdges'
import { type GeomSegment, getIntersectPoints, joinOffsetSegments } from './GeomIntersect'
import type { GeomPathOffset } from './GeomPathOffset'
import { GeomPoint, type PointLike } from './GeomPoint'
import { GeomRect } from './GeomRect'

/** Pieces shorter than this are what rounding left over. */
const SLIVER = 1e-9

export interface Intersection {
  pt: GeomPoint
  /** Distance of the crossing from the start of this path. */
  offset0: number
  /** Distance of the crossing from the start of the other one. */
  offset1: number
}

/** A path of lines and arcs, each beginning where the one before ends. */
export class GeomPolyArc {
  arrSegments: GeomSegment[]
  /** A loop: the last segment ends at the start of the first. */
  isClosed: boolean

  constructor(segments: readonly GeomSegment[] = [], isClosed = false) {
    this.arrSegments = segments.map((segment) => segment.clone())
    this.isClosed = Boolean(isClosed)
  }

  get declaredClass() {
    return 'kavri.GeomPolyArc' as const
  }

  clone(): GeomPolyArc {
    return new GeomPolyArc(this.arrSegments, this.isClosed)
  }

  append(...paths: GeomPolyArc[]): void {
    this.pushSegment(...paths.flatMap((path) => path.arrSegments))
  }

  prepend(...paths: GeomPolyArc[]): void {
    this.unshiftSegment(...paths.flatMap((path) => path.arrSegments))
  }

  pushSegment(...segments: GeomSegment[]): number {
    return this.arrSegments.push(...segments.map((segment) => segment.clone()))
  }

  unshiftSegment(...segments: GeomSegment[]): number {
    return this.arrSegments.unshift(...segments.map((segment) => segment.clone()))
  }

  reverse(): void {
    for (const segment of this.arrSegments) segment.reverse()
    this.arrSegments.reverse()
  }

  offset(dx: number, dy: number): void {
    for (const { ptStart, ptStop } of this.arrSegments) {
      ptStart.offset(dx, dy)
      ptStop.offset(dx, dy)
    }
  }

  inflate(point: PointLike, distance: number): void {
    for (const segment of this.arrSegments) segment.inflateRelative(point, distance)
  }

  getLength(): number {
    return this.lengthBefore(this.arrSegments.length)
  }

  private lengthBefore(index: number): number {
    let length = 0
    for (let i = 0; i < index; i++) length += this.arrSegments[i].getLength()
    return length
  }

  getPointStart(): GeomPoint | null {
    return this.arrSegments[0]?.getPointStart() ?? null
  }

  getPointStop(): GeomPoint | null {
    return this.arrSegments.at(-1)?.getPointStop() ?? null
  }

  /** The segment at a distance from the start, and what is left of the distance on it. */
  private at(distance: number): [GeomSegment | undefined, number] {
    const last = this.arrSegments.length - 1
    let rest = distance
    for (let i = 0; i < last; i++) {
      const length = this.arrSegments[i].getLength()
      if (rest <= length) return [this.arrSegments[i], rest]
      rest -= length
    }
    return [this.arrSegments[last], rest]
  }

  /** Beyond the ends the first and the last segment go on. A path without segments gives no valid point. */
  getPointAtLength(distance: number): GeomPoint {
    const [segment, rest] = this.at(distance)
    return segment?.getPointAtLength(rest) ?? new GeomPoint()
  }

  getMidPoint(): GeomPoint {
    return this.getPointAtLength(this.getLength() / 2)
  }

  getAlignmentAtLength(distance: number, normal = 0): GeomAlign | undefined {
    const [segment, rest] = this.at(distance)
    return segment?.getAlignmentAtLength(rest, normal)
  }

  /** The first of several that are equally near. */
  getIndexOfSegmentClosestToPt(segments: readonly GeomSegment[], point: PointLike): number {
    let closest = 0
    let least = Number.POSITIVE_INFINITY
    if (segments.length < 2) return 0
    for (let i = 0; i < segments.length; i++) {
      const distance = segments[i].getPointClosest(point).distanceSquared(point)
      if (distance < least) {
        least = distance
        closest = i
      }
    }
    return closest
  }

  private closestTo(point: PointLike): GeomSegment | undefined {
    return this.arrSegments[this.getIndexOfSegmentClosestToPt(this.arrSegments, point)]
  }

  getPointClosest(point: PointLike): GeomPoint | null {
    return this.closestTo(point)?.getPointClosest(point) ?? null
  }

  getOffsetsToPoint(point: PointLike): GeomPathOffset | undefined {
    const index = this.getIndexOfSegmentClosestToPt(this.arrSegments, point)
    const offsets = this.arrSegments[index]?.getOffsetsToPoint(point)
    if (offsets && this.arrSegments.length > 1) {
      offsets.fromStart += this.lengthBefore(index)
      offsets.fromStartPercent = offsets.fromStart / this.getLength() || 0
    }
    return offsets
  }

  pointOffsetNormal(point: PointLike, distance: number): GeomPoint | undefined {
    return this.closestTo(point)?.pointOffsetNormal(point, distance)
  }

  /** Directions of travel, in degrees, beside the points. */
  getTangentsAtPoints(points?: readonly PointLike[] | null): number[] {
    if (this.arrSegments.length === 0) return []
    return (points ?? []).map((point) => {
      const segment = this.closestTo(point)!
      return segment.getAlignmentAtLength(segment.getOffsetsToPoint(point).fromStart).rotateDeg
    })
  }

  isStraight(): boolean {
    return this.arrSegments.length === 1 && this.arrSegments[0].declaredClass === 'kavri.GeomLine'
  }

  getBoundingBox(): GeomRect | undefined {
    const [first, ...others] = this.arrSegments
    if (!first) return undefined
    return others.reduce((box, segment) => box.IncludeRect(boxOf(segment)), boxOf(first).clone())
  }

  getSvgPathData(): string {
    const texts = this.arrSegments.map((segment, i) => segment.getSegmentPathData(i === 0))
    const text = texts.filter(Boolean).join(' ')
    return this.isClosed && text ? `${text}Z` : text
  }

  /** The stretch between two distances; a negative `to` means the end, one before `from` goes on across the start. */
  getPartialSvgPathData(from: number, to: number): string {
    if (to >= 0 && from > to) {
      const length = this.getLength()
      const parts = [this.getPartialSvgPathData(from > length ? from % length : from, length)]
      if (to > 0) parts.push(this.getPartialSvgPathData(0, to))
      return parts.filter(Boolean).join(' ')
    }
    let data = ''
    let start = from
    let stop = to
    for (const segment of this.arrSegments) {
      const length = segment.getLength()
      if (start < length) {
        const text = segment.getPartialSvgPathData(start, stop > length ? -1 : stop, !data)
        if (text) data = data ? `${data} ${text}` : text
      }
      start = Math.max(0, start - length)
      if (stop >= 0) stop -= length
      if (to >= 0 && stop <= 0) break
    }
    return data
  }

  /** All crossings, in the order of the segments; one at a joint may appear twice. */
  getIntersection(path: GeomPolyArc): Intersection[] {
    const result: Intersection[] = []
    const mine = edgesOf(this.arrSegments, 0)
    const others = edgesOf(path.arrSegments, 1)
    if (!edgesMeet(mine, this.arrSegments.length, others, path.arrSegments.length)) return result
    for (let i = 0; i < this.arrSegments.length; i++) {
      if (!edgesMeet(mine, i, others, path.arrSegments.length)) continue
      for (let j = 0; j < path.arrSegments.length; j++) {
        if (!edgesMeet(mine, i, others, j)) continue
        const segment = this.arrSegments[i]
        const other = path.arrSegments[j]
        for (const pt of getIntersectPoints(segment, other)) {
          result.push({
            pt,
            offset0: this.lengthBefore(i) + segment.getOffsetsToPoint(pt).fromStart,
            offset1: path.lengthBefore(j) + other.getOffsetsToPoint(pt).fromStart,
          })
        }
      }
    }
    return result
  }

  /** Only a closed path of three or more segments holds points. */
  isPointInShape(point: PointLike): boolean {
    if (!this.isClosed || this.arrSegments.length < 3) return false
    return this.arrSegments.reduce((inside, segment) => segment.crossesRayFrom(point) !== inside, false)
  }

  /** Moves the path to its left, and makes its segments meet again. */
  offsetNormal(distance: number): void {
    if (!distance) return
    const sources = this.arrSegments
    const pieces = sources.flatMap((source, i) => movedAside(source, i, distance))
    const count = pieces.length
    const joints = this.isClosed && count > 1 ? count : count - 1
    this.arrSegments = []
    for (let i = 0; i < count; i++) {
      const piece = pieces[i]
      this.arrSegments.push(piece)
      if (i >= joints) continue
      const corner = joinOffsetSegments(piece, pieces[(i + 1) % count], sources[piece._sourceIdx!], distance)
      if (corner) this.arrSegments.push(corner)
    }
  }

  /** Pieces between the joints where the path turns by more than the limit. */
  splitAtCorners(limitDeg?: number): GeomPolyArc[] {
    const limit = Number.isFinite(limitDeg) ? limitDeg! : 10
    const pieces = [new GeomPolyArc()]
    let direction: number | undefined
    for (const segment of this.arrSegments) {
      const start = segment.getAlignmentAtLength(0).rotateDeg
      const difference = Math.abs(start - (direction ?? start))
      if (Math.min(difference, 360 - difference) > limit) pieces.push(new GeomPolyArc())
      pieces.at(-1)!.pushSegment(segment)
      direction = segment.getAlignmentAtLength(segment.getLength()).rotateDeg
    }
    return pieces
  }

  /** The pieces inside the rectangle; the path itself when nothing is cut off. */
  cropToBoundingBox(rect?: Edges | null): GeomPolyArc[] {
    return rect ? cropPath(this, rect) : [this]
  }

  /** The piece from one point of the path to another; on a loop the shorter of the two, as the path runs. */
  cutBetweenPoints(a: PointLike, b: PointLike): GeomPolyArc | undefined {
    const from = this.getOffsetsToPoint(a)?.fromStart ?? 0
    const to = this.getOffsetsToPoint(b)?.fromStart ?? 0
    if (to > from || this.isClosed) return this.copyShapeBetweenOffsets(from, to, true)
    const piece = this.copyShapeBetweenOffsets(to, from)
    piece?.reverse()
    return piece
  }

  /** On a loop the shorter way may run across the start; `unordered` allows it for any order of the distances. */
  copyShapeBetweenOffsets(from: number, to: number, unordered = false): GeomPolyArc | undefined {
    if (this.arrSegments.length === 0) return undefined
    const length = this.getLength()
    const low = Math.min(from, to)
    const high = Math.max(from, to)
    if (this.isClosed && (unordered || from <= to) && length - high + low < high - low) {
      const piece = this.stretch(high, length)
      piece.arrSegments.push(...this.stretch(0, low).arrSegments)
      return piece
    }
    return this.stretch(Math.max(0, low), Math.min(length, high))
  }

  /** A copy between two distances within the length, the smaller one first. */
  stretch(from: number, to: number): GeomPolyArc {
    const piece = new GeomPolyArc()
    let before = 0
    for (const segment of this.arrSegments) {
      const length = segment.getLength()
      const start = Math.max(0, from - before)
      const stop = Math.max(0, before + length - to)
      before += length
      if (length - start - stop <= SLIVER) continue
      const copy = segment.clone()
      copy.trim(start > SLIVER ? start : 0, stop > SLIVER ? stop : 0)
      piece.arrSegments.push(copy)
    }
    return piece
  }
}

/** The offset copy of a segment; none of an arc that would shrink past its centre, or of a point. */
function movedAside(source: GeomSegment, index: number, distance: number): GeomSegment[] {
  if (!source.getLength()) return []
  const copy = source.clone()
  copy._sourceIdx = index
  if (copy.declaredClass === 'kavri.GeomLine') {
    copy.offsetNormal(distance)
  } else {
    const growth = copy.sweepFlag ? -distance : distance
    if (index > 0 && copy.r < -growth) return []
    copy.inflate(growth)
  }
  return [copy]
}

function boxOf(segment: GeomSegment): GeomRect {
  return segment.declaredClass === 'kavri.GeomArc'
    ? segment.getBoundingBox()
    : new GeomRect(segment.ptStart, segment.ptStop)
}

declare module '../kavri' {
  interface Kavri {
    GeomPolyArc: typeof GeomPolyArc
  }
}
kavri.GeomPolyArc = GeomPolyArc
