/*
 * Builds the group of a callout with nothing in it but its leader, a segment that serves as the
 * core and runs from the first point to the second.
 */
import { agentName, Color, role } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { createSegment } from '../../basic/line/create'
import { writeAttributes } from '../../elements'

/** An empty table at the second point, which points to the first. */
export function createGridCallout(ptStart: PointLike, ptStop: PointLike): SVGElement {
  const callout = createSvgElement('g', role.dataCallout, agentName.gridCallout)
  const leader = createSegment(ptStart, ptStop, role.core)
  setShapeStrokeSelectionLine(leader)
  callout.append(leader)
  // Set on the group, so that children without values of their own inherit them.
  writeAttributes(callout, {
    stroke: Color.black,
    fill: Color.black,
    'stroke-width': 1,
    'stroke-dasharray': 'none',
  })
  return callout
}
