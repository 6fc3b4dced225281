/*
 * Builds two paved streets, gives the first a grass divider and adds both to the drawing within
 * one transaction. The first street is returned, so a test starts from the one with the median.
 */
import { kavri } from '../../../kavri'
import { DividerType, surfaceType, TransactionType } from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { createPolyLine } from '../../basic/polyArc/create'
import type { Street } from '../street'
import { createStreetShapeWithAxis } from '../street/create'

/**
 * Both axes are 1800 long and cross in their middles, at the origin.
 */
const STREETS = [
  [new GeomPoint(-900, 0), new GeomPoint(900, 0)],
  [new GeomPoint(0, -900), new GeomPoint(0, 900)],
]

/** For tests: a street whose median ends before a crossing and goes on behind it. */
export function addStreetWithMedian(): SVGElement {
  const [street, other] = STREETS.map((axis) =>
    createStreetShapeWithAxis(createPolyLine(axis)!, surfaceType.paved),
  )
  agentOf<Street>(street).setDividerType(DividerType.grass)
  kavri.transactor.run(TransactionType.shapeAdd, () =>
    [street, other].map((shape) => {
      // The shape is put into the diagram here; the command returned for it goes to the
      // transactor.
      kavri.diagramManager.shapeAddOrdered(shape)
      return new kavri.command.ShapeAdd({ idShape: shape.id }) as never
    }),
  )
  return street
}
