import { agentOf, type ShapeAgent } from '../diagram/agents'

/** Puts a copy of the kept element in the shape's place and answers the copy's agent. */
export function replaceShape(shape: SVGElement, kept: SVGElement, state: unknown): ShapeAgent {
  const copy = kept.cloneNode(true) as SVGElement
  shape.replaceWith(copy)
  const agent = agentOf(copy)
  if (state) agent.setState(state)
  return agent
}
