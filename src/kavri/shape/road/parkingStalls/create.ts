import { agentName, role, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { createLine } from '../../basic/polyArc/create'

/** Inches. */
const LINE_WIDTH = 4

/** A row of parking stalls along the line. Without a stop, it is still to be drawn. */
export function createParkingStallsShape(ptStart: PointLike, ptStop?: PointLike | null): SVGGElement {
  const row = createSvgElement('g', null, agentName.parkingStalls)
  const baseline = createLine(ptStart, ptStop, role.core)
  setShapeStrokeNone(baseline)
  row.append(baseline)
  row.setAttribute(svgAttr.strokeWidth, String(LINE_WIDTH))
  return row
}
