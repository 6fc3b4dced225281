/*
 * Builds the group that holds pavement, either empty or filled from the interiors that streets
 * carry inside themselves. createStreetSurface takes those interiors out of their streets and
 * hands their outlines to setFillPaths, so a second call on the same streets finds nothing and
 * returns null.
 */
import type { SurfaceFill } from '../../../streets/records'
import { agentName, kvrMeta, role, type SurfaceType, svgAttr } from '../../../tenum'
import { createSvgElement, getComponent, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { asStreetOrTransition } from '../roles'
import { StreetSurface } from '.'

export function createSurface(surface: SurfaceType, color: string | undefined): SVGElement {
  const shape = createSvgElement('g', null, agentName.streetSurface)
  setShapeStrokeNone(shape)
  const agent = agentOf(shape, StreetSurface)
  agent.setFillColor(color)
  // Without this the surface would read its type as paved, and its place in the layer follows from
  // the type.
  agent.setMetadata(kvrMeta.surfaceType, surface)
  return shape
}

/** For old documents, whose streets have their fills inside. They lose them to the new surface. */
export function createStreetSurface(streets: readonly SVGElement[]): SVGElement | null {
  const interiors = streets.flatMap((street) => {
    const [agent, interior] = [asStreetOrTransition(street), getComponent(street, role.interior)]
    return agent && interior ? { street: agent, interior } : []
  })
  const [first] = interiors
  if (!first) return null
  // The first interior decides both colour and surface type for all the streets given.
  const color = first.interior.getAttribute(svgAttr.fill) ?? first.street.getFillColor()
  const shape = createSurface(first.street.getSurfaceType(), color)
  const fills = interiors.map(({ street, interior }): SurfaceFill => {
    interior.remove()
    return {
      key: street.getMetadata(kvrMeta.key),
      role: role.fill.street,
      pathData: interior.getAttribute(svgAttr.d) ?? '',
    }
  })
  agentOf(shape, StreetSurface).setFillPaths(fills)
  return shape
}
