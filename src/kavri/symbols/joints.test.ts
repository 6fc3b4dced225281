/*
 * Checks that dragging a part and placing it agree. A drag gives a rotation or a scale, that value
 * goes back into the joint, and the new placement must put the handle where the drag ended. Tests
 * that need another rotation or scale spread the shared trailer into a copy, so it stays as it is.
 */
import { expect, test } from 'vitest'
import { GeomPoint } from '../utility/GeomPoint'
import { Matrix } from '../utility/Matrix'
import { dragJoint, findRoots, frameForChildren, handlePoint, placeJoint } from './joints'

/** From -6 to 42 on the x axis. */
const trailer = {
  pin: new GeomPoint(0, 0),
  handle: new GeomPoint(36, 0),
  edgeToPin: 6,
  edgeToHandle: 6,
  rotation: 0,
  scale: 1,
}
const at = (matrix: Matrix, x: number, y = 0) => matrix.apply({ x, y }).toString()

// A mirrored frame reverses the sense of turning: the handle still goes from 36,0 to 0,36, but the
// joint has to hold -90 for it.
test.each([
  ['a quarter turn to the left', Matrix.identity, [-36, 36], 90, '0,36'],
  ['a quarter turn to the right', Matrix.identity, [-36, -36], 270, '0,-36'],
  ['back to the start', Matrix.identity, [0, 0], 0, '36,0'],
  ['in a mirrored symbol', Matrix.scaling(1, -1), [-36, 36], -90, '0,36'],
  ['in a turned and moved one', Matrix.translation(100, 0).rotate(90), [-36, -36], 90, '64,0'],
])('a part follows its handle: %s', (_, frame, [dx, dy], rotation, handle) => {
  const drag = dragJoint(frame, trailer, dx, dy)
  expect([drag.rotation, drag.scale]).toEqual([expect.closeTo(rotation), expect.closeTo(1)])
  const placement = placeJoint(frame, { ...trailer, rotation: drag.rotation })
  expect([at(placement, 36), at(placement, 0)]).toEqual([handle, at(frame, 0)])
})

test('12 inches more on 48 give the scale 1.25, and the overhangs keep their length', () => {
  // The length includes both overhangs, 6 + 36 + 6 = 48, so the scale is (48 + 48 - 36) / 48.
  const { scale } = dragJoint(Matrix.identity, trailer, 12, 0)
  expect(scale).toBeCloseTo(1.25)
  const stretched = { ...trailer, scale: 1.25 }
  const placement = placeJoint(Matrix.identity, stretched)
  // Stretching starts from the near end at -6, so the far end goes to -6 + 1.25 * 48 = 54, and the
  // handle stays 6 short of that.
  expect([at(placement, -6, 10), at(placement, 42)]).toEqual(['-6,10', '54,0'])
  expect(handlePoint(placement, stretched)?.toString()).toBe('48,0')
  expect(dragJoint(Matrix.identity, stretched, -12, 0).scale).toBeCloseTo(1)
})

test('children hang at the stretched handle, turned but in their own size', () => {
  const frame = frameForChildren(Matrix.identity, { ...trailer, rotation: 90, scale: 2 })
  // The handle is at -6 + 2 * 42 = 84, while 10 inches on a child remain 10.
  expect([at(frame, 36), at(frame, 46)]).toEqual(['0,84', '0,94'])
})

test('in an enlarged symbol the handle stays on the hitch', () => {
  expect(handlePoint(Matrix.scaling(2), trailer)?.toString()).toBe('72,0')
})

test('a part without length gets no scale', () => {
  const point = { ...trailer, handle: trailer.pin, edgeToPin: 0, edgeToHandle: 0 }
  // The division by a length of 0 gives no finite number.
  expect(dragJoint(Matrix.identity, point, 5, 5).scale).toBeUndefined()
})

test('parts in a ring are roots; those that hang from it, or from nothing, are not', () => {
  // 2 and 3 form a ring, 5 is its own parent, and the parent of 6 has no entry. From 4 the walk
  // enters the ring without meeting 4 again, so only the limit on steps ends it.
  const parents = { 1: undefined, 2: 3, 3: 2, 4: 3, 5: 5, 6: 9, 7: 1 }
  const roots = findRoots(new Map(Object.entries(parents).map(([key, parent]) => [Number(key), parent])))
  expect(roots).toEqual([1, 2, 3, 5])
})
