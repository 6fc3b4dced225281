/*
 * Checks where copies of figures and shapes land along an axis, mostly by comparing the written
 * path data. The axes are simple lines and arcs, so each expected coordinate can be worked out by
 * hand. A rule starts with all offsets at 0 and no repeat rule, and a case sets only what it is
 * about.
 */
import { expect, test } from 'vitest'
import { readPolyArc } from '../utility/GeomPath'
import { parsePath } from '../utility/pathData'
import { fillBetween, layFigures, placeShapes, type Repetition } from './linear'

const straight = (d: string) => ({ path: parsePath(d), isBent: false })
const bent = (d: string) => ({ path: parsePath(d), isBent: true })
const rule = (more: Partial<Repetition>) => ({ normalOffset: 0, repeatOffset: 0, distFromStart: 0, ...more })
const along = (length: number) => readPolyArc(`M0,0L${length},0`)
/**
 * It is 4 high and centred on 7,3, away from the origin, as only its centre decides where it
 * lands.
 */
const TIE = straight('M7,1L7,5')

// In floating point 0.3 / 0.1 is just below 3, so without the slack the fourth copy would be lost.
// The 60000 inches have room for 120001 copies, but the limit stops at 20000, the last at 19999 *
// 0.5. A spacing of 0.09 is below the minimum and doesn't repeat.
test.each([
  [100, 10, 0, 11, 'M100,-2 L100,2'],
  [100, 10, 5, 10, 'M95,-2 L95,2'],
  [0.3, 0.1, 0, 4, 'M0.3,-2 L0.3,2'],
  [60000, 0.5, 0, 20000, 'M9999.5,-2 L9999.5,2'],
  [100, 10, 101, 0, ''],
  [100, 0.09, 0, 0, ''],
  [0, 10, 0, 0, ''],
])('%d inches, a figure every %d from %d: %i copies', (length, repeatOffset, distFromStart, count, last) => {
  const laid = layFigures(along(length), [TIE], rule({ repeatOffset, distFromStart }))
  expect([laid.count, laid.pathData.slice(laid.pathData.lastIndexOf('M'))]).toEqual([count, last])
})

test.each([
  ['once', 'M-1,3 A2 2 0 0 1 1,3'],
  ['terminatorOne', 'M47,3 A2 2 0 0 1 49,3'],
  ['terminatorBoth', 'M1,3 A2 2 0 0 1 3,3 M49,3 A2 2 0 0 0 47,3'],
  ['twice', ''],
])('a figure by the rule "%s"', (repeatRule, expected) => {
  // The arc sags by 2 - √3.
  const normalOffset = 3 - (2 - Math.sqrt(3)) / 2
  // Without a spacing even a bent figure is turned as a whole, and the mirrored copy at the far
  // end swaps its sweep flag.
  const figure = bent('M0,0A2,2 0 0 1 2,0')
  expect(layFigures(along(50), [figure], rule({ repeatRule, distFromStart: 2, normalOffset })).pathData).toBe(
    expected,
  )
})

test('figures turn with the axis, on its left for a positive offset', () => {
  const corner = readPolyArc('M0,0L15,0L15,15')
  // The second copy is 5 up the vertical leg, where left means a smaller x: its centre is at 15 -
  // 3 = 12.
  expect(layFigures(corner, [TIE], rule({ repeatOffset: 20, normalOffset: 3 })).pathData).toBe(
    'M0,1 L0,5 M14,5 L10,5',
  )
})

test('a bent figure goes on while half of it fits', () => {
  const { count, pathData } = layFigures(
    along(100),
    [bent('M3,1L7,3L11,1')],
    rule({ repeatOffset: 8, distFromStart: 5 }),
  )
  // Bent figures ignore the distance from the start. The last may begin at 100 - 8 / 2 = 96, which
  // gives 96 / 8 + 1 = 13 copies.
  expect([count, pathData.slice(0, 15), pathData.slice(-21)]).toEqual([
    13,
    'M0,-1 L4,1 L8,-',
    'M96,-1 L100,1 L104,-1',
  ])
})

test('the arcs of a bent figure pass through where their middles go', () => {
  // A quarter of a circle about (0, 20), and a half circle over all of its length.
  const r = 5 * Math.PI
  const wave = bent(`M0,0A${r},${r} 0 0 1 ${2 * r},0`)
  const laid = layFigures(
    readPolyArc('M0,0A20,20 0 0 1 20,20'),
    [wave],
    rule({ repeatOffset: 99, normalOffset: -r / 2 }),
  )
  // The half circle bulges by r to the right of the axis, away from its centre, so its middle is
  // 20 + r from 0,20 at 45 degrees.
  const middle = readPolyArc(laid.pathData).getMidPoint()
  expect(middle.x).toBeCloseTo((20 + r) * Math.SQRT1_2, 3)
  expect(middle.y).toBeCloseTo(20 - (20 + r) * Math.SQRT1_2, 3)
})

test.each([
  [5, 1],
  [0, 1],
  [-1, 1],
  [-2, -1],
])('figures of 4 inches at the offset %d are the edge %i', (normalOffset, side) => {
  // At -1 the figure still reaches 1 to the left of the axis; at -2 it only touches it and counts
  // as right.
  expect(layFigures(along(20), [TIE], rule({ repeatOffset: 10, normalOffset })).side).toBe(side)
})

test.each([
  [{ repeatOffset: 20, distFromStart: 2 }, '0@3 0@23 0@43'],
  [{ repeatRule: 'once', distFromStart: 2 }, '0@3 1@3'],
  [{ repeatRule: 'terminatorOne', distFromStart: 2 }, '0@51 1@51'],
  [{ repeatRule: 'terminatorBoth', distFromStart: 2 }, '0@1 1@1 0@49 1@49'],
])('shapes by %j, and where the point right of their centre lands', (more, expected) => {
  const center = { x: 5, y: 5 }
  // Both shapes share a centre, so the index shows that only the first one repeats.
  const places = placeShapes(along(50), [center, center], rule(more))
  expect(places.map(({ index, matrix }) => `${index}@${matrix.apply({ x: 6, y: 5 }).x}`).join(' ')).toBe(
    expected,
  )
})

test('a fill runs out along the left edge and back along the right one', () => {
  // The gaps between pieces become lines, and the arc, now run backwards, changes its sweep flag.
  expect(fillBetween(['M0,2L4,2 M5,2L9,2'], ['M0,-2A9,9 0 0 1 4,-2 M5,-3L9,-2'])).toBe(
    'M0,2 L4,2 L5,2 L9,2 L9,-2 L5,-3 L4,-2 A9 9 0 0 0 0,-2 Z',
  )
})
