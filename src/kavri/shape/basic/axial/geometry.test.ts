/*
 * Checks the arithmetic of ticks and text on bare paths, without a drawing. The ticks are compared
 * as path data, and the text by its centre, rotation and the edge that faces the line.
 */
import { describe, expect, test } from 'vitest'
import { readPolyArc } from '../../../utility/GeomPath'
import { placeText, type TextOnLine } from './textPlace'
import { ticksPathData } from './ticks'

describe('ticks', () => {
  const at = (interval: number, startClearance = 0, stopClearance = 0, path = 'M0,0L10,0') => {
    // A length of 4 reaches 2 to each side of the path.
    const ticks = { interval, length: 4, startClearance, stopClearance }
    return ticksPathData(readPolyArc(path), ticks)
  }

  // At every 3 the ticks would be at 0, 3, 6 and 9; clearances of 3.5 and 2 leave 3.5 to 8, so
  // only 6. Round the corner, 8 along the path is the point 4,4 on the upright part, and the tick
  // lies flat.
  test.each([
    ['at whole intervals', at(5), 'M0,2 L0,-2 M5,2 L5,-2'],
    ['clear of arrowheads', at(3, 3.5, 2), 'M6,2 L6,-2'],
    ['on the edge of an arrowhead', at(5, 5), 'M5,2 L5,-2'],
    ['across the path round a corner', at(8, 1, 0, 'M0,0L4,0L4,9'), 'M2,4 L6,4'],
    ['none without an interval', at(0), ''],
    ['none for a negative one', at(-1), ''],
    ['none so dense that they fill the line', at(0.0001), ''],
  ])('%s', (_, drawn, expected) => expect(drawn).toBe(expected))
})

describe('text', () => {
  const text = { size: 10, length: 20, pathWidth: 2, startTerminator: 0, stopTerminator: 0, position: 1 }
  const place = (fields: Partial<TextOnLine>, data = 'M0,0L100,0') => {
    const path = readPolyArc(data)
    const found = placeText({ ...text, pathLength: path.getLength(), ...fields }, (distance, normal) =>
      path.getAlignmentAtLength(distance, normal),
    )!
    const { x, y } = found.rAlign.Center()
    return [x, y, found.rotateDeg, found.alignVert].map((value) =>
      typeof value === 'number' ? Math.round(value * 100) / 100 : value,
    )
  }

  // 7.7 is half the text, 5, plus half the line, 1, plus a gap of 1.7.
  test.each([
    [0, [12, 7.7, 0, 'bottom']],
    [1, [50, 7.7, 0, 'bottom']],
    [2, [88, 7.7, 0, 'bottom']],
    [3, [88, -7.7, 0, 'top']],
    [4, [50, -7.7, 0, 'top']],
    [5, [12, -7.7, 0, 'top']],
  ])('at position %d', (position, expected) => {
    expect(place({ position })).toEqual(expected)
  })

  // Going left, the text stays level and changes sides instead of turning by 180 degrees.
  test.each([
    ['to the left', 'M100,0L0,0', [50, -7.7, 0, 'top']],
    ['up', 'M0,0L0,100', [-7.7, 50, 90, 'bottom']],
    ['down', 'M0,100L0,0', [7.7, 50, 270, 'bottom']],
  ])('of a line that runs %s is never upside down', (_, path, expected) => {
    expect(place({}, path)).toEqual(expected)
  })

  test('stays clear of an arrowhead only where it is', () => {
    // Half the arrowhead takes the place of half the line: 6 + 5 + 1.7 = 12.7, and 15 + 5 + 1.7 =
    // 21.7 below. The far end keeps 7.7.
    expect(place({ position: 0, startTerminator: 12 })[1]).toBe(12.7)
    expect(place({ position: 2, startTerminator: 12 })[1]).toBe(7.7)
    expect(place({ position: 1, stopTerminator: 30 })[1]).toBe(21.7)
  })
})
