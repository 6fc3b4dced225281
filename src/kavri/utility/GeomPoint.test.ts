/*
 * Exercises points, vectors, sizes and matrices with tables of worked numbers, y pointing up and
 * positive angles turning counter-clockwise. Methods that move a point change it in place, so a
 * test calls them first and then looks at the same object. Snapping and the canvas limits depend
 * on `kavri.diagramManager`, global state that a test replaces with a small stub just before use.
 * The last stub stays in place, so a new test that needs one must install its own.
 */
import { describe, expect, test } from 'vitest'
import { kavri } from '../kavri'
import { GeomPoint } from './GeomPoint'
import { GeomRect } from './GeomRect'
import { GeomSize } from './GeomSize'
import { GeomVector } from './GeomVector'
import { Matrix } from './Matrix'

const pt = (x: number, y: number) => new GeomPoint(x, y)
/**
 * Shared by the tests below, so it must stay at 0,0: use it as anchor or center, and clone it
 * before calling a method that moves the receiver.
 */
const origin = pt(0, 0)

/**
 * For results that pass through sines or roots. Unlike `toEqual`, `toBeCloseTo` also takes -0 for
 * 0.
 */
function expectPoint(point: GeomPoint, x: number, y: number) {
  expect(point.x).toBeCloseTo(x, 10)
  expect(point.y).toBeCloseTo(y, 10)
}

test.each([
  [pt(12, 0.5), false, '12,0.5'],
  [pt(1.23456, -0.00001), false, '1.2346,-0'],
  [pt(0.00001, -0), false, '0,0'],
  [pt(100, Math.PI), false, '100,3.1416'],
  [pt(0.0000001, 2), true, '1e-7,2'],
  [pt(Number.NaN, 2), false, ''],
  [new GeomPoint(), true, ''],
])('text of a point: %o', (point, full, text) => {
  // A small negative number rounds to "-0" and keeps its sign, while a coordinate that is -0
  // itself prints as "0". One NaN coordinate is enough to empty the text.
  expect(point.toString(full)).toBe(text)
})

test.each([
  [1, 0, 0],
  [1, 1, 45],
  [0, 1, 90],
  [-1, 0, 180],
  [-1, -0, 180],
  [0, -1, 270],
  [1, -1e-20, 0],
  [0, 0, 0],
])('direction of (%d, %d) is %d° counter-clockwise', (x, y, degrees) => {
  // The row (1, -1e-20) guards the upper end of the range: adding 2π to so small a negative angle
  // rounds to 2π itself, and the remainder brings it back to 0.
  const radians = (degrees * Math.PI) / 180
  expect(origin.AngleFromHorizontal(pt(x, y))).toBeCloseTo(radians, 14)
  expect(origin.AngleToHorizontal(pt(x, y))).toBeCloseTo((2 * Math.PI - radians) % (2 * Math.PI), 14)
})

test('angle at a point has no direction toward itself', () => {
  // A point equal to the vertex gives no direction, hence the fixed quarter turn; NaN is not equal
  // to zero, so it passes that check and reaches the result.
  expect(origin.AngleBetween(origin, pt(3, 3))).toBe(Math.PI / 2)
  expect(origin.angleBetweenDeg(pt(5, 0), pt(-2, 1e-9))).toBeCloseTo(180, 6)
  expect(origin.angleBetweenDeg(pt(Number.NaN, 0), pt(1, 0))).toBeNaN()
})

