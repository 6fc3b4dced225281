/*
 * Runs recompute on small nets and checks the nets that its plans lead to. Sketches become a net,
 * recompute plans the joints, and the plan is applied before anything is compared. The random
 * tests look for faults and compare a partial join with a full one, with seeds that make each case
 * repeatable. The others fix one layout each and state exact offsets, counts or curves, in inches
 * along a stripe.
 */
import { expect, test } from 'vitest'
import { toRadians } from '../../utility/UtilityMath'
import { computeRenderPath } from '../curbReturn/curve'
import { faultsOf } from './faults.testing'
import type { StreetNet } from './net'
import { applied, netOf, type StreetSketch, sketchStreet, withStreets } from './net.testing'
import { differences, randomNumbers, randomStreet } from './randomStreets.testing'
import { recompute } from './recompute'

/**
 * Without `changed`, recompute takes every street as changed, so this is the full join; with keys,
 * it joins just what the edit concerns.
 */
const joined = (net: StreetNet, changed?: number[]) => applied(net, recompute(net, { changed }))

/** The street gets another axis, or none. It is joined as an edit is, and must be as if all were joined anew. */
function edited(net: StreetNet, key: number, sketch?: string | StreetSketch): StreetNet {
  const { curbReturns, lastOutlines, nextKey } = net
  // An empty list drops the street. A redrawn one keeps its key and its old areas, so the join
  // starts from what was there before the edit.
  const streets = net.streets.flatMap((street) => {
    if (street.key !== key) return street
    return sketch ? { ...sketchStreet(sketch, key), areas: street.areas } : []
  })
  // The old outlines must come along: from them the scope learns where the street lay before, also
  // when it is deleted and its key is no longer in the net.
  const result = joined({ ...withStreets(streets, curbReturns), lastOutlines, nextKey }, [key])
  expect(differences(result, joined(result)), `edit of ${key}`).toEqual([[], []])
  return result
}

/** Up to 40 streets, about as dense whatever their number; every other drawing on a grid. */
function checkRandomStreets(seed: number): void {
  const next = randomNumbers(seed)
  // Seeds divisible by 5 give 2 to 40 streets, the others 2 to 7.
  const count = 2 + Math.floor(next(seed % 5 ? 6 : 39))
  // The side grows with the root of the count, so the area for each street stays the same: 4
  // streets get a square of 2400, 9 get one of 3600.
  const sketch = () => randomStreet(next, 1200 * Math.sqrt(count), seed % 2 ? 1 : 144)
  let net = joined(netOf(...Array.from({ length: count }, sketch)))
  expect(faultsOf(net)).toEqual([])
  expect(differences(net, joined(net)), 'twice').toEqual([[], []])
  // The deletion comes last because the index is drawn below `count`, which holds as long as
  // streets are merely replaced.
  for (const isDeleted of [false, false, true]) {
    const { key } = net.streets[Math.floor(next(count))]
    net = edited(net, key, isDeleted ? undefined : sketch())
  }
  expect(faultsOf(net)).toEqual([])
}

test.each(Array.from({ length: 60 }, (_, i) => i))('random streets %i', checkRandomStreets)

/**
 * Two roads, each of two carriageways, and a street that may cross them. Every other time the carriageways lie on
 * one another, else there are 3 in between them.
 */
test.each(Array.from({ length: 60 }, (_, i) => i))('random carriageways side by side %i', (seed) => {
  const next = randomNumbers(seed)
  const gap = seed % 2 ? -next(200) : 3
  const sketches: StreetSketch[] = [next(90), 90 + next(90)].flatMap((degrees) => {
    const [x, y, lanes] = [next(1500), next(1500), 1 + Math.floor(next(3))]
    const [dx, dy] = [Math.cos(toRadians(degrees)), Math.sin(toRadians(degrees))]
    return ([1, -1] as const).map((oneWay) => {
      // The second axis lies one full width plus the gap away: with 2 lanes and a gap of 3 that is
      // 291. A negative gap makes the two overlap.
      const aside = oneWay > 0 ? 0 : 144 * lanes + gap
      const at = (ahead: number) => `${x + ahead * dx - aside * dy},${y + ahead * dy + aside * dx}`
      // About one time in three the second carriageway stops at 600 instead of 3000. For the first
      // one `aside` is 0, so it keeps its full length and no number is drawn.
      return {
        axis: `M${at(-3000)} L${at(aside && next(3) < 1 ? 600 : 3000)}`,
        lanes,
        ...(gap < 0 && { oneWay }),
      }
    })
  })
  sketches.push({ axis: `M${next(1500)},-3000 L${next(1500)},3000`, lanes: 2 })
  const net = joined(netOf(...sketches))
  expect(faultsOf(net)).toEqual([])
  for (const key of net.byKey.keys()) {
    // Both edits start from the same `net`, so neither the deletion nor an earlier key affects the
    // next case.
    const without = edited(net, key)
    expect(faultsOf(without)).toEqual([])
    edited(net, key, randomStreet(next, 3000))
  }
})

