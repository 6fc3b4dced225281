import type { StripePattern } from '../tenum'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import type { Joint } from './laneFills'
import type { IntersectionAreaRecord } from './records'

/** An area with what rounds off a median where it ends before the intersection and where it goes on behind it. */
export interface MedianCapArea extends IntersectionAreaRecord {
  /** The end of one median stripe, two control points, and the end of the other stripe. */
  ptsMedianCapAtStart?: readonly PointLike[]
  ptsMedianCapAtStop?: readonly PointLike[]
  stripePatternAtStart?: StripePattern
  stripePatternAtStop?: StripePattern
  /** Of the divider. */
  fillColor?: string
  opacity?: number
}

export interface MedianCap {
  /** The curve that closes the median. */
  d: string
  /** Of the area. */
  key?: number
  pattern?: StripePattern
  fillColor?: string
  opacity?: number
}

/** The caps at both ends of each area; none at a joint that an area of the neighbour covers. */
export function medianCaps(
  areas: readonly MedianCapArea[],
  joints: { start: Joint; stop: Joint },
): MedianCap[] {
  return areas.flatMap((area, i) => {
    if (area.isUnderpass || !area.medianEndCapAuto) return []
    const atStart = i === 0 && joints.start.isCovered ? undefined : area.ptsMedianCapAtStart
    const atStop = i === areas.length - 1 && joints.stop.isCovered ? undefined : area.ptsMedianCapAtStop
    return [
      ...capThrough(atStart, area, area.stripePatternAtStart),
      ...capThrough(atStop, area, area.stripePatternAtStop),
    ]
  })
}

function capThrough(
  points: readonly PointLike[] | undefined,
  { key, fillColor, opacity }: MedianCapArea,
  pattern?: StripePattern,
): MedianCap[] {
  return points?.length === 4 ? [{ d: capPathData(points), key, pattern, fillColor, opacity }] : []
}

export function capPathData(points: readonly PointLike[]): string {
  const [start, control1, control2, stop] = points.map(({ x, y }) => String(new GeomPoint(x, y)))
  return `M${start}C ${control1} ${control2} ${stop}`
}
