import { agentOf } from '../shape/agents'
import { finder } from '../shape/roles'
import type { LayerAgent, ShapeAgent } from '../shape/types'
import { cloneWhole } from '../utility/UtilitySerialize'

/** The map layer takes part in edits like a shape; as a layer it listens to messages. */
const asListener = finder<LayerAgent>('disconnect')

/** Puts a copy of the kept element in the shape's place and answers the copy's agent. */
export function replaceShape(shape: SVGElement, kept: SVGElement, state: unknown): ShapeAgent {
  const copy = cloneWhole(kept, shape)
  asListener(shape)?.disconnect()
  shape.replaceWith(copy)
  const agent = agentOf(copy)
  asListener(copy)?.connect()
  if (state) agent.setState(state)
  return agent
}
