import { ShapeAdd } from '../command/ShapeAdd'
import { agentOf } from '../diagram/agents'
import { kavri } from '../kavri'
import type { ClickTarget } from '../shape/types'
import { Topic, TransactionType } from '../tenum'
import { publish } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import { _DragBase, constrainToCanvas, DragPath } from './_DragBase'
import type { UserEvent } from './_ObserverBase'
import { EdgeScroller } from './EdgeScroller'
import { type DragCloneItem, startItemDrag } from './libraryItem'

/** Moves fresh copies of the selected shapes; the shapes themselves stay. */
export class DragClones extends _DragBase {
  protected override readonly closePropertiesUIWhenActivated = true
  protected readonly scroller = new EdgeScroller(false)
  private path: DragPath | null = null
  private additions: ShapeAdd[] = []

  startCloneDragAllSelected(target: ClickTarget): void {
    const agents = kavri.diagramManager.getSelectedAgents()
    const item = agents.length === 1 ? agents[0]!.getDragCloneItem(target.ptClick) : undefined
    if (item) {
      this.startCloneDragCustom(JSON.parse(item))
      return
    }
    const copyable = agents.filter((agent) => agent.supportsFullShapeEditorOps() && agent.isCloneable())
    this.addCopies(copyable.map((agent) => agent.clone()).filter((copy) => copy != null))
    this.path = new DragPath(target, kavri.diagramManager.getSelectedShapesBbox())
  }

  /** A part of a shape is dragged like an item of the library. */
  startCloneDragCustom(item: DragCloneItem): void {
    startItemDrag(item)
  }

  private addCopies(copies: SVGElement[]): void {
    if (!copies.length) return
    const { diagramManager, transactor } = kavri
    diagramManager.shapesUnselectAll()
    transactor.transactionBegin()
    for (const copy of copies) {
      copy.id = diagramManager.getNextShapeId()
      diagramManager.shapeAddOrdered(copy)
      this.additions.push(new ShapeAdd({ idShape: copy.id, layerName: agentOf(copy).getParentLayerName() }))
      diagramManager.svgShapeSelectNoRefresh(copy)
    }
  }

  override onMouseMove(event: UserEvent): void {
    if (!this.path || !event.kavriUserPt) return
    this.scroller.follow(event)
    this.stepTo(event.kavriUserPt, false)
  }

  private stepTo(point: GeomPoint, isFinal: boolean): void {
    if (!this.path) return
    const agents = kavri.diagramManager.getSelectedAgents()
    const offset = constrainToCanvas(this.path.offsetTo(point), this.path.box)
    const step = this.path.advance(offset)
    for (const agent of agents) {
      agent.dragShape(step, offset, undefined, isFinal, agents.length > 1)
      agent.onShapeAdd?.()
    }
    publish(Topic.shapeDragContinuing)
  }

  override onMouseUp({ kavriUserPt }: UserEvent): void {
    const wasScrolling = this.scroller.stop()
    if (kavriUserPt && !wasScrolling) this.stepTo(kavriUserPt, true)
    this.finish()
    publish(Topic.shapeDragTerminated)
  }

  private finish(): void {
    const additions = this.additions
    this.path = null
    this.additions = []
    if (!additions.length) return
    const { diagramManager, transactor } = kavri
    transactor.transactionPost(TransactionType.shapeCloneDrag, additions)
    transactor.transactionEnd()
    for (const { idShape } of additions) {
      const copy = diagramManager.findById(idShape)
      if (copy) agentOf(copy).notifyAdded()
    }
    publish(Topic.selectedShapesChanging)
    diagramManager.forceSelectionChange()
  }

  override deactivate(): void {
    super.deactivate()
    this.finish()
  }
}
