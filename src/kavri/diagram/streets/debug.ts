import { agentOf } from '../../shape/agents'
import { writeAttributes } from '../../shape/elements'
import type { StreetSurface } from '../../shape/road/streetSurface'
import type { StreetPlan } from '../../streets/engine/net'
import { agentName, Color, kvrAttr, streetBreakLineType, surfaceType } from '../../tenum'
import { childrenWith, createSvgElement } from '../../utility/UtilitySvg'

const COLORS = {
  [streetBreakLineType.opposingCurbReturnsTwoThroughStreets]: Color.green,
  [streetBreakLineType.opposingCurbReturnsMidStreet]: Color.darkGreen,
  [streetBreakLineType.unmatchedCurbReturnToOppositeSide]: Color.darkSeaGreen,
  [streetBreakLineType.opposingCurbReturnsDifferentStreets]: Color.orange,
}

/** For developers: the lines that divide the streets, on the pavement until it is filled anew. One plan for each surface. */
export function showBreakLines(layer: SVGElement, plans: readonly StreetPlan[]): void {
  for (const surface of childrenWith(layer, kvrAttr.agent, agentName.streetSurface)) {
    const plan = plans[Object.values(surfaceType).indexOf(agentOf<StreetSurface>(surface).getSurfaceType())]
    for (const { line, type } of plan?.breakLines ?? []) {
      const path = surface.appendChild(createSvgElement('path', 'debug', agentName.polyArc))
      writeAttributes(path, {
        d: line.getSvgPathData(),
        stroke: COLORS[type],
        'stroke-width': 2,
        'stroke-opacity': 1,
      })
    }
  }
}
