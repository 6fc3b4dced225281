/*
 * Draws trailers from above and records where they couple and turn: `pin` is the point by which
 * one is pulled, `axle` the place of its wheels and `hitch`, where given, the point for a trailer
 * behind it. Positions count from the front end at zero. Two builders supply these fields,
 * `semiTrailer` for bodies resting on a kingpin and `towed` for those behind a drawbar, and
 * variants spread the result and replace single fields. The van trailer also has views from other
 * sides, which are shifted by 240 and joined with the tractor's to show the whole truck.
 */
import {
  BLACK,
  band,
  blob,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  GLASS,
  moved,
  pair,
  planks,
  rect,
  ribs,
  rod,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  TAIL_LAMP,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { lettering } from '../letters'
import { boxBody, cooler, flatBed, hatch, TYRE, tailLamps, tank } from './cabs'
import { screen, seat } from './car'
import { compact } from './cars'
import { horse } from './horses'
import { rearDoors, tape, tractorBottom, tractorFront, tractorSide } from './truckViews'
import { AMBER, rails, type Trailer, twins, tyres, type Vehicle, type Views, wheel } from './vehicle'

const CANVAS = filled('#D8C79A')
/**
 * Distance from the front of a semitrailer. Trailers coupled elsewhere set `pin` after the spread,
 * as `euroTrailer` does with 65.
 */
const KINGPIN = 36

/**
 * `axles` runs from front to rear and must not be empty. `body` has to be drawn for the same
 * `length` and `width`, as nothing here adjusts it.
 */
export function semiTrailer(length: number, axles: number[], body: Drawing, width = 102): Trailer {
  // The middle between the first and the last axle, as if the group were one: 504 and 553 give
  // 528.5, and a single axle gives its own place. An empty list would give NaN, which the
  // exclamation mark keeps the type checker from pointing out.
  const axle = (axles[0] + axles.at(-1)!) / 2
  const top = [tyres(axles, width, TYRE, 11), body]
  // The roof stretch stays 20 from each end and 8 from each side: for the van trailer it runs from
  // 20 to 616 and is 86 wide.
  return { length, width, top, pin: KINGPIN, axle, roof: [20, length - 20, width - 16] }
}

/**
 * Shared by the plan, the side and the underside, so that the wheels agree in all of them. The
 * frame around them in `trailerSide` and the rails in `underTrailer` have fixed places and do not
 * follow.
 */
const VAN_AXLES = [504, 553]

export const flatbedTrailer = semiTrailer(576, [470, 519], flatBed(0, 576, 102))
export const tankTrailer = semiTrailer(516, [420, 469], tank(0, 516, 96, 4), 96)
/**
 * Of the three axles only the outer two count for the pivot, which falls on the middle one at 367.
 */
export const euroTrailer = { ...semiTrailer(535, [315, 367, 419], boxBody(0, 535, 100), 100), pin: 65 }
/**
 * The hitch lies 2 behind the rear end, ready for another trailer.
 */
export const pup = { ...semiTrailer(336, [300], boxBody(0, 336, 102)), hitch: 338 }

/** Its drawbar steers it, and it carries the front of what follows. */
const steeredAxle = (axle: number): Trailer => ({
  length: axle + 22,
  width: 96,
  pin: 2,
  axle,
  hitch: axle,
  top: [
    twins([axle], 96, TYRE),
    both(band(`2,0 ${axle - 18},16 ${axle + 20},16`, 4, DARK)),
    circle(2, 0, 3, STEEL),
  ],
})
/** For a second semitrailer. */
export const dolly = steeredAxle(74)
/** A trailer with a front axle on a turntable. */
export const drawbarTrailer = [
  steeredAxle(104),
  { ...semiTrailer(304, [244], flatBed(0, 304, 100), 100), pin: 44 },
]

/**
 * The landing legs and the frame go first, as the body covers their upper ends from 46 on. The
 * ribs are centred at 105.5, halfway between 54 and 157, the edges of the panel they lie on.
 */
const trailerSide = [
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

export const vanTrailer: Trailer = {
  ...semiTrailer(636, VAN_AXLES, boxBody(0, 636, 102)),
  views: {
    side: [trailerSide, tape(6, 628, 48.5)],
    rear: [rearDoors(102, 54, 162, TYRE), tape(-46, 46, 18.5), tape(-50, 50, 157)],
  },
}

/**
 * The legs at 135 stand in the middle of those in `trailerSide`, from 132 to 138. The tyres come
 * after the rails because they are nearer from below.
 */
const underTrailer = [
  slab(0, 636, 102, 2),
  ribs(100, 620, 27, 98),
  rect(135, 0, 4, 60, 0, STEEL),
  both(rect(135, 30, 12, 12, 1, DARK)),
  rails(470, 590, 42),
  twins(VAN_AXLES, 100, TYRE),
  slab(628, 633, 94, 0, STEEL),
]

/** The tractor with the van trailer, whose front lies 240 behind the nose. */
export const semiViews: Views = {
  side: [tractorSide, moved(trailerSide, 240)],
  front: [box(-51, 46, 51, 162, 3), tractorFront],
  rear: rearDoors(102, 54, 162, TYRE),
  bottom: [moved(underTrailer, 240), tractorBottom],
}

/**
 * The two bars start together at 8 and are `apart` from each other at `to`. Draw it before the
 * body, which then hides their rear ends.
 */
export const drawbar = (to: number, apart: number) => [
  both(band(`8,0 ${to},${apart / 2}`, 3, STEEL)),
  slab(0, 14, 5, 2.4, DARK),
]

/**
 * Each is 11 wide and lies inside `width`: 82 puts them between y = 30 and 41.
 */
const fenders = (from: number, to: number, width: number) =>
  both(box(from, width / 2 - 11, to, width / 2, 4, STEEL))

/**
 * `axle` is given by the caller, not worked out from the drawing: with tyres at 180 and 212 it is
 * their middle, 196. The pin falls within the coupler of `drawbar`.
 */
export const towed = (length: number, width: number, axle: number, top: Drawing): Trailer => ({
  length,
  width,
  top,
  axle,
  pin: 2.5,
})

/**
 * `roof` is the free stretch between the hatch at 92 and the cooler at 196.
 */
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

/**
 * The deck reaches y = 31 and the fenders start at 30, so they meet without a gap.
 */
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

/**
 * The hull is drawn over the finished trailer and, being 43 wide on each side at most, leaves the
 * outer 5 of the fenders visible. The motor hangs behind the tail lamps and sets the length of
 * 264.
 */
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

/**
 * As long as the flatbed is wide, 102; the dark fittings end exactly at its edges.
 */
const strap = (x: number) => [rect(x, 0, 5, 102, 0, AMBER), both(rect(x, 48, 8, 6, 1, DARK))]
/**
 * The first and last straps lie 60 from the ends, since 576 - 516 = 60. Pin and axle stay those of
 * the flatbed.
 */
export const strappedFlatbed: Trailer = {
  ...flatbedTrailer,
  top: [flatbedTrailer.top, spread(60, 516, 6, strap)],
}

/** A car on two tracks. */
export const carTrailer = towed(264, 102, 168, [
  drawbar(58, 50),
  fenders(128, 206, 102),
  slab(52, 264, 80, 1, STEEL),
  slab(58, 262, 34, 0, DARK),
  moved(compact.top, 70),
  tailLamps(264, 84),
])

const HAY = filled('#E9CF7A')
/**
 * Shown without a roof. The horses are 96 long and stand from 78 to 174; at 14 from the middle
 * their bodies, 13.4 to each side, just clear the divider and stay within the floor's 29.
 */
export const horseTrailer = towed(190, 84, 128, [
  drawbar(46, 44),
  fenders(102, 154, 84),
  shape(aboutX('40,20,10 56,33,8 190,33,2')),
  shape(aboutX('46,17,8 59,29,6 186,29,1'), HAY),
  both(moved(horse(), 78, 14)),
  slab(62, 186, 2.4, 0, DARK),
  tailLamps(190, 64),
])

/** Its narrower front lies over the bed of a pickup. */
export const fifthWheel: Trailer = {
  ...towed(400, 100, 268, [
    tyres([250, 286], 100, 28),
    shape(aboutX('0,7,3 24,16 40,16'), DARK),
    circle(7, 0, 3, WHITE),
    shape(aboutX('24,34,8 92,34 100,50,3 400,50,6')),
    segment(100, -50, 100, 50),
    box(150, -50, 320, -45, 2, STEEL),
    hatch(60, 18),
    cooler(190),
    hatch(290, 18),
    hatch(364, 18),
    tailLamps(400, 100),
  ]),
  pin: 44,
}

/**
 * A plain vehicle without `pin` or `hitch`, so it carries no coupling data, unlike `dolly`. The
 * dark slot comes last, over the plate, and widens towards the rear, where a kingpin enters.
 */
export const converterDolly: Vehicle = {
  length: 100,
  width: 96,
  top: [
    twins([74], 96, TYRE),
    slab(54, 96, 34, 2, STEEL),
    both(band('4,0 54,15', 6)),
    circle(5, 0, 5, DARK),
    circle(74, 0, 22, DARK),
    circle(74, 0, 16, STEEL),
    shape('74,2.4 97,8 97,-8 74,-2.4', DARK),
  ],
}

export const pupTrailer = semiTrailer(342, [292], boxBody(0, 342, 102))

/**
 * The two amber straps on each side cross the wheel pans and must follow them.
 */
export const towDolly: Vehicle = {
  length: 130,
  width: 102,
  top: [
    both(band('6,0 88,38', 6), rect(104, 45, 32, 9, 3, DARK)),
    slab(0, 18, 9, 3, DARK),
    rect(104, 0, 8, 82, 0, STEEL),
    both(
      box(82, 16, 128, 39, 2),
      box(88, 20, 122, 35, 1, STEEL),
      rect(96, 27.5, 5, 25, 0, AMBER),
      rect(114, 27.5, 5, 25, 0, AMBER),
    ),
  ],
}

/**
 * The canvas ends reach from 44 to 88 and from 216 to 260, and the closed body fills exactly the
 * space between them.
 */
export const openCamper = towed(260, 86, 170, [
  drawbar(48, 44),
  tyres([152], 90, 24),
  both(rod('88,30 62,20', 2, STEEL)),
  slab(44, 88, 78, 3, CANVAS),
  slab(216, 260, 78, 3, CANVAS),
  [54, 236].map((x) => both(rect(x + 8, 18, 32, 30, 4, WHITE), rect(x + 8, 30, 14, 8, 2, GLASS))),
  slab(88, 216, 86, 3),
  slab(94, 210, 74, 3, DETAIL),
  hatch(152, 20),
  ribs(110, 194, 2, 74),
])

/**
 * The chute comes last, because it starts on the round base at 108 and passes forward over the
 * housing before it bends to one side.
 */
export const chipper = towed(190, 80, 104, [
  drawbar(46, 36),
  fenders(86, 122, 80),
  slab(42, 92, 44, 4),
  ribs(52, 82, 5, 32),
  slab(90, 130, 52, 3, DARK),
  shape(aboutX('128,20 190,36,3')),
  shape(aboutX('136,15 184,29,2'), DARK),
  circle(108, 0, 14),
  rod('108,0 70,2,16 52,-24', 13, STEEL),
])

/** A car on its own wheels behind a bar. */
export const towedCar = towed(204, 70, 166, [drawbar(30, 44), moved(compact.top, 24)])

/** From the front. */
export const speedTrailer: Drawing = [
  pair(rect(27, 10, 10, 20, 3, DARK)),
  box(-23, 8, 23, 28, 2, STEEL),
  box(-33, 26, 33, 90, 3),
  moved(lettering(8, 11, 56, BLACK, 'YOUR', 'SPEED'), 0, 75),
  box(-28, 30, 28, 62, 1, BLACK),
]
