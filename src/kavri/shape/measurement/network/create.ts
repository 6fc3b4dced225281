/*
 * Builds the empty network as a group with two child groups, first for the reference points and
 * then for the measured ones, both stroked in the same blue.
 */
import { agentName, Color, role, svgAttr } from '../../../tenum'
import { createSvgElement } from '../../../utility/UtilitySvg'

const { baseShape, refPts, measPts } = role.triangulationNetwork

/** A network without points. */
export function createTriangulationNetwork(): SVGElement {
  const network = createSvgElement('g', baseShape, agentName.triangulationNetwork)
  for (const part of [refPts, measPts])
    network.appendChild(createSvgElement('g', part)).setAttribute(svgAttr.stroke, Color.dodgerBlue)
  return network
}
