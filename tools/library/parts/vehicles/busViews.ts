/** Buses from the side, the front and the rear, in the measures of their plans. */
import {
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  flippedX,
  GLASS,
  HEAD_LAMP,
  merged,
  moved,
  pair,
  planks,
  polygon,
  rect,
  ribs,
  rod,
  STEEL,
  segment,
  shape,
  slab,
  TAIL_LAMP,
  times,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { letters } from '../letters'
import { armMirrors, TYRE } from './cabs'
import { hoodedFace, hoodedSide } from './truckViews'
import { AMBER, arch, axle, plate, rails, treads, twins, tyres, type Views, wheel } from './vehicle'

/** A row of windows between two values of y. */
export function windows(from: number, to: number, count: number, y1: number, y2: number) {
  // Each pane gives up 2 at both ends of its share, so neighbours stand 4 apart and the row starts
  // 2 after `from`. windows(60, 258, 4, …) has a step of 49.5: the first pane runs from 62 to
  // 107.5, the second starts at 111.5. A step of 4 or less leaves no pane.
  const step = (to - from) / count
  return merged(times(count, (i) => box(from + i * step + 2, y1, from + (i + 1) * step - 2, y2, 1.5, GLASS)))
}

/**
 * The end of a bus about x = 0. The treads come first so that the body hides their upper part, and
 * the dark bumper comes after the face so that it lies over it. `count` is 1 for the fronts and 2
 * for the rears, as the rear axle of the bus has twin tyres in its view from below.
 */
const busEnd = (face: Drawing, count: number, height = 124) => [
  treads(100, TYRE, 11, count),
  box(-51, 13, 51, height, 8),
  face,
  box(-51, 13, 51, 25, 3, DARK),
  plate(19),
]

/**
 * Two leaves 18 wide with 1 between them, so a door takes 37 from `x` on. The rows of windows are
 * set around that: door(262) ends at 299, between the rows that end at 258 and start at 303.
 */
export const door = (x: number) => [0, 19].map((leaf) => box(x + leaf, 18, x + leaf + 18, 102, 2, GLASS))

/**
 * Shared with the plan in buses.ts so that the wheels line up there. The wheel arches and the view
 * from below repeat 86 and 366 as plain numbers, so a change here must be made in those too.
 */
export const BUS_AXLES = [86, 366]

/**
 * In the side view x runs from the front at 0 to the rear at 480. The outline comes back along the
 * bottom from the rear, which is why the arch at 366 must be listed before the one at 86; the
 * other order would make the edge cross itself. In the front view the mirrors precede the body,
 * which hides the inner ends of their arms.
 */
export const bus: Views = {
  side: [
    box(300, 120, 400, 131, 5, STEEL),
    shape(
      `0,13,3 0,56,30 7,124,12 480,124,9 480,17,4 ${[366, 86].flatMap((x) => arch(x, TYRE, 13)).join(' ')}`,
    ),
    shape('2.5,56,1 12,56,1 14,102,1 7.5,102,1', GLASS),
    [18, 262].map(door),
    windows(60, 258, 4, 60, 102),
    windows(303, 452, 3, 60, 102),
    segment(7, 109, 480, 109),
    box(424, 26, 468, 50, 2, STEEL),
    moved(planks(428, 464, 4, 15), 0, 38),
    box(1, 30, 7, 38, 1, HEAD_LAMP),
    box(474, 36, 479, 56, 1, TAIL_LAMP),
    BUS_AXLES.map((x) => wheel(x, TYRE, 0.56)),
  ],
  front: [
    pair(box(48, 96, 59, 98, 0, DARK), box(55, 80, 62, 98, 1.5, STEEL)),
    busEnd(
      [
        pair(box(0.7, 50, 46, 103, 3, GLASS), box(28, 30, 46, 38, 3, HEAD_LAMP)),
        box(-36, 107, 36, 119, 2, DARK),
      ],
      1,
    ),
  ],
  rear: busEnd(
    [
      box(-36, 80, 36, 112, 4, GLASS),
      box(-33, 30, 33, 70, 2, STEEL),
      moved(planks(-27, 27, 6, 28), 0, 50),
      pair([36, 46, 56].map((y) => circle(42, y, 3.6, TAIL_LAMP))),
    ],
    2,
  ),
  bottom: [
    armMirrors(12, 51),
    shape(aboutX('0,28,s 2,51,8 480,51,8')),
    ribs(130, 320, 6, 98),
    rails(10, 472, 40),
    box(230, -14, 310, 14, 4, STEEL),
    axle(86, 102),
    tyres([86], 96, TYRE, 12),
    slab(366, 420, 4, 0, STEEL),
    slab(400, 430, 16, 4, STEEL),
    slab(424, 468, 30, 3, STEEL),
    twins([366], 100, TYRE),
    axle(366, 66, true),
  ],
}

/** On its left, out as in its plan. */
const stopArm = (x: number) => [
  rect(x * 0.85, 68, 16, 3, 0, DARK),
  moved([polygon(8, 9.6, 22.5, 0, TAIL_LAMP), flippedX(letters('STOP', 0, 0, 5, WHITE))], x, 68),
]

/**
 * Used by both the front and the rear. The words are mirror writing here, like STOP on the arm, so
 * they read rightly only where the view is flipped once more.
 */
const flashers = [
  pair(circle(37, 115, 4.6, TAIL_LAMP), circle(26.5, 115, 4.2, AMBER)),
  flippedX(letters('SCHOOL BUS', 0, 115, 5)),
]

/**
 * The hooded front is drawn first and the body, from 68 on, covers its back. The lower edge lies
 * at 34, so the arch gets 34 too. The rails start at 102, just behind the door, which ends at 98.
 * The arm is at -61 in front and 61 at the rear, which keeps it on the same side of the bus.
 */
export const schoolBus: Views = {
  side: [
    hoodedSide(50, 90, 38, 112),
    shape(`68,34 68,124,14 451,126,10 451,34,3 ${arch(314, TYRE, 34).join(' ')}`),
    box(72, 22, 98, 106, 2, GLASS),
    segment(85, 22, 85, 106),
    windows(106, 440, 12, 78, 104),
    [40, 58, 71].map((y) => box(102, y, 451, y + 3, 0, DARK)),
    box(446, 16, 456, 30, 1, DARK),
    box(446, 84, 451, 92, 0.5, TAIL_LAMP),
    [38, 314].map((x) => wheel(x, TYRE)),
  ],
  front: [stopArm(-61), box(-48, 34, 48, 126, 12), hoodedFace(108), flashers],
  rear: [
    stopArm(61),
    treads(92, TYRE, 11, 2),
    box(-48, 28, 48, 126, 12),
    flashers,
    box(-15, 32, 15, 107, 2),
    box(-11, 74, 11, 102, 2, GLASS),
    box(-11, 42, 11, 64, 2, GLASS),
    pair(
      box(19, 76, 43, 102, 2, GLASS),
      box(17, 70, 48, 73, 0, DARK),
      box(17, 40, 48, 43, 0, DARK),
      circle(38, 60, 5, TAIL_LAMP),
      circle(26, 60, 4, AMBER),
    ),
    box(-48, 17, 48, 29, 2, DARK),
  ],
}

/**
 * Must come after the bus end, since it lies over the bumper and the lower face.
 */
const bicycleRack = [
  [-22, -8, 8, 22].map((x) => box(x - 2, 24, x + 2, 42, 1, DARK)),
  box(-30, 24, 30, 28, 1, DARK),
  box(-30, 40, 30, 44, 1, DARK),
]

/**
 * The units on the roof precede the body, whose top at 113 hides their lowest part, from 112.
 * Doors are moved down by 5 to suit this lower body, which puts them between 13 and 97. The three
 * amber signs are 7, 14 and 7 wide, by whether their index is odd.
 */
export const metroBus: Views = {
  side: [
    box(44, 112, 176, 120, 4, STEEL),
    box(330, 112, 408, 120, 4, STEEL),
    rod('2,28 -7,28,2 -7,46', 2.4, STEEL),
    shape(
      `0,12,3 0,52,20 7,113,10 420,113,7 420,15,4 ${[308, 88].flatMap((x) => arch(x, TYRE, 12)).join(' ')}`,
    ),
    shape('2,46,1 12,46,1 14,98,1 7,98,1', GLASS),
    moved(door(18), 0, -5),
    moved(door(190), 0, -5),
    windows(58, 186, 3, 46, 98),
    windows(230, 396, 4, 46, 98),
    box(60, 101, 128, 110, 1, DARK),
    box(346, 20, 410, 38, 2, STEEL),
    box(1, 28, 7, 36, 1, HEAD_LAMP),
    box(414, 34, 419, 54, 1, TAIL_LAMP),
    [88, 308].map((x) => wheel(x, TYRE, 0.56)),
  ],
  front: [
    pair(box(48, 90, 59, 92, 0, DARK), box(55, 72, 62, 92, 1.5, STEEL)),
    busEnd(
      [
        box(-46, 46, 46, 97, 5, GLASS),
        segment(0, 46, 0, 97),
        box(-38, 100, 38, 113, 2, DARK),
        [-16, -6, 8].map((x, i) => rect(x, 106.5, 7 + 7 * (i % 2), 5, 0, AMBER)),
        pair(box(34, 30, 46, 40, 3, HEAD_LAMP)),
      ],
      1,
      120,
    ),
    bicycleRack,
  ],
  rear: busEnd(
    [
      box(-40, 72, 40, 113, 2, STEEL),
      moved(planks(-36, 36, 6, 30), 0, 92),
      box(-33, 28, 33, 66, 2, DETAIL),
      pair([34, 45, 56].map((y) => circle(42, y, 4, TAIL_LAMP))),
      pair(circle(45, 113, 2.6, TAIL_LAMP)),
    ],
    2,
    120,
  ),
}
