import { ShapeAdd } from '../command/ShapeAdd'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { ClickTarget, ShapeAgent } from '../shape/types'
import { Topic, TransactionType } from '../tenum'
import { publish } from '../topic'
import { _DragBase } from './_DragBase'
import type { UserEvent } from './_ObserverBase'
import { DraggedShapes } from './DraggedShapes'
import { EdgeScroller } from './EdgeScroller'
import { type DragCloneItem, startItemDrag } from './libraryItem'

/** Moves fresh copies of the selected shapes; the shapes themselves stay. */
export class DragClones extends _DragBase {
  protected override readonly closePropertiesUIWhenActivated = true
  protected readonly scroller = new EdgeScroller(false)
  private dragged: DraggedShapes | null = null
  private additions: ShapeAdd[] = []

  startCloneDragAllSelected(target: ClickTarget): void {
    const agents = kavri.diagramManager.getSelectedAgents()
    const item = agents.length === 1 ? agents[0]!.getDragCloneItem(target.ptClick) : undefined
    if (item) {
      this.startCloneDragCustom(JSON.parse(item))
      return
    }
    const isCopied = (agent: ShapeAgent) => agent.supportsFullShapeEditorOps() && agent.isCloneable()
    // The copies take the selection. With that a cropping ends, and its picture can be copied, too.
    if (agents.some(isCopied)) kavri.diagramManager.shapesUnselectAll()
    this.addCopies(agents.filter(isCopied).map((agent) => agent.duplicate()))
    const positions = new Map(this.additions.map(({ idShape }) => [idShape, undefined]))
    this.dragged = new DraggedShapes(target.ptClick, positions, kavri.diagramManager.getSelectedShapesBbox())
  }

  /** A part of a shape is dragged like an item of the library. */
  startCloneDragCustom(item: DragCloneItem): void {
    startItemDrag(item)
  }

  private addCopies(copies: SVGElement[]): void {
    if (!copies.length) return
    const { diagramManager, transactor } = kavri
    transactor.transactionBegin()
    for (const copy of copies) {
      copy.id = diagramManager.getNextShapeId()
      diagramManager.shapeAddOrdered(copy)
      this.additions.push(new ShapeAdd({ idShape: copy.id, layerName: agentOf(copy).getParentLayerName() }))
      diagramManager.svgShapeSelectNoRefresh(copy)
    }
  }

  override onMouseMove(event: UserEvent): void {
    if (!this.dragged) return
    this.scroller.follow(event)
    const offset = this.dragged.offsetTo(event.kavriUserPt)
    if (!this.dragged.box.IsRectEmpty()) offset.constrainToCanvas(this.dragged.box)
    this.dragged.moveTo(offset)
  }

  override onMouseUp(event: UserEvent): void {
    if (!this.scroller.stop()) this.onMouseMove(event)
    this.finish()
    publish(Topic.shapeDragTerminated)
  }

  private finish(): void {
    const { dragged, additions } = this
    this.dragged = null
    this.additions = []
    if (!dragged) return
    if (dragged.hasMoved) dragged.place(true)
    if (additions.length) this.record(additions)
    publish(Topic.selectedShapesChanging)
    kavri.diagramManager.forceSelectionChange()
  }

  private record(additions: readonly ShapeAdd[]): void {
    const { diagramManager, transactor } = kavri
    transactor.transactionPost(TransactionType.shapeCloneDrag, additions)
    transactor.transactionEnd()
    for (const { idShape } of additions) {
      const copy = diagramManager.findById(idShape)
      if (!copy) continue
      agentOf(copy).onShapeAdd?.()
      agentOf(copy).notifyAdded()
    }
  }

  override deactivate(): void {
    super.deactivate()
    this.finish()
  }
}
