import { agentOf } from '../diagram/agents'
import { kavri } from '../kavri'
import type { _PosnBase } from '../position/_PosnBase'
import type { ClickTarget } from '../shape/types'
import { Topic, TransactionType, transformType } from '../tenum'
import { publish } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomSize } from '../utility/GeomSize'
import { _DragBase, constrainToCanvas, DragPath } from './_DragBase'
import type { UserEvent } from './_ObserverBase'
import { EdgeScroller } from './EdgeScroller'

/** A shape as it was before the drag. */
interface Before {
  position: _PosnBase | undefined
  state: unknown
  copy: SVGElement
}

/** Moves the selected shapes, and what goes with them. */
export class DragExisting extends _DragBase {
  protected override readonly closePropertiesUIWhenActivated = true
  protected readonly scroller = new EdgeScroller(false)
  private path: DragPath | null = null
  private readonly before = new Map<string, Before>()

  startDragAllSelected(target: ClickTarget): void {
    const shapes = this.startTransforms(target)
    for (const shape of shapes) {
      const agent = agentOf(shape)
      if (!agent.supportsFullShapeEditorOps()) continue
      agent.notifyDragStart(target)
      const copy = agent.cloneShape()
      this.before.set(shape.id, { position: agent.getPosition(), state: agent.getState(), copy })
      agent.dragHandlesHide()
    }
    this.path = new DragPath(target, kavri.diagramManager.getShapesBBox(shapes))
  }

  /** The selected shapes and those that they take along. */
  private startTransforms(target: ClickTarget): SVGElement[] {
    const shapes = new Set<SVGElement>()
    for (const shape of kavri.diagramManager.getSelectedShapes()) {
      shapes.add(shape)
      agentOf(shape).notifyMultiSelect()
      const others = agentOf(shape).startTransform(transformType.dragShape, target)
      for (const other of others ?? []) shapes.add(other)
    }
    return [...shapes]
  }

  override onMouseMove(event: UserEvent): void {
    if (!this.path || !event.kavriUserPt) return
    this.scroller.follow(event)
    this.stepTo(event.kavriUserPt, false)
  }

  private stepTo(point: GeomPoint, isFinal: boolean): void {
    const moving = [...this.before].flatMap(([idShape, { position }]) => {
      const shape = kavri.diagramManager.findById(idShape)
      return shape ? { agent: agentOf(shape), position } : []
    })
    const offset = this.allowedOffset(point, moving.length === 1 ? moving[0]!.agent : undefined)
    if (!this.path || !offset) return
    const step = this.path.advance(offset)
    for (const { agent, position } of moving) {
      agent.dragShape(step, offset, position, isFinal, moving.length > 1)
    }
    publish(Topic.shapeDragContinuing)
  }

  /** A single shape may know better where it can go; it answers nothing to stay. */
  private allowedOffset(point: GeomPoint, single?: ReturnType<typeof agentOf>): GeomSize | undefined {
    const { path } = this
    if (!path) return undefined
    const offset = path.offsetTo(point)
    if (!single || path.box.IsRectEmpty()) return constrainToCanvas(offset, path.box)
    return single.getCanvasConstrainedOffset(offset, path.box)
  }

  /** A release while the view scrolls leaves the shapes where the last step has put them. */
  override onMouseUp({ kavriUserPt }: UserEvent): void {
    const wasScrolling = this.scroller.stop()
    if (this.path && kavriUserPt && !wasScrolling) this.stepTo(kavriUserPt, true)
    this.finish()
    publish(Topic.shapeDragTerminated)
  }

  /** What was dragged so far is one undo step. */
  private finish(): void {
    if (!this.path) return
    const { hasMoved } = this.path
    const before = [...this.before]
    this.path = null
    this.before.clear()
    const { diagramManager, transactor } = kavri
    if (hasMoved) {
      const copies = new Map(before.map(([idShape, { copy }]) => [idShape, copy]))
      const states = new Map(before.map(([idShape, { state }]) => [idShape, state]))
      transactor.shapesTransform(copies, states, TransactionType.shapeDrag)
    }
    for (const [idShape] of before) {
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
