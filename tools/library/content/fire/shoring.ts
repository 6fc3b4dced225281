/** Timber, steel and cushions that hold up a building, a trench or a vehicle, after rescue shoring guides. */
import { folder } from '../../catalog'
import {
  band,
  box,
  circle,
  DARK,
  type Drawing,
  figuresOf,
  filled,
  flat,
  moved,
  pair,
  rect,
  rod,
  STEEL,
  scaled,
  shape,
  spread,
  turned,
} from '../../figures'
import { carFromSide } from '../../parts/pictograms'
import { at } from '../../parts/scatter'
import { midsize } from '../../parts/vehicles/cars'
import { symbol } from '../../symbols'

const PLYWOOD = filled('#B98A55')
const WALL = filled('#BDBDBD')
const STRAP = filled('#E8762D')
const CONCRETE = filled('#A9A9A9')

/** A car from behind, which leaves the symbol's colour to what holds it. */
const wreck = figuresOf(midsize.views?.rear).map(({ d, style }) => ({ d, style: { ...WALL, ...style } }))

/** Timber is 6 in thick. */
const timber = (name: string, ...drawing: Drawing[]) => symbol(name, drawing, { paint: '#DDB47E', line: 0.8 })
const post = (x: number, from: number, to: number) => box(x - 3, from, x + 3, to)
const beam = (from: number, to: number, y: number) => box(from, y - 3, to, y + 3)

export const rescueShoring = folder(
  'Rescue Shoring',
  { collection: 'ObjectsShoring' },
  timber(
    'T-Spot Shore',
    post(0, 6, 66),
    beam(-18, 18, 69),
    beam(-18, 18, 3),
    [-1, 1].map((side) =>
      moved(shape(`-13,${6 * side} 13,${6 * side} 0,${-9 * side}`, PLYWOOD), 0, side > 0 ? 60 : 12),
    ),
  ),
  timber(
    'Vertical Shore',
    shape('-60,96 -60,78 -4,78 -9,84 -2,89 -9,96', CONCRETE),
    shape('60,96 60,78 2,78 -3,84 4,89 7,96', CONCRETE),
    box(-60, 0, 60, 6, 0, CONCRETE),
    ['-40,16 -4,70', '40,16 4,70'].map((brace) => band(brace, 4, PLYWOOD)),
    [-44, 0, 44].map((x) => [
      box(x - 5, 15, x + 5, 72),
      shape(`${x - 9},12 ${x + 9},12 ${x + 9},17`, PLYWOOD),
    ]),
    [9, 75].map((y) => beam(-56, 56, y)),
  ),
  timber(
    'Crib Stack',
    [-7, 7].map((x) => box(x - 3, -12, x + 3, 12)),
    [-7, 7].map((y) => beam(-12, 12, y)),
  ),
  timber(
    'Horizontal Shore',
    pair(box(24, 0, 30, 72, 0, WALL), box(19, 2, 24, 70, 0, PLYWOOD)),
    [12, 36, 60].map((y) => beam(-19, 19, y)),
  ),
  timber(
    'Raker Shore',
    box(50, 0, 60, 144, 0, WALL),
    band('-50,4 46,118', 7),
    band('6,4 46,50', 5),
    box(43, 0, 50, 136),
    beam(-60, 50, 3),
  ),
  symbol(
    'Trench Shoring',
    [
      rect(0, 0, 96, 48),
      [-26, 0, 26].map((x) => box(x - 2.6, -16, x + 2.6, 16, 0, STEEL)),
      [-18, 18].map((y) => rect(0, y, 84, 4, 0, PLYWOOD)),
    ],
    { paint: '#8A6A4F', line: 1 },
  ),
  symbol(
    'Trench Box',
    [
      rect(0, 0, 232, 46, 0, filled('#8A6A4F')),
      pair([94, 108].map((x) => box(x - 3, -22, x + 3, 22, 0, STEEL))),
      [-25, 25].map((y) => rect(0, y, 240, 10)),
    ],
    { paint: '#F2C230', line: 1 },
  ),
  symbol('Step Chock', shape('-12,0 12,0 12,2 6,2 6,4 0,4 0,6 -6,6 -6,8 -12,8'), {
    paint: '#F2C230',
    line: 0.4,
  }),
  symbol(
    'Vehicle Strut',
    [
      moved(turned(scaled(wreck, 0.6), 90), 42, 22),
      rod('-22,3 16,3', 2, STRAP),
      band('-22,4 6,30', 9),
      band('0,24.4 18,41', 6, STEEL),
      spread(0, 1, 3, (t) => circle(-14 + 12 * t, 11.4 + 11 * t, 1.4, DARK)),
      shape('12,42 20,34 26,41 22,42 21,46', DARK),
      box(-30, 0, -14, 5, 1, DARK),
    ],
    { paint: '#F2C230', line: 0.6 },
  ),
  symbol(
    'Lifting Air Bag',
    [
      moved(turned(scaled(carFromSide(filled('#C8102E')), 0.64), 25), -3, -2.8),
      rod('10,-9 16,-9,2 16,-12', 1.2, DARK),
      [-10.2, -6.8].map((y) => rect(6, y, 14, 3.4, 1.7)),
      at('1.6,-6.8 10.4,-6.8 1.6,-10.2 10.4,-10.2', rect(0, 0, 3, 1.2, 0, flat('#FFD100'))),
    ],
    { paint: '#2B2B2B' },
  ),
)
