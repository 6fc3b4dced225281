import { agentOf } from '../shape/agents'
import type { GeomPoint } from '../utility/GeomPoint'

interface StreetCover {
  getStreetsAtPoint?(point: GeomPoint): SVGElement[]
}

/** The streets at the point, selected ones first, where the shape is the cover that lies over streets. */
export function streetsAt(shape: Element, point: GeomPoint): SVGElement[] {
  return agentOf<StreetCover>(shape).getStreetsAtPoint?.(point) ?? []
}
