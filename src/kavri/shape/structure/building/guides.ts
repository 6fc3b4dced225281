import { customColor, guideSize, id, role, strokePattern } from '../../../tenum'
import { GeomArc } from '../../../utility/GeomArc'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { GeomRect } from '../../../utility/GeomRect'
import { getSnapHighlightRadiusPixels } from '../../../utility/Utility'
import { getRightAngleIndicatorPoints } from '../../../utility/UtilityGeom'
import { isCounterClockwise } from '../../../utility/UtilityMath'
import { createCircleHighlightShape, createSvgElement, getStrokePattern } from '../../../utility/UtilitySvg'
import { anglesOf } from '../../../walls/corners'
import { guideLine, type UsedGuide } from '../../../walls/guides'
import { towards } from '../../../walls/lines'
import type { Plan, Wall } from '../../../walls/Plan'
import { DIMENSION_TEXT_PIXELS } from '../../dimensionLines'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { type DerivedPart, reconcileParts } from '../../parts'
import { pixels } from './screen'

// What shows where walls snap and which angles they form; it is drawn in the frame of the core.

type Attributes = Parameters<typeof writeAttributes>[1]

/** In place of those before. They lie among the selection marks, where no furniture hides them. */
export function showGuides(...parts: (SVGElement | undefined)[]): void {
  const marks = kavri.diagramManager.findById(id.selMarksGroup)
  if (!marks) return
  const look: DerivedPart = { tag: 'g', attributes: { 'stroke-dasharray': 'none' } }
  const { guides } = reconcileParts(marks, { [role.guides]: parts.some(Boolean) ? look : undefined })
  for (const shown of Array.from(guides?.children ?? []))
    if (!parts.includes(shown as SVGElement)) shown.remove()
  for (const part of parts) if (part && !part.parentNode) guides?.append(part)
}

export function createPath(d: string, attributes: Attributes = {}): SVGElement {
  const path = createSvgElement('path')
  writeAttributes(path, { d, fill: 'none', ...attributes })
  return path
}

/** Upright on the screen, centred on the point, in a building with that rotation. */
export function createLabel(
  text: string,
  at: GeomPoint,
  size: number,
  rotation: number,
  fill: string,
): SVGElement {
  const label = createSvgElement('text')
  const transform = `translate(${at}) rotate(${-rotation}) scale(1,-1)`
  writeAttributes(label, {
    transform,
    y: size / 3,
    'font-size': size,
    'text-anchor': 'middle',
    stroke: 'none',
    fill,
  })
  label.textContent = text
  return label
}

export function createGuide(d: string, pattern: string = strokePattern.solid): SVGElement {
  const width = pixels(1.5)
  const dashes = getStrokePattern(pattern, width)
  return createPath(d, { stroke: customColor.snapGuide, 'stroke-width': width, 'stroke-dasharray': dashes })
}

export function guideLines(guides: readonly UsedGuide[], clip: GeomRect): SVGElement[] {
  const d = guides.map((guide) => guideLine(guide, clip).getSvgPathData()).join('')
  return d ? [createGuide(d, strokePattern.dashes)] : []
}

export function snapRing(point: GeomPoint, withDot = false): SVGElement {
  return createCircleHighlightShape(point, pixels(getSnapHighlightRadiusPixels()), withDot)
}

/** A small square in each right angle of the wall, and an arc with the degrees in any other. */
export function angleIndicators(plan: Plan, wall: Wall, rotation: number): SVGElement[] {
  const size = pixels(guideSize.rightAngleSymbolPixels)
  return anglesOf(plan, wall, size).flatMap(({ vertex, far, otherFar, otherDepth }) => {
    const degrees = Math.round(vertex.angleBetweenDeg(far, otherFar))
    const center = vertex.clone()
    const points = getRightAngleIndicatorPoints(size, vertex, far, wall.depth, otherFar, otherDepth, center)
    if (degrees === 90) return createGuide(`M${points.join(' L')}`)
    const [ptStart, , ptStop] = points
    const sweepFlag = isCounterClockwise(vertex, far, otherFar)
    const arc = new GeomArc({ ptStart, ptStop, r: size, largeArcFlag: false, sweepFlag })
    const textSize = pixels(DIMENSION_TEXT_PIXELS)
    const beside = towards(center, degrees ? arc.getMidPoint() : ptStart, size + 1.2 * textSize)
    return [
      createGuide(arc.getSvgPathData()),
      createLabel(`${degrees}°`, beside, textSize, rotation, customColor.snapGuide),
    ]
  })
}
