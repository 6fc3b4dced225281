/*
 * Checks the angle, rounding, number-text and polygon helpers. Tables of cases drive most tests,
 * and the number texts are also compared with the engine's own toFixed over thousands of values.
 * Where toBe compares numbers it tells 0 from -0, so the sign of a zero result counts too.
 */
import { expect, test } from 'vitest'
import {
  composeTransformMatrixAttr,
  cosDeg,
  isClockwise,
  isPointInPolygon,
  normalizeAngleDeg,
  normalizeAngleRads,
  round,
  snap180,
  snapToAxis,
  toFixed,
} from './UtilityMath'

const pt = (x: number, y: number) => ({ x, y })

// Snapping needs a distance below 3 degrees: 87.5 is 2.5 from 90 and snaps, 93 is exactly 3 away
// and stays. 358.5 snaps to 360, which is given as 0.
test.each([
  [normalizeAngleDeg, -90, 270],
  [normalizeAngleDeg, 720, 0],
  [normalizeAngleDeg, -1e-20, 0],
  [normalizeAngleRads, -Math.PI / 2, 1.5 * Math.PI],
  [snapToAxis, 2.9, 0],
  [snapToAxis, -2, 0],
  [snapToAxis, 87.5, 90],
  [snapToAxis, 93, 93],
  [snapToAxis, 357, 357],
  [snapToAxis, 358.5, 0],
  [snap180, 178, 180],
  [snap180, 90, 90],
  [snap180, 359, 0],
  [cosDeg, 450, 0],
  [cosDeg, 60, 0.5],
  [(value: number) => round(value, 0), 2.5, 3],
  [(value: number) => round(value, 0), -2.5, -2],
  [(value: number) => round(value, 2), 1.2345, 1.23],
])('%o of %d is %d', (convert, value, expected) => {
  // cosDeg(60) goes through Math.sin, so its last digits may be off; the other rows must match
  // exactly.
  if (expected === 0.5) expect(convert(value)).toBeCloseTo(expected, 14)
  else expect(convert(value)).toBe(expected)
})

test.each([0, 1, 4, 6, 9])('numbers are rounded to %i decimals exactly, also next to a half', (decimals) => {
  // Scaled back up, these land on or beside a half, where toFixed must hand over to the engine.
  const halves = Array.from({ length: 3000 }, (_, i) => (i * 997 + 0.5) / 10 ** decimals)
  // Sizes run from about 1e-5 to 1e13, so some pass the 1e12 limit of the quick way.
  const others = Array.from({ length: 3000 }, (_, i) => Math.sin(i) * 10 ** ((i % 19) - 5))
  // Cuts trailing zeros: 1.500 becomes 1.5, 2.00 becomes 2, and 100 stays.
  const exact = (n: number) => n.toFixed(decimals).replace(/\.0+$|(\.\d*[1-9])0+$/, '$1')
  const numbers = [...halves, ...others, -0, 0.99999, 1.05, Number.NaN, Number.NEGATIVE_INFINITY]
  expect(numbers.filter((n) => toFixed(n, decimals) !== exact(n))).toEqual([])
})

test('number texts', () => {
  expect([100, 0.00004, -0.00004, 0.125, 2.5].map((n) => toFixed(n))).toEqual([
    '100',
    '0',
    '-0',
    '0.125',
    '2.5',
  ])
  expect(toFixed(100, 0)).toBe('100')
  // Entries pass through Number and join, which writes -0 as 0.
  expect(composeTransformMatrixAttr({ a: 1, b: -0, c: 0, d: 1, e: 0.00000004, f: -0.00000004 })).toBe(
    'matrix(1,0,0,1,0,0)',
  )
  expect(composeTransformMatrixAttr({ a: 1, b: 0, c: 0, d: 1, e: 1e-7, f: 12.5 })).toBe(
    'matrix(1,0,0,1,1e-7,12.5)',
  )
})

const diamond = [pt(0, -2), pt(2, 0), pt(0, 2), pt(-2, 0)]
test.each([
  ['the centre, level with two corners', pt(0, 0), true],
  ['left of it on that level', pt(-3, 0), false],
  ['level with the top corner', pt(-1, 2), false],
  ['near a side', pt(0.9, 0.9), true],
  ['beyond a side', pt(1.1, 1.1), false],
])('in a diamond: %s', (_, point, inside) => {
  // Neither the direction of the corners nor a repeated first corner may matter: an edge of no
  // length crosses nothing.
  for (const polygon of [diamond, diamond.toReversed(), [...diamond, diamond[0]]]) {
    expect(isPointInPolygon(point, polygon)).toBe(inside)
  }
})

test('fewer than three corners hold nothing', () => {
  // With two corners the edge is walked there and back, so a crossing would cancel itself.
  for (const corners of [[], [pt(0, 0)], [pt(0, 0), pt(2, 2)]]) {
    expect(isPointInPolygon(pt(1, 1), corners)).toBe(false)
  }
})

test('turning sense', () => {
  expect(isClockwise(pt(0, 0), pt(1, 0), pt(0, 1))).toBe(false)
  expect(isClockwise(pt(0, 0), pt(1, 0), pt(2, 0))).toBe(true)
})
