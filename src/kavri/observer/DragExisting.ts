import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { ClickTarget } from '../shape/types'
import { Topic, TransactionType, transformType } from '../tenum'
import { publish, subscribe } from '../topic'
import { _DragBase } from './_DragBase'
import type { UserEvent } from './_ObserverBase'
import { DraggedShapes } from './DraggedShapes'
import { EdgeScroller } from './EdgeScroller'

/** Moves the selected shapes, and what goes with them. */
export class DragExisting extends _DragBase {
  protected override readonly closePropertiesUIWhenActivated = true
  protected readonly scroller = new EdgeScroller(false)
  private dragged: DraggedShapes | null = null
  /** The shapes as they were before the drag. */
  private copies = new Map<string, SVGElement>()
  private states = new Map<string, unknown>()

  constructor() {
    super()
    // A look brings the handles back, and they wouldn't follow.
    subscribe(Topic.zoomPan, (_isZoomed, _isPanned, refreshesHandles) => {
      if (this.dragged && refreshesHandles) kavri.diagramManager.dragHandlesDeleteAll()
    })
  }

  startDragAllSelected(target: ClickTarget): void {
    const shapes = startTransforms(target)
    const agents = shapes.map((shape) => agentOf(shape)).filter((agent) => agent.supportsFullShapeEditorOps())
    for (const agent of agents) {
      agent.notifyDragStart(target)
      agent.dragHandlesHide()
    }
    this.copies = new Map(agents.map((agent) => [agent.getId(), agent.cloneShape()]))
    this.states = new Map(agents.map((agent) => [agent.getId(), agent.getState()]))
    const positions = new Map(agents.map((agent) => [agent.getId(), agent.getPosition()]))
    this.dragged = new DraggedShapes(target.ptClick, positions, kavri.diagramManager.getShapesBBox(shapes))
  }

  override onMouseMove(event: UserEvent): void {
    if (!this.dragged) return
    this.scroller.follow(event)
    const offset = this.dragged.allowedOffsetTo(event.kavriUserPt)
    if (offset) this.dragged.moveTo(offset)
  }

  /** A release while the view scrolls leaves the shapes where the last step has put them. */
  override onMouseUp(event: UserEvent): void {
    if (!this.scroller.stop()) this.onMouseMove(event)
    this.finish()
    publish(Topic.shapeDragTerminated)
  }

  /** What was dragged so far is one undo step, unless it has changed nothing. */
  private finish(): void {
    const { dragged, copies, states } = this
    this.dragged = null
    if (!dragged) return
    const { diagramManager, transactor } = kavri
    if (dragged.hasMoved) {
      dragged.place(true)
      if ([...copies].some(hasChanged)) transactor.shapesTransform(copies, states, TransactionType.shapeDrag)
    }
    for (const idShape of copies.keys()) {
      const shape = diagramManager.findById(idShape)
      if (shape) agentOf(shape).onShapeMove?.()
    }
    for (const agent of diagramManager.getSelectedAgents()) agent.endTransform()
    publish(Topic.selectedShapesChanging)
  }

  override deactivate(): void {
    super.deactivate()
    this.finish()
  }
}

function hasChanged([idShape, copy]: [string, SVGElement]): boolean {
  const shape = kavri.diagramManager.findById(idShape)
  return !shape || !agentOf(shape).cloneShape().isEqualNode(copy)
}

/** The selected shapes and those that they take along. */
function startTransforms(target: ClickTarget): SVGElement[] {
  const shapes = new Set<SVGElement>()
  for (const shape of kavri.diagramManager.getSelectedShapes()) {
    shapes.add(shape)
    agentOf(shape).notifyMultiSelect()
    const others = agentOf(shape).startTransform(transformType.dragShape, target)
    for (const other of others ?? []) shapes.add(other)
  }
  return [...shapes]
}
