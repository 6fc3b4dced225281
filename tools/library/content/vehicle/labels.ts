/** Marks laid on or beside a vehicle: who sat where, which way it faced, what was lit, where it is damaged. */

import { folder } from '../../catalog'
import {
  arrow,
  BLACK,
  both,
  box,
  centred,
  circle,
  DARK,
  dice,
  figuresOf,
  filled,
  flat,
  line,
  MAIN,
  merged,
  moved,
  PAINT,
  pair,
  polygon,
  rect,
  ring,
  rod,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX, aboutY, type Corner } from '../../outline'
import { PALETTE } from '../../palette'
import { flash } from '../../parts/flames'
import { letters } from '../../parts/letters'
import { carFromSide, person, RUNNING } from '../../parts/pictograms'
import { midsize } from '../../parts/vehicles/cars'
import { symbol } from '../../symbols'
import { backingUp } from '../indicators'

const RED = flat(PALETTE.red)
const DEEP_RED = flat(PALETTE.darkRed)
const GLOW = flat(PALETTE.litRed)
const AMBER = flat(PALETTE.amber)
const FINE = { line: 0.6 }
const INK = { ...FINE, paint: '#000000' }

const tag = (value: number) =>
  symbol(
    'Vehicle Tag V{}',
    [shape(aboutX('-18,12,2 8,12,1 18,0,1')), letters(`V${value}`, -4, 0, 13, BLACK, 22)],
    { value, line: 1 },
  )

/** From left to right, jagged as torn metal. */
const torn = (seed: number, side: 1 | -1): Corner[] => {
  const between = dice(seed)
  return times(12, (i) => [
    between(-1.2, 1.2) - 17.4 + 3.16 * i,
    side * (i % 2 ? between(5, 6) : between(2.6, 4.4)),
  ])
}

/** Marks of damage are laid on a car. It is pale, so that they stand out. */
const damagedCar = figuresOf(scaled(centred(midsize.top), -0.4, 0.4)).map(({ d, style }) => ({
  d,
  style: { fill: '#EEF0F1', ...style, stroke: '#8D9499' },
}))

const slants = (way: 1 | -1) =>
  merged(spread(-14, 14, 15, (x) => rod(`${x - 2 * way},-3.4 ${x + 2 * way},3.4`, 0.35, DEEP_RED)))

const rays = (radius: number, length: number, width: number, style = RED) =>
  merged(times(8, (i) => turned(rod(`${radius},0 ${radius + length},0`, width, style), i * 45)))

/** From the front, to the waist. */
const occupant = [shape(aboutY('9.4,-9 9.4,-1,5 3,2.6,2 2,4'), STEEL), circle(0, 5, 4, flat('#F0CFA8'))]

/** From the side, facing left, on a seat. */
const seated = moved(
  [
    circle(0.4, 5.8, 2.2, BLACK),
    rod('0.6,1.8 1.2,-3,1 -4,-3,1 -5.4,-7', 2.8, BLACK),
    rod('0.4,1.4 -2,-0.8,0.6 -4.6,-0.4', 1.4, BLACK),
    rod('3.8,3.6 4.6,-5.4,1 -1,-5.6', 1.2, BLACK),
  ],
  0.6,
)

/** Widening ahead of a lamp. */
const beam = shape('0,24 480,-10,30 480,96,30 0,34', PAINT)

const zone = (x1: number, y1: number, x2: number, y2: number) => box(x1, y1, x2, y2, 30, RED)

