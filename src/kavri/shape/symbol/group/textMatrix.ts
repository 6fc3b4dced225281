import { txtRotRule } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { toDegrees } from '../../../utility/UtilityMath'

/** How much the transform stretches what is upright. */
export function verticalScale({ c, d }: AffineMatrix): number {
  return Math.hypot(c, d)
}

/**
 * The transform that keeps a text readable inside a group with that placement: it grows only as much
 * as the group's smaller dimension, is never mirrored, and turns as the rule says. Its centre moves
 * with the group.
 */
export function readableTextMatrix(placement: AffineMatrix, center: PointLike, rule?: string): Matrix {
  return Matrix.translation(center.x, center.y)
    .multiply(readableAtOrigin(placement, rule))
    .translate(-center.x, -center.y)
}

function readableAtOrigin(placement: AffineMatrix, rule?: string): Matrix {
  const { a, b, c, d } = placement
  const scaleX = Math.hypot(a, b)
  const scaleY = verticalScale(placement)
  const scale = Math.min(scaleX, scaleY)
  const unstretched = Matrix.scaling(scale / scaleX, scale / scaleY)
  const unmirrored = a * d < b * c ? unstretched.scale(-1, 1) : unstretched
  const rotation = toDegrees(Math.atan2(-c, d))
  switch (rule) {
    case txtRotRule.withShape:
      return unmirrored
    case txtRotRule.noRotate:
      return unmirrored.rotate(-rotation)
    case txtRotRule.noInvert:
      return unmirrored.rotate(rotation > 90 || rotation <= -90 ? 180 : 0)
    default:
      return unstretched
  }
}

interface TurnOptions {
  /** Painted on the ground it turns along: it is only mirrored back. */
  isPainted?: boolean
  /** On end it is read from the right, as the numbers and names of symbols are: else a 6 could pass for a 9. */
  isOfSymbol?: boolean
}

/**
 * How a text is mirrored in its place, along and across its lines, to be readable again although the shapes
 * around it mirror it or turn it over. `own` is its placement without those shapes.
 */
export function findTurnBack(
  own: AffineMatrix,
  around: Matrix,
  { isPainted, isOfSymbol }: TurnOptions = {},
): { x: 1 | -1; y: 1 | -1 } {
  const seen = around.multiply(own)
  const isMirrored = seen.determinant < 0
  const turnsOver = isPainted ? isMirrored : !isUpright(seen, isOfSymbol) && (isMirrored || isUpright(own))
  return { x: turnsOver ? -1 : 1, y: turnsOver === isMirrored ? 1 : -1 }
}

/** Lines that run straight up count as upright, and mostly those that run straight down. */
function isUpright({ a, b }: AffineMatrix, isReadFromRight = false): boolean {
  const rounding = 1e-6 * Math.hypot(a, b)
  return a > rounding || (a >= -rounding && !(isReadFromRight && b < 0))
}
