import { agentName, kvrAttr } from '../../../tenum'
import { DEFAULT_WALL_DEPTH } from '../../../walls/Plan'
import { agentOf, shapesIn } from '../../agents'
import type { Callout } from '../../basic/callout'
import { finder, playing } from '../../roles'
import type { ShapeAgent } from '../../types'
import type { Structure } from '.'

export const asBuilding = finder<Structure>('encloses')
const asCallout = finder<Callout>('getBoxType')

/** The shapes of the layer that stand in the building, but neither buildings nor what stands in those within it. */
export function contentsOf(structure: Structure, layer: SVGElement): SVGElement[] {
  const box = structure.getWallsBoxInLayer()
  if (!box) return []
  const shapes = shapesIn(layer)
  const isBuilding = (shape: SVGElement) => shape.getAttribute(kvrAttr.agent) === agentName.structure
  const nested = playing(asBuilding, shapes.filter(isBuilding)).filter((other) => {
    const otherBox = other.getBoundingBox()
    return other !== structure && otherBox && box.IsRectInside(otherBox)
  })
  return shapes.filter((shape) => {
    const agent = agentOf(shape)
    if (isBuilding(shape) || !agent.canBeInsideStructure()) return false
    return standsIn(structure, agent) && !nested.some((other) => standsIn(other, agent))
  })
}

/** A callout belongs to what its arrow points at, be it a wall that it doesn't quite touch. */
function standsIn(structure: Structure, shape: ShapeAgent): boolean {
  const callout = asCallout(shape.node)
  if (!callout) return structure.encloses(shape.getCenter())
  return structure.encloses(callout.getPointStart(), DEFAULT_WALL_DEPTH)
}
