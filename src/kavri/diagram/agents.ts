import { agentImplements, hasAgent, agentOf as shapeAgentOf } from '../shape/agents'
import type { ShapeAgent as AnyShape } from '../shape/types'
import type { SurfaceType } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import type { _LayerBase } from './_LayerBase'
import type { Layer } from './Layer'

/** Operations that only some kinds of shapes have. */
interface Special {
  adjustTextSize(factor: number): void
  applyVisibilityForView(key: number): void
  // Views
  getKey(): number
  isActive(): boolean
  getViewState(): ViewState
  // Streets and what belongs to them
  axis: SVGElement
  getSurfaceType(): SurfaceType
  isPointInShape(point: GeomPoint): boolean
  isConnectedToStreet(streetKey: number): boolean
}

/** What a view says about itself; lengths in inches, y up. */
export interface ViewState {
  key: number
  viewRect: { top: number; left: number; width: number; height: number; right: number; bottom: number }
  name: string
  description: string
  isPrimary: boolean
  isExcluded: boolean
  isActive: boolean
  suppressMap: boolean
}

export type ShapeAgent = AnyShape & Partial<Special>

export const agentOf = (shape: Element) => shapeAgentOf<ShapeAgent>(shape)

/** Only drawing layers take shapes and can be active. */
export type LayerAgent = _LayerBase & Partial<Layer> & { setActiveView?(key: unknown): void }

export const layerAgentOf = (layer: Element) => shapeAgentOf<LayerAgent>(layer)

/** The shapes of a layer, the lowest first. */
export function shapesIn(layer: Element): SVGElement[] {
  return Array.from(layer.children).filter(hasAgent)
}

export { agentImplements, hasAgent }
