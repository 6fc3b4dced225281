/*
 * Strips the fills from a drawing, element by element, and then gives the shape itself a white
 * one.
 */
import { nls } from '../../../nls'
import { Color, kvrAttr, role, svgAttr, Topic, TransparentColor } from '../../../tenum'
import { publish } from '../../../topic'
import type { MenuItem } from '../../types'

export const outlineMenuItem: MenuItem = {
  id: 'showOutline',
  label: nls.core.showOutline,
  run: () => publish(Topic.cmdShapeShowOutline),
}

/** Takes the colours out of the drawing of a symbol; only its lines and its texts stay. */
export function showOutlineOnly(shape: SVGElement, drawing = shape): void {
  // Comes first: by default both arguments are the same element, and the white would be stripped
  // again.
  removeFills(drawing)
  shape.setAttribute(svgAttr.fill, Color.white)
}

const TEXTS: unknown[] = [role.text, role.evidenceText, role.dataCallout]

function removeFills(element: Element): void {
  // Skips everything below such an element too.
  if (TEXTS.includes(element.getAttribute(kvrAttr.role))) return
  // A transparent fill stays, as without it the element would inherit one.
  if (element.getAttribute(svgAttr.fill) !== TransparentColor) element.removeAttribute(svgAttr.fill)
  for (const child of element.children) removeFills(child)
}
