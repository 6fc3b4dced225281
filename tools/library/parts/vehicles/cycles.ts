/** Motorcycles and bicycles of more kinds, with those who ride them. */
import {
  blob,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  flippedX,
  GLASS,
  HEAD_LAMP,
  LIGHT,
  merged,
  moved,
  oval,
  planks,
  rect,
  ribs,
  rod,
  SIGNAL_YELLOW,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  TAIL_LAMP,
  WHITE,
  WOOD,
} from '../../figures'
import { aboutX } from '../../outline'
import { seat } from './car'
import { bicycle, engine, handlebar, motorcycle, quad, tankAndSeat } from './small'
import * as views from './smallViews'
import { BLUE_LAMP, type Trailer, type Vehicle } from './vehicle'

/**
 * Shared by the riders of motorcycles, quads and bicycles, so a change here alters them together.
 */
const JACKET = filled('#3D6FB4')
const JEANS = filled('#39485C')

/** From above. */
export const helmet = (x: number, r: number) => [
  circle(x, 0, r, LIGHT),
  shape(aboutX(`${x - r * 0.98},${r * 0.3},s ${x - r * 0.7},${r * 0.8} ${x - r * 0.25},${r * 0.62},s`), DARK),
]

/** From above, shoulders at `x`, the hands that far ahead and apart. */
export const rider = (x: number, reach: number, apart: number, knees = 11): Drawing => [
  both(rod(`${x + 17},5 ${x + 2},${knees}`, 6.4, JEANS)),
  both(rod(`${x},8 ${x - reach * 0.4},${apart / 2 + 2},3 ${x - reach},${apart / 2}`, 4.6, JACKET)),
  blob(aboutX(`${x - 4},5 ${x - 2},11 ${x + 4},10.6 ${x + 12},7 ${x + 20},6`), JACKET),
  helmet(x - 4, 6.4),
]

/**
 * Lays the person over the cycle and keeps its measures. The views have to be cleared, because the
 * spread would otherwise carry over those of the cycle without anyone on it.
 */
const ridden = (cycle: Vehicle, person: Drawing): Vehicle => ({
  ...cycle,
  top: [cycle.top, person],
  views: undefined,
})

/**
 * The hands come to 45 - 15 = 30, 14.5 to either side, and the elbows to 39 and 16.5, a little
 * wider than the hands.
 */
export const motorcyclist = ridden(motorcycle, rider(45, 15, 29))
/**
 * The knees are set at 13 instead of the usual 11, for a wider seat.
 */
export const quadRider = ridden(quad, rider(45, 14, 28, 13))

/**
 * Has its own figure in place of `rider`, with narrower limbs and a vented helmet. The order runs
 * from legs to arms, back and helmet, so that what is higher hides what is lower.
 */
export const cyclist = ridden(bicycle, [
  both(rod('44,3 33,5.4', 4.6, JEANS)),
  both(rod('30,7 24,10.4,3 20,10.6', 3.2, JACKET)),
  blob(aboutX('26.4,4 28,9 32,8.6 40,5.4 48,5'), JACKET),
  oval(27, 0, 12, 9.6, WHITE),
  merged([-2.4, 0, 2.4].map((y) => rect(27, y, 7.6, 1.2, 0.6, DARK))),
])

/**
 * Drawn from the ground up: wheels first, then engine, fairing, tank, seat and tail. Each part
 * overlaps the one before, so changing the order would bring hidden edges into sight. Unlike the
 * other motorcycles drawn here it also has views from other sides, made separately, and a change
 * of shape has to be repeated there.
 */
