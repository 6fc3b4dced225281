import { kvrAttr, role, svgAttr, TransparentColor } from '../../../tenum'

/** Takes the colours out of a symbol; only its lines and its texts stay. */
export function showOutlineOnly(shape: SVGElement): void {
  removeFills(shape)
  shape.setAttribute(svgAttr.fill, '#FFFFFF')
}

function removeFills(element: Element): void {
  if (element.getAttribute(kvrAttr.role) === role.text) return
  if (element.getAttribute(svgAttr.fill) !== TransparentColor) element.removeAttribute(svgAttr.fill)
  for (const child of element.children) removeFills(child)
}