describe('moves', () => {
  test.each([
    [pt(0, 0), pt(3, 4), 10, 6, 8],
    [pt(0, 0), pt(3, 4), -5, -3, -4],
    [pt(7, 1), pt(2, 1), 1, 6, 1],
    [pt(2, 2), pt(2, 2), 5, 2, 2],
    [pt(2, 2), pt(9, 2), Number.NaN, 2, 2],
  ])('%o toward %o by %d', (point, target, distance, x, y) => {
    // The gap from 0,0 to 3,4 is 5, so a distance of 10 moves by 10 · 0.6 and 10 · 0.8. A zero gap
    // or a NaN distance leaves the point where it is.
    point.offsetToward(target, distance)
    expect([point.x, point.y]).toEqual([x, y])
  })

  test.each([
    ['outward', 1, 0, undefined, true, 11, 0],
    ['inward', -1, 0, undefined, true, 9, 0],
    ['across the line', 0, 1, undefined, false, 10, 0],
    ['too little along the line', 0.5, 1, 0.6, false, 10, 0],
  ])('nudge %s', (_, dx, dy, minimum, moved, x, y) => {
    // Turning point and nudge together must not change the outcome. Without a minimum, even a tiny
    // part along the line would move the point a whole step, so the sideways row needs a product
    // of exactly zero.
    for (const turn of [0, 90, 180, 270]) {
      const point = pt(10, 0)
      const nudge = pt(dx, dy)
      point.rotateDeg(turn, origin)
      nudge.rotateDeg(turn, origin)
      expect(point.nudgeToward(origin, nudge.x, nudge.y, 1, minimum)).toBe(moved)
      point.rotateDeg(-turn, origin)
      expectPoint(point, x, y)
    }
  })

  test('quarter turns are exact', () => {
    const point = pt(100000.1, 3)
    // Compared exactly: with `Math.cos(Math.PI / 2)`, about 6e-17, the y would become
    // 1.0000000000000002 instead of 1.
    point.rotateDeg(90, pt(100000.1, 1))
    expect([point.x, point.y]).toEqual([100000.1 - 2, 1])
  })

  test('proximity includes the tolerance', () => {
    expect(origin.proximityTest(pt(3, 4), 5)).toBe(true)
    expect(origin.proximityTest(pt(3, 4.001), 5)).toBe(false)
  })
})

describe('snapping', () => {
  test.each([
    [pt(10, 1), Math.sqrt(101), 0],
    [pt(7, 7), 7, 7],
    [pt(-1, 10), 0, Math.sqrt(101)],
    [pt(-10, -1), -Math.sqrt(101), 0],
  ])('%o to a multiple of 15°', (point, x, y) => {
    // The distance survives the turn: 10,1 lies at about 5.7°, which rounds to 0°, and lands √101
    // from the origin.
    expect(point.snapToAxisAlignedAngle(origin)).toBe(true)
    expectPoint(point, x, y)
  })

  test('the angle from a reference keeps its side', () => {
    // The measured angle is unsigned, about 84.3° for both sides, and rounds to 90°. The side has
    // to come from the sense of rotation.
    for (const side of [1, -1]) {
      const point = pt(0.1, side)
      expect(point.snapToAngle(pt(1, 0), origin)).toBe(true)
      expectPoint(point, 0, side * Math.sqrt(1.01))
    }
    expect(origin.clone().snapToAngle(pt(1, 0), origin)).toBeUndefined()
  })

  test.each([
    ['3 pixels beside', pt(3, 500), pt(0, 500)],
    ['3 pixels above', pt(500, 3), pt(500, 0)],
    ['0.4° off the vertical', pt(7, 1000), pt(0, 1000)],
    ['0.4° off the horizontal, to the left', pt(-1000, -7), pt(-1000, 0)],
    ['far from both', pt(50, 1000), pt(50, 1000)],
    ['would fall onto the anchor', pt(3, 0), pt(3, 0)],
  ])('on the screen: %s', (_, point, expected) => {
    // Device and user coordinates coincide here, so 3 units are 3 pixels.
    Object.assign(kavri, { diagramManager: { userPtToDevicePt: (p: GeomPoint) => p.clone() } })
    const free = Object.assign(point.clone(), { snapped: true })
    point.SnapPoint(origin)
    free.SnapPoint(origin)
    expect(point.toString()).toBe(expected.toString())
    expect(free.isEqual(expected)).toBe(point.isEqual(free))
  })
})

