/** A body with joints, from whichever side it is seen. */
import {
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  MAIN,
  merged,
  moved,
  oval,
  polar,
  rect,
  rod,
  scaled,
  segment,
  shape,
  tapered,
  turned,
} from '../figures'
import { aboutX, aboutY, type Corner, readCorners } from '../outline'
import type { Part } from '../symbols'
import { joined } from './joined'

type Point = readonly [number, number]

/** Draws along +x from the origin, and lays that from one point towards another. */
function along([x, y]: Point, [toX, toY]: Point, draw: (length: number) => Drawing) {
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

/** From above. */
export const shoe = (x: number, y: number) => oval(x, y, 11, 4.2, DARK)

/**
 * Upright, seen from above and facing +x.
 * @param arms "elbow hand" as points, of the left one, or of the left and the right one.
 * @param legs "knee ankle" likewise.
 * @param held Lies under the left hand, drawn as it is seen from there.
 */
export function fromAbove(
  arms: string,
  legs: string,
  { held, head = headFromAbove, back = shoulders }: { held?: Drawing; head?: Drawing; back?: Drawing } = {},
): Pose {
  const limbs = (kind: 'arm' | 'leg', root: Point, points: string, tip: Drawing, things?: Drawing) => {
    const [middle, end, ...other] = readCorners(points) as readonly Point[]
    const [middle2, end2] = other.length ? other : [middle, end].map(([x, y]): Point => [x, -y])
    const degrees = (Math.atan2(end[1] - middle[1], end[0] - middle[0]) * 180) / Math.PI
    return [
      [kind, [root, middle, end, 1, [turned(things, -degrees), tip]]] as const,
      [kind, [[root[0], -root[1]], middle2, end2, -1, tip]] as const,
    ]
  }
  return {
    trunk: back,
    head,
    neck: [
      [0, 0],
      [6, 0],
    ],
    isUpright: true,
    under: [
      // Half of a shoe shows under a knee that is bent.
      ...limbs('leg', [0, 3.6], legs, shoe(3, 0)),
      ...limbs('arm', [0, 7.6], arms, oval(1.6, 0, 4.6, 3.6), held),
    ],
  }
}

/** Flat on the ground with the head at +x: its feet are at 0. */
export function flatOut(
  face: Drawing,
  marks: Drawing,
  { thumbs = 1, arms = '44.4,11.6 34.8,14', legs = '19.5,5.2 3.7,6.6' } = {},
): Pose {
  const limbs = (s: number): Pose['under'] => {
    const at = (points: string) => {
      const all = readCorners(points)
      const [[x1, y1], [x2, y2]] = s < 0 && all.length > 2 ? all.slice(2) : all
      const sign = all.length > 2 ? 1 : s
      return [
        [x1, y1 * sign],
        [x2, y2 * sign],
      ] as const
    }
    return [
      ['leg', [[35.5, 3.5 * s], ...at(legs), -s]],
      ['arm', [[55, 7.4 * s], ...at(arms), thumbs * s]],
    ]
  }
  const trunk = blob(aboutX('58.6,2,1 57.4,8.4 52,7.6 43,5.6 37,7.4 33.4,6.8,1 31.6,1'))
  return {
    trunk: [trunk, segment(39.6, -6.4, 39.6, 6.4), marks],
    head: [box(56, -2.1, 62, 2.1, 1), both(oval(64.2, 3.3, 2.3, 1.3, DETAIL)), oval(64.4, 0, 9.2, 6.6), face],
    neck: [
      [58, 0],
      [69, 0],
    ],
    under: [...limbs(1), ...limbs(-1)],
  }
}

export const faceUp = [
  blob(aboutX('69,1.8 67.6,3.3 65.4,3.3,0 67.2,2 67.2,0.8'), DARK),
  both(circle(64.9, 1.3, 0.3, DARK)),
  segment(62, -1, 62, 1),
  segment(64.2, 0, 63.2, 0),
]
export const backOfHead = blob(aboutX('69,1.8 67.4,3.4 63,3.3 61,1.6'), DARK)
export const bellyMarks = [curve('58.4,2.6 54,0 58.4,-2.6'), rect(39.6, 0, 1.4, 2.2, 0.3, DETAIL)]
export const backMarks = [segment(55, 0, 42, 0), segment(37, 0, 32, 0), both(curve('54.6,2.4 50,2.2 49.6,5'))]

const hair = blob('9,-4.8,0 11.8,-4.6 11.8,4.8 2.4,4.8 3.4,1,0 6.4,2.4 8.4,-1', DARK)
/** A figure from the side as somebody who lies there, with hair. */
const lyingOnSide = (pose: Pose): Pose => ({
  ...pose,
  head: [pose.head, along(...pose.neck, () => hair)],
})

/** In front of somebody who sits and faces +x. */
export const steeringWheel = merged(oval(17, 0, 8, 18, DARK), oval(17, 0, 4.8, 14.6))

export const curledUp = lyingOnSide(profile('36,-16,-40', '-132,-6 -120,-16', '-36,196 -26,188'))

/** The fingers of an open hand from their knuckles to the tips, and the thumb. Its wrist is at the origin. */
export const FINGERS = [
  '3.2,1.3 7,2.4',
  '3.4,0.4 7.8,0.7',
  '3.3,-0.5 7.4,-1',
  '3,-1.4 6.2,-2.5',
  '0.9,0.9 2.4,2.5 4.2,3.4',
]
export const openHand = joined(
  blob('-1,1.2,0 0.8,1.5 3.6,1.9 4,0 3.4,-2 0.8,-1.5 -1,-1.2,0'),
  FINGERS.map((finger) => rod(finger, 1, MAIN)),
)
export const fingernails = FINGERS.map((finger) => {
  const [from, tip] = readCorners(finger).slice(-2)
  return along([tip[0], tip[1]], [2 * tip[0] - from[0], 2 * tip[1] - from[1]], () =>
    oval(-0.4, 0, 0.7, 0.5, DETAIL),
  )
})

/** A bare foot from above, its heel at the origin: right or left, as it is mirrored. */
export const sole = blob('0,0 0.2,1.3 3,1.2 6.4,1.9 8.4,1.6 8.8,0 7.6,-1.8 5,-1.7 2.4,-1.2 0.2,-1.2')
export const TOES = [
  [9.3, 1.2, 0.85],
  [9.4, 0.05, 0.55],
  [9, -0.75, 0.5],
  [8.5, -1.4, 0.46],
  [7.8, -1.95, 0.42],
] as const

/** Lies frog-like, as long as an adult. */
export const baby = (face: Drawing, marks: Drawing, isFaceUp: boolean): Pose => {
  const pose = flatOut(face, marks, {
    thumbs: isFaceUp ? -1 : 1,
    arms: isFaceUp ? '50,15 58,17' : '56,16 66,17',
    legs: '27,12 19,5',
  })
  return {
    ...pose,
    head: moved(scaled(moved(pose.head, -58), 2), 56),
    neck: [
      [58, 0],
      [79, 0],
    ],
  }
}

/** In one piece. */
export const drawingOf = (pose: Pose) => bodyParts(pose).map(({ drawing }) => drawing)
