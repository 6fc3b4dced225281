/** What is ridden, and machines of farms and building sites. */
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
  HEAD_LAMP,
  merged,
  oval,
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
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import { seat, steeringWheel } from './car'
import * as views from './smallViews'
import type { Vehicle, Views } from './vehicle'

/**
 * `x` is the middle of the bar, and `sweep` is how far the grips lie behind it. Its place in a
 * list matters: later parts cover it, as the headlamp does on `scooter`.
 */
export const handlebar = (x: number, width: number, sweep = 5) => {
  // The grips end 0.3 inside half of `width`: 33 gives 16.2.
  const h = width / 2 - 0.3
  // The bar is one path from side to side, so its second half is written out with the opposite
  // sign: `1 - h` is -(h - 1), or -15.2 for a width of 33. The grips are mirrored instead. They
  // start 5 further in, at 0.6 of the sweep, and so follow the bend of the bar.
  return [
    rod(`${x + sweep},${h - 1} ${x},5,6 ${x},-5,6 ${x + sweep},${1 - h}`, 1.4, STEEL),
    both(rod(`${x + sweep * 0.6},${h - 5} ${x + sweep},${h}`, 2, DARK)),
  ]
}

/** The front half of a motorcycle, with its saddle. */
const forecarriage = [
  slab(0, 25, 4.8, 2.4, DARK),
  slab(5, 22, 6.4, 3),
  both(rod('12.5,4.2 25,4.2', 1.8, STEEL), rod('50,6 50,13', 1.8, DARK)),
  slab(33, 52, 19, 3, STEEL),
  blob(aboutX('27,3 31,8.4 42,8 51,3.4')),
  circle(35, 0, 1.7, STEEL),
  oval(21, 0, 7, 8.5, HEAD_LAMP),
  both(segment(26, 9, 22.5, 13), oval(22, 13.6, 2.4, 4.8, STEEL)),
  handlebar(25.5, 33),
]
/**
 * Starts at 46, ahead of the tank's end at 51, and has to be drawn after `forecarriage` to lap
 * over it.
 */
const saddle = blob(aboutX('46,2.4 52,6.6 60,7 65,5 75,4.6'), DARK)

/**
 * What the front and the rear have in common, with x = 0 in the middle and y = 0 on the ground.
 * The tyre is 25 high like the wheels from the side, and a corner radius of half the tread rounds
 * its ends. `face` comes last because it holds what stands before the tyre, such as the mudguard
 * or the number plate.
 */
const motorcycleEnd = (tread: number, face: Drawing) => [
  box(-9.5, 9, 9.5, 24, 3, STEEL),
  pair(box(8, 11, 13, 13, 1, DARK), segment(9, 41, 12.6, 46), oval(13.4, 47, 5, 3.2, STEEL)),
  shape(aboutY('6,24 9.5,32,5 5,38,4')),
  rod('-15.5,42 -5,40,5 5,40,5 15.5,42', 1.4, STEEL),
  pair(rod('11.4,41.2 16.2,42.1', 2, DARK)),
  box(-tread / 2, 0, tread / 2, 25, tread / 2, DARK),
  face,
]

/** Of a motorcycle from the left, as what follows. */
export const engine = [
  shape('31,27 33,9,4 54,8,3 57,27', STEEL),
  merged(spread(19, 25, 4, (y) => segment(35, y, 46, y))),
  circle(47, 13.5, 3.8, DETAIL),
]
/**
 * In the same coordinates as `engine`, so both fit wheels at 12.5 and 70.5 without a shift. The
 * seat is drawn last and covers the joint between the tank and the tail.
 */
export const tankAndSeat = [
  shape('50,25 66,25,8 87,31,1 86,34,1 50,30'),
  blob('27,29,0 27,37 38,39 50,31,0 48,26,0'),
  blob('48,31.5,0 56,29.6 64,33.4 76,35.6 77,32,0 58,26 49,28,0', DARK),
]

/**
 * All four views share the measures of the plan: wheels of radius 12.5 at 12.5 and 70.5 touch both
 * the ground and the front end. The order in each list is that of depth. From below it is the
 * reverse of the plan, so the handlebar goes first and the tyres last, as they are nearest to the
 * eye.
 */
