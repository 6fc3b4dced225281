/** What closes a lane and warns of it. */

import { folder } from '../../catalog'
import {
  both,
  box,
  circle,
  DARK,
  DETAIL,
  flat,
  LIGHT,
  merged,
  moved,
  oval,
  pair,
  polygon,
  rect,
  ribs,
  rod,
  SIGNAL_YELLOW,
  STEEL,
  scaled,
  shape,
  slab,
  stripes,
  turned,
} from '../../figures'
import { readCorners } from '../../outline'
import { PALETTE } from '../../palette'
import { tongue } from '../../parts/flames'
import { coneFromAbove } from '../../parts/things'
import { drawbar } from '../../parts/vehicles/trailers'
import { tyres } from '../../parts/vehicles/vehicle'
import { symbol } from '../../symbols'

/**
 * Spread into a new object where a symbol needs further options, as for the Traffic Cone, so that
 * the shared one stays unchanged.
 */
const ORANGE = { paint: PALETTE.orange }

/** Small, with its drawbar to the left, for what is towed to a work zone. */
export const trailer = (length: number, width: number) =>
  moved(
    [
      drawbar(length * 0.36, width * 0.5),
      tyres([length * 0.66], width - 3.5, 26),
      slab(length * 0.34, length, width - 22, 3),
    ],
    -length / 2,
  )

/**
 * Stands on y = 0 at twice the size it is listed in: 56 high here, 28 once scaled by 0.5. The
 * white bands follow the slope of the sides, which go from 10 at y = 3 to 2.4 at y = 56. At y = 27
 * that gives 10 - 24 * 7.6 / 53, about 6.5, the lower corner of the first band. A new slope needs
 * new numbers for both bands.
 */
const cone = [
  box(-14, 0, 14, 3, 1, DARK),
  shape('-10,3 -2.4,56,1.5 2.4,56,1.5 10,3'),
  shape('-6.5,27 -5.4,35 5.4,35 6.5,27', LIGHT),
  shape('-4.8,39 -3.3,50 3.3,50 4.8,39', LIGHT),
]

/**
 * Lies centred on the origin, so the caller moves it to its height. The stripes are 1 less high
 * than the board, which leaves a rim of 0.5 above and below.
 */
const board = (width: number, height: number) => [
  slab(-width / 2, width / 2, height, 0.5),
  stripes(-width / 2, width / 2, height - 1, 17, PALETTE.orange),
]

/** From above, with its lid. */
const drum = (x: number, y: number) => [circle(x, y, 17), circle(x, y, 12, DETAIL)]

/**
 * Given to single parts, so that they stay lit on the dark paint of the Arrow Board and the
 * Message Board.
 */
const LAMP = flat(PALETTE.litYellow)
/**
 * Centres only; the radius comes from the Arrow Board. Seven stand in a row 12 apart, and two
 * pairs slant back from the last one at 36,0, so the arrow points right. With a radius of 4.2 the
 * outermost reach 40.2 and 21.7, inside the half sizes 48 and 24 of the board.
 */
const LAMPS = readCorners('-36,0 -24,0 -12,0 0,0 12,0 24,0 36,0 27,9.5 17.5,17.5 27,-9.5 17.5,-17.5')

/** Lit, in its glow on the road. */
const roadFlare = [
  oval(6.4, 0, 9.6, 7.4, flat('#FFC9BC')),
  slab(-8, 2.6, 1.6, 0.3),
  slab(-8, -6.2, 1.7, 0.3, LIGHT),
  slab(1.4, 2.6, 1.7, 0.1, DARK),
  turned(tongue(0, 2.4, 7), -90),
]

/**
 * Each row of the Message Board takes its width from the third number of its corner, so that
 * number must be there: the exclamation mark only quiets the type check. The stripes of the
 * Vertical Panel are laid out level, turned upright and then moved to 23, halfway between the
 * panel's ends at 9 and 37. The Sand Barrels stand in columns of one, two and three drums, and
 * those 36 apart leave a gap of 2 between drums 34 wide.
 */
