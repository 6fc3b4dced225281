import { textPosition } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { getHandleRadius } from '../../../utility/Utility'
import { isCounterClockwise } from '../../../utility/UtilityMath'
import { agentOf } from '../../agents'
import { Axial } from '../../basic/axial'
import { createAxialShape } from '../../basic/axial/create'
import { px } from './pixels'

/** Device pixels: nearer points get no dimension line. */
const SHORTEST = 28

/** The dimension line between two points of a street, on the side where the street's middle is. */
export function dimensionLineBeside(
  from: GeomPoint,
  to: GeomPoint,
  middle: GeomPoint,
): SVGElement | undefined {
  if (from.distance(to) <= px(SHORTEST)) return undefined
  const isLeft = isCounterClockwise(from, to, middle)
  const line = new GeomLine(from, to)
  line.offsetNormal((isLeft ? 1 : -1) * px(2.5 * getHandleRadius()))
  const shape = createAxialShape('line', line.ptStart, line.ptStop)
  const agent = agentOf(shape, Axial)
  agent.configureShapeDimensionLine(isLeft ? textPosition.topMiddle : textPosition.bottomMiddle)
  agent.refreshNonCoreElements()
  return shape
}
