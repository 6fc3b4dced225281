/** Small figures from the side that signs and signals show, each about its middle. */
import {
  BLACK,
  band,
  blob,
  box,
  centred,
  circle,
  DARK,
  merged,
  moved,
  oval,
  pair,
  polar,
  ring,
  rod,
  STEEL,
  type Style,
  scaled,
  shape,
  WHITE,
} from '../figures'
import type { Corner } from '../outline'
import { joined } from './joined'

/** From the side, 68 by 42, about its middle. */
export const bicycleMark = (style: Style) =>
  centred([
    [-21, 21].map((x) => merged(circle(x, 0, 13, style), circle(x, 0, 9.6))),
    ['-21,0 -10,18 14,18 -3,0 -21,0', '21,0 12,26 5,26', '-3,0 -12,24', '-17,24.5 -7,24.5'].map((tube) =>
      rod(tube, 3.2, style),
    ),
  ])

/** On a seat, 36 high, about its middle. */
export const wheelchairMark = (style: Style) =>
  centred([
    circle(-3, 32, 3.4, style),
    rod('-3,27 -2,14,1 9,14,1 14,3,1 18,4.6', 3.2, style),
    rod('-2.5,21 7,21', 2.8, style),
    band('-6.5,21 -14,17,9 -14,3,9 -2,-3,9 8,3,9 9,8', 2.8, style),
  ])

/** 40 high, walking to the left. */
export const walker = (style: Style) =>
  centred([
    circle(-2, 36.4, 3.5, style),
    rod('-1,31.5 1,16', 7, style),
    rod('-1,29.5 -5.6,22.4,2 -11.6,19', 2.8, style),
    rod('0,30 7,26,2 8.6,17.6', 2.8, style),
    rod('0,19 -5,10,3 -8,0', 3.8, style),
    rod('1.4,19 4,9.6,3 11,1', 3.8, style),
  ])

/** The upper and the lower half of a limb, in degrees from hanging down; those to the right are positive. */
type Limb = readonly [upper: number, lower: number]

/** Stands on the origin when its legs are straight, 40 high. `breadth` is that from the front. */
export function person(
  style: Style,
  arms: readonly Limb[],
  legs: readonly Limb[],
  { lean = 0, breadth = 0 } = {},
) {
  const from = ([x, y]: Corner, length: number, degrees: number): Corner => {
    const [dx, dy] = polar(length, degrees - 90)
    return [x + dx, y + dy, 2]
  }
  const hip: Corner = [0, 17]
  const neck = from(hip, 13, 180 - lean)
  const [x, y] = from(neck, 6.4, 180 - lean)
  const limbs = (
    all: readonly Limb[],
    [rootX, rootY]: Corner,
    apart: number,
    length: number,
    width: number,
  ) =>
    all.map(([upper, lower], i) => {
      const root: Corner = [rootX + apart * (2 * i - 1), rootY]
      const joint = from(root, length, upper)
      return rod([from(root, width / 2, upper + 180), joint, from(joint, length, lower)], width, style)
    })
  return joined(
    circle(x, y, 3.6, style),
    band([from(hip, 1.6, -lean), from(neck, 1.4, 180 - lean)], 6.4 + breadth / 2, style, 2.4),
    limbs(arms, from(neck, 0.6, -lean), breadth, 7.4, 2.8),
    limbs(legs, hip, breadth / 2.2, 8.4, 3.8),
  )
}

export const STANDING = [
  [-6, 0],
  [6, 0],
] as const
/** On the point, facing who looks, `size` times as high as `person`. */
export const standingPerson = (x: number, y: number, size: number, style: Style = BLACK) =>
  moved(scaled(person(style, STANDING, STANDING, { breadth: 5 }), size), x, y)

export const RUNNING = {
  arms: [
    [-60, 20],
    [50, 110],
  ],
  legs: [
    [-20, -75],
    [65, 5],
  ],
  lean: 14,
} as const

/** 64 wide, about its middle. */
export const anchor = (style: Style) =>
  centred(
    joined(
      moved(ring(4, 2.2, style), 0, 32),
      box(-1.6, 3, 1.6, 29, 0, style),
      rod('-8,23 8,23', 2.8, style),
      pair(band('0,1.6 9,3,9 12,11', 3, style), shape('9,10 14.8,9 14,17', style)),
    ),
  )

/** 20 long, about its middle. */
export const eye = centred([
  blob('-10,0,0 -4,5.4 4,5.4 10,0,0 4,-5.4 -4,-5.4', WHITE),
  circle(0, 0, 3.9, DARK),
  circle(1.2, 1.4, 1.1, WHITE),
])

/** A toy bear's head, as on things for children. */
export const bear = (size: number) => [
  pair(circle(0.7 * size, 0.66 * size, 0.36 * size)),
  circle(0, 0, size),
  oval(0, -0.36 * size, 0.9 * size, 0.7 * size, STEEL),
  pair(circle(0.36 * size, 0.2 * size, 0.13 * size, DARK)),
  circle(0, -0.2 * size, 0.16 * size, DARK),
]

/** From the left, 44 long, about its middle. */
export const carFromSide = (style: Style) =>
  centred([
    merged(
      shape('-22,4,1 -22,11,2 -13,12.4,1 -8,19,2 7,19,2 13,12,1 22,10,3 22,4,1', style),
      shape('-10.4,12.4 -7,17 -1.2,17 -1.2,12.4'),
      shape('0.8,12.4 0.8,17 6,17 10,12.4'),
    ),
    [-13, 13].map((x) => circle(x, 4, 4, style)),
  ])

/** A fire fighter's, from the front, 32 wide, about its middle. */
export const helmet = (style: Style) =>
  centred([
    merged(
      shape('-11,4 -10.4,14,8 0,20,9 10.4,14,8 11,4', style),
      shape('-4.6,12,1 0,14.6,2 4.6,12,1 4,4 0,1 -4,4'),
    ),
    shape('-16,0,1 -11,5,3 -5,4 0,0.6 5,4 11,5,3 16,0,1 8,-2.6,8 -8,-2.6,8', style),
    shape('-3,11 0,12.6,2 3,11 2.6,5 0,3 -2.6,5', style),
  ])

/** Pointing right, 24 long, about its middle. */
export const handgun = (style: Style) =>
  centred([
    merged(
      shape('-12,3 -12,8 12,8 12,3.4 1.6,3.4,1 0.6,-1,1 -3.6,-1 -5,-8 -12,-8 -9.6,1.6', style),
      shape('-2.8,0.6 -2.4,3 -0.6,3 -0.8,0.6'),
    ),
  ])
