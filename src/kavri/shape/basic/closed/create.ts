/*
 * Builds the SVG elements of closed shapes from a place and a size. Rectangles, squares and text
 * boxes are all `rect` elements and differ by the agent name they carry, so their functions end in
 * `createRectangle`. Circles and ellipses are placed by their centre, and their full sizes are
 * halved into radii.
 */
import { agentName } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'

/** A size of 0 isn't written: the shape is still to be drawn open. */
const size = (value: number) => value || null

/**
 * `corner` is the one with the smallest x and y. Without an agent name the element is handled by
 * `Rect`, which is registered for the tag.
 */
export function createRectangle(
  corner: PointLike,
  width: number,
  height: number,
  role?: string | null,
  agent?: string | null,
): SVGRectElement {
  const rect = createSvgElement('rect', role, agent)
  const { x, y } = corner
  writeAttributes(rect, { x, y, rx: 0, ry: 0, width: size(width), height: size(height) })
  return rect
}

export function createSquare(
  corner: PointLike,
  side: number,
  role?: string | null,
  agent: string = agentName.square,
): SVGRectElement {
  return createRectangle(corner, side, side, role, agent)
}

export function createTextBox(
  corner: PointLike,
  width: number,
  height: number,
  role?: string | null,
): SVGRectElement {
  return createRectangle(corner, width, height, role, agentName.textBox)
}

export function createCircle(
  center: PointLike,
  diameter: number,
  role?: string | null,
  agent: string = agentName.circle,
): SVGCircleElement {
  const circle = createSvgElement('circle', role, agent)
  // The radius is written even when it is 0, unlike the sizes of the other shapes. A diameter of
  // 10 gives `r` 5.
  writeAttributes(circle, { cx: center.x, cy: center.y, r: diameter / 2 })
  return circle
}

export function createEllipse(
  center: PointLike,
  width: number,
  height: number,
  role?: string | null,
  agent?: string | null,
): SVGEllipseElement {
  const ellipse = createSvgElement('ellipse', role, agent)
  writeAttributes(ellipse, { cx: center.x, cy: center.y, rx: size(width / 2), ry: size(height / 2) })
  return ellipse
}
