/** Poses seen from above, upright or flat on the ground. */
import {
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  merged,
  moved,
  oval,
  rect,
  scaled,
  segment,
  turned,
} from '../../figures'
import { aboutX, readCorners } from '../../outline'
import { along, headFromAbove, type Point, type Pose, profile, shoulders } from '../../parts/body'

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
const lyingOnSide = (pose: Pose): Pose => ({ ...pose, head: [pose.head, along(...pose.neck, () => hair)] })

/** In front of somebody who sits and faces +x. */
export const steeringWheel = merged(oval(17, 0, 8, 18, DARK), oval(17, 0, 4.8, 14.6))

export const curledUp = lyingOnSide(profile('36,-16,-40', '-132,-6 -120,-16', '-36,196 -26,188'))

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
