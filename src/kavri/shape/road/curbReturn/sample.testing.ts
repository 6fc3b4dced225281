/*
 * Sets up a corner for tests by using the same centre lines twice: once for street shapes in the
 * base layer, and once for the net in which the corner is looked up. A drawing with that layer has
 * to be open first, because the results are asserted to exist.
 */
import { kavri } from '../../../kavri'
import { constraintOf } from '../../../streets/curbReturn/constraints'
import { cornerOf } from '../../../streets/curbReturn/corner'
import { cornerAt } from '../../../streets/curbReturn/corners.testing'
import { computeRenderPath } from '../../../streets/curbReturn/curve'
import type { CurbReturn } from '../../../streets/engine/net'
import { netOf } from '../../../streets/engine/net.testing'
import { kvrMeta, surfaceType } from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { createPolyLine } from '../../basic/polyArc/create'
import { createStreetShapeWithAxis } from '../street/create'

/**
 * A T junction: the second street starts at the middle of the first.
 */
const STREETS = [
  [new GeomPoint(-900, 0), new GeomPoint(900, 0)],
  [new GeomPoint(0, 0), new GeomPoint(0, 900)],
]

/** For tests: draws two streets, and gives the record of their corner at (144, 144), 5 ft along both. */
export function addStreetsWithCorner(): CurbReturn {
  STREETS.forEach((points, i) => {
    // The shapes get keys 1 and 2, in the order of STREETS.
    const street = createStreetShapeWithAxis(createPolyLine(points)!, surfaceType.paved)
    agentOf(street).setMetadata(kvrMeta.key, i + 1)
    kavri.diagramManager.shapeAddToLayerOrdered(street, kavri.diagramManager.getLayer('base')!)
  })
  const net = netOf(...STREETS.map((points) => `M${points.join('L')}`))
  const corner = cornerAt(net, 144, 144, { key: 7 })
  // Both the constraints and the render path are written into the corner's record before it is
  // returned.
  for (const side of cornerOf(net, corner)!.sides) side.record.pathConstraint = constraintOf(side, [])
  computeRenderPath(net, corner)
  return corner
}

export const sampleBorders = [1, 2].map(() => ({ stroke: '#000000', strokeWidth: 4 }))
