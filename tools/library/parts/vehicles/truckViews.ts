/** Trucks and buses from the side, the front and the rear, in the measures of their plans. */
import {
  box,
  circle,
  DARK,
  DETAIL,
  flippedX,
  GLASS,
  HEAD_LAMP,
  line,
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
  spread,
  TAIL_LAMP,
  WHITE,
} from '../../figures'
import { aboutY } from '../../outline'
import { letters } from '../letters'
import { busEnd, door, windows } from './buses'
import { TYRE } from './cabs'
import { star } from './emergency'
import { rearDoors, vanFace, vanSide } from './trucks'
import { AMBER, arch, BLUE_LAMP, plate, treads, type Views, wheel } from './vehicle'

/** The nose of a truck or school bus: a hood, and a cab from there. */
const hoodedSide = (hood: number, end: number, axle: number, roof: number) => [
  shape(
    `3,26,2 2,58,10 12,68,14 ${hood},75,4 ${hood + 13},${roof},9 ${end},${roof},4 ${end},26 ${arch(axle, TYRE, 26).join(' ')}`,
  ),
  shape(`${hood + 7},77,1 ${hood + 44},77,1 ${hood + 44},${roof - 6},2 ${hood + 17},${roof - 6},4`, GLASS),
  box(3, 46, 12, 55, 2, HEAD_LAMP),
  box(0, 16, 15, 28, 2, STEEL),
]

const cabDoor = (hood: number, roof: number) => [
  line(`${hood + 4},75 ${hood + 14},28 ${hood + 47},28 ${hood + 47},${roof - 3}`),
  rect(hood + 41, 70, 7, 2, 1, STEEL),
  rect(hood + 9, 84, 5, 16, 1.5, STEEL),
  box(hood + 14, 15, hood + 47, 27, 2, STEEL),
]

const hoodedFace = (roof: number) => [
  treads(92, TYRE, 12),
  pair(box(40, 80, 54, 82, 0, DARK), box(51, 72, 58, 92, 1.5, STEEL)),
  shape(aboutY(`43,30 43,80,6 37,${roof},9`)),
  shape(aboutY(`38,78,2 33,${roof - 6},4`), GLASS),
  pair(shape('20,26 46,26,2 46,48,13 20,56'), box(28, 38, 42, 47, 2.5, HEAD_LAMP)),
  shape(aboutY('25,28 29,75,10')),
  box(-20, 33, 20, 62, 4, DARK),
  merged([40, 47.5, 55].map((y) => box(-17, y - 1, 17, y + 1, 0, STEEL))),
  box(-47, 16, 47, 28, 3, STEEL),
  plate(22),
]

/** Reflecting, in red and white. */
export const tape = (from: number, to: number, y: number) => {
  const count = Math.ceil((to - from) / 24) + 1
  const step = (to - from) / (2 * count - 1)
  return [
    box(from, y, to, y + 3, 0, WHITE),
    merged(spread(from, to - step, count, (x) => box(x, y, x + step, y + 3, 0, TAIL_LAMP))),
  ]
}

export const boxTruck: Views = {
  side: [
    box(100, 27, 400, 38, 0, DARK),
    hoodedSide(52, 112, 40, 106),
    cabDoor(52, 106),
    box(118, 38, 410, 150, 2),
    box(122, 46, 406, 145, 1, DETAIL),
    tape(126, 402, 40),
    box(150, 16, 200, 34, 5, STEEL),
    box(392, 18, 410, 24, 1, STEEL),
    [40, 294].map((x) => wheel(x, TYRE)),
  ],
  front: [box(-48, 38, 48, 150, 3), box(-44, 108, 44, 146, 2, DETAIL), hoodedFace(106)],
  rear: [
    rearDoors(96, 46, 150, TYRE),
    box(-42, 47, 42, 78, 1, STEEL),
    moved(planks(-38, 38, 4, 20), 0, 62.5),
    pair(box(36, 30, 40, 62, 0, DARK)),
  ],
}

export const dumpTruck: Views = {
  side: [
    box(100, 27, 304, 38, 0, DARK),
    hoodedSide(52, 112, 40, 106),
    cabDoor(52, 106),
    shape('74,124 74,130,1 312,130,1 308,46,2 134,46,3 122,60 122,124'),
    merged(spread(144, 290, 6, (x) => box(x - 3, 48, x + 3, 122, 0, STEEL))),
    box(122, 120, 311, 125, 0, STEEL),
    box(300, 40, 309, 130, 1, DARK),
    [40, 220, 272].map((x) => wheel(x, TYRE)),
  ],
  front: [box(-48, 46, 48, 130, 2), box(-48, 118, 48, 130, 1, STEEL), hoodedFace(106)],
  rear: [
    treads(94, TYRE, 11, 2),
    rect(0, 20, 46, 6, 0, DARK),
    box(-34, 32, 34, 42, 1, STEEL),
    pair(circle(28, 37, 3, TAIL_LAMP), circle(19, 37, 3, TAIL_LAMP)),
    box(-48, 44, 48, 130, 2),
    box(-42, 50, 42, 122, 1, STEEL),
    merged(spread(-28, 28, 4, (x) => box(x - 3, 50, x + 3, 122, 0, DARK))),
    pair(circle(45, 124, 3.4, DARK)),
    plate(37),
  ],
}

