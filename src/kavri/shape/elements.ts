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
