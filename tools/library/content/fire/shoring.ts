/** Timber, steel and cushions that hold up a building, a trench or a vehicle, after rescue shoring guides. */
import { folder } from '../../catalog'
import {
  band,
  box,
  circle,
  DARK,
  type Drawing,
  filled,
  flat,
  moved,
  painted,
  pair,
  rect,
  rod,
  SIGNAL_ORANGE,
  SIGNAL_RED,
  STEEL,
  scaled,
  shape,
  slab,
  spread,
  turned,
} from '../../figures'
import { PALETTE } from '../../palette'
import { carFromSide } from '../../parts/pictograms'
import { midsize } from '../../parts/vehicles/cars'
import { symbol } from '../../symbols'

const PLYWOOD = filled('#B98A55')
const WALL = filled('#BDBDBD')
const EARTH = filled('#8A6A4F')
const CONCRETE = filled('#A9A9A9')

/** Timber is 6 in thick. */
const timber = (name: string, drawing: Drawing, backdrop?: Drawing) =>
  symbol(name, drawing, { paint: '#DDB47E', line: 0.8, backdrop })
const post = (x: number, from: number, to: number) => box(x - 3, from, x + 3, to)
const beam = (from: number, to: number, y: number) => box(from, y - 3, to, y + 3)

export const rescueShoring = folder(
  'Rescue Shoring',
  { collection: 'ObjectsShoring' },
  timber('T-Spot Shore', [
    post(0, 6, 66),
    beam(-18, 18, 69),
    beam(-18, 18, 3),
    [-1, 1].map((side) =>
      moved(shape(`-13,${6 * side} 13,${6 * side} 0,${-9 * side}`, PLYWOOD), 0, side > 0 ? 60 : 12),
    ),
  ]),
  timber(
    'Vertical Shore',
    [
      ['-42,10 -4,86', '42,10 4,86'].map((brace) => band(brace, 5, PLYWOOD)),
      [-46, 0, 46].map((x) => [
        box(x - 5, 9, x + 5, 90),
        shape(`${x - 9},6 ${x + 9},6 ${x + 9},11`, PLYWOOD),
      ]),
      [3, 93].map((y) => beam(-60, 60, y)),
    ],
    [
      shape('-70,116 -70,96 -4,96 -9,103 -2,109 -9,116', CONCRETE),
      shape('70,116 70,96 2,96 -3,103 4,109 7,116', CONCRETE),
      box(-70, -8, 70, 0, 0, CONCRETE),
    ],
  ),
  timber('Crib Stack', [
    [-7, 7].map((x) => box(x - 3, -12, x + 3, 12)),
    [-7, 7].map((y) => beam(-12, 12, y)),
  ]),
  timber(
    'Horizontal Shore',
    [pair(box(25, 0, 30, 72, 0, PLYWOOD)), [12, 36, 60].map((y) => beam(-25, 25, y))],
    pair(box(30, -2, 40, 74, 0, WALL)),
  ),
  timber(
    'Raker Shore',
    [band('-50,4 56,126', 7), band('6,4 56,58', 5), box(53, 0, 60, 144), beam(-60, 60, 3)],
    box(60, 0, 74, 150, 0, WALL),
  ),
  symbol(
    'Trench Shoring',
    [
      [-28, 0, 28].map((x) => box(x - 3, -19, x + 3, 19, 0, STEEL)),
      [-21.5, 21.5].map((y) => rect(0, y, 96, 5)),
    ],
    { paint: '#D9A867', line: 1, backdrop: rect(0, 0, 116, 48, 0, EARTH) },
  ),
  symbol(
    'Trench Box',
    [
      pair([94, 108].map((x) => box(x - 3, -22, x + 3, 22, 0, STEEL))),
      [-25, 25].map((y) => rect(0, y, 240, 10)),
    ],
    { paint: PALETTE.yellow, line: 1, backdrop: rect(0, 0, 264, 60, 0, EARTH) },
  ),
  symbol('Step Chock', shape('-12,0 12,0 12,2 6,2 6,4 0,4 0,6 -6,6 -6,8 -12,8'), {
    paint: PALETTE.yellow,
    line: 0.4,
  }),
  symbol(
    'Vehicle Strut',
    [
      rod('-22,3 29,3', 2, SIGNAL_ORANGE),
      band('-22,4 8,30', 9),
      band('2,24.8 22,42', 6, STEEL),
      spread(0, 1, 3, (t) => circle(-14 + 13 * t, 11 + 11.2 * t, 1.4, DARK)),
      shape('16,43 24,35 30,42 26,43 25,48', DARK),
      box(-30, 0, -14, 5, 1, DARK),
    ],
    {
      paint: PALETTE.yellow,
      line: 0.6,
      backdrop: moved(turned(scaled(painted(midsize.views?.rear, '#BDBDBD'), 0.84), 90), 72, 31),
    },
  ),
  symbol(
    'Lifting Air Bag',
    [
      rod('-10,-9 -17,-9,2 -17,-12', 1.6, DARK),
      rect(0, 0, 24, 24, 3),
      [0, 90].map((angle) => turned(slab(-9, 9, 3.6, 0, flat(PALETTE.yellow)), angle)),
    ],
    { paint: '#2B2B2B', backdrop: moved(turned(carFromSide(SIGNAL_RED), -25), 24, 13) },
  ),
)
