import type { GeomPoint } from './GeomPoint'

/** A place on a path and the direction of travel there, in degrees counter-clockwise from +x. */
export class GeomAlign {
  ptAlign: GeomPoint
  rotateDeg: number

  constructor({ ptAlign, rotateDeg = 0 }: { ptAlign: GeomPoint; rotateDeg?: number }) {
    this.ptAlign = ptAlign
    this.rotateDeg = rotateDeg
  }
}
