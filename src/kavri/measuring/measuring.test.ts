import { afterEach, expect, test } from 'vitest'
import { setCurrentUom, type Uom } from '../utility/Measurement'
import { parseDistance } from './lengths'
import { stationLineEntry, triangulationEntry, xyEntry } from './record'
import { formatStation, parseStation, withIncrement } from './stations'
import { tapeTicks } from './ticks'
import { type NetworkRecord, pointsByLabel, referenceLabel, solve, withoutReference } from './triangulation'

const METER = 1 / 0.0254

afterEach(() => setCurrentUom('feetAndInches'))

test.each([
  ['10', 120],
  [' -3 ft 6 in', -42],
  [`-3'6"`, -42],
  ['+2.5', 30],
  ['-1.125', -14],
  ['1.125', 14],
  ['-0', 0],
  ['-', Number.NaN],
  ['--3', Number.NaN],
  ['', Number.NaN],
])('the distance "%s"', (text, inches) => expect(parseDistance(text)).toBe(inches))

test.each([
  ['2+12.5', 600, 1350],
  ['2 - 12.5', 600, 1050],
  ['-0+12.5', 600, -150],
  ['-1+12.5', 600, -750],
  ['--1+12.5', 600, 750],
  ['112.5', 600, 1350],
  ['2+12 6', 600, 1350],
  ['2+12 ft 6 in', 600, 1350],
  [`2+12'6"`, 600, 1350],
  ['2+12.5', 0, 150],
  ['2+0', 30 * METER, 60 * METER],
  ['2+', 600, Number.NaN],
])('the station "%s" with an increment of %d', (text, increment, inches) => {
  expect(parseStation(text, increment)).toBe(inches)
})

test.each<[number, number, Uom, string]>([
  [1350, 600, 'feetAndTenths', '2+12.5 ft'],
  [-150, 600, 'feetAndTenths', '-0+12.5 ft'],
  [-750, 600, 'feetAndInches', '-1+12 ft 6 in'],
  [-750, 0, 'feetAndInches', '-62 ft 6 in'],
  [210 * METER - 1e-9, 30 * METER, 'meters', '7+0.00 m'],
  [15.23 * METER, 600, 'feetAndInches', '1+0 ft'],
  [-15.23 * METER, 600, 'feetAndTenths', '-1+0 ft'],
  [15.23 * METER, 600, 'meters', '0+15.23 m'],
  [1199, 600, 'feetAndInches', '1+49 ft 11 in'],
  [15 * METER, 15 * METER, 'feetAndInches', '1+0 ft'],
  [590, 15 * METER, 'feetAndInches', '0+49 ft 2 in'],
])('%d in on %d reads', (station, increment, uom, text) => {
  setCurrentUom(uom)
  expect(formatStation(station, increment)).toBe(text)
})

test.each([
  [1350, 600, 1200, 2550],
  [-1320, 600, 1200, -2520],
  [210 * METER - 1e-9, 30 * METER, 1200, 8400],
  [599.75, 600, 1200, 1199.75],
])('%d in on %d keeps its reading on %d', (station, before, after, moved) => {
  expect(withIncrement(station, before, after)).toBe(moved)
})

test('the record holds clean numbers, and a negative length like the positive one', () => {
  setCurrentUom('meters')
  expect(xyEntry([])).toEqual({})
  expect(xyEntry([{ markerId: 7, description: 'Pole', x: 120, y: -1.005 * METER }]).markers).toEqual([
    {
      id: '7',
      description: 'Pole',
      xDistance: 3.05,
      formattedXDistance: '3.05 m',
      yDistance: -1.01,
      formattedYDistance: '-1.01 m',
    },
  ])
})

test.each([
  ['N', 36, 'W', 'Left (W)'],
  ['S', 0, 'E', 'Right (E)'],
  ['E', -36, 'S', 'Down (S)'],
  ['W', -36, 'N', 'Up (N)'],
  ['?', -36, 'E', 'Right (E)'],
])('of a line toward %s, an offset of %d lies %s', (head, offset, direction, formattedDirection) => {
  expect(stationLineEntry([{ markerId: '1', station: -150, offset }], 600, head)).toMatchObject({
    stationLineIncrement: 50,
    markers: [
      {
        station: '-12.50',
        formattedStation: '-0+12 ft 6 in',
        distance: Math.abs(offset) / 12,
        direction,
        formattedDirection,
      },
    ],
  })
})

const measured = (pt1: string, pt2: string, direction = '1') => ({
  id: 1,
  pt1,
  pt2,
  distance1: 100,
  distance2: 100,
  direction,
})

function network(count: number, ...measurementPts: NetworkRecord['measurementPts']): NetworkRecord {
  const referencePts = Array.from({ length: count }, (_, index) => ({
    ptRef: `${120 * index},0`,
    key: index + 1,
    refPtLabel: referenceLabel(index),
  }))
  return { referencePts, measurementPts }
}

const solutions = ({ referencePts, measurementPts }: NetworkRecord) =>
  measurementPts.map((entry) => solve(entry, pointsByLabel(referencePts))?.toString())

test('a point lies on the named side, or nowhere', () => {
  const points = [measured('A', 'B'), measured('A', 'B', '2'), measured('A', 'C'), measured('A', 'Q')]
  expect(solutions(network(3, ...points))).toEqual(['60,80', '60,-80', undefined, undefined])
  expect(points.slice(0, 2).map((point) => triangulationEntry(point).direction)).toEqual(['R', 'L'])
})

test('deleting a reference point takes its points along, and moves no other', () => {
  const before = network(27, measured('A', 'B'), measured('C', 'D'), measured('AA', 'Z'))
  const after = withoutReference(before, 2)
  expect(after.measurementPts).toEqual([measured('B', 'C'), measured('Y', 'Z', '2')])
  expect(solutions(after)).toEqual(['300,80', '3060,-80'])
  expect(solutions(before).slice(1)).toEqual(solutions(after))
  expect(after.referencePts[1]).toEqual({ ptRef: '240,0', key: 2, refPtLabel: 'B' })
})

test('the ticks of a tape', () => {
  const ticks = tapeTicks(36, 0.7, false)
  const places = (kind: string) => ticks.filter((tick) => tick.kind === kind).map(({ at }) => at)
  expect([ticks.length, places('major'), places('half')]).toEqual([37, [0, 12, 24, 36], [6, 18, 30]])
  expect(
    tapeTicks(2 * METER, 1.7, true)
      .map(({ kind }) => kind)
      .lastIndexOf('major'),
  ).toBe(44)
  // Eighths of an inch would be 9,601 ticks, quarters are 4,801.
  expect(tapeTicks(1200, 0.01, false)).toHaveLength(4801)
  const coarsest = tapeTicks(240000, 9999, false).filter(({ kind }) => kind !== 'minor')
  expect(coarsest.map(({ at }) => at / 12)).toEqual([0, 10000, 20000])
})
