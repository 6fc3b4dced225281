import { Journal } from '../../command/Journal'
import { kavri } from '../../kavri'
import { dropAgent, hasAgent } from '../../shape/agents'
import {
  agentName,
  diagramDirtyState,
  diagramLayerNames,
  kvrAttr,
  type LayerName,
  layerName,
  Topic,
} from '../../tenum'
import { publish } from '../../topic'
import { ParentChildTarget } from '../../utility/ParentChildTarget'
import { UserSettings } from '../../utility/UserSettings'
import type { NumberedError } from '../../utility/Utility'
import { deserializeMetadata, serializeMetadata } from '../../utility/UtilitySerialize'
import { layerAgentOf, shapesIn } from '../agents'
import { startLoadedShape } from '../loadedShapes'
import {
  checkDiagramVersion,
  findStoredLayers,
  getDiagramVersion,
  parseDiagram,
  type StoredDiagram,
} from '../storedDiagram'
import { DiagramText } from './text'

/** After a load the first of these that isn't empty is active. */
const ACTIVE_AFTER_LOAD = [layerName.base, layerName.structures, layerName.symbols, layerName.measurement]

/** Reads stored diagrams, and empties the document. */
export abstract class DiagramLoading extends DiagramText {
  getDiagramVersion(text: string): number | undefined {
    return getDiagramVersion(text)
  }

  /** The error that refuses the version; nothing when it can be loaded. */
  checkDiagramVersion(version: number | undefined): NumberedError | undefined {
    return checkDiagramVersion(version)
  }

  /** Answers whether the diagram was loaded. When it wasn't, everything is as before. */
  diagramLoad(text: string, upgrade = false, keepUndo = false, moveStructures = false): boolean {
    const stored = parseDiagram(text)
    if (!stored) return false
    const takeBack = this.keepState()
    const journal = new Journal(this)
    try {
      this.eraseContent(keepUndo)
      this.fill(stored, upgrade)
      if (moveStructures) this.moveAllStructuresToStructuresLayer()
      this.activateFilledLayer()
    } catch (error) {
      console.error('Unable to load diagram', error)
      takeBack(journal)
      for (const layer of this.getLayerAgents(diagramLayerNames)) layer.afterLoad()
      this.enableTextSizeActions()
      return false
    } finally {
      journal.close()
    }
    if (!keepUndo) this.forgetHistory()
    return true
  }

  abstract moveAllStructuresToStructuresLayer(): void

  private fill(stored: StoredDiagram, upgrade: boolean): void {
    if (!kavri.config.templateMode) stored.root.querySelector(':scope > metadata > template')?.remove()
    this.metadataLoad(stored.root)
    for (const name of ['font-size', 'stroke-width']) {
      const value = Number.parseFloat(stored.viewport.getAttribute(name) ?? '')
      if (Number.isFinite(value)) this.viewport.setAttribute(name, String(value))
    }
    for (const name of diagramLayerNames) this.fillLayer(name, stored, upgrade)
    if (kavri.config.rasterizerMode) return
    this.enableTextSizeActions()
    publish(Topic.showEmptyDiagramInfo, false)
    publish(Topic.zoomToFit, null)
  }

  /** Copies the metadata of the diagram; the file's own when it has some, else none. */
  metadataLoad(root: Element): void {
    serializeMetadata(this.svgroot, deserializeMetadata(root))
  }

  private fillLayer(name: LayerName, stored: StoredDiagram, upgrade: boolean): void {
    const layer = this.getLayer(name)
    const storedLayers = findStoredLayers(stored, name)
    const metadata = storedLayers[0]?.firstElementChild
    if (!layer || !metadata) return
    const content = storedLayers.flatMap(({ children }) => Array.from(children))
    const shapes = content.filter((child) => this.takesOver(child, upgrade))
    layerAgentOf(layer).disconnect()
    dropAgent(layer)
    layer.replaceChildren(metadata, ...shapes)
    // In a plain rendering agents are made when something asks for them.
    if (!kavri.config.rasterizerMode || upgrade) shapesIn(layer).forEach(startLoadedShape)
    layerAgentOf(layer).connect()
    layerAgentOf(layer).afterLoad()
  }

  /** Numbers a shape anew. Lassos of older diagrams are left behind. */
  private takesOver(child: Element, upgrade: boolean): boolean {
    if (!hasAgent(child)) return false
    child.id = this.getNextShapeId()
    return !upgrade || child.getAttribute(kvrAttr.agent) !== agentName.lasso
  }

  private activateFilledLayer(): void {
    const name = this.getLayerAgents(ACTIVE_AFTER_LOAD)
      .find((layer) => !layer.isEmpty())
      ?.getLayerName()
    if (name && name !== layerName.base) this.setActiveLayer(name)
  }

  eraseDiagram(keepUndo = false): void {
    this.eraseContent(keepUndo)
    if (!keepUndo && !kavri.config.rasterizerMode) this.forgetHistory()
  }

  private eraseContent(keepLocation: boolean): void {
    this.shapesUnselectAll()
    this.selectionMarksDeleteAll()
    for (const layer of this.getStoredLayers()) layerAgentOf(layer).erase(true)
    ParentChildTarget.gcDropTargets()
    serializeMetadata(this.svgroot, null)
    if (UserSettings.getSettingInStdU(UserSettings.items.textSize) === undefined) {
      this.viewport.removeAttribute('font-size')
    }
    if (kavri.config.rasterizerMode) return
    const map = this.getLayer(layerName.map)
    if (map && !keepLocation) layerAgentOf(map).setLocation?.()
    this.svgroot.setAttribute(kvrAttr.idShapeNext, '1')
    this.setDirtyState(diagramDirtyState.clean)
    if (!this.isHidden) publish(Topic.zoomToFit)
    publish(Topic.setGridToDiagramZero)
    this.setActiveLayer(layerName.base)
    publish(Topic.layerChanged, layerName.base)
    this.enableTextSizeActions()
  }

  private forgetHistory(): void {
    kavri.transactor.transactionsDeleteAll()
    publish(Topic.resetToolbar)
  }
}
