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

/** An angle that the page converts between units, given as `SVGAngle.SVG_ANGLETYPE_…`. */
export function createSVGAngle(unitType: number, value: number): SVGAngle {
  const angle = createSvgElement('svg').createSVGAngle()
  angle.newValueSpecifiedUnits(unitType, value)
  return angle
}
