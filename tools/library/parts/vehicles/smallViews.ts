/** Cycles, tractors and buggies from the side, the front and the rear, in the measures of their plans. */
import {
  around,
  blob,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  figuresOf,
  filled,
  flippedX,
  GLASS,
  HEAD_LAMP,
  merged,
  moved,
  oval,
  pair,
  planks,
  rect,
  ring,
  rod,
  SIGNAL_ORANGE,
  STEEL,
  segment,
  shape,
  spread,
  TAIL_LAMP,
  turned,
  WOOD,
} from '../../figures'
import { aboutY } from '../../outline'
import { PALETTE } from '../../palette'
import { BROWN, horse } from '../beasts'
import { tape } from './truckViews'
import { AMBER, type Views, wheel } from './vehicle'

/** Its border stands for the reflecting one around the fluorescent middle. */
export const slowMovingEmblem = [
  shape('-8,-7 8,-7 8,-5 1.6,7 -1.6,7 -8,-5', filled(PALETTE.darkRed)),
  shape('-5.2,-5 5.2,-5 0,4.4', SIGNAL_ORANGE),
]

/** A tractor's tyre on its edge. */
const lugs = (x: number, tread: number, diameter: number) => [
  pair(
    rect(x, diameter / 2, tread, diameter, 4, DARK),
    merged(
      spread(5, diameter - 5, Math.round(diameter / 8), (y) =>
        segment(x - tread * 0.4, y - 2, x + tread * 0.4, y + 2, { stroke: '#D9D9D9', line: 'detail' }),
      ),
    ),
  ),
]

/**
 * `low` is where the glass begins: 50 from the front and 44 from the rear, since different parts
 * stand before it. Only the right half of the outline is written and `aboutY` adds the other. The
 * roof starts at 106, 2 below the top of the glass, so no gap shows between them.
 */
const cabOfTractor = (low: number) => [
  shape(aboutY(`28,${low} 28,78,4 25,108`), GLASS),
  box(-30, 106, 30, 114, 4),
  pair(rect(22, 104, 7, 5, 1.5, HEAD_LAMP)),
]

/**
 * Wheels at 38 and 136 and a half width of 45 agree with the plan. From the side, each tyre gets
 * about one lug for every 3.6 of its diameter: 44 gives 12 and 66 gives 18. The lugs go first and
 * reach 0.6 beyond the tyre's radius; the wheel drawn over them is 2 smaller in diameter, so 1.6
 * of each lug stays visible. In the front and rear views the order is that of depth: from the
 * front the large rear tyres come first and the hood late, while from behind the large tyres
 * follow the cab.
 */
export const farmTractor: Views = {
  side: [
    box(0, 32, 18, 50, 2, DARK),
    box(18, 22, 120, 42, 2, STEEL),
    rod('84,64 84,98', 4, DARK),
    shape('92,36 92,72,2 100,108 150,108 156,66 140,44', GLASS),
    segment(124, 40, 126, 108),
    box(94, 106, 158, 114, 4),
    shape('12,34,3 14,62,10 94,72,2 94,34'),
    moved(planks(20, 50, 4, 16), 0, 50),
    box(13, 54, 20, 61, 2, HEAD_LAMP),
    rod('150,24 176,18', 4, STEEL),
    shape('100,40 106,62,16 124,74,12 166,72,10 172,56 150,44'),
    box(166, 62, 172, 70, 1, TAIL_LAMP),
    box(96, 18, 112, 22, 1, DARK),
    [
      [38, 44],
      [136, 66],
    ].map(([x, diameter]) => [
      moved(
        around(
          Math.round(diameter / 3.6),
          shape(
            `${diameter / 2 - 3},-2 ${diameter / 2 + 0.6},-1 ${diameter / 2 + 0.6},1.4 ${diameter / 2 - 3},2`,
            DARK,
          ),
        ),
        x,
        diameter / 2,
      ),
      wheel(x, diameter - 2, 0.6),
    ]),
  ],
  front: [
    lugs(35.5, 19, 66),
    cabOfTractor(50),
    box(-34, 20, 34, 26, 0, STEEL),
    lugs(36, 14, 44),
    shape(aboutY('14,24 16,66,8 8,72,6')),
    box(-11, 30, 11, 56, 2, DARK),
    pair(rect(9, 61, 9, 5, 1.6, HEAD_LAMP)),
    rod('-18,66 -18,98', 4, DARK),
  ],
  rear: [
    cabOfTractor(44),
    box(-30, 24, 30, 52, 3, STEEL),
    pair(
      shape('24,46 45,66,2 45,72,3 24,74,3'),
      rect(36, 69, 9, 5, 1, TAIL_LAMP),
      rod('10,18 14,40', 3.4, DARK),
    ),
    lugs(35.5, 19, 66),
    box(-4, 14, 4, 24, 1, DARK),
    moved(slowMovingEmblem, 0, 60),
  ],
}

