import { agentName, Color, role } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { createRectangle } from '../../basic/closed/create'
import { writeAttributes } from '../../elements'

/** A view between two opposite corners; without the second, it is still to be drawn. */
export function createViewShape(corner: PointLike, opposite: PointLike = corner): SVGElement {
  const rect = new GeomRect(corner, opposite)
  const view = createSvgElement('g', null, agentName.view)
  writeAttributes(view, { stroke: Color.dodgerBlue, fill: 'none' })
  const core = createRectangle(rect.PtBottomLeft(), rect.Width(), rect.Height(), role.core)
  setShapeStrokeSelectionLine(view.appendChild(core))
  return view
}
