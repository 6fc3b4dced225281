import { dropAgent } from '../shape/agents'
import { kvrAttr } from '../tenum'
import { deserializeMetadata, serializeMetadata } from '../utility/UtilitySerialize'
import { layerAgentOf } from './agents'
import type { DiagramArranging } from './manager/arranging'

/** Notes what the document holds, without copying it; the answer puts all of it back. */
export function keepDocument(manager: DiagramArranging): () => void {
  const { svgroot, viewport } = manager
  const layers = manager.getStoredLayers().map((layer) => [layer, Array.from(layer.childNodes)] as const)
  const metadata = deserializeMetadata(svgroot)
  const putAttributesBack = [
    keepAttribute(svgroot, kvrAttr.idShapeNext),
    keepAttribute(viewport, 'font-size'),
    keepAttribute(viewport, 'stroke-width'),
  ]
  const { dirtyState, idsSelectedShapes } = manager
  const activeLayer = manager.getActiveLayerName()

  return () => {
    for (const [layer, content] of layers) {
      layerAgentOf(layer).disconnect()
      dropAgent(layer)
      layer.replaceChildren(...content)
      layerAgentOf(layer).connect()
      layerAgentOf(layer).afterLoad()
    }
    serializeMetadata(svgroot, metadata)
    for (const putBack of putAttributesBack) putBack()
    if (activeLayer) manager.setActiveLayer(activeLayer, true)
    if (dirtyState !== undefined) manager.setDirtyState(dirtyState)
    for (const shapeId of idsSelectedShapes) manager.shapeSelectByIdNoRefresh(shapeId)
    manager.forceSelectionChange()
  }
}

function keepAttribute(element: Element, name: string): () => void {
  const value = element.getAttribute(name)
  return () => (value === null ? element.removeAttribute(name) : element.setAttribute(name, value))
}
