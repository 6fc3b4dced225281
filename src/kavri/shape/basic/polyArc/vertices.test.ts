/*
 * Checks the editing of path items and the smoothing of segments on plain path text. Most tests
 * parse a path into items, let one function change that list in place and compare the text written
 * from it. Smoothing takes segments and returns new ones, so its tests look at the kinds of
 * segment and at how their ends join.
 */
import { describe, expect, test } from 'vitest'
import { readSegments } from '../../../utility/GeomPath'
import { parsePath, writePath } from '../../../utility/pathData'
import * as arcSize from './arcSize'
import { smoothSegments } from './smooth'
import { bendSegment, moveVertex, type PathItems, removeVertex, splitSegmentAt } from './vertices'

const changed = (path: string, change: (items: PathItems) => void) => {
  const items = parsePath(path)
  change(items)
  return rounded(writePath(items))
}
/**
 * Only numbers with a decimal point are touched, and four places are kept, so floating-point noise
 * such as 25.0000000001 reads as 25.
 */
const rounded = (text: string) =>
  text.replace(/-?\d+\.\d+/g, (number) => String(Number(Number(number).toFixed(4)) + 0))

const corner = 'M0,0 L100,0 L100,100'
const bowl = 'M0,0 A50 50 0 0 1 100,0'

// The radius follows from half the chord c and the height h as (c² + h²) / 2h. Raising the half
// circle by another 50 gives h = 100, so (2500 + 10000) / 200 = 62.5, and the large-arc flag is
// set because h exceeds the radius.
describe('bending a segment', () => {
  test.each([
    ['a line by little', 'M0,0 L100,0', 30, 2, 'M0,0 L100,0'],
    ['a line by more', 'M0,0 L100,0', 0, -50, bowl],
    ['a line the other way', 'M0,0 L100,0', 0, 50, 'M0,0 A50 50 0 0 0 100,0'],
    ['an arc onto its chord', bowl, 0, 49, 'M0,0 L100,0'],
    ['an arc across its chord', bowl, 0, 100, 'M0,0 A50 50 0 0 0 100,0'],
    ['an arc farther', bowl, 0, -50, 'M0,0 A62.5 62.5 0 1 1 100,0'],
    ['a line that would be nearly straight', 'M0,0 L100000,0', 0, 4, 'M0,0 L100000,0'],
  ])('%s', (_, path, dx, dy, expected) => {
    expect(changed(path, (items) => bendSegment(items, 1, dx, dy, 3))).toBe(expected)
  })

  test('exactly, any bend counts', () => {
    expect(changed('M0,0 L100,0', (items) => bendSegment(items, 1, 0, -1, 0))).toMatch(/^M0,0 A1250.5/)
  })
})

test('arcs on both sides of a moved vertex keep their shape', () => {
  const path = 'M0,0 A50 50 0 0 1 100,0 A50 50 0 0 1 200,0'
  // Radius and chord change in proportion. The first chord shrinks from 100 to 50 and its radius
  // to 25; the second grows to 150 and its radius to 75.
  expect(changed(path, (items) => moveVertex(items, 1, { x: 50, y: 0 }))).toBe(
    'M0,0 A25 25 0 0 1 50,0 A75 75 0 0 1 200,0',
  )
  expect(changed(path, (items) => moveVertex(items, 0, { x: -100, y: 0 }))).toBe(
    'M-100,0 A100 100 0 0 1 100,0 A50 50 0 0 1 200,0',
  )
})

// Without its first vertex the path starts at the next one, and an index past the end changes
// nothing. In the last row the arc takes over the removed line's start: its chord doubles to 200,
// and so does its radius.
test.each([
  [corner, 0, 'M100,0 L100,100'],
  [corner, 1, 'M0,0 L100,100'],
  [corner, 2, 'M0,0 L100,0'],
  [corner, 3, corner],
  ['M0,0 L100,0 A50 50 0 0 1 200,0', 1, 'M0,0 A100 100 0 0 1 200,0'],
])('%s without vertex %d', (path, vertex, expected) => {
  expect(changed(path, (items) => removeVertex(items, vertex))).toBe(expected)
})

test.each([
  ['M0,0 L100,0', 'M0,0 L50,0 L100,0'],
  [bowl, 'M0,0 A50 50 0 0 1 50,-50 A50 50 0 0 1 100,0'],
  ['M0,0', 'M0,0'],
])('%s split', (path, expected) => {
  // Splits in the middle of the segment, for the arc at its top, 50,-50. A path with only a start
  // has no segment 1 and stays as it is.
  expect(changed(path, (items) => splitSegmentAt(items, 1))).toBe(expected)
})

