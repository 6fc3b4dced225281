import { txtRotRule } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../utility/Matrix'
import { toDegrees } from '../../utility/UtilityMath'

interface Parts {
  scaleX: number
  scaleY: number
  /** Degrees, before the mirroring. */
  rotation: number
  flipX: boolean
  flipY: boolean
}

/** Takes a placement apart: it scales, mirrors and then turns. */
export function decompose({ a, b, c, d }: AffineMatrix): Parts {
  const scaleX = Math.hypot(a, b)
  const scaleY = Math.hypot(c, d)
  const radians = Math.atan2(b * scaleY, d * scaleX)
  const cos = Math.cos(radians)
  const sign = cos < 0 ? -1 : 1
  return { scaleX, scaleY, rotation: toDegrees(radians), flipX: a * sign < 0, flipY: d * sign < 0 }
}

/**
 * The transform that keeps a text readable inside a group with that placement: it grows only as much
 * as the group's smaller dimension, is never mirrored, and turns as the rule says. Its centre moves
 * with the group.
 */
export function readableTextMatrix(placement: AffineMatrix, center: PointLike, rule?: string): Matrix {
  return Matrix.translation(center.x, center.y)
    .multiply(readableAtOrigin(decompose(placement), rule))
    .translate(-center.x, -center.y)
}

function readableAtOrigin({ scaleX, scaleY, rotation, flipX, flipY }: Parts, rule?: string): Matrix {
  const scale = Math.min(scaleX, scaleY)
  const unstretched = Matrix.scaling(scale / scaleX, scale / scaleY)
  const unmirrored = Matrix.scaling(flipX ? -1 : 1, flipY ? -1 : 1)
  if (rule === txtRotRule.withShape) return unstretched.multiply(unmirrored)
  const level = unstretched.rotate(-rotation).multiply(unmirrored)
  if (rule === txtRotRule.noRotate) return level
  if (rule !== txtRotRule.noInvert) return unstretched
  const seen = flipX === flipY ? rotation : -rotation
  return level.rotate(seen > 90 || seen <= -90 ? seen + 180 : seen)
}