export const sportMotorcycle: Vehicle = {
  length: 81,
  width: 29,
  top: [
    slab(0, 24, 4.8, 2.4, DARK),
    slab(54, 78, 7.4, 3, DARK),
    slab(30, 58, 15, 3, STEEL),
    both(rod('30,5 35,14', 2.4, DARK)),
    blob(aboutX('6,0.6,1 14,6 26,9.6 36,9 38,4')),
    shape(aboutX('15,3,s 22,6.4 29,5,s'), GLASS),
    both(shape('10.4,1 15,4.8 17,5.6 14,1.4', HEAD_LAMP)),
    blob(aboutX('33,3 37,8 46,8 52,4')),
    blob(aboutX('48,3 54,6 62,4.6 64,2'), DARK),
    blob(aboutX('60,4.6 70,4.6 81,0.6')),
    slab(76, 80, 3, 1, TAIL_LAMP),
  ],
  views: views.sportMotorcycle,
}

/**
 * From 8 to 18 on either side of the centre line, given where they begin and end along the cycle.
 */
const bags = (from: number, to: number) => both(box(from, 8, to, 18, 3))

/**
 * The line on each bag runs at 13, halfway between its edges at 8 and 18. The bags lie under the
 * frame and seats, while the box at the rear comes last and reaches the full length of 102.
 */
export const touringMotorcycle: Vehicle = {
  length: 102,
  width: 38,
  top: [
    slab(0, 25, 5.4, 2.6, DARK),
    bags(66, 94),
    both(segment(68, 13, 92, 13)),
    slab(54, 96, 16, 3, STEEL),
    both(rod('50,6 50,15', 1.8, DARK)),
    slab(33, 54, 20, 3, STEEL),
    blob(aboutX('30,3 34,8.4 44,8 54,4')),
    handlebar(30, 36),
    blob(aboutX('8,3 14,9 24,13 28,12 29,4')),
    shape(aboutX('18,3,s 23,11 28,10 24,3,s'), GLASS),
    oval(12, 0, 5, 8, HEAD_LAMP),
    blob(aboutX('48,3 54,8 62,7.6 66,5'), DARK),
    blob(aboutX('64,5 69,8 77,7.6 80,4'), DARK),
    slab(80, 102, 25, 5),
    slab(84, 98, 17, 3, DETAIL),
  ],
}

/**
 * Starts from the whole plain motorcycle and adds to it. The two lamps in front are placed one by
 * one at 7 and -7, since mirroring one would give both the same colour.
 */
export const policeMotorcycle: Vehicle = {
  length: 94,
  width: 38,
  top: [
    motorcycle.top,
    both(box(60, 7.6, 85, 18, 1.5)),
    blob(aboutX('14,3 18,11 24,14 26,6')),
    shape(aboutX('18,3,s 22,10 26,11 23,3,s'), GLASS),
    rect(16, 7, 5, 5, 2, TAIL_LAMP),
    rect(16, -7, 5, 5, 2, BLUE_LAMP),
    slab(80, 92, 3, 0, STEEL),
    circle(90, 0, 4, BLUE_LAMP),
  ],
}

/**
 * Both wheels come from one recipe, started at 0 and 58; the second ends at 84, the full length.
 * The knobs are 8.4 wide on a tyre of 5, so they stand out 1.7 on each side.
 */
export const dirtBike: Vehicle = {
  length: 84,
  width: 32,
  top: [
    [0, 58].map((x) => [
      slab(x, x + 26, 5, 1, DARK),
      merged(spread(x + 3, x + 23, 6, (at) => rect(at, 0, 2, 8.4, 0, DARK))),
    ]),
    shape(aboutX('6,1.4,1 14,5,2 27,4')),
    both(rod('13,4.2 25,4.2', 1.8, STEEL), rod('48,5 48,12', 1.8, DARK)),
    slab(36, 52, 13, 2, STEEL),
    shape(aboutX('28,4 30,8,2 44,6.4,2 48,3')),
    blob(aboutX('32,2 42,4.4 60,4.6 74,3'), DARK),
    shape(aboutX('66,4.4 84,2.4,1')),
    handlebar(26, 32, 3),
  ],
}

/**
 * The motorcycle is shifted 15 to one side so that the pair is centred on the x axis. The two
 * struts cross from one to the other and come before the sidecar's body, which hides their ends.
 * The sidecar's wheel reaches -32, half of the width.
 */
