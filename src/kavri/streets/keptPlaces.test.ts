/*
 * Checks that sections and turn bays of stripes keep their places on the ground when a street is
 * dragged, bent or split. Records hold these places as fractions of a length, so the tests set up
 * a street, let `layOut` change its components in place from the old axis to a new one, and
 * convert the fractions back to inches with `breaksOf` or `curveOf`. The old axis has to be passed
 * along, as the places are carried over from it.
 */
import { expect, test } from 'vitest'
import { streetIntersectionLocation } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import { stripesOf } from './components'
import { randomNumbers } from './engine/randomStreets.testing'
import { layOut } from './layout'
import { createPattern } from './patternSections'
import type { Editable, IntersectionAreaRecord, StripeRecord } from './records'
import { splitStreet } from './split'
import { testStreet } from './street.testing'
import { draggedEnd } from './stripeDrag'
import { bayPath, hasBay, readBay } from './turnBay'

/** A street whose middle stripe changes at these distances. */
function streetWith(path: string, breaks: readonly number[]) {
  // Two lanes have three stripes, so index 1 is the middle one. It runs along the axis, which is
  // why distances on the axis can serve as distances on the stripe.
  const street = testStreet(2, path)
  const length = street.axis.getLength()
  stripesOf(street.components)[1].primary.patterns = [0, ...breaks].map((at) => ({
    ...createPattern('doublesolid'),
    startPct: at / length,
  }))
  return street
}

/**
 * The first pattern begins at 0 and is no break, so it is left out.
 */
const breaksOf = ({ primary: { patterns, profile } }: StripeRecord) =>
  patterns.slice(1).map(({ startPct }) => Math.round(startPct * readPolyArc(profile).getLength()))

// Expected distances count from the new start. With the start dragged from 0 to -500, the section
// at 400 is 900 in along; with the start dragged to 500, the one at 400 is gone and the one at 600
// is at 100.
test.each<[string, string, string, number[]]>([
  ['the stop is dragged outward', 'M0,0L1000,0', 'M0,0L1500,0', [400, 600]],
  ['the start is dragged outward', 'M0,0L1000,0', 'M-500,0L1000,0', [900, 1100]],
  ['the start is dragged aside, too', 'M0,0L1000,0', 'M400,800L1000,0', [400, 600]],
  ['the stop is dragged past a section', 'M0,0L1000,0', 'M0,0L500,0', [400]],
  ['the start is dragged past a section', 'M0,0L1000,0', 'M500,0L1000,0', [100]],
  ['both ends are moved with the street', 'M0,0L1000,0', 'M5,5L5,1005', [400, 600]],
  ['a straight street gets a corner', 'M0,0L1000,0', 'M0,0L500,0L1000,0', [400, 600]],
  ['the last of two pieces is turned', 'M0,0L700,0L1000,0', 'M0,0L700,0L700,900', [400, 600]],
  ['a corner behind the sections is moved', 'M0,0L700,0L1000,0', 'M0,0L700,0L800,400L1000,0', [400, 600]],
])('sections stay where they are when %s', (_, before, after, expected) => {
  const { components, axis } = streetWith(before, [400, 600])
  layOut(components, readPolyArc(after), axis)
  expect(breaksOf(stripesOf(components)[1])).toEqual(expected)
})

test.each(Array.from({ length: 200 }, (_, seed) => seed + 1))(
  'whatever corner of a street is moved, lines stay on the pieces that it leaves alone: seed %i',
  (seed) => {
    const next = randomNumbers(seed)
    const corners = Array.from({ length: 3 + Math.floor(next(3)) }, (_, i) => [1000 * i, next(600)])
    const pathOf = (points: number[][]) => `M${points.map((point) => point.join()).join('L')}`
    // This street only supplies the length within which the breaks are drawn; the one under test
    // is built from the same corners below.
    const street = streetWith(pathOf(corners), [])
    const { arrSegments } = street.axis
    const length = street.axis.getLength()
    const breaks = Array.from({ length: 6 }, () => next(length)).sort((a, b) => a - b)
    const { components, axis } = streetWith(pathOf(corners), breaks)
    // Piece i runs from corner i to corner i + 1, so moving a corner changes the piece of the same
    // index and the one before it. Breaks on those two are skipped below.
    const moved = Math.floor(next(corners.length))
    const to = [corners[moved][0] + next(800) - 400, corners[moved][1] + next(800) - 400]
    layOut(components, readPolyArc(pathOf(corners.with(moved, to))), axis)
    const { patterns, profile } = stripesOf(components)[1].primary
    const line = readPolyArc(profile)
    const places = patterns.map(({ startPct }) => line.getPointAtLength(startPct * line.getLength()))
    for (const at of breaks) {
      const point = axis.getPointAtLength(at)
      const piece = axis.getIndexOfSegmentClosestToPt(arrSegments, point)
      if (piece === moved || piece === moved - 1) continue
      // Only the nearest section start is compared, because breaks on the changed pieces may shift
      // or vanish and the indexes then no longer match.
      expect(Math.min(...places.map((place) => place.distance(point)))).toBeLessThan(0.01)
    }
  },
)

