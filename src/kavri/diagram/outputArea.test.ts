/*
 * Checks that addBorder adds the same border on each side: (25 + 10) / 2 = 17.5 for a side of
 * 1000, even around a flat line.
 */
import { expect, test } from 'vitest'
import { GeomRect } from '../utility/GeomRect'
import { addBorder } from './outputArea'

test.each([
  ['a square', 1000, 1000, 17.5],
  ['a level line', 1000, 0, 17.5],
  ['an upright line', 0, 1000, 17.5],
])('border around %s', (_, width, height, border) => {
  const rect = new GeomRect({ x: 0, y: height }, { x: width, y: 0 })
  addBorder(rect)
  expect([rect.Width(), rect.Height()]).toEqual([width + 2 * border, height + 2 * border])
})
