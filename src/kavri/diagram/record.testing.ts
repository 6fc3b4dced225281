import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { TransactionType } from '../tenum'

/** For tests: changes the shape as a drag does. The change comes first, its record at the end. */
export function record(shape: SVGElement, change: () => void): void {
  const agent = agentOf(shape)
  const copies = new Map([[shape.id, agent.cloneShape()]])
  const states = new Map([[shape.id, agent.getState()]])
  change()
  kavri.transactor.shapesTransform(copies, states, TransactionType.shapeDrag)
}
