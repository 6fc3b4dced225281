import { kavri } from '../../../kavri'
import type { SurfaceFill } from '../../../streets/records'
import type { StreetLike } from '../../../streets/StreetLike'
import {
  agentName,
  id,
  kvrAttr,
  layerName,
  role,
  type SurfaceType,
  surfaceType,
  svgAttr,
} from '../../../tenum'
import { UserSettings } from '../../../utility/UserSettings'
import { childrenWith, getComponent, getLayerName } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import type { ShapeAgent } from '../../types'
import type { StreetSurface } from '.'
import { createSurface } from './create'

type StreetAgent = ShapeAgent & StreetLike

/** The shapes of the layer of these kinds, the first kind first. */
function find<Agent extends object>(layer: SVGElement, ...names: string[]): Agent[] {
  const shapes = names.flatMap((name) => childrenWith(layer, kvrAttr.agent, name))
  return shapes.map((shape) => agentOf<Agent>(shape))
}

export function findStreetLikes<Agent extends StreetLike = StreetAgent>(layer: SVGElement): Agent[] {
  return find(layer, agentName.street, agentName.streetTransition)
}

/**
 * Brings the pavement under the streets of the layer up to date. `joints` are the fills between streets.
 * A surface appears with the first fill of its type and goes with the last.
 */
export function refreshStreetSurfaces(
  layer: SVGElement,
  joints: Partial<Record<SurfaceType, readonly SurfaceFill[]>> = {},
): void {
  const streets = findStreetLikes(layer)
  const surfaces = find<StreetSurface>(layer, agentName.streetSurface)
  for (const type of Object.values(surfaceType)) {
    const ofType = streets.filter((street) => street.getSurfaceType() === type)
    const oldColor = ofType.map(takeOldColor).findLast(Boolean)
    const fills = [...ofType.flatMap(fillOf), ...(joints[type] ?? [])]
    const existing = surfaces.filter((surface) => surface.getSurfaceType() === type)
    if (fills.length) (existing[0] ?? addSurface(layer, type, oldColor)).setFillPaths(fills)
    else for (const surface of existing) surface.node.remove()
  }
}

function fillOf(street: StreetAgent): SurfaceFill[] {
  const pathData = street.getFillPathData()
  return pathData ? [{ key: street.getKey(), role: role.fill.street, pathData }] : []
}

/** Streets of old documents have their fill themselves. */
function takeOldColor({ node }: StreetAgent): string | null {
  getComponent(node, role.interior)?.remove()
  const color = node.getAttribute(svgAttr.fill)
  node.removeAttribute(svgAttr.fill)
  return color
}

/** Its id is always the same: surfaces come and go when streets are undone. */
function addSurface(layer: SVGElement, type: SurfaceType, oldColor?: string | null): StreetSurface {
  const surface = createSurface(type, oldColor ?? UserSettings.getSetting(`streetFillColor_${type}`))
  surface.id = `${id.shapeRoot}${getLayerName(layer.id) ?? layerName.base}-${type}`
  kavri.diagramManager.shapeAddToLayerOrdered(surface, layer)
  return agentOf(surface)
}
