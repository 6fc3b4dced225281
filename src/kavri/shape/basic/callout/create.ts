import { agentName, Color, Limits, role, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { Measurement } from '../../../utility/Measurement'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'
import { createSegment } from '../line/create'

/** Inches, the same in every unit of measure. */
export const CALLOUT_LINE_WIDTH = Measurement.convertToStandardUnits(
  Limits.defaultCalloutStrokeWidth,
  'feetAndInches',
)

/** A callout that points to the first point; its text stands at the second. */
export function createCalloutShape(ptStart: PointLike, ptStop?: PointLike | null): SVGGElement {
  const callout = createSvgElement('g', null, agentName.callout)
  const leader = createSegment(ptStart, ptStop, role.core)
  setShapeStrokeSelectionLine(leader)
  callout.append(leader)
  writeAttributes(callout, {
    [svgAttr.stroke]: Color.red,
    [svgAttr.fill]: Color.red,
    [svgAttr.strokeWidth]: CALLOUT_LINE_WIDTH,
  })
  return callout
}