const motorcycleViews: Views = {
  side: [
    [12.5, 70.5].map((x) => [
      circle(x, 12.5, 12.5, DARK),
      circle(x, 12.5, 9, DETAIL),
      circle(x, 12.5, 4.6, STEEL),
    ]),
    rod('50,13 70.5,12.5', 3, STEEL),
    rod('69,14 62,27', 2.2, STEEL),
    engine,
    rod('35,21 30,16,4 33,6,4 58,6.5,9 64,8', 1.8, STEEL),
    rod('60,7.5 82,12.5', 4, STEEL),
    blob('3,22.5,0 9,28 19,27.6 25,19,0 23.4,18.6,0 18,25.6 10,26', DETAIL),
    rod('12.5,12.5 25,39', 2.2, STEEL),
    tankAndSeat,
    blob('17,30.5,0 17,37.5,0 24,36.4 24,31.6', HEAD_LAMP),
    box(84, 30, 87, 33.6, 0.8, TAIL_LAMP),
    segment(26, 41, 24, 46),
    oval(23.6, 47, 2, 3.2, STEEL),
    rod('24.6,39 26,41.4,2 32,42', 1.8, DARK),
  ],
  front: motorcycleEnd(4.8, [
    pair(rod('4.4,11 4.4,39', 2, STEEL)),
    box(-3.2, 21, 3.2, 27.4, 2.6),
    circle(0, 34, 4, HEAD_LAMP),
  ]),
  rear: motorcycleEnd(7, [
    pair(circle(8.4, 12.5, 2.4, STEEL)),
    box(-6, 31, 6, 36, 2.4, DARK),
    box(-5.4, 23, 5.4, 33, 2),
    box(-4, 29.4, 4, 32.4, 1, TAIL_LAMP),
    box(-3.5, 22, 3.5, 27, 0.4, STEEL),
  ]),
  bottom: [
    handlebar(25.5, 33),
    blob(aboutX('27,3 31,8.4 42,8 51,3.4')),
    slab(50, 87, 12, 4),
    slab(5, 22, 6.4, 3),
    both(rod('12.5,4.2 27,4.2', 1.8, STEEL), rod('50,6 50,13', 1.8, DARK), rod('50,5 71,5', 2, STEEL)),
    slab(32, 54, 16, 3, STEEL),
    both(rod('30,3 52,3,6 60,9,6 64,9', 1.8, STEEL), rod('60,9 82,9.4', 4, STEEL)),
    slab(0, 25, 4.8, 2.4, DARK),
    slab(58, 83, 7, 3.4, DARK),
  ],
}

/**
 * No rear tyre is drawn, as the tail, up to 14 wide, would hide the tyre of 7 that the view from
 * below shows between 58 and 83. The exhausts come first, so that only their outer edges stand
 * out.
 */
export const motorcycle: Vehicle = {
  length: 87,
  width: 33,
  top: [
    both(rod('54,8.4 82,9.4', 4, STEEL)),
    blob(aboutX('50,6.5,0 74,7 87,3.4')),
    slab(83.4, 86.6, 6, 1.2, TAIL_LAMP),
    forecarriage,
    saddle,
  ],
  views: motorcycleViews,
}

/**
 * Shares its front half and saddle with `motorcycle`, so a change to those parts alters both. The
 * mudguards reach y = 27.5, half of the width of 55, and cover the rear tyres except for the first
 * 5, from 62 to 67.
 */
export const trike: Vehicle = {
  length: 105,
  width: 55,
  top: [
    both(box(62, 18, 92, 26.5, 3, DARK)),
    slab(60, 105, 36, 7),
    both(box(67, 16, 100, 27.5, 5), box(96, 18.5, 99.4, 25, 1, TAIL_LAMP)),
    slab(84, 101, 26, 4, DETAIL),
    forecarriage,
    saddle,
    slab(74, 80, 17, 3, DARK),
  ],
}

/**
 * The floor runs from 20 to 42 and is drawn before the shield, which ends at 24, and the rear
 * body, which starts at 36. Both lap over it, and the 12 between them stay open for the feet.
 */
