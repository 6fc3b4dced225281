/** What crews must find in a building in the dark. Small devices are larger than life, so that they print. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  band,
  blob,
  box,
  circle,
  DARK,
  type Drawing,
  filled,
  flat,
  GLASS,
  HEAD_LAMP,
  line,
  MAIN,
  merged,
  moved,
  PAINT,
  pair,
  planks,
  rect,
  ribs,
  ring,
  rod,
  SIGNAL_RED,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  star,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { PALETTE } from '../../palette'
import { ladder } from '../../parts/fittings'
import { flames } from '../../parts/flames'
import { icon } from '../../parts/icons'
import { joined } from '../../parts/joined'
import { lettering, letters } from '../../parts/letters'
import { BLUE, cross, IN_RED, RED, YELLOW } from '../../parts/plates'
import { at } from '../../parts/scatter'
import { exhibit, symbol } from '../../symbols'
import { bell } from './connections'

const handwheel = (radius: number) => [
  ring(radius, radius * 0.72, SIGNAL_RED),
  around(3, slab(-radius * 0.76, radius * 0.76, radius * 0.2, 0, SIGNAL_RED)),
  circle(0, 0, radius * 0.24, STEEL),
]

const GREY = '#BFC4C8'
const ALSO_SAFETY = 'InspectionBuilding|FireSafetyPlan'
const ALSO_HOME = `${ALSO_SAFETY}|InspectionHomeInspection`

export const shutoffs = folder(
  'Shutoffs',
  { collection: ALSO_SAFETY },
  exhibit(
    'Electric Disconnect',
    [
      box(-9, -12, 6, 12, 1),
      box(-7, -10, 4, 10, 0.4),
      icon('temaki/power', -1.5, 0, 13),
      box(6, -3, 7.6, 3, 0, DARK),
      rod('7,0 8.4,8', 1.8, SIGNAL_RED),
    ],
    { paint: GREY, collection: ALSO_HOME },
  ),
  exhibit(
    'Gas Shutoff Valve',
    [
      slab(-12, 12, 5),
      [-6, 6].map((x) => rect(x, 0, 3, 7, 0.4)),
      circle(0, 0, 4.6),
      turned([slab(-2, 11, 2.6, 1, STEEL), slab(-3, 3, 2, 0, DARK)], 50),
    ],
    { paint: YELLOW, collection: ALSO_HOME },
  ),
  exhibit(
    'Water Shutoff Valve',
    [
      slab(-12, 12, 5),
      [-6, 6].map((x) => rect(x, 0, 3, 7, 0.4)),
      moved(handwheel(7), 0, 2),
      icon('maki/water', 9, -5.6, 7, flat('#2F86C9')),
    ],
    { paint: BLUE, collection: ALSO_HOME },
  ),
  exhibit(
    'Emergency Fuel Shutoff',
    [
      rect(0, 0, 18, 24, 1),
      icon('maki/fuel', 0, 5.4, 10, WHITE),
      circle(0, -5.6, 5, WHITE),
      circle(0, -5.6, 3.6),
    ],
    { paint: RED },
  ),
  exhibit(
    'Solar Disconnect',
    [
      rect(0, 0, 18, 24, 1),
      moved([circle(0, 0, 2.2, BLACK), around(8, slab(3, 4.4, 0.8, 0, BLACK))], -4, 7),
      shape('-8,-2 -4.6,4.6 8.4,4.6 5,-2', BLACK),
      spread(0, 1, 2, (t) => band(`${-3.7 + 4.4 * t},-2 ${-0.3 + 4.4 * t},4.6`, 0.7, PAINT)),
      band('-6.4,1.3 6.8,1.3', 0.7, PAINT),
      circle(0, -7.2, 3.8, WHITE),
      moved(turned(slab(-3.4, 3.4, 1.8, 0.4, SIGNAL_RED), 60), 0, -7.2),
    ],
    { paint: YELLOW },
  ),
  exhibit(
    'Emergency Generator',
    [
      slab(-48, 48, 42, 1, DARK),
      slab(-46, 46, 36, 1),
      slab(36, 46, 32, 0, DARK),
      planks(36, 46, 7, 28, { stroke: '#FFFFFF', line: 'detail' }),
      slab(-4, 32, 24, 2, STEEL),
      ribs(2, 26, 5, 16),
      slab(-38, -8, 24, 5, WHITE),
      icon('temaki/power', -23, 0, 20),
      rod('14,12 14,16,2 -40,16', 4, STEEL),
    ],
    { paint: '#4F8A5B', line: 1 },
  ),
)

const housing = rect(0, 0, 24, 24, 1.6)
const redDevice = (name: string, ...drawing: Drawing[]) => exhibit(name, [housing, drawing], { paint: RED })
const ceilingDevice = [circle(0, 0, 12), ring(10.8, 9.8, DARK)]

export const alarms = folder(
  'Alarms/Panels',
  { collection: ALSO_SAFETY },
  exhibit(
    'Smoke Detector',
    [ceilingDevice, at('-4.4,0 0,0 4.4,0', rod('0,-5.6 -1.8,-3.4,s 1.8,0,s -1.8,3.4,s 0,5.6', 1.5, BLACK))],
    { collection: ALSO_HOME },
  ),
  exhibit('Heat Detector', [
    ceilingDevice,
    joined(rod('0,-4 0,7', 4, SIGNAL_RED), circle(0, -4.6, 3.6)),
    rod('0,1 0,6', 1.4, WHITE),
    [0, 2.6, 5.2].map((y) => segment(3.4, y, 5.4, y, MAIN)),
  ]),
  exhibit(
    'Carbon Monoxide Alarm',
    [
      rect(0, 0, 24, 24, 5),
      letters('CO', 0, 2, 11, BLACK, 18),
      spread(-4, 4, 4, (x) => rect(x, -7.6, 1, 2.6, 0, DARK)),
    ],
    { collection: 'InspectionBuilding|InspectionHomeInspection' },
  ),
  redDevice(
    'Pull Station',
    letters('FIRE', 0, 7.6, 4.6, WHITE, 17),
    rect(0, -0.4, 17, 4.6, 1, WHITE),
    rect(0, -5.6, 4.6, 8, 1, WHITE),
  ),
  redDevice(
    'Horn Strobe',
    rect(0, 6, 17, 7, 1, HEAD_LAMP),
    moved(scaled(star(4, 5, 1.4, flat(PALETTE.litYellow)), 1, 0.6), 0, 6),
    spread(-8.4, -1.2, 4, (y) => rect(0, y, 16, 1.2, 0, DARK)),
  ),
  redDevice(
    'Fire Alarm Panel',
    rect(0, 7.4, 17, 5, 0.4, filled('#BFE3C0')),
    moved(scaled(bell, 0.8), 0, -3.4),
  ),
  exhibit(
    'Annunciator Panel',
    [
      housing,
      line('-9,-8 -9,8 9,8 9,-8 -9,-8', MAIN),
      line('-9,1 0,1 0,8', MAIN),
      line('0,1 0,-3', MAIN),
      line('0,-8 0,-6 9,-6', MAIN),
      circle(-4.6, 4.6, 1.7, SIGNAL_RED),
      at('4.6,1 -4.6,-4', circle(0, 0, 1.7, filled('#5DB761'))),
    ],
    { paint: '#EDE7D8' },
  ),
  exhibit(
    'Sprinkler Head',
    [
      pair(['3,-7 12,-9', '3,-8.4 9,-12', '1,-9 3,-12'].map((jet) => band(jet, 1.2, flat('#2F86C9')))),
      box(-3, 5, 3, 12),
      box(-5, 3.4, 5, 6),
      merged(blob('-5,3.6 -6,-2 -1.4,-5 1.4,-5 6,-2 5,3.6'), blob('-3,2.6 -3.6,-1.4 0,-4 3.6,-1.4 3,2.6')),
      rod('0,-3.6 0,3', 1.8, SIGNAL_RED),
      spread(-6, 6, 5, (x) => box(x - 1, -7.4, x + 1, -5)),
      box(-7, -6, 7, -4.6),
    ],
    { paint: PALETTE.brass, collection: `${ALSO_SAFETY}|ObjectsSuppression` },
  ),
)

export const access = folder(
  'Exits/Access',
  { collection: 'InspectionBuilding' },
  exhibit(
    'Key Box',
    [
      rect(0, 0, 24, 24, 1.6),
      rect(0, 0, 19, 19, 1),
      moved([ring(4, 1.6, WHITE), slab(3.4, 12, 1.8, 0, WHITE)], -4.6),
      [3.4, 6].map((x) => box(x, -3.4, x + 1.4, 0, 0, WHITE)),
    ],
    { paint: '#3A3F44' },
  ),
  exhibit(
    'Roof Hatch',
    [
      box(-18, -15, 4, 15, 1),
      box(-16, -13, 2, 13, 0, BLACK),
      moved(turned(ladder(26, 9, 5), 90), -7),
      box(4, -15, 18, 15, 1),
      line('6,-13 16,13'),
    ],
    { paint: GREY },
  ),
  exhibit(
    'Fire Escape Stairs',
    [
      box(-72, -24, -14, 24),
      moved([ribs(-26, 26, 12, 44), planks(-28, 28, 7, 42)], -43),
      spread(-9, 67, 9, (x) => box(x - 4, -20, x + 4, 12)),
      rod('-71,24 -71,-23 71,-23', 2.4, DARK),
      rod('-14,14 71,14', 2.4, DARK),
    ],
    {
      paint: '#C3CBD1',
      line: 0.8,
      backdrop: [
        box(-72, 24, 72, 60, 0, filled('#F6E3D8')),
        box(-72, 24, 72, 32, 0, filled(PALETTE.brick)),
        box(-60, 24, -26, 32, 0, GLASS),
        [-8, 22, 52].map((x) => flames(x, 34, 24)),
      ],
    },
  ),
  exhibit(
    'Emergency Light',
    [
      pair(
        rod('7,-1 7,2', 2, DARK),
        circle(7, 2.4, 3.6, DARK),
        circle(7, 2.4, 2.5, filled('#FFE27A')),
        at('7,2.4,20 7,2.4,55 7,2.4,125 7,2.4,160', slab(4.4, 6, 0.6, 0, flat(PALETTE.litYellow))),
      ),
      box(-12, -6, 12, -1, 0.8),
    ],
    {
      text: {
        left: -11,
        right: 11,
        bottom: -5.8,
        top: -1.2,
        written: 'EXIT',
        ink: RED,
      },
    },
  ),
  symbol(
    'Blocked Exit',
    [
      rect(0, 0, 48, 48),
      shape('-16,-21 -16,20 16,20 16,-21 12,-21 12,16 -12,16 -12,-21', BLACK),
      at('-5.6,-15.4 5.6,-15.4 0,-4.2', rect(0, 0, 10.8, 10.8, 0, WOOD), segment(-5.4, 1.6, 5.4, 1.6)),
      turned(cross(27, 1.8, IN_RED), 45),
    ],
    { line: 1 },
  ),
  symbol('Fire Lane Sign', [
    rect(0, 0, 48, 72, 4),
    merged(rect(0, 0, 45, 69, 3, IN_RED), rect(0, 0, 42, 66, 2)),
    lettering(10.8, 15.6, 36, IN_RED, 'NO', 'PARKING', 'FIRE', 'LANE'),
  ]),
)
