/*
 * Derives an arc's centre, middle, length and bounding box from its ends, radius and flags.
 * `GeomArc` keeps the result and compares the copied fields with its own to tell when it is stale;
 * the box is added on first demand.
 */
import type { GeomArc } from './GeomArc'
import { GeomPoint } from './GeomPoint'
import { GeomRect } from './GeomRect'

/** What follows from the stored fields, with the fields that it was computed from. */
export interface Circle {
  x1: number
  y1: number
  x2: number
  y2: number
  r: number
  largeArcFlag: boolean
  sweepFlag: boolean
  center: GeomPoint
  middle: GeomPoint
  length: number
  box: GeomRect | undefined
}

export function circleOf(arc: GeomArc): Circle {
  const { ptStart, ptStop, r, largeArcFlag, sweepFlag } = arc
  const chord = ptStart.distance(ptStop)
  const half = chord / 2
  // Unit vector to the left of the chord.
  const nx = chord ? (ptStart.y - ptStop.y) / chord : 0
  // Equal ends have no direction, so (0, 1) is used instead of dividing by zero.
  const ny = chord ? (ptStop.x - ptStart.x) / chord : 1
  // A radius that doesn't exceed half the chord counts as a half circle centred on the chord.
  const height = r > half ? Math.sqrt((r - half) * (r + half)) : 0
  // For the small arc this equals r - height without subtracting nearly equal numbers: chord 8 and
  // r 5 give height 3 and bulge 16 / 8 = 2.
  const bulge = height === 0 ? r : largeArcFlag ? r + height : (half * half) / (r + height)
  const angle = height === 0 ? Math.PI : 2 * Math.atan2(half, height)
  const toCenter = largeArcFlag === sweepFlag ? -height : height
  const toMiddle = sweepFlag ? -bulge : bulge
  const x = (ptStart.x + ptStop.x) / 2
  const y = (ptStart.y + ptStop.y) / 2
  return {
    x1: ptStart.x,
    y1: ptStart.y,
    x2: ptStop.x,
    y2: ptStop.y,
    r,
    largeArcFlag,
    sweepFlag,
    center: new GeomPoint(x + toCenter * nx, y + toCenter * ny),
    middle: new GeomPoint(x + toMiddle * nx, y + toMiddle * ny),
    length: r * (largeArcFlag ? 2 * Math.PI - angle : angle),
    box: undefined,
  }
}

/** The smallest rectangle around the arc. */
export function boxAround(arc: GeomArc): GeomRect {
  const { center } = arc
  // Measured, because the stored radius may be too short to reach the ends.
  const r = center.distance(arc.ptStart)
  const box = new GeomRect(arc.ptStart, arc.ptStop).IncludePoint(arc.getMidPoint())
  const extremes = [
    { x: center.x - r, y: center.y },
    { x: center.x + r, y: center.y },
    { x: center.x, y: center.y - r },
    { x: center.x, y: center.y + r },
  ]
  for (const point of extremes) if (arc.containsPoint(point)) box.IncludePoint(point)
  return box
}
