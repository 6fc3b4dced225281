/*
 * Checks how a street is cut in two, how the ends of two streets are trimmed for joining, and
 * whether a point counts as on a street. The streets come from `testStreet` with lanes of 144 in,
 * and `layOut` runs again after a stripe record is replaced, because the expectations read the
 * geometry back from the profiles. Coordinates are inches, and on an axis along x the left side is
 * positive y.
 */
import { expect, test } from 'vitest'
import { readPolyArc } from '../utility/GeomPath'
import { GeomPoint } from '../utility/GeomPoint'
import { stripesOf } from './components'
import { nearestEnds } from './connection'
import { isPointOnStreet } from './hitTest'
import { layOut } from './layout'
import { createPattern } from './patternSections'
import { splitStreet } from './split'
import { testStreet } from './street.testing'
import { draggedEnd } from './stripeDrag'

test('both parts keep their sections and the bay at their end, one inch apart', () => {
  const { components, axis } = testStreet(2, 'M0,0L600,0L1001,0')
  const middle = stripesOf(components)[1]
  components[components.indexOf(middle)] = draggedEnd(middle, 'Start', [0, -96])
  stripesOf(components)[1].primary.patterns = [
    createPattern('singledash'),
    { ...createPattern('singlesolid'), startPct: 0.25 },
    { ...createPattern('circles'), startPct: 0.75 },
  ]
  layOut(components, axis)
  // The bay makes the painted line longer than the axis of 1001 in, so the quarter is taken from
  // the profile.
  const quarter = Math.round(readPolyArc(stripesOf(components)[1].primary.profile).getLength() / 4)
  const [first, second] = splitStreet(axis, components, { x: 500, y: 30 })!
  expect([first.axis, second.axis].map((path) => path.getSvgPathData())).toEqual([
    'M0,0 L500,0',
    'M501,0 L600,0 L1001,0',
  ])
  const shown = [first, second].map(({ components: part }) => {
    const { primary, arcOffsetStart } = stripesOf(part)[1]
    const length = readPolyArc(primary.profile).getLength()
    return [
      arcOffsetStart,
      ...primary.patterns.map(({ pattern, startPct }) => `${pattern} ${Math.round(startPct * length)}`),
    ]
  })
  // The second part loses the bay and is straight, from 501 to 1001. `circles` began a quarter of
  // the old line before its end, hence 500 − quarter, while `singlesolid`, already running at the
  // cut, starts again at 0.
  expect(shown).toEqual([
    [-48, 'singledash 0', `singlesolid ${quarter}`],
    [undefined, 'singlesolid 0', `circles ${500 - quarter}`],
  ])
})

// Each part needs 1 in and another inch goes between them: a cut at 98 leaves 100 − 98 − 1 = 1,
// one at 98.5 only 0.5.
test.each([
  [0.5, false],
  [1, true],
  [98, true],
  [98.5, false],
])('a street of 100 in is split at %d: %s', (x, isSplit) => {
  const { components, axis } = testStreet(2, 'M0,0L100,0')
  expect(splitStreet(axis, components, { x, y: 0 }) !== undefined).toBe(isSplit)
})

test('the parts of a loop are open', () => {
  const { components, axis } = testStreet(2, 'M0,0L1000,0L1000,1000L0,1000L0,0', true)
  const parts = splitStreet(axis, components, { x: 1000, y: 500 })!
  expect(parts.map((part) => part.axis.isClosed)).toEqual([false, false])
})

// A gap of 480 in grows to 1200 by taking 360 from each street. One of 300 in gives only 150, and
// a gap that is 1200 already trims nothing.
test.each([
  ['40 ft apart, both make room', 'M1480,0L2480,0', 'M0,0 L640,0', 'M1840,0 L2480,0'],
  ['short ones give half', 'M1480,0L1780,0', 'M0,0 L640,0', 'M1630,0 L1780,0'],
  ['100 ft apart, none does', 'M2200,0L3000,0', undefined, undefined],
])('joined streets: %s', (_, other, first, second) => {
  const ends = nearestEnds(readPolyArc('M0,0L1000,0'), readPolyArc(other))!
  expect(ends.map(({ trimmed }) => trimmed?.getSvgPathData())).toEqual([first, second])
  expect(ends.map(({ atStart }) => atStart)).toEqual([false, true])
})

// The borders lie 144 in from the axis, so y = 150 needs the tolerance, which doesn't reach past
// the ends. The point outside the bend is 184 in from the axis corner and still counts.
test.each<[string, number, number, number, boolean]>([
  ['on a lane', 300, 100, 0, true],
  ['beyond the end', -5, 0, 20, false],
  ['beside the border', 300, 150, 0, false],
  ['beside the border, within the tolerance', 300, 150, 10, true],
  ['inside the bend', 800, 300, 0, false],
  ['outside the bend', 1130, -130, 0, true],
  ['beyond the outside of the bend', 1300, -300, 0, false],
])('%s', (_, x, y, tolerance, expected) => {
  const { components, axis } = testStreet(2, 'M0,0L1000,0L1000,1000')
  const [first, , last] = stripesOf(components).map(({ primary }) => readPolyArc(primary.profile))
  const outline = { axis, borders: [first, last] as const, width: 288 }
  expect(isPointOnStreet(outline, new GeomPoint(x, y), tolerance)).toBe(expected)
})

test('a part paints the undisplaced line only beside the bay that it keeps', () => {
  const { components, axis } = testStreet(2, 'M0,0L1000,0L2000,0')
  for (const end of ['Start', 'Stop'] as const) {
    components[0] = draggedEnd(stripesOf(components)[0], end, [0, 96])
    layOut(components, axis)
  }
  const parts = splitStreet(axis, components, { x: 1000, y: 0 })!
  expect(
    parts.map((part) => stripesOf(part.components)[0].axis?.patterns.map(({ pattern }) => pattern)),
  ).toEqual([
    ['singlesolid', 'invisible'],
    ['invisible', 'singlesolid'],
  ])
})
