import { expect, test } from 'vitest'
import type { TransitionType } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { crossSectionOf } from '../components'
import { testStreet } from '../street.testing'
import { connectStripes } from './connect'
import { offsetPath, type StripeEnd, twoArcs } from './curves'
import type { JoinedStreet } from './joinedStreet'
import { layOutTransition } from './layout'
import { isTransitionStripe, lineAcrossLane, regionAt, rotationAt, stripeAt } from './lookup'
import { noStatus } from './records'

const endOf = (path: string, atStart: boolean): StripeEnd => ({
  segment: readPolyArc(path).arrSegments.at(atStart ? 0 : -1)!,
  atStart,
})
const FROM = endOf('M0,0L1000,0', false)

/** The largest turn, in degrees, at the ends and the joints of the path. */
function sharpestTurn(path: GeomPolyArc, from: StripeEnd, to: StripeEnd): number {
  const directions = (segment: GeomPolyArc['arrSegments'][0]) =>
    [0, segment.getLength()].map((at) => segment.getAlignmentAtLength(at).rotateDeg)
  const [a, b] = [from, to].map(({ segment, atStart }) => directions(segment)[atStart ? 0 : 1])
  const all = [from.atStart ? a + 180 : a, ...path.arrSegments.flatMap(directions), to.atStart ? b : b + 180]
  const turns = all.flatMap((angle, i) => (i % 2 ? [Math.abs(angle - all[i - 1]) % 360] : []))
  return Math.max(...turns.map((turn) => Math.min(turn, 360 - turn)))
}

test.each([
  ['in line', 'M1600,0L3000,0', true],
  ['to the side', 'M1600,300L3000,300', true],
  ['around a corner', 'M1500,500L1500,3000', true],
  ['around a corner, the other street coming', 'M1500,3000L1500,500', false],
  ['nearly in line', 'M1600,20L3000,60', true],
  ['a sharp corner', 'M1500,300L0,800', true],
  ['back beside itself', 'M1000,600L0,600', true],
  ['from behind', 'M600,600L600,3000', true],
  ['onto a curve', 'M1600,200A900 900 0 0 1 2500,1100', true],
])('the path of a stripe is smooth: %s', (_, other, atStart) => {
  const to = endOf(other, atStart)
  const path = twoArcs(FROM, to)
  expect(sharpestTurn(path, FROM, to)).toBeLessThan(0.01)
  expect(path.getPointStop()!.distance(atStart ? to.segment.ptStart : to.segment.ptStop)).toBeLessThan(1e-6)
})

const core = readPolyArc('M1000,0L1600,0')
test.each([
  [40, false],
  [60, true],
])('a stripe that is shifted by %s inches crosses the core: %s', (shift, crosses) => {
  const to = endOf(`M1600,${shift}L3000,${shift}`, true)
  const { path, pathInfo } = offsetPath(core, FROM, to)
  expect(!!pathInfo).toBe(crosses)
  expect([String(path.getPointStart()), String(path.getPointStop())]).toEqual(['1000,0', `1600,${shift}`])
  if (crosses) expect(sharpestTurn(path, FROM, to)).toBeLessThan(0.01)
})

/** The stripes and lanes from two lanes of 12 ft to the street along the path. */
function sectionTo(path = 'M1600,0L3000,0', lanes = 2, type: TransitionType = 'followAxis') {
  const joined = (path: string, lanes: number, atStart: boolean): JoinedStreet => {
    const { components, axis } = testStreet(lanes, path)
    const travelDirBorder = axis.getSvgPathData()
    const lookOf = () => ({ width: 4, color: null })
    return { atStart, axis, components: crossSectionOf(components), travelDirBorder, lookOf }
  }
  const [start, stop] = [joined('M0,0L1000,0', 2, false), joined(path, lanes, true)]
  let key = 0
  const newKey = () => ++key
  const { items } = connectStripes(start, stop, { items: [], status: noStatus() }, newKey)
  return layOutTransition(items, start, stop, core, type, newKey)
}

test('lanes lie between the stripes', () => {
  const section = sectionTo()
  expect(
    section.map((record) => (isTransitionStripe(record) ? record.primary.profile : record.path)),
  ).toEqual([
    'M1000,144 L1600,144',
    'M1000,144 L1600,144 L1600,0 L1000,0 L1000,144Z',
    'M1000,0 L1600,0',
    'M1000,0 L1600,0 L1600,-144 L1000,-144 L1000,0Z',
    'M1000,-144 L1600,-144',
  ])
  const at = (x: number, y: number) => regionAt(section, new GeomPoint(x, y))?.key
  expect([at(1300, 70), at(1300, -70), at(1300, 200), at(990, 70)]).toEqual([4, 5, undefined, undefined])
  const near = (x: number, y: number) => stripeAt(section, new GeomPoint(x, y), 20)?.stripe.key
  expect([near(1300, 10), near(990, 150), near(970, 144), near(1300, 70)]).toEqual([
    3,
    1,
    undefined,
    undefined,
  ])
})

test('symbols turn to the way of the lane', () => {
  const section = sectionTo()
  const turned = [140, 72, 10, -10, -72, -140].map((y) =>
    Math.round(rotationAt(section, new GeomPoint(1300, y), false)),
  )
  expect(turned).toEqual([180, 180, 180, 0, 0, 0])
  expect(lineAcrossLane(section, new GeomPoint(1300, -72), false, 'normal')?.getSvgPathData()).toBe(
    'M1300,-144 L1300,0',
  )
})

test.each([
  ['in line', 'M1600,0L3000,0'],
  ['a little off', 'M1600,0L3000,100'],
  ['at an angle', 'M1600,0L3000,900'],
])('a road that widens into a street %s bends only in the middle: %s', (_, path) => {
  const stripes = sectionTo(path, 4, 'offsetArc').filter(isTransitionStripe)
  expect([stripes[0], stripes.at(-1)!].map(({ pathInfo }) => !!pathInfo)).toEqual([true, true])
  const ends = (section: typeof stripes) =>
    section.map(({ primary }) => readPolyArc(primary.profile).getPointStop())
  expect(ends(stripes)).toEqual(ends(sectionTo(path, 4).filter(isTransitionStripe)))
})