test('where carriageways were drawn with corners between them, these stay as long as no street there is edited', () => {
  const ways = ['M-900,0 L900,0', 'M-900,292 L900,292', 'M0,-900 L0,900', 'M3000,900 L3000,292']
  const net = joined(netOf(...ways))
  // The corners are copied because the next step gives them new curves; `net` must keep its own
  // for the comparisons below.
  const before = { ...net, curbReturns: net.curbReturns.map((one) => ({ ...one })) }
  for (const one of before.curbReturns) computeRenderPath(before, one)
  const curves = ({ curbReturns }: StreetNet) => curbReturns.slice(0, 8).map(({ curve }) => curve)
  expect(curves(before)).not.toEqual(curves(net))
  // Street 4 moves from far off at x = 3000 to x = 480, where it ends on the axis of the second
  // carriageway. The other three stay as they were.
  const streets = [...before.streets.slice(0, 3), sketchStreet('M480,900 L480,292', 4)]
  const { lastOutlines } = before
  const withAnother = joined({ ...withStreets(streets, before.curbReturns), lastOutlines }, [4])
  expect(curves(withAnother)).toEqual(curves(before))
  // Naming the crossing street as changed is enough to have its corners drawn anew, although
  // street 4 is still there.
  expect(curves(joined(withAnother, [3]))).toEqual(curves(net))
})

test('the edges between two carriageways end together where the lane line of only one of them goes on', () => {
  const net = joined(netOf('M-900,0 L900,0', 'M-900,292 L900,292', 'M0,-900 L0,170'))
  const hidden = net.streets.map(({ stripes }) =>
    stripes.map(({ record }) =>
      record.hiddenSegments?.map(({ startOffset, stopOffset }) => [startOffset, stopOffset]),
    ),
  )
  // Stripes run from left to right, so the first stripe of one street and the last of the other
  // face each other across the gap.
  const [[upper, line], [, otherLine, lower]] = hidden
  // The crossing lies at 900. The lane line stops 192 to either side, which is half the crossing
  // street's width, 144, plus 48. The street ends at y = 170, short of the other lane line at 292,
  // so that one stays whole.
  expect([line, otherLine]).toEqual([[[708, 1092]], []])
  // Both edges stop right at the borders of the crossing street, 900 - 144 and 900 + 144.
  expect([upper, lower]).toEqual([[[756, 1044]], [[756, 1044]]])
})

test.each([6, 72, 150])('carriageways that lie %i in on one another keep both edges', (inches) => {
  // The two axes are drawn in opposite directions, so the first stripe of each is its inner edge.
  // With 6 in of overlap these lie at y = 144 and y = 138.
  const upper = { axis: 'M-900,0 L900,0', oneWay: 1 } as const
  const lower = { axis: `M900,${288 - inches} L-900,${288 - inches}`, oneWay: 1 } as const
  const edgesBetween = (...sketches: StreetSketch[]) =>
    joined(netOf(...sketches, 'M0,-900 L0,900'))
      .streets.slice(0, 2)
      .map(({ stripes }) => {
        const hidden = stripes[0].record.hiddenSegments!
        return hidden.map(({ startOffset, stopOffset }) => [startOffset, stopOffset])
      })
  // They end as the lane lines do, 4 ft before the crossing street.
  expect(edgesBetween(upper, lower)).toEqual([[[708, 1092]], [[708, 1092]]])
  // Reversing the one-way direction makes both carriageways run the same way, and then the inner
  // edges are hidden over their full length.
  expect(edgesBetween(upper, { ...lower, oneWay: -1 }), 'a ramp that runs along').toEqual([
    [[0, 1800]],
    [[0, 1800]],
  ])
})

test('one direction may slant by 8° beside the other, but a lane that turns off across it joins it', () => {
  const road = { axis: 'M-3000,0 L900,0', oneWay: 1 } as const
  const bordersBeside = (axis: string, lanes: number) =>
    joined(netOf(road, { axis, lanes, oneWay: 1 })).streets.map(({ stripes }) =>
      [stripes[0], stripes.at(-1)!].map(({ record }) => record.hiddenSegments!.length),
    )
  const whole = [0, 0]
  // The bend drops 126 over 900, about 8°, and the axis stays at y = 194 or more, clear of the
  // road's own axis.
  expect(bordersBeside('M900,320 L0,320 L-900,194', 2)).toEqual([whole, whole])
  // The slant is again about 8°, 206 over 1470, but here it leads right to the road's axis at y =
  // 0.
  expect(bordersBeside('M900,206 L0,206 L-1470,0', 1)).toEqual([
    [1, 0],
    [1, 1],
  ])
})

