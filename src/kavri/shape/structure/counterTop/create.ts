import { agentName, Color, role } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createPolyArc } from '../../basic/polyArc/create'
import { createBand } from '../band'

/** A straight counter top. Without a stop, it is still to be drawn. */
export function createCounterTopShape(ptStart: PointLike, ptStop?: PointLike | null): SVGGElement {
  const counter = createBand(agentName.counterTop, createPolyArc(ptStart, ptStop, role.core), 0.1)
  counter.setAttribute('fill', Color.gray)
  return counter
}
