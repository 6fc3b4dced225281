/*
 * Checks constructDimensionLineGroup in an open test drawing: the text and place of labels, the
 * path and transform of arrows, and the growth of the extent. Lines come from measuredLine, so
 * each carries its own length as text, and anchors turns the flipped y of the labels back before
 * comparing.
 */
import { beforeEach, expect, test } from 'vitest'
import '../allShapes'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { GeomSize } from '../../utility/GeomSize'
import { constructDimensionLineGroup, measuredLine } from '.'

// The room kept free around a handle depends on the units per pixel of the open diagram.
beforeEach(() => openTestDrawing())

const line = (x1: number, y1: number, x2: number, y2: number) =>
  measuredLine(new GeomPoint(x1, y1), new GeomPoint(x2, y2))

/** With y up. */
const anchors = (group?: SVGElement) =>
  Array.from(group?.querySelectorAll('text') ?? [], (text) => [
    Number(text.getAttribute('x')),
    -Number(text.getAttribute('y')) + 0,
  ])

test('a line becomes an arrow with its length above the middle', () => {
  const group = constructDimensionLineGroup(13, [line(0, 0, 126, 0)])!
  expect(group.textContent).toBe('10 ft 6 in')
  // The base line lies a quarter of the text height above the line, 13 / 4 = 3.25.
  expect(anchors(group)).toEqual([[63, 3.25]])
  const style = ['kvr-agent', 'stroke', 'fill', 'stroke-width'].map((name) => group.getAttribute(name))
  expect(style).toEqual(['cluster', '#4275b7', '#4275b7', '1'])
  // The tip ends 1.5 stroke widths before the line does, at 63 - 1.5 = 61.5; a head is 13 / 3
  // long, so its back is at 57.1667.
  const arrow = group.querySelector('path')!
  expect(arrow.getAttribute('transform')).toBe('translate(63,0)')
  expect(arrow.getAttribute('d')).toBe(
    'M-61.5,0 L61.5,0 M-57.1667,-2.1667 L-61.5,0 L-57.1667,2.1667 Z M57.1667,-2.1667 L61.5,0 L57.1667,2.1667 Z',
  )
})

test('the label stands on the left of the line', () => {
  const anchorOf = (...ends: Parameters<typeof line>) =>
    anchors(constructDimensionLineGroup(12, [line(...ends)]))[0]
  // Left of a line that runs leftwards is below it, so the base line drops by 3 and by the whole
  // text height of 12.
  expect(anchorOf(120, 0, 0, 0)).toEqual([60, -15])
  const [upward, downward] = [anchorOf(0, 0, 0, 120), anchorOf(0, 120, 0, 0)]
  expect([upward[1], downward[1]]).toEqual([45, 45])
  expect(upward[0]).toBeLessThan(-12)
  expect(downward[0]).toBe(-upward[0])
})

test('labels give way to handles and to each other, and a line without room is left out', () => {
  const same = Array.from({ length: 4 }, () => line(0, 0, 600, 0))
  const group = constructDimensionLineGroup(12, same)!
  // The spots are 0.5, 0.33 and 0.66 of 600; the fourth line finds them taken.
  expect(anchors(group).map(([x]) => x)).toEqual([300, 198, 396])
  expect(group.querySelectorAll('path')).toHaveLength(3)
  expect(anchors(constructDimensionLineGroup(12, [same[0]], [null, { x: 300, y: -3 }]))).toEqual([[198, 3]])
  // The spots at 15, 9.9 and 19.8 are too close together to escape the handle.
  expect(constructDimensionLineGroup(12, [line(0, 0, 30, 0)], [{ x: 15, y: 5 }])).toBeUndefined()
  expect(constructDimensionLineGroup(12, [])).toBeUndefined()
})

test('the lines follow the transform, and only an output widens the extent', () => {
  const transform = { angleDeg: 90, ptPin: new GeomPoint(0, 0), translate: new GeomSize(10, 0) }
  const extent = new GeomRect({ x: 10, y: 50 }, { x: 20, y: 60 })
  const group = constructDimensionLineGroup(13, [line(0, 0, 120, 0)], [], extent, transform)!
  expect(group.querySelector('path')!.getAttribute('transform')).toBe('translate(10,60) rotate(90)')
  expect(extent.Width()).toBe(10)
  constructDimensionLineGroup(13, [line(0, 0, 120, 0)], [], extent, transform, true)
  // The arrow reaches 60 - 1.5 = 58.5 to either side of the middle at 60.
  expect([extent.bottom, extent.top]).toEqual([1.5, 118.5])
  expect(extent.left).toBeLessThan(-15)
})
