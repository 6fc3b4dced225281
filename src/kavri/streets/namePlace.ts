import type { PointLike } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import type { GeomRect } from '../utility/GeomRect'
import { isLane, regionsOf, widthOf } from './components'
import type { LaneRecord, StreetComponent } from './records'

/** Where a street's name has its centre. */
export interface NamePlace {
  /** Fraction of the axis. */
  along: number
  /** Inches to the left of the axis. */
  normal: number
}

/** Inches by which a name may miss the middle of the lane that it lies in. */
const OFF_MIDDLE = 1

/** The lanes with the distances of their middles from the axis, positive to its left. */
function middlesOfLanes(components: readonly StreetComponent[]): { lane: LaneRecord; normal: number }[] {
  let left = widthOf(components) / 2
  return regionsOf(components).flatMap((region) => {
    const normal = left - region.width / 2
    left -= region.width
    return isLane(region) ? [{ lane: region, normal }] : []
  })
}

/** The middle of the lane that is nearest to that distance from the axis. */
export function middleOfLane(components: readonly StreetComponent[], beside: number): number {
  const middles = middlesOfLanes(components).map(({ normal }) => normal)
  return middles.reduce(
    (best, normal) => (Math.abs(normal - beside) < Math.abs(best - beside) ? normal : best),
    middles[0] ?? beside,
  )
}

/** The lane in whose middle a name lies; none when the user has placed it elsewhere. */
export function laneOfName(components: readonly StreetComponent[], normal: number): LaneRecord | undefined {
  return middlesOfLanes(components).find((one) => Math.abs(one.normal - normal) < OFF_MIDDLE)?.lane
}

/** Where the name goes when its lane has moved or is gone. */
export function normalInLane(components: readonly StreetComponent[], lane: LaneRecord, last: number): number {
  return middlesOfLanes(components).find((one) => one.lane === lane)?.normal ?? middleOfLane(components, last)
}

/** Degrees beyond the vertical up to which all names read from below: those of a slanting road stay alike. */
const OVERHANG = 10

/** Degrees by which a name that lies along the axis there is turned, without being upside down. */
export function readableAngle(axis: GeomPolyArc, along: number): number {
  const degrees = axis.getAlignmentAtLength(along * axis.getLength())?.rotateDeg ?? 0
  const lowest = OVERHANG - 90
  return ((((degrees - lowest) % 180) + 180) % 180) + lowest
}

/** Lane widths between the border and the nearest corner of a name that is pulled far away. */
const FARTHEST = 2.5

interface Bounds {
  streetWidth: number
  laneWidth: number
  textSize: number
}

/** The place nearest to that of the name's box which still belongs to the street. */
export function namePlaceOf(axis: GeomPolyArc, box: GeomRect, bounds: Bounds): NamePlace | undefined {
  const offsets = axis.getOffsetsToPoint(box.Center())
  if (!offsets) return undefined
  const { fromStartPercent, normal } = offsets
  const { left, right, top, bottom } = box
  const corners = [
    { x: left, y: bottom },
    { x: left, y: top },
    { x: right, y: top },
    { x: right, y: bottom },
  ]
  const distanceOf = (point: PointLike) => axis.getPointClosest(point)!.distance(point)
  const nearest = corners.reduce((best, corner) => (distanceOf(corner) < distanceOf(best) ? corner : best))
  const atCorner = axis.getOffsetsToPoint(nearest)!.normal
  const limit = bounds.streetWidth / 2 + FARTHEST * bounds.laneWidth
  const margin = (2 * bounds.textSize) / axis.getLength()
  return {
    along: Math.max(-margin, Math.min(1 + margin, fromStartPercent)),
    normal: Math.abs(atCorner) > limit ? normal - (atCorner - limit * Math.sign(normal)) : normal,
  }
}
