/*
 * Checks that a shape which turns and moves keeps its transform attribute, its matrix and its
 * point conversions in agreement. A small test class supplies the box and the pin, and a new shape
 * is made in a newly opened drawing before each test. Places are computed through the matrix, so
 * the point methods are compared with a second way of getting the same result.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { GeomPoint } from '../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../utility/GeomRect'
import { createSvgElement } from '../../utility/UtilitySvg'
import { agentOf, registerShape } from '../agents'
import { compose } from '../mixin'
import { _ShapeBase } from '../ShapeBase'
import { _MixinTransformTranslateRotate } from './_MixinTransformTranslateRotate'

/** A box of 10 by 4 whose local geometry never turns. */
class Pinned extends compose(_ShapeBase, _MixinTransformTranslateRotate) {
  box = new GeomRect({ x: 0, y: 0, width: 10, height: 4 })
  override getUntransformedBoundingBox(): BoxLike {
    return { x: this.box.left, y: this.box.bottom, width: this.box.Width(), height: this.box.Height() }
  }
  override getRotationPin(mapped: boolean): GeomPoint {
    const pin = this.box.Center()
    // The points are changed in place, so the pin that is returned has gone through the transform.
    if (mapped) this.applyTransformToPoints([pin])
    return pin
  }
}
registerShape('testPinned', Pinned)

let shape: Pinned

beforeEach(() => {
  openTestDrawing()
  shape = agentOf(createSvgElement('g', null, 'testPinned'), Pinned)
})

const place = (x: number, y: number) => String(shape.getTransformMatrix().apply({ x, y }))

test('a move alone is a single translation', () => {
  shape.offset(3, 4)
  expect(shape.node.getAttribute('transform')).toBe('translate(3, 4)')
  expect(shape.getTransformValues()).toEqual({ angleDeg: 0, translate: { cx: 3, cy: 4 } })
})

test('it turns about its pin, or with the pin about a point', () => {
  shape.rotate(90)
  expect(shape.node.getAttribute('transform')).toBe('translate(5, 2) rotate(90) translate(-5, -2)')
  // Seen from the pin (5,2) the corner lies at (-5,-2); a quarter turn makes that (2,-5), hence
  // (7,-3).
  expect(place(0, 0)).toBe('7,-3')
  shape.rotate(-90, new GeomPoint(0, 0))
  // The second turn carries the pin along: the angles cancel, and a plain move by (-3,-7) is left.
  expect([shape.getRotation(), place(0, 0), place(10, 4)]).toEqual([0, '-3,-7', '7,-3'])
})

test('what grows on the right keeps its place on the left', () => {
  shape.rotate(30)
  shape.offset(100, 0)
  const corner = place(0, 4)
  const old = shape.box
  shape.box = new GeomRect({ x: 0, y: 0, width: 50, height: 4 })
  // At 30 degrees a pin shifted by (20,0) would displace the corner, so the move has to go from
  // (100,0) to about (97.3,10).
  shape.refreshTransform(old, shape.box)
  expect(place(0, 4)).toBe(corner)
  expect(String(shape.getTransformValues().ptPin)).toBe('25,2')
})

test('points and moves are brought into the shape and back', () => {
  shape.rotate(40)
  shape.offset(7, 8)
  const point = new GeomPoint(1, 2)
  shape.applyTransformToPoints([point])
  expect(String(point)).toBe(place(1, 2))
  expect(String(shape.getNormalizedPoint(point))).toBe('1,2')
  // An offset has a direction but no place: the turn is undone, while the move by (7,8) plays no
  // part.
  const local = shape.getNormalizedOffset(10, 0)
  expect([Math.hypot(local.cx, local.cy), Math.atan2(local.cy, local.cx)]).toEqual([
    expect.closeTo(10),
    expect.closeTo((-40 * Math.PI) / 180),
  ])
})
