import { asStreetCover } from '../shape/road/roles'
import type { GeomPoint } from '../utility/GeomPoint'

/** The streets at the point, selected ones first, where the shape is the cover that lies over streets. */
export function streetsAt(shape: Element, point: GeomPoint): SVGElement[] {
  return asStreetCover(shape)?.getStreetsAtPoint(point) ?? []
}
