/** What lies at a scene, laid out flat: garments with the neck up, shoes from the side with the toes to +x. */
import { folder } from '../../catalog'
import {
  around,
  band,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polar,
  rect,
  STEEL,
  scaled,
  segment,
  shape,
  spread,
  tapered,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX, aboutY, type Corner, type Corners, SMOOTH } from '../../outline'
import { PALETTE } from '../../palette'
import { exhibit } from '../../symbols'

const shoe = [
  shape('-5.7,0.9 -6,5,0.8 -4.6,4.3,1 -2.4,4.3,1 -0.8,5.2,0.5 1.6,3.4,2 5.8,3,2.4 6,0.9'),
  curve('3,0.9 3.2,2.4 4.2,3'),
  line('-5.9,2.4 -3.6,2.4,1 -2.6,0.9'),
  spread(-0.6, 1.4, 3, (x) => [
    segment(x - 0.6, 3.6 - x * 0.5, x + 0.6, 4.4 - x * 0.7),
    segment(x - 0.2, 4.4 - x * 0.7, x + 0.2, 3.2 - x * 0.5),
  ]),
  shape('-6,1.2 6.2,1.2 6.2,0.4,0.6 5.4,0,0.6 -5.8,0,0.5', LIGHT),
]

const boot = [
  shape('-5.6,1.2 -5,5 -5.4,11,0.3 0.4,11,0.3 0.2,6.4,2 2.4,4.8,2 5.8,4,2.4 6,1.2'),
  spread(5.4, 10, 5, (y) =>
    segment(-0.8, y - 0.3, 0.5 + (y < 6 ? 0.6 : 0), y + 0.3, { ...DETAIL, stroke: '#FFFFFF' }),
  ),
  shape(
    '-5.9,1.6 6.2,1.6 6.2,0 5,0 5,0.5 4,0.5 4,0 3,0 3,0.5 2,0.5 2,0 1,0 1,0.7 -2,0.7 -2,0 -3.4,0 -3.4,0.4 -4.4,0.4 -4.4,0 -5.9,0',
    STEEL,
  ),
]

/** @param half Its right half, from the middle of the neck or waist down to the hem. */
const garment = (half: Corners, ...more: Drawing[]) => [shape(aboutY(half)), more]
const longSleeved = '0,25,s 3.8,29 9.6,27.6,1 25,9.6,0.8 21.6,6.6,0.8 9,18.6,0.8 9.4,0,0.8'
const cuffs = pair(segment(23.2, 11.7, 19.8, 8.3))

const shirt = garment(
  longSleeved,
  cuffs,
  segment(0, 25, 0, 0),
  spread(2.4, 23, 6, (y) => circle(0.9, y, 0.4, DARK)),
  pair(shape('0,26 3.4,30,0.4 5.4,25.6 2.6,23', LIGHT)),
)

const hoodie = garment(
  longSleeved,
  cuffs,
  segment(-9.4, 2, 9.4, 2),
  shape(aboutY('3.6,11 7,4.4 7,2'), DETAIL),
  blob(aboutY('0,35 6,35 6.6,28 3,24.6 0,23.4')),
  blob(aboutY('0,32.4 3.4,32 3.6,28 0,25'), DARK),
  pair(segment(1.6, 24.6, 1.8, 18.6, MAIN)),
)

const jacket = garment(
  longSleeved,
  shape(aboutY('0,25.6,s 3.6,29 6,12 6,0'), LIGHT),
  pair(
    shape('3.6,29.4 6.4,27.4 8.2,20.6 6.6,19.6 7,17.6 4.8,8', STEEL),
    segment(7.2, 7, 9, 8, { ...DETAIL, stroke: '#FFFFFF' }),
  ),
)

const pants = garment(
  '7.4,42,0.4 9,31,20 8.6,0,0.4 2.4,0,0.4 0,30',
  segment(-7.6, 39.8, 7.6, 39.8),
  line('0,42 0,30'),
  line('0,33 1.6,34,1.4 1.6,39.8'),
  pair(curve('4,39.8 4.4,36 8.4,35.4')),
)