const ARCH = 'M0,0A600,600 0 0 1 1000,0'

// The second value counts the breaks before the longest stretch, which stay; those behind it shift
// by the whole growth. Breaks at 200, 300, 700 and 900 leave 300 to 700 as the longest. The arch
// is about 1182 in long, so the last two go to 882 and 1082.
test.each([
  [[200, 300, 700, 900], 2],
  [[300, 500], 2],
  [[500, 700], 0],
])('of a street that is bent between two junctions, the longest stretch gives way: %j', (breaks, near) => {
  const { components, axis } = streetWith('M0,0L1000,0', breaks)
  const bent = readPolyArc(ARCH)
  layOut(components, bent, axis)
  const growth = bent.getLength() - 1000
  const expected = breaks.map((at, i) => Math.round(i < near ? at : at + growth))
  expect(breaksOf(stripesOf(components)[1])).toEqual(expected)
  // Straightening the street again must give back the very same distances, so the same stretch has
  // to shrink that grew.
  layOut(components, axis, bent)
  expect(breaksOf(stripesOf(components)[1])).toEqual(breaks)
})

// The detour makes the middle piece 200 in longer. A junction at 800 lies before it, so 1150 and
// 1350 stay. One at 1600 is now 1800 in along, and the sections 450 and 250 in before it go to
// 1350 and 1550.
test.each([
  ['before', 800, [1150, 1350]],
  ['behind', 1600, [1350, 1550]],
])('lines keep their distance from a junction %s what is bent', (_, x, expected) => {
  const { components, axis } = streetWith('M0,0L800,0L1600,0L2400,0', [1150, 1350])
  const { streetMid } = streetIntersectionLocation
  const area = { __serializedType: 'isectarea', intLocation: streetMid, edgeStart: `M${x},-150L${x},150` }
  components.push(area as Editable<IntersectionAreaRecord>)
  layOut(components, readPolyArc('M0,0L800,0L800,100L1600,100L1600,0L2400,0'), axis)
  expect(breaksOf(stripesOf(components)[1])).toEqual(expected)
})

test('what lies in the middle of a street that is bent stays there, as wide as it was', () => {
  const { components, axis } = streetWith('M0,0L1000,0', [396, 596])
  const bent = readPolyArc(ARCH)
  layOut(components, bent, axis)
  const [from, to] = breaksOf(stripesOf(components)[1])
  // The stretches on either side are 396 and 404 in, too much alike for one of them to take all
  // the growth, which would put the middle about 95 in off. A precision of -1 allows a difference
  // of less than 5 in.
  expect([to - from, (from + to) / 2 - bent.getLength() / 2]).toEqual([200, expect.closeTo(-4, -1)])
})

// The street shrinks from 3000 to 1200 in, and its longest stretch of 900 can't give up 1800
// alone. The stretches of 600, 900, 900 and 600 become 279, 321, 321 and 279.
test('a detour that is given up takes from all stretches when none is long enough', () => {
  const { components, axis } = streetWith('M0,0L0,1000L1000,1000L1000,0', [600, 1500, 2400])
  layOut(components, readPolyArc('M0,0L0,100L1000,100L1000,0'), axis)
  expect(breaksOf(stripesOf(components)[1])).toEqual([279, 600, 921])
})

test('an edit that is taken back leaves the records as they were', () => {
  const { components, axis } = streetWithBay('M0,0L1003,17', 'Start')
  const first = components[0] as Editable<StripeRecord>
  first.primary.patterns = [0, 1 / 3, 0.7].map((startPct) => ({ ...createPattern('circles'), startPct }))
  // `layOut` writes into the components, so the comparison needs a deep copy. The slanted street
  // and a section at one third would show any rounding from a needless conversion.
  const before = structuredClone(components)
  layOut(components, readPolyArc('M0,0L1003,17'), axis)
  expect(components).toEqual(before)
})

/** Where the bay of the first stripe begins to curve and ends to, on the undisplaced line. */
function curveOf(stripe: StripeRecord): [number, number] {
  const line = readPolyArc(stripe.axis!.profile)
  const slot = hasBay(stripe, 'Stop') ? 'Stop' : 'Start'
  const segment = line.arrSegments.at(slot === 'Start' ? 0 : -1)!
  // Both values are fractions of the one piece that holds the bay, the first or the last, so the
  // length before that piece is added to get inches along the whole line.
  const { transitionPercentFromStart: middle, curveStartOffset: half } = bayPath(
    segment,
    readBay(stripe, slot),
  )
  const before = slot === 'Start' ? 0 : line.getLength() - segment.getLength()
  return [middle - half, middle + half].map((at) => Math.round(before + at * segment.getLength())) as [
    number,
    number,
  ]
}

