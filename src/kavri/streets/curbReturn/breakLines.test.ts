import { expect, test } from 'vitest'
import type { BreakLineProposal } from '../engine/net'
import { netOf } from '../engine/net.testing'
import {
  getBreakLineAlternateStreet,
  getBreakLineType1,
  getBreakLineType3,
  getBreakLineType4,
} from './breakLines'
import { cornerAt } from './corners.testing'

const MAIN = 'M-900,0L900,0'

const describe = (line?: BreakLineProposal) =>
  line && `${line.type}: ${line.points.join(' ')} at ${line.axisOffset}${line.closes ? ' closes' : ' opens'}`

test('a street that crosses: one line on each side of it', () => {
  const net = netOf(MAIN, 'M0,-900L0,900')
  const [street] = net.streets
  const corners = [-144, 144].flatMap((x) => [-144, 144].map((y) => cornerAt(net, x, y)))
  const [a, b, c, d] = corners
  expect(describe(getBreakLineType1(street, a, b, 48))).toBe('1: -192,-144 -192,144 at 708 opens')
  expect(describe(getBreakLineType1(street, d, c, 48))).toBe('1: 192,144 192,-144 at 1092 closes')
  expect(getBreakLineType1(street, a, d, 48)).toBeUndefined()
})

test('two streets that come from both sides: a line where their corners are near enough', () => {
  const net = netOf(MAIN, 'M0,0L0,900', 'M40,0L40,-900')
  const corners = [cornerAt(net, 144, 144), cornerAt(net, 184, -144)] as const
  const line = (distance: number) => describe(getBreakLineType3(net.streets[0], ...corners, distance, 48))
  expect(line(39)).toBeUndefined()
  expect(line(41)).toBe('2: 192,144 232,-144 at 1112 closes')
})

test('a corner without a partner: a line straight across, or to the nearest point', () => {
  const net = netOf(MAIN, 'M0,0L0,900')
  const { stripes } = net.streets[0]
  const lineTo = (opposite: (typeof stripes)[0]) =>
    describe(getBreakLineType4(net.streets[0], cornerAt(net, 144, 144), stripes[0], opposite, 48))
  expect(lineTo(stripes[2])).toBe('3: 192,144 192,-144 at 1092 closes')
  const [short] = netOf('M-900,0L180,0').streets[0].stripes.slice(2)
  expect(lineTo(short)).toBe('3: 192,144 180,-144 at 1086 closes')
})

test.each([
  ['M0,0L900,0', false],
  ['M900,0L0,0', true],
])('a street that crosses a joint aslant: from one street to the other, %s', (next, isBackwards) => {
  const net = netOf('M-900,0L0,0', next, 'M-290,900L610,-900')
  const [street] = net.streets
  const corners = [cornerAt(net, -73, 144), cornerAt(net, 71, -144)] as const
  const line = (distance: number, backwards = isBackwards) =>
    getBreakLineAlternateStreet(street, ...corners, distance, 48, backwards)
  expect(line(150)).toMatchObject({
    type: 4,
    closes: false,
    isFlipped: false,
    axisOffset: expect.closeTo(851, 0),
    crossStreetKeys: [3, 3],
  })
  expect([line(140), line(150, !isBackwards)]).toEqual([undefined, undefined])
})
