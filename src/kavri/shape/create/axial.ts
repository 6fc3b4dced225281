import { agentName, kvrAttr, role } from '../../tenum'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'

/** Makes the path the core of a new axial shape, which takes over its line style. */
export function createWrapper(path: SVGElement): SVGElement {
  const axial = createSvgElement('g', null, agentName.axial)
  path.setAttribute(kvrAttr.role, role.core)
  axial.append(path)
  agentOf(axial)
  const fill = path.getAttribute('fill')
  agentOf(path).moveStyleTo(axial)
  if (fill) path.setAttribute('fill', fill)
  setShapeStrokeSelectionLine(path)
  return axial
}
