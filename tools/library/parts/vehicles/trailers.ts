import {
  band,
  blob,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  GLASS,
  moved,
  planks,
  rect,
  ribs,
  STEEL,
  shape,
  slab,
  TAIL_LAMP,
} from '../../figures'
import { aboutX } from '../../outline'
import { boxBody, cooler, flatBed, hatch, TYRE, tailLamps, tank } from './cabs'
import { screen, seat } from './car'
import { rearDoors, tractorBottom, tractorFront, tractorSide } from './trucks'
import { rails, type Trailer, twins, tyres, type Views, wheel } from './vehicle'

const KINGPIN = 36

export function semiTrailer(length: number, axles: number[], body: Drawing, width = 102): Trailer {
  const axle = (axles[0] + axles.at(-1)!) / 2
  const top = [tyres(axles, width, TYRE, 11), body]
  return { length, width, top, pin: KINGPIN, axle, roof: [20, length - 20, width - 16] }
}

const VAN_AXLES = [504, 553]

export const vanTrailer = semiTrailer(636, VAN_AXLES, boxBody(0, 636, 102))
export const flatbedTrailer = semiTrailer(576, [470, 519], flatBed(0, 576, 102))
export const tankTrailer = semiTrailer(516, [420, 469], tank(0, 516, 96, 4), 96)
export const euroTrailer = { ...semiTrailer(535, [315, 367, 419], boxBody(0, 535, 100), 100), pin: 65 }
export const pup = { ...semiTrailer(336, [300], boxBody(0, 336, 102)), hitch: 338 }

/** It carries the front of a second semitrailer. */
export const dolly: Trailer = {
  length: 96,
  width: 96,
  pin: 2,
  axle: 74,
  hitch: 74,
  top: [twins([74], 96, TYRE), both(band('2,0 56,16 94,16', 4, DARK)), circle(2, 0, 3, STEEL)],
}

/** The tractor with the van trailer, whose front lies this far behind the nose. */
export function semiViews(front: number): Views {
  const side = [
    box(132, 14, 138, 48, 0, STEEL),
    box(127, 12, 143, 15, 0.5, DARK),
    box(478, 34, 580, 48, 0, DARK),
    box(628, 20, 632, 48, 0, STEEL),
    box(0, 46, 636, 162, 2),
    box(4, 54, 632, 157, 0.5, DETAIL),
    moved(ribs(53, 583, 11, 103, { line: 'hair' }), 0, 105.5),
    box(630, 47.5, 635, 52.5, 0.5, TAIL_LAMP),
    VAN_AXLES.map((x) => wheel(x, TYRE, 0.56)),
  ]
  const bottom = [
    slab(0, 636, 102, 2),
    ribs(100, 620, 27, 98),
    rect(135, 0, 4, 60, 0, STEEL),
    both(rect(135, 30, 12, 12, 1, DARK)),
    rails(470, 590, 42),
    twins(VAN_AXLES, 100, TYRE),
    slab(628, 633, 94, 0, STEEL),
  ]
  return {
    side: [tractorSide, moved(side, front)],
    front: [box(-51, 46, 51, 162, 3), tractorFront],
    rear: rearDoors(102, 54, 162, TYRE),
    bottom: [moved(bottom, front), tractorBottom],
  }
}

export const drawbar = (to: number, apart: number) => [
  both(band(`8,0 ${to},${apart / 2}`, 3, STEEL)),
  slab(0, 14, 5, 2.4, DARK),
]

const fenders = (from: number, to: number, width: number) =>
  both(box(from, width / 2 - 11, to, width / 2, 4, STEEL))

export const towed = (length: number, width: number, axle: number, top: Drawing): Trailer => ({
  length,
  width,
  top,
  axle,
  pin: 2.5,
})

export const travelTrailer: Trailer = {
  ...towed(312, 96, 196, [
    drawbar(50, 50),
    both(circle(33, 6.5, 6, DETAIL)),
    tyres([180, 212], 96, 28),
    shape(aboutX('42,26,s 46,48,16 312,48,6')),
    screen(51, 34, 62, 33, 2.5),
    box(96, -48, 264, -43, 2, STEEL),
    hatch(92, 17),
    cooler(196),
    hatch(274, 17),
    tailLamps(312, 96),
  ]),
  roof: [104, 172, 76],
}

export const utilityTrailer = towed(168, 82, 116, [
  drawbar(50, 44),
  fenders(98, 134, 82),
  slab(48, 168, 62, 1),
  planks(52, 163, 8, 54),
  tailLamps(168, 66),
])

export const cargoTrailer: Trailer = {
  ...towed(192, 94, 132, [drawbar(50, 44), fenders(114, 150, 94), boxBody(46, 192, 74)]),
  roof: [54, 182, 62],
}

export const boatTrailer = towed(264, 96, 182, [
  drawbar(90, 50),
  fenders(162, 202, 96),
  slab(238, 246, 88, 1, STEEL),
  tailLamps(246, 98),
  blob(aboutX('26,0,0 56,32 120,43 200,42 240,40,2')),
  blob(aboutX('46,0,0 68,26 122,36 196,35 228,34,3'), STEEL),
  blob(aboutX('46,0,0 68,26 116,35,0'), DETAIL),
  shape(aboutX('108,17,s 120,35,2 132,34,1 121,16,s'), GLASS),
  both(seat(150, 18, 17)),
  slab(208, 226, 62, 4, DETAIL),
  slab(234, 264, 17, 7, DARK),
])
