/** What stands beside and in the road. Posts are seen from the front, on the ground. */
import { folder } from '../../catalog'
import {
  arrow,
  BLACK,
  band,
  blob,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  filled,
  GLASS,
  HEAD_LAMP,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  planks,
  polar,
  rect,
  ring,
  SIGNAL_ORANGE,
  SIGNAL_RED,
  SIGNAL_YELLOW,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  stripes,
  turned,
  WHITE,
} from '../../figures'
import { SMOOTH } from '../../outline'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { WATER } from '../../parts/water'
import { symbol } from '../../symbols'
import { cattleGuard, curb, railroadTracks, sidewalk } from '../lines'

/**
 * Has no alignment, unlike the constant of the same name for pavement. Curb Ramp and Refuge Island
 * add 'street' in their own listings, while Bridge Pier and Culvert go without it.
 */
const CONCRETE = { paint: '#D9D9D9' }
/**
 * Spread into the listings of Speed Camera and Call Box, which each add their line width; a style
 * for a single part would not fit here.
 */
const YELLOW = { paint: PALETTE.yellow }

/**
 * Refuge Island is written for +x and mirrored. Its halves begin at 18, which leaves a passage 36
 * wide for the dark bars, 30 wide and 18 apart. The 36 dots of Curb Ramp are merged into one
 * drawing and stay within the yellow plate from x 4 to 30. Bridge Pier has dashes 12 long every
 * 19, so the gaps are 7, and the outer dashes end at 120, where the side lines stand. Culvert
 * depends on its order: the headwall from -15 to -8 covers the start of the pipe at -14, and the
 * dark opening goes on top.
 */
export const structures = folder(
  'Curbs/Structures',
  { collection: 'RoadwayRoadside' },
  sidewalk,
  curb,
  symbol(
    'Curb Ramp',
    [
      shape('-36,-30 30,-30 30,30 -36,30'),
      shape('-36,-30 -36,30 -20,18 -20,-18', DETAIL),
      box(4, -30, 30, 30, 0, SIGNAL_YELLOW),
      merged([8.5, 14.2, 19.8, 25.5].map((x) => spread(-25, 25, 9, (y) => circle(x, y, 1.5, DARK)))),
      arrow('-16,0 0,0', 3, 9, BLACK, 7),
    ],
    { ...CONCRETE, align: 'street' },
  ),
  symbol(
    'Refuge Island',
    [
      pair(shape('18,36 84,36,36 120,36,36 120,-36,36 84,-36,36 18,-36')),
      pair(shape('24,30 84,30,30 114,30,30 114,-30,30 84,-30,30 24,-30', DETAIL)),
      pair(circle(92, 0, 9, SIGNAL_YELLOW)),
      [-27, -9, 9, 27].map((y) => rect(0, y, 30, 9, 0, DARK)),
    ],
    { ...CONCRETE, align: 'street' },
  ),
  railroadTracks,
  symbol(
    'Bridge Pier',
    [
      merged(
        spread(-114, 114, 13, (x) => [
          segment(x - 6, 18, x + 6, 18, MAIN),
          segment(x - 6, -18, x + 6, -18, MAIN),
        ]),
      ),
      pair(segment(120, -18, 120, 18, MAIN)),
      [-84, 0, 84].map((x) => [circle(x, 0, 15), circle(x, 0, 10, DETAIL)]),
    ],
    CONCRETE,
  ),
  symbol(
    'Culvert',
    [
      shape('-48,30 -14,12 -14,-12 -48,-30', WATER),
      slab(-14, 48, 24, 0, filled('#F2F2F2')),
      both(segment(-8, 9, 48, 9)),
      both(band('-48,30 -14,14 -8,14', 5)),
      slab(-15, -8, 60),
      slab(-15, -8, 22, 0, DARK),
    ],
    CONCRETE,
  ),
  cattleGuard,
)

/**
 * Starts at the pole in the origin and reaches along +x. The lamp is centred at 86 and 32 long, so
 * it begins at 70 and covers the end of the arm at 76. The pole's circles have to be drawn after
 * it to hide the other end. Double Lamp mirrors it, which makes the drawing symmetrical; the
 * single lamp is anchored instead, as its pole is not in the middle.
 */
const luminaire = [slab(0, 76, 3.5, 0, DETAIL), oval(86, 0, 32, 16), oval(89, 0, 19, 10, HEAD_LAMP)]

/** With a foot. */
const post = (height: number, width = 3) => [
  oval(0, 0, width * 4, width * 1.5, DARK),
  box(-width / 2, 0, width / 2, height, 0, STEEL),
]

/**
 * A post comes first in its symbol, and what it carries is drawn over its top: the plate of Bus
 * Stop Sign starts at 58 on a post of 72. If you change a height, move the parts above it too. The
 * truss of Sign Gantry puts 15 points 28 apart, at y 35 for even and 55 for odd ones, which are
 * the inner edges of its frame. The const assertion there keeps x and y as a pair instead of a
 * loose array. Green Map Pin has its tip at the origin and is anchored, so the tip marks the
 * place.
 */
