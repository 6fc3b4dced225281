import { GeomArc } from '../utility/GeomArc'
import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { isCounterClockwise } from '../utility/UtilityMath'
import { lineBeside, lineTurned, turned } from './lines'

/** Degrees. */
const SNAP = 3
const LEAST_SWEEP = 15
const FOLDED_BACK = 170

export interface Swing {
  leaf: GeomLine
  /** The way of the leaf's free end. */
  sweep?: GeomArc
}

/**
 * A leaf that is `closed` from its hinge to its free end, opened counter-clockwise. It turns about its
 * edge on the side to which it opens.
 */
export function swing(closed: GeomLine, degrees: number, leafDepth: number, wallDepth: number): Swing {
  if (!degrees) return { leaf: closed }
  const { ptStart: hinge, ptStop: free } = lineBeside(closed, (Math.sign(degrees) * leafDepth) / 2)
  const leaf = lineTurned(closed, degrees, hinge)
  if (Math.abs(degrees) < LEAST_SWEEP) return { leaf }
  const sweep = new GeomArc({
    ptStart: free,
    ptStop: turned(free, degrees, hinge),
    r: closed.getLength(),
    largeArcFlag: Math.abs(degrees) > 180,
    sweepFlag: degrees > 0,
  })
  const isShown = sweep.trim(wallDepth / 2, 2 * leafDepth) && sweep.getLength() > 2 * leafDepth
  return isShown ? { leaf, sweep } : { leaf }
}

/** Degrees, counter-clockwise, by which a leaf opens whose free end is dragged to the point. */
export function openingAngle(closed: GeomLine, point: GeomPoint, leafDepth: number): number {
  const rough = angleTo(closed, point)
  if (Math.abs(rough) <= SNAP) return rough
  const hinge = closed.pointOffsetNormal(closed.ptStart, (Math.sign(rough) * leafDepth) / 2)
  const exact = angleTo(new GeomLine(hinge, closed.ptStop), point)
  if (rough > 0 === exact > 0) return exact
  return Math.abs(rough) > FOLDED_BACK ? 180 * Math.sign(rough) : rough
}

function angleTo({ ptStart: hinge, ptStop: closedEnd }: GeomLine, point: GeomPoint): number {
  const angle = hinge.angleBetweenDeg(closedEnd, point)
  const snapped = [0, 90].find((stop) => Math.abs(angle - stop) < SNAP) ?? angle
  return isCounterClockwise(hinge, closedEnd, point) ? snapped : 0 - snapped
}