const RED_BAND = 52
export const ambulance: Views = {
  side: [
    box(66, 80, 82, 87, 2, TAIL_LAMP),
    vanSide,
    box(96, 27, 263, 110, 4),
    box(96, RED_BAND, 263, RED_BAND + 9, 0, TAIL_LAMP),
    box(256, 18, 270, 24, 1, STEEL),
    box(108, 29, 142, 102, 2),
    box(113, 72, 137, 96, 2, GLASS),
    box(108, RED_BAND, 142, RED_BAND + 9, 0, TAIL_LAMP),
    moved(star(200, 17), 0, 82),
    [100, 252].map((x) => box(x, 101, x + 7, 106, 1, TAIL_LAMP)),
    shape(arch(194, 30, 27), DARK),
    [36, 194].map((x) => wheel(x, 30)),
  ],
  front: [
    box(-48, 27, 48, 110, 4),
    pair(box(34, 99, 44, 105, 1, TAIL_LAMP), box(20, 99, 30, 105, 1, TAIL_LAMP)),
    box(-8, 99, 8, 105, 1, WHITE),
    vanFace,
    box(4, 81, 27, 88, 2, TAIL_LAMP),
    box(-27, 81, -4, 88, 2, BLUE_LAMP),
  ],
  rear: [
    treads(94, 30, 10, 2),
    box(-48, 25, 48, 110, 4),
    box(-48, RED_BAND, 48, RED_BAND + 9, 0, TAIL_LAMP),
    pair(box(0.5, 28, 30, 97, 2), box(5, 66, 25, 92, 2, GLASS), rect(4, 54, 2, 9, 1, DARK)),
    pair(
      box(34, 99, 44, 105, 1, TAIL_LAMP),
      box(35, 65, 44, 78, 1, TAIL_LAMP),
      box(35, 82, 44, 90, 1, AMBER),
    ),
    box(-42, 18, 42, 25, 1, STEEL),
  ],
}

export const deliveryVan: Views = {
  side: [
    shape(
      `2,14,2 0,22,4 2,44,8 30,54,8 42,112,10 60,115,20 286,115,5 286,16,2 ${[202, 34].flatMap((x) => arch(x, 32, 16)).join(' ')}`,
    ),
    shape('36,58,1 48,58,1 48,100,2 45,100,4', GLASS),
    box(54, 18, 86, 104, 2, DARK),
    box(54, 18, 86, 26, 0, STEEL),
    moved(ribs(104, 272, 8, 62, { line: 'hair' }), 0, 74),
    line('92,106 280,106'),
    box(90, 34, 285, 38, 0, DARK),
    rect(44, 76, 4, 16, 1, STEEL),
    box(2, 32, 9, 41, 2, HEAD_LAMP),
    box(282, 44, 286, 54, 0.5, TAIL_LAMP),
    box(274, 14, 288, 20, 1, STEEL),
    [34, 202].map((x) => wheel(x, 32)),
  ],
  front: [
    treads(86, 32, 9),
    pair(box(42, 84, 54, 86, 0, DARK), box(50, 72, 56, 90, 1.5, STEEL)),
    box(-45, 15, 45, 115, 6),
    pair(box(0.6, 57, 40, 102, 3, GLASS)),
    shape(aboutY('42,16 42,44,6 30,54,6')),
    box(-18, 26, 18, 44, 2, DARK),
    pair(circle(31, 36, 6, HEAD_LAMP)),
    pair(circle(38, 109, 2, AMBER)),
    box(-44, 14, 44, 23, 2, STEEL),
    plate(18.5),
  ],
  rear: [
    treads(86, 32, 9, 2),
    box(-45, 20, 45, 115, 6),
    box(-32, 26, 32, 104, 1, STEEL),
    moved(planks(-32, 32, 6, 62), 0, 66),
    box(-6, 29, 6, 32, 1, DARK),
    pair(box(35, 44, 42, 62, 1, TAIL_LAMP), circle(38, 109, 2.4, TAIL_LAMP)),
    box(-43, 14, 43, 21, 1, STEEL),
  ],
}

/** On its left, out as in its plan. */
const stopArm = (x: number) => [
  rect(x * 0.85, 68, 16, 3, 0, DARK),
  moved([polygon(8, 9.6, 22.5, 0, TAIL_LAMP), flippedX(letters('STOP', 0, 0, 5, WHITE))], x, 68),
]

const flashers = [
  pair(circle(37, 115, 4.6, TAIL_LAMP), circle(26.5, 115, 4.2, AMBER)),
  flippedX(letters('SCHOOL BUS', 0, 115, 5)),
]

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

const bicycleRack = [
  [-22, -8, 8, 22].map((x) => box(x - 2, 24, x + 2, 42, 1, DARK)),
  box(-30, 24, 30, 28, 1, DARK),
  box(-30, 40, 30, 44, 1, DARK),
]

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
        flippedX(letters('12', 0, 106.5, 9, AMBER)),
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
