/** What is used against a fire. */
import { folder } from '../../catalog'
import {
  around,
  BRASS,
  band,
  box,
  circle,
  curve,
  DARK,
  type Drawing,
  filled,
  MAIN,
  merged,
  moved,
  rect,
  ribs,
  rod,
  SIGNAL_RED,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { PALETTE } from '../../palette'
import { fan, ladder } from '../../parts/fittings'
import { letters } from '../../parts/letters'
import { RED, YELLOW } from '../../parts/plates'
import { strewn } from '../../parts/scatter'
import { WATER } from '../../parts/water'
import { exhibit, symbol } from '../../symbols'
import { extinguisher } from './safety'

/** On its foot at the origin. */
const cylinder = (width: number, height: number) =>
  shape(
    `${-width / 2},0,1 ${-width / 2},${height},${width / 2.4} ${width / 2},${height},${width / 2.4} ${width / 2},0,1`,
  )
const valve = (y: number) => [
  box(-0.8, y - 0.4, 0.8, y + 1.2, 0, STEEL),
  rod(`-0.8,${y + 1.4} 4,${y + 2.8}`, 0.7, DARK),
  rod(`-0.4,${y + 0.8} 3.6,${y + 0.6}`, 0.6, DARK),
]

export const extinguishers = folder(
  'Extinguishers',
  { collection: 'ObjectsSuppression|ObjectsTools' },
  exhibit(
    'Fire Extinguisher',
    [
      rod('-0.4,17 -4,17,2 -4,6', 0.8, DARK),
      cylinder(6, 16.4),
      box(-3, 5, 3, 11, 0, WHITE),
      valve(16.6),
      circle(1.4, 16.9, 0.8, WHITE),
    ],
    { paint: RED },
  ),
  exhibit(
    'CO2 Extinguisher',
    [
      rod('-0.4,21 -5,21,2 -7,15', 0.8, DARK),
      cylinder(6, 20),
      valve(20.4),
      shape('-7.6,15 -6.4,15 -4,4 -10,4', DARK),
      letters('CO2', 0, 11, 2.6, WHITE, 5),
    ],
    { paint: RED },
  ),
  exhibit(
    'Wheeled Extinguisher',
    [
      rod('-8,8 -8,46,4 -14,50', 1.6, DARK),
      moved(cylinder(16, 42), 2, 6),
      box(-6, 20, 10, 30, 0, WHITE),
      rod('2,50 12,50,4 14,40,4 11,24', 1.6, DARK),
      box(0.4, 47, 3.6, 52, 0, STEEL),
      circle(2, 9, 9),
      circle(2, 9, 6.6, WHITE),
      moved(around(6, segment(0, 0, 6.6, 0)), 2, 9),
      circle(2, 9, 1.6, DARK),
    ],
    { paint: RED },
  ),
  symbol(
    'Kitchen Hood System',
    [
      rect(0, 0, 96, 48, 1),
      box(-44, -20, 14, 20, 0, STEEL),
      [-29, -1].map((x) => [-10, 10].map((y) => [circle(x, y, 8, DARK), circle(x, y, 3, STEEL)])),
      rod('-40,0 20,0', 2.4, SIGNAL_RED),
      [-29, -15, -1].map((x) => shape(`${x - 2},1 ${x + 2},1 ${x + 4},-5 ${x - 4},-5`, BRASS)),
      rect(31, 0, 26, 40, 2, SIGNAL_RED),
      moved(extinguisher, 31),
    ],
    { line: 1 },
  ),
)

const coupling = (x: number, y: number, width: number, degrees = 0): Drawing =>
  moved(
    turned(
      [rect(0, 0, width * 0.9, width * 1.3, 0.2 * width, STEEL), ribs(-width / 4, width / 4, 3, width * 1.3)],
      degrees,
    ),
    x,
    y,
  )

export const hoses = folder(
  'Hoses/Nozzles',
  { collection: 'ObjectsSuppression|ObjectsTools' },
  symbol(
    'Attack Hose Line',
    [
      rod('-146,0 -120,0,40 -90,48,40 -30,-48,40 30,48,40 80,-42,40 120,0,30 132,0', 8, MAIN),
      coupling(-146, 0, 9),
      shape(aboutX('128,4 138,4 142,7 150,7'), DARK),
    ],
    { paint: PALETTE.ochre, line: 1 },
  ),
  symbol('Supply Hose, Straight', [slab(-56, 56, 7), coupling(-56, 0, 6), coupling(56, 0, 6)], {
    paint: YELLOW,
    line: 0.6,
  }),
  symbol(
    'Supply Hose, Bend',
    [band('0,3.5 56.5,3.5,53 56.5,60', 7), coupling(3, 3.5, 6), coupling(56.5, 57, 6, 90)],
    { paint: YELLOW, line: 0.6 },
  ),
  exhibit(
    'Hose Roll',
    [rod('0,-9 9,-9', 2, MAIN), [10, 8, 6, 4, 2].map((r) => circle(0, 0, r)), coupling(10, -9, 2.4)],
    { paint: YELLOW },
  ),
  symbol(
    'Hose Reel',
    [
      rod('9,0 12,-2,2 12,-10', 1.6, DARK),
      shape('10.6,-9 13.4,-9 12.8,-14 11.2,-14', BRASS),
      circle(0, 0, 12),
      merged([10.4, 8.8, 7.2, 5.6].map((r) => circle(0, 0, r, DARK))),
      circle(0, 0, 3, SIGNAL_RED),
      circle(0, 0, 1, STEEL),
    ],
    { paint: RED },
  ),
  exhibit(
    'Fog Nozzle',
    [
      rod('1,2 1,6,2 -4,6,2 -4,2', 0.9, DARK),
      shape('-5,-1.4 -5,-6,0.8 -2.4,-6,0.8 -1.6,-1.4', DARK),
      slab(-6, 1, 3.4, 0.6, STEEL),
      shape(aboutX('1,1.8 3,3.2 6,3.2')),
      spread(-2.6, 2.6, 5, (y) => rect(5.6, y, 1.4, 0.8, 0, DARK)),
    ],
    { paint: '#E2562B' },
  ),
  exhibit(
    'Ground Monitor',
    [
      around(4, turned([slab(4, 15, 2.6, 0, STEEL), circle(15, 0, 2, DARK)], 45)),
      slab(-15, -6, 7, 0, STEEL),
      shape(aboutX('13,2 24,7'), WATER),
      circle(0, 0, 6.4),
      shape(aboutX('-2,3.6 9,2.4 13,2.4')),
      slab(12, 14, 6, 0.5, DARK),
    ],
    { paint: RED },
  ),
  symbol(
    'Hose Stream',
    [
      shape(aboutX('-170,2 120,45 152,40,20 162,0')),
      [-0.7, -0.25, 0.25, 0.7].map((t) => band(`-150,${3 * t} 120,${36 * t}`, 3, WHITE)),
      moved(
        strewn(11, 52, 74, (seed) => circle(0, 0, 2 + (seed % 3), WATER)),
        152,
      ),
      shape(aboutX('-180,6 -166,4'), DARK),
    ],
    { paint: '#7DBBE6', opacity: 0.75, line: 1 },
  ),
)

export const pumps = folder(
  'Pumps/Water',
  { collection: 'ObjectsSuppression|ObjectsTools' },
  exhibit(
    'Portable Pump',
    [
      merged(rect(0, 0, 26, 20, 3, DARK), rect(0, 0, 23.6, 17.6, 2)),
      rect(-3.6, 0, 13, 13, 1),
      ribs(-8, -2, 5, 9),
      circle(0, 0, 2.6, DARK),
      circle(7, 0, 4.6, STEEL),
      [-5, 5].map((y) => rect(11, y, 6, 4, 0.4, BRASS)),
    ],
    { paint: RED },
  ),
  symbol(
    'Portable Water Tank',
    [
      rect(0, 0, 120, 120, 4),
      rect(0, 0, 108, 108, 10, WATER),
      [-24, 0, 24].map((y) => curve(`-30,${y} -18,${y + 8} -6,${y - 8} 6,${y + 8} 18,${y - 8} 30,${y}`)),
      around(4, turned(slab(58, 82, 6, 0, STEEL), 45)),
    ],
    { paint: '#E2562B', line: 1 },
  ),
  exhibit(
    'Ventilation Fan',
    [
      rod('-11,10 -11,16,2 11,16,2 11,10', 1.2, DARK),
      [-8, 8].map((x) => circle(x, -12, 2.6, DARK)),
      rect(0, 1, 24, 24, 2),
      moved(fan(10.6, 5), 0, 1),
    ],
    { paint: YELLOW },
  ),
  exhibit('Extension Ladder', [
    moved(ladder(126, 17, 8), -33),
    rod('-92,0 26,0', 1.2, filled('#E2562B')),
    moved(ladder(130, 12, 8), 31),
    circle(26, 0, 3, SIGNAL_RED),
  ]),
)