export const sidecar: Vehicle = {
  length: 88,
  width: 64,
  top: [
    moved(motorcycle.top, 2, 15),
    rect(34, -1, 3, 18, 0, DARK),
    rect(66, -1, 3, 18, 0, DARK),
    rect(58, -29, 24, 6, 2, DARK),
    blob('4,-15 16,-5 40,-4 78,-4 88,-8 88,-22 78,-27 40,-27 16,-24'),
    shape('34,-8,5 34,-23,5 40,-24 40,-7', GLASS),
    box(40, -24, 68, -7, 6, DARK),
    rect(61, -15.5, 9, 14, 3, STEEL),
  ],
}

/**
 * The same bicycle with a place to couple a trailer, 71 behind the front.
 */
export const towingBicycle = { ...bicycle, hitch: 71 }
/**
 * The drawbar begins at the pin, 2 behind the front edge, and bends to y 9, so it meets the body
 * at one corner and not in the middle.
 */
export const childTrailer: Trailer = {
  length: 62,
  width: 32,
  pin: 2,
  axle: 40,
  top: [
    rod('2,0 8,0,4 18,9 26,9', 1.8, STEEL),
    both(rect(42, 14.6, 20, 2.4, 1, DARK)),
    shape(aboutX('20,9,4 28,12,3 58,12,4')),
    shape(aboutX('24,8,3 36,9.4,2'), DARK),
    segment(47, -12, 47, 12),
  ],
}

/**
 * The box takes up 15 to 56, between the front wheel and the handlebar at 61. The crank turns
 * about x 73.5, with one pedal 3.5 ahead of it and the other 3.5 behind, as pedals stand opposite
 * each other.
 */
export const cargoBike: Vehicle = {
  length: 100,
  width: 28,
  top: [
    slab(0, 20, 2.4, 1, DARK),
    slab(73, 100, 2.4, 1, DARK),
    slab(14, 80, 2.6, 1, DETAIL),
    shape(aboutX('15,9,2 19,12.5,2 56,12.5,2')),
    shape(aboutX('19,7.4,1 22,9.6,1 53,9.6,1'), WOOD),
    rod('70,6 70,3.4,1 73.5,3.4,1 73.5,-3.4,1 77,-3.4,1 77,-6', 1, STEEL),
    rect(70, 7, 3.6, 4, 0.6, DARK),
    rect(77, -7, 3.6, 4, 0.6, DARK),
    blob(aboutX('72,0.8 78,1.6 81,4 84,2.6'), DARK),
    handlebar(61, 26, 3),
  ],
}

/**
 * The rear wheels are longer and set wider apart than the front ones. The basket comes after the
 * steering column, which would otherwise show across it, and the seat's back comes last because it
 * is highest.
 */
export const mobilityScooter: Vehicle = {
  length: 48,
  width: 25,
  top: [
    both(rect(7, 8, 9, 3.4, 1.4, DARK), rect(41, 10, 11, 4, 1.6, DARK)),
    shape(aboutX('0,5,4 4,8,3 12,8,3 15,10,3 30,10,3 46,9,3')),
    slab(14, 28, 16, 2, STEEL),
    ribs(17, 25, 4, 13),
    rod('6,0 12,0', 3, DARK),
    handlebar(11.6, 19, 1),
    rect(5, 0, 5, 7, 1.6, filled('#B98A5E')),
    rect(33, 0, 15, 16, 4, DARK),
    both(rect(32, 9.6, 13, 3, 1.4, STEEL)),
    rect(42, 0, 5, 18, 2, DARK),
  ],
}

/** Lightning along the x axis, so long. */
export const bolt = (length: number) =>
  scaled(shape('6,-1 -0.6,-3.2 0.6,0 -6,0.8 0.6,3.2 -0.6,0', SIGNAL_YELLOW), length / 12)