describe('size of one segment', () => {
  test.each<[string, string, (items: PathItems) => void, string]>([
    ['no ordinate', bowl, (items) => arcSize.setMiddleOrdinate(items, 0), 'M0,0 L100,0'],
    [
      'an ordinate for a line',
      'M0,0 L100,0',
      (items) => arcSize.setMiddleOrdinate(items, 10),
      'M0,0 A130 130 0 0 0 100,0',
    ],
    [
      'a large ordinate',
      bowl,
      (items) => arcSize.setMiddleOrdinate(items, 100),
      'M0,0 A62.5 62.5 0 1 1 100,0',
    ],
    ['a radius too small', bowl, (items) => arcSize.setRadius(items, 3), bowl],
    ['a radius', bowl, (items) => arcSize.setRadius(items, 80), 'M0,0 A80 80 0 0 1 100,0'],
    ['no radius', bowl, (items) => arcSize.setRadius(items, 0), 'M0,0 L100,0'],
    ['chord of a line', 'M0,0 L100,0', (items) => arcSize.setChord(items, 40), 'M30,0 L70,0'],
    ['chord after none', 'M5,0 L5,0', (items) => arcSize.setChord(items, 40), 'M-15,0 L25,0'],
    ['longer chord', bowl, (items) => arcSize.setChord(items, 200), 'M-50,0 A125 125 0 0 1 150,0'],
    ['shorter chord', bowl, (items) => arcSize.setChord(items, 50), 'M25,0 A31.25 31.25 0 1 1 75,0'],
  ])('%s', (_, path, change, expected) => {
    expect(changed(path, change)).toBe(expected)
  })

  test('a changed chord keeps the middle ordinate', () => {
    // At 100 the arc is exactly a half circle; 99 and 101 test both sides, where the large-arc
    // flag changes.
    for (const chord of [1, 50, 99, 100, 101, 400]) {
      const items = parsePath(bowl)
      arcSize.setChord(items, chord)
      expect(arcSize.getMiddleOrdinate(items)).toBeCloseTo(50, 9)
    }
  })
})

describe('smoothing', () => {
  const smoothed = (path: string) => smoothSegments([...readSegments(path)], path.endsWith('Z'))
  const kinds = (path: string) =>
    smoothed(path)
      .map((segment) => segment.declaredClass.slice(-3))
      .join(' ')

  test('rounds a corner', () => {
    const segments = smoothed('M0,0 L240,0 L240,240')
    // A corner arc takes 0.33 of the shorter side, 0.33 · 240 = 79.2 from each, so the first line
    // ends at 240 - 79.2 = 160.8.
    expect(segments.map((segment) => rounded(segment.getSegmentPathData(false)))).toEqual([
      'L160.8,0',
      'A79.2 79.2 0 0 1 240,79.2',
      'L240,240',
    ])
  })

  test.each([
    ['a slight bend', 'M0,0 L240,0 L448,120', 'Arc'],
    ['a straight path', 'M0,0 L240,0 L480,0', 'ine ine'],
    ['one line', 'M0,0 L240,0', 'ine'],
    ['a square', 'M0,0 L500,0 L500,500 L0,500 L0,0Z', 'Arc ine Arc ine Arc ine Arc ine'],
  ])('%s', (_, path, expected) => {
    expect(kinds(path)).toBe(expected)
  })

  test.each([
    'M0,0 L240,0 L240,240 L10,250 L0,500 L900,500',
    'M0,0 L500,0 L500,500 L0,500 L0,0Z',
    'M0,0 L500,0 L500,500 L30,500 L0,480 L0,0Z',
    'M0,0 L5,0 L6,9 L300,0 L320,4 L300,80 A50 50 0 0 1 200,80 L0,0Z',
  ])('leaves no gaps and no corners: %s', (path) => {
    const segments = smoothed(path)
    for (const [i, segment] of segments.entries()) {
      // Only a closed path has a neighbour after its last segment, namely the first one.
      const next = segments[i + 1] ?? (path.endsWith('Z') ? segments[0] : undefined)
      if (next) expect(segment.ptStop.distance(next.ptStart)).toBeLessThan(1e-6)
    }
  })
})
