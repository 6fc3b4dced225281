import type { Transaction } from '../command/Transaction'
import { createStreetShapeWithAxis } from '../shape/street/create'
import { createStreetDropTarget } from '../shape/streetDropTarget/create'
import { createStreetSurface } from '../shape/streetSurface/create'
import type { SurfaceType } from '../tenum'
import { joinStreets } from './streets'

/** What the street model and the engine that joins streets do for a layer. */
export interface StreetHooks {
  /** Joins the streets of the layer; the transaction learns which curb returns come and go. */
  recompute(layer: SVGElement, transaction: Transaction): void
  /** One surface under the streets, which gives it their fills; null when they have none. */
  createStreetSurface(streets: readonly SVGElement[]): SVGElement | null
  /** What lies over a surface and takes pointer input and drops; null for a surface without fills. */
  createStreetDropTarget(surface: SVGElement): SVGElement | null
  /** A street along the path, not in the document yet. */
  createStreetShapeWithAxis(axis: SVGElement, surface: SurfaceType): SVGElement | null
}

export const streetHooks: StreetHooks = {
  recompute: joinStreets,
  createStreetSurface,
  createStreetDropTarget,
  createStreetShapeWithAxis,
}

export function registerStreetHooks(hooks: Partial<StreetHooks>): void {
  Object.assign(streetHooks, hooks)
}
