import type { GeomPoint } from '../utility/GeomPoint'

/** What the measurement and view shapes do for their layers. */
export interface MeasurementHooks {
  /** An empty network, not in the document yet. */
  createTriangulationNetwork(): SVGElement | null
  createViewShape(bottomLeft: GeomPoint, topRight: GeomPoint): SVGElement | null
}

export const measurementHooks: MeasurementHooks = {
  createTriangulationNetwork: () => null,
  createViewShape: () => null,
}

export function registerMeasurementHooks(hooks: Partial<MeasurementHooks>): void {
  Object.assign(measurementHooks, hooks)
}