/**
 * Built around zero, because the spokes are spread about that point, and only then moved up by its
 * radius, so that it stands on y = 0. The spokes end at the inner edge of the rim: a radius of
 * 13.5 with a rim of 2 gives spokes of 11.5. The hub grows with the wheel, at an eighth of the
 * radius.
 */
const spoked = (x: number, radius: number, spokes: number, rim: number) =>
  moved(
    [
      ring(radius, radius - rim, DARK),
      merged(around(spokes, segment(0, 0, radius - rim, 0))),
      circle(0, 0, radius / 8, STEEL),
    ],
    x,
    radius,
  )

/**
 * The tape is made lying down and then turned upright, so `from` and `to` become heights and the
 * offset of -1.5 a small shift sideways. It must be turned before it is moved, or `x` would be
 * turned as well.
 */
const tapeUp = (x: number, from: number, to: number) => moved(turned(tape(from, to, -1.5), 90), x)

/**
 * This horse is the one seen from the side. Each of its figures gets brown as a base and then its
 * own style on top, so a colour that a figure sets itself is kept. It is flipped before it is
 * moved, so the shift of 50 counts forward from zero. The wheels have radii of 19 and 21; from the
 * rear only the larger pair shows, 42 high, and its outer edges at 33 match the plan's width of
 * 66.
 */
export const buggy: Views = {
  side: [
    moved(flippedX(figuresOf(horse).map(({ d, style }) => ({ d, style: { ...BROWN, ...style } }))), 50),
    rod('112,36 70,42,20 30,46', 2.6, WOOD),
    curve('33,60 70,58 114,52'),
    shape('110,30 110,84,5 191,84,5 191,30,4 124,30'),
    box(118, 54, 140, 78, 3, GLASS),
    box(148, 54, 182, 78, 3, DETAIL),
    box(106, 32, 118, 36, 1, DARK),
    box(188, 48, 192, 62, 0, AMBER),
    box(186, 66, 191, 71, 1, TAIL_LAMP),
    spoked(126, 19, 10, 2.4),
    spoked(174, 21, 10, 2.4),
  ],
  rear: [
    rect(0, 21, 60, 3, 0, DARK),
    pair(rect(31.5, 21, 3, 42, 1, DARK)),
    box(-26, 28, 26, 84, 4),
    box(-15, 62, 15, 78, 2, GLASS),
    tape(-24, 24, 30),
    pair(tapeUp(23, 34, 58), circle(19, 54, 3.4, TAIL_LAMP)),
    moved(slowMovingEmblem, 0, 47),
  ],
}

/**
 * Centred on the point given. At a height of 22 it sits 8.5 above the hub of a bicycle wheel,
 * among the spokes, which are 11.5 long.
 */
const reflector = (x: number, y: number) => rect(x, y, 2, 4, 0.8, AMBER)

/**
 * Two wheels of radius 13.5 at 13.5 and 55.5 fill the plan's length of 69. The crank runs from 35,
 * 17 to 41, 6, so its middle is the chainring at 38, 11.5. From the front the raised pedal is at x
 * = -8 and from the rear at 8, because it is the same pedal seen from the other side; the two
 * views have to stay mirrored in this. The handlebar comes late in the front view and first in the
 * rear one, where the saddle stands before it.
 */
