/** Poles, lines, meters and lids. Posts are seen from the front, on the ground. */
import { folder } from '../../catalog'
import {
  around,
  band,
  both,
  box,
  circle,
  curve,
  DARK,
  DARK_WOOD,
  DETAIL,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  pair,
  polar,
  rect,
  rod,
  SIGNAL_YELLOW,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  star,
  times,
  WHITE,
} from '../../figures'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { symbol } from '../../symbols'
import { powerLine } from '../lines'

/**
 * For the Pad Transformer and the Phone Pedestal, which are to match.
 */
const GREEN = { paint: '#5E8C61' }
/**
 * Brings its own yellow, so it looks the same on a grey, green or blue-green body. It comes after
 * the body it lies on in each list, as it would otherwise be covered. The size is all that
 * differs: 13 on the pole and the cabinet, 26 on the pad, 20 on the charger.
 */
const bolt = (x: number, y: number, size: number) => icon('temaki/power', x, y, size, SIGNAL_YELLOW)
/**
 * Drawn from above with the pole at the origin and the beam beside it. The beam covers y from 5.75
 * to 10.25 and the pole reaches up to 7, so they overlap and the pole, coming last, lies on top.
 * Only the right-hand insulators are given, at 22 and 43; pair adds those at -22 and -43. The Pole
 * Transformer nests the whole list as its first part, so a change here shows in both symbols.
 */
const crossarm = [
  rect(0, 8, 96, 4.5),
  pair([22, 43].map((x) => circle(x, 8, 3, DARK))),
  circle(0, 0, 7, DARK_WOOD),
]

/**
 * Parts repeated about a point are built at the origin and moved afterwards, as with the dial of
 * the Water Meter: its eight ticks go round 0,0 and then shift by -3.6 to the centre of the dial.
 * The arms of the Transmission Tower lose 14 on each side per step, reaching 110, 96 and 82, and
 * the insulators use the same 14 * i, which keeps their outer edge 6 inside the tip. The nut of
 * the Fire Hydrant has five corners 72 degrees apart, starting at 90 so that one points up.
 */
