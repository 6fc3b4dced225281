/** What police, ambulances and fire departments drive. */
import {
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
  line,
  merged,
  moved,
  pair,
  planks,
  rect,
  rod,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  TAIL_LAMP,
  turned,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { letters } from '../letters'
import { WATER } from '../water'
import { cabOver, flatFront, hatch, TYRE, tailLamps, vanCab } from './cabs'
import { car, seat } from './car'
import { FULL_SIZE, LARGE, PICKUP } from './cars'
import { truck } from './trucks'
import * as truckViews from './truckViews'
import { AMBER, BLUE_LAMP, lightBar, tyres, type Vehicle } from './vehicle'

/**
 * The steel bar is drawn first and the two lamps cover its ends, which leaves 10 of steel showing
 * in the middle, from -5 to 5. Without `y2` the bar is 5 high: roofLights(72) reaches 77, the same
 * as the lamp in the side view of `policeSuv`. The lower car passes both heights.
 */
const roofLights = (y1: number, y2 = y1 + 5) => [
  box(-25, y1, 25, y2, 1.5, STEEL),
  box(5, y1, 25, y2, 1.5, TAIL_LAMP),
  box(-25, y1, -5, y2, 1.5, BLUE_LAMP),
]

/**
 * For plans. Both pieces start just ahead of x = 0, so the bar stands out in front of the nose
 * without counting in the car's length. The crossbar comes last and covers the front ends of the
 * two uprights.
 */
const bullBar = [both(box(-0.5, 9, 6, 12, 0, DARK)), slab(-0.7, 2.3, 34, 1, DARK)]

/**
 * The word is set at x = -102 and then flipped, which brings it to 102 along the car; the minus
 * sign and the flip belong together. `roof` follows the spread so that it replaces whatever `car`
 * returned, and it starts at 110, just behind the lamp that ends at 109 in the side view. `as
 * const` keeps it a tuple of three numbers, as no type is declared here.
 */
export const police = {
  ...car({
    ...LARGE,
    extras: {
      top: [lightBar(104, 50), bullBar],
      side: [box(99, 58.6, 109, 62.5, 1.5, TAIL_LAMP), flippedX(letters('POLICE', -102, 22.5, 8))],
      end: roofLights(58.6, 62.5),
    },
  }),
  roof: [110, 142, 46] as const,
}

/**
 * For front views, centred on x = 0. The three crossbars span the full 40 and come last, over the
 * uprights; the highest ends at 45, just below the uprights' 46.
 */
const pushBar = [pair(box(10, 14, 14, 46, 1, DARK)), [18, 30, 42].map((y) => box(-20, y, 20, y + 3, 1, DARK))]

/**
 * The 72 in `heights` returns in the side lamp and in `roofLights`, which both stand on the roof,
 * so the three must change together. In the side view the push bar is seen edge on and reaches 2
 * ahead of the nose.
 */
export const policeSuv = {
  ...car({
    ...FULL_SIZE,
    heights: [72, 47],
    extras: {
      top: [lightBar(100, 54), bullBar],
      side: [
        box(95, 72, 106, 77, 1.5, TAIL_LAMP),
        box(-2, 16, 2, 44, 1, DARK),
        flippedX(letters('POLICE', -115, 32, 9)),
      ],
      end: roofLights(72),
      front: pushBar,
      rear: [flippedX(letters('POLICE', 0, 27, 6))],
    },
  }),
  roof: [108, 190, 52] as const,
}

/**
 * Built like `policeSuv`, but the lamps stand at 76, and the roof stretch begins at 102, behind
 * the lamp's end at 100.
 */
export const policePickup = {
  ...car({
    ...PICKUP,
    heights: [76, 50],
    extras: {
      top: [lightBar(94, 54), bullBar],
      side: [
        box(89, 76, 100, 81, 1.5, TAIL_LAMP),
        box(-2, 16, 2, 44, 1, DARK),
        flippedX(letters('POLICE', -111, 34, 9)),
      ],
      end: roofLights(76),
      front: pushBar,
    },
  }),
  roof: [102, 144, 52] as const,
}

/**
 * The order runs from the ground up: the tyres go first so that the cab and the box hide their
 * inner parts, and the lamps and the star come last. `openAmbulance` draws this whole `top` over
 * its doors, so a change here shows there too.
 */
export const ambulance: Vehicle = {
  length: 270,
  width: 96,
  top: [
    tyres([194], 96, 30),
    vanCab(100),
    lightBar(80, 56),
    slab(258, 270, 84, 2, STEEL),
    slab(96, 263, 96, 5),
    slab(102, 257, 84, 3, DETAIL),
    [100, 259].map((x) => both(rect(x, 37, 7, 17, 1.5, TAIL_LAMP))),
    truckViews.star(214, 28),
  ],
  roof: [106, 184, 80],
  views: truckViews.ambulance,
}

/** Both rear doors stand wide open, and one looks in. */
export const openAmbulance: Vehicle = {
  ...ambulance,
  views: undefined,
  length: 298,
  top: [
    both(moved(turned([box(0, -9, 44, 0, 1), box(4, -9, 40, -5, 0, TAIL_LAMP)], 40), 262, 47)),
    ambulance.top,
    slab(245, 264, 84, 1, DARK),
  ],
}

/**
 * The number of rungs follows the length, about one for each 14: from 192 to 364 that is round(172
 * / 14) = 12. The rails are centred on the edges and 3 wide, so a ladder of width 17 takes up 20.
 * They come after the rungs to cover their ends.
 */
export const ladder = (from: number, to: number, width: number) => [
  merged(spread(from + 6, to - 6, Math.round((to - from) / 14), (x) => rect(x, 0, 2, width, 0, STEEL))),
  both(box(from, width / 2 - 1.5, to, width / 2 + 1.5, 1, STEEL)),
]

/**
 * The cab keeps its place whatever the length; only the body behind 184 stretches, ending 12
 * before the rear. `load` is placed in the coordinates of the whole truck, not of the body.
 */
function fireEngine(length: number, rearAxles: number[], load: Drawing): Vehicle {
  // The cab is drawn from its own zero and shifted by 18 to leave room for the front bumper, which
  // puts the light bar at 36 + 18 = 54. `load` comes last and so covers anything it overlaps.
  const top = [
    tyres(rearAxles, 98, TYRE, 12),
    slab(0, 24, 96, 6, STEEL),
    slab(140, length, 92, 2, STEEL),
    moved([cabOver(128, 66, 98), lightBar(36, 72)], 18),
    slab(184, length - 12, 98, 2),
    both([158, 172].map((x) => circle(x, 38, 4, DARK))),
    tailLamps(length - 12, 98),
    load,
  ]
  // The roof stretch is the same for every length because the cab does not move. A load that lies
  // over the cab has to unset it, as `ladderTruck` does.
  return { length, width: 98, top, roof: [62, 140, 80] }
}

/**
 * The planks are shifted to y = -13.5, the middle of the steel bed between -41 and 14. The ladder
 * lies beside it: at 32 its rails run from 22 to 42, clear of the bed and inside the half width of
 * 49.
 */
export const fireTruck = fireEngine(
  384,
  [274],
  [
    box(194, -41, 364, 14, 2, STEEL),
    moved(planks(198, 360, 7, 44), 0, -13.5),
    moved(ladder(192, 364, 17), 0, 32),
    circle(164, 0, 9, DETAIL),
    slab(140, 166, 5, 2, DARK),
  ],
)

/**
 * The ladder starts at 64 and so hides the cab roof between 62 and 140, which is why `roof` is set
 * to undefined after the spread.
 */
export const ladderTruck = {
  ...fireEngine(
    480,
    [322, 376],
    [circle(404, 0, 38, STEEL), slab(70, 436, 30, 0, DETAIL), ladder(64, 440, 34)],
  ),
  roof: undefined,
}

/**
 * The cabin without its roof. The dark floor lies inside the slab of the body and leaves a wall of
 * 6 along the sides and 4 at the rear; what follows stands on that floor, so it must come later.
 */
export const ambulanceInside: Vehicle = {
  length: 276,
  width: 96,
  top: [
    tyres([194], 96, 30),
    vanCab(100),
    slab(62, 98, 62, 4, DARK),
    both(seat(76, 16)),
    slab(96, 270, 96, 5),
    slab(102, 266, 84, 2, DARK),
    box(112, 26, 258, 41, 1, STEEL),
    box(150, -41, 250, -24, 3, STEEL),
    seat(114, 0),
    box(140, -12, 222, 12, 5, WHITE),
    box(144, -8, 160, 8, 4, STEEL),
    both(segment(178, 12, 178, -12), segment(200, 12, 200, -12)),
    slab(270, 276, 84, 1, STEEL),
  ],
}

/** Lit lamps in the form of an arrow to the right of the road. */
const arrowBoard = (x: number) => [
  rect(x, 0, 34, 74, 3, DARK),
  merged(
    spread(-26, 26, 6, (y) => circle(x, y, 3.4, AMBER)),
    [1, 2].map((i) => [-1, 1].map((s) => circle(x + s * i * 6.5, -26 + i * 8, 3.4, AMBER))),
  ),
]

/**
 * `length` follows the spread and replaces the pickup's own.
 */
export const patrolTruck = car({
  ...PICKUP,
  length: 240,
  extras: { top: [rect(104, 0, 12, 58, 3, AMBER), arrowBoard(194)] },
})

/**
 * The dark steps at the sides reach y = 48 and the hull only 42, so a strip of 6 stays visible
 * once the hull is drawn over them. That strip also gives the width of 96.
 */
export const armoredRescue: Vehicle = {
  length: 240,
  width: 96,
  top: [
    both(box(84, 36, 214, 48, 1, DARK)),
    tyres([42, 192], 88, 42, 13),
    shape(aboutX('0,26,2 10,38,3 66,40 78,42 232,42,3 240,36,2')),
    line('66,40 58,26 58,-26 66,-40'),
    both(segment(10, 30, 58, 26), shape('64,4 64,26 78,30 78,4', GLASS)),
    slab(78, 232, 58, 3, DETAIL),
    both(segment(78, 29, 72, 40), segment(232, 29, 238, 36)),
    both([112, 150, 188].map((x) => box(x - 8, 32, x + 8, 38, 1, GLASS))),
    circle(150, 0, 20, DARK),
    circle(150, 0, 14, STEEL),
    rect(92, 0, 8, 46, 2, TAIL_LAMP),
  ],
}

/**
 * `width` counts the body alone: the parts at the sides reach y = 84 and y = -92. The steel one is
 * drawn before the body, which covers its inner edge, while the blue one comes after it and laps 5
 * over the side.
 */
export const commandPost: Vehicle = {
  length: 480,
  width: 102,
  top: [
    tyres([80, 370], 102, TYRE, 12),
    box(180, 46, 330, 84, 2),
    box(186, 46, 324, 78, 1, STEEL),
    flatFront(480, 102, 6),
    box(130, -92, 360, -46, 2, filled('#2F5597')),
    lightBar(40, 70),
    circle(410, 0, 42, DARK),
    circle(410, 0, 35, WHITE),
    rod('410,0 440,16', 5, DARK),
    circle(410, 0, 7, DARK),
    [110, 250].map((x) => hatch(x, 26)),
    tailLamps(479, 100),
  ],
}

/**
 * The arms begin at y = 44, inside the body's half width of 49, so the body has to be drawn over
 * them afterwards.
 */
const outrigger = (x: number) => both(box(x - 6, 44, x + 6, 96, 0, STEEL), rect(x, 100, 26, 26, 2, DARK))

/**
 * The turntable's centre lies at zero because the whole group is turned about that point before it
 * is moved into place.
 */
const raised = [
  circle(0, 0, 38, DARK),
  slab(-40, 350, 40),
  ladder(-34, 346, 30),
  rect(-40, 0, 24, 48, 3, DARK),
]

/**
 * `fireEngine` draws the load after its body, so the load repeats the body slab, from 184 to 480 -
 * 12 = 468, to hide the inner ends of the outriggers. The ladder is turned first and moved to 404
 * second; the other way round it would swing about the nose.
 */
export const ladderRaised: Vehicle = {
  ...fireEngine(
    480,
    [322, 376],
    [outrigger(190), outrigger(440), slab(184, 468, 98, 2), moved(turned(raised, 132), 404)],
  ),
  roof: undefined,
}

/**
 * The body ends at 344 with the tail lamps, and the dark piece behind it fills the length up to
 * 360.
 */
export const waterTender = truck(
  360,
  [236, 288],
  [
    rect(96, 0, 10, 64, 3, TAIL_LAMP),
    slab(118, 344, 96, 3, STEEL),
    shape(aboutX('124,24,s 130,44,26 326,44,26 332,24,s')),
    slab(140, 316, 40, 14, WATER),
    [180, 276].map((x) => circle(x, 0, 11, DARK)),
    slab(332, 360, 30, 2, DARK),
    tailLamps(344, 98),
  ],
)

/**
 * The reel is three outlines on one centre, 28, 20 and 12 wide. They go from large to small, as a
 * larger one drawn later would hide the others.
 */
export const brushTruck = car({
  ...PICKUP,
  length: 250,
  width: 84,
  wheelbase: 155,
  extras: {
    top: [
      lightBar(100, 56),
      slab(162, 206, 64, 4, WATER),
      circle(184, 0, 7, DARK),
      rect(227, 0, 26, 44, 2, STEEL),
      [14, 10, 6].map((r) => rect(227, 0, 2 * r, 36, 2, TAIL_LAMP)),
    ],
  },
})

/**
 * Needs no shift, since it forms the nose of `towerLadder`.
 */
const basket = [slab(0, 60, 84, 3, DARK), slab(8, 52, 68, 1, WHITE), both(segment(8, 12, 52, 12))]

/**
 * Only its `top` is used. The length of 480 and the shift of 90 below add up to the 570 of
 * `towerLadder`.
 */
const platform = fireEngine(480, [322, 376], [circle(404, 0, 38, STEEL)])
/**
 * The turntable ends up at 404 + 90 = 494, under the rear part of the ladder. The basket comes
 * last and covers the ladder's first 2.
 */
export const towerLadder: Vehicle = {
  length: 570,
  width: 98,
  top: [moved(platform.top, 90), ladder(58, 530, 36), basket],
}

/**
 * The truck without its front winch; `heavyRescue` shifts this drawing as a whole.
 */
const rescue = truck(
  406,
  [286, 338],
  [
    lightBar(94, 66),
    slab(112, 402, 98, 3),
    both(
      box(118, 36, 396, 46, 1, STEEL),
      spread(156, 358, 6, (x) => segment(x, 36, x, 46)),
    ),
    slab(146, 322, 9, 2, DARK),
    rect(330, 0, 28, 60, 2, DARK),
    merged(spread(-21, 21, 4, (y) => rect(330, y, 18, 10, 2, HEAD_LAMP))),
    tailLamps(402, 98),
  ],
)

/**
 * Moving the truck back by 14 makes room for the bumper and gives 406 + 14 = 420. The bumper ends
 * at 16, so it overlaps the truck by 2 and leaves no gap.
 */
export const heavyRescue: Vehicle = {
  ...rescue,
  length: 420,
  top: [moved(rescue.top, 14), slab(0, 16, 62, 2, DARK), slab(4, 13, 34, 2, TAIL_LAMP)],
}
