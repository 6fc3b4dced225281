/*
 * Describes paths as SVG text, runs `GeomPolyArc` operations on them and mostly compares the text
 * that comes out, so an expected value also fixes the order, direction and joints of the segments.
 * Distances along a path start at its first point, and a positive normal lies to the left of the
 * direction of travel. Several tests repeat the work on a reversed or transformed path, where the
 * answer must agree. The path changes in place, so such a test builds a second one from the same
 * text.
 */
import { describe, expect, test } from 'vitest'
import { itemsOf, readSegments } from './GeomPath'
import { GeomPoint } from './GeomPoint'
import { GeomPolyArc } from './GeomPolyArc'
import { GeomRect } from './GeomRect'
import { Matrix } from './Matrix'
import { parsePath, writePath } from './pathData'

const pt = (x: number, y: number) => new GeomPoint(x, y)
/**
 * A `Z` yields no segment of its own, so closedness is passed separately. The segments come from a
 * cache shared by text; changing them directly would alter later tests that use the same text.
 */
const path = (text: string) => new GeomPolyArc(readSegments(text), text.endsWith('Z'))
const box = (left: number, bottom: number, right: number, top: number) =>
  new GeomRect(pt(left, bottom), pt(right, top))

/**
 * A left turn of total length 20: the inside of the corner is at positive normals.
 */
const corner = 'M0,0 L10,0 L10,10'
/**
 * The last side is spelled out before the `Z`, because closing the path adds no segment. The
 * perimeter is 40.
 */
const square = 'M0,0 L10,0 L10,10 L0,10 L0,0Z'
/** A running track: two straights and two half circles. */
const track = 'M0,0 L20,0 A5 5 0 0 1 20,10 L0,10 A5 5 0 0 1 0,0Z'

test.each([corner, square, track, 'M0,0 A5 5 0 0 1 10,0'])('writes what it read: %s', (text) => {
  expect(path(text).getSvgPathData()).toBe(text)
})

test('an empty path has no places', () => {
  const empty = new GeomPolyArc([], true)
  expect(empty.getSvgPathData()).toBe('')
  expect(empty.getLength()).toBe(0)
  expect([empty.getPointStart(), empty.getPointStop(), empty.getPointClosest(pt(0, 0))]).toEqual([
    null,
    null,
    null,
  ])
  expect(empty.getOffsetsToPoint(pt(0, 0))).toBeUndefined()
  expect(empty.copyShapeBetweenOffsets(0, 5)).toBeUndefined()
  expect(empty.getTangentsAtPoints([pt(0, 0)])).toEqual([])
  // The point without coordinates holds NaN twice, which `toEqual` treats as equal.
  expect(empty.getPointAtLength(3)).toEqual(new GeomPoint())
  // Has nothing to move and must simply return; the split after it still gives one piece.
  empty.offsetNormal(5)
  expect(empty.splitAtCorners()).toHaveLength(1)
})

test('keeps its own segments', () => {
  const first = path(corner)
  const both = new GeomPolyArc()
  both.append(first, path('M10,10 L0,10'))
  both.prepend(path('M-5,0 L0,0'))
  // Moving the source after it was appended shows that `both` holds copies, not the same segments.
  first.offset(100, 100)
  expect(both.getSvgPathData()).toBe('M-5,0 L0,0 L10,0 L10,10 L0,10')
  expect(first.getSvgPathData()).toBe('M100,100 L110,100 L110,110')
})

test('places along the path', () => {
  // The nearest place is 10,5 on the second side: 10 + 5 = 15 along, 15 / 20 = 0.75 of the length,
  // and 2 to the left of the upward direction.
  const { fromStart, fromStartPercent, normal } = path(corner).getOffsetsToPoint(pt(8, 5))!
  expect([fromStart, fromStartPercent, normal]).toEqual([15, 0.75, 2])
  // Beyond the end the last side goes on straight: 5 past 10,10 is 10,15, and one to the left is
  // 9,15.
  expect(path(corner).getAlignmentAtLength(25, 1)).toMatchObject({ ptAlign: pt(9, 15), rotateDeg: 90 })
  expect(path(track).getTangentsAtPoints([pt(3, 1), pt(26, 5), pt(3, 9)])).toEqual([0, 90, 180])
})

