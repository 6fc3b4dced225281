/** Shipping containers after ISO 668, and what moves them in a port. */
import { folder } from '../../catalog'
import {
  around,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  filled,
  flat,
  GLASS,
  LIGHT,
  MAIN,
  merged,
  moved,
  pair,
  planks,
  rect,
  ribs,
  STEEL,
  type Style,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { aboutX } from '../../outline'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { chassis, fifthWheel, TYRE, tailLamps } from '../../parts/vehicles/cabs'
import { twins, tyres, type Vehicle, vehicle } from '../../parts/vehicles/vehicle'
import { exhibit } from '../../symbols'

const RED = PALETTE.brick
const castings = (from: number, to: number) =>
  [from + 4.5, to - 4.5].map((x) => both(rect(x, 44, 9, 8, 0, DARK)))
const box20 = (from: number, to: number, style: Style = MAIN) => [
  slab(from, to, 96, 0, style),
  ribs(from + 14, to - 14, Math.round((to - from) / 14), 84),
  castings(from, to),
]
const doorEdge = (to: number) => slab(to - 5, to, 78, 0, DARK)

const lockRod = (x: number) => [
  rect(x, 0, 1.8, 98, 0, STEEL),
  rect(x, -12, 9, 2.4, 0, DARK),
  [-44, 44].map((y) => rect(x, y, 4, 4, 0, DARK)),
]

const chassisTop = [
  twins([404, 452], 96, TYRE),
  both(box(4, 12, 484, 20)),
  [10, 240, 478].map((x) => rect(x, 0, 10, 96)),
  [10, 478].map((x) => both(rect(x, 43, 8, 8, 1, DARK))),
  tailLamps(488, 96),
]

const containerChassis: Vehicle = { length: 488, width: 96, top: chassisTop }

const yardTractor: Vehicle = {
  length: 200,
  width: 98,
  top: [
    tyres([38], 96, TYRE, 12),
    twins([160], 98, TYRE),
    chassis(60, 200),
    slab(0, 78, 92, 6),
    box(10, -44, 74, -2, 4, DARK),
    fifthWheel(158),
    box(14, -2, 74, 44, 5),
    box(18, 4, 28, 38, 2, GLASS),
    box(36, 4, 68, 38, 3, STEEL),
  ],
}

const reachStacker: Vehicle = {
  length: 450,
  width: 240,
  top: [
    both(box(140, 40, 200, 82, 14, DARK)),
    both(box(380, 44, 440, 76, 14, DARK)),
    shape(aboutX('150,40,6 450,52,20')),
    slab(380, 450, 90, 12, STEEL),
    moved(turned(box20(-120, 120, filled(RED)), 90), 48),
    slab(30, 66, 120, 4, DARK),
    box(280, -44, 340, -6, 4, GLASS),
    slab(50, 400, 34, 4),
    slab(60, 240, 22, 3),
  ],
}

export const containers = folder(
  'Containers',
  { collection: 'MarineShippingContainers' },
  exhibit('Container, 20 ft', [box20(-119, 119), doorEdge(119)], { paint: RED }),
  exhibit('Container, 40 ft', [box20(-240, 240), doorEdge(240)], { paint: '#4F7FAE' }),
  exhibit(
    'Container, Doors Open',
    [
      slab(-119, 119, 96),
      slab(20, 119, 84, 0, WOOD),
      planks(20, 119, 6, 60),
      ribs(-105, 10, 9, 84),
      castings(-119, 119),
      both(moved(turned([box(0, 0, 47, 6, 1), box(10, 6, 40, 9, 0, DARK)], 62), 117, 45)),
    ],
    { paint: RED },
  ),
  exhibit(
    'Container Doors',
    [rect(0, 0, 96, 102, 1), pair(box(1, -46, 43, 46, 0, DETAIL)), [-34, -14, 14, 34].map(lockRod)],
    { paint: RED },
  ),
  exhibit('Container, Refrigerated', [
    slab(-240, 240, 96),
    segment(-190, -48, -190, 48),
    slab(-240, -192, 96, 0, STEEL),
    circle(-216, 0, 19, DARK),
    moved(around(5, rect(9, 0, 13, 5, 2, WHITE)), -216),
    icon('temaki/snow', 20, 0, 70, flat('#3E86BD')),
    castings(-240, 240),
    doorEdge(240),
  ]),
  exhibit(
    'Tank Container',
    [
      slab(-106, 106, 84, 40, LIGHT),
      both(box(-84, 28, 84, 38, 4, STEEL)),
      merged(spread(-66, 66, 4, (x) => rect(x, 0, 4, 84, 0, DARK))),
      slab(-90, 90, 20, 0, STEEL),
      [-44, 44].map((x) => [circle(x, 0, 9), circle(x, 0, 3.4, DARK)]),
      merged(slab(-119, 119, 96), slab(-110, 110, 84)),
    ],
    { paint: '#3F78B8', collection: 'MarineShippingContainers|MappingHazmat' },
  ),
  vehicle('Container Chassis', containerChassis, {
    paint: '#5B6670',
    collection: 'MarineShippingContainers|VehicleTrailer',
  }),
  vehicle('Yard Tractor', yardTractor, { collection: 'MarineShippingContainers|VehicleCommercial' }),
  vehicle('Reach Stacker', reachStacker, { paint: PALETTE.yellow }),
)
