import { agentOf } from '../shape/agents'
import type { ShapeAgent } from '../shape/types'
import { operationOf } from './ShapeChange'
import { ShapeChangeAttribute } from './ShapeChangeAttribute'

/** Sets an attribute of the selected part of a shape, as of one stripe of a street. */
export class ShapeChangeComponentAttribute extends ShapeChangeAttribute {
  constructor(options: ConstructorParameters<typeof ShapeChangeAttribute>[0]) {
    super(options)
    this.action = 'setSelectedComponentAttribute'
    this.args = [options.attributeName, options.value]
  }

  /** The shape decides by itself what its part takes: by answering false it refuses. */
  override execute(): boolean {
    const shape = this.getShape()
    if (!shape) return false
    const agent: ShapeAgent = agentOf(shape)
    this.save(agent)
    const answer = operationOf(agent, 'setSelectedComponentAttribute')?.apply(agent, this.args as never[])
    agent.saveMetadata()
    return answer !== false
  }
}
