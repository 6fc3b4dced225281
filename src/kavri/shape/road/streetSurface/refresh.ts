import type { SurfaceFill } from '../../../streets/records'
import type { StreetLike } from '../../../streets/StreetLike'
import { id, layerName, role, type SurfaceType, svgAttr } from '../../../tenum'
import { UserSettings } from '../../../utility/UserSettings'
import { getComponent, getLayerName } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { kavri } from '../../engine'
import type { ShapeAgent } from '../../types'
import { StreetSurface } from '.'
import { createSurface } from './create'

type StreetAgent = ShapeAgent & StreetLike

/**
 * Brings the pavement under the streets of the layer up to date.
 * A surface appears with the first fill of its type and goes with the last.
 */
export function refreshStreetSurfaces(
  layer: SVGElement,
  surfaces: readonly StreetSurface[],
  streets: readonly StreetAgent[],
  fillsByType: ReadonlyMap<SurfaceType, readonly SurfaceFill[]>,
): void {
  for (const [type, fills] of fillsByType) {
    const ofType = streets.filter((street) => street.getSurfaceType() === type)
    const oldColor = ofType.map(takeOldColor).findLast(Boolean)
    const existing = surfaces.filter((surface) => surface.getSurfaceType() === type)
    if (fills.length) (existing[0] ?? addSurface(layer, type, oldColor)).setFillPaths(fills)
    else for (const surface of existing) surface.node.remove()
  }
}

const withoutInterior = new WeakSet<Element>()

/** Streets of old documents have their fill themselves. */
function takeOldColor({ node }: StreetAgent): string | null {
  if (!withoutInterior.has(node)) getComponent(node, role.interior)?.remove()
  withoutInterior.add(node)
  const color = node.getAttribute(svgAttr.fill)
  if (color !== null) node.removeAttribute(svgAttr.fill)
  return color
}

/** Its id is always the same: surfaces come and go when streets are undone. */
function addSurface(layer: SVGElement, type: SurfaceType, oldColor?: string | null): StreetSurface {
  const surface = createSurface(type, oldColor ?? UserSettings.getSetting(`streetFillColor_${type}`))
  surface.id = `${id.shapeRoot}${getLayerName(layer.id) ?? layerName.base}-${type}`
  kavri.diagramManager.shapeAddToLayerOrdered(surface, layer)
  return agentOf(surface, StreetSurface)
}
