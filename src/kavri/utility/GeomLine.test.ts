/*
 * Checks lines and arcs against figures that can be worked out by hand, first each kind on its
 * own. A last block then puts both kinds through the same questions, comparing a segment with its
 * reversed or transformed copy and leading points beside it back to their place. Small builders
 * make the points and lines from coordinates and the arcs from path text.
 */
import { describe, expect, test } from 'vitest'
import { GeomArc } from './GeomArc'
import { GeomLine } from './GeomLine'
import { segmentsOf } from './GeomPath'
import { GeomPoint } from './GeomPoint'
import { Matrix } from './Matrix'
import { parsePath } from './pathData'

const pt = (x: number, y: number) => new GeomPoint(x, y)
const line = (x1: number, y1: number, x2: number, y2: number) => new GeomLine(pt(x1, y1), pt(x2, y2))
const arc = (text: string) => segmentsOf(parsePath(text))[0] as GeomArc
/** Half circle of radius 5 below its chord. */
const bowl = () => arc('M0,0 A5 5 0 0 1 10,0')

describe('line', () => {
  test.each([
    ['across', line(0, 0, 2, 0), line(1, -1, 1, 1), '1,0'],
    ['slanted', line(0, 0, 2, 2), line(0, 2, 2, 0), '1,1'],
    ['shared end', line(0, 0, 1, 0), line(1, 0, 2, 5), '1,0'],
    ['beyond the end', line(0, 0, 1, 0), line(1.1, -1, 1.1, 1), undefined],
    ['parallel', line(0, 0, 2, 0), line(0, 1, 2, 1), undefined],
    ['on the same line', line(0, 0, 2, 0), line(1, 0, 3, 0), undefined],
    ['a point', line(1, 0, 1, 0), line(0, 0, 2, 0), undefined],
  ])('crossing: %s', (_, a, b, expected) => {
    // Neither the order of the two lines nor their direction may change the answer. Reversing
    // swaps the ends in place, so it works on clones and leaves the row's lines untouched.
    for (const [first, second] of [
      [a, b],
      [b, a],
      [a.clone().reverse(), b],
      [a, b.clone().reverse()],
    ]) {
      expect(first.getPointIntersect(second)?.toString()).toBe(expected)
    }
  })

  // Expected are the distance along the line, its share of the length, and the distance to the
  // left. On the upright line, (-1, 12) lies 12 along, 12 / 10 = 1.2 of the length, and 1 to the
  // left. A line without length counts as running along +x, with a share of 0.
  test.each([
    [line(0, 0, 10, 0), pt(5, 2), [5, 0.5, 2]],
    [line(10, 0, 0, 0), pt(5, 2), [5, 0.5, -2]],
    [line(0, 0, 10, 0), pt(-3, 0), [-3, -0.3, 0]],
    [line(0, 0, 0, 10), pt(-1, 12), [12, 1.2, 1]],
    [line(1, 1, 1, 1), pt(3, 2), [2, 0, 1]],
  ])('offsets beside %o', (path, point, expected) => {
    const { fromStart, fromStartPercent, normal } = path.getOffsetsToPoint(point)
    expect([fromStart, fromStartPercent, normal]).toEqual(expected)
    const back = path.getAlignmentAtLength(fromStart, normal).ptAlign
    expect(back.distance(point)).toBeCloseTo(0, 12)
  })

  test('path data keeps the length of very short lines', () => {
    expect(line(0, 0, 10.5, 3).getSvgPathData()).toBe('M0,0 L10.5,3')
    expect(line(0, 0, 0.001, 0).getSvgPathData()).toBe('M0,0 L0.001,0')
    expect(line(0, 0, 0.00001, 0.00002).getSvgPathData()).toBe('M0,0 L0.00001,0.00002')
    // This line is longer than the 0.01 limit for full digits, so normal rounding turns the tiny x
    // into 0.
    expect(line(0, 0, 0.00001, 0.02).getSvgPathData()).toBe('M0,0 L0,0.02')
    expect(line(0, 0, 9, 0).getPartialSvgPathData(0, -1)).toBe('L9,0')
    expect(line(0, 0, 9, 0).getPartialSvgPathData(2, 4)).toBe('M2,0 L4,0')
    expect(line(0, 0, 9, 0).getPartialSvgPathData(2, 2, true)).toBe('')
  })

  test('reads its own path data', () => {
    expect(`${GeomLine.createFromPathString('M1,2 L3,4')?.getSvgPathData()}`).toBe('M1,2 L3,4')
    expect(`${GeomLine.createFromPathString('M1,2L3,4')?.getSvgPathData()}`).toBe('M1,2 L3,4')
    // The first text has five numbers. The second loses just one space and splits into "12" and "3
    // 4", which parse as two.
    for (const text of ['M1,2 L3,4,5', 'M1 2 L3 4', '', null]) {
      expect(GeomLine.createFromPathString(text)).toBeUndefined()
    }
  })

  test('trims and lengthens', () => {
    const path = line(0, 0, 5, 0)
    expect(path.trim(3, 3)).toBe(false)
    path.trim(-1, 2)
    expect(path.getSvgPathData()).toBe('M0,0 L3,0')
    path.inflate(1)
    expect(path.getSvgPathData()).toBe('M-1,0 L4,0')
    path.offsetNormal(2)
    expect(path.getSvgPathData()).toBe('M-1,2 L4,2')
  })

  test('proximity', () => {
    const path = line(0, 0, 10, 0)
    expect(path.proximityTest(pt(12, 0.05), 0.1)).toBeUndefined()
    expect(path.proximityTest(pt(5, 0.1), 0.1)).toMatchObject({ ptClosest: pt(5, 0), distance: 0.1 })
  })
})

