import { expect, test } from 'vitest'
import type { CurbReturn, NetStreet, NetStripe, NextStripe, StreetNet } from '../engine/net'
import { netOf } from '../engine/net.testing'
import { cornerAt } from './corners.testing'
import { computeRenderPath } from './curve'
import { negotiateOverlap, overlaps } from './overlap'

/** Two side streets whose corners face each other, 30 ft apart. */
const TWO_SIDE_STREETS = ['M-900,0L900,0', 'M-324,0L-324,900', 'M324,0L324,900']

function settle(net: StreetNet, one: CurbReturn, other: CurbReturn): void {
  if (overlaps(net, one, other)) negotiateOverlap(net, one, other)
}

/** How far the corners reach along the main street. */
const setbacks = (...corners: CurbReturn[]) =>
  corners.map(({ stripes: [{ apexOffset, setbackOffset }] }) => Math.abs(apexOffset - setbackOffset))

test.each<[string, number, number, number[]]>([
  ['room for both', 100, 200, [100, 200]],
  ['one keeps its setback', 120, 300, [120, 240]],
  ['so does the other', 300, 120, [240, 120]],
  ['they meet half-way', 240, 300, [180, 180]],
])('two corners on one border: %s', (_, first, second, expected) => {
  const net = netOf(...TWO_SIDE_STREETS)
  const left = cornerAt(net, -180, 144, { setbacks: [first, 60] })
  const right = cornerAt(net, 180, 144, { setbacks: [second, 60] })
  settle(net, left, right)
  expect(setbacks(left, right)).toEqual(expected)
  settle(net, right, left)
  expect(setbacks(left, right)).toEqual(expected)
})

test('a border that passes over stays, and is painted up to the corner that gives way', () => {
  const net = netOf(...TWO_SIDE_STREETS)
  const left = cornerAt(net, -180, 144, { setbacks: [300, 60] })
  const right = cornerAt(net, 180, 144, { setbacks: [400, 60] })
  right.stripes[0].isOverpass = true
  settle(net, left, right)
  expect(setbacks(left, right)).toEqual([360, 400])
  expect(left.spans).toEqual(['M120,144 L180,144'])
  right.stripes[0].isOverpass = false
  right.stripes[1].isOverpass = true
  expect(overlaps(net, left, right)).toBe(false)
})

test('corners at one point keep the way that they reach', () => {
  const net = netOf('M-900,0L900,0', 'M-144,0L-144,900', 'M144,0L144,900')
  const [left, right] = [-1, 1].map((x) => {
    const corner = cornerAt(net, 0, 144)
    corner.stripes[0].setbackOffset = corner.stripes[0].apexOffset + 60 * x
    return corner
  })
  settle(net, left, right)
  const [a, b] = [left, right].map(({ stripes: [record] }) => record.setbackOffset - record.apexOffset)
  expect([a, b]).toEqual([expect.closeTo(-0.1), expect.closeTo(0.1)])
})

test.each([
  'M-400,0A400 400 0 0 1 400,0A400 400 0 0 1 -400,0Z',
  'M400,0A400 400 0 0 1 -400,0A400 400 0 0 1 400,0Z',
])('corners meet on a roundabout, wherever it starts: %s', (ring) => {
  const net = netOf(ring, 'M0,0L-1732,1000', 'M0,0L-1732,-1000')
  const one = cornerAt(net, -527, 138, { setbacks: [200, 60] })
  const other = cornerAt(net, -527, -138, { setbacks: [200, 60] })
  settle(net, one, other)
  const [a, b] = setbacks(one, other)
  expect([a, b, one.stripes[0].ptSetback.split(',')[0]]).toEqual([
    expect.closeTo(b),
    expect.closeTo(139.1, 1),
    '-544',
  ])
})

/** Makes the borders of two streets go on into each other where they touch. */
function join(a: NetStreet, b: NetStreet): void {
  for (const [street, next] of [
    [a, b],
    [b, a],
  ]) {
    for (const stripe of street.stripes) {
      stripe.beforeStart ??= nextAt(next, stripe, 'getPointStart')
      stripe.afterStop ??= nextAt(next, stripe, 'getPointStop')
    }
  }
}

function nextAt({ key, stripes }: NetStreet, { path }: NetStripe, end: 'getPointStart' | 'getPointStop') {
  const point = path[end]()!
  const next = stripes.find((one) => one.path.getPointClosest(point)!.distance(point) < 0.01)
  if (!next) return undefined
  const touchesStart = next.path.getPointStart()!.distance(point) < 0.01
  const backwards = touchesStart === (end === 'getPointStart')
  return { streetKey: key, stripeKey: next.key, backwards } satisfies NextStripe
}

const SIDE_STREETS = TWO_SIDE_STREETS.slice(1)

test.each([
  ['both forward', 'M-900,0L-100,0', 'M-100,0L900,0'],
  ['the first backward', 'M-100,0L-900,0', 'M-100,0L900,0'],
  ['the second backward', 'M-900,0L-100,0', 'M900,0L-100,0'],
  ['both backward', 'M-100,0L-900,0', 'M900,0L-100,0'],
])('a joint between two corners changes nothing: %s', (_, first, second) => {
  const curves = (net: StreetNet) => {
    const left = cornerAt(net, -180, 144, { setbacks: [200, 60] })
    const right = cornerAt(net, 180, 144, { setbacks: [300, 60] })
    settle(net, left, right)
    for (const corner of [left, right]) computeRenderPath(net, corner)
    return [left.curve, right.curve]
  }
  const net = netOf(first, second, ...SIDE_STREETS)
  join(net.streets[0], net.streets[1])
  expect(curves(net).map(ends)).toEqual(curves(netOf(...TWO_SIDE_STREETS)).map(ends))
})

/** In any order, for the side street may come first. */
const ends = (curve: string) => [curve.split(' ')[0].slice(1), curve.split(' ').at(-1)].sort()
