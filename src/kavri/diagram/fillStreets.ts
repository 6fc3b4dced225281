import { ensureStreetKeys, findStreetLikes, refreshStreetSurfaces } from '../shape/streetSurface/refresh'
import { layerAgentOf } from './agents'

/** Paves the streets of the layer, each as it lies: where they meet, nothing is joined. */
export function fillStreets(layer: SVGElement): void {
  ensureStreetKeys(layer)
  for (const street of findStreetLikes(layer)) street.refreshLaneFillShapes?.()
  refreshStreetSurfaces(layer)
  layerAgentOf(layer).refreshStreetDropTargets?.()
}
