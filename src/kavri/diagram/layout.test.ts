import { expect, test } from 'vitest'
import { GeomPoint } from '../utility/GeomPoint'
import { GeomRect } from '../utility/GeomRect'
import { placeDialog } from './dialogPlace'
import { gridMarks, gridScale } from './grid/scale'
import { thinOut } from './manager/handles'
import { layOutTiles } from './watermarkTiles'

const handle = (priority: number, x: number) => ({ priority, ptUser: new GeomPoint(x, 0) })

test.each([
  [
    'far apart, all stay',
    [
      [0, 0],
      [1, 30],
    ],
    [0, 30],
  ],
  [
    'the less important one goes',
    [
      [1, 1],
      [0, 0],
      [0, 50],
    ],
    [50, 0],
  ],
  [
    'all of a priority or none',
    [
      [0, 0],
      [1, 100],
      [1, 12],
    ],
    [0],
  ],
  [
    'a dropped handle drops no other',
    [
      [0, 0],
      [1, 10],
      [2, 20],
    ],
    [0, 20],
  ],
])('handles that overlap: %s', (_, handles, expected) => {
  const kept = thinOut(
    handles.map(([priority, x]) => handle(priority, x)),
    12,
  )
  expect(kept.map(({ ptUser }) => ptUser.x)).toEqual(expected)
})

/** A shape 20 pixels wide and high around the centre. */
function around(x: number, y: number) {
  const at = (dx: number, dy: number) => new GeomPoint(x + dx, y + dy)
  return {
    center: at(0, 0),
    ...{ mr: at(10, 0), ml: at(-10, 0), mt: at(0, -10), mb: at(0, 10) },
    ...{ tl: at(-10, -10), tr: at(10, -10), bl: at(-10, 10), br: at(10, 10) },
  }
}

test.each([
  ['to the right', 400, 300, '420,250'],
  ['to the left at the right edge', 780, 300, '660,250'],
  ['above at the lower edge of a narrow view', 60, 590, '10,470'],
  ['nowhere', 50, 50, ''],
])('the dialog goes %s', (_, x, y, expected) => {
  const view = { l: 0, t: 0, w: expected === '' ? 100 : x === 60 ? 130 : 800, h: 600 }
  expect(String(placeDialog(view, 100, 100, around(x, y)) ?? '')).toBe(expected)
})

test.each([
  [2.5, 'feetAndInches', { major: 10, mid: false, minor: false, micro: undefined, labelsEachUnit: false }],
  [0.6, 'feetAndInches', { major: 10, mid: true, minor: true, micro: undefined, labelsEachUnit: false }],
  [0.19, 'feetAndInches', { major: 10, minor: true, micro: undefined, labelsEachUnit: true }],
  [0.09, 'feetAndInches', { micro: 1 / 12, labelsEachUnit: true }],
  [2.5, 'meters', { major: 10, mid: true, minor: true, micro: undefined }],
  [100, 'feetAndTenths', { major: 500, mid: false }],
  [10000, 'feetAndInches', { major: undefined }],
] as const)('grid at %f inches a pixel in %s', (unitsPerPixel, uom, expected) => {
  expect(gridScale(unitsPerPixel, uom)).toMatchObject(expected)
})

test('marks of the grid, coarser ones first', () => {
  const marks = gridMarks(-6, 11, gridScale(0.6, 'feetAndInches'))
  const at = (level: string) => marks.filter((mark) => mark.level === level).map(({ value }) => value)
  expect([at('major'), at('mid'), at('minor')]).toEqual([
    [0, 10],
    [-5, 5],
    [-6, -4, -3, -2, -1, 1, 2, 3, 4, 6, 7, 8, 9, 11],
  ])
})

test('a watermark covers the whole output', () => {
  const tiles = layOutTiles(new GeomRect({ x: 0, y: 0, width: 200, height: 100 }), 10, 15)
  expect(tiles).toMatchObject({ width: 97.5, columns: 3, rows: 2 })
  expect(tiles.height).toBeCloseTo(63.6, 1)
})
