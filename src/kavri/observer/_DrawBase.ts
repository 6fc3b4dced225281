import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { isNearOnScreen } from '../shape/snapping'
import type { ShapeAgent } from '../shape/types'
import { type DrawResult, DrawStatus, Topic } from '../tenum'
import { publish, subscribe } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import { _ObserverBase, setCursor, type UserEvent } from './_ObserverBase'

/** A shape is being drawn: it gets every event, and answers whether it is complete. */
export abstract class _DrawBase extends _ObserverBase {
  shapeKey: string | null = null
  protected drawShape: SVGElement | null = null
  protected ptDrawStart: GeomPoint | null = null
  /** Where the pointer has set the last corner, which may have snapped away from there. */
  private ptPressed?: GeomPoint
  private isCompleting = false

  constructor() {
    super()
    subscribe(Topic.drawCancel, () => this.cancel())
    subscribe(Topic.drawUndo, () => this.takeBackLast((agent) => agent.drawUndo()))
    subscribe(Topic.zoomPan, (isZoomed, isPanned) => this.getAgent()?.drawOnZoomPan(isZoomed, isPanned))
  }

  protected abstract complete(): void
  protected abstract takeBack(): void
  /** What the diagram has in place of the shape without the drawing. */
  protected abstract getStandIn(): ChildNode

  startup(shapeKey: string, shape: SVGElement, event: UserEvent): void {
    const { kavriUserPt } = event
    this.shapeKey = shapeKey
    this.drawShape = shape
    this.ptDrawStart = kavriUserPt
    this.ptPressed = placeOf(event)
    kavri.diagramManager.constrainPtToCanvasLimits(kavriUserPt)
  }

  private getAgent(): ShapeAgent | undefined {
    return this.drawShape ? agentOf(this.drawShape) : undefined
  }

  override onMouseDown(event: UserEvent): void {
    const place = placeOf(event)
    const isRepeated = isNearOnScreen(place, this.ptPressed)
    this.ptPressed = place
    this.tell(event, (agent, drawing) => agent.drawOnMouseDown(Object.assign(drawing, { isRepeated })))
  }
  override onMouseMove(event: UserEvent): void {
    this.tell(event, (agent, drawing) => agent.drawOnMouseMove(this.ptDrawStart!, drawing))
  }
  override onMouseUp(event: UserEvent): void {
    // Whoever has drawn on by hand since the press has left its corner.
    if (!isNearOnScreen(placeOf(event), this.ptPressed)) this.ptPressed = undefined
    this.tell(event, (agent, drawing) => agent.drawOnMouseUp(this.ptDrawStart!, drawing))
  }

  private tell(event: UserEvent, draw: (agent: ShapeAgent, event: UserEvent) => DrawResult): void {
    const agent = this.getAgent()
    if (!agent) return
    kavri.diagramManager.constrainPtToCanvasLimits(event.kavriUserPt)
    this.follow(draw(agent, event))
  }

  protected follow(status: DrawResult | undefined): void {
    if (status === DrawStatus.COMPLETE) this._drawTerminateComplete()
    if (status === DrawStatus.CANCEL) this.cancel()
  }

  drawDelete(): void {
    this.takeBackLast((agent) => agent.drawDelete())
  }

  /** Whoever then presses where it was sets it anew. */
  private takeBackLast(takeBack: (agent: ShapeAgent) => DrawResult): void {
    const agent = this.getAgent()
    if (!agent) return
    this.ptPressed = undefined
    this.follow(takeBack(agent))
  }

  onArrowKey(dx: number, dy: number): void {
    this.getAgent()?.drawOnNudge?.(Math.sign(dx), Math.sign(dy))
  }

  _drawTerminateComplete(): void {
    if (!this.drawShape || this.isCompleting) return
    this.isCompleting = true
    try {
      this.complete()
    } finally {
      this.isCompleting = false
    }
    this.end()
  }

  /** Completes the drawing with the segments that are finished. Without any it goes on, and the answer is false. */
  settle(): boolean {
    if (this.isCompleting || !this.getAgent()?.drawFinish()) return false
    this._drawTerminateComplete()
    return true
  }

  /** Shows the diagram for a moment as it is without the drawing, which may end meanwhile. */
  setAside(look: () => void): void {
    const shape = this.drawShape
    if (!shape || this.isCompleting) {
      look()
      return
    }
    const standIn = this.getStandIn()
    shape.replaceWith(standIn)
    try {
      look()
    } finally {
      if (this.drawShape === shape) standIn.replaceWith(shape)
      else if (standIn instanceof Text) standIn.remove()
    }
  }

  cancel(): void {
    if (!this.drawShape) return
    this.takeBack()
    this.end()
  }

  private end(): void {
    const shapeKey = this.shapeKey
    if (this.getAgent()?.supportsMeasurementPointSnap()) kavri.diagramManager.touchEnd()
    this.shapeKey = this.drawShape = this.ptDrawStart = null
    setCursor()
    publish(Topic.drawEnd, `draw_${shapeKey}`)
    publish(Topic.terminateDraw)
  }

  /** Whoever leaves a drawing keeps what is finished of it. */
  override deactivate(): void {
    if (!this.isCompleting && !this.settle()) this.cancel()
  }
}

/** Where the pointer is: the event's own point may have snapped away. */
function placeOf({ clientX: x, clientY: y }: UserEvent): GeomPoint {
  return kavri.diagramManager.clientPtToUserPt({ x, y })
}