const sock = [
  shape('-5,13,0.3 0,13,0.3 0,5.6,2 5,4,2 5,0,2 -3.6,0,3 -5,5,3'),
  shape('-4.9,4.4,1 -1.6,1.6,1 -2,0 -3.6,0,2.6', DARK),
  shape('3,4.4 5,4,2 5,0,2 3,0', DARK),
  box(-5.2, 11, 0.2, 13, 0.3),
  merged(spread(-4.4, -0.6, 6, (x) => segment(x, 11, x, 13))),
]

const pile = [
  turned(scaled(pants, 0.58), 74, 0, 12),
  turned(scaled(shirt, 0.5), -24, 0, 12),
  moved(turned(scaled(sock, 0.6), 50), -9, 15),
]

const glove = [
  blob('2.2,4 3.6,5 4.6,7,1 3.6,7.8,1 1.8,5.6'),
  shape([
    ...times(4, (i): Corner[] => {
      const [x, top] = [-2.7 + i * 1.35, [8.6, 9.8, 10, 9.2][i]]
      return [
        [x, 6.4, 0.1],
        [x, top, 0.6],
        [x + 1.3, top, 0.6],
        [x + 1.3, 6.4, 0.1],
      ]
    }).flat(),
    [2.8, 2.4],
    [-2.5, 2.4],
  ]),
  box(-2.9, 0, 3.2, 2.4, 0.4),
  box(-2.6, 2, 2.9, 2.8, 0.2, DARK),
]

const belt = [
  band(
    times(15, (i) => polar(2.4 + i * 0.33, i * 50, SMOOTH)),
    1.5,
  ),
  [10, 32, 54].map((degrees) => turned(circle(2.5 + degrees / 160, 0, 0.25, DARK), degrees)),
  moved(
    turned(
      [rect(0, 0, 3, 3, 0.5, STEEL), rect(0, 0, 1.7, 1.8, 0.2, LIGHT), segment(-1.2, 0, 1.2, 0, MAIN)],
      76,
    ),
    6.8,
    -1.6,
  ),
]

const bra = [
  pair(
    curve('3,4 4,9 8,9 10.4,2', MAIN),
    tapered('5,0.6 10,0.8 15.4,2', [2.4, 1.8, 1.4]),
    shape('0.4,0.8,0.3 0.6,2.4,2 4,6,1 8.4,2.6,2 8,-1.6,3 1.4,-1.8,2'),
    curve('1,1.6 4.4,2.2 8,1.2'),
  ),
  rect(0, 0.6, 1.6, 1.4, 0.2),
]

const helmet = [
  shape('-5,0,1.6 -6.6,5,4 -4,10,5 3,10,5 6.2,6,3 7,1.6,2 5.4,0,0.8'),
  shape('6.4,6.4,0.8 0.6,7.4,1 0.2,4,1.4 6.8,3.4,0.6', DARK),
  circle(0.2, 5.6, 0.7, STEEL),
  line('-6,3 -1,2.4,2 6.8,2.4'),
  spread(3.4, 5.2, 3, (x) => segment(x, 0.8, x + 0.3, 1.6)),
]

const bicycleHelmet = [
  ['-3.6,3.4 -0.8,-1 1.6,-2.6', '3,3.4 1.2,0 1.6,-2.6'].map((strap) => curve(strap, MAIN)),
  rect(1.6, -2.6, 1.6, 0.9, 0.2, DARK),
  shape('-6.2,3.4,0.8 -5.6,7,3 -1,9,5 4,7.6,4 6.4,3.6,0.5 5,3,1 0,4,6 -4.6,2.6,1'),
  tapered('-4.8,5 -1.4,7.8 2.6,7', [0.7, 1, 0.6], DARK),
  tapered('-4,4.2 0,6.2 4.8,5', [0.8, 1.1, 0.6], DARK),
]