export const streetFurniture = folder(
  'Street Furniture',
  { collection: 'RoadwayRoadside' },
  symbol('Street Lamp', [luminaire, circle(0, 0, 7), circle(0, 0, 3, DARK)], {
    isAnchored: true,
    keywords: 'light|pole',
  }),
  symbol('Double Lamp', [pair(luminaire), circle(0, 0, 7), circle(0, 0, 3, DARK)], {
    keywords: 'light|pole',
  }),
  symbol(
    'Sign Post',
    [
      oval(0, 0, 12, 5, DARK),
      box(-1.5, 0, 1.5, 40, 0.5, STEEL),
      box(-12, 24, 12, 54, 2),
      box(-10, 26, 10, 52, 1, DETAIL),
    ],
    {
      isAnchored: true,
      line: 1,
      keywords: 'pole',
    },
  ),
  symbol('Mailbox', [
    rect(0, 0, 20, 9, 1.5),
    segment(8, -4.5, 8, 4.5),
    segment(-10, 0, 8, 0),
    box(-2, 4.5, 6, 6, 0, SIGNAL_RED),
  ]),
  symbol('Bus Stop Sign', [post(72), box(-15, 58, 15, 94, 2), icon('temaki/bus', 0, 76, 27, WHITE)], {
    paint: '#1E5AC8',
    line: 1,
  }),
  symbol('Bus Shelter', [rect(0, 0, 144, 60, 3), spread(-46, 46, 3, (x) => rect(x, 0, 42, 50, 1, GLASS))], {
    align: 'street',
  }),
  symbol('Bench', [rect(0, 0, 72, 24, 2), planks(-33, 33, 4, 14), pair(rect(34, 0, 3, 24, 1, DARK))]),
  symbol(
    'Parking Meter',
    [
      post(34, 2.4),
      shape('-6,34,2 -7,46,1 -7,53,7 7,53,7 7,46,1 6,34,2'),
      shape('-4.6,45 -4.6,49,4.4 4.6,49,4.4 4.6,45', GLASS),
      rect(0, 40, 5, 1.4, 0.4, DARK),
    ],
    { paint: '#9AA5AD', line: 0.8 },
  ),
  symbol(
    'Fuel Pump',
    [slab(-30, 30, 28, 14, STEEL), slab(-14, 14, 25, 3), icon('maki/fuel', 0, 0, 20, WHITE)],
    { paint: PALETTE.red, line: 1 },
  ),
  symbol(
    'Speed Camera',
    [
      post(50),
      box(-13, 50, 13, 92, 3),
      circle(0, 80, 8, DARK),
      circle(0, 80, 4, GLASS),
      box(-8, 56, 8, 67, 1, LIGHT),
    ],
    {
      ...YELLOW,
      line: 1,
    },
  ),
  symbol(
    'Convex Mirror',
    [
      post(60),
      moved(
        [
          circle(0, 0, 18, GLASS),
          shape('-18,-1 0,5,60 18,-1 18,-18,17 -18,-18,17', filled('#8DB86B')),
          shape('-10,-15 -6,-2,12 5,3.6 8,3 4,-3,9 9,-15 0,-18,20', DARK),
          ring(20, 16.6),
          band(
            spread(20, 160, 8, (angle) => polar(21, angle, SMOOTH)),
            4,
          ),
        ],
        0,
        78,
      ),
    ],
    { paint: PALETTE.orange, line: 1 },
  ),
  symbol('Call Box', [post(44), box(-12, 44, 12, 80, 3), icon('maki/telephone', 0, 60, 17)], {
    ...YELLOW,
    line: 1,
  }),
  symbol(
    'Delineator Post',
    [
      shape('-4,0 -4,36 4,40 4,0'),
      shape('-4,22 -4,32 4,36 4,26', DARK),
      rect(0, 29, 2.6, 5, 0.3, SIGNAL_ORANGE),
    ],
    { line: 0.6 },
  ),
  symbol(
    'Bike Rack',
    [
      box(-48, 0, 48, 3, 1, DARK),
      spread(-36, 36, 4, (x) => band(`${x - 8},3 ${x - 8},34,8 ${x + 8},34,8 ${x + 8},3`, 3.4)),
    ],
    { paint: '#A6A6A6', line: 0.8 },
  ),
  symbol('Billboard', [
    [-90, 0, 90].map((x) => box(x - 5, 0, x + 5, 70, 0, DARK)),
    box(-148, 60, 148, 66, 0, STEEL),
    box(-148, 66, 148, 192),
    box(-140, 74, 140, 184, 0, GLASS),
    circle(-90, 150, 18, SIGNAL_YELLOW),
    shape('-140,74 -40,120 20,90 80,140 140,96 140,74', filled('#8DB86B')),
  ]),
  symbol('Sign Gantry', [
    pair(box(196, -80, 208, 60, 0, STEEL)),
    merged(box(-210, 30, 210, 60), box(-210, 35, 210, 55)),
    line(spread(-196, 196, 15, (x) => x).map((x, i) => [x, i % 2 ? 55 : 35] as const)),
    [-118, 0, 118].map((x) => [
      rect(x, 34, 104, 66, 4, filled('#2E7D4F')),
      arrow(`${x},54 ${x},14`, 8, 30, WHITE, 20),
    ]),
  ]),
  symbol(
    'Toll Booth',
    [
      shape('-72,0,6 -40,36,8 72,36,6 72,-36,6 -40,-36,8', STEEL),
      rect(14, 0, 60, 40, 2),
      both(rect(14, 18, 34, 4, 0, GLASS)),
      icon('maki/bank', 14, 0, 42),
      stripes(-62, -26, 20, 14, '#222222'),
      moved(
        turned([slab(0, 84, 6), stripes(8, 84, 5, 20, PALETTE.red), circle(0, 0, 6, DARK)], -90),
        60,
        -28,
      ),
    ],
    { align: 'street' },
  ),
  symbol('Green Map Pin', [blob('0,0,0 -20,30 -20,56 20,56 20,30'), circle(0, 38, 7, LIGHT)], {
    file: 'Lateral_Marker_Green',
    paint: '#2EB24B',
    isAnchored: true,
    collection: 'RoadwayRoadside|System',
    keywords: 'marker',
  }),
)
