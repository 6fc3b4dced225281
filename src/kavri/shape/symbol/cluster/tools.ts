import { agentName, role } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { boxGeometry, pathGeometry } from '../../basic/toolGeometry'

/** Tools whose shapes are clusters. */
export type ClusterTool = keyof typeof boxGeometry | 'closedPolyArc'

/** A cluster to be drawn from the point, around the geometry of that tool. */
export function createClusterShape(tool: ClusterTool, pt: PointLike, ptStop?: PointLike): SVGElement {
  const cluster = createSvgElement('g', null, agentName.cluster)
  const geometry =
    tool === 'closedPolyArc'
      ? pathGeometry.closedPolyArc(pt, ptStop, role.core)
      : boxGeometry[tool](pt, 0, 0, role.core)
  cluster.append(geometry)
  return cluster
}
