import { agentName, Color, role, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { createSegment } from '../../basic/line/create'
import { writeAttributes } from '../../elements'
import { OUTSIDE_STRIPE_WIDTH } from './limits'

/** A crosswalk along the line, which runs across a street. Without a stop, it is still to be drawn. */
export function createCrosswalkShape(ptStart: PointLike, ptStop?: PointLike | null): SVGGElement {
  const crosswalk = createSvgElement('g', null, agentName.crosswalk)
  const line = createSegment(ptStart, ptStop, role.core)
  setShapeStrokeNone(line)
  crosswalk.append(line)
  writeAttributes(crosswalk, { [svgAttr.strokeWidth]: OUTSIDE_STRIPE_WIDTH, [svgAttr.fill]: Color.white })
  return crosswalk
}
