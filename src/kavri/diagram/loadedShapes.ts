import { agentOf, reportFailure, treatAsDamaged } from '../shape/agents'
import type { ShapeAgent } from '../shape/types'

/** Asking thousands of shapes for their handles would take a good part of the time that a load takes. */
const neverSelected = new WeakSet<Element>()

/** Starts a shape that came from a file. One that can't say where it lies becomes a plain one. */
export function startLoadedShape(shape: SVGElement): void {
  neverSelected.add(shape)
  check(shape, (agent) => agent.getBoundingBox())
}

/** One that fails to say what it looks like when selected would make every selection fail. */
export function checkBeforeSelecting(shape: SVGElement): void {
  if (!neverSelected.delete(shape)) return
  check(shape, (agent) => [agent.getPosition(), agent.getSelectionMarksShape(), agent.getDragHandleDefs()])
}

function check(shape: SVGElement, ask: (agent: ShapeAgent) => unknown): void {
  try {
    ask(agentOf(shape))
  } catch (error) {
    reportFailure(error)
    treatAsDamaged(shape)
  }
}
