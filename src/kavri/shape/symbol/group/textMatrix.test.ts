import { expect, test } from 'vitest'
import { Matrix } from '../../../utility/Matrix'
import { readableTextMatrix } from './textMatrix'

const center = { x: 7, y: 3 }
const mirror = Matrix.scaling(-1, 1)

/** How a text is seen: the directions of its baseline and of its ascenders, as lengths along x and y. */
function seen(placement: Matrix, rule?: string): string {
  const { a, b, c, d } = placement.multiply(readableTextMatrix(placement, center, rule))
  return [a, b, c, d].map((part) => Math.round(part * 1e4) / 1e4 || 0).join(' ')
}

test.each([
  ['withShape', Matrix.rotation(90), '0 1 -1 0'],
  ['withShape', mirror, '1 0 0 1'],
  ['withShape', Matrix.rotation(90).multiply(mirror), '0 1 -1 0'],
  ['noRotate', Matrix.rotation(40), '1 0 0 1'],
  ['noRotate', Matrix.rotation(40).multiply(mirror), '1 0 0 1'],
  ['noInvert', Matrix.rotation(90), '0 1 -1 0'],
  ['noInvert', Matrix.rotation(-90), '0 1 -1 0'],
  ['noInvert', Matrix.rotation(180), '1 0 0 1'],
  ['noInvert', Matrix.rotation(-60).multiply(mirror), '0.5 -0.866 0.866 0.5'],
  ['noRotate', Matrix.scaling(2, 1), '1 0 0 1'],
  ['noRotate', Matrix.scaling(2, 3), '2 0 0 2'],
  ['constructor', mirror, '-1 0 0 1'],
])('%s: a text in a group placed by %s is readable', (rule, placement, expected) => {
  expect(seen(placement, rule)).toBe(expected)
})

test('the text stays on its place in the group', () => {
  const placement = Matrix.translation(10, 20).rotate(40).scale(2, 1).multiply(mirror)
  for (const rule of ['withShape', 'noRotate', 'noInvert']) {
    const placed = placement.multiply(readableTextMatrix(placement, center, rule)).apply(center)
    expect(placed.toString()).toBe(placement.apply(center).toString())
  }
})