export const workZone = folder(
  'Barrels/Cones',
  { collection: 'RoadwayBarrelsandCones' },
  symbol('Traffic Cone', coneFromAbove, { ...ORANGE, line: 0.5 }),
  symbol('Traffic Cone, Side', scaled(cone, 0.5), ORANGE),
  symbol(
    'Barrel',
    [
      circle(0, 0, 14, DARK),
      circle(0, 0, 11.5),
      circle(0, 0, 9.4, LIGHT),
      circle(0, 0, 7.4, DETAIL),
      rect(0, 0, 9, 2.2, 1, DARK),
    ],
    ORANGE,
  ),
  symbol('Barricade', [
    pair(rect(38, 0, 4, 44, 1, DARK)),
    slab(-48, 48, 10, 0.5),
    stripes(-48, 48, 9, 17, PALETTE.orange),
  ]),
  symbol('Road Closed Barricade', [
    pair([box(34, 0, 38, 60, 0.5, DARK), box(26, 0, 46, 4, 1, DARK)]),
    [16, 34, 52].map((y) => moved(board(96, 11), 0, y)),
  ]),
  symbol(
    'Warning Triangle',
    [rod('-9,0.8 9,0.8', 1.4, DARK), moved(merged(polygon(3, 9.6, 90, 1), polygon(3, 5, 90)), 0, 6.4)],
    { paint: PALETTE.red, line: 0.4, collection: 'RoadwayBarrelsandCones|VehicleLabels' },
  ),
  symbol('Road Flare', roadFlare, {
    paint: PALETTE.red,
    line: 0.2,
    collection: 'RoadwayBarrelsandCones|ObjectsOther',
  }),
  symbol('Arrow Board', [rect(0, 0, 96, 48, 3), LAMPS.map(([x, y]) => circle(x, y, 4.2, LAMP))], {
    paint: '#222222',
  }),
  symbol(
    'Message Board',
    [
      slab(-70, 70, 8, 2, STEEL),
      pair(circle(34, -8, 13, DARK), circle(34, -8, 6, STEEL)),
      box(-5, 4, 5, 20, 0, STEEL),
      box(-75, 18, 75, 92, 3),
      readCorners('-40,68,44 22,68,60 -26,42,72 38,42,32').map(([x, y, length]) =>
        rect(x, y, length!, 15, 2, LAMP),
      ),
    ],
    { paint: '#222222' },
  ),
  symbol(
    'Portable Sign Stand',
    [
      pair(rod('0,14 22,1', 3, DARK)),
      box(-1.5, 8, 1.5, 30, 0, STEEL),
      moved(polygon(4, 25, 0, 2), 0, 47),
      moved(polygon(4, 21, 0, 1, DETAIL), 0, 47),
    ],
    ORANGE,
  ),
  symbol(
    'Vertical Panel',
    [
      box(-9, 0, 9, 3, 1, DARK),
      box(-1, 3, 1, 10, 0, DARK),
      box(-6, 9, 6, 37, 0.6),
      moved(turned(stripes(-14, 14, 11, 10, PALETTE.orange), 90), 0, 23),
    ],
    { line: 0.6 },
  ),
  symbol(
    'Tubular Marker',
    [
      shape('-7,0 -5,3,1 5,3,1 7,0', DARK),
      box(-2.2, 3, 2.2, 36, 1.4),
      [22, 29].map((y) => box(-2.2, y, 2.2, y + 4, 0, LIGHT)),
    ],
    ORANGE,
  ),
  symbol('Barricade Light', [box(-4, 0, 4, 5, 0.6, DARK), circle(0, 8.4, 4), circle(0, 8.4, 2.4, DETAIL)], {
    paint: PALETTE.litYellow,
    line: 0.35,
  }),
  symbol(
    'Water-Filled Barrier',
    [
      shape('-36,6 -36,12,2 32,12,2 32,5 36,5 36,-5 32,-5 32,-12,2 -36,-12,2 -36,-6 -32,-6 -32,6'),
      slab(-28, 28, 9, 3, DETAIL),
      [-17, 17].map((x) => circle(x, 0, 3, DARK)),
    ],
    { ...ORANGE, align: 'street' },
  ),
  symbol(
    'Sand Barrels',
    [
      drum(-104, 0),
      [-66, -30].map((x) => both(drum(x, 18))),
      [10, 46, 82].map((x) => [-35, 0, 35].map((y) => drum(x, y))),
    ],
    { paint: PALETTE.yellow, align: 'street' },
  ),
  symbol(
    'Crash Cushion',
    [
      shape('0,15,15 250,18 250,-18 0,-15,15'),
      ribs(36, 214, 6, 30),
      shape('0,15,15 24,15 24,-15 0,-15,15', SIGNAL_YELLOW),
    ],
    { align: 'street' },
  ),
)
