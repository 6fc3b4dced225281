/** Yards and gardens from above. */
import { folder } from '../../catalog'
import {
  around,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  filled,
  flat,
  flippedX,
  LIGHT,
  MAIN,
  merged,
  moved,
  pair,
  planks,
  polar,
  polygon,
  rect,
  ribs,
  rod,
  SIGNAL_YELLOW,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  WHITE,
  WOOD,
} from '../../figures'
import { PALETTE } from '../../palette'
import { ladder } from '../../parts/fittings'
import { flames } from '../../parts/flames'
import { joined } from '../../parts/joined'
import { ripple, WATER } from '../../parts/water'
import { placed, portable } from './pieces'
import { playground, sports, toys } from './play'

/**
 * Draws pools, garden furniture and camping gear, and joins them with the playground, toys and
 * sports of play.ts into one Outdoor folder. What stays in its place goes through placed, what can
 * be carried off through portable, and both choose the line from the size of the drawing. Shapes
 * are listed from the bottom up, so chairs come before their table and water before what floats on
 * it. The rows here are x, y and radius of the Hot Tub's bubbles; they have to stay within the
 * water's radius of 29, and the outermost reaches about 22.
 */
const BUBBLES = [
  [-8, 4, 6],
  [9, 11, 5],
  [5, -9, 7],
  [-13, -12, 4],
  [18, -3, 3.6],
  [-3, 18, 3.6],
] as const

/**
 * A bar with a knob mirrored to its four corners, joined into one shape. It is centred on the
 * origin, about 12.6 long and 5.8 wide, and the Doghouse moves it onto one slope of its roof,
 * clear of the ridge.
 */
const bone = joined(rod('-4,0 4,0', 2, WHITE), pair(both(circle(4.6, 1.2, 1.7, WHITE))))

/**
 * The Patio Table is an octagon with corners at 22.5, 67.5 and so on, and its light wedges use the
 * same angles, so that four of them fill every second sector; change both together. Eleven stones
 * 9.6 wide fit the Fire Pit's ring of radius 18, which has room for about 10.3 each. The Shed
 * draws its seams twice, because the lighter half of the roof covers the first ones from y = 5 up.
 * The Sleeping Bag's quilting shortens by 0.09 per unit, close to the taper of 6 in 64 of its
 * sides, and so stays about 1 inside the edge.
 */
