/*
 * Builds the tape as a group around one line, its core, from which length and direction are read
 * later.
 */
import { agentName, role, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { createSegment } from '../../basic/line/create'

/** Without a stop, the tape is still to be drawn. */
export function createMeasuringTapeShape(ptStart: PointLike, ptStop?: PointLike): SVGElement {
  const tape = createSvgElement('g', null, agentName.measuringTape)
  // Butt caps stop at the ends, so strokes don't reach beyond the measured length.
  tape.setAttribute(svgAttr.strokeLineCap, 'butt')
  setShapeStrokeSelectionLine(tape.appendChild(createSegment(ptStart, ptStop, role.core)))
  return tape
}
