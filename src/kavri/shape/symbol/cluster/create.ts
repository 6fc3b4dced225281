import { agentName, kvrAttr, role } from '../../../tenum'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'

/** Makes the geometry the core of a new cluster, which takes over its style. */
export function createWrapper(geometry: SVGElement): SVGElement {
  const cluster = createSvgElement('g', null, agentName.cluster)
  geometry.setAttribute(kvrAttr.role, role.core)
  cluster.append(geometry)
  agentOf(cluster)
  agentOf(geometry).moveStyleTo(cluster)
  return cluster
}
