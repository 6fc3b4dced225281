import { GridLayer } from '../diagram/grid'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { layerName } from '../tenum'

/** From that many shapes on, drawing them all anew can take longer than a frame. */
const MANY_SHAPES = 300

export function isLargeDrawing(): boolean {
  // A map is as slow: its picture is scaled anew, and the halo of its attribution blurred.
  if (!kavri.diagramManager.getMapLayer().isEmpty()) return true
  const layers = Array.from(kavri.diagramManager.viewport.children)
  // Each measured point weighs as much as a shape.
  const points =
    kavri.diagramManager.getLayer(layerName.measurement)?.getElementsByTagName('text').length ?? 0
  // So does each wall and each opening of a building.
  const walls = kavri.diagramManager.getLayer(layerName.structures)?.getElementsByTagName('g').length ?? 0
  return layers.reduce((sum, layer) => sum + layer.childElementCount, points + walls) > MANY_SHAPES
}

/** Rulers stand still while the drawing moves, and what a view leaves out is cut at the edges of the page. */
export function isTiedToView(): boolean {
  const grid = kavri.diagramManager.getLayer(layerName.grid)
  return Boolean(grid && agentOf(grid, GridLayer).isEnabled) || kavri.diagramManager.findActiveView() !== null
}
