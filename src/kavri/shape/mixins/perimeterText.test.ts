import { expect, test } from 'vitest'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { toFixed } from '../../utility/UtilityMath'
import { placeOnPerimeter } from './perimeterText'

const core = new GeomRect({ x: 0, y: 0, width: 10, height: 4 })

/** Place of a text of size 1 on a core turned by the angle about the origin. */
function place(position: number | undefined, degrees = 0, length = 0, lineWidth = 0) {
  const { rAlign, rotateDeg, alignVert } = placeOnPerimeter({
    position,
    middles: core.getTransformedSegmentMidPoints(Matrix.rotation(degrees)),
    size: 1,
    length,
    lineWidth,
    centered: { width: 10, height: 4, alignHorz: 'center', alignVert: 'center' },
  })
  const turn = Math.round((((rotateDeg % 360) + 360) % 360) * 1e6) / 1e6 || 0
  const size = `${toFixed(rAlign.Width())}x${toFixed(rAlign.Height())}`
  return `${rAlign.Center()} ${size} ${turn % 360} ${alignVert}`
}

test.each([
  ['above', 0, 0, '5,4.67 5x1 0 bottom'],
  ['to the right', 1, 0, '10.67,2 5x1 90 top'],
  ['below', 2, 0, '5,-0.67 5x1 0 top'],
  ['to the left', 3, 0, '-0.67,2 5x1 90 bottom'],
  ['over the core', undefined, 0, '5,2 10x4 0 center'],
  ['over the core of a symbol', 4, 0, '5,2 10x4 0 center'],
  ['above a core on its head: it turns over', 0, 180, '-5,-4.67 5x1 0 top'],
])('a text %s', (_, position, degrees, expected) => {
  expect(place(position, degrees)).toBe(expected)
})

test('a measured text has its own length, and stays clear of a thick line', () => {
  expect(place(0, 0, 8)).toBe('5,4.67 8x1 0 bottom')
  expect(place(0, 0, 8, 0.2)).toBe('5,4.77 7.6x0.6 0 bottom')
})
