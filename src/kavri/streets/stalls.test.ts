/*
 * Checks the path data painted for a row of stalls and the arithmetic behind it: the pitch along
 * the baseline, the count that fits, the growth needed for a wanted count, and the rotation toward
 * a point. The cases vary one usual stall of 102 by 216 in.
 */
import { describe, expect, test } from 'vitest'
import { GeomLine } from '../utility/GeomLine'
import { GeomPoint } from '../utility/GeomPoint'
import { countStalls, getPitch, growthFor, rotationToward, type Stalls, stallMarks } from './stalls'

const usual: Stalls = { width: 102, length: 216, rotation: 0, separator: 'line', showBaseline: true }
const row = (length: number) => new GeomLine({ x: 0, y: 0 }, { x: length, y: 0 })

describe('what is painted', () => {
  // 250 in hold two stalls of 102, so the baseline stops at 204 with three separators. When no
  // stall fits, the whole baseline is painted even if it is switched off.
  test.each<[string, number, Partial<Stalls>, string]>([
    ['ends with the last stall', 250, {}, 'M0,0 L204,0 M0,0 L0,216 M102,0 L102,216 M204,0 L204,216'],
    ['without the baseline', 110, { showBaseline: false }, 'M0,0 L0,216 M102,0 L102,216'],
    ['shorter than a stall', 90, { showBaseline: false }, 'M0,0 L90,0 M0,0 L0,216'],
    ['nothing without a length', 0, {}, ''],
    ['tees', 90, { separator: 'tee' }, 'M0,0 L90,0 M0,204 L0,216 M-12,216 L12,216'],
    ['turned tees', 90, { separator: 'tee', rotation: 90 }, 'M0,0 L90,0 M-204,0 L-216,0 M-216,-12 L-216,12'],
    ['a stored width of 0', 90, { width: 0 }, 'M0,0 L90,0 M0,0 L0,216'],
  ])('%s', (_, length, stalls, expected) => {
    expect(stallMarks(row(length), { ...usual, ...stalls })).toBe(expected)
  })
})

// The pitch is 102 / |cos|, capped at three widths: 80° would give 587 but stays at 306.
test.each([
  [0, 102],
  [60, 204],
  [80, 306],
  [90, 306],
  [300, 204],
])('turned by %i°, a stall takes %i in of the baseline', (rotation, pitch) => {
  expect(getPitch({ ...usual, rotation })).toBeCloseTo(pitch)
})

test('a row that is made to hold its stalls holds them, also after its ends were rounded', () => {
  for (let rotation = 0; rotation < 360; rotation++) {
    const stalls = { ...usual, rotation }
    for (const count of [1, 3, 17]) {
      const length = 360 + growthFor(count, 360, stalls)
      expect(countStalls(length - 0.0001, stalls), `${count} at ${rotation}°`).toBe(count)
    }
  }
})

// Growth is rounded up after taking off the tolerance of 0.01: 3 × 102 − 305.995 − 0.01 is just
// below 0, so nothing is added.
test.each([
  [5, 360, 150],
  [3, 305.995, 0],
  [2, 360, -156],
])('for %i stalls, a row of %d in grows by %i in', (count, length, growth) => {
  expect(growthFor(count, length, usual)).toBeCloseTo(growth)
})

test.each([
  [2, true, 0],
  [2, false, 2],
  [178, true, 180],
  [358, true, 0],
  [359.7, false, 0],
  [60.4, true, 60],
])('pointed to %d° (snapping: %s), the stalls are turned by %i°', (degrees, snap, expected) => {
  const slanted = new GeomLine({ x: 10, y: 20 }, { x: 90, y: 80 })
  // The point starts square to the middle, (50, 50), so turning it there by some degrees gives
  // that rotation whatever the slant.
  const point = slanted.pointOffsetNormal(slanted.getMidPoint(), 200)
  point.rotateDeg(degrees, new GeomPoint(50, 50))
  expect(rotationToward(slanted, point, snap)).toBe(expected)
})