/** With thick tyres, and its battery in the frame. */
export const eBike: Vehicle = {
  ...bicycle,
  views: undefined,
  top: [
    [0, 42].map((x) => slab(x, x + 27, 3.6, 1.8, DARK)),
    bicycle.top,
    slab(20.4, 34, 8, 1.6, DARK),
    moved(bolt(10), 27.2),
  ],
}

/** A motorcycle's front half, with the bed close behind the rider. */
export const cargoTricycle: Vehicle = {
  length: 132,
  width: 50,
  top: [
    both(rect(104, 21, 26, 8, 2, DARK)),
    shape(aboutX('44,8,3 54,11,3 62,21,3 132,21,2')),
    motorcycle.top,
    slab(76, 128, 35, 1, STEEL),
    planks(76.5, 127.5, 6, 26),
    both(rect(131, 16, 2.4, 7, 1, TAIL_LAMP)),
  ],
}

/** Without its canopy, which would hide that one person steers and two sit behind. */
export const tukTuk: Vehicle = {
  length: 104,
  width: 51,
  top: [
    slab(0, 20, 6, 2.4, DARK),
    both(rect(84, 21.5, 22, 8, 2, DARK), rod('24,14 20,23', 1.4, DARK), oval(19.6, 23, 2.8, 5, STEEL)),
    shape(aboutX('5,6,4 15,8,3 20,18,5 34,20.5,3 104,20.5,4')),
    oval(9, 0, 5, 8, HEAD_LAMP),
    shape(aboutX('22,16,2 29,17.5,1 27,6,s'), GLASS),
    slab(32, 98, 35, 3, DARK),
    handlebar(35, 26, 3),
    seat(50, 0, 17),
    both(seat(82, 8.2, 15.6)),
    both(rect(102, 14, 3, 7, 1, TAIL_LAMP)),
  ],
}

/**
 * Three ovals about one centre, the largest first, or it would hide the rest. A wheel 25 across
 * gets a rim of 18 and a hub of 7.5. A width smaller than the height shows a wheel that is turned
 * away.
 */
const tyre = (x: number, y: number, width: number, height: number) => [
  oval(x, y, width, height, DARK),
  oval(x, y, width * 0.72, height * 0.72),
  oval(x, y, width * 0.3, height * 0.3, STEEL),
]

/** The fork is turned, so that both grips show. */
export const motorcycleDown = flippedX([
  tyre(70.5, 12.5, 25, 25),
  tyre(10, 13, 16, 25),
  rod('50,13 70.5,12.5', 3, STEEL),
  engine,
  rod('35,21 30,16,4 33,6,4 58,6.5,9 82,12.5', 3, STEEL),
  [-3, 3].map((x) => rod(`${11 + x},13 ${25 + x},36`, 2, STEEL)),
  tankAndSeat,
  oval(19, 33, 8, 8, HEAD_LAMP),
  rod('14,26 20,35,4 27,38,4 38,44', 1.6, STEEL),
  rod('34,42 40,45', 2.6, DARK),
  rod('11,22 15,27.6', 2.6, DARK),
  box(84, 30, 87, 33.6, 0.8, TAIL_LAMP),
])

/**
 * Drawn with the front at the left and mirrored as a whole at the end, so its numbers are those
 * before the flip. The wheels have a radius of 4.6 and their centres at 4.6, which rests them on y
 * 0. The handlebar slopes, and the dark grips go over its two ends.
 */
export const kickScooterDown = flippedX([
  [5, 39].map((x) => [circle(x, 4.6, 4.6, DARK), circle(x, 4.6, 1.6, STEEL)]),
  rod('6,5 10,39', 2.4),
  rod('6,6 11,7,2 37,7', 3.4),
  rod('3,40.6 18,38.4', 1.6, STEEL),
  rod('1.6,40.8 5.6,40.2', 2.8, DARK),
  rod('15.4,38.8 19.4,38.2', 2.8, DARK),
])
