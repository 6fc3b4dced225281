import type { AttachmentType } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'

/** Each answers a shape that is not in the document yet. */
interface ShapeMakers {
  /** A symbol with these drawings as its parts. */
  createArticulatingShape(parts: readonly SVGElement[], box: GeomRect): SVGElement
  createAttachmentShape(type: AttachmentType): SVGElement
  createTriangulationNetwork(): SVGElement
  createViewShape(bottomLeft: GeomPoint, topRight: GeomPoint): SVGElement
}

/** Symbols, measurements and views enter their makers here. What needs a missing one is disabled. */
export const shapeMakers: Partial<ShapeMakers> = {}
