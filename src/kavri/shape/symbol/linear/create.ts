import { agentName, kvrAttr, role, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { getComponent, setShapeStrokeSelectionLine, symbolTextToSvgShape } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { createPolyArc } from '../../basic/polyArc/create'

/** Inches: a symbol that is still to be drawn has a direction all the same. */
const STUB = 0.001

/** The template is a linear symbol, or the text of a document with one. */
export function createLinearSymbolShape(
  ptStart: PointLike,
  ptStop?: PointLike,
  template?: unknown,
): SVGElement | undefined {
  const stop = ptStop ?? { x: ptStart.x + STUB, y: ptStart.y }
  const model = typeof template === 'string' ? symbolTextToSvgShape(template) : template
  return copyAround(createPolyArc(ptStart, stop, role.core), model)
}

/** Its figures are laid when it is added to the drawing. */
export function createLinearSymbolWithAxis(path: GeomPolyArc, template: unknown): SVGElement | undefined {
  const axis = createPolyArc({ x: 0, y: 0 }, null, role.core)
  axis.setAttribute(svgAttr.d, path.getSvgPathData())
  setShapeStrokeSelectionLine(axis)
  return copyAround(axis, template)
}

function copyAround(axis: SVGElement, template: unknown): SVGElement | undefined {
  if (!(template instanceof SVGElement) || !getComponent(template, role.core)) return undefined
  if (template.getAttribute(kvrAttr.agent) !== agentName.symbolLinear) return undefined
  // Two shapes of a drawing must not share an id.
  const copy = agentOf(template).clone()
  if (copy.hasAttribute(kvrAttr.damaged)) return undefined
  getComponent(copy, role.core)!.replaceWith(axis)
  return copy
}
