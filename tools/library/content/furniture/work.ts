/** Offices, schools, clinics and workshops, and what cleans them. */
import { folder } from '../../catalog'
import {
  around,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DARK_WOOD,
  DETAIL,
  filled,
  GLASS,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  planks,
  rect,
  ribs,
  ring,
  rod,
  SIGNAL_BLUE,
  SIGNAL_ORANGE,
  SIGNAL_RED,
  SIGNAL_YELLOW,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { person } from '../../parts/pictograms'
import { cross } from '../../parts/plates'
import { straps, stretcher } from '../../parts/things'
import { chair, keys, piece, placed, portable, row, stool } from './pieces'

/**
 * Drawn about the origin, 28 wide by its points, and shared by the Trash Bag and the Dumpster, so
 * a change here shows in both. The open half of the Dumpster runs from x 1 to 34 and from y -19 to
 * 19. A bag at 0.6 is 8.4 to each side, so the one at x = 10 covers 1.6 to 18.4 and the one at 25
 * covers 16.6 to 33.4. A wider bag would stick out over the rim. The red tie comes after body and
 * neck to cover the place where they meet, and the folds are white to stand out from the dark
 * fill.
 */
const bag = [
  blob('-13,-11 0,-13 13,-11 14,3 4,8 -4,8 -14,3', filled('#4A4A4A')),
  shape('-2.4,7 -6,13 0,11 6,13 2.4,7', filled('#4A4A4A')),
  rod('-3,7.4 3,7.4', 1.6, SIGNAL_RED),
  merged(
    ['-1,6 -6,2 -8,-5', '1,6 6,1 7,-6', '0,6 1,0 -1,-7'].map((way) =>
      curve(way, { line: 'detail', stroke: '#FFFFFF' }),
    ),
  ),
]
/**
 * White, because the Wet Floor Sign lays it over a dark triangle, and it must come after that
 * triangle to be seen. It keeps its own large scale here and is shrunk only there, to 0.19, so ten
 * units of the figure become 1.9 on the sign. Whoever changes the angles or the lean should check
 * that the limbs still fit: the triangle is 10.4 wide at its foot and runs to a point at the top.
 */
const slipping = person(
  WHITE,
  [
    [-150, -170],
    [100, 130],
  ],
  [
    [40, 20],
    [85, 70],
  ],
  { lean: -50 },
)
/**
 * A fixed fill for the boxes on the Pallet Rack, so they keep their colour whatever paint the
 * piece is given. The dark strip across each box is a separate shape laid on top.
 */
const CARDBOARD = filled('#D9B48A')

/**
 * The School Desk borrows the chair, shifts it by 6 and then turns it by 90 degrees, so the shift
 * ends up along x and the chair stands left of the desk. Turning first would leave it beside the
 * wrong edge. The map keeps only the outlines and gives all parts one blue fill, dropping the
 * chair's own styles. In the Lockers, x < 20 leaves false in the drawing for the open locker, so
 * the helpers have to go on skipping such values. The Cafeteria Table comes after its stools and
 * covers their inner edges.
 */
export const office = folder(
  'Office/School',
  {},
  placed('Office Chair', [
    around(5, rod('0,0 0,11', 2, DARK), circle(0, 11.4, 1.6, DARK)),
    circle(0, -0.6, 8.6),
    pair(rod('9,-3 9,4', 2, DARK)),
    blob('-8,6.4 0,9 8,6.4 8,9.4 0,12.4 -8,9.4'),
  ]),
  portable(
    'Computer',
    [
      rect(0, 6, 8, 5, 1, STEEL),
      rect(0, 6.6, 24, 2.4, 0.6, DARK),
      rect(-3, -4.6, 17, 7, 0.8),
      keys(-10.2, -2.6, 9, 3, 1.8),
      oval(9, -4.6, 3.6, 5.6),
      segment(9, -2, 9, -4.4),
    ],
    { collection: 'IndoorFurnishings|ObjectsOther' },
  ),
  placed('File Cabinet', [
    box(-24, -7.5, 4, 7.5, 0.6),
    box(2, -6.4, 21, 6.4, 0.4, STEEL),
    merged(ribs(4, 19, 10, 10.6, MAIN)),
    box(21, -7.5, 23, 7.5, 0.4),
    rect(23.4, 0, 1.2, 5, 0.5, DARK),
  ]),
  portable(
    'Safe',
    [
      pair(box(8, -12, 12, -10)),
      rect(0, 0, 30, 24, 1.5, DARK),
      rect(0, 0, 24, 18, 1),
      moved([around(5, rod('0,0 0,5.4', 1.4, STEEL)), circle(0, 0, 2, DARK)], 4, 0),
      circle(-6.6, 0, 3, STEEL),
    ],
    { collection: 'IndoorFurnishings|ObjectsOther' },
  ),
  placed('School Desk', [
    turned(moved(chair, 0, 6), 90).map(({ d }) => ({ d, style: filled('#5E8FBF') })),
    rod('-6,-10 6,-11', 2, DARK),
    box(0, -12, 16, 12, 2, WOOD),
    rect(8, 0, 9, 12),
    merged([5.6, 8, 10.4].map((x) => segment(x, -4.4, x, 4.4))),
    rod('3,-10 3,-2', 1.2, SIGNAL_YELLOW),
  ]),
  piece('Lockers', [
    row(5, 60, (x, room) => [
      rect(x, 4, room, 16, 0, x > 20 ? STEEL : MAIN),
      x < 20 && [
        merged([9, 7, 5].map((y) => segment(x - 3.4, y, x + 3.4, y))),
        circle(x + 3.4, -1, 0.9, DARK),
      ],
    ]),
    rod('18.6,-4 14,-12', 1.4, DARK),
  ]),
  placed('Cafeteria Table', [both(spread(-60, 60, 6, (x) => stool(x, 21))), rect(0, 0, 144, 30, 2)]),
)

/**
 * pair mirrors left to right and both mirrors top to bottom, so pair(both(...)) makes four of a
 * thing from one corner, as with the castors of the bed and the arms of the Car Lift. The light
 * shoulder of the Oxygen Cylinder repeats the end points of the green body from x = 7 on, so the
 * two outlines must be changed together. On the Pallet, the five inner boards stand 7 apart and
 * are 3.5 wide, so the runners drawn before them show through the gaps. The orange uprights of the
 * Pallet Rack come last, over the load.
 */
export const medicalAndGarage = folder(
  'Medical/Garage',
  {},
  placed('Hospital Bed', [
    pair(both(circle(38, 16, 3, DARK))),
    rect(0, 0, 88, 34, 2, STEEL),
    box(-40, -14, -12, 14, 2),
    box(-12, -14, 40, 14, 2),
    box(-37, -9, -24, 9, 4, DETAIL),
    both(rect(-6, 18, 42, 2, 1, DARK)),
    moved(cross(8, 2.8, SIGNAL_BLUE), 14),
  ]),
  placed('Stretcher', moved([stretcher, straps], -35), { collection: 'IndoorFurnishings|VehicleEmergency' }),
  portable('Oxygen Cylinder', [
    rod('11,0 13,0 14.6,-1.8', 0.5, DARK),
    rect(11.4, 0, 2.2, 3, 0.5, STEEL),
    shape('-15,2.5,1 7,2.5,2 10.6,1,1 10.6,-1,1 7,-2.5,2 -15,-2.5,1', filled('#3E9B4F')),
    shape('5,2.5 7,2.5,2 10.6,1,1 10.6,-1,1 7,-2.5,2 5,-2.5', LIGHT),
    letters('O2', -5, 0, 3.4, WHITE),
  ]),
  piece(
    'Workbench',
    [
      rect(0, 0, 72, 24, 0.6, WOOD),
      merged(planks(-36, 36, 2, 8)),
      box(-30, -15, -18, -5, 1, STEEL),
      box(-30, -9, -18, -7, 0, DARK),
      rod('-24,-15 -24,-18', 1.6, DARK),
      turned([rod('2,0 22,0', 2.4, SIGNAL_RED), box(20, -4.6, 24, 4.6, 0.8, DARK)], 16),
    ],
    { collection: 'IndoorFurnishings|ObjectsTools' },
  ),
  placed(
    'Car Lift',
    pair(both(rod('58,4 24,46', 8, SIGNAL_YELLOW), circle(24, 46, 8, DARK)), rect(62, 0, 16, 26, 1, DARK)),
    { backdrop: icon('maki/car-repair', 0, 0, 46, DARK) },
  ),
  portable(
    'Pallet',
    [
      [-19, 0, 19].map((y) => rect(0, y, 48, 2, 0, DARK_WOOD)),
      [-21.3, 21.3].map((x) => rect(x, 0, 5.4, 40)),
      spread(-14, 14, 5, (x) => rect(x, 0, 3.5, 40)),
    ],
    { paint: WOOD.fill },
  ),
  placed('Pallet Rack', [
    pair(rect(27, 0, 47, 40, 0, filled('#8A6240')), merged(planks(3.5, 50.5, 5, 36))),
    both([-38, -16].map((x) => [rect(x, 8.6, 20, 16, 0.4, CARDBOARD), rect(x, 8.6, 3, 16, 0, DARK)])),
    both([13, 27, 41].map((x) => [circle(x, 8.6, 6.8), circle(x, 8.6, 5, DETAIL)])),
    [-52, 0, 52].map((x) => rect(x, 0, 4, 42, 0, SIGNAL_ORANGE)),
  ]),
)

/**
 * Pieces that set a collection of their own name IndoorCleaning in it again. The strands of the
 * mop are computed: each starts near the clamp at x = 13, bends at 19 and spreads to its y, and i
 * % 2 makes every other one shorter. The first, y = -6.6, runs from 13,0.35 to 27,-6.6, the
 * second, y = -4, from 13,1 to 24,-4. The bristles of the Broom fan out in the same spirit, since
 * their far end is at y * 1.4: a line that starts at 3.6 ends at 5.04, still inside the yellow
 * head.
 */
export const cleaning = folder(
  'Cleaning',
  { collection: 'IndoorCleaning' },
  placed(
    'Trash Can',
    [
      ring(8, 6.4, DARK),
      circle(0, 0, 6.4, STEEL),
      shape('-4.6,0 -3,3.6 0.6,2.6 2,4.6 4.4,1.4 3.4,-2.6 0.6,-1.6 -2,-4.4'),
      merged(line('-3,3.6 -1,0 0.6,-1.6'), line('4.4,1.4 1,1 -1,0')),
    ],
    { collection: 'IndoorCleaning|RoadwayRoadside' },
  ),
  portable('Trash Bag', bag, { collection: 'IndoorCleaning|ObjectsOther' }),
  placed(
    'Wheeled Trash Bin',
    [
      both(rect(-12, 12, 9, 4, 1, DARK)),
      rod('-17,-10 -17,10', 1.8, DARK),
      rect(1, 0, 32, 24, 2),
      segment(-10, -12, -10, 12),
      icon('maki/waste-basket', 4, 0, 18, WHITE),
    ],
    { paint: '#3E7D4F' },
  ),
  placed(
    'Dumpster',
    [
      both(box(-30, 21, 30, 25.5, 0, DARK)),
      rect(0, 0, 72, 42, 1),
      box(-34, -19, -1, 19, 1),
      merged([-28, -21, -14, -7].map((x) => segment(x, -16, x, 16))),
      box(1, -19, 34, 19, 0, STEEL),
      moved(scaled(bag, 0.6), 10, 7),
      moved(scaled(bag, 0.6), 25, 9),
      moved(scaled(bag, 0.72), 18, -8),
    ],
    { paint: '#3E7D4F', collection: 'IndoorCleaning|RoadwayRoadside' },
  ),
  portable('Bleach Jug', [
    rect(0, 5.2, 3.4, 1.6, 0.3, SIGNAL_BLUE),
    merged(
      shape('-3.5,-6,0.8 3.5,-6,0.8 3.5,1.6,1.6 1.5,4.4 -1.5,4.4 -3.5,1.6,1.6'),
      shape('1.1,2.4,0.4 2.6,1,0.4 2.6,-1.4,0.4 1.1,-1.4,0.4'),
    ),
    box(-2.8, -5, 2.8, -2, 0.2, SIGNAL_BLUE),
    letters('Cl', 0, -3.5, 1.9, WHITE),
  ]),
  portable('Mop and Bucket', [
    [-6.6, -4, -1.4, 1.4, 4, 6.6].map((y, i) =>
      rod(`13,${2 + y / 4} 19,${1 + y},5 ${27 - (i % 2) * 3},${y}`, 1.7, STEEL),
    ),
    rod('-8,4 13,2', 1.5, WOOD),
    rect(13, 2, 3, 6, 0.6, DARK),
    circle(-19, 0, 8, SIGNAL_YELLOW),
    circle(-19, 0, 6.4, GLASS),
    rect(-19, 4, 11, 5, 0.6, DARK),
  ]),
  portable('Broom', [
    rod('-27,0 10,0', 1.5, WOOD),
    shape('8,-2 8,2 13,5,1 13,-5,1', SIGNAL_RED),
    shape('13,4.6 27,6.4 26,3 27,0 26,-3 27,-6.4 13,-4.6', SIGNAL_YELLOW),
    merged(spread(-3.6, 3.6, 5, (y) => segment(14, y, 25, y * 1.4))),
  ]),
  portable('Towel', [
    shape(
      '-20,-9,2 -12,-13.5,3 0,-11,9 13,-13.5,3 20,-6,3 18,3,9 20,11,2 8,13.5,6 -4,11,9 -17,13.5,3 -18,2,9',
    ),
    curve('-15,11 -10,2 -14,-4 -10,-12', { line: undefined, stroke: '#2B6CB0' }),
    curve('-12.6,11 -7.6,2 -11.6,-4 -7.6,-11.6', { line: undefined, stroke: '#2B6CB0' }),
    merged(['-3,9 2,2 0,-7', '5,11 9,5 16,4', '4,-9 8,-3 15,-4'].map((fold) => curve(fold))),
  ]),
  placed(
    'Wet Floor Sign',
    [
      shape('-5.8,-12.5 -4.8,12.5,2 4.8,12.5,2 5.8,-12.5 4,-12.5 3.4,-10 -3.4,-10 -4,-12.5'),
      rect(0, 11, 3.6, 1, 0.5, DARK),
      shape('-5.2,-5.4,0.6 0,8.4,0.6 5.2,-5.4,0.6', DARK),
      moved(scaled(slipping, 0.19), 0.6, -4.6),
      segment(-3.4, -7.6, 3.4, -7.6, MAIN),
    ],
    { paint: PALETTE.yellow },
  ),
  portable('Vacuum Cleaner', [
    curve('-20,0 -14,7 -4,5 2,0', { line: undefined }),
    rod('-22,0 0,0', 2, DARK),
    slab(-4, 15, 9, 4),
    slab(-1, 8, 6, 3, GLASS),
    box(14, -6.5, 22, 6.5, 1.6, DARK),
    rect(18, 0, 3, 9, 0.8, STEEL),
  ]),
)
