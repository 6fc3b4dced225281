/** What signs of several countries show, for a plate some 24 in wide. */
import {
  around,
  arrow,
  BLACK,
  band,
  blob,
  box,
  boxOf,
  centred,
  circle,
  type Drawing,
  flat,
  merged,
  moved,
  pair,
  rect,
  rod,
  type Style,
  scaled,
  shape,
  turned,
  WHITE,
} from '../../figures'
import { joined } from '../../parts/joined'
import { person, walker } from '../../parts/pictograms'
import { RED, YELLOW } from '../../parts/plates'

/** 44 long, leaping to the left. */
export const leapingDeer = centred([
  blob(
    '-21,25,0.6 -15,29.6 -11,28 -8,22 2,20 13,19 16,21,0 15.6,14 12,9.6 2,11 -9,11.6 -13,17 -15,24',
    BLACK,
  ),
  rod('-9,14 -18,14.4,1 -16,8', 2, BLACK),
  rod('11,14 14,7,2 22,0', 2.4, BLACK),
  rod('9,13 10,5.6,2 17,-1.4', 2, BLACK),
  rod('-14,28 -12,34,3 -7,37', 1.2, BLACK),
  rod('-12.6,32.6 -15,37.6', 1.1, BLACK),
  rod('-10.4,35 -11,39.4', 1.1, BLACK),
  rod('-13,28 -8.4,30', 1.8, BLACK),
])

/** From behind, 24 wide. */
export const carFromBehind = (style: Style) =>
  centred([
    merged(
      shape('-12,4,1 -12,12,2 -9.6,13 -7.4,20,2 7.4,20,2 9.6,13 12,12,2 12,4,1', style),
      shape('-7.4,13 -6,18 6,18 7.4,13'),
    ),
    box(-11, 0, -6.6, 4.4, 1, style),
    box(6.6, 0, 11, 4.4, 1, style),
  ])

/** As large as it can be in that room about the point. */
export function fitted(mark: Drawing, width: number, height: number, x = 0, y = 0) {
  // Only the differences of these count, so the mark may be drawn anywhere.
  const { left, right, bottom, top } = boxOf(mark)
  // The smaller ratio wins, so the mark fits both ways and keeps its proportions; a small one is
  // enlarged. A mark of 40 by 20 in a room of 26 by 21 gives 0.65 and 1.05, and comes out 26 by
  // 13. With no height at all the second ratio is Infinity and the width decides.
  return centred(scaled(mark, Math.min(width / (right - left), height / (top - bottom))), x, y)
}

/**
 * Left turns are made by mirroring this one.
 */
export const rightTurn = centred(arrow('0,0 0,10,4 11,10', 2.6, 7, BLACK, 5), 0.4, 0)
/**
 * Goes up on the right and comes down on the left. The style is a parameter since it is black
 * where the turn is forbidden and white on the blue disc.
 */
export const uTurn = (style: Style) =>
  centred(arrow('7,0 7,13,3.5 0,13,3.5 0,0.6', 2.4, 6.4, style, 4.6), -0.6, 0)
/**
 * Bends to the right; Curve Left mirrors it.
 */
export const bend = centred(arrow('0,0 0,11,9 9,21', 3.6, 9.6, BLACK, 7))
/**
 * Swings to the left first, from x = 3 to x = -4.
 */
export const doubleBend = arrow('3,-13 3,-6,5 -4,0,5 -4,4,3 -4,14', 3.4, 9, BLACK, 7)
/** Counter-clockwise. */
export const circulation = (style: Style) =>
  around(3, arrow('-5.4,-6 0,-10.4,7 7.6,-3.4', 2.2, 5.6, style, 4))
/** As those see it who drive on the right. */
export const oncoming = around(2, arrow('5,-10 5,10', 3, 9.6, BLACK, 9))
/**
 * The side road starts at x = 1, inside the main one that ends at 2.2, so no gap shows between
 * them.
 */
export const sideRoad = [rect(0, 0, 4.4, 24, 0, BLACK), rect(6, 0, 10, 3, 0, BLACK)]
/**
 * Bar and stem are both 4.4 thick, like the main road of sideRoad.
 */
export const tJunction = shape('-9.6,7.6 9.6,7.6 9.6,3.2 2.2,3.2 2.2,-12 -2.2,-12 -2.2,3.2 -9.6,3.2', BLACK)

/**
 * Points right. Its arms measure 6 across at any height, from -6 to 0 at the ends and from 0.6 to
 * 6.6 in the middle.
 */
export const chevron = (style: Style) => shape('-6,9 0,9 6.6,0 0,-9 -6,-9 0.6,0', style)

/**
 * Red is on top at 6.8, then yellow at 0 and green at -6.8. Each lamp has its own colour, as the
 * housing is black.
 */
export const lights = [
  rect(0, 0, 8.4, 22, 1.6, BLACK),
  [RED, YELLOW, '#1E9E4A'].map((colour, i) => circle(0, 6.8 - 6.8 * i, 2.8, flat(colour))),
]
/**
 * The car is tilted about its own centre and only then lifted clear of the tracks.
 */
export const skidding = [
  moved(turned(scaled(carFromBehind(BLACK), 0.55), -8), 0, 5),
  [-4, 3.6].map((x) => band(`${x},-1.6 ${x - 3},-4,1.4 ${x + 3},-7,1.4 ${x - 1},-10`, 1.2, BLACK)),
]
/**
 * The smaller walker goes on the left and is set lower than the larger one.
 */
export const children = [
  moved(scaled(walker(BLACK), 0.56), 4.6, -3.6),
  moved(scaled(walker(BLACK), 0.44), -7.4, -6),
]

/** Digs at a heap. */
export const worker = [
  person(
    BLACK,
    [
      [52, 62],
      [20, 60],
    ],
    [
      [-24, -14],
      [34, -8],
    ],
    { lean: 34 },
  ),
  rod('4,21 27,6', 1.8, BLACK),
  shape('18,0 25,10,4 31,11,4 40,0', BLACK),
]

/** From the left. */
export const steamEngine = [
  joined(
    shape('-20,6 -20,19 8,19 8,26 6,28 21,28 19,26 19,6', BLACK),
    shape('-16,18 -17.4,26 -11.4,26 -12.6,18', BLACK),
    circle(-2, 19, 3.4, BLACK),
    shape('-20,9 -25,1 -18,4', BLACK),
  ),
  rect(13.6, 21.6, 6, 5, 0, WHITE),
  [-13, -2].map((x) => merged(circle(x, 3.6, 4.6, BLACK), circle(x, 3.6, 1.6))),
  merged(circle(12, 5, 6, BLACK), circle(12, 5, 2)),
]

/**
 * Three pales are given and three mirrored. Starting at 3 keeps the middle gap equal to the
 * others, 6 from centre to centre.
 */
export const fence = [
  pair([3, 9, 15].map((x) => shape(`${x - 1.7},0 ${x - 1.7},17 ${x},20 ${x + 1.7},17 ${x + 1.7},0`, BLACK))),
  [5.4, 13].map((y) => rect(0, y, 40, 2.6, 0, BLACK)),
]
