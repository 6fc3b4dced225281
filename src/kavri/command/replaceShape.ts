import { agentOf, type ShapeAgent } from '../diagram/agents'

/** Puts a copy of the kept element in the shape's place and answers the copy's agent. */
export function replaceShape(shape: SVGElement, kept: SVGElement, state: unknown): ShapeAgent {
  const copy = kept.cloneNode(true) as SVGElement
  // The map layer takes part in edits like a shape; as a layer it listens to messages.
  agentOf(shape).disconnect?.()
  shape.replaceWith(copy)
  const agent = agentOf(copy)
  agent.connect?.()
  if (state) agent.setState(state)
  return agent
}
