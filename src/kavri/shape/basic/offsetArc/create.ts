/*
 * Builds the group of an offset arc. The axis goes in first, because the agent looks it up in the
 * group and its length sets the sizes; the parameters follow in one metadata transaction, and the
 * path is drawn last, from what was stored.
 */
import { agentName, Limits, role as roles } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { createPolyArc } from '../polyArc/create'
import type { OffsetArc } from '.'

/** A path that changes from the right to the left of a straight axis between the points. */
export function createOffsetArc(
  ptStart: PointLike,
  ptStop?: PointLike | null,
  role?: string | null,
): SVGGElement {
  const group = createSvgElement('g', role, agentName.offsetArc)
  group.append(createPolyArc(ptStart, ptStop ?? ptStart, roles.axis))
  const agent = agentOf<OffsetArc>(group)
  const length = agent.axisAgent.getLength()
  agent.beginMetaDataTransaction()
  // An axis of 240 gives an offset of 30 and a radius of 80.
  agent.setStopOffset(length / 8)
  agent.setTransitionLengthFactor(Limits.defaultOffsetArcTransitionLengthFactor)
  agent.setTransitionPercentFromStart(Limits.defaultOffsetArcTransitionPercentFromStart)
  agent.setTransitionRadius(length / 3)
  agent.setCurveStartOffset(Limits.defaultOffsetArcCurveStartOffset)
  agent.endMetaDataTransaction()
  agent.updatePath()
  return group
}
