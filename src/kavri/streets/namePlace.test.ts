import { expect, test } from 'vitest'
import { readPolyArc } from '../utility/GeomPath'
import { GeomRect } from '../utility/GeomRect'
import { namePlaceOf } from './namePlace'

const bounds = { streetWidth: 288, laneWidth: 144, textSize: 50 }

test.each([
  ['beside the street', 400, 200, 0.5, 220],
  ['below it', 400, -240, 0.5, -220],
  ['far above: its lower edge stays within reach', 400, 900, 0.5, 524],
  ['far below', 400, -940, 0.5, -524],
  ['beyond the end', 2000, 0, 1.1, 20],
  ['before the start', -900, 0, -0.1, 20],
])('a name that is dragged %s', (_, left, bottom, along, normal) => {
  const box = new GeomRect({ x: left, y: bottom }, { x: left + 200, y: bottom + 40 })
  expect(namePlaceOf(readPolyArc('M0,0L1000,0'), box, bounds)).toEqual({
    along: expect.closeTo(along),
    normal: expect.closeTo(normal),
  })
})
