import { expect, test } from 'vitest'
import { readPolyArc } from '../utility/GeomPath'
import { GeomRect } from '../utility/GeomRect'
import { laneOfName, middleOfLane, namePlaceOf, normalInLane, readableAngle } from './namePlace'
import type { LaneRecord } from './records'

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

const lanes = (...widths: number[]) =>
  widths.map((width, key) => ({ __serializedType: 'lane', key, width }) as LaneRecord)

test.each([
  [[144, 144], 72],
  [[144], 0],
  [[144, 144, 144], 144],
  [[120, 144, 144, 144], 84],
])('a new name on lanes of %j in lies %d in to the left of the axis', (widths, expected) => {
  const width = widths.reduce((sum, one) => sum + one)
  expect(middleOfLane(lanes(...widths), width / 4)).toBe(expected)
})

test('a name goes with its lane, one that the user has placed has none', () => {
  const [first, second] = lanes(144, 144)
  expect([72, -72, 0, 50].map((normal) => laneOfName([first, second], normal))).toEqual([
    first,
    second,
    undefined,
    undefined,
  ])
  const added = lanes(144)[0]
  expect(normalInLane([first, added, second], first, 72)).toBe(144)
  expect(normalInLane([added, second], first, 72)).toBe(72)
})

test.each([
  ['east', '9,0', 0],
  ['west', '-9,0', 0],
  ['north', '0,9', 90],
  ['south', '0,-9', 90],
  ['north-west', '-9,9', -45],
  ['south-west', '-9,-9', 45],
])('a name along a street to the %s', (_, end, degrees) => {
  expect(readableAngle(readPolyArc(`M0,0L${end}`), 0.3)).toBeCloseTo(degrees)
})
