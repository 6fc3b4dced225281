import { agentName, Color, role, CSS as Style, strokePattern, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import {
  createSvgElement,
  setShapeStrokePattern,
  setShapeStrokeSelectionLine,
} from '../../../utility/UtilitySvg'
import { createRectangle } from '../closed/create'

/** An area mark at the corner, still without a size. */
export function createLassoShape(corner: PointLike): SVGElement {
  const lasso = createSvgElement('g', null, agentName.lasso)
  lasso.setAttribute(svgAttr.stroke, Color.dodgerBlue)
  lasso.setAttribute(svgAttr.classAttr, Style.lassoLineClass)
  lasso.setAttribute(svgAttr.fill, 'none')
  setShapeStrokePattern(lasso, strokePattern.dashDot)
  const core = createRectangle(corner, 0, 0, role.core)
  setShapeStrokeSelectionLine(core)
  lasso.append(core)
  return lasso
}