describe('arc', () => {
  const chord = { ptStart: pt(0, 0), ptStop: pt(10, 0) }
  // Half the chord is 5, so radius 13 puts the centre sqrt(169 - 25) = 12 away from it, and the
  // arc spans twice asin(5 / 13), or the rest of the circle when large. Radius 2 can't reach
  // across: the centre falls on the chord's middle.
  test.each([
    [5, false, true, pt(5, 0), pt(5, -5), 5 * Math.PI],
    [5, false, false, pt(5, 0), pt(5, 5), 5 * Math.PI],
    [13, false, true, pt(5, 12), pt(5, -1), 26 * Math.asin(5 / 13)],
    [13, true, true, pt(5, -12), pt(5, -25), 26 * (Math.PI - Math.asin(5 / 13))],
    [2, false, true, pt(5, 0), pt(5, -2), 2 * Math.PI],
  ])('of radius %d, large %s, sweep %s', (r, largeArcFlag, sweepFlag, center, middle, length) => {
    const path = new GeomArc({ ...chord, r, largeArcFlag, sweepFlag })
    expect(path.getCircleCenter()).toEqual(center)
    expect(path.getMidPoint().distance(middle)).toBeCloseTo(0, 12)
    expect(path.getLength()).toBeCloseTo(length, 12)
    // With radius 2, the point halfway along is expected 5 from the centre, as far as the ends
    // are, and not 2 like the middle above.
    expect(path.getPointAtLength(length / 2).distance(r === 2 ? pt(5, -5) : middle)).toBeCloseTo(0, 12)
  })

  test('with equal ends is a whole circle or nothing', () => {
    const whole = new GeomArc({
      ptStart: pt(1, 1),
      ptStop: pt(1, 1),
      r: 3,
      largeArcFlag: true,
      sweepFlag: true,
    })
    expect(whole.getLength()).toBeCloseTo(6 * Math.PI, 12)
    expect(whole.getSvgPathData()).toBe('M1,1')
    whole.setStop(pt(5, 5))
    expect(whole.ptStop).toEqual(pt(1, 1))
    whole.largeArcFlag = false
    expect(whole.getLength()).toBe(0)
    expect(whole.getOffsetsToPoint(pt(9, 9)).normal).toBe(0)
  })

  test('follows changes of its fields', () => {
    const path = bowl()
    expect(path.getMidPoint().y).toBe(-5)
    // The points move in place, without a setter, so a middle remembered from the first call would
    // still give -5.
    path.ptStart.offset(0, 7)
    path.ptStop.offset(0, 7)
    expect(path.getMidPoint().y).toBe(2)
  })

  test('bends through a point', () => {
    const path = arc('M0,0 A99 99 0 1 0 10,0')
    expect(path.setMidPoint(pt(5, 0))).toBe(false)
    expect(path.r).toBe(99)
    // The point's distance from the chord decides here: 5 over a chord of 10 makes a half circle,
    // whose middle is (5, -5).
    expect(path.setMidPoint(pt(2, -5))).toBe(true)
    expect(path.getSvgPathData()).toBe('M0,0 A5 5 0 0 1 10,0')
    path.setDeflectionFactor(0)
    expect(path.getDeflectionFactor()).toBe(0.5)
    path.setDeflectionFactor(0.75)
    expect(path.largeArcFlag).toBe(true)
    // The factor is depth over chord and survives the new stop: 0.75 * 20 puts the middle 15 from
    // the chord.
    path.setStop(pt(20, 0))
    expect(path.getMidPoint().distance(pt(10, -15))).toBeCloseTo(0, 12)
  })

  test('trims on its circle', () => {
    const path = bowl()
    expect(path.trim(0, 0)).toBe(true)
    expect(path.trim(10, 10)).toBe(false)
    expect(path.trim(1, 1)).toBe(true)
    expect(path.getLength()).toBeCloseTo(5 * Math.PI - 2, 12)
    expect(path.getCircleCenter().distance(pt(5, 0))).toBeCloseTo(0, 12)
    const large = arc('M0,0 A13 13 0 1 1 10,0')
    // About 11.4 of some 71.4 remains, less than half the circle, so the large flag has to drop.
    // If it stayed set, the same ends would describe an arc around another centre.
    large.trim(60, 0)
    expect([large.r, large.largeArcFlag]).toEqual([13, false])
    expect(large.getCircleCenter().distance(pt(5, -12))).toBeCloseTo(0, 10)
  })

  test('places on the circle', () => {
    const path = bowl()
    expect(path.getArcLengthToPoint(pt(5, 5))).toBeCloseTo(7.5 * Math.PI, 12)
    expect(path.containsPoint(pt(5, 5))).toBe(false)
    // This point lies a hair behind the start. Measured strictly in the direction of travel, it
    // would come out at nearly the full circumference, 10π.
    expect(path.getArcLengthToPoint(pt(1e-16, 1e-10))).toBe(0)
    const middle = path.getOffsetsToPoint(pt(5, 0))
    expect([middle.fromStartPercent, middle.normal]).toEqual([0.5, 5])
    expect(path.getOffsetsToPoint(pt(12, 0)).fromStartPercent).toBe(1)
    expect(path.getPartialSvgPathData(3, 2)).toBe(path.getSvgPathData())
  })

  // Edges are left, bottom, right and top, with bottom the smaller y. The large arc's circle
  // reaches up to y = 1, but that part lies in the gap between the ends, so the top stays at 0.
  test.each([
    ['M0,0 A5 5 0 0 1 10,0', [0, -5, 10, 0]],
    ['M0,0 A13 13 0 1 1 10,0', [-8, -25, 18, 0]],
    ['M0,0 A5 5 0 0 1 5,-5', [0, -5, 5, 0]],
  ])('box around %s', (text, edges) => {
    const { left, bottom, right, top } = arc(text).getBoundingBox()
    for (const [i, edge] of [left, bottom, right, top].entries()) expect(edge).toBeCloseTo(edges[i], 12)
  })
})

