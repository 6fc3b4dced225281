import { agentName, kvrAttr, role, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { createSvgElement, getComponent, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import type { PathCore } from '../../pathCore'
import { pathGeometry } from '../toolGeometry'
import type { Axial } from '.'

/** Tools whose shapes are lines with arrowheads, tick marks and text. */
export type AxialTool = Exclude<keyof typeof pathGeometry, 'callout' | 'closedPolyArc'>

/** A line around the geometry of that tool. Without a stop, it is still to be drawn. */
export function createAxialShape(
  tool: AxialTool,
  ptStart: PointLike,
  ptStop?: PointLike | null,
): SVGGElement {
  const axial = createSvgElement('g', null, agentName.axial)
  const path = pathGeometry[tool](ptStart, ptStop, role.core)
  setShapeStrokeSelectionLine(path)
  axial.append(path)
  axial.setAttribute(svgAttr.strokeLineCap, 'butt')
  return axial
}

/** Connected lines along the path, which has at least one segment. */
export function createAxialShapeWithAxis({ arrSegments }: GeomPolyArc): SVGGElement {
  const axial = createAxialShape('polyArc', arrSegments[0].ptStart)
  agentOf<PathCore>(getComponent(axial, role.core)!).setPath(arrSegments)
  return axial
}

/** Makes the path the core of a new axial shape, which takes over its line style. */
export function createWrapper(path: SVGElement): SVGElement {
  const axial = createSvgElement('g', null, agentName.axial)
  path.setAttribute(kvrAttr.role, role.core)
  axial.append(path)
  const agent = agentOf<Axial>(axial)
  const fill = path.getAttribute('fill')
  agentOf(path).moveStyleTo(axial)
  if (fill) path.setAttribute('fill', fill)
  setShapeStrokeSelectionLine(path)
  agent.refreshNonCoreElements()
  return axial
}
