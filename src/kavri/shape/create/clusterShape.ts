import { agentName, role } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { createSvgElement } from '../../utility/UtilitySvg'
import { boxGeometry } from './geometry'

/** A cluster to be drawn open from the point, around the geometry of that tool. */
export function createClusterShape(tool: keyof typeof boxGeometry, pt: PointLike): SVGElement {
  const cluster = createSvgElement('g', null, agentName.cluster)
  cluster.append(boxGeometry[tool](pt, 0, 0, role.core))
  return cluster
}
