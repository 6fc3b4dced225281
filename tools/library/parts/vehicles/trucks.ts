import {
  around,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  GLASS,
  HEAD_LAMP,
  line,
  merged,
  moved,
  pair,
  rect,
  ribs,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  TAIL_LAMP,
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import {
  armMirrors,
  boxBody,
  cabOver,
  chassis,
  dumpBody,
  fifthWheel,
  flatBed,
  fuelTanks,
  hoodedCab,
  TYRE,
  tailLamps,
  tank,
  vanCab,
  vanOutline,
} from './cabs'
import { screen } from './car'
import {
  arch,
  axle,
  driveLine,
  plate,
  rails,
  treads,
  twins,
  tyres,
  type Vehicle,
  type Views,
  wheel,
} from './vehicle'

/** The doors of a box from behind, between two heights. */
export const rearDoors = (width: number, floor: number, height: number, tyre: number) => [
  treads(width - 2, tyre, 11, 2),
  rect(0, tyre / 2, width - 50, 6, 0, DARK),
  pair(box(14, 20, 18, floor, 0, STEEL)),
  box(4 - width / 2, 18, width / 2 - 4, 22, 0.5, STEEL),
  box(-width / 2, floor - 8, width / 2, height, 1.5),
  pair(box(0, floor, width / 2 - 4, height - 5, 0.5, DETAIL), box(11, floor - 1, 12.6, height - 4, 0, STEEL)),
  pair([8, 16].map((inset) => circle(width / 2 - inset, floor - 4, 2.4, TAIL_LAMP))),
  plate(floor - 4),
]

/** The cab of a van, with a wider body behind it. */
export const vanSide = [
  shape(`2,13,2 0,20,3 0,36,6 4,46,8 38,53,10 60,81,16 104,81 104,13 ${arch(36, 30, 13).join(' ')}`),
  shape('50,54,1 90,54,1 90,76,2 65,76,8', GLASS),
  line('46,52 46,38,6 57,30,8 57,17,2 94,17,2 94,78'),
  rect(87, 48, 7, 2, 1, STEEL),
  rect(54, 60, 5, 13, 1.5, STEEL),
  box(1.5, 35, 11, 42, 2, HEAD_LAMP),
  box(0, 16, 17, 24, 2, STEEL),
]
export const vanFace = [
  treads(77, 30, 9),
  pair(box(36, 57, 52, 59, 0, DARK), box(49, 53, 56, 67, 1.5, STEEL)),
  shape(aboutY('39.5,15,3 39.5,48,10 32,81,8')),
  shape(aboutY('34,54,2 29,76,4'), GLASS),
  box(-21, 27, 21, 44, 3, DARK),
  pair(box(24, 35, 37, 43, 2, HEAD_LAMP)),
  box(-40, 15, 40, 24, 2, STEEL),
  plate(19.5),
]

const boxVanViews: Views = {
  side: [
    box(90, 21, 268, 29, 0, DARK),
    vanSide,
    box(102, 32, 276, 126, 2),
    box(106, 37, 272, 122, 1, DETAIL),
    box(258, 18, 276, 22, 0.5, STEEL),
    box(272, 33, 275.5, 41, 0.5, TAIL_LAMP),
    [36, 194].map((x) => wheel(x, 30)),
  ],
  front: [box(-48, 32, 48, 126, 3), box(-44, 36, 44, 122, 2, DETAIL), vanFace],
  rear: rearDoors(96, 38, 126, 30),
  bottom: [
    vanOutline(104),
    slab(102, 276, 96, 2),
    ribs(114, 264, 9, 92),
    rails(8, 272, 34),
    box(222, -12, 256, 12, 3, STEEL),
    axle(36, 79),
    driveLine(18, 194),
    tyres([36], 75, 30),
    twins([194], 94, 30),
    axle(194, 62, true),
  ],
}

export const boxVan: Vehicle = {
  length: 276,
  width: 96,
  top: [tyres([194], 96, 30), vanCab(104), boxBody(102, 276, 96)],
  roof: [110, 266, 84],
  views: boxVanViews,
}

const TRACTOR_AXLES = [42, 256, 308]

export const tractorSide = [
  box(20, 26, 330, 37, 0, DARK),
  box(258, 37, 296, 45, 1, DARK),
  box(134, 60, 140, 156, 1, STEEL),
  shape(
    `4,24 4,70,7 80,80 94,112,8 122,116,30 158,152,40 204,152,5 204,34 76,34 76,24 ${arch(42, TYRE, 24).join(' ')}`,
  ),
  line('12,24 12,52,22 72,52,22 76,34'),
  segment(80, 80, 80, 34),
  shape('88,82,1 124,82,1 124,107,2 99,107,4', GLASS),
  line('84,78 84,40,3 128,40,3 128,111'),
  rect(121, 72, 8, 2, 1, STEEL),
  rect(92, 93, 5, 18, 1.5, STEEL),
  box(158, 92, 188, 108, 3, GLASS),
  box(4, 44, 8, 69, 1, STEEL),
  box(9, 41, 18, 48, 2, HEAD_LAMP),
  box(0, 14, 16, 29, 2, STEEL),
  box(84, 14, 128, 33, 2, STEEL),
  segment(84, 23, 128, 23),
  box(136, 12, 200, 35, 6, STEEL),
  TRACTOR_AXLES.map((x) => wheel(x, TYRE, 0.56)),
]

export const tractorFront = [
  treads(95, TYRE, 12),
  pair(box(44, 60, 49, 156, 1, STEEL), box(40, 92, 55, 94, 0, DARK), box(52, 84, 59, 103, 1.5, STEEL)),
  shape(aboutY('43,34 43,116,20 38,152,14')),
  pair(shape('1,84,1 38,84,2 36,108,3 1,108,1', GLASS)),
  box(-40, 110, 40, 115, 1.5, STEEL),
  pair(shape('20,26 47,26,2 47,53,13 20,53'), box(28, 38, 43, 47, 2.5, HEAD_LAMP)),
  shape(aboutY('24,28 27,78,12')),
  box(-19, 31, 19, 69, 4, DARK),
  merged(spread(-12, 12, 5, (x) => box(x - 0.8, 33, x + 0.8, 67, 0, STEEL))),
  box(-48, 14, 48, 29, 3, STEEL),
  plate(21),
]

export const tractorBottom = [
  slab(0, 9, 92, 4, STEEL),
  slab(7, 78, 92, 12),
  slab(76, 204, 86, 5),
  rails(10, 330, 34),
  ribs(130, 326, 5, 28),
  fuelTanks(136, 200),
  axle(42, 96),
  driveLine(30, 308),
  tyres([42], 92, TYRE, 12),
  twins([256, 308], 96, TYRE),
  [256, 308].map((x) => axle(x, 62, true)),
]

const tractorRear = [
  pair(box(44, 60, 49, 156, 1, STEEL)),
  shape(aboutY('43,34 43,116,20 38,152,14')),
  box(-34, 52, 34, 138, 5, DETAIL),
  rect(0, 20, 50, 7, 0, DARK),
  circle(0, 20, 8, DARK),
  treads(96, TYRE, 11, 2),
  box(-18, 37, 18, 45, 1, DARK),
  box(-20, 26, 20, 37, 0.5, STEEL),
  pair(circle(13, 31.5, 2.6, TAIL_LAMP)),
]

export const tractor: Vehicle = {
  length: 330,
  width: 96,
  hitch: 276,
  top: [
    twins([256, 308], 96, TYRE),
    chassis(190, 330),
    both(box(325, 6, 330, 17, 0.5, TAIL_LAMP)),
    fifthWheel(276),
    fuelTanks(150, 222),
    hoodedCab(74, 204, 42),
    line('201,37 134,33,24 110,0,60 134,-33,24 201,-37'),
    both(circle(134, 45, 3.6, STEEL)),
  ],
  roof: [130, 200, 60],
  views: { side: tractorSide, front: tractorFront, rear: tractorRear, bottom: tractorBottom },
}

export const cabOverTractor: Vehicle = {
  length: 236,
  width: 98,
  hitch: 180,
  top: [
    twins([202], 98, TYRE),
    chassis(80, 236),
    both(box(231, 6, 236, 17, 0.5, TAIL_LAMP)),
    fifthWheel(180),
    fuelTanks(100, 158),
    cabOver(90, 55, 98),
    line('87,39 38,34,14 32,0,90 38,-34,14 87,-39'),
  ],
  roof: [34, 86, 66],
}

/** A straight truck: a day cab, and a body over the rear axles. */
export function truck(length: number, rearAxles: number[], body: Drawing, roof?: Vehicle['roof']): Vehicle {
  const below = [tyres(rearAxles, 96, TYRE, 12), chassis(100, length - 8)]
  return { length, width: 96, top: [below, hoodedCab(52, 112, 40), body], roof: roof ?? [76, 110, 66] }
}

export const boxTruck = truck(410, [294], boxBody(118, 410, 96), [126, 400, 84])
export const flatbedTruck = truck(336, [250], flatBed(118, 336, 96))
export const tankerTruck = truck(348, [240, 292], tank(118, 348, 96, 3))
export const dumpTruck = truck(312, [220, 272], dumpBody(122, 312, 96))

export const towTruck = truck(
  276,
  [200],
  [
    slab(118, 252, 96, 4),
    slab(124, 248, 58, 2, STEEL),
    both(moved(ribs(160, 210, 2, 19), 0, 38.5)),
    tailLamps(252, 96),
    slab(250, 272, 7, 0, DARK),
    slab(270, 276, 74, 1.5, DARK),
    both(box(256, 33, 276, 37, 1, DARK)),
    slab(132, 152, 30, 3, DARK),
    shape(aboutX('142,8,2 258,5,3')),
    segment(148, 0, 252, 0),
    circle(256, 0, 4, STEEL),
    rect(100, 0, 10, 60, 3, HEAD_LAMP),
  ],
)

export const mixerTruck = truck(
  372,
  [250, 304],
  [
    slab(226, 336, 96, 3, STEEL),
    tailLamps(336, 96),
    slab(120, 140, 60, 8, STEEL),
    shape(aboutX('334,9 372,6,2'), STEEL),
    shape(aboutX('144,26,8 184,46,20 240,46,30 326,22,3')),
    merged(segment(184, -45, 184, 45), segment(240, -45, 240, 45), segment(292, -31, 292, 31)),
    shape(aboutX('320,15,2 348,21,5'), DETAIL),
    slab(328, 343, 24, 3, DARK),
  ],
)

export const garbageTruck: Vehicle = {
  length: 396,
  width: 96,
  top: [
    tyres([250, 304], 96, TYRE, 12),
    chassis(60, 120),
    cabOver(76, 56),
    slab(88, 322, 96, 5),
    spread(124, 286, 4, (x) => rect(x, 0, 6, 94, 0, DETAIL)),
    shape(aboutX('318,48,2 396,48,12')),
    slab(356, 389, 76, 4, DARK),
    both(box(296, 36, 352, 41, 2, STEEL), box(386, 39, 393, 45, 1, TAIL_LAMP)),
  ],
  roof: [28, 72, 76],
}

export const deliveryVan: Vehicle = {
  length: 288,
  width: 90,
  top: [
    tyres([34, 202], 90, 32),
    armMirrors(46, 45),
    slab(276, 288, 74, 2, STEEL),
    shape(aboutX('0,22,s 3,41,10 34,45,40 280,45,4')),
    both(shape('2.6,23,1 4.6,37,4 11,39,1 8,23,1', HEAD_LAMP), line('8,18 30,28')),
    screen(36, 41, 52, 38, 3),
    slab(84, 268, 62, 3, DETAIL),
    ribs(121, 231, 4, 62, { line: 'hair' }),
    tailLamps(280, 90),
  ],
  roof: [86, 266, 60],
}

const brush = (x: number, y: number, radius: number) =>
  moved(
    [
      circle(0, 0, radius, STEEL),
      merged(around(20, segment(radius * 0.4, 0, radius, 0))),
      circle(0, 0, radius * 0.4, DARK),
    ],
    x,
    y,
  )

export const sweeper: Vehicle = {
  length: 240,
  width: 90,
  top: [
    both(brush(92, 44, 21)),
    tyres([176], 90, 32),
    chassis(60, 110),
    cabOver(66, 44, 82),
    rect(44, 0, 8, 40, 3, HEAD_LAMP),
    slab(74, 108, 62, 4, STEEL),
    ribs(82, 100, 4, 44),
    slab(112, 240, 90, 12),
    slab(126, 206, 58, 6, DETAIL),
    circle(222, 0, 9, DARK),
    tailLamps(239, 84),
  ],
  roof: [128, 204, 56],
}
