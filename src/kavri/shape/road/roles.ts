import type { SurfaceType } from '../../tenum'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import { finder } from '../roles'
import type { StreetShape } from './common'
import type { Crosswalk } from './crosswalk'
import type { Street } from './street'
import type { StreetDropTarget } from './streetDropTarget'

/** What streets ask of the layer that they are in. */
export interface StreetLayer {
  getStreetByKey(key: number): SVGElement | null
  getStreetsBySurfaceType(type: SurfaceType): SVGElement[]
  getStreetsAtPoint(point: GeomPoint): SVGElement[]
  getStreetLikeShapesAtPoint(point: GeomPoint): SVGElement[]
  getTransitionsForStreet(key: number): SVGElement[]
  getCurbReturnsForStreet(key: number): SVGElement[]
  getMedianEndcapsForStreet(key: number): SVGElement[]
  getStreetSurfaces(): SVGElement[]
  getCrosswalks(): SVGElement[]
  showSnapHighlight(isShown: boolean, point?: PointLike): void
}
export const asStreetLayer = finder<StreetLayer>('getStreetByKey')

/** Shapes that are not in the document, or in a group, have none. */
export const layerOf = (shape: Element): StreetLayer | undefined => asStreetLayer(shape.parentElement)

export const asStreet = finder<Street>('splitStreet')
export const asStreetOrTransition = finder<StreetShape>('onOverpassToggle')
export const asCrosswalk = finder<Crosswalk>('snapToStreet')
/** It lies over the streets of a surface, and is hit in their place. */
export const asStreetCover = finder<StreetDropTarget>('getStreetsAtPoint')
