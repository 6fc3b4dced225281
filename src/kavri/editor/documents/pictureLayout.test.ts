import { expect, test } from 'vitest'
import { pictureMapper } from '../../diagram/attachmentPositions'
import { GeomRect } from '../../utility/GeomRect'
import { layOutPicture } from './pictureLayout'

const wide = { width: 20, height: 10 }
const high = { width: 10, height: 20 }

test.each([
  ['wide', { width: 1000, height: 1000 }, wide, [1000, 1000], [0, 250, 1000, 500]],
  ['wide, trimmed', { width: 1000, height: 1000, trim: true }, wide, [1000, 500], [0, 0, 1000, 500]],
  ['high, with a margin', { width: 220, height: 420, margin: 10 }, high, [220, 420], [10, 10, 200, 400]],
  [
    'high, trimmed',
    { width: 500, height: 220, margin: 10, trim: true },
    high,
    [120, 220],
    [10, 10, 100, 200],
  ],
])('a drawing in its picture: %s', (_, options, drawing, size, place) => {
  const { width, height, content } = layOutPicture(options, drawing)
  expect([width, height]).toEqual(size)
  expect([content.x, content.y, content.width, content.height]).toEqual(place)
})

test('a part of the drawing is found in the picture, as far as it shows there', () => {
  const drawing = new GeomRect({ x: -100, y: 50 }, { x: 100, y: -50 })
  const part = new GeomRect({ x: 0, y: 25 }, { x: 150, y: 0 })
  const size = { width: 420, height: 420, margin: 10, trim: false }
  expect(pictureMapper(drawing, size)(part)).toEqual({ left: 210, top: 160, right: 410, bottom: 210 })
  const trimmed = { left: 210, top: 60, right: 410, bottom: 110 }
  expect(pictureMapper(drawing, { ...size, trim: true })(part)).toEqual(trimmed)
})