test.each([
  [corner, 5, 15, 'M5,0 L10,0 L10,5'],
  [corner, 0, -1, corner],
  [corner, 12, -1, 'M10,2 L10,10'],
  [corner, 0, 10, 'M0,0 L10,0'],
  [square, 35, 5, 'M0,5 L0,0 M0,0 L5,0'],
  [square, 35, 0, 'M0,5 L0,0'],
  ['M0,0 L10,0', 2, 4, 'M2,0 L4,0'],
  [corner, 3, 3, ''],
])('stretch of %s from %d to %d', (text, from, to, expected) => {
  // An end of -1 stands for the end of the path. On the closed square, 35 to 5 runs through the
  // start and is written as two stretches, each with its own `M`; 35 to 0 stops at the start
  // without an empty second one.
  expect(path(text).getPartialSvgPathData(from, to)).toBe(expected)
})

describe('crossings', () => {
  test('tell their place on both paths', () => {
    const found = path(track).getIntersection(path('M10,-10 L10,30'))
    // The upper crossing lies after the straight of 20, the half circle of 5π and 10 of the way
    // back.
    expect(found.map(({ pt, offset0, offset1 }) => [`${pt}`, offset0, offset1])).toEqual([
      ['10,0', 10, 10],
      ['10,10', 30 + 5 * Math.PI, 20],
    ])
    expect(path(corner).getIntersection(path('M50,50 L60,50'))).toEqual([])
  })

  test('a loop that crosses itself gives each passage its own place', () => {
    // Both passages go through 5,5, so looking up the closest place from the point alone could not
    // tell them apart. The second is at 14.14 + 10 + 7.07 = 31.21.
    const eight = path('M0,0 L10,10 L10,0 L0,10')
    const offsets = eight
      .getIntersection(path('M5,0 L5,10'))
      .map(({ offset0 }) => Math.round(offset0 * 100) / 100)
    expect(offsets).toEqual([7.07, 31.21])
  })
})

test.each([
  ['in the bulge of an arc', track, pt(24, 5), true],
  ['level with a joint, inside', track, pt(10, 0.5), true],
  ['level with both joints of the arcs', track, pt(-3, 10), false],
  ['beyond the bulge', track, pt(24, 9), false],
  ['in an arc that starts the path', 'M0,0 A50 50 0 1 0 10,0 L20,5 L0,0Z', pt(-30, 40), true],
  ['in a bay', 'M0,0 L10,0 L10,10 A5 5 0 0 0 0,10 L0,0Z', pt(5, 7), false],
  ['under a bay', 'M0,0 L10,0 L10,10 A5 5 0 0 0 0,10 L0,0Z', pt(5, 4), true],
  ['on the chord of a vault', 'M0,0 L10,0 L10,10 A5 5 0 0 1 0,10 L0,0Z', pt(5, 10), true],
  ['of an open path', corner, pt(9, 1), false],
  ['of two half circles', 'M0,0 A5 5 0 0 1 10,0 A5 5 0 0 1 0,0Z', pt(5, 0), false],
])('point in shape: %s', (_, text, point, inside) => {
  // The turns and the mirror change which joints and arcs lie level with the point, and the mirror
  // also flips the sense of the arcs. The answer has to hold for both directions of travel.
  for (const matrix of [Matrix.identity, Matrix.rotation(90), Matrix.rotation(33), Matrix.scaling(1, -1)]) {
    const shape = new GeomPolyArc(
      path(text).arrSegments.map((segment) => segment.cloneTransformed(matrix)),
      text.endsWith('Z'),
    )
    expect(shape.isPointInShape(matrix.apply(point))).toBe(inside)
    shape.reverse()
    expect(shape.isPointInShape(matrix.apply(point))).toBe(inside)
  }
})