const poolAndGarden = folder(
  'Pool/Garden',
  {},
  placed('Swimming Pool', [
    rect(0, 0, 384, 192, 16),
    rect(0, 0, 352, 160, 8, WATER),
    merged([-150, -134, -118].map((x) => segment(x, -80, x, 80, MAIN))),
    moved(ladder(34, 30, 3, DARK), 167, 0),
    [ripple(-20, 34, 90), ripple(70, -6, 90), ripple(-30, -44, 90)],
  ]),
  placed(
    'Above-Ground Pool',
    [
      circle(0, 0, 104),
      around(14, segment(0, 90, 0, 104)),
      circle(0, 0, 90, WATER),
      moved(ladder(50, 34, 4, DARK), 87, 0),
      [ripple(-14, 34, 70), ripple(-30, -2, 70), ripple(-4, -40, 70)],
    ],
    { paint: '#D9D9D9' },
  ),
  placed(
    'Hot Tub',
    [
      rect(0, 0, 84, 84, 14),
      rect(0, 0, 70, 70, 12, LIGHT),
      around(4, segment(20, 20, 33, 33)),
      circle(0, 0, 29, WATER),
      BUBBLES.map(([x, y, r]) => circle(x, y, r, LIGHT)),
    ],
    { paint: '#C49A6C' },
  ),
  placed(
    'Barbecue Grill',
    [
      pair(box(14, -9, 26, 9, 1, STEEL)),
      rect(0, 0, 30, 24, 2, DARK),
      merged(ribs(-12, 12, 9, 19, { line: 'detail', stroke: '#FFFFFF' })),
      blob('-10,-4 -3,-6 -1,2 -6,7 -11,3', filled(PALETTE.brick)),
      blob('2,-6 9,-5 11,2 6,5 1,1', filled(PALETTE.brick)),
      circle(20, 0, 5),
      circle(20, 0, 1.4, DARK),
    ],
    { collection: 'OutdoorToysandRecreation|InvestigationStarters' },
  ),
  placed(
    'Fire Pit',
    [
      around(11, rect(0, 18, 9.6, 8, 3, STEEL)),
      circle(0, 0, 13.4, DARK),
      around(2, rod('-10,-6 10,6', 5, WOOD)),
      flames(0, -7, 16),
    ],
    { collection: 'OutdoorToysandRecreation|InvestigationStarters' },
  ),
  placed(
    'Picnic Table',
    [
      both(rect(0, 24, 72, 10, 0.6)),
      pair(rect(24, 0, 4, 46, 0, DARK)),
      rect(0, 0, 72, 29, 0.6),
      merged(planks(-36, 36, 4, 17)),
    ],
    { paint: '#C49A6C' },
  ),
  placed(
    'Patio Table',
    [
      around(4, rect(0, 41, 22, 20, 5, STEEL), rect(0, 51, 22, 5, 2, DARK)),
      polygon(8, 42, 22.5),
      around(4, shape([[0, 0], polar(42, 22.5), polar(42, 67.5)], LIGHT)),
      circle(0, 0, 3, DARK),
    ],
    { paint: PALETTE.clothRed },
  ),
  placed(
    'Lounge Chair',
    [
      both(rect(-27, 12, 10, 3, 1, DARK)),
      rect(0, 0, 76, 22, 1, WOOD),
      merged(ribs(-34, 34, 12, 22)),
      slab(-36, -13, 17, 2),
      slab(-12, 36, 17, 2),
      both(box(-35, 3, -14, 6, 0, WHITE), box(-11, 3, 35, 6, 0, WHITE)),
      slab(-35, -28, 13, 2.6, SIGNAL_YELLOW),
    ],
    { paint: '#3F8FCF' },
  ),
  placed(
    'Shed',
    [
      box(-20, -48, 20, -36, 0, STEEL),
      merged(ribs(-12, 12, 4, 0.1)),
      rect(0, 5, 120, 86),
      merged(spread(-54, 54, 13, (x) => segment(x, -38, x, 48))),
      box(-60, 5, 60, 48, 0, flat('#D6B394')),
      merged(spread(-54, 54, 13, (x) => segment(x, 5, x, 48))),
      rect(0, 5, 120, 5, 0, DARK),
    ],
    { paint: '#B98A66' },
  ),
  placed(
    'Tent',
    [
      pair(both(segment(34, 32, 47, 41, MAIN), circle(47, 41, 1.6, DARK))),
      shape('-38,-34,12 38,-34,12 38,34,12 -38,34,12'),
      shape('-34,-32 0,0 34,-32', LIGHT),
      shape('-9,-34 0,-6 9,-34', DARK),
      shape('0,-6 9,-34 20,-36,2', STEEL),
      around(2, rod('-35,-32 35,32', 1.6, DARK)),
      flippedX(rod('-35,-32 35,32', 1.6, DARK)),
    ],
    { paint: '#F28C38' },
  ),
  portable(
    'Sleeping Bag',
    [
      shape('-42,0,13 -42,15,9 -22,16,12 42,10,6 42,-10,6 -22,-16,12 -42,-15,9'),
      merged([-10, 2, 14, 26, 36].map((x) => segment(x, -15 + (x + 22) * 0.09, x, 15 - (x + 22) * 0.09))),
      shape('-20,-9,4 -20,9,4 -36,8,7 -36,-8,7', filled('#F0DDB8')),
      shape('-20,8 6,13.4 -20,13.6', filled('#F0DDB8')),
      rod('-20,8 6,13.4 32,11', 1, DARK),
    ],
    { paint: '#3E7D4F' },
  ),
  portable(
    'Lawn Mower',
    [
      both(rod('6,8 -31,8,5 -31,0', 1.6, DARK)),
      rod('-22,-8 -22,8', 1.2, DARK),
      both([6, 27].map((x) => rect(x, 9.4, 8, 3.2, 1, DARK))),
      shape('0,-8,2 0,8,2 26,9,5 32,5,4 32,-5,4 26,-9,5'),
      circle(16, 0, 6, DARK),
      circle(16, 0, 3.6, STEEL),
      rect(5.6, 0, 5, 8, 1, STEEL),
    ],
    { paint: PALETTE.red, collection: 'OutdoorToysandRecreation|ObjectsTools' },
  ),
  placed(
    'Doghouse',
    [
      box(-20, -15, 10, 15, 0.6),
      merged([-11, -6.4, 6.4, 11].map((y) => segment(-20, y, 10, y))),
      rect(-5, 0, 30, 2, 0, DARK),
      moved(bone, -5, -7.6),
      circle(15.4, 7, 4.4, STEEL),
      circle(15.4, 7, 3, DARK),
      curve('10,-4 14,-2 13,-8 18,-9', { line: undefined }),
      circle(18.6, -9, 1, DARK),
    ],
    { paint: PALETTE.clothRed },
  ),
)

/**
 * Names the outdoor collection here, in place of the indoor one of the Furniture folder around it.
 * The four folders inside pass no collection; entries that name their own, such as Lawn Mower or
 * Ball, repeat OutdoorToysandRecreation.
 */
export const outdoor = folder(
  'Outdoor',
  { collection: 'OutdoorToysandRecreation' },
  poolAndGarden,
  playground,
  toys,
  sports,
)
