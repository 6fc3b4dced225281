import { agentName, kvrAttr, role } from '../../tenum'
import { agentOf } from '../agents'
import { createShapeElement } from '../elements'

/** Makes the geometry the core of a new cluster, which takes over its style. */
export function createWrapper(geometry: SVGElement): SVGElement {
  const cluster = createShapeElement('g', null, agentName.cluster)
  geometry.setAttribute(kvrAttr.role, role.core)
  cluster.append(geometry)
  agentOf(cluster)
  agentOf(geometry).moveStyleTo(cluster)
  return cluster
}
