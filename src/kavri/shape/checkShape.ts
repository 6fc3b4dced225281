import { agentOf, reportFailure, treatAsDamaged } from './agents'

/** A shape from a file that fails to say what it looks like would make every selection fail. */
export function checkShape(shape: Element): void {
  try {
    const agent = agentOf(shape)
    agent.getBoundingBox()
    agent.getPosition()
    agent.getSelectionMarksShape()
    agent.getDragHandleDefs()
  } catch (error) {
    reportFailure(error)
    treatAsDamaged(shape)
  }
}
