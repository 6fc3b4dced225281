import { type FlipType, flipType } from '../tenum'
import type { GeomAlign } from '../utility/GeomAlign'
import type { GeomSegment } from '../utility/GeomIntersect'
import type { GeomPathOffset } from '../utility/GeomPathOffset'
import type { GeomPoint, PointLike } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import type { BoxLike } from '../utility/GeomRect'
import { toBox } from './base/box'
import { createWrapper } from './basic/axial/create'
import { compose } from './mixin'
import { _MixinFlip } from './mixins/_MixinFlip'
import type { PathWithMenu } from './roles'
import { _ShapeBase } from './ShapeBase'
import type { MenuItem } from './types'

/** The direction at an end of the path is taken over this distance when none is given. */
const NEAR = 0.01

/**
 * What lines, poly-arcs and offset arcs have in common: a path that their wrappers measure, trim and
 * decorate. Everything is answered from the path's own geometry, in inches.
 */
export abstract class PathCore extends compose(_ShapeBase, _MixinFlip) implements PathWithMenu {
  /** The path as it stands in the element; others may share it, so it must not be changed. */
  protected abstract readPath(): GeomPolyArc
  /** Replaces the path; an empty list changes nothing. */
  abstract setPath(segments: readonly GeomSegment[]): void
  /** A new element of the same kind for a part of the path. */
  protected abstract createPart(segments: readonly GeomSegment[], role?: string | null): SVGElement

  getGeomPolyArc(): GeomPolyArc {
    return this.readPath().clone()
  }
  /** Copies, which the caller may change. */
  getGeomSegments(): GeomSegment[] {
    return this.getGeomPolyArc().arrSegments
  }
  getSvgPathData(): string {
    return this.readPath().getSvgPathData()
  }

  getPointStart(): GeomPoint | null {
    return this.readPath().getPointStart()
  }
  getPointStop(): GeomPoint | null {
    return this.readPath().getPointStop()
  }
  getMidPoint(): GeomPoint {
    return this.readPath().getMidPoint()
  }
  getLength(): number {
    return this.readPath().getLength()
  }
  getPointAtLength(distance: number): GeomPoint {
    return this.readPath().getPointAtLength(distance)
  }
  getPointClosest(point: PointLike): GeomPoint | null {
    return this.readPath().getPointClosest(point)
  }
  getAlignmentAtLength(distance: number, normal = 0): GeomAlign | undefined {
    return this.readPath().getAlignmentAtLength(distance, normal)
  }
  getOffsetsToPoint(point: PointLike): GeomPathOffset | undefined {
    return this.readPath().getOffsetsToPoint(point)
  }
  getTangentsAtPoints(points: readonly PointLike[]): number[] {
    return this.readPath().getTangentsAtPoints(points)
  }
  pointOffsetNormal(point: PointLike, distance: number): GeomPoint | undefined {
    return this.readPath().pointOffsetNormal(point, distance)
  }
  getIndexOfSegmentClosestToPt(segments: readonly GeomSegment[], point: PointLike): number {
    return this.readPath().getIndexOfSegmentClosestToPt(segments, point)
  }

  /** Radians: the way out of the path at its start, over the given distance. */
  getStartAngle(distance?: number): number {
    const path = this.readPath()
    return path
      .getPointAtLength(Math.min(distance || NEAR, path.getLength()))
      .getInclineAngle(path.getPointAtLength(0))
  }
  /** Radians: the way out of the path at its stop, over the given distance. */
  getStopAngle(distance?: number): number {
    const path = this.readPath()
    const length = path.getLength()
    return path
      .getPointAtLength(Math.max(0, length - (distance || NEAR)))
      .getInclineAngle(path.getPointAtLength(length))
  }

  /** A new element for the path without its ends; nothing when they are all of it. */
  copyTrimmedShape(startTrim: number, endTrim: number, role?: string | null): SVGElement | undefined {
    const path = this.readPath()
    const from = Math.max(0, startTrim)
    const to = path.getLength() - Math.max(0, endTrim)
    const { arrSegments } = path.stretch(from, Math.max(from, to))
    return arrSegments.length ? this.createPart(arrSegments, role) : undefined
  }

  /** Changes a copy of the path and takes it over. */
  protected changePath(change: (path: GeomPolyArc) => void): void {
    const path = this.getGeomPolyArc()
    change(path)
    this.setPath(path.arrSegments)
  }
  /** Moves the path to its left. */
  offsetNormal(distance: number): void {
    if (distance) this.changePath((path) => path.offsetNormal(distance))
  }
  reverse(): void {
    this.changePath((path) => path.reverse())
  }
  /** Mirrors across the vertical line at `x`. */
  flipHorizontal(x: number): void {
    this.changePath(({ arrSegments }) => {
      for (const segment of arrSegments) segment.flipHorizontal(x)
    })
  }
  /** Mirrors across the horizontal line at `y`. */
  flipVertical(y: number): void {
    this.changePath(({ arrSegments }) => {
      for (const segment of arrSegments) segment.flipVertical(y)
    })
  }
  override flip(kind: FlipType): void {
    const { x, y } = this.getCenter()
    if (kind === flipType.horizontal) this.flipHorizontal(x)
    else this.flipVertical(y)
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    const box = this.readPath().getBoundingBox()
    return box && toBox(box)
  }

  override getPrimaryColor(): string | undefined {
    return this.getStrokeColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    this.setStrokeColor(color)
  }
  override wrap(): SVGElement {
    return createWrapper(this.node)
  }

  addCustomSegmentMenus(_items: MenuItem[], _point: GeomPoint): void {}
}
