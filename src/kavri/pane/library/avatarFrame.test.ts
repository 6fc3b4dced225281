/*
 * Checks the pixel arithmetic of avatarFrame: how a box is scaled within the limits of its type,
 * and how far left of the finger it begins.
 */
import { expect, test } from 'vitest'
import { besideFinger, pixelBox, sideOffset } from './avatarFrame'

const box = (width: number, height: number) => ({ x: -width / 2, y: -height / 2, width, height })

test.each([
  ['symbol', false, [200, 80], 2, [400, 160]],
  ['symbol', false, [200, 80], 0.05, [40, 16]],
  ['symbol', false, [200, 1], 0.5, [400, 2]],
  ['command', false, [200, 80], 2, [50, 20]],
  ['command', true, [200, 80], 2, [100, 40]],
  ['labelunit', true, [200, 80], 2, [50, 20]],
  ['referencePoint', false, [6, 6], 1, [18, 18]],
])('a %s (touch: %s) of %j inches at the zoom %d', (type, isTouch, [width, height], zoom, [w, h]) => {
  expect(pixelBox(box(width, height), zoom, type, isTouch)).toEqual(box(w, h))
})

// The first is low, so its side offset rises from 20 to 60: 20 + 60 + 5 = 85. The second is tall
// and keeps 20.
test.each([
  [40, 16, -85],
  [40, 120, -45],
  [400, 16, -405],
])('a picture of %i by %i pixels begins %i from the finger', (width, height, x) => {
  expect(besideFinger(box(width, height), sideOffset(box(width, height)))).toEqual({ x, y: -height / 2 })
})
