import { agentName, role } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createLine } from '../../basic/polyArc/create'
import { createBand } from '../band'

/** A straight flight of stairs. Without a stop, it is still to be drawn. */
export function createStairsShape(ptStart: PointLike, ptStop?: PointLike | null): SVGGElement {
  return createBand(agentName.stairs, createLine(ptStart, ptStop, role.core), 1)
}
