/** A body with joints, from whichever side it is seen. */
import {
  blob,
  DARK,
  type Drawing,
  MAIN,
  moved,
  oval,
  polar,
  rect,
  rod,
  scaled,
  shape,
  tapered,
  turned,
} from '../figures'
import { aboutX, aboutY, type Corner, readCorners } from '../outline'
import type { Part } from '../symbols'

export type Point = readonly [number, number]

/** Draws along +x from the origin, and lays that from one point towards another. */
export function along([x, y]: Point, [toX, toY]: Point, draw: (length: number) => Drawing) {
  const angle = (Math.atan2(toY - y, toX - x) * 180) / Math.PI
  return moved(turned(draw(Math.hypot(toX - x, toY - y)), angle), x, y)
}

/** Round about both joints, so that it looks whole however it is turned. */
const limb = (a: number, b: number) => (length: number) =>
  shape(aboutX(`${-a},${a},${a} ${length * 0.35},${a * 1.04},60 ${length + b},${b},${b}`))

const hand = (side: number) =>
  scaled(blob('-1,1.1 2,1.5 3.6,3.4 4.6,2.6 3.8,1.5 7.2,1.2 7,-1.3 2.6,-1.9 -1,-1.1'), 1, side)

/** From its side; the toes point to +y times `side`. */
const foot = (side: number) =>
  scaled(blob('-1.6,1.5 0.6,2.4 1.8,7 3.8,7.4,1 3.6,-2.2,1.4 -1.6,-1.6'), 1, side)

/** The joints from the trunk outwards, which way thumb or toes point, and what is there instead of a hand or foot. */
type Limb = readonly [root: Point, middle: Point, end: Point, side: number, tip?: Drawing]

export interface Pose {
  trunk: Drawing
  head: Drawing
  neck: readonly [Point, Point]
  /** The head is above the shoulders, not behind them. */
  isUpright?: boolean
  /** In drawing order, under the trunk and over it. */
  under: readonly (readonly ['arm' | 'leg', Limb])[]
  over?: Pose['under']
}

/** How the two halves of an arm or leg are drawn; the lower one's end is at its length. */
export type Build = (kind: 'arm' | 'leg', isLower: boolean, length: number) => Drawing

const flesh: Build = (kind, isLower, length) => {
  const [a, b, c] = kind === 'arm' ? [2.1, 1.7, 1.2] : [3.5, 2.4, 1.5]
  return isLower ? limb(b, c)(length) : limb(a, b)(length)
}

export function bodyParts(
  { trunk, head, neck, isUpright, under, over = [] }: Pose,
  size = 1,
  build = flesh,
): Part[] {
  const trunkAt = 2 * under.length + (isUpright ? 0 : 1)
  const sized = ([x, y]: Point): Point => [x * size, y * size]
  const part = (drawing: Drawing, parent: number, pin: Point, handle: Point): Part => ({
    drawing: scaled(drawing, size),
    joint: { parent, pin: sized(pin), handle: sized(handle) },
  })
  const limbs = (list: Pose['under'], first: number) =>
    list.flatMap(([kind, [root, middle, end, side, tip]], i) => {
      const upper = (length: number) => build(kind, false, length)
      const lower = (length: number) => [
        moved(tip ?? (kind === 'arm' ? hand(side) : foot(side)), length),
        build(kind, true, length),
      ]
      return [
        part(along(middle, end, lower), first + 2 * i + 1, middle, end),
        part(along(root, middle, upper), trunkAt, root, middle),
      ]
    })
  const skull = part(head, trunkAt, ...neck)
  const body = [{ drawing: scaled(trunk, size) }, ...limbs(over, trunkAt + 1)]
  return [...limbs(under, 0), ...(isUpright ? [...body, skull] : [skull, ...body])]
}

function step([x, y]: Point, length: number, direction: number): Point {
  const [dx, dy] = polar(length, direction)
  return [x + dx, y + dy]
}

const fist = oval(2.2, 0, 5.4, 4.8)