test('a street comes between the road and the border of a slanted street that is lengthened up to it', () => {
  const slanted = { axis: 'M1000,500 L-600,500', lanes: 3 }
  const net = joined(netOf({ axis: 'M0,0 L2000,1000', lanes: 1 }, slanted, 'M9000,0 L9000,900'))
  const corners = ({ curbReturns }: StreetNet) => curbReturns.map(({ apex }) => String(apex))
  // Street 3 comes from far away to cross at x = 1200, just past the end of the slanted street at
  // x = 1000.
  const covered = edited(net, 3, 'M1200,-900 L1200,900')
  expect(corners(covered)).not.toEqual(corners(net))
  // Deleting it must bring back the first corners, so nothing of the covered state may linger.
  expect(corners(edited(covered, 3))).toEqual(corners(net))
})

test('a street that is shorter than its slanted end stays as it is', () => {
  const ring = 'M576,4464 A576,576 0 0 1 -576,4464 A576,576 0 0 1 576,4464 Z'
  // The second street is 144 long and spans the ring's axis: its ends lie about 519 and 611 from
  // the centre, and the radius is 576.
  const net = joined(netOf({ axis: ring, lanes: 1 }, 'M288,4032 L432,4032'))
  expect(faultsOf(net)).toEqual([])
})

test('a wide curved street that ends at a slant on the inner edge of a ring leaves that edge free', () => {
  const ring = 'M5114,1492 A1055,1055 0 0 1 3004,1492 A1055,1055 0 0 1 5114,1492 Z'
  const curved = 'M4782,1846 A5366.6,5366.6 0 0 1 612,4808'
  const net = joined(netOf({ axis: ring, lanes: 3, divider: 4 }, { axis: curved, lanes: 4, divider: 4 }))
  expect(faultsOf(net)).toEqual([])
})

test.each([60, 20, 700])(
  'a border that ends beside a ring goes over into its edge, with setbacks of %i in',
  (setbackPref) => {
    const ring = 'M720,0 A720,720 0 0 1 -720,0 A720,720 0 0 1 720,0 Z'
    const net = joined(netOf({ axis: ring, lanes: 1 }, 'M-1920,720 L0,720'))
    // The setbacks are set on corners that exist already, and the second join has to work with
    // them. The expected curve is the same for all three values.
    const wished = net.curbReturns.map((one) => ({
      ...one,
      stripes: one.stripes.map((record) => ({ ...record, setbackPref })),
    }))
    // The street's borders lie at y = 864 and y = 576, so this picks the corner of the outer one.
    // It passes 72 outside the ring's edge, whose radius is 792, and never crosses it.
    const { curve } = joined({ ...net, curbReturns: wished }).curbReturns.find(({ apex }) => apex.y > 800)!
    const [start, stop] = [curve.split(' ')[0], curve.split(' ').at(-1)!]
    expect(start).toBe('M0,864')
    // Where the tangent from 5 ft ahead of the border touches the ring.
    const [x, y] = stop.split(',').map(Number)
    // The point lies on that edge, 792 from the centre.
    expect(Math.hypot(x - 369.8, y - 700.3)).toBeLessThan(6)
  },
)

test.each([
  ['a street on the ground', undefined, undefined],
  ['a lower bridge, drawn first', 1, 2],
  ['a lower bridge, drawn last', 2, 1],
])('%s runs lengthwise beneath a bridge: its lane line is hidden there', (_, first, second) => {
  const bridgeOn = (layer?: number) => ({
    bridgeSections: [{ start: 0, end: 2400, layer }],
    tunnelSections: [],
  })
  const net = netOf({ axis: 'M0,0 L2400,0', lanes: 4 }, { axis: 'M0,40 L2400,40' })
  // The layers belong to the streets in drawing order. Without a second layer the narrow street
  // has no hints and lies on the ground.
  net.streets[0].hints = bridgeOn(first ?? 1)
  if (second) net.streets[1].hints = bridgeOn(second)
  // The first and last stripes are borders and are left out, which leaves three lane lines of the
  // wide street and one of the narrow.
  const [wide, narrow] = joined(net).streets.map(({ stripes }) =>
    stripes.slice(1, -1).map(({ record }) => record.hiddenSegments?.length ?? 0),
  )
  // The narrow street covers y from -104 to 184. When it is on top it hides the wide one's lines
  // at 144 and 0, but not the one at -144.
  expect([wide, narrow]).toEqual(second && second > first! ? [[1, 1, 0], [0]] : [[0, 0, 0], [1]])
})
