/*
 * Builds a detached group of one or two circles, which the caller adds to the drawing; the paint
 * is set on the group, and the circles inherit it.
 */
import { kavri } from '../../kavri'
import { agentName, customColor } from '../../tenum'
import type { PointLike } from '../GeomPoint'
import { createSvgElement } from './elements'

/** A ring that shows where the pointer snaps; with a dot in its middle, the ring is bolder. */
export function createCircleHighlightShape(center: PointLike, radius: number, withDot = false): SVGGElement {
  const group = createSvgElement('g')
  // Scaled by user units per pixel, the ring is 1.5 pixels thick at the zoom of this moment, or
  // 2.25 with a dot.
  const strokeWidth = kavri.diagramManager.getUserUnitsPerPixel() * (withDot ? 1.5 * 1.5 : 1.5)
  group.append(createCircle(center, radius))
  if (withDot) {
    const dot = createCircle(center, radius / 4)
    // Its own fill wins over the group's "none", which keeps the ring hollow.
    dot.setAttribute('fill', customColor.snapGuide)
    group.append(dot)
  }
  group.setAttribute('stroke-dasharray', 'none')
  group.setAttribute('fill', 'none')
  group.setAttribute('stroke', customColor.snapGuide)
  group.setAttribute('stroke-width', String(strokeWidth))
  group.setAttribute('opacity', '1.0')
  return group
}

function createCircle({ x, y }: PointLike, radius: number): SVGCircleElement {
  const circle = createSvgElement('circle', null, agentName.circle)
  circle.setAttribute('cx', String(x))
  circle.setAttribute('cy', String(y))
  circle.setAttribute('r', String(radius))
  return circle
}
