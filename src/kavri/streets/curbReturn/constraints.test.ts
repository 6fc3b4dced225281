/*
 * Checks the path along which a setback's handle may slide, as text on straight borders and as end
 * and length on a ring. Each case builds a net, takes the corners nearest to the given points and
 * passes the other apexes to constraintOf. Borders run 144 from each axis, and setbacks default to
 * 60.
 */
import { expect, test } from 'vitest'
import { readPolyArc } from '../../utility/GeomPath'
import { netOf } from '../engine/net.testing'
import { constraintOf } from './constraints'
import { cornerOf } from './corner'
import { cornerAt, type Wishes } from './corners.testing'

const RING = 'M-400,0A400 400 0 0 1 400,0A400 400 0 0 1 -400,0Z'

/** Where the first corner's setback on the first street can go, with other corners at the points. */
function roomOf(streets: string[], wishes: Wishes, ...[at, ...others]: [number, number][]) {
  const net = netOf(...streets)
  const corner = cornerAt(net, ...at, wishes)
  // Apex offsets compare only along one stripe, so a case's points must share a border of its
  // first street.
  const apexes = others.map((point) => cornerAt(net, ...point).stripes[0].apexOffset)
  return constraintOf(cornerOf(net, corner)!.sides[0], apexes)
}

const TWO = ['M-900,0L900,0', 'M-324,0L-324,900', 'M324,0L324,900']

// Room starts 12 from the apex, so -180 gives -168. Apexes 10 apart leave none, and the handle
// stays at -5 + 60 = 55.
test.each<[string, string[], [number, number][], string]>([
  [
    'up to the next corner',
    TWO,
    [
      [-180, 144],
      [180, 144],
      [468, 144],
    ],
    'M-168,144 L180,144',
  ],
  [
    'up to the end of the stripe',
    TWO,
    [
      [-468, 144],
      [-180, 144],
    ],
    'M-900,144 L-480,144',
  ],
  ['up to an end that is near', ['M-500,0L900,0', TWO[1]], [[-468, 144]], 'M-500,144 L-480,144'],
  [
    'nowhere between corners that touch',
    ['M-900,0L900,0', 'M-149,0L-149,900', 'M149,0L149,900'],
    [
      [-5, 144],
      [5, 144],
    ],
    'M55,144 L55,144',
  ],
])('a setback can be dragged %s', (_, streets, corners, expected) => {
  expect(roomOf(streets, {}, ...corners)).toBe(expected)
})

// The outer border has radius 544. Its 239.3 degrees to the next corner measure 2272, less 12 is
// 2260.
test.each<[string, [number, number][], string, number]>([
  [
    'across its start to the next corner',
    [
      [524, 144],
      [144, 524],
      [524, -144],
    ],
    '524.5951,-144',
    2260,
  ],
  ['up to its start when there is no other', [[144, 524]], '-544,0', 697],
])('on a roundabout a setback can be dragged %s', (_, others, stop, length) => {
  const room = roomOf([RING, 'M0,0L3000,0', 'M0,0L0,3000'], {}, [-144, 524], ...others)!
  const path = readPolyArc(room)
  expect([String(path.getPointStop()), Math.round(path.getLength())]).toEqual([stop, length])
})
