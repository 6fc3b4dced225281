/** What starts fires, true to size: it can be evidence. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  blob,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  GLASS,
  line,
  MAIN,
  merged,
  moved,
  oval,
  painted,
  pair,
  rect,
  rod,
  SIGNAL_BLUE,
  SIGNAL_RED,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { PALETTE } from '../../palette'
import { FIRE, flames, flash, GLOW, SOOT, tongue, wisp } from '../../parts/flames'
import { icon } from '../../parts/icons'
import { joined } from '../../parts/joined'
import { at, ragged } from '../../parts/scatter'
import { cigaretteButt } from '../../parts/things'
import { exhibit, symbol } from '../../symbols'

const CLOTH = filled('#D8C9A8')
const ALSO_TOOL = 'InvestigationStarters|ObjectsTools'

export const ignitionSources = folder(
  'Ignition Sources',
  { collection: 'InvestigationStarters' },
  exhibit(
    'Matchbook',
    [
      rect(0, 0, 2, 1.5, 0.05),
      spread(-0.8, 0.8, 8, (x) => [rect(x, 0, 0.12, 0.9, 0, CLOTH), oval(x, 0.42, 0.19, 0.32, SIGNAL_RED)]),
      box(-1, -0.75, 1, -0.25, 0.05),
      box(-1, -0.62, 1, -0.44, 0, DARK),
    ],
    { paint: '#8FB8DE' },
  ),
  exhibit(
    'Lighter',
    [
      slab(0, 1.9, 0.9, 0.12),
      slab(0.2, 1.5, 0.5, 0.1, DETAIL),
      box(1.9, -0.42, 2.4, 0.42, 0.06, STEEL),
      circle(2.2, 0.36, 0.24, DARK),
    ],
    { paint: PALETTE.red, backdrop: moved(turned(tongue(0, 0, 1), -90), 2.36, -0.1) },
  ),
  exhibit(
    'Candle',
    [
      segment(0, 4, 0, 4.8),
      box(-1.5, 0, 1.5, 4.2, 0.1),
      blob(
        '-1.5,4.2,0 -1.5,2.4 -1.1,1.8 -0.8,2.6 -0.7,3.3 -0.3,3.2 0,1.4 0.4,1.4 0.5,3.4 0.9,3 1.5,2.8 1.5,4.2,0',
        DETAIL,
      ),
      tongue(0, 4.4, 1.6),
    ],
    { paint: '#F3E6C4' },
  ),
  exhibit(
    'Ashtray',
    [
      circle(0, 0, 2.5),
      circle(0, 0, 1.9, STEEL),
      blob(ragged(1.3, 9, 3), SOOT),
      around(3, box(1.8, -0.34, 2.5, 0.34, 0, STEEL)),
      at('-0.6,-0.5,200 -0.4,0.9,120', painted(cigaretteButt, '#FFFFFF')),
      [slab(-0.4, 1.7, 0.5, 0, WHITE), slab(1.7, 2.9, 0.5, 0, FIRE), slab(-0.8, -0.4, 0.5, 0, SIGNAL_RED)],
    ],
    { paint: '#7FB3C8' },
  ),
  exhibit(
    'Fuel Can',
    [
      rod('3,7.4 6.4,9.4', 1, DARK),
      merged(box(-3.6, 7, 2, 9.2, 1, MAIN), box(-2.6, 6, 1, 8.3, 0.5)),
      shape('-6.5,0,1 -6.5,6,1 -5,7.6,1 4.6,7.6,1 5.5,6.4,1 5.5,0,1'),
      [1, -1].map((side) => rod(`${-4.4 * side},1.2 ${3.4 * side},6`, 0.9, DETAIL)),
    ],
    { paint: PALETTE.red, collection: ALSO_TOOL },
  ),
  exhibit('Molotov Cocktail', [
    shape('0,-1.7,0.4 0,1.7,0.4 6,1.7,1.4 8.4,0.6,1 10.4,0.6 10.4,-0.6 8.4,-0.6,1 6,-1.7,1.4', GLASS),
    shape('0.2,-1.5,0.3 0.2,1.5,0.3 4.4,1.5 3.6,-1.5', filled(PALETTE.ochre)),
    blob('9.6,-0.4 9.6,0.4 10.6,1 12,0.7 11.6,-0.8 10.4,-0.8', CLOTH),
    moved(turned(flames(0, 0, 3.4), -90), 10.8),
  ]),
  exhibit(
    'Propane Torch',
    [
      slab(0, 8, 3, 1),
      slab(1.6, 6, 3, 0, WHITE),
      icon('temaki/gas', 3.8, 0, 2.4),
      slab(8, 8.8, 1.4, 0, STEEL),
      rod('8.8,0 9.8,0,0.6 10.8,1', 0.7, STEEL),
      circle(9.2, -0.9, 0.7, DARK),
      moved(turned(tongue(0, 0, 3.2, filled('#3E9BE0'), WHITE), -70), 10.8, 1),
    ],
    { paint: '#2F74B5', collection: ALSO_TOOL },
  ),
  exhibit('Firework Rocket', [
    slab(0, 22, 0.4, 0, WOOD),
    moved(flash(9, 2.4, 0.8, FIRE), 11, 0.2),
    moved(
      [
        slab(12, 21, 1.8),
        spread(13, 19, 4, (x) => shape(`${x},-0.9 ${x + 1},-0.9 ${x + 1.6},0.9 ${x + 0.6},0.9`, SIGNAL_RED)),
        shape('21,-1.3 21,1.3 24,0', SIGNAL_RED),
      ],
      0,
      0.3,
    ),
  ]),
  exhibit(
    'Kerosene Heater',
    [
      line('-4,14 -4,19,2 4,19,2 4,14'),
      box(-9, 0, 9, 4, 1.4),
      box(-6, 4, 6, 5, 0, DARK),
      box(-4, 5, 4, 15, 1, FIRE),
      merged(
        spread(-2.6, 2.6, 4, (x) => segment(x, 5, x, 15)),
        spread(6, 14, 6, (y) => segment(-4, y, 4, y)),
      ),
      box(-6, 15, 6, 16.6, 0.6, DARK),
      pair(
        spread(6, 7.6, 2, (x) => segment(x, 4, x, 16)),
        [7, 10, 13].map((y) => segment(0, y, 7.6, y)),
      ),
    ],
    { paint: '#E8E2D4' },
  ),
  exhibit(
    'Burning Pan',
    [slab(4, 13, 1.4, 0.6, DARK), circle(0, 0, 5), circle(0, 0, 4.2, DARK), flames(0, -3, 7)],
    { paint: '#8A8F94' },
  ),
  exhibit(
    'Toaster',
    [
      [-2.4, 2.4].map((x) => [
        moved(shape('-2,2 -2,5 -2.4,5.6,0.6 -1.6,7,0.8 1.6,7,0.8 2.4,5.6,0.6 2,5 2,2', SOOT), x),
        wisp(x, 7.2, 2.4),
      ]),
      box(-5.2, 0.4, 5.2, 4.4, 1.4),
      box(5.2, 2, 6, 3, 0.2, DARK),
      box(-4.4, 0, 4.4, 0.5, 0, DARK),
    ],
    { paint: '#D9D9D9' },
  ),
  exhibit('Power Strip', [
    curve('-5.6,0 -7.4,1 -8,-1 -9,0', MAIN),
    slab(-5.6, 6.4, 2.5, 0.5),
    box(-5, -0.6, -4.2, 0.6, 0.1, SIGNAL_RED),
    spread(-2.8, 5.2, 5, (x) => rect(x, 0, 1.4, 1.6, 0.6, STEEL)),
    [-2.8, -0.8, 3.2].map((x) => [
      rod(`${x},0 ${x},2,1 ${x + 0.6},3`, 0.5, DARK),
      rect(x, 0, 1.6, 1.8, 0.4, DARK),
    ]),
    [1.2, 5.2].map((x) => [-0.3, 0.3].map((dx) => rect(x + dx, 0, 0.16, 0.7, 0, BLACK))),
  ]),
  exhibit('Extension Cord', [
    rod('-4,5 8,5.4,3 9,2', 0.9, FIRE),
    rod('-4,-5 8,-5.4,3 9,-2', 0.9, FIRE),
    [0, 1, 2].map((i) =>
      merged(oval(-2, 0, 14 - 3 * i, 12.6 - 3 * i, FIRE), oval(-2, 0, 12 - 3 * i, 10.6 - 3 * i)),
    ),
    [8.5, 9.5].map((x) => box(x - 0.2, -0.8, x + 0.2, 0.6, 0, STEEL)),
    box(7.8, -3, 10.2, -0.6, 0.4, DARK),
    box(7.6, 0.9, 10.4, 3.4, 0.4, DARK),
  ]),
  exhibit(
    'Lithium Battery',
    [
      [-0.9, 0.9].map((y) => box(-0.7, y - 0.4, 0.2, y + 0.4, 0, STEEL)),
      shape('0,-1.7,0.2 0,1.7,0.2 4.4,2.6,6 8.8,1.7,0.2 8.8,-1.7,0.2 4.4,-2.6,6'),
      moved(turned(icon('temaki/power', 0, 0, 3.4, GLOW), -30), 4.4, 0),
      moved(turned(flames(0, 0, 5), -90), 8.8, 0),
    ],
    { paint: '#3F7D4E' },
  ),
  exhibit(
    'Oily Rags',
    [
      wisp(1.6, 11, 4),
      shape('-6,8 6,8 4.8,0,0.4 -4.8,0,0.4'),
      blob('-5,7.6 -5.4,9.6 -3,10.6 -1,12 2,11 4,11 5.4,9 5,7.6', CLOTH),
      shape('-6.6,8.4,0.6 -6.2,4,0.4 -4.4,5 -3,3.2 -1.6,5.4 -1,8.8,0.6 -3,10,1', SIGNAL_RED),
      shape('0.6,8.6,0.6 1,5.4 2.4,4 3.6,5.6 5,4.6 6.6,8.4,0.6 4,9.6,1', SIGNAL_BLUE),
      blob('-5,6.6 -3.4,7.4 -2.6,6 -4,5.4', SOOT),
      blob('2,7.4 4,7.8 4.4,6.4 3,6', SOOT),
    ],
    { paint: '#9AA3A8' },
  ),
  symbol(
    'Lightning Strike',
    [
      box(-24, -17, 24, -14, 0, DARK),
      moved(flash(11, 11, 4, FIRE), 2, -13),
      shape('-5,12 7,12 3,3 11,3 2,-13 1,-2 -8,-2', filled('#FFD54A')),
      joined(circle(-14, 14, 8), circle(-3, 17, 8), circle(10, 15, 9), rect(0, 10, 44, 9, 4.5)),
    ],
    { paint: '#8C98A4', line: 1 },
  ),
)
