import { describe, expect, test } from 'vitest'
import { readPolyArc } from '../utility/GeomPath'
import {
  type Counter,
  closestCorner,
  counterPathData,
  dragEdge,
  recenterSegment,
  stretchSegment,
} from './counterTop'
import { at } from './plans.testing'
import { directionShaft, stairsPathData } from './stairs'

describe('stairs', () => {
  const treads = { width: 36, depth: 10 }
  const drawn = (path: string) => stairsPathData(readPolyArc(path), treads)
  const outline = (path: string) => drawn(path).slice(drawn(path).lastIndexOf('M'))

  test.each([
    [105, 9, 'M0,18 L100,18 L100,-18 L0,-18 Z'],
    [99.995, 9, 'M0,18 L99.995,18 L99.995,-18 L0,-18 Z'],
    [99.9, 8, 'M0,18 L90,18 L90,-18 L0,-18 Z'],
    [9, 0, 'M0,18 L0,-18 Z'],
  ])('%s inches long have %s lines between their treads', (length, lines, expected) => {
    expect(drawn(`M0,0 L${length},0`).split('M')).toHaveLength(lines + 2)
    expect(outline(`M0,0 L${length},0`)).toBe(expected)
  })

  test('turn a corner, and follow an arc', () => {
    expect(outline('M0,0 L100,0 L100,100')).toBe('M0,18 L82,18 L82,100 L118,100 L118,-18 L0,-18 Z')
    expect(outline('M0,0 L50,0 A50,50 0 0 1 100,50')).toMatch(
      /^M0,18 L50,18 A32 32 .* A68 68 .*50,-18 L0,-18 Z$/,
    )
  })

  test('have their arrow on the right of the first flight, when there is a tread', () => {
    expect(directionShaft(readPolyArc('M0,0 L105,0'), treads)?.getSvgPathData()).toBe('M10,-12 L40,-12')
    expect(directionShaft(readPolyArc('M0,0 L9,0'), treads)).toBeUndefined()
  })
})

describe('a counter top', () => {
  const straight: Counter = { points: [at(0, 0), at(100, 0)], widths: [], corners: [] }
  const bent: Counter = { ...straight, points: [at(0, 0), at(100, 0), at(100, 80)] }

  test.each([
    [8, true, 'L92,12 A8,8 0 0,0 100,4'],
    [8, false, 'L92,12 L100,4'],
    [50, false, 'L88,12 L100,0'],
  ])('with a corner set back by %s, rounded: %s', (setback, rounded, expected) => {
    const { cornerId } = closestCorner(straight, at(90, 9))!
    expect(counterPathData({ ...straight, corners: [{ cornerId, setback, rounded }] })).toBe(
      `M0,12 ${expected} L100,-12 L0,-12 Z`,
    )
  })

  test('keeps the other edge when one is dragged, and its axis in the middle', () => {
    const wide = recenterSegment(dragEdge(bent, 0, 'pos', { cx: 0, cy: 10 }), 0)
    expect([wide.points.join(' '), wide.widths]).toEqual(['0,5 100,5 100,80', [{ width: 34 }, { width: 24 }]])
    expect(counterPathData(wide)).toBe('M0,22 L88,22 L88,80 L112,80 L112,-12 L0,-12 Z')
    expect(recenterSegment(dragEdge(bent, 1, 'neg', { cx: 900, cy: 0 }), 1).widths[1]).toEqual({ width: 240 })
  })

  test('takes along what lies beyond a stretched segment', () => {
    expect(stretchSegment(bent, 0, false, { cx: 20, cy: 7 }).points.join(' ')).toBe('0,0 120,0 120,80')
    expect(stretchSegment(bent, 1, true, { cx: 0, cy: -20 }).points.join(' ')).toBe('0,-20 100,-20 100,80')
  })
})
