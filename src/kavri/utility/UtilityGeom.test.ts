/*
 * Checks intersections, ellipses, corner arcs and path offsets against values that can be worked
 * out by hand, and against properties that must survive any change of position or direction. The
 * random test complements these with degenerate shapes, for which it asks just for finite results.
 * Points are mostly compared as texts, which keeps the tables short.
 */
import { describe, expect, test } from 'vitest'
import { GeomArc } from './GeomArc'
import { GeomLine } from './GeomLine'
import { GeomPathOffset } from './GeomPathOffset'
import { GeomPoint } from './GeomPoint'
import { GeomPolyArc } from './GeomPolyArc'
import { Matrix } from './Matrix'
import {
  createTransitionArc,
  getCircleIntersections,
  getCirclePointsArcIntersectingArc,
  getCirclePointsArcIntersectingLine,
  getCircleSegments,
  getEllipseSegments,
  getGeomSegments,
  getIntersectPoints,
  getRightAngleIndicatorPoints,
} from './UtilityGeom'

const pt = (x: number, y: number) => new GeomPoint(x, y)
const line = (x1: number, y1: number, x2: number, y2: number) => new GeomLine(pt(x1, y1), pt(x2, y2))
/**
 * Just the first quarter of the circle. The functions for circle points still find crossings
 * outside it, since they work on the whole circle.
 */
const circleArc = (x: number, y: number, r: number) => getCircleSegments(pt(x, y), r)[0]
const texts = (points: readonly GeomPoint[] | undefined) => points?.map(String)

describe('circles', () => {
  // For the first row x = (16 + 25 - 9) / 8 = 4 and y = ±√(25 - 16) = ±3. Touching circles give
  // their point twice; circles too far apart, concentric or one inside the other give undefined.
  test.each([
    [4, 5, 3, ['4,-3', '4,3']],
    [2, 1, 1, ['1,0', '1,0']],
    [3, 1, 1, undefined],
    [0, 1, 1, undefined],
    [1, 5, 3, undefined],
  ])('centres %d apart, radii %d and %d', (distance, r1, r2, expected) => {
    expect(texts(getCircleIntersections(pt(0, 0), r1, pt(distance, 0), r2))).toEqual(expected)
  })

  test('of arcs that only touch from outside don’t cross', () => {
    expect(getCirclePointsArcIntersectingArc(circleArc(0, 0, 1), circleArc(2, 0, 1))).toHaveLength(0)
    expect(getCirclePointsArcIntersectingArc(circleArc(0, 0, 5), circleArc(4, 0, 3))).toHaveLength(2)
  })

  // The line ends at x = 3, so lengthening by 2 just reaches the circle at 5. A line without
  // length crosses nothing.
  test.each([
    [line(-10, 0, 10, 0), 0, ['5,0', '-5,0']],
    [line(0, 0, 3, 0), 0, []],
    [line(0, 0, 3, 0), 2, ['5,0']],
    [line(0, 6, 3, 6), 0, []],
    [line(1, 1, 1, 1), 0, []],
  ])('and the line %o', (path, lengthening, expected) => {
    expect(texts(getCirclePointsArcIntersectingLine(circleArc(0, 0, 5), path, lengthening))).toEqual(expected)
  })
})

test.each([
  ['M-10,1 L10,2', 'M0,-5 L1,5'],
  ['M-10,1 L10,2', 'M-5,0 A5 5 0 0 0 5,0'],
  ['M-5,0 A5 5 0 1 0 0,-5', 'M-8,1 A8 8 0 0 0 4,-4'],
  ['M-5,0 A5 5 0 1 0 0,-5', 'M-20,-4 A30 30 0 0 0 20,-3'],
])('%s and %s cross in the same places, however they are told', (first, second) => {
  const [[a], [b]] = [getGeomSegments(first), getGeomSegments(second)]
  const expected = getIntersectPoints(a, b)
  expect(expected.length).toBeGreaterThan(0)
  // The mirror image flips the direction in which arcs turn, and the far translation shows whether
  // precision suffers at large coordinates.
  for (const matrix of [
    Matrix.identity,
    Matrix.rotation(77),
    Matrix.translation(1e5, -1e5),
    Matrix.scaling(-1, 1),
  ]) {
    const [p, q] = [a.cloneTransformed(matrix), b.cloneTransformed(matrix)]
    // `reverse` changes a segment in place, hence the clones.
    const [pBack, qBack] = [p.clone(), q.clone()]
    pBack.reverse()
    qBack.reverse()
    for (const pair of [
      [p, q],
      [q, p],
      [pBack, q],
      [p, qBack],
    ]) {
      const points = getIntersectPoints(pair[0], pair[1])
      expect(points).toHaveLength(expected.length)
      for (const point of expected) {
        // The order of the points may differ, so each expected one is compared with the nearest
        // found.
        expect(Math.min(...points.map((found) => found.distance(matrix.apply(point))))).toBeLessThan(1e-6)
      }
    }
  }
})

