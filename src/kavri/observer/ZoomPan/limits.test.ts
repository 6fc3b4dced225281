import { expect, test } from 'vitest'
import { GeomRect } from '../../utility/GeomRect'
import {
  canZoomIn,
  canZoomOut,
  chooseMargins,
  constrainPan,
  correction,
  fitMatrix,
  type View,
  zoomFactor,
} from './limits'

/** A view of 1000 by 500 pixels with its lower left corner at the point. */
function view(left: number, bottom: number, unitsPerPixel: number): View {
  const width = 1000 * unitsPerPixel
  return { visible: new GeomRect({ x: left, y: bottom, width, height: width / 2 }), unitsPerPixel }
}

const EDGE = 190080 + 26 * 10

test.each([
  [0.5, 1.5],
  [-0.5, 1 / 1.5],
  [0, 1],
  [9, 6],
  [-9, 1 / 6],
])('a step of %d scales by %d', (percent, factor) => {
  expect(zoomFactor(percent)).toBeCloseTo(factor)
})

test.each<[string, View, [number, number], { x: number; y: number }]>([
  ['in the middle moves freely', view(0, 0, 10), [50, -60], { x: 50, y: -60 }],
  ['stops at the left edge', view(-EDGE, 0, 10), [1000, 0], { x: 0, y: 0 }],
  ['goes on until the left edge', view(-EDGE + 70, 0, 10), [1000, 0], { x: 7, y: 0 }],
  ['leaves the left edge', view(-EDGE, 0, 10), [-30, 0], { x: -30, y: 0 }],
  ['goes on until the top edge', view(0, EDGE - 5000 - 20, 10), [0, 9], { x: 0, y: 2 }],
  ['stops at the bottom edge', view(0, -EDGE, 10), [0, -9], { x: 0, y: 0 }],
])('a pan %s', (_, from, [dx, dy], moved) => {
  const { x, y } = constrainPan(from, dx, dy)
  expect([x, y].map((pixels) => Math.round(pixels * 1000) / 1000 + 0)).toEqual([moved.x, moved.y])
})

test('a view beyond the canvas is brought back', () => {
  const { x, y } = correction(view(-EDGE - 100, EDGE - 5000 + 50, 10))
  expect([x, y]).toEqual([-10, -5])
})

test('zooming ends at the closest scale, and where the whole canvas is seen', () => {
  expect([canZoomIn(view(0, 0, 0.0041)), canZoomIn(view(0, 0, 0.004))]).toEqual([true, false])
  expect(canZoomOut(view(0, 0, 10))).toBe(true)
  expect(canZoomOut(view(-400000, -200000, 900))).toBe(false)
})

test('a fitted rectangle lies in the middle, inside the margin', () => {
  const matrix = fitMatrix(new GeomRect({ x: 100, y: 100, width: 200, height: 50 }), 400, 300)
  const corners = [matrix.apply({ x: 100, y: 150 }), matrix.apply({ x: 300, y: 100 })]
  expect(corners.map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual([
    [26, 126],
    [426, 226],
  ])
})

/** A room of 1000 by 600 pixels with a button of 52 by 52 in a corner. */
test.each<[string, [number, number], number[], [number, number] | undefined, number[]]>([
  ['nothing beside it', [950, 550], [0, 0, 0, 0], undefined, [26, 26, 26, 26]],
  ['lines beside it', [950, 550], [60, 10, 0, 0], undefined, [68, 26, 26, 26]],
  ['a button beside a high drawing', [300, 550], [0, 0, 0, 0], [943, 10], [26, 26, 26, 26]],
  ['a button above a wide drawing', [950, 300], [0, 0, 0, 0], [943, 10], [26, 26, 26, 26]],
  ['a button on its right corner', [950, 550], [0, 0, 0, 0], [943, 10], [26, 26, 65, 26]],
  ['a button on its left corner', [950, 550], [0, 0, 0, 0], [5, 10], [65, 26, 26, 26]],
  ['a button on the corner of a wider drawing', [950, 500], [0, 0, 0, 0], [943, 10], [26, 70, 26, 26]],
  ['lines and a button', [950, 550], [60, 0, 0, 0], [5, 10], [68, 70, 26, 26]],
])('a fit leaves room for %s', (_, [width, height], [left, top, right, bottom], button, expected) => {
  const [x, y] = button ?? [0, 0]
  const free = chooseMargins(
    { width, height },
    { width: 1000, height: 600 },
    { left: left!, top: top!, right: right!, bottom: bottom! },
    button && { left: x, top: y, right: x + 52, bottom: y + 52 },
  )
  expect([free.left, free.top, free.right, free.bottom]).toEqual(expected)
})