export const scooter: Vehicle = {
  length: 72,
  width: 28,
  top: [
    slab(0, 18, 4.4, 2.2, DARK),
    slab(3, 18, 7.4, 3.6),
    slab(20, 42, 16, 3, STEEL),
    planks(26, 37, 4, 10),
    blob(aboutX('13,4 18,10.5 24,10 23,3')),
    blob(aboutX('36,4 46,10 62,10.6 72,4')),
    blob(aboutX('37.6,3 44,6.6 60,6.4 65,3.4'), DARK),
    slab(68, 71.6, 6, 1.2, TAIL_LAMP),
    handlebar(20.5, 28, 3),
    oval(19, 0, 6.4, 8, HEAD_LAMP),
  ],
}

/**
 * Two wheels of 27, at 0 and 42, make up the length of 69. The cranks are one path with a step in
 * it, and the pedals are written out rather than mirrored, because they point opposite ways: one
 * at 32, 7 and the other at 45, -7, each 6.5 from the axle at 38.5.
 */
export const bicycle: Vehicle = {
  length: 69,
  width: 24,
  top: [
    [0, 42].map((x) => slab(x, x + 27, 2, 1, DARK)),
    both(rod('46,0.6 55.5,2.8', 1, STEEL)),
    slab(19, 48, 2.2, 1, DETAIL),
    rod('32,6 32,3.4,1 38.5,3.4,1 38.5,-3.4,1 45,-3.4,1 45,-6', 1, STEEL),
    rect(32, 7, 3.6, 4, 0.6, DARK),
    rect(45, -7, 3.6, 4, 0.6, DARK),
    blob(aboutX('40,0.8 46,1.6 49,4 52,2.6'), DETAIL),
    handlebar(18.5, 24, 2),
  ],
  views: views.bicycle,
}

/**
 * The height of the hub equals the radius, so the wheel rests on y = 0, and the two circles leave
 * a rim of 1.5. `bicycleDown` hands this function straight to `map`, which also passes an index: a
 * second parameter added here would receive it.
 */
const spokedWheel = (x: number) => [
  merged(circle(x, 13.5, 13.5, DARK), circle(x, 13.5, 12)),
  circle(x, 13.5, 1.2, STEEL),
]

/** As it lies on the road. */
export const bicycleDown: Drawing = [
  [13.5, 55.5].map(spokedWheel),
  [
    '55.5,13.5 49,33',
    '51,27 31,11.5',
    '50,31 25.5,29',
    '31,11.5 24,34',
    '13.5,13.5 31,11.5',
    '13.5,13.5 25.5,29',
  ].map((tube) => rod(tube, 1.7)),
  circle(31, 11.5, 3.6, STEEL),
  rod('31,11.5 35,6', 1, STEEL),
  rect(35, 6, 4, 1.4, 0.5, DARK),
  blob('18.5,36.4 24,36.6 30.5,35.6 24,33.6 19,34', DARK),
  rod('49,33 48,37.5,2 53,38.4', 1.5, DARK),
]

/**
 * The deck is drawn after the wheels and covers the first 2 of the rear one, which starts at 36.
 * With a sweep of only 0.6 the handlebar is almost straight.
 */
export const kickScooter: Vehicle = {
  length: 45,
  width: 19,
  top: [
    [0, 36].map((x) => slab(x, x + 9, 2.4, 1.2, DARK)),
    slab(6, 16, 2.4, 1, STEEL),
    slab(13, 38, 7, 2.4),
    slab(16, 35, 4, 1.5, DARK),
    handlebar(7.5, 19, 0.6),
  ],
}

/** A tyre with lugs, from above. */
export const lugged = (x: number, y: number, diameter: number, tread: number) => [
  rect(x, y, diameter, tread, tread / 3.5, DARK),
  merged(
    spread(x - diameter * 0.34, x + diameter * 0.34, Math.round(diameter / 7), (at) =>
      shape(
        `${at + 1.4},${y + tread * 0.4} ${at - 1.8},${y} ${at + 1.4},${y - tread * 0.4} ${at - 0.4},${y}`,
        { ...STEEL, line: 'hair' },
      ),
    ),
  ),
]

