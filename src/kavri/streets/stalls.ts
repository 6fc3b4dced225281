import { type ParkingStallSeparator, parkingStallSeparator } from '../tenum'
import type { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { cosDeg, normalizeAngleDeg, snap180, toDegrees } from '../utility/UtilityMath'

/** The stalls along a baseline. */
export interface Stalls {
  /** Square to the separators, in inches. */
  width: number
  /** Of a separator. */
  length: number
  /** Degrees by which the separators are turned from square to the baseline. */
  rotation: number
  separator: ParkingStallSeparator
  showBaseline: boolean
}

/** However slanted, a stall takes no more of the baseline than this many widths. */
const WIDEST = 3
/** Stored ends are rounded: a baseline may be this much too short for its stalls. */
const TOLERANCE = 0.01
/** Height and half the width of the mark at the far end of a stall. */
const TEE = 12

/** Distance between two separators along the baseline. */
export function getPitch({ width, rotation }: Stalls): number {
  return width / Math.max(Math.abs(cosDeg(rotation)), 1 / WIDEST)
}

export function countStalls(length: number, stalls: Stalls): number {
  const pitch = getPitch(stalls)
  return pitch > 0 ? Math.floor((length + TOLERANCE) / pitch) : 0
}

/** By how many whole inches the baseline has to grow to hold that many stalls; negative when it is too long. */
export function growthFor(count: number, length: number, stalls: Stalls): number {
  return Math.ceil(count * getPitch(stalls) - length - TOLERANCE)
}

/** The far end of a separator at that distance along the baseline. */
export function getSeparatorEnd(baseline: GeomLine, distance: number, stalls: Stalls): GeomPoint {
  return turnedPoint(baseline, distance, 0, stalls.length, stalls.rotation)
}

/** The point `along` and `across` the baseline from its point at the distance, turned about that one. */
function turnedPoint(
  baseline: GeomLine,
  distance: number,
  along: number,
  across: number,
  degrees: number,
): GeomPoint {
  const point = baseline.getAlignmentAtLength(distance + along, across).ptAlign
  if (degrees) point.rotateDeg(degrees, baseline.getPointAtLength(distance))
  return point
}

/** What is painted: the baseline up to the last separator, and the separators. Empty without a baseline. */
export function stallMarks(baseline: GeomLine, stalls: Stalls): string {
  const length = baseline.getLength()
  if (!length) return ''
  const count = countStalls(length, stalls)
  const pitch = getPitch(stalls)
  const marks = Array.from({ length: count + 1 }, (_, n) => separatorMark(baseline, n * pitch, stalls))
  const end = count ? baseline.getPointAtLength(count * pitch) : baseline.ptStop
  if (stalls.showBaseline || !count) marks.unshift(`M${baseline.ptStart} L${end}`)
  return marks.join(' ')
}

function separatorMark(baseline: GeomLine, distance: number, stalls: Stalls): string {
  const { length, rotation, separator } = stalls
  if (separator !== parkingStallSeparator.tee)
    return `M${baseline.getPointAtLength(distance)} L${getSeparatorEnd(baseline, distance, stalls)}`
  const at = (along: number, across: number) => turnedPoint(baseline, distance, along, across, rotation)
  return `M${at(0, length - TEE)} L${at(0, length)} M${at(-TEE, length)} L${at(TEE, length)}`
}

/** The rotation of stalls whose middle separator points at the place: whole degrees, near a half turn exactly that. */
export function rotationToward(baseline: GeomLine, point: GeomPoint, snap: boolean): number {
  const middle = baseline.getMidPoint()
  const square = middle.AngleFromHorizontal(baseline.pointOffsetNormal(middle, 1))
  const degrees = normalizeAngleDeg(toDegrees(middle.AngleFromHorizontal(point) - square))
  return Math.round(snap ? snap180(degrees) : degrees) % 360
}
