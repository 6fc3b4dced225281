/*
 * Checks the path that changes sides of its axis: its shape, the clamping of its parameters and
 * the smoothness of its curves. Most cases go through one helper, which fills in defaults and
 * calculates the path before anything is read.
 */
import { expect, test } from 'vitest'
import { GeomOffsetArc } from './GeomOffsetArc'
import { readSegments } from './GeomPath'
import { GeomPoint } from './GeomPoint'

interface Parameters {
  axis?: string
  factor?: number
  percent?: number
  offset?: number
  curve?: number
}

function shifted({
  axis = 'M0,0 L100,0',
  factor = 1.33,
  percent = 0.5,
  offset = 10,
  curve = 0.2,
}: Parameters) {
  const path = new GeomOffsetArc(readSegments(axis), 30, factor, percent, offset, curve)
  path.calculateOffsetPath()
  return path
}

test('runs beside its axis, crosses it and goes on along the other side', () => {
  const path = shifted({})
  // The first curve leaves (30, -10) level and reaches (50, 0), so its centre is (30, 15) and its
  // radius 25. The transition radius of 30 passed in has no effect on it.
  expect(path.getSvgPathData()).toBe('M0,-10 L30,-10 A25 25 0 0 1 50,0 A25 25 0 0 0 70,10 L100,10')
  expect(path.getLength()).toBeCloseTo(106.3648, 4)
  expect(path.transitionMidPoint).toEqual(new GeomPoint(50, 0))
  path.offset(0, 5)
  expect(path.getPointStart()).toEqual(new GeomPoint(0, -5))
  expect(path.getPartialSvgPathData(90, 20)).toBe(path.getPartialSvgPathData(90, -1))
})

// The axis is 100 long, so the largest shift is 100 / 4 / factor, with a factor of 0 counting as
// 1. A shift of 10 keeps the crossing 10 / 100 = 0.1 from either end.
test.each<[string, Parameters, Partial<GeomOffsetArc>]>([
  ['small shift', { offset: -0.9 }, { stopOffset: 0 }],
  ['large shift', { offset: 40 }, { stopOffset: 100 / 4 / 1.33 }],
  ['large shift to the right', { offset: -40 }, { stopOffset: -100 / 4 / 1.33 }],
  ['no factor', { offset: 40, factor: 0 }, { stopOffset: 25 }],
  ['too near the start', { percent: 0.02 }, { transitionPercentFromStart: 0.1 }],
  ['too near the stop', { percent: 0.99 }, { transitionPercentFromStart: 0.9 }],
  ['a small shift at an end', { percent: 0, offset: 2 }, { transitionPercentFromStart: 0.06 }],
  ['short curve', { curve: 0.01 }, { curveStartOffset: 0.05 }],
  ['long curve', { curve: 0.6 }, { curveStartOffset: 0.45 }],
  ['no length', { axis: 'M5,5 L5,5' }, { stopOffset: 0 }],
])('holds its parameters: %s', (_, parameters, expected) => {
  expect(shifted(parameters)).toMatchObject(expected)
})

test('curves are shortened to fit near an end', () => {
  // A crossing at 0.07 less the 0.05 kept free at the end leaves 0.02 for half the transition.
  expect(shifted({ offset: 2, percent: 0.07 }).curveStartOffset).toBeCloseTo(0.02, 12)
})

test.each([
  ['line', 'M0,0 L300,0'],
  ['arc', 'M0,0 A200 200 0 0 1 300,0'],
  ['arc to the other side', 'M0,0 A200 200 0 0 0 300,0'],
])('each curve leaves its piece without a corner: %s', (_, axis) => {
  const segments = shifted({ axis }).arrOffsetArcSegments
  expect(segments).toHaveLength(4)
  const directions = (i: number) => [
    segments[i].getAlignmentAtLength(segments[i].getLength()).rotateDeg,
    segments[i + 1].getAlignmentAtLength(0).rotateDeg,
  ]
  // Joint 1, where the curves meet on the axis, is left out: each curve's centre is chosen to fit
  // its outer piece.
  for (const joint of [0, 2]) {
    const [before, after] = directions(joint)
    expect(after).toBeCloseTo(before, 6)
    expect(segments[joint].ptStop.distance(segments[joint + 1].ptStart)).toBeLessThan(1e-9)
  }
})

test('a very shallow curve is straight', () => {
  // Each curve would go 1800 along for 2 sideways, a radius near 810,000. The normals reach
  // 10,000, never meet, and the chord is used.
  const kinds = shifted({ axis: 'M0,0 L9000,0', offset: 2 }).arrOffsetArcSegments.map((s) => s.declaredClass)
  expect(kinds).toEqual(Array(4).fill('kavri.GeomLine'))
})

// Left of the first arc is towards its centre, so 50 shrinks to 38; for the second it is outwards,
// giving 62.
test.each([
  ['M0,0 L100,0', 'M0,12 L100,12'],
  ['M0,0 A50 50 0 0 1 100,0', 'M12,0 A38 38 0 0 1 88,0'],
  ['M0,0 A50 50 0 0 0 100,0', 'M-12,0 A62 62 0 0 0 112,0'],
])('the axis %s moved to its left', (axis, expected) => {
  const path = new GeomOffsetArc(readSegments(axis))
  path.inflateAxis(12)
  path.calculateOffsetPath()
  expect(path.getSvgPathData()).toBe(expected)
})