export const bicycle: Views = {
  side: [
    [13.5, 55.5].map((x) => spoked(x, 13.5, 12, 2)),
    curve('68,20 64,28 55,29.4 46,28'),
    [
      '13.5,13.5 20,34',
      '18,30 44,31',
      '19,27 38,11.5',
      '38,11.5 45,35',
      '55.5,13.5 38,11.5',
      '55.5,13.5 44,31',
    ].map((tube) => rod(tube, 2.6, { line: 'detail' })),
    circle(38, 11.5, 4, STEEL),
    rod('35,17 41,6', 1.4, DARK),
    rect(34.6, 17.4, 5, 2, 0.5, DARK),
    rect(41.4, 5.6, 5, 2, 0.5, DARK),
    blob('36,37 43,38 52,38.6 52,35.6 45,34.6', DARK),
    rod('20,34 21.4,40,2 17,42,2 28,41', 1.8, DARK),
    rect(15, 34.6, 4, 4, 1, HEAD_LAMP),
    rect(54, 33, 3, 4, 0.8, TAIL_LAMP),
    reflector(13.5, 22),
    reflector(55.5, 22),
  ],
  front: [
    pair(rod('0.6,13.5 8.6,13.5', 1, STEEL)),
    rect(-8, 18, 6, 2, 0.5, DARK),
    rect(8, 6, 6, 2, 0.5, DARK),
    box(-1.3, 0, 1.3, 27, 1.2, DARK),
    pair(rod('2.4,13 2.4,28,1 0,30', 1.5)),
    rod('0,28 0,40', 2.4),
    rod('-11.4,41 -4,39.6,3 4,39.6,3 11.4,41', 1.6, STEEL),
    pair(rod('7,40.4 11.4,41', 2.4, DARK)),
    circle(0, 34.4, 2.8, HEAD_LAMP),
  ],
  rear: [
    rod('-11.4,41 -4,39.6,3 4,39.6,3 11.4,41', 1.6, STEEL),
    pair(rod('7,40.4 11.4,41', 2.4, DARK)),
    pair(rod('0.6,12 8.6,12', 1, STEEL)),
    rect(8, 18, 6, 2, 0.5, DARK),
    rect(-8, 6, 6, 2, 0.5, DARK),
    box(-1.3, 0, 1.3, 27, 1.2, DARK),
    pair(rod('2.4,13 2.4,28,1 0,30', 1.5)),
    rod('0,28 0,36', 2),
    shape(aboutY('1,34 4.4,35.4,1 4,38.4,2'), DARK),
    rect(0, 30, 5, 4, 0.8, TAIL_LAMP),
  ],
}

/**
 * Mirrors, handlebar and tyre, which both ends share. The tyre is 24 high, twice the wheel radius
 * of 12 in the side view. Callers place it by depth: the front view starts with it, while the rear
 * one draws the axle and the exhausts before it.
 */
const sportEnd = (tread: number) => [
  pair(rod('5,36 13,42', 1.2, DARK), shape('10.4,41 14.4,42.4,1 14,45,1 10.6,44', DARK)),
  rod('-11,33 11,33', 2.2, DARK),
  box(-tread / 2, 0, tread / 2, 24, tread / 2, DARK),
]

/**
 * Wheels of radius 12 at 12 and 66 touch the ground and the front end. They are drawn first from
 * the side, so that the fairing and the swinging arm lie over them. From the front the mudguard
 * spans 19 to 26 and covers the top of the tyre, which ends at 24. From the rear the tread is 7.4
 * instead of 4.8, and the tail and the plate come last, as they are nearest.
 */
export const sportMotorcycle: Views = {
  side: [
    [12, 66].map((x) => [circle(x, 12, 12, DARK), circle(x, 12, 8, DETAIL), circle(x, 12, 3, STEEL)]),
    rod('12,12 22,34', 2.4, STEEL),
    rod('46,14 66,12', 3.4, STEEL),
    rod('48,9 70,18', 4, DARK),
    shape('9,30,3 17,36,3 32,33 50,28 50,14,3 44,7,4 27,7,4 22,18,6 16,25'),
    shape('28,12 45,11 42,18 30,20', DARK),
    shape('16,35.4,1 24,43.6,2 28,42,1 29,34', GLASS),
    blob('28,30,0 29,39 38,40.4 47,34 49,27,0'),
    blob('46,32 56,34 60,32 56,27 48,27', DARK),
    shape('54,26 60,34,3 80,42,1 81,39,1 66,27'),
    blob('4,20,0 9,26.4 17,26 22,19,0 17,24 9,24', DETAIL),
    rod('25,35 31,36', 2, DARK),
    shape('9.6,30.6,1 17,35,1 19,31,1', HEAD_LAMP),
    shape('77,39 80.6,40.4 80.4,42 77,40.8', TAIL_LAMP),
  ],
  front: [
    sportEnd(4.8),
    pair(rod('4.2,11 4.2,28', 1.8, STEEL)),
    box(-3.2, 19, 3.2, 26, 2.4),
    shape(aboutY('5,24,2 9.6,29,3 9,36,3 5,38')),
    shape(aboutY('6.4,36,1 4,44,3'), GLASS),
    pair(shape('1.4,29 8,33,1 8,35.4,1 1.6,32', HEAD_LAMP)),
  ],
  rear: [
    rod('-7,12 7,12', 2, DARK),
    pair(oval(6.4, 16, 5, 9, STEEL)),
    sportEnd(7.4),
    shape(aboutY('3,27 7,34,2 5,41,2')),
    box(-4.6, 35.4, 4.6, 38.4, 1, TAIL_LAMP),
    rect(0, 27, 7, 5, 0.4, STEEL),
  ],
}
