import { agentName, kvrAttr, role } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { createSvgElement } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import { boxGeometry } from './geometry'

/** Makes the geometry the core of a new cluster, which takes over its style. */
export function createWrapper(geometry: SVGElement): SVGElement {
  const cluster = createSvgElement('g', null, agentName.cluster)
  geometry.setAttribute(kvrAttr.role, role.core)
  cluster.append(geometry)
  agentOf(cluster)
  agentOf(geometry).moveStyleTo(cluster)
  return cluster
}

/** A cluster to be drawn open from the point, around the geometry of that tool. */
export function createClusterShape(tool: keyof typeof boxGeometry, pt: PointLike): SVGElement {
  const cluster = createSvgElement('g', null, agentName.cluster)
  cluster.append(boxGeometry[tool](pt, 0, 0, role.core))
  return cluster
}