describe('moved aside', () => {
  test.each([
    ['inner corner', corner, 2, 'M0,2 L8,2 L8,10'],
    ['outer corner', corner, -2, 'M0,-2 L10,-2 A2 2 0 0 1 12,0 L12,10'],
    ['nothing', corner, 0, corner],
    ['loop inward', square, 2, 'M2,2 L8,2 L8,8 L2,8 L2,2Z'],
    ['track inward', track, 2, 'M0,2 L20,2 A3 3 0 0 1 20,8 L0,8 A3 3 0 0 1 0,2Z'],
    ['track outward', track, -3, 'M0,-3 L20,-3 A8 8 0 0 1 20,13 L0,13 A8 8 0 0 1 0,-3Z'],
    ['arc that vanishes', 'M0,0 L10,0 A2 2 0 0 1 12,2 L12,9', 3, 'M0,3 L9,3 L9,9'],
    ['a vertex told twice', 'M0,0 L10,0 L10,0 L10,10', 2, 'M0,2 L8,2 L8,10'],
    ['into an arc', 'M0,0 L10,0 A20 20 0 0 1 30,20', 2, 'M0,2 L10,2 A18 18 0 0 1 28,20'],
  ])('%s', (_, text, distance, expected) => {
    // To the left an arc that turns left shrinks: radius 5 moved by 2 becomes 3, and radius 2
    // moved by 3 vanishes, so its neighbors meet at 9,3. On the outer side of a corner an arc of
    // the distance fills the gap.
    const moved = path(text)
    moved.offsetNormal(distance)
    expect(moved.getSvgPathData()).toBe(expected)
    const back = path(text)
    back.reverse()
    // Reversal swaps left and right, so the negated distance moves to the same side and must give
    // the same length.
    back.offsetNormal(-distance)
    expect(back.getLength()).toBeCloseTo(moved.getLength(), 6)
  })

  test('pieces know where they come from', () => {
    const moved = path(corner)
    moved.offsetNormal(-2)
    // The arc inserted at the outer corner stems from no segment, so its source index stays
    // undefined.
    expect(moved.arrSegments.map((segment) => segment._sourceIdx)).toEqual([0, undefined, 1])
  })
})

test.each([
  [corner, undefined, 2],
  ['M0,0 L10,0 L20,2.679', 20, 1],
  ['M0,0 L10,0 L20,2.679', undefined, 2],
  ['M0,0 L10,-0.0873 L20,0', undefined, 1],
  ['M0,0 L20,0 A5 5 0 0 1 20,10 L0,10', undefined, 1],
  [square, undefined, 4],
])('corners of %s beyond %s°', (text, limit, count) => {
  // Turns of about 15° and 1° bracket the default limit: the first splits, the second does not. An
  // arc that leaves its line tangentially makes no corner.
  const pieces = path(text).splitAtCorners(limit)
  expect(pieces).toHaveLength(count)
  // Cutting must neither lose nor repeat a stretch.
  expect(pieces.reduce((sum, piece) => sum + piece.getLength(), 0)).toBeCloseTo(path(text).getLength(), 9)
})

test.each([
  ['crosses', 'M0,0 L10,0', ['M2,0 L8,0']],
  ['inside', 'M3,1 L7,1', ['M3,1 L7,1']],
  ['outside', 'M0,3 L10,3', []],
  ['touches a corner', 'M0,0 L4,4', []],
  ['enters twice', 'M0,0 L5,0 L5,5 L6,5 L6,0 L9,0', ['M2,0 L5,0 L5,2', 'M6,2 L6,0 L8,0']],
  ['ends inside', 'M0,0 L5,0', ['M2,0 L5,0']],
  ['touches the frame from inside', 'M3,0 L5,2 L7,0', ['M3,0 L5,2 L7,0']],
  ['loop that starts inside', 'M7,-1 L12,-1 L12,1 L7,1 L7,-1Z', ['M8,1 L7,1 L7,-1 L8,-1']],
  ['loop that starts outside', 'M12,1 L7,1 L7,-1 L12,-1 L12,1Z', ['M8,1 L7,1 L7,-1 L8,-1']],
  [
    'arcs that meet on the frame',
    'M2,1 A1 1 0 0 1 1,0 A1 1 0 0 1 2,-1 A1 1 0 0 1 3,0 A1 1 0 0 1 2,1Z',
    ['M2,-1 A1 1 0 0 1 3,0 A1 1 0 0 1 2,1'],
  ],
])('crop: %s', (_, text, expected) => {
  // Covers x from 2 to 8 and y from -2 to 2. A path that meets it in a single point gives no
  // piece, while touching it from inside does not cut the path. In a loop, the piece running
  // through the start stays whole.
  const frame = box(2, -2, 8, 2)
  expect(
    path(text)
      .cropToBoundingBox(frame)
      .map((piece) => piece.getSvgPathData()),
  ).toEqual(expected)
  // The reversed path yields its pieces in another order, so the lengths are sorted; fixed
  // decimals absorb rounding.
  const lengths = (pieces: GeomPolyArc[]) => pieces.map((piece) => piece.getLength().toFixed(6)).sort()
  const back = path(text)
  back.reverse()
  expect(lengths(back.cropToBoundingBox(frame))).toEqual(lengths(path(text).cropToBoundingBox(frame)))
})

