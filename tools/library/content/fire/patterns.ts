/** What a fire leaves on walls, floors and wood, and where it began, in the terms of NFPA 921. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  blob,
  box,
  COPPER,
  circle,
  curve,
  DARK,
  type Drawing,
  dashedOval,
  filled,
  flat,
  line,
  MAIN,
  merged,
  moved,
  PAINT,
  pair,
  planks,
  rect,
  rod,
  SIGNAL_RED,
  STEEL,
  type Style,
  scaled,
  segment,
  shape,
  slab,
  spread,
  tapered,
  times,
  WHITE,
} from '../../figures'
import { aboutY, type Corner, type Corners, SMOOTH } from '../../outline'
import { bond } from '../../parts/fittings'
import { billows, flames, flash, SOOT } from '../../parts/flames'
import { icon } from '../../parts/icons'
import { joined } from '../../parts/joined'
import { letters } from '../../parts/letters'
import { IN_RED } from '../../parts/plates'
import { ragged, strewn } from '../../parts/scatter'
import { exhibit, symbol } from '../../symbols'

const SCORCH = flat('#6B5A4E')
const SHADES = [PAINT, flat('#94867A'), flat('#5C5049'), SOOT]

/** Darker towards the middle of its foot, over the line of the floor. */
const soot = (half: Corners, width = 72) => [
  SHADES.map((shade, i) => scaled(blob(aboutY(half), shade), 1 - 0.22 * i, 1 - 0.14 * i)),
  box(-width / 2, -3, width / 2, 0, 0, DARK),
]
const onWall = (name: string, ...drawing: Drawing[]) =>
  exhibit(name, drawing, { paint: '#CBBFB2', line: 0.5 })

/** Black, with a scorched edge. */
const burn = (name: string, corners: Corners) =>
  exhibit(name, [blob(corners), scaled(blob(corners, SOOT), 0.84)], { paint: '#A07C5C', line: 0.5 })

const trailer = (style: Style, width: number, spot: number) =>
  joined(
    moved(blob(ragged(spot, 11, 3, 0.7), style), -58),
    moved(blob(ragged(spot, 11, 4, 0.7)), 58),
    rod('-58,0 -40,-5,12 -22,8,12 4,-8,14 16,-3,12 30,8,12 58,0', width),
  )

