/*
 * Builds an SVG line element from two points; with the second null or left out, both ends get the
 * first point and the length is zero.
 */
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'

/** Without a stop, the line is still to be drawn. */
export function createSegment(
  ptStart: PointLike,
  ptStop?: PointLike | null,
  role?: string | null,
  agent?: string | null,
): SVGLineElement {
  const line = createSvgElement('line', role, agent)
  const stop = ptStop ?? ptStart
  writeAttributes(line, { x1: ptStart.x, y1: ptStart.y, x2: stop.x, y2: stop.y })
  return line
}