/** Three lanes; a bay of 96 in at an end of the left border. New ones curve over 40% of their piece. */
function streetWithBay(path: string, end: 'Start' | 'Stop') {
  const street = testStreet(3, path)
  street.components[0] = draggedEnd(street.components[0] as StripeRecord, end, [0, 96])
  layOut(street.components, street.axis)
  return street
}

// On a piece of 1000 in, the curve of a bay at the start runs from 460 to 860. When its own end is
// dragged out by 400, the curve stays on the ground and the numbers grow by 400. A bay at the stop
// keeps the 470 in behind its curve: 1000 - 530 before, 1400 - 930 after.
test.each<[string, 'Start' | 'Stop', string, string, [number, number], [number, number]]>([
  ['the far end is dragged out', 'Start', 'M0,0L1000,0', 'M0,0L1400,0', [460, 860], [460, 860]],
  ['the far end is dragged far out', 'Start', 'M0,0L1000,0', 'M0,0L20000,0', [460, 860], [460, 860]],
  ['the far end is dragged in', 'Start', 'M0,0L1000,0', 'M0,0L900,0', [460, 860], [460, 860]],
  [
    'the far end of a bay at the stop is dragged out',
    'Stop',
    'M0,0L1000,0',
    'M-400,0L1000,0',
    [130, 530],
    [530, 930],
  ],
  ['the street is bent', 'Start', 'M0,0L1000,0', 'M0,0A600,600 0 0 0 1000,0', [460, 860], [460, 860]],
  ['its own end is dragged out', 'Start', 'M0,0L1000,0', 'M-400,0L1000,0', [460, 860], [860, 1260]],
  ['another piece is turned', 'Stop', 'M0,0L500,0L1500,0', 'M0,300L500,0L1500,0', [630, 1030], [593, 993]],
])('a turn bay keeps its storage when %s', (_, end, before, after, was, expected) => {
  const { components, axis } = streetWithBay(before, end)
  expect(curveOf(components[0] as StripeRecord)).toEqual(was)
  layOut(components, readPolyArc(after), axis)
  expect(curveOf(components[0] as StripeRecord)).toEqual(expected)
})

// The curve begins at 460 in each case and is shortened to end before the cut, 12 in before 700
// and 10 in before 480. The second part has no bay and so no separate undisplaced line.
test.each([
  ['behind the bay', 900, [460, 860]],
  ['in its curve', 700, [460, 688]],
  ['just behind the storage', 480, [460, 470]],
])('a street is split %s', (_, x, expected) => {
  const { components, axis } = streetWithBay('M0,0L1000,0', 'Start')
  const [first, second] = splitStreet(axis, components, { x, y: 0 })!
  expect(curveOf(stripesOf(first.components)[0])).toEqual(expected)
  expect(stripesOf(second.components)[0].axis).toBeUndefined()
})

test.each<['Start' | 'Stop', string, number, number]>([
  ['Start', 'M0,0L300,0', 139, 138],
  ['Start', 'M0,0L300,0', 200, 138],
  ['Stop', 'M0,0L1000,0', 519, 470],
  ['Stop', 'M0,0L1000,0', 440, 470],
  ['Stop', 'M0,0L500,0L1500,0', 1028, 470],
])('a bay at the %s of %s, cut at %i in, has its %i in of storage and its width', (end, path, x, storage) => {
  const { components, axis } = streetWithBay(path, end)
  // A bay at the start is in the first part and on its first piece, one at the stop in the second
  // part and on its last piece.
  const [at, part] = end === 'Start' ? [0, 0] : [-1, 1]
  const [{ primary, axis: line }] = stripesOf(splitStreet(axis, components, { x, y: 0 })![part].components)
  const [bay, beside] = [primary, line!].map(({ profile }) => readPolyArc(profile).arrSegments.at(at)!)
  expect(bay.getLength()).toBeCloseTo(storage, 6)
  // The streets are horizontal, so the difference in y between the displaced and the undisplaced
  // line is the width of the bay.
  expect(Math.abs(bay.ptStart.y - beside.ptStart.y)).toBeCloseTo(96, 6)
})

test('a bay whose curve ends with its street but for a rounding error has a path', () => {
  // 1 - 0.7 - 0.3 is not quite 0.
  const fields = { arcOffset: 72, stopOffset: -72, trPct: 0.7, trCurveOffset: 0.3 }
  const [segment] = readPolyArc('M0,0 L6000,0').arrSegments
  // The remainder is about 5.6e-17, far less than an inch even of 6000. The path also moves
  // sideways by 144 in, so it must be longer than the straight segment, and a length of NaN would
  // fail here, too.
  expect(bayPath(segment, fields).getLength()).toBeGreaterThan(6000)
})