test.each([
  ['across the start of a loop', square, 5, 35, 'M0,5 L0,0 L5,0'],
  ['the same of an open path', square.slice(0, -1), 5, 35, 'M5,0 L10,0 L10,10 L0,10 L0,5'],
  ['in any order', corner, 15, 5, 'M5,0 L10,0 L10,5'],
  ['clamped', corner, -5, 99, corner],
  ['nothing', corner, 7, 7, ''],
  ['up to a joint', corner, 0, 10, 'M0,0 L10,0'],
])('copy of a stretch: %s', (_, text, from, to, expected) => {
  // On the closed square the copy takes the 10 across the start, joined into one run, rather than
  // the 30 in between; cutting off the `Z` leaves just the longer way. Equal offsets give a path
  // without segments, not undefined.
  expect(path(text).copyShapeBetweenOffsets(from, to)?.getSvgPathData()).toBe(expected)
})

test('the piece between two points runs from the first to the second', () => {
  // Neither point lies on the path: they are taken to their nearest places, 4,0 and 10,6. Unlike a
  // copy by offsets, swapping them reverses the piece.
  const [a, b] = [pt(4, 1), pt(11, 6)]
  expect(path(corner).cutBetweenPoints(a, b)?.getSvgPathData()).toBe('M4,0 L10,0 L10,6')
  expect(path(corner).cutBetweenPoints(b, a)?.getSvgPathData()).toBe('M10,6 L10,0 L4,0')
})

describe('path data', () => {
  test.each([
    ['M1 2L3 4', 'M1,2 L3,4'],
    ['m1,2 3,4 h5v-6z m1 1', 'M1,2 L4,6 L9,6 L9,0 Z M2,3'],
    ['M0,0a5 5 0 0110,0', 'M0,0 A5 5 0 0 1 10,0'],
    ['M0-1.5.5e1,3', 'M0,-1.5 L5,3'],
    ['M0,0 Q1,2 3,4 t2,0', 'M0,0 Q1,2 3,4 Q5,6 5,4'],
    ['M0,0 C1,1 2,2 3,3 S5,5 6,6', 'M0,0 C1,1 2,2 3,3 C4,4 5,5 6,6'],
    ['M0,0 L5,5 L6 oops', 'M0,0 L5,5'],
    ['L5,5', ''],
    ['', ''],
    ['M0.1234567890123,1e-7 L190080.123456789,0', 'M0.1234567890123,1e-7 L190080.123456789,0'],
  ])('%s', (text, expected) => {
    // Reading makes commands absolute: after `m1,2` the pair `3,4` is a line to 4,6, and the `m1
    // 1` after `z` counts from 1,2, giving 2,3. The smooth `t` mirrors the control point 1,2 about
    // 3,4 into 5,6. Unreadable text ends the path but keeps the items before it.
    expect(writePath(parsePath(text))).toBe(expected)
  })

  test('segments keep every digit on their way through', () => {
    // Segments must not round as the default text of a point does, which stops at 4 decimals.
    const text = 'M0.1234567890123,1e-7 L190080.123456789,0 A7.000000000001 7.000000000001 0 0 1 190081,1'
    expect(writePath(itemsOf(readSegments(text)))).toBe(text)
  })

  test('curves of other kinds are passed over', () => {
    // The curve still moves the current point, so the line begins at its end, 3,4.
    expect(path('M0,0 Q1,2 3,4 L9,4').getSvgPathData()).toBe('M3,4 L9,4')
  })
})
