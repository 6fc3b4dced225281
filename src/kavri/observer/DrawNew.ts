import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { shapeFactory } from '../shape/ShapeFactory'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { _DrawBase } from './_DrawBase'
import type { UserEvent } from './_ObserverBase'

/** Draws a new shape. It is one undo step, or leaves no trace. */
export class DrawNew extends _DrawBase {
  override startup(shapeKey: string, shape: SVGElement, event: UserEvent): void {
    super.startup(shapeKey, shape, event)
    agentOf(shape).drawStart(event.kavriUserPt)
    kavri.transactor.shapeDrawStart(shape)
    shapeFactory[shapeKey]?.postCreateShape?.(shape)
  }

  protected complete(): void {
    const shape = this.drawShape!
    const agent = agentOf(shape)
    publish(Topic.shapeUnselectAll)
    if (agent.mustSelectAfterDraw()) publish(Topic.shapeSelectById, shape.id)
    agent.drawComplete()
    kavri.transactor.shapeDrawComplete(shape, this.ptDrawStart!)
  }

  protected takeBack(): void {
    kavri.transactor.shapeDrawCancel(this.drawShape!.id)
  }

  protected getStandIn(): ChildNode {
    return new Text()
  }
}
