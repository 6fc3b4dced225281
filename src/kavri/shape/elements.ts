import { kvrAttr, Namespace } from '../tenum'

interface SvgElements {
  g: SVGGElement
  path: SVGPathElement
  rect: SVGRectElement
  line: SVGLineElement
  circle: SVGCircleElement
  ellipse: SVGEllipseElement
  text: SVGTextElement
}

/** A new element of the drawing, with the role and agent that are given. */
export function createShapeElement<Tag extends keyof SvgElements>(
  tag: Tag,
  role?: string | null,
  agent?: string | null,
): SvgElements[Tag] {
  const element = document.createElementNS(Namespace.svg, tag) as SVGElement
  if (role) element.setAttribute(kvrAttr.role, role)
  if (agent) element.setAttribute(kvrAttr.agent, agent)
  return element as SvgElements[Tag]
}

/** A length attribute as a number; 0 when there is none. Old files write "px" behind it. */
export function readNumber(element: Element, name: string): number {
  return Number.parseFloat(element.getAttribute(name) ?? '') || 0
}

/** Sets the attributes; those without a value are removed. */
export function writeAttributes(
  element: Element,
  attributes: Readonly<Record<string, string | number | null | undefined>>,
): void {
  for (const [name, value] of Object.entries(attributes)) {
    if (value === undefined || value === null) element.removeAttribute(name)
    else element.setAttribute(name, String(value))
  }
}
