/*
 * Builds the group for a text with one line element that has no content yet; appending it to a
 * shape is left to the caller.
 */
import { agentName, svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { kavri } from '../../engine'

/** A new, empty text at a point of the shape that it will be appended to. */
export function createTextShape(point: GeomPoint, role: string): SVGGElement {
  kavri.diagramManager.ensureDefaultTextHeight()
  const group = createSvgElement('g', role, agentName.text)
  group.setAttribute(svgAttr.fill, '#000000')
  group.setAttribute(svgAttr.fillOpacity, '1')
  group.setAttribute(svgAttr.strokeOpacity, '0')
  group.setAttribute(svgAttr.strokeWidth, '0')
  // The flip keeps letters upright in a shape whose y axis points up. It also negates y, hence the
  // minus below: 3 is written as -3 and lands at 3.
  group.setAttribute(svgAttr.transform, 'scale(1, -1)')
  const line = createSvgElement('text')
  line.setAttribute(svgAttr.x, String(point.x))
  line.setAttribute(svgAttr.y, String(-point.y))
  group.append(line)
  return group
}
