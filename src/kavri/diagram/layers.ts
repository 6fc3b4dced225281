import { agentOf, hasAgent } from '../shape/agents'
import type { _LayerBase } from './_LayerBase'
import { Layer } from './Layer'

export const layerAgentOf = (layer: Element) => agentOf<_LayerBase>(layer)

/** The agent of a layer that takes shapes and can be the active one; nothing for any other element. */
export function asDrawingLayer(layer: Element | null | undefined): Layer | undefined {
  const agent = hasAgent(layer) ? agentOf<object>(layer) : undefined
  return agent instanceof Layer ? agent : undefined
}