export const burnPatterns = folder(
  'Burn Patterns',
  { collection: 'InvestigationBurnPatterns' },
  onWall('V Pattern', soot('5,0,0 12,20 24,56 36,80 20,83 10,80')),
  onWall('U Pattern', soot('14,0 25,10 29,44 34,80 20,83 10,80')),
  onWall('Inverted Cone Pattern', soot('30,0,0 22,10 10,38 6,54 0,59,0', 60)),
  onWall('Hourglass Pattern', soot('26,0,0 20,14 5,34 14,56 30,80 18,83 8,80', 60)),
  exhibit(
    'Pointer and Arrow Pattern',
    [
      times(6, (i) => {
        const [x, top] = [-43 + 17.2 * i, 84 - 12.4 * i]
        return [
          shape(`${x - 4.6},2 ${x - 4.6},${top} ${x + 4.6},${top - 12} ${x + 4.6},2`),
          shape(
            `${x - 4.6},${top - 16} ${x - 4.6},${top} ${x + 4.6},${top - 12} ${x + 4.6},${top - 22}`,
            SOOT,
          ),
        ]
      }),
      box(-48, 0, 48, 5),
    ],
    { paint: '#D9B382', line: 0.6 },
  ),
  exhibit(
    'Circular Pattern',
    [blob(ragged(30, 16, 2, 0.9)), blob(ragged(21, 14, 3, 0.9), SCORCH), blob(ragged(12, 12, 4, 0.8), SOOT)],
    { paint: '#CBBFB2', line: 0.5 },
  ),
  exhibit('Doughnut Pattern', [merged(blob(ragged(30, 18, 5, 0.85)), blob(ragged(14, 12, 6, 0.8)))], {
    paint: '#2B2724',
    line: 0.5,
  }),
  burn(
    'Irregular Floor Pattern',
    '-40,4 -30,16 -22,8 -14,20 -4,27 4,14 14,15 26,26 34,14 24,6 42,2 38,-8 22,-6 24,-20 10,-26 4,-12 -8,-14 -18,-26 -28,-20 -20,-8 -36,-8',
  ),
  exhibit('Trailer Pattern', [trailer(MAIN, 7, 14), trailer(SOOT, 3, 9)], { paint: '#A07C5C', line: 0.5 }),
  exhibit(
    'Saddle Burn',
    [
      shape('-24,-6 -24,6 -11,6 -8,-1,6 8,-1,6 11,6 24,6 24,-6'),
      shape('-14,6 -11,6 -8,-1,6 8,-1,6 11,6 14,6 11,-3.4,7 -11,-3.4,7', SOOT),
    ],
    { paint: '#D9B382', line: 0.6 },
  ),
  exhibit(
    'Burned-Through Floor',
    [
      rect(0, 0, 48, 36),
      planks(-24, 24, 4, 18),
      blob(ragged(22, 17, 7, 0.75, 0.75), SCORCH),
      blob(ragged(19, 17, 7, 0.75, 0.75), BLACK),
      [-6, 5].map((x) => box(x - 1.6, -9, x + 1.6, 9.6, 0, SCORCH)),
    ],
    { paint: '#D9B382', line: 0.6 },
  ),
  exhibit(
    'Protected Area',
    [
      rect(0, 0, 48, 36),
      planks(-24, 24, 5, 24),
      blob(ragged(23, 21, 4, 0.85, 0.74), SOOT),
      rect(0, 0, 24, 14),
      planks(-12, 12, 2, 6),
    ],
    { paint: '#D9B382', line: 0.6 },
  ),
  exhibit(
    'Clean Burn',
    [
      rect(0, 0, 48, 48),
      bond(48, 48, 6, 12),
      merged(
        box(-24, -24, 24, 24, 0, flat('#4A433E')),
        blob('-14,-20 -12,-6 -19,6 -8,12 -4,21 5,12 17,15 14,0 17,-12 6,-19'),
      ),
    ],
    { paint: '#F4EFE6', line: 0.6 },
  ),
  exhibit(
    'Smoke Horizon',
    [
      box(-60, 2, 60, 48, 0, PAINT),
      box(-60, -2, 60, 4, 0, flat('#A09488')),
      rect(0, 0, 120, 96, 0, { fill: 'transparent' }),
    ],
    {
      paint: '#3A332E',
      opacity: 0.8,
      line: 1,
      backdrop: [
        rect(0, 0, 120, 96),
        [box(-44, -48, -8, 36), circle(-14, -8, 2, DARK)],
        [box(12, -16, 44, 24), segment(28, -16, 28, 24), segment(12, 4, 44, 4)],
      ],
    },
  ),
  exhibit(
    'Spalled Concrete',
    [
      rect(0, 0, 36, 24),
      line('-9,5 -13,8 -18,8'),
      line('8,-5 12,-9 12,-12'),
      blob(ragged(13, 13, 5, 0.7, 0.7), filled('#E8E4DC')),
      strewn(9, 19, 11, (seed) => blob(ragged(1.7, 6, seed), filled('#8A8178'))),
      strewn(7, 33, 21, (seed) => shape(ragged(1.8, 4, seed), WHITE)).slice(4),
    ],
    { paint: '#9B9B9B' },
  ),
)

export const origin = folder(
  'Origin/Cause',
  { collection: 'InvestigationBurnPatterns' },
  exhibit('Point of Origin', [circle(0, 0, 18), around(4, slab(14, 24, 2.4, 0, BLACK)), flames(0, -12, 24)], {
    line: 1,
  }),
  exhibit('Area of Origin', [dashedOval(116, 80, 14, 4, IN_RED), flames(0, -16, 32)], { line: 1 }),
  exhibit('Flames', [pair(flames(-11.5, -21, 32)), flames(0, -24, 48)]),
  symbol('Smoke Plume', billows(MAIN), { paint: '#8F8F8F', opacity: 0.7, line: 1 }),
  exhibit(
    'Arc Site',
    [[slab(-12, -3, 3), slab(3, 12, 3)], flash(9, 6, 2.4), [-3, 3].map((x) => circle(x, 0, 1.9, COPPER))],
    { paint: '#333333', collection: 'InvestigationBurnPatterns|InvestigationStarters' },
  ),
  symbol(
    'Accelerant Dog Alert',
    [
      rect(0, 0, 48, 48),
      joined(
        tapered('-8,-9 -3,1 4,9', [15, 13, 9], BLACK),
        circle(-8, -10, 7),
        rod('3,4 4,-15,1 7,-15', 3.6),
        rod('-8,-15 0,-15', 3.6),
        rod('-13,-14 -20,-13,4 -20,-5', 2.6),
        tapered('2,12 9,11 18,1', [8, 9, 4]),
        shape('2,16 0,4,2 6,8'),
      ),
      icon('maki/water', 17, -11, 11, flat('#2F86C9')),
    ],
    { line: 1 },
  ),
)