export const utilities = folder(
  'Utilities',
  { collection: 'OutdoorUtilities' },
  symbol('Utility Pole', crossarm, { isAnchored: true, keywords: 'pole' }),
  symbol(
    'Broken Pole',
    [
      shape('-160,9 -138,9 -146,4 -134,0 -144,-5 -136,-9 -160,-9,0', DARK_WOOD),
      circle(-160, 0, 12, DARK_WOOD),
      shape('-112,8 176,5 176,-5 -114,-8 -104,-3 -120,1 -106,4', DARK_WOOD),
      rect(140, 0, 7, 96),
      both([22, 43].map((y) => circle(140, y, 4, DARK))),
    ],
    { collection: 'OutdoorUtilities|InvestigationCollision' },
  ),
  symbol('Pole Transformer', [crossarm, circle(0, -20, 13), circle(0, -20, 8, DETAIL), bolt(0, -20, 13)], {
    paint: '#BDBDBD',
  }),
  powerLine,
  symbol('Downed Power Line', [
    curve('-120,-20 -80,30 -40,30 -40,-30 -84,-30 -70,40 0,40 40,-30 84,6', { line: undefined }),
    moved(star(8, 26, 10.4, SIGNAL_YELLOW), 96, 10),
  ]),
  symbol('Guy Wire', [
    segment(0, 112, 92, 2, MAIN),
    box(-6, 0, 6, 126, 0, DARK_WOOD),
    rod('50,52 84,12', 6, SIGNAL_YELLOW),
    merged(circle(92, 3, 5), circle(92, 3, 2)),
    segment(-16, 0, 108, 0),
  ]),
  symbol('Pad Transformer', [rect(0, 0, 48, 48, 2, STEEL), rect(0, 2, 38, 36, 2), bolt(0, 2, 26)], GREEN),
  symbol('Transmission Tower', [
    pair(band('70,0 16,130 8,300', 7)),
    line('-70,0 34,86 -16,130 14,180 -12,215 0,300'),
    line('70,0 -34,86 16,130 -14,180 12,215 0,300'),
    [150, 205, 260].map((y, i) => [
      shape(`${-110 + 14 * i},${y} 0,${y + 20} ${110 - 14 * i},${y}`),
      pair(box(98 - 14 * i, y - 18, 104 - 14 * i, y, 0, DARK)),
    ]),
  ]),
  symbol('Cell Tower', [
    pair(band('30,0 6,150', 5)),
    line('-30,0 22,50 -14,98 6,150'),
    line('30,0 -22,50 14,98 -6,150'),
    box(-26, 138, 26, 143, 0, DARK),
    [-24, -8, 8, 24].map((x) => box(x - 4.4, 122, x + 4.4, 162, 1)),
    pair([44, 60].map((r) => moved(curve([polar(r, -38), polar(r * 1.27, 0), polar(r, 38)], MAIN), 0, 142))),
  ]),
  symbol(
    'Fire Hydrant',
    [
      slab(-9.5, 9.5, 4.6, 0.8),
      box(-3.4, -9.6, 3.4, 0, 0.8),
      circle(0, 0, 6.4),
      circle(0, 0, 4.2, DETAIL),
      shape(
        times(5, (i) => polar(1.7, 90 + 72 * i)),
        DARK,
      ),
    ],
    { paint: '#D32F2F', line: 0.5, keywords: 'water' },
  ),
  symbol(
    'Manhole',
    [
      circle(0, 0, 15),
      circle(0, 0, 12.5, DETAIL),
      circle(0, 0, 4, DETAIL),
      merged(around(12, segment(6, 0, 10.6, 0, MAIN))),
    ],
    { paint: '#D9D9D9' },
  ),
  symbol(
    'Storm Drain',
    [rect(0, 0, 36, 24, 1), merged(spread(-13.5, 13.5, 7, (x) => rect(x, 0, 2.4, 18, 1, DARK)))],
    { paint: '#D9D9D9', align: 'street' },
  ),
  symbol(
    'Water Meter',
    [
      rect(0, 0, 20, 13, 2),
      rect(0, 0, 18, 11, 1.4, DETAIL),
      circle(-3.6, 0, 4.4, LIGHT),
      around(8, segment(3.2, 0, 4, 0)).map((part) => moved(part, -3.6)),
      segment(-3.6, 0, -1.6, 2.2, MAIN),
      icon('maki/water', 5, 0, 6),
    ],
    { paint: '#6FA8DC' },
  ),
  symbol('Water Valve', [circle(0, 0, 4), circle(0, 0, 3.3, DETAIL), letters('W', 0, 0, 3.2)], {
    paint: '#6FA8DC',
  }),
  symbol(
    'Utility Cabinet',
    [
      box(-26, 0, 26, 4, 0, STEEL),
      box(-24, 4, 24, 44, 1),
      segment(0, 4, 0, 44, MAIN),
      pair(merged(spread(32, 40, 4, (y) => segment(6, y, 18, y, MAIN))), box(2, 18, 4, 25, 0.6, DARK)),
      pair(bolt(12, 19, 13)),
    ],
    { paint: '#A6B5A6', line: 0.9 },
  ),
  symbol(
    'Phone Pedestal',
    [box(-6, 0, 6, 36, 1), shape('-8,34 -8,38,4 8,38,4 8,34'), icon('maki/telephone', 0, 20, 9, WHITE)],
    GREEN,
  ),
  symbol(
    'Pipeline Marker',
    [
      slab(-30, 30, 12, 0, STEEL),
      pair(box(26, -8, 31, 8, 1, DARK)),
      segment(-36, 12, 36, 12),
      box(-7, 12, 7, 66, 7),
      box(-7, 22, 7, 54, 0, LIGHT),
      icon('temaki/gas', 0, 38, 22),
    ],
    { paint: PALETTE.yellow, line: 0.9 },
  ),
  symbol(
    'EV Charger',
    [
      box(-12, 0, 12, 3, 1, DARK),
      box(-10, 3, 10, 60, 4),
      bolt(0, 40, 20),
      curve('10,30 24,30 26,4 17,4 17,44', MAIN),
      box(15, 44, 20, 52, 1, DARK),
    ],
    { paint: '#2EB24B', line: 1 },
  ),
)