test('a million random pairs cross without a fault', () => {
  let seed = 1
  // Whole numbers in a small range make ends meet, segments overlap and arcs degenerate.
  const random = (range: number) => {
    // The product stays below 2 ** 53, so it is exact, and the fixed seed repeats the same pairs
    // in each run.
    seed = (seed * 48271) % 2147483647
    // A range of 6 gives -6 to 6.
    return (seed % (2 * range + 1)) - range
  }
  const segment = (range: number) => {
    const [ptStart, ptStop] = [pt(random(range), random(range)), pt(random(range), random(range))]
    if (random(1) < 0) return new GeomLine(ptStart, ptStop)
    // May be 0, or too small to span the two ends.
    const r = Math.abs(random(range))
    return new GeomArc({ ptStart, ptStop, r, largeArcFlag: random(9) > 0, sweepFlag: random(9) > 0 })
  }
  // Small and huge segments alternate, so the pairs also mix the two scales and include each
  // segment with itself.
  const segments = Array.from({ length: 1000 }, (_, i) => segment(i % 2 ? 6 : 200_000))
  let crossings = 0
  let invalid = 0
  for (const a of segments) {
    for (const b of segments) {
      for (const { x, y } of getIntersectPoints(a, b)) {
        crossings++
        if (!Number.isFinite(x) || !Number.isFinite(y)) invalid++
      }
    }
  }
  expect(invalid).toBe(0)
  // Guards against passing merely because hardly anything crossed.
  expect(crossings).toBeGreaterThan(100_000)
})

test('an outer corner is rounded about its vertex', () => {
  // The two outer lines run 2 away from the vertex (10, 0), so the arc of radius 2 starts at the
  // end of one and stops at the start of the other.
  const arc = createTransitionArc(line(0, 2, 10, 2), line(12, 0, 12, -9), line(0, 0, 10, 0), 2)
  expect(arc.getSvgPathData()).toBe('M10,2 A2 2 0 0 0 12,0')
  expect(arc.getCircleCenter().distance(pt(10, 0))).toBeCloseTo(0, 12)
})

test.each([
  [5, 5, 0],
  [9, 2, 30],
  [1, 6, -80],
])('ellipse of %d by %d, turned by %d°', (a, b, rotation) => {
  const segments = getEllipseSegments(pt(100, 50), a, b, rotation)
  expect(segments).toHaveLength(32)
  for (const [i, segment] of segments.entries()) {
    expect(segment.declaredClass).toBe('kavri.GeomArc')
    // The remainder joins the last arc to the first, so the loop must close.
    expect(segment.ptStop.distance(segments[(i + 1) % 32].ptStart)).toBeLessThan(1e-12)
    // Turning the original point would spoil the loop built below.
    const { ptStart } = segment.clone()
    ptStart.rotateDeg(-rotation, pt(100, 50))
    // Allows a deviation of 0.00005. The circle needs most of it: its second half axis is drawn as
    // 5.0001, and (5.0001 / 5) ** 2 is about 1.00004.
    expect(((ptStart.x - 100) / a) ** 2 + ((ptStart.y - 50) / b) ** 2).toBeCloseTo(1, 4)
  }
  const loop = new GeomPolyArc(segments, true)
  expect(loop.isPointInShape(pt(100, 50))).toBe(true)
})

test('right-angle mark', () => {
  const mark = (width: number, out?: GeomPoint) =>
    getRightAngleIndicatorPoints(1, pt(0, 0), pt(5, 0), width, pt(0, 5), width, out).join(' ')
  const corner = pt(0, 0)
  expect(mark(0)).toBe('1,0 1,1 0,1')
  // Each leg of width 0.5 pushes the mark by half of that, 0.25, along the other leg.
  expect(mark(0.5, corner)).toBe('1.25,0.25 1.25,1.25 0.25,1.25')
  // The vertex passed as `out` was overwritten with its moved position.
  expect(corner).toEqual(pt(0.25, 0.25))
})

test('path offsets', () => {
  // Two numbers instead of three count as none.
  expect(new GeomPathOffset(...([1, 2] as unknown as [number, number, number]))).toEqual(new GeomPathOffset())
  const path = { kavriAgent: () => new GeomPolyArc([line(0, 0, 10, 0)]) as never }
  expect(new GeomPathOffset(5, 0.5, -3).distance(path)).toBe(3)
  const beyond = new GeomPathOffset(13, 1.3, 4)
  // 13 lies 3 beyond the end of the path and 4 to the side, so the distance is √(9 + 16) = 5. The
  // limit of the proximity test is inclusive.
  expect(beyond.distance(path)).toBe(5)
  expect(beyond.proximityTest(path, 4.9)).toBe(false)
  expect(beyond.proximityTest(path, 5)).toBe(true)
  expect(beyond.ptClosest).toEqual(pt(10, 0))
})