export const clothes = folder(
  'Clothing',
  { collection: 'PersonClothing', keywords: 'clothes' },
  exhibit('Shoe', shoe, { paint: '#90A4AE' }),
  exhibit('Boot', boot, { paint: '#5D4037' }),
  exhibit(
    'High-Heeled Shoe',
    [
      shape(
        '-4.4,5.6,0.4 -4.6,3.6 -4,0 -3.6,0 -3.2,3,1 -1,2.6,3 1.6,0,2 4.8,0,0.2 4.4,0.9,0.6 1.6,1.8,0.6 -0.6,3.4,4 -3,4.4,1',
      ),
    ],
    { paint: PALETTE.red },
  ),
  exhibit(
    'Flip-Flop',
    [
      blob(aboutX('-5.5,1 -5.2,1.7 -1,1.3 3,2.1 5.6,1.7 5.6,0')),
      both(tapered('3.2,0 1.4,1 -1.2,1.5', [0.5, 0.6, 0.5], DARK)),
      circle(3.2, 0, 0.35, DARK),
    ],
    { paint: '#80CBC4' },
  ),
  exhibit('Sock', sock),
  exhibit(
    'T-Shirt',
    garment(
      '0,24,s 4,28 8.6,26.8,1 16,19.4,0.8 11.8,14.6,0.8 9,17.4,0.8 9.4,0,0.8',
      curve('-5,27.8 0,21.8 5,27.8'),
    ),
  ),
  exhibit('Shirt', shirt, { line: 0.5, paint: '#BBDEFB' }),
  exhibit('Hoodie', hoodie, { line: 0.5, paint: '#B0BEC5' }),
  exhibit('Jacket', jacket, { line: 0.5, paint: '#455A64' }),
  exhibit('Pants', pants, { paint: '#90A8C8' }),
  exhibit(
    'Shorts',
    garment(
      '8,18,0.4 10,0,0.4 1.4,0,0.4 0,8',
      segment(-8.2, 15.8, 8.2, 15.8),
      line('0,15.8 0,8'),
      pair(curve('0,16.6 1,13 2.4,11', MAIN)),
    ),
  ),
  exhibit(
    'Skirt',
    garment(
      '7,20,0.3 7,18 11,0,0.6',
      segment(-7, 18, 7, 18),
      spread(-0.8, 0.8, 5, (at) => segment(at * 7, 18, at * 11, 0)),
    ),
  ),
  exhibit(
    'Dress',
    [
      pair(curve('5,33 5.2,38 3.4,42 2.4,38 2.6,32', MAIN)),
      garment(
        '0,30,s 4.6,35,0.4 7,31,1 5.2,24,2 13,0,1',
        segment(-5.4, 24, 5.4, 24),
        pair(segment(2, 23, 5, 2)),
      ),
    ],
    { paint: '#F48FB1' },
  ),
  exhibit('Underpants', garment('7,9,0.2 6.8,6.6 2.6,4.6,s 1.6,0,0.4', segment(-6.9, 7.7, 6.9, 7.7))),
  exhibit('Bra', bra),
  exhibit('Glove', glove, { paint: '#FFCC80' }),
  exhibit('Belt', belt, { paint: '#8D6E63' }),
  exhibit(
    'Baseball Cap',
    [
      shape(aboutX('0,3.5 3,3.6,1 7.4,2.6,2 7.8,0,9')),
      curve('3,3 6.8,2.4 6.8,-2.4 3,-3'),
      circle(0, 0, 3.5),
      around(6, segment(0, 0, 3.5, 0)),
      circle(0, 0, 0.4, DARK),
    ],
    { paint: '#64B5F6' },
  ),
  exhibit(
    'Ski Mask',
    [
      blob(aboutY('0,12.4 4.4,12 4.6,6 3.6,2 4,0,0')),
      pair(oval(1.7, 7.2, 2.2, 1.5, WHITE)),
      oval(0, 3.8, 3, 1.3, WHITE),
    ],
    { paint: '#333333' },
  ),
  exhibit('Motorcycle Helmet', helmet, { collection: 'PersonClothing|VehicleParts', paint: '#E57373' }),
  exhibit('Bicycle Helmet', bicycleHelmet, { paint: '#90CAF9' }),
  exhibit(
    'Safety Vest',
    [
      garment(
        '0,14,s 4,26,0.4 8.6,25,0.6 7.6,18,5 11,14,0.6 11,0,0.6',
        pair(box(4.4, 0, 6.8, 25.2, 0, STEEL)),
        [3, 8.6].map((y) => box(-11, y, 11, y + 2.4, 0, STEEL)),
        segment(0, 20, 0, 0),
      ),
    ],
    { paint: '#DCE775' },
  ),
  exhibit('Clothing Pile', pile, { paint: '#B0BEC5' }),
)
