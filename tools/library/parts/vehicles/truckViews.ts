/** Trucks from the side, the front and the rear, in the measures of their plans. */
import {
  box,
  circle,
  DARK,
  DETAIL,
  GLASS,
  HEAD_LAMP,
  line,
  merged,
  moved,
  pair,
  planks,
  polar,
  rect,
  ribs,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  TAIL_LAMP,
  times,
  WHITE,
} from '../../figures'
import { aboutY, type Corner } from '../../outline'
import { fuelTanks, TYRE, vanOutline } from './cabs'
import {
  AMBER,
  arch,
  axle,
  BLUE_LAMP,
  driveLine,
  plate,
  rails,
  treads,
  twins,
  tyres,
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
const vanSide = [
  shape(`2,13,2 0,20,3 0,36,6 4,46,8 38,53,10 60,81,16 104,81 104,13 ${arch(36, 30, 13).join(' ')}`),
  shape('50,54,1 90,54,1 90,76,2 65,76,8', GLASS),
  line('46,52 46,38,6 57,30,8 57,17,2 94,17,2 94,78'),
  rect(87, 48, 7, 2, 1, STEEL),
  rect(54, 60, 5, 13, 1.5, STEEL),
  box(1.5, 35, 11, 42, 2, HEAD_LAMP),
  box(0, 16, 17, 24, 2, STEEL),
]

/**
 * Drawn from the centre line, with y up from the ground. The face covers the middle of whatever is
 * listed before it, so `boxVan` and `ambulance` put their wider body first. The tyres come first
 * here, because the body and bumper start at 15 and leave just the foot of each tyre in sight.
 */
const vanFace = [
  treads(77, 30, 9),
  pair(box(36, 57, 52, 59, 0, DARK), box(49, 53, 56, 67, 1.5, STEEL)),
  shape(aboutY('39.5,15,3 39.5,48,10 32,81,8')),
  shape(aboutY('34,54,2 29,76,4'), GLASS),
  box(-21, 27, 21, 44, 3, DARK),
  pair(box(24, 35, 37, 43, 2, HEAD_LAMP)),
  box(-40, 15, 40, 24, 2, STEEL),
  plate(19.5),
]

/**
 * The side and bottom count x from the nose up to 276, the length that trucks.ts gives this van,
 * because `aspectsOf` takes its bounds from that length. The axles at 36 and 194 must match
 * between the two views. In the side view the body starts at 102 and is listed after `vanSide`, so
 * it covers the cab's rear edge at 104.
 */
export const boxVan: Views = {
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

/**
 * The side view alone reads this list. `tractorBottom` and the tractor's top in trucks.ts repeat
 * 256 and 308 as literals, and the arch in `tractorSide` repeats 42, so moving an axle means
 * changing those too.
 */
const TRACTOR_AXLES = [42, 256, 308]

/**
 * Later entries cover earlier ones: the dark frame goes first and the wheels last. The cab's
 * outline runs up from the nose, over the roof and back along the sill, where `arch` supplies the
 * points from rear to front before the path closes at 4,24. The rim of 0.56 leaves more tyre
 * showing than the default of 0.62.
 */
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

/**
 * The upright pipes run from 60 to 156, as in the side and rear views, and stand 4 above the roof
 * at 152. The five grille bars fall at -12, -6, 0, 6 and 12, inside the dark panel, which must
 * precede them.
 */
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

/**
 * Order matters at the axles. `twins` lays a dark bar 6 wide between its tyres, and the steel beam
 * 4 wide has to come after it to be seen. A width of 62 gives a beam reaching 23 from the centre,
 * just short of the inner tyres, which begin at 24.5.
 */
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

/**
 * With no cargo body behind the cab, the tyres are nearer than the cab and follow it in the list.
 * `treads` puts the twins at 37 to 48 and 24.5 to 35.5 from the centre, just where `twins` has
 * them from below. The pipes and the cab outline repeat the numbers of `tractorFront`.
 */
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

/** Without a trailer. */
export const tractor: Views = {
  side: tractorSide,
  front: tractorFront,
  rear: tractorRear,
  bottom: tractorBottom,
}

/** The nose of a truck or school bus: a hood, and a cab from there. */
export const hoodedSide = (hood: number, end: number, axle: number, roof: number) => [
  shape(
    `3,26,2 2,58,10 12,68,14 ${hood},75,4 ${hood + 13},${roof},9 ${end},${roof},4 ${end},26 ${arch(axle, TYRE, 26).join(' ')}`,
  ),
  shape(`${hood + 7},77,1 ${hood + 44},77,1 ${hood + 44},${roof - 6},2 ${hood + 17},${roof - 6},4`, GLASS),
  box(3, 46, 12, 55, 2, HEAD_LAMP),
  box(0, 16, 15, 28, 2, STEEL),
]

/**
 * Goes on top of `hoodedSide` and needs the same hood and roof. For 52 and 106 the door line runs
 * down from 56,75 to 28, back to x 99 and up to 103, which keeps it around the window that ends at
 * 96 and 100. The offsets are fixed, so the cab must reach beyond hood + 47.
 */
const cabDoor = (hood: number, roof: number) => [
  line(`${hood + 4},75 ${hood + 14},28 ${hood + 47},28 ${hood + 47},${roof - 3}`),
  rect(hood + 41, 70, 7, 2, 1, STEEL),
  rect(hood + 9, 84, 5, 16, 1.5, STEEL),
  box(hood + 14, 15, hood + 47, 27, 2, STEEL),
]

/**
 * The roof height moves just the top of the cab and of the windscreen, which ends 6 below it: 100
 * for a roof of 106. All else stays put, so the roof must stay well above the windscreen's foot at
 * 78. List it after the body that stands behind the cab.
 */
export const hoodedFace = (roof: number) => [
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
  // Counts the red pieces. The one extra makes the strip both start and end in red, with one white
  // gap fewer than there are red pieces, and keeps each piece shorter than 12.
  const count = Math.ceil((to - from) / 24) + 1
  // Red and white pieces together number 2 * count - 1. From 126 to 402 there are 13 red ones, so
  // 276 / 25 gives 11.04 each; the last red starts at 390.96 and ends exactly at 402.
  const step = (to - from) / (2 * count - 1)
  return [
    box(from, y, to, y + 3, 0, WHITE),
    merged(spread(from, to - step, count, (x) => box(x, y, x + step, y + 3, 0, TAIL_LAMP))),
  ]
}

/**
 * Has no bottom, so `aspectsOf` lists no underside for it. In the rear view the steel panel from
 * 47 to 78 lies over the doors, and its planks, which are made about y = 0, are lifted by 62.5 to
 * the panel's middle.
 */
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

/**
 * The body's outline reaches forward to x 74 as a lip between 124 and 130, clear of the cab roof
 * at 106. That is why the front view shows a steel edge above the face. The wheels at 40, 220 and
 * 272 go with the rear axles given in trucks.ts.
 */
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

/** The star of life. */
export const star = (x: number, size: number) =>
  moved(shape(times(6, (i) => starArm(i * 60, size)).flat(), DARK), x)

/**
 * Gives three corners: the notch before the arm, then the two ends of its tip. The notch of the
 * next arm closes the other side. The sides come out parallel, since 0.36 * sin 30° and sin 10.4°
 * are both about 0.18; at size 17 the arm is about 3 to either side of its middle.
 */
function starArm(degrees: number, size: number): Corner[] {
  return [polar(size * 0.36, degrees - 30), polar(size, degrees - 10.4), polar(size, degrees + 10.4)]
}

/**
 * Lower edge of the stripe, which is 9 high. The side and the rear share it so that the stripe
 * meets at the corner, and the side door repeats it because the door is drawn over the body's
 * stripe.
 */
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

/**
 * The outline returns along the sill from the rear, so the arches must come in the order 202, 34;
 * swapped, the path would cross itself. For 202 the radius is 32 / 2 + 2 = 18, so the opening runs
 * from 220 to 184 and rises to 34. The ribs are made about y = 0 and lifted to the side panel's
 * middle at 74.
 */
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
