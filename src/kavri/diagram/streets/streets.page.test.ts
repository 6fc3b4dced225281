import { beforeEach, expect, test } from 'vitest'
import '../../shape/allShapes'
import { kavri } from '../../kavri'
import { createPolyLine } from '../../shape/create/polyArc'
import { agentName, surfaceType } from '../../tenum'
import { GeomPoint } from '../../utility/GeomPoint'
import { streetHooks } from '../streetHooks'
import { openTestDrawing } from '../testDrawing'

beforeEach(() => openTestDrawing())

const line = (...points: [number, number][]) => createPolyLine(points.map(([x, y]) => new GeomPoint(x, y)))!

function addStreet(...points: [number, number][]): SVGElement {
  const street = streetHooks.createStreetShapeWithAxis(line(...points), surfaceType.paved)!
  kavri.transactor.shapeAddOrdered(street)
  return street
}

test('two streets join', () => {
  addStreet([-500, 0], [500, 0])
  addStreet([0, -500], [0, 500])
  expect(kavri.diagramManager.findShapesByAgentName(agentName.curbReturn).length).toBe(4)
})
