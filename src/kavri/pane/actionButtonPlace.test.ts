/*
 * Checks the places for a button around a square with sides of 10 and three anchors, at a distance
 * of 2.
 */
import { expect, test } from 'vitest'
import { GeomPoint } from '../utility/GeomPoint'
import { buttonPlaces } from './actionButtonPlace'

const anchors = { mt: new GeomPoint(5, 10), mr: new GeomPoint(10, 5), mb: new GeomPoint(5, 0) }
/**
 * Rounding can give -0, which `toEqual` tells apart from 0; adding 0 turns it into 0.
 */
const rounded = (rotation: number) =>
  buttonPlaces(anchors, rotation, 2).map(({ x, y }) => [Math.round(x) + 0, Math.round(y) + 0])

// Turned by 90, `mr` comes first and points up: (10, 5) becomes (10, 7).
test.each([
  [
    0,
    [
      [5, 12],
      [12, 5],
      [5, -2],
    ],
  ],
  [
    90,
    [
      [10, 7],
      [7, 0],
      [3, 10],
    ],
  ],
  [
    -90,
    [
      [7, 10],
      [10, 3],
      [3, 0],
    ],
  ],
])('turned by %s degrees: the side on top comes first, each place lies outward', (rotation, places) => {
  expect(rounded(rotation)).toEqual(places)
})
