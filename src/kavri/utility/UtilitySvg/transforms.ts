import { type AffineMatrix, Matrix } from '../Matrix'
import { toDegrees } from '../UtilityMath'
import { createSvgElement } from './elements'

export interface Transforms {
  scaleX: number
  scaleY: number
  /** Degrees. */
  rotation: number
  flipX: boolean
  flipY: boolean
  x: number
  y: number
}

/** Takes a transform apart that moves, turns, scales and mirrors, but doesn't shear. */
export function extractTransforms({ a, b, c, d, e, f }: AffineMatrix): Transforms {
  const scaleX = Math.hypot(a, b)
  const scaleY = Math.hypot(c, d)
  const angle = Math.atan2(b * scaleY, d * scaleX)
  const cosine = awayFromZero(Math.cos(angle))
  return {
    scaleX,
    scaleY,
    rotation: toDegrees(angle),
    flipX: a / (scaleX * cosine) < 0,
    flipY: d / (scaleY * cosine) < 0,
    x: e,
    y: f,
  }
}

function awayFromZero(cosine: number): number {
  return cosine < 0 ? Math.min(cosine, -1e-8) : Math.max(cosine, 1e-8)
}

export function computeTransformToParent(element: Element): Matrix {
  return Matrix.parse(element.getAttribute('transform'))
}

/** An angle that the page converts between units, given as `SVGAngle.SVG_ANGLETYPE_…`. */
export function createSVGAngle(unitType: number, value: number): SVGAngle {
  const angle = createSvgElement('svg').createSVGAngle()
  angle.newValueSpecifiedUnits(unitType, value)
  return angle
}
