/*
 * Checks the outlines that lane fills get, on small streets whose numbers can be worked out by
 * hand. The builders give records defaults that a case overrides, and one fixed set of settings
 * applies throughout. Straight streets are compared by whole paths, curved ones only at the
 * corners of the fill.
 */
import { expect, test } from 'vitest'
import { streetIntersectionLocation } from '../tenum'
import { type FilledStreet, type Joint, laneFills } from './laneFills'
import type { IntersectionAreaRecord, RegionRecord, StripeRecord } from './records'

const { streetStart, streetMid, streetBothEnds } = streetIntersectionLocation

const stripe = (key: number, profile: string): StripeRecord => ({
  __serializedType: 'stripe',
  key,
  primary: { profile, patterns: [] },
})
/**
 * `more` comes last, so an undefined fillColor takes the green away and the region gets no fill.
 */
const region = (more: object): RegionRecord => ({
  __serializedType: 'lane',
  key: 9,
  width: 100,
  travelDir: 'normal',
  profile: '',
  laneType: 0,
  fillColor: 'green',
  ...more,
})
/** The crossing street runs up from `from` to `to`; `slant` moves its sides to the right for each inch up. */
const area = (from: number, to: number, more: Partial<IntersectionAreaRecord> = {}, slant = 0) => {
  // Positive y is left of the street: with x = 400 and a slant of 0.5, the side runs from 450,100
  // to 350,-100.
  const side = (x: number) => `M${x + 100 * slant},100L${x - 100 * slant},-100`
  return {
    __serializedType: 'isectarea',
    edge1: 'M0,0L1,0',
    edge2: 'M0,0L1,0',
    border1: side(from),
    border2: side(to),
    intLocation: streetMid,
    suppressStripes: true,
    ...more,
  } as IntersectionAreaRecord
}

/** Two lanes of 100 in along the x axis, of which the upper one is green. */
const street = (more: Partial<FilledStreet> = {}): FilledStreet => ({
  stripes: [stripe(1, 'M0,100L1000,100'), stripe(2, 'M0,0L1000,0'), stripe(3, 'M0,-100L1000,-100')],
  regions: [region({}), region({ fillColor: undefined })],
  areas: [],
  start: {},
  stop: {},
  ...more,
})
const outlines = (filled: FilledStreet) =>
  laneFills(filled, { stripeWidth: 4, setback: 48, shortest: 96 }).map(({ d }) => d)
/** A fill of the upper lane. */
const box = (from: number, to: number) => `M${from},-2 L${from},102 L${to},102 L${to},-2 L${from},-2Z`

const setbacks = (offset: number) => [{ key: 2, offset }]
/**
 * At a joint only the size of extraOffset counts: -30 at the start begins the fill at 30. The
 * offset of 60 must not show.
 */
const reaching = (extraOffset: number): Joint => ({
  setbacks: [
    { key: 7, offset: 60, extraOffset, otherStripe: { ...stripe(2, ''), backwards: false, streetKey: 1 } },
  ],
})

// The setback of 48 turns an area from 400 to 600 into a gap from 352 to 648. An underpass has no
// setback, and its fill follows the border: at y = 102 it ends at 400 + 51 = 451. An area without
// edges still splits the street, but both stretches then run its whole length, hence two equal
// boxes.
test.each<[string, Partial<FilledStreet>, string[]]>([
  ['the whole street', {}, [box(0, 1000)]],
  [
    'an area that shows its lane lines',
    { areas: [area(400, 600, { suppressStripes: false })] },
    [box(0, 1000)],
  ],
  ['the usual setback', { areas: [area(400, 600)] }, [box(0, 352), box(648, 1000)]],
  [
    'setbacks of the lane line, also on the border side',
    { areas: [area(400, 600, { stripeSetbacksStart: setbacks(10), stripeSetbacksStop: setbacks(30) })] },
    [box(0, 390), box(630, 1000)],
  ],
  [
    'two areas, one at the start',
    { areas: [area(0, 100, { intLocation: streetStart }), area(400, 600)] },
    [box(148, 352), box(648, 1000)],
  ],
  ['an area at the start', { areas: [area(0, 100, { intLocation: streetStart })] }, [box(148, 1000)]],
  ['too near to each other', { areas: [area(100, 200), area(290, 400)] }, [box(0, 52), box(448, 1000)]],
  [
    'under a slanted street, along it',
    { areas: [area(400, 600, { isUnderpass: true }, 0.5)] },
    ['M0,-2 L0,102 L451,102 L399,-2 L0,-2Z', 'M599,-2 L651,102 L1000,102 L1000,-2 L599,-2Z'],
  ],
  ['areas beyond the joints', { start: reaching(-30), stop: reaching(12) }, [box(30, 988)]],
  ['covered joints', { areas: [area(400, 600)], start: { isCovered: true }, stop: { isCovered: true } }, []],
  [
    'an area that was not laid out',
    { areas: [area(400, 600, { edge1: undefined })] },
    [box(0, 1000), box(0, 1000)],
  ],
])('%s', (_, more, expected) => {
  expect(outlines(street(more))).toEqual(expected)
})

test('an area around the start of a loop ends and begins the fill', () => {
  const loop = (r: number) => `M0,${-r}A${r} ${r} 0 0 1 0,${r}A${r} ${r} 0 0 1 0,${-r} Z`
  // edgeStart and edgeStop take precedence over the borders, which both lie at x = 0 here. The one
  // stretch has this area at both its ends, from x = 50 round to x = -50.
  const around = area(0, 0, {
    intLocation: streetBothEnds,
    edgeStart: 'M-50,-100L-50,-900',
    edgeStop: 'M50,-100L50,-900',
    stripeSetbacksStart: setbacks(0),
    stripeSetbacksStop: setbacks(0),
  })
  const [d, another] = outlines(
    street({ stripes: [stripe(1, loop(500)), stripe(2, loop(700))], regions: [region({})], areas: [around] }),
  )
  expect(another).toBeUndefined()
  // The outer stripe edges have radii 498 and 702, so at x = 50 they lie near y = -495 and y =
  // -700.
  expect(d).toMatch(/^M50,-700.* L50,-49.* L-50,-700/)
})

test('on a curve, both sides of a lane end at the end of the street', () => {
  const quarter = (r: number) => `M0,${-r}A${r} ${r} 0 0 1 ${r},0`
  const [d] = outlines(street({ stripes: [1000, 1100, 1200].map((r, i) => stripe(i + 1, quarter(r))) }))
  // The sides have radii 998 and 1102, so each must be measured by its own length to end at y = 0.
  expect(d).toMatch(/ 998,-?0 L1102,0 /)
})

test('dividers lie over lanes', () => {
  const divider = region({ __serializedType: 'divider', fillColor: 'grass', opacity: 0.5 })
  const fills = laneFills(street({ regions: [divider, region({})] }), {
    stripeWidth: 4,
    setback: 48,
    shortest: 96,
  })
  // The divider is given first but must come out last, to be painted on top.
  expect(fills.map(({ fill, opacity }) => [fill, opacity])).toEqual([
    ['green', 1],
    ['grass', 0.5],
  ])
})

test('no scrap is left between two crossings that are too near for lane lines', () => {
  // The setbacks leave 348 to 432, and 84 is less than the shortest of 96.
  expect(outlines(street({ areas: [area(200, 300), area(480, 600)] }))).toEqual([box(0, 152), box(648, 1000)])
})
