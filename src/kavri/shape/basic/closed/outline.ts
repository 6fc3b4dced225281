import { role } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { round, toDegrees } from '../../../utility/UtilityMath'
import { getComponent } from '../../../utility/UtilitySvg'
import { findTurnBack } from '../../symbol/group/textMatrix'
import type { ShapeAgent } from '../../types'
import type { FramedShape } from './frame'

/** A turned box. */
export interface Outline {
  width: number
  height: number
  /** Degrees: the direction of the top edge. */
  rotation: number
  center: GeomPoint
}

/** Degrees: how a shape that is turned so lies under the matrix. Mirrored, it reads as after a flip. */
function turnedRotation(matrix: AffineMatrix, rotation: number): number {
  const { a, b, determinant } = Matrix.from(matrix)
  const edge = Matrix.from(matrix).rotate(rotation)
  const isMirroredSideways = determinant < 0 && (a || b) < 0
  return round(toDegrees(Math.atan2(edge.b, edge.a)) - (isMirroredSideways ? 180 : 0), 9)
}

/** The same for what bears a text that is upright: so it stays. */
export function readableRotation(matrix: AffineMatrix, rotation: number): number {
  const [own, around] = [Matrix.rotation(rotation), Matrix.from(matrix)]
  const { a, b } = around.multiply(own)
  return round(toDegrees(Math.atan2(b, a)) - (findTurnBack(own, around).x < 0 ? 180 : 0), 9)
}

/** Whether a text stands on the core of a shape. */
export const bearsText = ({ node }: ShapeAgent) =>
  !!node.parentElement && !!getComponent(node.parentElement, role.text)

/** Of a framed shape under the matrix. */
export function outlineOf(shape: FramedShape, matrix: AffineMatrix): Outline {
  const [topLeft, bottomLeft, bottomRight, topRight] = shape.getCorners(matrix)
  return {
    width: topLeft.distance(topRight),
    height: topLeft.distance(bottomLeft),
    rotation: (bearsText(shape) ? readableRotation : turnedRotation)(matrix, shape.getRotation()),
    center: topLeft.MidPoint(bottomRight),
  }
}

/** Sides that differ by more than this part of their sum don't make a square. */
const DIFFERENCE = 0.01

export function isRegular({ width, height }: Outline): boolean {
  return Math.abs(width - height) <= DIFFERENCE * (width + height)
}

/** Diagonals that differ by more than this part belong to a sheared box. */
const SHEAR = 0.02

export function isSheared([a, b, c, d]: GeomPoint[]): boolean {
  return Math.abs(a.distance(c) - b.distance(d)) > SHEAR * b.distance(d)
}
