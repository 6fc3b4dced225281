/** Horses from above, and what they draw. */
import {
  band,
  blob,
  both,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  MAIN,
  moved,
  planks,
  rect,
  ribs,
  rod,
  STEEL,
  type Style,
  scaled,
  segment,
  shape,
  slab,
  tapered,
  WOOD,
} from '../../figures'
import { aboutX } from '../../outline'
import { PALETTE } from '../../palette'
import { BROWN } from '../beasts'
import { rider } from './cycles'
import * as views from './smallViews'
import type { Vehicle } from './vehicle'

/** 96 long. */
export const horse = (style: Style = BROWN): Drawing => [
  tapered('78,0 90,1.5 96,-1', [6, 9, 3], DARK),
  blob(aboutX('0,3 4,4.6 14,5.6 22,4.6 32,5.6 42,12.6 56,12.4 68,13.4 80,13 88,7'), style),
  both(shape('19,2.4 14.4,9.6,1 17,10 25,4.6', DARK)),
  tapered('20,0 30,0 46,0', [3, 5, 2], DARK),
]

/** A wheel on its edge. */
const wheels = (axles: readonly number[], width: number, diameter: number) =>
  axles.map((x) => [rect(x, 0, 3, width - 4, 0, DARK), both(rect(x, width / 2 - 1.5, diameter, 3, 1, DARK))])

/**
 * `apart` is measured between the middles of the two poles: 31 puts them at y = 15.5 and -15.5,
 * where the crossbar of `looseBuggy` ends.
 */
const shafts = (from: number, to: number, apart: number) =>
  both(rod(`${from},${apart / 2} ${to},${apart / 2}`, 2.6, WOOD))
/**
 * Drawn before the horse, so that only its ends show beside the neck.
 */
const collar = (x: number) => band(`${x},-13 ${x},13`, 4, DARK)
/**
 * The horse's nose is at zero and the shafts end at 104, so a vehicle that uses this must begin
 * near there to look joined. The strap comes last because it lies across the back.
 */
const hitched = [shafts(30, 104, 31), collar(40), horse(), rect(70, 0, 4, 24, 0, DARK)]

/**
 * The axles follow the ends of the body: from 110 to 192 they lie at 124 and 176. The track of 66
 * is fixed and has to match the `width` of the vehicles that use it.
 */
const closedBody = (from: number, to: number) => [
  wheels([from + 14, to - 16], 66, 40),
  slab(from - 6, from + 6, 40, 2, STEEL),
  slab(from, to, 52, 5),
  slab(from + 7, to - 7, 40, 3, DETAIL),
  ribs(from + 24, to - 24, 2, 40),
]

/**
 * The body starts at 110 and so overlaps the ends of the shafts.
 */
export const buggy: Vehicle = {
  length: 192,
  width: 66,
  top: [hitched, closedBody(110, 192)],
  views: views.buggy,
}
/**
 * Without the horse everything moves forward by 32: the body from 110 to 78 and the length from
 * 192 to 160.
 */
export const looseBuggy: Vehicle = {
  length: 160,
  width: 66,
  top: [shafts(0, 84, 31), rod('74,-15.5 74,15.5', 3, WOOD), closedBody(78, 160)],
}

/**
 * The backrest is drawn after the seat and overlaps its rear; the line divides the seat in two.
 */
export const openBuggy: Vehicle = {
  length: 186,
  width: 62,
  top: [
    hitched,
    wheels([118, 166], 62, 42),
    slab(104, 182, 38, 3, WOOD),
    slab(104, 110, 42, 2, DARK),
    slab(136, 158, 44, 4),
    slab(152, 160, 46, 3, DARK),
    segment(136, 0, 152, 0),
  ],
}

/**
 * Two horses go beside one pole, so `hitched` with its shafts does not fit. At 17 from the middle,
 * collars that reach 13 to each side leave 8 between them, enough for the pole of 4.
 */
export const wagon: Vehicle = {
  length: 290,
  width: 78,
  top: [
    slab(30, 130, 4, 1, WOOD),
    both(moved([collar(40), horse(), rect(70, 0, 4, 24, 0, DARK)], 0, 17)),
    wheels([142, 258], 78, 42),
    slab(112, 116, 54, 1, DARK),
    slab(118, 290, 58, 1),
    slab(124, 284, 48, 1, WOOD),
    planks(124, 284, 6, 40),
    slab(140, 156, 56, 2, DARK),
  ],
}

/**
 * The bands pick up the shafts at y = 15.5 and narrow to 12 at the axle.
 */
export const sulky: Vehicle = {
  length: 150,
  width: 58,
  top: [
    hitched,
    both(band('102,15.5 128,12', 3, WOOD)),
    wheels([128], 58, 44),
    rect(126, 0, 18, 32, 4),
    rect(134, 0, 6, 32, 3, DARK),
  ],
}

/**
 * `facing` mirrors the bench about its own middle, so it must be scaled before it is moved. With 1
 * the backrest lies at the rear, with -1 at the front: padded(152, -1) has it from 141 to 147.
 */
const padded = (x: number, facing: 1 | -1) =>
  moved(scaled([slab(-8, 8, 46, 4, filled(PALETTE.clothRed)), slab(5, 11, 48, 3, DARK)], facing, 1), x)

/**
 * The two benches face each other, with their backrests at the outer ends of the steel floor,
 * which has to be drawn before them.
 */
export const carriage: Vehicle = {
  length: 240,
  width: 74,
  top: [
    hitched,
    wheels([122, 212], 74, 40),
    slab(106, 128, 44, 3, DARK),
    slab(112, 124, 36, 2),
    shape(aboutX('132,20,4 140,29,8 226,29,8 234,20,4')),
    slab(142, 226, 48, 4, STEEL),
    padded(152, -1),
    padded(216, 1),
  ],
}

/** In the colour that users can change. */
export const mounted: Vehicle = {
  length: 96,
  width: 30,
  top: [horse(MAIN), slab(50, 76, 22, 5, DARK), both(segment(12, 4.6, 44, 2)), rider(56, 12, 5, 15)],
}
