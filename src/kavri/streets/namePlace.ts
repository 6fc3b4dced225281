import type { PointLike } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import type { GeomRect } from '../utility/GeomRect'

/** Where a street's name has its centre. */
export interface NamePlace {
  /** Fraction of the axis. */
  along: number
  /** Inches to the left of the axis. */
  normal: number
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
