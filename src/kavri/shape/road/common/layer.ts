import type { SurfaceType } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import type { ShapeAgent, ShapeCommand } from '../../types'

/** What streets ask of the layer that they are in. */
export interface StreetLayer {
  getCurbReturnsForStreet(key: number): SVGElement[]
  getMedianEndcapsForStreet(key: number): SVGElement[]
  getStreetByKey(key: number): SVGElement | null
  getStreetsBySurfaceType(type: SurfaceType): SVGElement[]
  getStreetLikeShapesAtPoint(point: GeomPoint): SVGElement[]
  getCrosswalks(): SVGElement[]
}

/** What streets ask of the curb returns that join them. */
export interface CurbReturnAgent extends ShapeAgent {
  show(isShown: boolean): void
  getConnectedStreetKeys(): number[]
  /** The command that takes the street over or under the others here, not executed yet. */
  generateOverpassCommand(streetKey: number, isOverpass: boolean): ShapeCommand & { execute(): boolean }
}

/** Shapes that are not in the document, or in a group, have none. */
export function layerOf(shape: SVGElement): StreetLayer | undefined {
  const layer = shape.parentElement && agentOf<Partial<StreetLayer>>(shape.parentElement)
  return layer?.getCurbReturnsForStreet ? (layer as StreetLayer) : undefined
}