/** A board that burned from above, with its grade of three. */
const charred = (name: string, depth: number, grade: number) =>
  symbol(
    name,
    [
      rect(0, 0, 48, 24),
      [-9, -5.6, 0, 5].map((y) => curve(`-24,${y} -12,${y + 0.8} 0,${y - 1} 12,${y + 1} 24,${y}`)),
      shape(
        [
          [24, 12],
          [-24, 12],
          ...times(17, (i): Corner => [3 * i - 24, 12 - depth + (i % 2 ? 1.4 : -1.4), i % 16 && SMOOTH]),
        ],
        SOOT,
      ),
      spread(-20, 20, 6, (x) =>
        rod(`${x},12 ${x + 1},${12 - depth / 3} ${x - 1},${12 - depth * 0.8}`, 0.8, SCORCH),
      ),
      rect(0, -3.4, 30, 12.4, 2, WHITE),
      flames(-8.6, -8.6, 10.4),
      letters(`${grade}/3`, 4.4, -3.4, 8, BLACK, 16),
    ],
    { paint: '#D9B382', line: 1 },
  )

/** A house of two floors: where it burned first, and where it went. */
const travel = (name: string, way: 1 | -1) =>
  symbol(
    name,
    [
      shape('-12,-12 -12,6 0,12 12,6 12,-12'),
      box(-12, -2.6, 12, -1.2, 0, BLACK),
      flames(-5.6, way > 0 ? -11.4 : -1, 8.4),
      arrow(`5,${-2 - 8 * way} 5,${-2 + 9 * way}`, 3, 8, SIGNAL_RED),
    ],
    { line: 0.8 },
  )

export const charMarks = folder(
  'Char/Direction',
  { collection: 'InvestigationCharSymbols' },
  charred('Light Char', 6, 1),
  charred('Moderate Char', 13, 2),
  charred('Deep Char', 20, 3),
  symbol(
    'Alligator Char',
    [
      rect(0, 0, 48, 24),
      spread(-19.5, 19.5, 6, (x) =>
        [-8, 0, 8].map((y) => [rect(x, y, 7, 7, 2.2, SOOT), rect(x - 1, y + 1.6, 2.6, 1.2, 0.6, WHITE)]),
      ),
    ],
    { paint: '#6B6B6B', line: 1 },
  ),
  symbol(
    'Char Depth Reading',
    [
      box(-12, -12, 12, 0),
      moved(planks(-12, 12, 2, 2), 0, -9.4),
      shape('-12,0 12,0 12,-6 8,-5 4,-7 0,-5.4 -4,-7 -8,-5 -12,-6.4', SOOT),
      box(-5, -6.4, -3.8, 4, 0, STEEL),
      circle(-4.4, 7, 5, WHITE),
      segment(-4.4, 7, -2, 10, MAIN),
      box(3, -6.4, 9, 12, 0, filled('#FFE08A')),
      spread(-4.4, 10, 7, (y) => segment(3, y, 6, y, MAIN)),
    ],
    { paint: '#D9B382', line: 0.5 },
  ),
  symbol(
    'Direction of Char',
    [
      arrow('-36,0 36,0', 12, 24),
      [1, 2, 3.2, 4.6, 6].map((width, i) => rect(-29 + 9 * i, 0, width, 12, 0, BLACK)),
      shape('12,-12 12,12 36,0', BLACK),
    ],
    { line: 1 },
  ),
  symbol('Heat and Flame Vector', [arrow('-20,0 36,0', 4, 14, SIGNAL_RED), flames(-24, -11, 24)], {
    line: 1,
  }),
  travel('Fire Travel Up', 1),
  travel('Fire Travel Down', -1),
)
