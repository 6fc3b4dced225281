import { beforeEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { Crosswalk } from '../../shape/road/crosswalk'
import { createCrosswalkShape } from '../../shape/road/crosswalk/create'
import type { Street } from '../../shape/road/street'
import { agentName } from '../../tenum'
import { openTestDrawing, steps, storedText } from '../drawing.testing'
import { drawStreets, moveStreet } from './layouts.testing'

beforeEach(() => openTestDrawing())

/** In inches from the middle of the crossing street, from one end of the other street to its other end. */
const places = () =>
  kavri.diagramManager
    .findShapesByAgentName(agentName.crosswalk)
    .map((shape) => Math.round(agentOf<Crosswalk>(shape).getCenter().y))

const setLanes = (street: Street, value: number) => {
  kavri.diagramManager.shapesSelect([street.getId()])
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value })
}

test.each<[string, (street: Street) => void, number[]]>([
  ['gets six lanes', (street) => setLanes(street, 6), [-690, -510, 510, 690]],
  ['gets one lane', (street) => setLanes(street, 1), [-690, -150, 150, 690]],
  ['is moved', (street) => moveStreet(street.getId(), 0, 60), [-690, -162, 282, 690]],
])('crosswalks keep their distance from a street that %s, and from no other place', (_, change, expected) => {
  const [crossing] = drawStreets('M-60,0 L60,0', 'M0,-60 L0,60')
  for (const y of [-690, -222, 222, 690])
    kavri.transactor.shapeAddOrdered(createCrosswalkShape({ x: -144, y }, { x: 144, y })!)
  const [before, step] = [storedText(), steps()]
  change(crossing)
  expect(places()).toEqual(expected)
  expect(steps()).toBe(step + 1)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
  kavri.transactor.transactionRedo()
  expect(places()).toEqual(expected)
})
