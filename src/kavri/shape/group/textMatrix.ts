import { txtRotRule } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../utility/Matrix'
import { extractTransforms, type Transforms } from '../../utility/UtilitySvg'

/**
 * The transform that keeps a text readable inside a group with that placement: it grows only as much
 * as the group's smaller dimension, is never mirrored, and turns as the rule says. Its centre moves
 * with the group.
 */
export function readableTextMatrix(placement: AffineMatrix, center: PointLike, rule?: string): Matrix {
  return Matrix.translation(center.x, center.y)
    .multiply(readableAtOrigin(extractTransforms(placement), rule))
    .translate(-center.x, -center.y)
}

function readableAtOrigin({ scaleX, scaleY, rotation, flipX, flipY }: Transforms, rule?: string): Matrix {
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
