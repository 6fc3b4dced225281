import { expect, test } from 'vitest'
import type { IntersectionAreaRecord, StripeSetback } from '../records'
import type { StreetNet } from './net'
import { applied, netOf, type StreetSketch, sketchStreet, withStreets } from './net.testing'
import { recompute } from './recompute'

/** Inches at which the lane lines of the road end before each crossing, and behind it; `=` where they go on. */
const linesOf = ({ streets: [road] }: StreetNet) =>
  road.areas.map(({ suppressStripes, stripeSetbacksStart: [start] = [], stripeSetbacksStop: [stop] = [] }) =>
    [start.offset, stop.offset].map(Math.round).join(suppressStripes ? '-' : '='),
  )

function withLines(area: IntersectionAreaRecord, text: string): IntersectionAreaRecord {
  const [start, stop] = text.split(/[-=]/).map(Number)
  const set = (list: readonly StripeSetback[] | undefined, offset: number) =>
    list?.map((one) => ({ ...one, offset }))
  return {
    ...area,
    ...(text.includes('=') && { stripeVisibilityAuto: false, suppressStripes: false }),
    stripeSetbacksStart: set(area.stripeSetbacksStart, start),
    stripeSetbacksStop: set(area.stripeSetbacksStop, stop),
  }
}

/** The lines are set, then the last street moves, or is deleted. */
function afterEdit(sketches: readonly StreetSketch[], lines: readonly string[], last?: StreetSketch) {
  const join = (
    streets: StreetNet['streets'],
    { curbReturns, lastOutlines, nextKey }: StreetNet,
    changed?: number[],
  ) => {
    const net = { ...withStreets(streets, curbReturns), lastOutlines, nextKey }
    return applied(net, recompute(net, { changed }))
  }
  const drawn = netOf(...sketches)
  const net = join(drawn.streets, drawn)
  const [road, ...others] = net.streets
  const set = join(
    [{ ...road, areas: road.areas.map((area, i) => withLines(area, lines[i])) }, ...others],
    net,
  )
  expect(linesOf(set)).toEqual(lines)
  const moved = last && { ...sketchStreet(last, sketches.length), areas: set.streets.at(-1)!.areas }
  return linesOf(join([...set.streets.slice(0, -1), ...(moved ? [moved] : [])], set, [sketches.length]))
}

const road = (lanes: number) => ({ axis: 'M-1800,0 L1800,0', lanes })

test.each<[string, string[], StreetSketch[], StreetSketch | undefined, string[]]>([
  [
    'of a crossing that is pulled apart, each line goes along with the street that it lies before',
    ['101-102'],
    [road(2), { axis: 'M24,0 L168,700', lanes: 1 }, { axis: 'M312,0 L312,700', lanes: 3 }],
    { axis: 'M504,0 L504,700', lanes: 3 },
    ['101-48', '48-102'],
  ],
  [
    'a third street joins two narrow ones beside a wide road: what was set between them goes nowhere else',
    ['48-48', '48-102', '48-48'],
    [
      road(6),
      { axis: 'M0,0 L0,700', lanes: 1 },
      { axis: 'M336,0 L336,700', lanes: 1 },
      { axis: 'M-1300,-700 L-1300,0', lanes: 1 },
    ],
    { axis: 'M168,-700 L168,0', lanes: 1 },
    ['48-48'],
  ],
  [
    'behind a crossing a line stays as it was set when a street without such a line comes there',
    ['48-102', '48-48'],
    [road(2), { axis: 'M-480,-700 L-480,0', lanes: 3 }, { axis: 'M120,-700 L120,700', lanes: 1 }],
    { axis: 'M-264,-700 L-264,700', lanes: 1 },
    ['48-102'],
  ],
  [
    'a crossing keeps its line where one of its streets moves on, and the next one comes to it',
    ['101-48', '102-103'],
    [
      road(2),
      { axis: 'M-168,-700 L-168,700', lanes: 3 },
      { axis: 'M120,0 L120,700', lanes: 2 },
      { axis: 'M216,-700 L216,700', lanes: 1 },
    ],
    { axis: 'M552,0 L432,700', lanes: 2 },
    ['101-103', '48-48'],
  ],
  [
    'a crossing where nothing was set has the usual lines also when a street with its own line joins it',
    ['48-48', '101-48'],
    [road(3), { axis: 'M-168,0 L-168,700', lanes: 2 }, { axis: 'M312,0 L312,700', lanes: 2 }],
    { axis: 'M264,-700 L216,0', lanes: 3 },
    ['48-48'],
  ],
  [
    'a crossing that a street leaves keeps both lines',
    ['101-102'],
    [road(3), { axis: 'M-408,0 L-408,700', lanes: 3 }, { axis: 'M72,0 L24,700', lanes: 3 }],
    { axis: 'M456,-700 L456,0', lanes: 3 },
    ['101-102', '48-48'],
  ],
  [
    'a crossing that a street leaves for the other side keeps both lines',
    ['101-102'],
    [road(3), { axis: 'M312,-700 L360,0', lanes: 2 }, { axis: 'M72,-700 L72,700', lanes: 2 }],
    { axis: 'M-504,-700 L-504,0', lanes: 3 },
    ['48-48', '101-102'],
  ],
  [
    'a line behind a street comes along to another crossing',
    ['48-48', '101-102'],
    [road(2), { axis: 'M-120,0 L-168,700', lanes: 3 }, { axis: 'M552,0 L528,700', lanes: 3 }],
    { axis: 'M24,-700 L48,700', lanes: 3 },
    ['48-102'],
  ],
  [
    'lane lines that go on through a crossing go on there, not where a street moves to',
    ['48=48'],
    [road(2), { axis: 'M264,-700 L264,0', lanes: 2 }, { axis: 'M-72,0 L-72,700', lanes: 2 }],
    { axis: 'M-360,-700 L-288,700', lanes: 3 },
    ['48-48', '48=48'],
  ],
  [
    'lane lines still go on through a crossing when one of its side streets is deleted',
    ['48=48'],
    [road(2), { axis: 'M-552,-700 L-624,0', lanes: 3 }, { axis: 'M-360,-700 L-360,700', lanes: 2 }],
    undefined,
    ['48=48'],
  ],
  [
    'lane lines still go on when the side street opposite is deleted',
    ['48=48'],
    [road(3), { axis: 'M24,0 L24,700', lanes: 1 }, { axis: 'M-360,-700 L-360,0', lanes: 1 }],
    undefined,
    ['48=48'],
  ],
])('%s', (_, before, sketches, last, after) => {
  expect(afterEdit(sketches, before, last)).toEqual(after)
})
