import type { GeomPoint } from '../../utility/GeomPoint'
import { round, snapToAxis, toDegrees } from '../../utility/UtilityMath'
import { movedBy } from '../movedBy'

export type Corner = 'lt' | 'lb' | 'rb' | 'rt'
export type Side = 'ml' | 'mb' | 'mr' | 'mt'

/** Also the order of a rectangle's vertices and of its sides' middles. */
export const CORNERS: readonly Corner[] = ['lt', 'lb', 'rb', 'rt']
export const SIDES: readonly Side[] = ['ml', 'mb', 'mr', 'mt']

/** What a drag of a handle asks for. The aligned vertex stays where it was. */
export interface Resize {
  widthPreDrag: number
  heightPreDrag: number
  widthNew: number
  heightNew: number
  indexAlignVertex: number
  ptAlign: GeomPoint
}

/**
 * Keeps the proportions: the diagonal reaches from the fixed corner to the pointer. A shape without
 * width has none, and gets no finite size.
 */
export function resizeByCorner(vertices: GeomPoint[], corner: Corner, dx: number, dy: number): Resize {
  const dragged = CORNERS.indexOf(corner)
  const fixed = (dragged + 2) % 4
  const { width, height } = sizeOf(vertices)
  const aspect = width / height
  const diagonal = vertices[fixed].distance(movedBy(vertices[dragged], dx, dy))
  const widthNew = diagonal * Math.sqrt(1 / (1 + 1 / aspect ** 2))
  return result(vertices, widthNew, widthNew / aspect, fixed)
}

/** Changes one dimension to the distance of the pointer from the middle of the opposite side. */
export function resizeBySide(vertices: GeomPoint[], side: Side, dx: number, dy: number): Resize {
  const dragged = SIDES.indexOf(side)
  const middles = vertices.map((vertex, i) => vertex.MidPoint(vertices[(i + 1) % 4]))
  const distance = middles[(dragged + 2) % 4].distance(movedBy(middles[dragged], dx, dy))
  const { width, height } = sizeOf(vertices)
  const fixed = (dragged + 2) % 4
  return side === 'ml' || side === 'mr'
    ? result(vertices, distance, height, fixed)
    : result(vertices, width, distance, fixed)
}

function result(vertices: GeomPoint[], widthNew: number, heightNew: number, fixed: number): Resize {
  const { width, height } = sizeOf(vertices)
  return {
    widthPreDrag: width,
    heightPreDrag: height,
    widthNew,
    heightNew,
    indexAlignVertex: fixed,
    ptAlign: vertices[fixed].clone(),
  }
}

function sizeOf([topLeft, bottomLeft, , topRight]: GeomPoint[]): { width: number; height: number } {
  return { width: topLeft.distance(topRight), height: topLeft.distance(bottomLeft) }
}

/** Degrees, to one decimal, by which a handle dragged from `from` to `to` turns its shape about the centre. */
export function turnByDrag(center: GeomPoint, from: GeomPoint, to: GeomPoint): number {
  return round(toDegrees(center.AngleFromHorizontal(to) - center.AngleFromHorizontal(from)), 1)
}

/** What is missing to the axis that the rotation is close to. */
export function turnToAxis(rotation: number): number {
  return snapToAxis(rotation) - rotation
}
