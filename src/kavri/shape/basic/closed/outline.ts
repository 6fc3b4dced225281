import type { GeomPoint } from '../../../utility/GeomPoint'
import { toDegrees } from '../../../utility/UtilityMath'

/** A turned box. */
export interface Outline {
  width: number
  height: number
  /** Degrees: the direction of the top edge. */
  rotation: number
  center: GeomPoint
}

/** Of a box given by its corners: top-left, bottom-left, bottom-right, top-right. */
export function outlineOf([topLeft, bottomLeft, bottomRight, topRight]: GeomPoint[]): Outline {
  return {
    width: topLeft.distance(topRight),
    height: topLeft.distance(bottomLeft),
    rotation: toDegrees(topLeft.AngleFromHorizontal(topRight)),
    center: topLeft.MidPoint(bottomRight),
  }
}

/** Sides that differ by more than this part of their sum don't make a square. */
const DIFFERENCE = 0.01

export function isRegular({ width, height }: Outline): boolean {
  return Math.abs(width - height) <= DIFFERENCE * (width + height)
}
