import type { GeomPoint } from '../utility/GeomPoint'

/** Each answers a shape that is not in the document yet. */
interface ShapeMakers {
  createTriangulationNetwork(): SVGElement
  createViewShape(bottomLeft: GeomPoint, topRight: GeomPoint): SVGElement
}

/** Symbols, measurements and views enter their makers here. What needs a missing one is disabled. */
export const shapeMakers: Partial<ShapeMakers> = {}
