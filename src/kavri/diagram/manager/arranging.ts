import type { _CommandBase } from '../../command/_CommandBase'
import { Journal } from '../../command/Journal'
import { ShapeAdd } from '../../command/ShapeAdd'
import { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf, hasAgent } from '../../shape/agents'
import { agentName, diagramDirtyState, kvrAttr, type LayerName, Topic, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import { areEqualArrays } from '../../utility/Utility'
import { asDrawingLayer, layerAgentOf } from '../layers'
import type { DiagramManager } from '.'

/** Puts shapes into layers, orders and removes them, and switches between layers. */
export const arranging = {
  setActiveLayer(name: LayerName, force = false): void {
    const layer = this.getLayer(name)
    if (kavri.config.readOnlyMode || !layer || (name === this._activeLayerName && !force)) return
    // What is finished of a drawing belongs to the layer that is being left.
    publish(Topic.terminateDraw)
    asDrawingLayer(this.getActiveLayer())?.deactivate()
    this.shapesUnselectAll()
    this._activeLayerName = name
    asDrawingLayer(layer)?.activate()
    publish(Topic.editorActionEnable, ['paste'], this.host.canPaste())
    publish(Topic.editorActionEnable, ['cut', 'copy'], this.host.canCutCopy())
    publish(Topic.drawCancel)
    publish(Topic.layerChanged, name)
  },

  /** Notes the selection and the like. The answer takes back what the journal holds, and puts them back. */
  keepState(): (journal: Journal) => void {
    const { idsSelectedShapes, dirtyState, hasUnrecordedChange, fileRecord } = this
    const activeLayer = this._activeLayerName
    return (journal) => {
      journal.takeBack()
      if (activeLayer && activeLayer !== this._activeLayerName) this.setActiveLayer(activeLayer)
      if (dirtyState !== undefined && dirtyState !== this.dirtyState) this.setDirtyState(dirtyState)
      this.hasUnrecordedChange = hasUnrecordedChange
      this.fileRecord = fileRecord
      const isSelectionSame = areEqualArrays(idsSelectedShapes, this.idsSelectedShapes)
      this.shapesSelect(idsSelectedShapes)
      this.refreshSelectedShapes()
      if (!isSelectionSame) this.publishSelectionChanged()
    }
  },

  shapeAddToLayerOrdered(shape: SVGElement, layer: SVGElement, dx?: number, dy?: number): void {
    ensureShapeId(this, shape)
    asDrawingLayer(layer)?.shapeAddOrdered(shape)
    place(this, shape, dx, dy)
    agentOf(shape).onShapeAdd?.()
  },

  /** Into the layer that the shape must lie in, or else the active one. */
  shapeAddOrdered(shape: SVGElement, dx?: number, dy?: number): void {
    const own = agentOf(shape).constrainedToLayer()
    const layer = own ? this.getLayer(own) : this.getActiveLayer()
    if (layer) this.shapeAddToLayerOrdered(shape, layer, dx, dy)
  },

  /**
   * Undoes a removal: the shape comes back unchanged, directly below the one that it lay below, or on
   * top when it was the topmost. An empty id, or one that is gone, leaves the place to its order group.
   */
  shapePutBack(shape: SVGElement, layer: SVGElement, idNextShape: string | null): void {
    const next = this.findById(idNextShape)
    if (idNextShape !== null && next?.parentNode !== layer) {
      this.shapeAddToLayerOrdered(shape, layer)
      return
    }
    layer.insertBefore(shape, next)
    agentOf(shape).onShapeAdd?.()
  },

  /** Undoes an arrangement: nothing but the place changes. */
  shapePlaceBelow(shape: SVGElement, idNextShape: string | null): void {
    const next = this.findById(idNextShape)
    if (idNextShape === null || next?.parentNode === shape.parentNode)
      shape.parentNode?.insertBefore(shape, next)
    this.postArrangeReselectSvgShape(shape)
  },

  shapeDelete(shape: SVGElement): void {
    this.shapeUnselectById(shape.id)
    if (shape.parentNode) {
      shape.remove()
      agentOf(shape).onShapeDelete?.()
    }
    // The corners of a junction go by themselves, also while somebody types.
    if (shape.getAttribute(kvrAttr.agent) !== agentName.curbReturn) this.focusCanvas()
  },

  focusCanvas(): void {
    const canvas = this.svgroot.parentElement
    if (canvas !== document.activeElement) canvas?.focus({ preventScroll: true })
  },

  shapeBringToFront(shape: SVGElement): void {
    asDrawingLayer(shape.parentElement)?.shapeBringToFront(shape)
    this.postArrangeReselectSvgShape(shape)
  },

  shapeSendToBack(shape: SVGElement): void {
    asDrawingLayer(shape.parentElement)?.shapeSendToBackOrdered(shape)
    this.postArrangeReselectSvgShape(shape)
  },

  /** Puts the shape directly below the one with that id; without an id, to the front. */
  shapeRestorePosition(shape: SVGElement, idNextShape: string | null | undefined): void {
    asDrawingLayer(shape.parentElement)?.shapeRestorePosition(shape, idNextShape)
    this.postArrangeReselectSvgShape(shape)
  },

  /** Id of the shape directly above, null for the topmost. Covers of streets come and go: they don't count. */
  getShapeIdNextShape(shape: SVGElement): string | null {
    let next = shape.nextElementSibling
    while (next?.getAttribute(kvrAttr.agent) === agentName.streetDropTarget) next = next.nextElementSibling
    return hasAgent(next) ? next.id : null
  },

  /** Moves a copy under a new id, and adds the commands that undo it. */
  moveShapeToLayer(shape: SVGElement, layer: SVGElement, commands: _CommandBase[] = []): void {
    if (!agentOf(shape).canDelete()) return
    const copy = agentOf(shape).cloneShape()
    copy.id = this.getNextShapeId()
    this.shapeAddToLayerOrdered(copy, layer)
    commands.push(new ShapeAdd({ idShape: copy.id, layerName: layerAgentOf(layer).getLayerName() }))
    agentOf(shape).deletionCommandsPrepare(commands)
    Object.assign(commands.at(-1)!, { bSelected: false })
    this.shapeDelete(shape)
  },

  /**
   * Joins the streets of the layers that the transaction names, or else of the active one. When that
   * fails they stay as they were. Answers whether they were joined.
   */
  recomputeLayer(transaction: Transaction, name?: LayerName): boolean {
    transaction.addRecomputeLayer(name)
    if (!transaction.recomputeLayers.length) transaction.addRecomputeLayer(this.getActiveLayerName())
    publish(Topic.editorOperationInProgress)
    let isJoined = false
    try {
      joinStreets(this, transaction)
      isJoined = true
      publish(Topic.diagramUpdated)
      publish(Topic.selectedShapesChanging)
      transaction.onRecomputeComplete()
      this.updateEmptyDiagramInfoVisibility()
      publish(Topic.editorOperationComplete)
    } catch (error) {
      publish(Topic.editorOperationComplete)
      publish(Topic.exceptionOccurred, error)
    }
    return isJoined
  },

  /** The settings decide how streets are joined and whether inactive layers are dimmed. */
  onUserSettingsChange(): void {
    const active = this.getActiveLayer()
    if (active) {
      for (const layer of this.viewport.children)
        if (hasAgent(layer)) layerAgentOf(layer).dim(layer !== active)
    }
    if (this.isDiagramEmpty() || kavri.config.rasterizerMode) return
    const transaction = new Transaction(TransactionType.notDefined)
    this.recomputeLayer(transaction, 'base')
    if (transaction.isDirtying) this.setDirtyState(diagramDirtyState.dirtyAPI)
  },
} satisfies ThisType<DiagramManager>

function ensureShapeId(manager: DiagramManager, shape: SVGElement): void {
  if (shape.id) manager.ensureIdShapeNext(shape.id)
  else shape.id = manager.getNextShapeId()
}

function place(manager: DiagramManager, shape: SVGElement, dx?: number, dy?: number): void {
  const agent = agentOf(shape)
  if (typeof dx === 'number' && typeof dy === 'number') agent.offset(dx, dy)
  agent.ensureInsideRectangle(manager.rCanvasLimits)
}

function joinStreets(manager: DiagramManager, transaction: Transaction): void {
  const journal = new Journal(manager)
  const count = transaction.commands.length
  try {
    for (const name of transaction.recomputeLayers)
      asDrawingLayer(manager.getLayer(name))?.recompute(transaction)
  } catch (error) {
    transaction.commands.length = count
    transaction.joined = null
    journal.takeBack()
    throw error
  } finally {
    journal.close()
  }
}
