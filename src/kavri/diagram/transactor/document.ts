import type { _CommandBase } from '../../command/_CommandBase'
import { EraseAndStartOver } from '../../command/EraseAndStartOver'
import { LayerChange } from '../../command/LayerChange'
import { ShapeAdd } from '../../command/ShapeAdd'
import { ShapeDelete } from '../../command/ShapeDelete'
import { ShapeTransform } from '../../command/ShapeTransform'
import { TemplateSelect } from '../../command/TemplateSelect'
import { ViewActivate } from '../../command/ViewActivate'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { asView } from '../../shape/roles'
import { id, type LayerName, layerName, Topic, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import { ErrorDialog, registry } from '../../ui'
import type { Transactor } from '.'

/** Changes the document as a whole, and what of it is active. */
export const wholeDocument = {
  changeLayer(name: LayerName): void {
    const manager = kavri.diagramManager
    const previousLayerName = manager.getActiveLayerName()
    // Before the edit begins: a drawing that is under way ends with the change.
    manager.setActiveLayer(name)
    const selectedLayerName = manager.getActiveLayerName()
    if (!selectedLayerName || selectedLayerName === previousLayerName) return
    this.run(TransactionType.layerChange, () => [new LayerChange({ previousLayerName, selectedLayerName })])
  },

  /** A key that no view has leaves none active. */
  setActiveView(key: unknown): void {
    const manager = kavri.diagramManager
    const previousViewKey = findActiveViewKey()
    const activatedViewKey = asView(manager.findViewShapeByKey(Number(key)))?.getKey()
    const activate = () => manager.setActiveView(activatedViewKey)
    // It only comes into view again: an edit without commands would be taken back, and the view put away.
    if (activatedViewKey === previousViewKey) activate()
    else
      this.run(TransactionType.viewActivate, () => {
        activate()
        return [new ViewActivate({ previousViewKey, activatedViewKey })]
      })
  },

  /** Moves every structure, with what stands in it, out of the other layers. */
  moveAllStructuresToStructuresLayer(idToSelect?: string): void {
    const manager = kavri.diagramManager
    const previousLayerName = manager.getActiveLayerName()
    this.run(TransactionType.moveStructures, () => {
      const commands: _CommandBase[] = []
      // Of a building with a selected wall, only that wall would be recorded as deleted.
      manager.shapesUnselectAll()
      manager.moveAllStructuresToStructuresLayer(commands)
      manager.setActiveLayer(layerName.structures)
      commands.push(new LayerChange({ previousLayerName, selectedLayerName: layerName.structures }))
      const moved = idToSelect && (findMoved(commands, idToSelect) ?? idToSelect)
      if (moved) manager.shapeSelectById(moved)
      return commands
    })
  },

  eraseAndStartOver(): void {
    const newest = this.transactionHistory.getNewestApplied()?.transactionType
    // A key that is held down erases on and on: undo would forget the drawing.
    if (newest === TransactionType.eraseAndStartOver && kavri.diagramManager.isDiagramEmpty()) return
    this.run(TransactionType.eraseAndStartOver, () => {
      const command = new EraseAndStartOver()
      command.execute()
      return [command]
    })
  },

  /** Degrees. A diagram that lies on a map isn't turned. */
  templateSelect(templateSvg: string, rotation = 0): void {
    if (!templateSvg) return
    try {
      this.run(TransactionType.templateSelect, () => {
        const template = new TemplateSelect({ templateSvg })
        template.execute()
        return [template, ...turnTemplate(this, template, rotation)]
      })
    } catch (error) {
      showTemplateFailure(error)
    }
  },
} satisfies ThisType<Transactor>

function turnTemplate(transactor: Transactor, template: TemplateSelect, rotation: number): ShapeTransform[] {
  if (!rotation || kavri.diagramManager.getMapLayer().hasMapDefinition()) return []
  template.streetRecompute = true
  template.onRecomputeComplete = () => publish(Topic.zoomToFit)
  const copies = transactor.prepareAllShapesRotate(rotation) ?? []
  publish(Topic.zoomToFit)
  return Array.from(
    copies,
    ([idShape, preTransformShape]) => new ShapeTransform({ idShape, preTransformShape }),
  )
}

function showTemplateFailure(error: unknown): void {
  const title = nls.errorMessages.unableToLoadTemplate1262
  const dialogId = id.templateSelectFailureDialog
  const existing = registry.byId(dialogId)
  const dialog = existing instanceof ErrorDialog ? existing : new ErrorDialog({ id: dialogId, title })
  dialog.content = error instanceof Error ? error.message : String(error)
  void dialog.present()
  publish(Topic.exceptionOccurred, error, 1262, title, undefined, true)
}

function findActiveViewKey(): number | undefined {
  const view = kavri.diagramManager.findActiveView()
  return asView(view)?.getKey()
}

/** Moved shapes are copies with ids of their own, recorded just before the deletion of the original. */
function findMoved(commands: readonly _CommandBase[], idShape: string): string | undefined {
  const deletion = commands.findIndex(
    (command) => command instanceof ShapeDelete && command.idShape === idShape,
  )
  const addition = commands[deletion - 1]
  return addition instanceof ShapeAdd ? addition.idShape : undefined
}
