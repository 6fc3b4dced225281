import { agentOf, hasAgent } from '../shape/agents'
import { _LayerBase } from './_LayerBase'
import { Layer } from './Layer'

export const layerAgentOf = (layer: Element) => agentOf(layer, _LayerBase)

/** The agent of a layer that takes shapes and can be the active one; nothing for any other element. */
export function asDrawingLayer(layer: Element | null | undefined): Layer | undefined {
  const agent: unknown = hasAgent(layer) ? agentOf(layer) : undefined
  return agent instanceof Layer ? agent : undefined
}
