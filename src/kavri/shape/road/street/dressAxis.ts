import { kvrAttr, role, svgAttr } from '../../../tenum'
import { setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'

/** An axis is picked, and not seen. */
export function dressAxis(axis: SVGElement): SVGElement {
  axis.setAttribute(kvrAttr.role, role.axis)
  setShapeStrokeSelectionLine(axis)
  axis.setAttribute(svgAttr.fill, 'none')
  axis.removeAttribute(svgAttr.transform)
  axis.removeAttribute('id')
  return axis
}
