/** Shops and bars, from above unless it hangs or stands at a wall. */
import { folder } from '../../catalog'
import {
  around,
  BRASS,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  GLASS,
  LIGHT,
  MAIN,
  merged,
  moved,
  pair,
  planks,
  rect,
  ribs,
  ring,
  rod,
  SIGNAL_BLUE,
  SIGNAL_RED,
  SIGNAL_YELLOW,
  STEEL,
  scaled,
  segment,
  shape,
  spread,
  times,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { PALETTE } from '../../palette'
import { letters } from '../../parts/letters'
import { keys, piece, placed, portable, row, stool } from './pieces'

/** Goods on a shelf, side by side. */
const GOODS = [PALETTE.red, PALETTE.yellow, '#4A6FA5', '#333333', '#5B8C5A', '#D9D9D9', '#E07B39'].map(filled)
/**
 * The seed stands in for chance, so a shelf comes out the same each time while two shelves differ.
 * JavaScript's % keeps the sign, so the height factor lies between 0.5 and 1, which makes goods 7
 * to 14 high. The colour index needs Math.abs, since goods left of the middle have a negative x
 * and would miss the array. With seed 11, x = -10 gives -110: height 14 * (0.75 - 2/12), about
 * 8.2, and colour 110 % 7 = 5. The 7 has to match the length of GOODS.
 */
const goods = (y: number, seed: number) =>
  row(12, 94, (x, room) =>
    rect(
      x,
      y,
      room * 0.84,
      14 * (0.75 + ((x * seed) % 3) / 12),
      0.4,
      GOODS[Math.abs(Math.round(x * seed)) % 7],
    ),
  )

/**
 * The ring is centred on the origin and the stone starts at y = 2, the ring's inner radius, so it
 * overlaps the band and has to come after it. The whole reaches from -3 to 5.4, which is why the
 * Display Case lowers it by 1.6 to sit near the middle of the glass.
 */
const jewel = [ring(3, 2, BRASS), shape('-2,4 -1,5.4 1,5.4 2,4 0,2', GLASS)]

/**
 * Drawn about the origin because it is used twice: at full size as Cash Register, and at 0.7 on
 * the Checkout Counter, where moving it to 40,11 puts it between y 2.6 and 19.4, inside the steel
 * top that runs from 2 to 21. The open drawer comes first, so that the body, which starts at -1,
 * overlaps its upper edge. The coins end at -1.1, just short of the body.
 */
const register = [
  box(-8.4, -12, 8.4, 0, 0.4, STEEL),
  row(4, 15, (x, room) => [rect(x, -8, room * 0.8, 6, 0, filled('#7FB77E')), circle(x, -2.6, 1.5, BRASS)]),
  box(-9, -1, 9, 12, 1),
  box(-6.6, 7.4, 6.6, 10.6, 0.4, filled('#5FD07A')),
  keys(-5.6, 5, 5, 3, 2.8),
]

/**
 * Within a piece, later shapes cover earlier ones, so the order of each list matters: the stools
 * come before the bar, the goods after their shelf. Shapes without a style take the paint of the
 * piece, such as the green cloth of the Pool Table. Its rack has i + 1 balls in row i, and (j - i
 * / 2) * 4.8 centres each row: row 3 lies at -7.2, -2.4, 2.4 and 7.2. Balls are 4.6 across, so 0.2
 * stays free between them.
 */
export const shop = folder(
  'Store/Bar',
  {},
  piece('Checkout Counter', [
    box(26, 2, 54, 21, 1, STEEL),
    rect(0, -8, 108, 26, 1),
    box(-51, -18, 8, 2, 1, DARK),
    merged(ribs(-46, 4, 11, 0.1)),
    [-40, -22, -6].map((x, i) => rect(x, -8 + 3 * (i % 2), 9 - 2 * i, 9, 0.6, GOODS[i])),
    rect(17, -8, 10, 12, 0.6, GLASS),
    moved(scaled(register, 0.7), 40, 11),
  ]),
  portable('Cash Register', register, { collection: 'IndoorFurnishings|ObjectsOther' }),
  placed('Store Shelves', [
    rect(0, 0, 96, 36, 0.6),
    goods(9.6, 7),
    goods(-9.6, 11),
    rect(0, 0, 96, 2, 0, DARK),
  ]),
  piece('Display Case', [
    rect(0, 0, 70, 20, 0.6),
    rect(0, 0, 65, 15, 0.4, GLASS),
    moved(jewel, -20, -1.6),
    moved(jewel, -10, -1.6),
    merged(circle(6, 0, 5, BRASS), circle(6, 0.6, 4)),
    circle(6, -5, 1.4, SIGNAL_RED),
    [18, 23].map((x) => segment(x, -5, x + 6, 5, MAIN)),
  ]),
  portable(
    'Shopping Cart',
    [
      pair(both(rect(13, 9.6, 5, 2, 0.8, DARK))),
      rod('-19,-11 -19,11', 2, SIGNAL_RED),
      both(rod('-19,9 -15,9', 1.2, STEEL)),
      shape('-16,11,1 20,8,2 20,-8,2 -16,-11,1'),
      merged(ribs(-11, 15, 7, 17), planks(-16, 20, 5, 15)),
    ],
    { collection: 'IndoorFurnishings|ObjectsOther' },
  ),
  placed('Bar Counter', [
    spread(-62, 42, 6, (x) => stool(x, -18)),
    shape('-72,27,1 72,27,2 72,-27,2 52,-27,2 52,3,3 -72,3,1', WOOD),
    box(-18, 13, 14, 23, 1, DARK),
    [-12, -2, 8].map((x) => rod(`${x},19 ${x},11`, 3, STEEL)),
    [-56, -40, 30].map((x) => [circle(x, 10, 4, SIGNAL_YELLOW), circle(x, 10, 2.4, WHITE)]),
  ]),
  placed(
    'Bar Stool',
    [
      around(4, rod('0,0 0,7', 1, DARK)),
      ring(7.5, 6.7, DARK),
      circle(0, 0, 5.6, STEEL),
      circle(0, 0, 4.8),
      around(4, curve('0,0.8 0.6,2.6 0,4.4')),
      circle(0, 0, 0.7, DARK),
    ],
    { paint: PALETTE.clothRed },
  ),
  placed(
    'Restaurant Booth',
    [
      pair(
        box(22, -24, 39, 24, 2),
        box(34, -24, 39, 24, 2, DARK),
        merged([-8, 8].map((y) => segment(22, y, 34, y))),
      ),
      rect(0, 0, 40, 46, 2, LIGHT),
      pair(both([circle(11, 11, 6, STEEL), circle(11, 11, 3.6, DETAIL)])),
    ],
    { paint: PALETTE.clothRed },
  ),
  placed(
    'Pool Table',
    [
      rect(0, 0, 100, 56, 4, WOOD),
      rect(0, 0, 90, 46),
      both([-45, 0, 45].map((x) => circle(x, 23, 3.4, DARK))),
      times(4, (i) =>
        times(i + 1, (j) => circle(18 + i * 4.2, (j - i / 2) * 4.8, 2.3, GOODS[(i + 2 * j) % 7])),
      ),
      circle(-14, 0, 2.3, LIGHT),
      rod('-18,-1 -42,-8', 1.4, DARK),
    ],
    { paint: '#2E8B57' },
  ),
  placed('ATM', [
    rect(0, 0, 32, 24, 1),
    box(-16, 6, 16, 12, 1, SIGNAL_BLUE),
    letters('ATM', 0, 9, 4.4, WHITE),
    box(-13, -6, 2, 4, 0.6, GLASS),
    keys(5.6, 2.6, 3, 4, 2.8),
    box(-11, -9, 0, -7.6, 0, DARK),
    box(-10, -12, -1, -8.4, 0, filled('#7FB77E')),
  ]),
  placed(
    'Vending Machine',
    [
      rect(0, 0, 39, 72, 1.5),
      box(-16, -18, 9, 32, 1, LIGHT),
      [26, 16, 6, -4, -14].map((y, i) => [
        [-12, -5.5, 1, 6].map((x, j) => rect(x - 0.4, y, 4.6, 7, 0.8, GOODS[(3 * i + j) % 7])),
        segment(-16, y - 4, 9, y - 4),
      ]),
      keys(11.6, 12, 2, 4, 3.4),
      box(-14, -32, 7, -23, 1, DARK),
    ],
    { paint: PALETTE.red },
  ),
  portable(
    'Security Camera',
    [
      box(-6, -4, -5, 1, 0.2, DARK),
      rod('-5,-2.6 -1,-2.6,1 -1,0', 1, STEEL),
      turned(
        [rect(0.6, 1.4, 8.6, 3, 0.6), box(-4.4, 2.6, 6, 3.6, 0.3, DARK), rect(5, 1.3, 1, 2.2, 0.3, DARK)],
        -12,
      ),
      circle(3.4, 0.5, 0.4, SIGNAL_RED),
    ],
    { collection: 'IndoorFurnishings|RoadwaySignals|ObjectsOther|InspectionBuilding' },
  ),
)
