import { Journal } from '../../command/Journal'
import { kavri } from '../../kavri'
import { dropAgent, shapesIn } from '../../shape/agents'
import {
  agentName,
  diagramDirtyState,
  diagramLayerNames,
  id,
  kvrAttr,
  type LayerName,
  layerName,
  Topic,
} from '../../tenum'
import { publish } from '../../topic'
import { removeEditorMarks } from '../../utility/editorIds'
import { ParentChildTarget } from '../../utility/ParentChildTarget'
import type { NumberedError } from '../../utility/Utility'
import { deserializeMetadata, serializeMetadata } from '../../utility/UtilitySerialize'
import { layerAgentOf } from '../layers'
import { startLoadedShape } from '../loadedShapes'
import {
  checkDiagramVersion,
  findStoredLayers,
  getDiagramVersion,
  parseDiagram,
  type StoredDiagram,
} from '../storedDiagram'
import type { DiagramManager } from '.'

/** After a load the first of these that isn't empty is active. */
const ACTIVE_AFTER_LOAD = [layerName.base, layerName.structures, layerName.symbols, layerName.measurement]

/** Reads stored diagrams, and empties the document. */
export const loading = {
  getDiagramVersion(text: string): number | undefined {
    return getDiagramVersion(text)
  },

  /** The error that refuses the version; nothing when it can be loaded. */
  checkDiagramVersion(version: number | undefined): NumberedError | undefined {
    return checkDiagramVersion(version)
  },

  /** Answers whether the diagram was loaded. When it wasn't, everything is as before. */
  diagramLoad(text: string, upgrade = false, keepUndo = false, moveStructures = false): boolean {
    const stored = parseDiagram(text)
    if (!stored) return false
    const takeBack = this.keepState()
    const journal = new Journal(this)
    try {
      eraseContent(this, keepUndo)
      const location = keepUndo && this.getMapLayer().getPinnedLocation()
      fill(this, stored, upgrade)
      // A template that lies nowhere is laid where the diagram was.
      if (location && !this.getMapLayer().hasLocation()) this.getMapLayer().setLocation(location)
      if (moveStructures) this.moveAllStructuresToStructuresLayer()
      activateFilledLayer(this)
    } catch (error) {
      console.error('Unable to load diagram', error)
      takeBack(journal)
      for (const layer of this.getLayerAgents(diagramLayerNames)) layer.afterLoad()
      this.enableTextSizeActions()
      return false
    } finally {
      journal.close()
    }
    if (!keepUndo) forgetHistory()
    return true
  },

  /** Copies the metadata of the diagram; the file's own when it has some, else none. */
  metadataLoad(root: Element): void {
    serializeMetadata(this.svgroot, deserializeMetadata(root))
  },

  eraseDiagram(keepUndo = false): void {
    eraseContent(this, keepUndo)
    if (!keepUndo && !kavri.config.rasterizerMode) forgetHistory()
  },
} satisfies ThisType<DiagramManager>

function fill(manager: DiagramManager, stored: StoredDiagram, upgrade: boolean): void {
  if (!kavri.config.templateMode) stored.root.querySelector(':scope > metadata > template')?.remove()
  manager.metadataLoad(stored.root)
  for (const name of ['font-size', 'stroke-width']) {
    const value = Number.parseFloat(stored.viewport.getAttribute(name) ?? '')
    if (Number.isFinite(value)) manager.viewport.setAttribute(name, String(value))
  }
  for (const name of diagramLayerNames) fillLayer(manager, name, stored, upgrade)
  manager.removeWithdrawnAttachments()
  if (kavri.config.rasterizerMode) return
  manager.enableTextSizeActions()
  publish(Topic.showEmptyDiagramInfo, false)
  publish(Topic.zoomToFit, null)
}

function fillLayer(manager: DiagramManager, name: LayerName, stored: StoredDiagram, upgrade: boolean): void {
  const layer = manager.getLayer(name)
  const storedLayers = findStoredLayers(stored, name)
  const metadata = storedLayers[0]?.firstElementChild
  if (!layer || !metadata) return
  storedLayers.forEach(removeEditorMarks)
  const shapes = storedLayers.flatMap(shapesIn)
  numberAnew(manager, shapes)
  layerAgentOf(layer).disconnect()
  dropAgent(layer)
  layer.replaceChildren(metadata, ...shapes.filter((shape) => !upgrade || !isLasso(shape)))
  // In a plain rendering agents are made when something asks for them.
  if (!kavri.config.rasterizerMode || upgrade) shapesIn(layer).forEach(startLoadedShape)
  layerAgentOf(layer).connect()
  layerAgentOf(layer).afterLoad()
}

/** The counter is written once: of each change the whole drawing hears. */
function numberAnew(manager: DiagramManager, shapes: readonly Element[]): void {
  let last = Number(manager.getLastShapeId().slice(id.shapeRoot.length))
  for (const shape of shapes) shape.id = `${id.shapeRoot}${++last}`
  manager.ensureIdShapeNext(`${id.shapeRoot}${last}`)
}

/** Those of older diagrams are left behind. */
const isLasso = (shape: Element) => shape.getAttribute(kvrAttr.agent) === agentName.lasso

function activateFilledLayer(manager: DiagramManager): void {
  const name = manager
    .getLayerAgents(ACTIVE_AFTER_LOAD)
    .find((layer) => !layer.isEmpty())
    ?.getLayerName()
  if (name && name !== layerName.base) manager.setActiveLayer(name)
}

function eraseContent(manager: DiagramManager, keepLocation: boolean): void {
  publish(Topic.terminateDraw)
  manager.generation = Symbol()
  manager.fileRecord = {}
  manager.shapesUnselectAll()
  manager.selectionMarksDeleteAll()
  for (const layer of manager.getStoredLayers()) layerAgentOf(layer).erase(true)
  ParentChildTarget.gcDropTargets()
  serializeMetadata(manager.svgroot, null)
  manager.resetStyles()
  if (kavri.config.rasterizerMode) return
  if (!keepLocation) manager.getMapLayer().setLocation()
  manager.svgroot.setAttribute(kvrAttr.idShapeNext, '1')
  manager.setDirtyState(diagramDirtyState.clean)
  if (!manager.isHidden) publish(Topic.zoomToFit)
  publish(Topic.setGridToDiagramZero)
  manager.setActiveLayer(layerName.base)
  publish(Topic.layerChanged, layerName.base)
  manager.enableTextSizeActions()
}

function forgetHistory(): void {
  kavri.transactor.transactionsDeleteAll()
  publish(Topic.resetToolbar)
}
