import { type DiagramDirtyState, kvrAttr, type LayerName, layerName, Topic } from '../../tenum'
import { publish } from '../../topic'
import { deserializeMetadata, type Metadata, serializeMetadata } from '../../utility/UtilitySerialize'
import { layerAgentOf, shapesIn } from '../agents'
import { startLoadedShape } from '../loadedShapes'
import { DiagramStoring } from './storing'

/** The whole state of the document. It is never changed and can be restored any number of times. */
export interface DiagramSnapshot {
  readonly dirtyState: DiagramDirtyState | undefined
  readonly hasUnrecordedChange: boolean
  readonly gridEnabled: boolean
  readonly activeLayerName: LayerName | null
  readonly fontSize: string | null
  readonly strokeWidth: string | null
  readonly idShapeNext: string | null
  readonly rootMetadata: Metadata | null
  /** Copies of the stored layers, from bottom to top. */
  readonly diagramLayerNodes: DocumentFragment
}

export abstract class DiagramSnapshots extends DiagramStoring {
  getDiagramSnapshot(): DiagramSnapshot {
    this.notifyStoring()
    const diagramLayerNodes = document.createDocumentFragment()
    diagramLayerNodes.append(...this.getStoredLayers().map((layer) => layer.cloneNode(true)))
    return {
      dirtyState: this.dirtyState,
      hasUnrecordedChange: this.hasUnrecordedChange,
      gridEnabled: this.getLayerAgents([layerName.grid])[0]?.isEnabled ?? false,
      activeLayerName: this.getActiveLayerName(),
      fontSize: this.viewport.getAttribute('font-size'),
      strokeWidth: this.viewport.getAttribute('stroke-width'),
      idShapeNext: this.svgroot.getAttribute(kvrAttr.idShapeNext),
      rootMetadata: deserializeMetadata(this.svgroot),
      diagramLayerNodes,
    }
  }

  setDiagramSnapshot(snapshot: DiagramSnapshot): void {
    this.shapesUnselectAll()
    this.replaceStoredLayers(snapshot.diagramLayerNodes.cloneNode(true))
    serializeMetadata(this.svgroot, snapshot.rootMetadata)
    this.restoreTextSize(snapshot.fontSize)
    setOrRemove(this.viewport, 'stroke-width', snapshot.strokeWidth)
    setOrRemove(this.svgroot, kvrAttr.idShapeNext, snapshot.idShapeNext)
    for (const layer of this.getStoredLayers()) {
      layerAgentOf(layer).layerReady()
      shapesIn(layer).forEach(startLoadedShape)
      layerAgentOf(layer).afterLoad()
    }
    if (snapshot.activeLayerName) this.setActiveLayer(snapshot.activeLayerName, true)
    this.host.executeCommand('enableGrid', snapshot.gridEnabled)
    if (snapshot.dirtyState !== undefined) this.setDirtyState(snapshot.dirtyState)
    this.hasUnrecordedChange = snapshot.hasUnrecordedChange
    publish(Topic.zoomToFit)
  }

  private replaceStoredLayers(layers: Node): void {
    for (const layer of this.getStoredLayers()) {
      layerAgentOf(layer).disconnect()
      layer.remove()
    }
    this.viewport.insertBefore(layers, this.getLayer(layerName.watermark))
  }
}

function setOrRemove(element: Element, name: string, value: string | null): void {
  if (value === null) element.removeAttribute(name)
  else element.setAttribute(name, value)
}
