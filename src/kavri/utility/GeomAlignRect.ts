import type { GeomPoint } from './GeomPoint'
import type { GeomRect } from './GeomRect'
import type { AffineMatrix } from './Matrix'

interface Fields {
  rAlign: GeomRect
  rotateDeg?: number
  alignHorz?: 'left' | 'center' | 'right'
  alignVert?: 'top' | 'center' | 'bottom'
  matrix?: AffineMatrix | null
}

/** A rectangle turned about its centre, and how text is aligned in it. */
export class GeomAlignRect {
  rAlign: GeomRect
  rotateDeg: number
  alignHorz: NonNullable<Fields['alignHorz']>
  alignVert: NonNullable<Fields['alignVert']>
  /** When present, text takes this transform instead of the rotation. */
  matrix: AffineMatrix | null

  constructor(fields: Fields) {
    this.rAlign = fields.rAlign
    this.rotateDeg = fields.rotateDeg ?? 0
    this.alignHorz = fields.alignHorz ?? 'center'
    this.alignVert = fields.alignVert ?? 'center'
    this.matrix = fields.matrix ?? null
  }

  /** Top-left, bottom-left, bottom-right, top-right. */
  getPolygonVertices(): GeomPoint[] {
    const vertices = this.rAlign.getVertices()
    const center = this.rAlign.Center()
    if (this.rotateDeg) for (const vertex of vertices) vertex.rotateDeg(this.rotateDeg, center)
    return vertices
  }

  isPointInside(point: GeomPoint): boolean {
    const level = point.clone()
    if (this.rotateDeg) level.rotateDeg(-this.rotateDeg, this.rAlign.Center())
    return this.rAlign.IsPtInside(level)
  }
}
