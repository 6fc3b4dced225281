/*
 * Checks createAngleIndicator in a test drawing: the plain corner at 90 degrees, and the arc,
 * label text, label side and font size at other angles. A shared helper lends the viewport as
 * parent and checks that the mark comes back detached.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../diagram/drawing.testing'
import { kavri } from '../kavri'
import './allShapes'
import { GeomPoint } from '../utility/GeomPoint'
import { createAngleIndicator } from './angleIndicator'

beforeEach(() => openTestDrawing())

const right = new GeomPoint(10, 0)
const middle = new GeomPoint(8, 8)
const top = new GeomPoint(0, 10)
const mark = (angle: number, points: [GeomPoint, GeomPoint, GeomPoint], reflex?: boolean) => {
  const { viewport } = kavri.diagramManager
  const indicator = createAngleIndicator(angle, 10, points, viewport, reflex)!
  expect(indicator.parentNode).toBeNull()
  return indicator
}

test('a right angle is a corner without a label', () => {
  const corner = mark(90, [right, middle, top])
  expect([corner.localName, corner.getAttribute('d')]).toEqual(['path', 'M10,0 L8,8 L0,10'])
})

// The arc text reads as rotation, large-arc flag, sweep flag and end point. Swapping the ends
// turns the sweep from 1 to 0 and moves the label; the reflex row forces sweep 1, and 271 > 180
// sets the large-arc flag.
test.each([
  ['counter-clockwise', 89, [right, middle, top], false, '0 0 1 0,10', 4],
  ['clockwise', 89, [top, middle, right], false, '0 0 0 10,0', 1],
  ['reflex', 271, [top, middle, right], true, '0 1 1 10,0', 4],
] as const)(
  '%s: an arc that bulges to the middle, with its angle',
  (_, angle, points, reflex, arc, position) => {
    const line = mark(angle, [...points], reflex)
    expect(line.querySelector('[kvr-role="core"]')?.getAttribute('d')).toContain(arc)
    expect(line.querySelector('metadata')?.getAttribute('ntxtPosition')).toBe(String(position))
    const label = line.querySelector('[kvr-agent="text"]')
    expect(label?.querySelector('metadata')?.getAttribute('stext')).toBe(`${angle}°`)
    expect(label?.getAttribute('font-size')).toBe('13')
  },
)