/**
 * The bars stay 1 inside each end and take 0.6 of the width: a rack 22 wide has bars of 13.2.
 */
const rack = (from: number, to: number, width: number) => [
  slab(from, to, width, 3, STEEL),
  planks(from + 1, to - 1, 4, width * 0.6),
]

/**
 * The tyres reach 18.5 + 5 = 23.5 from the middle, half of the width. The body is drawn over them
 * and its mudguards reach 21, so 2.5 of each tyre stays visible at the side. Between 34 and 48 the
 * outline narrows to 9, where the steel slab beneath it shows.
 */
export const quad: Vehicle = {
  length: 83,
  width: 47,
  top: [
    both([14, 66].map((x) => lugged(x, 18.5, 25, 10))),
    slab(28, 54, 40, 2, STEEL),
    shape(aboutX('0,11,4 9,14,3 12,21,3 30,21,4 34,9,4 48,9,4 52,21,4 70,21,3 73,14,3 83,13,4')),
    both(rect(3, 7, 3, 6, 1, HEAD_LAMP), rect(80.6, 7, 2.6, 6, 1, TAIL_LAMP)),
    rack(7, 21, 22),
    rack(65, 78, 22),
    blob(aboutX('36,3 42,6 58,7.4 64,4'), DARK),
    handlebar(27, 32),
  ],
}

/**
 * The tyres reach 26 + 5 = 31, half of the width. The cabin is built up from the floor: the dark
 * slab leaves an edge around the lighter one, and the seats come after both. The steering wheel
 * shares y = 12 with one of the mirrored seats and is not mirrored itself.
 */
export const sideBySide: Vehicle = {
  length: 116,
  width: 62,
  top: [
    both([15, 98].map((x) => lugged(x, 26, 28, 10))),
    shape(aboutX('0,15,5 10,20,3 14,27,3 32,29,4 82,29,3 90,27,2 92,22 116,22,3')),
    both(rect(4, 10, 3.4, 8, 1, HEAD_LAMP), rect(113.6, 15, 2.6, 8, 1, TAIL_LAMP), segment(9, 8, 30, 13)),
    slab(34, 80, 52, 3, DARK),
    slab(37, 77.5, 47, 2, DETAIL),
    both(seat(60, 12)),
    steeringWheel(44, 12),
    rack(85, 110, 36),
  ],
}

/**
 * The roof hides the cabin between 23 and 76, so no seats are drawn. The two round shapes behind
 * it start at 77.6 and stay clear of it.
 */
export const golfCart: Vehicle = {
  length: 94,
  width: 47,
  top: [
    both([12, 77].map((x) => rect(x, 21, 18, 8, 2.5, DARK))),
    shape(aboutX('0,12,s 3,23.5,10 94,23.5,5')),
    both(rect(5, 12, 3, 8, 1.4, HEAD_LAMP), rect(91.6, 16, 2.4, 7, 1, TAIL_LAMP)),
    shape(aboutX('16,20,2 25,19'), GLASS),
    both(circle(83, 7, 5.4, DARK)),
    slab(23, 76, 42, 5),
    planks(30, 69, 3, 22),
  ],
}

/**
 * The skis reach y = 24 and set the width of 48. The track is drawn before the steel tunnel that
 * ends at 112, so its last 10 show behind it. The handlebar comes last, over hood and saddle.
 */
export const snowmobile: Vehicle = {
  length: 122,
  width: 48,
  top: [
    both(band('24,21 30,6', 2.4, STEEL), shape('0,21,1 7,24,6 42,24,2 42,18,2 7,18,6', DARK)),
    slab(70, 122, 16, 2, DARK),
    slab(54, 112, 28, 4, STEEL),
    blob(aboutX('10,4 20,14 42,18 60,17,2 63,8,0')),
    both(shape('24,2 26,8 31,10 29,2', HEAD_LAMP)),
    shape(aboutX('33,6,s 43,13,1 47,12,1 41,5,s'), GLASS),
    blob(aboutX('58,4 66,7.6 96,8 104,6'), DARK),
    slab(106, 110, 10, 1, TAIL_LAMP),
    handlebar(50, 30, 4),
  ],
}