/** Directions of the upper and the lower part in degrees, and how far hand or foot are turned. */
type Bend = Corner

function limbFrom(kind: 'arm' | 'leg', root: Point, [a, b, turn = 0]: Bend, side: number, tip?: Drawing) {
  const [upper, lower] = kind === 'arm' ? [11.6, 10] : [17, 16.5]
  const middle = step(root, upper, a)
  const end = step(middle, lower, b)
  return [kind, [root, middle, end, side, tip ?? turned((kind === 'arm' ? hand : foot)(side), turn)]] as const
}

/**
 * A plain figure that faces +x, posed by directions in degrees: 0 is ahead, 90 up.
 * @param back Those of hips, chest and head: "90,90,90" is upright.
 * @param arms "upper,lower" or "upper,lower,turn of the hand" of the far and the near one, or one for both.
 * @param legs Likewise.
 * @param held In the near hand, drawn as it is seen; an empty hand is a fist.
 */
export function profile(back: string, arms: string, legs: string, held?: Drawing): Pose {
  const [[hips, chest, head = chest]] = readCorners(back)
  const [farArm, nearArm = farArm] = readCorners(arms)
  const [farLeg, nearLeg = farLeg] = readCorners(legs)
  const hip: Point = [0, 0]
  const waist = step(hip, 7.5, hips)
  const shoulder = step(waist, 10.4, chest)
  const neck = step(waist, 13, chest)
  const face = blob('1.6,-2.8 3,-5.2,0.8 5.6,-4.5,0.6 6.4,-5.4,0.6 7.6,-4.3 11.6,-4.4 11.6,4.6 2.6,4.4')
  return {
    trunk: tapered(
      [step(hip, -5, hips), hip, waist, shoulder, step(neck, 1, chest)],
      [7, 10.6, 7.6, 11.6, 5],
    ),
    head: moved(turned([rod('-2,0 4,0', 4.4, MAIN), face], head), ...neck),
    neck: [neck, step(neck, 10, head)],
    under: [limbFrom('arm', shoulder, farArm, 1), limbFrom('leg', hip, farLeg, 1)],
    over: [
      limbFrom('leg', hip, nearLeg, 1),
      limbFrom('arm', shoulder, nearArm, 1, held && [turned(held, -nearArm[1]), fist]),
    ],
  }
}

/** The same from the front. The limbs at +x come first; the others mirror them unless they are given, too. */
export function frontal(arms: string, legs: string, headSize = 1): Pose {
  const toes = blob('-1.8,2 -1.6,-2 2.6,-2.8 2.6,2.8')
  const limbs = (kind: 'arm' | 'leg', x: number, y: number, bends: string, tip?: Drawing) => {
    const [first, second = [180 - first[0], 180 - first[1], -(first[2] ?? 0)] as const] = readCorners(bends)
    return [limbFrom(kind, [x, y], first, 1, tip), limbFrom(kind, [-x, y], second, -1, tip)]
  }
  return {
    trunk: blob(aboutY('2,23,1 8.6,21.6 8.4,14 5.8,7 7.6,1 6.6,-3.4,1 1,-4')),
    head: moved(scaled([rect(0, 1, 4.6, 7, 1), oval(0, 6.8, 7.6, 10)], headSize), 0, 21.5),
    neck: [
      [0, 21.5],
      [0, 21.5 + 11.5 * headSize],
    ],
    under: [...limbs('leg', 3.7, 0, legs, toes), ...limbs('arm', 7.4, 18.6, arms)],
  }
}

/** Facing +x, as all that is seen from above. */
export const headFromAbove = [
  shape('3.4,1.2 5.6,0,0.4 3.4,-1.2'),
  oval(0.2, 0, 8.2, 6.8),
  blob(aboutX('2.6,1.6 1.4,3.4 -2.6,3.2 -3.9,1.4'), DARK),
]
export const shoulders = blob(aboutX('4.6,4 3,9.6 -2.6,10 -5,4'))

/** In one piece. */
export const drawingOf = (pose: Pose) => bodyParts(pose).map(({ drawing }) => drawing)