test('vectors and sizes take only what they know', () => {
  // Unknown keys, NaN and values of the wrong type count as 0.
  expect(new GeomVector({ vx: 1, vy: 2 } as object)).toEqual(new GeomVector(0, 0))
  expect(new GeomVector({ x: 1, y: Number.NaN })).toEqual(new GeomVector(1, 0))
  expect(new GeomVector(1, 0).normal().cross(new GeomVector(1, 0))).toBe(-1)
  expect(new GeomSize(5 as never)).toEqual(new GeomSize(0, 0))
  expect(`${new GeomSize({ cx: 1.5, cy: -2 })}`).toBe('1.50,-2.00')
})

test('a move stays inside the canvas or on a line', () => {
  Object.assign(kavri, { diagramManager: { rCanvasLimits: new GeomRect(pt(-100, 100), pt(100, -100)) } })
  const move = new GeomSize(50, -500)
  // The rectangle has 20 left to the right edge and 100 to the bottom, which caps the move on each
  // axis separately.
  move.constrainToCanvas(new GeomRect(pt(60, 0), pt(80, 10)))
  expect(move).toEqual(new GeomSize(20, -100))
  const along = new GeomSize(3, 1)
  // The line runs along (1, 1), so the move (3, 1) keeps its projection, (3 + 1) / 2 on both axes.
  along.constrainOntoLine({ ptStart: pt(1, 1), ptStop: pt(3, 3) } as never)
  expect(along).toEqual(new GeomSize(2, 2))
})

describe('matrix', () => {
  test.each([
    ['matrix(1,0,0,1,1e-7,12.5)', 'matrix(1,0,0,1,1e-7,12.5)'],
    ['scale(1, -1) translate(5px, 7PX)', 'matrix(1,0,0,-1,5,-7)'],
    ['scale(1, -1),rotate(-90)', 'matrix(0,1,1,0,0,0)'],
    ['translate(10 20), rotate(90), translate(-10-20)', 'matrix(0,1,-1,0,30,10)'],
    ['rotate(90 10 20)', 'matrix(0,1,-1,0,30,10)'],
    ['', 'matrix(1,0,0,1,0,0)'],
    ['scale(2) rotate(1,2)', 'matrix(1,0,0,1,0,0)'],
    ['translate(a)', 'matrix(1,0,0,1,0,0)'],
    ['translate(1) nonsense', 'matrix(1,0,0,1,0,0)'],
  ])('reads %s', (text, expected) => {
    // A product with a negative factor can leave -0, which means the same matrix but prints
    // differently.
    const plain = (matrix: Matrix) => `${matrix}`.replaceAll('-0,', '0,')
    expect(plain(Matrix.parse(text))).toBe(expected)
    expect(plain(Matrix.parse(expected))).toBe(expected)
  })

  test('a long text takes time for its letters, not for all pairs of them', () => {
    // Long runs of blanks before, between and after the parts would cost about 10^12 steps if each
    // start were tried with each end. The limit of ten seconds is generous for linear work.
    const blanks = ' '.repeat(1_000_000)
    const start = performance.now()
    for (const text of [`${blanks}x`, `scale(2)${blanks}x`, `scale${blanks}x`, `${blanks},${blanks}x`])
      expect(Matrix.parse(text)).toEqual(Matrix.identity)
    expect(Matrix.parse(`${blanks}scale(2)${blanks},${blanks}scale(2)`).a).toBe(4)
    expect(performance.now() - start).toBeLessThan(10_000)
  })

  test('inverse leads back', () => {
    // The far center gives the matrix a large translation, so the way back also tests the loss of
    // digits.
    const matrix = Matrix.rotation(30, pt(1e5, 7)).scale(2, -3).translate(4, 5)
    expectPoint(matrix.inverse().apply(matrix.apply(pt(3, 9))), 3, 9)
    expect(() => Matrix.scaling(0).inverse()).toThrow('no inverse')
  })
})
