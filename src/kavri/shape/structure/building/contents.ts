import { agentName, kvrAttr } from '../../../tenum'
import { agentOf, shapesIn } from '../../agents'
import { finder, playing } from '../../roles'
import type { Structure } from '.'

export const asBuilding = finder<Structure>('encloses')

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
    const center = agent.getCenter()
    return structure.encloses(center) && !nested.some((other) => other.encloses(center))
  })
}
