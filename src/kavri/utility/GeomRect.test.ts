/*
 * Checks rectangle construction, combining, ratio matching and transforms against boxes worked out
 * by hand. The local helper for expected boxes names its edges as left, bottom, right, top and
 * builds them through the two-corner constructor, so a fault there would show up in many cases at
 * once. Turned rectangles are checked through their corners and point tests.
 */
import { expect, test } from 'vitest'
import { GeomAlignRect } from './GeomAlignRect'
import { GeomPoint } from './GeomPoint'
import { GeomRect } from './GeomRect'
import { Matrix } from './Matrix'

const pt = (x: number, y: number) => new GeomPoint(x, y)
const box = (left: number, bottom: number, right: number, top: number) =>
  new GeomRect(pt(left, bottom), pt(right, top))
/**
 * The cast lets the tables pass argument lists that the overloads forbid. Spreading keeps their
 * count, which the constructor looks at.
 */
const make = (...args: unknown[]) => new GeomRect(...(args as []))

test.each([
  ['two corners', [pt(5, 1), pt(2, 7)], '{left:2,top:7,right:5,bottom:1}'],
  ['one point', [{ x: 1, y: 2 }], '{left:1,top:2,right:1,bottom:2}'],
  ['a box', [{ x: 1, y: 2, width: 3, height: 4 }], '{left:1,top:6,right:4,bottom:2}'],
  ['nothing', [null], '{left:0,top:0,right:0,bottom:0}'],
])('made from %s', (_, args, text) => {
  expect(`${make(...args)}`).toBe(text)
})

test.each([[[{ x: 1 }]], [[pt(1, 1), null]], [[pt(1, 1), pt(2, 2), pt(3, 3)]], [[5]]])(
  'refuses %o',
  (args) => {
    expect(() => make(...args)).toThrow(new TypeError('Invalid arguments'))
  },
)

test('accumulates boxes, a flat one included', () => {
  const flat = box(0, 0, 0, 5)
  expect(flat.clone().AccumRect(box(2, 2, 3, 3))).toEqual(box(0, 0, 3, 5))
  // A fresh rectangle is replaced, not joined: including its zero edges would give a box from 0,0
  // to 3,3.
  expect(new GeomRect().AccumRect(box(2, 2, 3, 3))).toEqual(box(2, 2, 3, 3))
})

test('rectangles that touch share points but no area', () => {
  const left = box(0, 0, 2, 2)
  const right = box(2, 0, 4, 2)
  expect(left.DoesIntersect(right)).toBe(false)
  expect(left.IntersectRect(right)).toBeUndefined()
  expect(left.IsPtInside(pt(2, 1)) && right.IsPtInside(pt(2, 1))).toBe(true)
  expect(left.IntersectRect(box(1, 1, 9, 9))).toEqual(box(1, 1, 2, 2))
})

// Starting from ratio 2, each target on either side of it is tried both ways. Equal ratio and
// ratio 0 must leave the box alone.
test.each([
  [1, true, box(0, -1, 4, 3)],
  [1, false, box(1, 0, 3, 2)],
  [4, true, box(-2, 0, 6, 2)],
  [4, false, box(0, 0.5, 4, 1.5)],
  [2, true, box(0, 0, 4, 2)],
  [0, true, box(0, 0, 4, 2)],
])('4 by 2 matched to ratio %d, growing: %s', (ratio, grow, expected) => {
  const rect = box(0, 0, 4, 2)
  rect.matchAspectRatio(ratio, grow)
  expect(rect).toEqual(expected)
})

test('fits into another rectangle, centred', () => {
  const source = box(0, 0, 2, 1)
  const fitted = (target: GeomRect) => source.getTransformedBoundingBox(source.getTransformToRect(target)!)
  expect(fitted(box(10, 10, 14, 14))).toEqual(box(10, 11, 14, 13))
  expect(fitted(box(0, 0, 100, 3))).toEqual(box(47, 0, 53, 3))
  expect(source.getTransformToRect(box(0, 0, 5, 0))).toBeUndefined()
})

test('the bounding box of one with a negative size has its edges in order', () => {
  const rect = new GeomRect({ x: 4, y: 2, width: -4, height: -2 })
  // The shared identity takes a shortcut by reference, while an equal new matrix goes through the
  // four corners, so both paths are covered.
  for (const matrix of [Matrix.identity, new Matrix()])
    expect(rect.getTransformedBoundingBox(matrix)).toEqual(box(0, 0, 4, 2))
})

test('turned rectangles', () => {
  const square = box(-1, -1, 1, 1)
  expect(square.getTransformedBoundingBox(Matrix.rotation(45)).Width()).toBeCloseTo(Math.SQRT2 * 2, 12)
  expect(square.getTransformedSegmentMidPoints(Matrix.translation(5, 5)).join(' ')).toBe('4,5 5,4 6,5 5,6')
  // The turn is about the centre 5,1, so the 10 by 2 box ends up spanning x 4 to 6 and y -4 to 6.
  // The point 9,1 lies in the unturned box only.
  const turned = new GeomAlignRect({ rAlign: box(0, 0, 10, 2), rotateDeg: 90 })
  expect(turned.getPolygonVertices().join(' ')).toBe('4,-4 6,-4 6,6 4,6')
  expect(turned.isPointInside(pt(5, 5.9))).toBe(true)
  expect(turned.isPointInside(pt(9, 1))).toBe(false)
})

test('bisectors', () => {
  expect(box(0, 0, 4, 2).getBisectorsSvgPathData()).toBe('M0,1 L4,1 M2,2 L2,0 ')
})