export const labels = folder(
  'Labels',
  { collection: 'VehicleLabels' },
  [1, 2, 3].map(tag),
  symbol(
    'Driver Position',
    [
      circle(0, 0, 9, DARK),
      ring(6.6, 5, WHITE),
      circle(0, 0, 1.8, WHITE),
      merged([0, 180, 270].map((angle) => turned(rod('1,0 5.6,0', 1.6, WHITE), angle))),
    ],
    FINE,
  ),
  symbol('Passenger Position', [circle(0, 0, 9), scaled(seated, 0.86)], FINE),
  symbol('Front of Vehicle', [shape('-9,-3 9,-3 0,9', BLACK), box(-12, -9, 12, -6, 0, BLACK)], {
    ...FINE,
    backdrop: [
      shape('-14,-22 -14,-14.6,5 0,-10.4,40 14,-14.6,5 14,-22'),
      pair(shape('6.6,-12.6 13,-14.6,2 13,-17 7.4,-15', flat(PALETTE.yellow))),
    ],
  }),
  symbol(
    'Contact Damage',
    [shape([...torn(3, 1), ...torn(8, -1).reverse()], filled('#F58F84')), slants(1), slants(-1)],
    { ...FINE, backdrop: moved(damagedCar, -12, 8) },
  ),
  symbol(
    'Induced Damage',
    [
      rect(0, 0, 36, 12, 0, PAINT),
      merged(spread(-13, 13, 5, (x) => rod(`${x - 3},-4.6 ${x + 3},4.6`, 1.6, flat('#B45309')))),
      merged(
        both(spread(-15, 15, 6, (x) => segment(x - 2, 6, x + 2, 6, MAIN))),
        pair(segment(18, -2, 18, 2, MAIN)),
      ),
    ],
    { ...FINE, paint: '#FFC078', backdrop: [moved(damagedCar, 12, 0), moved(flash(9, 13, 6, BLACK), 52, 0)] },
  ),
  symbol(
    'Damage Pointer',
    [shape('-12,-8 -12,8 6,0'), line('9,9 6,5 10,2 6,-2 10,-5 7,-9', { stroke: PALETTE.red })],
    { ...INK, line: 1.6 },
  ),
  backingUp,
  symbol('Headlight Beams', both(beam), { paint: '#FFE45C', opacity: 0.5, align: 'lane' }),
  symbol(
    'Brake Lights On',
    [
      pair(
        shape('20,1 34,2.6,3 34.6,6 20,4.6', GLOW),
        spread(-50, 50, 5, (angle) => turned(rod('27,-5 27,-11', 1.4, GLOW), angle, 27, 5)),
      ),
    ],
    { ...FINE, backdrop: shape('-36,12 -35,1,9 0,-2,90 35,1,9 36,12', STEEL) },
  ),
  symbol(
    'Turn Signal On',
    [rays(6.6, 2.2, 1.3, AMBER), circle(0, 0, 5.8, AMBER), arrow('0,-4 0,4.8', 2, 6.4, BLACK, 4.4)],
    FINE,
  ),
  symbol('Stopped Vehicle', [circle(0, 0, 12), pair(box(2, -6.4, 5.4, 6.4, 0.5, WHITE))], INK),
  symbol('Parked Vehicle', [rect(0, 0, 24, 24, 3), letters('P', 0, 0, 15, WHITE)], {
    ...FINE,
    paint: '#1565C0',
  }),
  symbol(
    'Belted Occupant',
    [
      occupant,
      rod('-6,1.4 6,-7.6', 2.2, RED),
      rod('-9,-7.8 9,-7.8', 2.2, RED),
      rect(5.6, -7.6, 3.4, 3, 0.4, BLACK),
    ],
    FINE,
  ),
  symbol(
    'Unbelted Occupant',
    [
      occupant,
      rod('-8,8.4 -11.6,3,6 -11.6,-5', 1.8, RED),
      rect(-11.6, -7, 3.4, 3.6, 0.6, STEEL),
      [45, -45].map((angle) => moved(turned(rod('-5,0 5,0', 2, BLACK), angle), 0, -4)),
    ],
    FINE,
  ),
  symbol(
    'Ejected Occupant',
    [
      arrow('-21,9 0,21,18 18,18', 3.6, 12, RED),
      moved(turned(person(BLACK, RUNNING.arms, RUNNING.legs), -70), 24, 3),
    ],
    { ...FINE, backdrop: moved(scaled(carFromSide(STEEL), -1.35, 1.35), -33, -10) },
  ),
  symbol(
    'Truck Blind Zones',
    [zone(0, -51, 230, 51), zone(1080, -51, 1440, 51), zone(300, 60, 760, 204), zone(210, -330, 900, -60)],
    { opacity: 0.4, backdrop: [slab(240, 330, 90, 12), slab(350, 1070, 102, 3)] },
  ),
  symbol(
    'High-Voltage Vehicle',
    [
      polygon(3, 30.5, 90, 3.3),
      merged(polygon(3, 28, 90, 2.6, BLACK), polygon(3, 21, 90, 0)),
      shape('2.6,15 -6.6,-0.6 0,0 -4,-10 7.2,3.4 0.6,2.6 6.6,13.2', BLACK),
    ],
    { paint: PALETTE.yellow },
  ),
)
