/*
 * Checks what dragging the ends, transition and curve of a turn bay writes into a stripe record,
 * and which handles the stripe then offers. Each test drags the middle stripe of a two-lane
 * street, lays the street out and reads the result from the record and its profile. Drags build on
 * one another, since the edited record takes the place of the old one.
 */
import { expect, test } from 'vitest'
import { readPolyArc } from '../utility/GeomPath'
import { stripesOf } from './components'
import { layOut } from './layout'
import type { Editable, StripeRecord } from './records'
import { testStreet } from './street.testing'
import { draggedCurve, draggedEnd, draggedTransition, type Move } from './stripeDrag'
import { stripeHandles } from './stripeHandles'

type Drag = (stripe: StripeRecord) => Editable<StripeRecord>

/** The middle stripe of a street along the path, and what it is after a drag. */
function street(path: string) {
  const { components, axis } = testStreet(2, path)
  // Looked up on each call, because a drag puts a new record into `components`.
  const middle = () => stripesOf(components)[1]
  return {
    middle,
    drag(edit: Drag) {
      components[components.indexOf(middle())] = edit(middle())
      layOut(components, axis)
      return middle()
    },
  }
}
const ends = ({ primary }: StripeRecord) => {
  const path = readPolyArc(primary.profile)
  return `${path.getPointStart()} ${path.getPointStop()}`
}
const sections = ({ axis }: StripeRecord) =>
  axis?.patterns.map(({ pattern, startPct }) => `${pattern} ${startPct}`)
const right96: Move = [0, -96]
const left96: Move = [0, 96]

test('a stripe whose start is pulled to the right gets a turn bay there', () => {
  const { drag } = street('M0,0L1000,0')
  const stripe = drag((one) => draggedEnd(one, 'Start', right96))
  // The bay stores half the pull on either side of its middle: 96 in to the right become a
  // `stopOffsetStart` of 48 and, at the start, an `arcOffsetStart` of −48.
  expect(stripe).toMatchObject({
    stopOffsetStart: 48,
    arcOffsetStart: -48,
    trPctStart: 0.66,
    trLenStart: 1.33,
    trCurveStartOffset: 0.2,
    trRadiusStart: 30,
  })
  expect(ends(stripe)).toBe('0,-96 1000,0')
  expect(sections(stripe)).toEqual(['singlesolid 0', expect.stringMatching(/^invisible 0.46/)])
  // Pulling back 95 of the 96 in leaves an offset of 48 − 95 / 2 = 0.5, which is taken as closed,
  // so the bay's fields and the undisplaced line go.
  const back = drag((one) => draggedEnd(one, 'Start', [0, 95]))
  expect(back).not.toHaveProperty('axis')
  expect(back).not.toHaveProperty('arcOffsetStart')
})

test('a short stripe gets a narrower bay, which still meets the line', () => {
  const { drag } = street('M0,0L200,0')
  const stripe = drag((one) => draggedEnd(one, 'Start', right96))
  expect(stripe.stopOffsetStart).toBeCloseTo(37.594, 3)
  expect(ends(stripe)).toBe('0,-75.188 200,0')
})

test('on a single segment, a bay at one end replaces that of the other', () => {
  const { drag } = street('M0,0L1000,0')
  drag((one) => draggedEnd(one, 'Start', right96))
  const stripe = drag((one) => draggedEnd(one, 'Stop', left96))
  // A line of one segment keeps its only bay in the start fields, even when it lies at the stop
  // end. The 0.33 shows that the transition was reset for the new end.
  expect(stripe).toMatchObject({ arcOffsetStart: 48, stopOffsetStart: 48, trPctStart: 0.33 })
  expect(ends(stripe)).toBe('0,0 1000,96')
  expect(sections(stripe)).toEqual(['invisible 0', expect.stringMatching(/^singlesolid 0.53/)])
})

test('a stripe of several segments has a bay at each end, and each goes alone', () => {
  const { drag } = street('M0,0L1000,0L2000,0')
  drag((one) => draggedEnd(one, 'Stop', left96))
  const both = drag((one) => draggedEnd(one, 'Start', right96))
  // The undisplaced line exists since the first drag, so the second bay reads its fields from the
  // record and gets 0.5 instead of the 0.66 of a new bay.
  expect(both).toMatchObject({ arcOffsetStart: -48, arcOffsetStop: 48, trPctStart: 0.5, trPctStop: 0.33 })
  expect(ends(both)).toBe('0,-96 2000,96')
  expect(sections(both)).toHaveLength(3)
  // The opposite pull brings the stop offset to 48 − 96 / 2 = 0 and closes that bay alone; the
  // start bay still needs the undisplaced line.
  const one = drag((stripe) => draggedEnd(stripe, 'Stop', right96))
  expect(ends(one)).toBe('0,-96 2000,0')
  expect(sections(one)).toHaveLength(2)
})

test('the bay follows the street when it gets shorter and longer again', () => {
  const { components, axis } = testStreet(2, 'M0,0L1000,0')
  const at = components.indexOf(stripesOf(components)[1])
  components[at] = draggedEnd(stripesOf(components)[1], 'Start', right96)
  // Laying out on 200 in narrows only the painted bay. The wanted width has to survive in the
  // record, or the return to 1000 in couldn't restore the 96.
  layOut(components, readPolyArc('M0,0L200,0'))
  expect(ends(components[at] as StripeRecord)).toBe('0,-75.188 200,0')
  layOut(components, axis)
  expect(ends(components[at] as StripeRecord)).toBe('0,-96 1000,0')
})

// On 1000 in the middle lies at 660, and −160 takes it to 500; the 7 in sideways don't count. The
// curve's grip lies at 0.66 − 0.2, or 460, so +100 leaves 0.66 − 0.56 = 0.1, and a grip dragged
// past the middle ends at the least share, 0.05.
test.each<[string, Drag, object]>([
  [
    'its middle',
    (one) => draggedTransition(one, 'Start', [-160, 7]),
    { trPctStart: 0.5, stopOffsetStart: 48 },
  ],
  [
    'its curve',
    (one) => draggedCurve(one, 'Start', [100, 0]),
    { trPctStart: 0.66, trCurveStartOffset: expect.closeTo(0.1) },
  ],
  [
    'its curve across the middle',
    (one) => draggedCurve(one, 'Start', [500, 0]),
    { trCurveStartOffset: 0.05 },
  ],
])('a bay is changed by %s', (_, edit, expected) => {
  const { drag } = street('M0,0L1000,0')
  drag((one) => draggedEnd(one, 'Start', right96))
  expect(drag(edit)).toMatchObject(expected)
})

test('handles: the ends reach four lanes to either side; breaks lie between painted sections', () => {
  const { drag, middle } = street('M0,0L1000,0')
  expect(stripeHandles(middle(), 144).map(({ behavior, constraint }) => [behavior, constraint])).toEqual([
    [17, 'M0,576 L0,-576'],
    [18, 'M1000,576 L1000,-576'],
  ])
  const stripe = drag((one) => draggedEnd(one, 'Start', right96))
  const [first] = stripe.primary.patterns
  stripe.primary.patterns = [first, { ...first, startPct: 0.5 }]
  // The undisplaced line offers no break, because its second section, beside the bay, can't be
  // painted.
  expect(stripeHandles(stripe, 144).map(({ behavior, index, part }) => [behavior, index, part])).toEqual([
    [17, undefined, undefined],
    [18, undefined, undefined],
    [19, 1, undefined],
    [20, 1, undefined],
    [12, 1, 'primary'],
  ])
})
