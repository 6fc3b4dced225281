/*
 * Checks the arithmetic of handle drags, mainly on a 4 by 2 rectangle: the new size, the vertex
 * that stays, and turns in degrees. The rectangle starts at the origin and y grows towards its
 * top, so the left bottom vertex is (0,0).
 */
import { expect, test } from 'vitest'
import { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { type Corner, resizeByCorner, resizeBySide, type Side, turnByDrag, turnToAxis } from './rectHandles'

const vertices = (width: number, height: number) => new GeomRect({ x: 0, y: 0, width, height }).getVertices()

// For 'lt' the corner (0,2) goes to (4,10), which is 10 away from the fixed (4,0). For 'rt' (4,2)
// goes to (-4,-2); a distance has no sign, so the old size comes back.
test.each<[string, Corner, [number, number], [number, number], number]>([
  ['the diagonal becomes 10 long', 'lt', [4, 8], [8.9443, 4.4721], 2],
  ['across the fixed corner it grows again', 'rt', [-8, -4], [4, 2], 1],
])('a corner keeps the proportions: %s', (_, corner, [dx, dy], size, fixed) => {
  const result = resizeByCorner(vertices(4, 2), corner, dx, dy)
  expect(result.widthNew).toBeCloseTo(size[0], 4)
  expect(result.heightNew).toBeCloseTo(size[1], 4)
  expect(result.indexAlignVertex).toBe(fixed)
})

// Without height the aspect is Infinity, and 5 / Infinity is 0. Without width the aspect is 0, and
// the height becomes 0 / 0.
test('a shape without height keeps none; one without width has no finite size', () => {
  expect(resizeByCorner(vertices(4, 0), 'rt', 1, 0)).toMatchObject({ widthNew: 5, heightNew: 0 })
  expect(resizeByCorner(vertices(0, 4), 'rt', 0, 1).heightNew).toBeNaN()
})

// Movement along the side counts too: 'mr' goes from (4,1) to (4,4), which is 5 away from (0,1).
test.each<[Side, [number, number], [number, number], number]>([
  ['mr', [0, 3], [5, 2], 0],
  ['ml', [-2, 0], [6, 2], 2],
  ['mt', [0, 1], [4, 3], 1],
  ['mb', [0, 1], [4, 1], 3],
])('side %s changes one dimension', (side, [dx, dy], [widthNew, heightNew], indexAlignVertex) => {
  expect(resizeBySide(vertices(4, 2), side, dx, dy)).toMatchObject({ widthNew, heightNew, indexAlignVertex })
})

test.each([
  [88.4, 90],
  [86.9, 86.9],
  [359, 360],
  [2.9, 0],
])('a rotation of %s snaps to %s', (rotation, snapped) => {
  const turned = rotation + turnToAxis(rotation)
  // 360 and 0 are the same direction, so both sides are reduced to one turn before they are
  // compared.
  expect(((turned % 360) + 360) % 360).toBeCloseTo(snapped % 360)
})

test('a turn is rounded to a tenth of a degree', () => {
  const center = new GeomPoint(0, 0)
  expect(turnByDrag(center, new GeomPoint(10, 0), new GeomPoint(10, 3))).toBe(16.7)
})
