import {
  both,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  GLASS,
  HEAD_LAMP,
  merged,
  moved,
  pair,
  planks,
  rect,
  ribs,
  STEEL,
  segment,
  shape,
  slab,
  TAIL_LAMP,
  times,
} from '../../figures'
import { aboutX } from '../../outline'
import { armMirrors, cooler, flatFront, hatch, hoodedCab, TYRE, tailLamps, vanCab } from './cabs'
import { screen } from './car'
import {
  arch,
  axle,
  plate,
  rails,
  type Trailer,
  treads,
  twins,
  tyres,
  type Vehicle,
  type Views,
  wheel,
} from './vehicle'

/** A row of windows between two values of y. */
export function windows(from: number, to: number, count: number, y1: number, y2: number) {
  const step = (to - from) / count
  return merged(times(count, (i) => box(from + i * step + 2, y1, from + (i + 1) * step - 2, y2, 1.5, GLASS)))
}

export const sideWindows = (from: number, to: number, count: number, width: number) =>
  both(windows(from, to, count, width / 2 - 7, width / 2 - 2.6))

export const busEnd = (face: Drawing, count: number, height = 124) => [
  treads(100, TYRE, 11, count),
  box(-51, 13, 51, height, 8),
  face,
  box(-51, 13, 51, 25, 3, DARK),
  plate(19),
]

export const door = (x: number) => [0, 19].map((leaf) => box(x + leaf, 18, x + leaf + 18, 102, 2, GLASS))

const BUS_AXLES = [86, 366]

const busViews: Views = {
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

export const bus: Vehicle = {
  length: 480,
  width: 102,
  top: [
    tyres(BUS_AXLES, 102, TYRE, 12),
    flatFront(480, 102, 8),
    sideWindows(26, 454, 9, 102),
    [72, 262].map((x) => hatch(x)),
    cooler(350, 100, 66),
    slab(440, 468, 60, 3, DETAIL),
    ribs(446, 462, 4, 50),
    tailLamps(479.5, 100),
  ],
  roof: [90, 246, 80],
  views: busViews,
}

export const metroBus: Vehicle = {
  length: 420,
  width: 102,
  top: [
    tyres([88, 308], 102, TYRE, 12),
    flatFront(420, 102, 8),
    sideWindows(26, 398, 8, 102),
    slab(44, 176, 74, 14, STEEL),
    planks(56, 164, 4, 48),
    hatch(298),
    slab(334, 406, 72, 7, STEEL),
    both([352, 386].map((x) => circle(x, 17, 12, DARK))),
    tailLamps(419.5, 100),
  ],
  roof: [182, 282, 80],
}

export const articulatedFront: Vehicle = {
  length: 420,
  width: 102,
  hitch: 420,
  top: [
    tyres([104, 334], 102, TYRE, 12),
    slab(384, 424, 94, 0, STEEL),
    ribs(394, 406, 3, 94),
    flatFront(388, 102, 2),
    sideWindows(26, 382, 8, 102),
    cooler(110, 100, 66),
    hatch(320),
  ],
}

export const articulatedRear: Trailer = {
  length: 347,
  width: 102,
  pin: 47,
  axle: 212,
  top: [
    tyres([212], 102, TYRE, 12),
    circle(47, 0, 47, STEEL),
    slab(47, 82, 94, 0, STEEL),
    ribs(55, 71, 3, 94),
    shape(aboutX('79,51,2 347,51,8')),
    sideWindows(85, 325, 5, 102),
    hatch(130),
    cooler(250, 100, 66),
    tailLamps(346.5, 100),
  ],
}

export const schoolBus: Vehicle = {
  length: 456,
  width: 96,
  top: [
    tyres([314], 96, TYRE, 12),
    hoodedCab(50, 104, 38),
    slab(444, 456, 92, 3, DARK),
    slab(72, 451, 96, 9),
    sideWindows(92, 436, 12, 96),
    [78, 445].map((x) => both(circle(x, 33, 3.4, TAIL_LAMP), circle(x, 24, 3.4, HEAD_LAMP))),
    [150, 370].map((x) => hatch(x)),
    ribs(110, 410, 2, 80),
    box(108, 48, 110.5, 66, 1, TAIL_LAMP),
  ],
  roof: [168, 352, 76],
}

export const shuttleBus: Vehicle = {
  length: 264,
  width: 96,
  top: [
    tyres([194], 96, 30),
    vanCab(90),
    shape(aboutX('66,22,s 72,44,14 96,48,40 264,48,7')),
    sideWindows(100, 254, 4, 96),
    hatch(112, 22),
    cooler(230, 34, 54),
    tailLamps(263.6, 94),
  ],
  roof: [128, 210, 76],
}

export const motorhome: Vehicle = {
  length: 408,
  width: 101,
  top: [
    tyres([70, 290], 101, 38, 11),
    flatFront(408, 101, 9),
    box(100, -50.5, 310, -45, 2, STEEL),
    [96, 310].map((x) => cooler(x)),
    hatch(250, 16),
    rect(366, 16, 26, 20, 5, GLASS),
    circle(50, 20, 10, STEEL),
    tailLamps(407.5, 99),
  ],
  roof: [120, 238, 80],
}

export const camper: Vehicle = {
  length: 300,
  width: 98,
  top: [
    tyres([194], 98, 30),
    vanCab(90),
    shape(aboutX('52,24,s 56,44,12 96,45 96,49,2 300,49,5')),
    screen(61, 28, 69, 27, 2),
    box(130, -49, 270, -44, 2, STEEL),
    hatch(92, 16),
    cooler(214),
    hatch(270, 16),
    tailLamps(300, 98),
  ],
  roof: [106, 190, 78],
}