/** The same segment told in other ways: the answers must be the same. */
describe.each([
  ['line', line(0, 0, 30, 40)],
  ['arc to the right', arc('M0,0 A40 40 0 0 1 30,40')],
  ['arc to the left', arc('M0,0 A40 40 0 0 0 30,40')],
  ['large arc', arc('M0,0 A26 26 0 1 1 30,40')],
])('%s', (_, segment) => {
  const probes = [pt(3, 50), pt(20, 10), pt(-20, 30), pt(60, 0), pt(15, 20)]

  test('reversed: mirrored places', () => {
    const back = segment.clone()
    back.reverse()
    expect(back.getLength()).toBeCloseTo(segment.getLength(), 10)
    for (const probe of probes) {
      expect(back.getPointClosest(probe).distance(segment.getPointClosest(probe))).toBeCloseTo(0, 9)
      expect(back.getOffsetsToPoint(probe).normal).toBeCloseTo(-segment.getOffsetsToPoint(probe).normal, 9)
    }
    expect(
      back.getPointAtLength(10).distance(segment.getPointAtLength(segment.getLength() - 10)),
    ).toBeCloseTo(0, 9)
  })

  test.each([
    ['turned', Matrix.rotation(37)],
    ['shifted', Matrix.translation(150000, -120000)],
    ['enlarged', Matrix.scaling(2)],
    ['mirrored', Matrix.scaling(-1, 1)],
  ])('%s', (_, matrix) => {
    const copy = segment.cloneTransformed(matrix)
    // The determinant is the factor for areas, so its root is the one for lengths: 4 gives 2. That
    // needs matrices that scale both axes alike. A negative determinant means mirroring, which
    // swaps left and right.
    const scale = Math.sqrt(Math.abs(matrix.determinant))
    const side = Math.sign(matrix.determinant)
    expect(copy.getLength()).toBeCloseTo(segment.getLength() * scale, 8)
    for (const probe of probes) {
      const offsets = segment.getOffsetsToPoint(probe)
      const moved = copy.getOffsetsToPoint(matrix.apply(probe))
      expect(moved.fromStart).toBeCloseTo(offsets.fromStart * scale, 7)
      expect(moved.normal).toBeCloseTo(offsets.normal * scale * side, 7)
    }
  })

  test('a point beside it leads back to its place', () => {
    // The shift of 3 is less than the smallest radius here, 26, so a point moved towards the
    // centre doesn't pass it and keeps its place along the arc.
    for (const at of [0, 5, 20, segment.getLength()]) {
      const { ptAlign } = segment.getAlignmentAtLength(at, 3)
      const offsets = segment.getOffsetsToPoint(ptAlign)
      expect(offsets.fromStart).toBeCloseTo(at, 6)
      expect(offsets.normal).toBeCloseTo(3, 6)
      expect(segment.pointOffsetNormal(segment.getPointAtLength(at), 3).distance(ptAlign)).toBeCloseTo(0, 9)
    }
  })
})