/**
 * The roof panel is smaller than the glass, so a rim of glass shows all round: 7 in front, 5
 * behind and 4.5 at each side.
 */
export const glazedCab = (from: number, to: number, width: number) => [
  slab(from, to, width, 7, GLASS),
  slab(from + 7, to - 5, width - 9, 6),
]

/** A tractor whose front axle lies at `x`. */
const tractorBody = (x: number, wheelbase: number, width: number, rear: number) => [
  rect(x, 0, 7, width - 24, 0, DARK),
  both(lugged(x, width / 2 - 9, 44, 14), lugged(x + wheelbase, width / 2 - 9.5, rear, 19)),
  shape(aboutX(`${x - 24},14,9 ${x + wheelbase - 36},18`)),
  both(rect(x - 20, 7, 4, 7, 1.5, HEAD_LAMP)),
  planks(x - 10, x + 30, 3, 14),
  circle(x + wheelbase - 50, -22, 3.4, DARK),
  both(
    box(x + wheelbase - 20, 22, x + wheelbase + 22, width / 2 - 8, 4),
    rect(x + wheelbase + 19, width / 2 - 15, 3, 7, 1, TAIL_LAMP),
  ),
  glazedCab(x + wheelbase - 46, x + wheelbase + 18, 56),
]

/**
 * With the front axle at 38 and a wheelbase of 98 the rear axle lies at 136; both return as the
 * wheel positions in the side view. The cab runs from 90 to 154 and its roof panel from 97 to 149,
 * and `roof` stays 2 inside that at both ends. None of these follow the arguments of
 * `tractorBody`, so they have to be changed along with them.
 */
export const farmTractor: Vehicle = {
  length: 176,
  width: 90,
  top: [
    slab(0, 18, 24, 2, DARK),
    both(band('140,8 175,15', 3, STEEL)),
    slab(140, 176, 4, 1, DARK),
    tractorBody(38, 98, 90, 66),
  ],
  roof: [99, 147, 44],
  views: views.farmTractor,
}

/**
 * The inside leaves a rim of 3, or 4 at the end given by `to`: bucket(0, 30, 92) is open from 3 to
 * 26.
 */
export const bucket = (from: number, to: number, width: number) => [
  slab(from, to, width, 2),
  slab(from + 3, to - 4, width - 6, 1, STEEL),
]

/**
 * The loader arms go first, so that the bucket covers their front ends and the tractor their rear
 * ones. The digging arm comes after the tractor, as it lies above it. Its teeth end at 282, which
 * sets the length. With the front axle at 72 and a wheelbase of 84 the cab's roof panel runs from
 * 117 to 169, and `roof` lies 2 inside it.
 */
export const backhoe: Vehicle = {
  length: 282,
  width: 92,
  top: [
    both(band('22,22 120,22', 6), band('186,14 204,38', 6), rect(205, 39, 13, 13, 2, DARK)),
    bucket(0, 30, 92),
    slab(170, 202, 30, 4, STEEL),
    tractorBody(72, 84, 88, 54),
    slab(190, 262, 12, 3),
    slab(200, 244, 4, 2, DARK),
    bucket(254, 278, 24),
    merged(spread(-9, 9, 4, (y) => shape(`278,${y - 2} 282,${y} 278,${y + 2}`, DARK))),
  ],
  roof: [119, 167, 44],
}

/**
 * The forks point forward from x = 0 and their rear ends disappear under the mast. The guard above
 * the driver is a frame 3 wide between two outlines, drawn after the seat and the wheel because it
 * lies over them.
 */
export const forklift: Vehicle = {
  length: 144,
  width: 48,
  top: [
    both(box(0, 9, 46, 14, 1, STEEL), rect(62, 21, 26, 8, 2, DARK), rect(124, 20.5, 21, 8, 2, DARK)),
    slab(42, 52, 42, 1, DARK),
    shape(aboutX('52,24,3 144,24,16')),
    seat(90, 0),
    steeringWheel(70, 0),
    merged(slab(58, 112, 42, 3, DARK), slab(61, 109, 36, 2)),
    ribs(66, 78, 2, 36),
    slab(117, 129, 32, 5, STEEL),
  ],
}
