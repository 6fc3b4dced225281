import type { _CommandBase } from '../command/_CommandBase'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { _DrawBase } from './_DrawBase'
import type { UserEvent } from './_ObserverBase'

/** Goes on drawing an existing shape. */
export class DrawResume extends _DrawBase {
  private shapeClone: SVGElement | null = null

  override startup(shapeKey: string, shape: SVGElement, event: UserEvent): void {
    super.startup(shapeKey, shape, event)
    const agent = agentOf(shape)
    this.shapeClone = agent.cloneShape()
    this.follow(agent.drawResume(event))
  }

  protected complete(): void {
    const shape = this.drawShape!
    const commands = agentOf(shape).drawResumeComplete(this.shapeClone!)
    if (commands?.length) kavri.transactor.shapeDrawResumeComplete(commands as _CommandBase[])
    publish(Topic.shapeSelectById, shape.id)
  }

  protected takeBack(): void {
    agentOf(this.drawShape!).drawResumeCancel(this.shapeClone!)
  }

  protected getStandIn(): ChildNode {
    return this.shapeClone!.cloneNode(true) as SVGElement
  }
}
