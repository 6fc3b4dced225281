/*
 * Checks the line beside an axis by its exact path where it has room, and by its nearness to a
 * middle point where it has none. Positive offsets lie to the left, the inside of these bends.
 */
import { expect, test } from 'vitest'
import { readSegments } from '../utility/GeomPath'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { lineBeside } from './lineBeside'

const pathOf = (text: string) => new GeomPolyArc(readSegments(text), text.endsWith('Z'))
const CIRCLE =
  'M-100,0 A100 100 0 0 1 0,-100 A100 100 0 0 1 100,0 A100 100 0 0 1 0,100 A100 100 0 0 1 -100,0Z'

// An arc of radius 50 can't move 100 inward, so it drops out and its neighbours meet at 400,100. A
// stub shorter than the offset that crosses nothing is dropped too.
test.each([
  ['outside of a corner', 'M0,0L500,0L500,500', -100, 'M0,-100 L500,-100 A100 100 0 0 1 600,0 L600,500'],
  ['inside of a corner', 'M0,0L500,0L500,500', 100, 'M0,100 L400,100 L400,500'],
  ['inside of a tight arc', 'M0,0L450,0A50 50 0 0 1 500,50L500,500', 100, 'M0,100 L400,100 L400,500'],
  ['inside of short pieces', 'M0,0L440,0L480,20L500,60L500,500', 100, 'M0,100 L400,100 L400,500'],
  ['behind a tight arc at the start', 'M0,0A50 50 0 0 1 50,50L50,500', 100, 'M-50,50 L-50,500'],
  ['behind a stub at the start', 'M0,0L50,0L50,500', 100, 'M-50,0 L-50,500'],
  [
    'inside of a loop that begins with a tight arc',
    'M0,50A50 50 0 0 1 50,0L500,0L500,500L0,500L0,50Z',
    100,
    'M100,100 L400,100 L400,400 L100,400 L100,100Z',
  ],
])('a line %s', (_, axis, offset, expected) => {
  expect(lineBeside(pathOf(axis), offset).getSvgPathData()).toBe(expected)
})

// The triangle's inscribed circle has a radius of (400 + 300 - 500) / 2 = 100, less than the 150
// asked for.
test.each([
  ['a circle that is just as wide', CIRCLE, 100, { x: 0, y: 0 }],
  ['a smaller circle', CIRCLE, 250, { x: 0, y: 0 }],
  ['half a circle', 'M-100,0 A100 100 0 0 1 100,0', 250, { x: 0, y: 0 }],
  ['a triangle', 'M0,0L400,0L0,300L0,0Z', 150, { x: 100, y: 100 }],
])('a line without room inside of %s shrinks to its middle', (_, axis, offset, middle) => {
  const line = lineBeside(pathOf(axis), offset)
  // A line without segments would pass the loop below unchecked.
  expect(line.getLength()).toBeGreaterThan(0)
  for (const { ptStart } of line.arrSegments) expect(ptStart.distance(middle)).toBeLessThan(1)
})
