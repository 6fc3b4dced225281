/** What is drawn on the plan of a release: how far one may go, and what ran, drifted, and was done about it. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  band,
  blob,
  box,
  circle,
  DARK,
  type Drawing,
  dice,
  filled,
  flat,
  GLASS,
  LIGHT,
  MAIN,
  merged,
  moved,
  painted,
  pair,
  polar,
  rect,
  rod,
  scaled,
  segment,
  shape,
  spread,
  tapered,
  times,
  turned,
  WHITE,
} from '../../figures'
import { every, linear } from '../../linear'
import { aboutY } from '../../outline'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { joined } from '../../parts/joined'
import { letters } from '../../parts/letters'
import { GREEN, RED, YELLOW } from '../../parts/plates'
import { bootPrint } from '../../parts/things'
import { FOAM, ripple } from '../../parts/water'
import { exhibit, symbol } from '../../symbols'

/** The scene shows through. The pattern along the rim tells the zones apart without colour, too. */
const zone = (name: string, paint: string, radius: number, hole: number, pattern?: Drawing) =>
  symbol(
    `${name} Zone`,
    [
      merged(circle(0, 0, radius), hole > 0 && circle(0, 0, hole)),
      pattern,
      letters(`${name.toUpperCase()} ZONE`, 0, radius - 100, 60, DARK),
    ],
    { paint, opacity: 0.4, line: 8 },
  )

/** Copies of what lies right of the origin, all around but for room at the top. */
const rim = (count: number, room: number, piece: Drawing) =>
  spread(90 + room, 450 - room, count, (angle) => turned(piece, angle))

const hatching = rim(38, 28, segment(490, -45, 585, 45, { stroke: RED }))
const dots = [670, 750, 830].map((radius, i) =>
  rim(27 - (i % 2), 24 + 6 * (i % 2), circle(radius, 0, 12, BLACK)),
)

const plank = (x: number) => [
  rect(x, 0, 17, 8, 0, BLACK),
  [-4, 4].map((at) => shape(`${x + at - 3.4},-3 ${x + at},-3 ${x + at + 3.4},3 ${x + at},3`, WHITE)),
]

const suit = [
  pair(
    tapered('7,55 14,42 15.4,27', [9, 9, 7]),
    rect(15.6, 23, 6, 8, 2.4, DARK),
    shape('0.6,32 12,36,4 11,7 2,7'),
    shape('1.4,0,1 14,0,3 11.6,8 1.6,8', DARK),
  ),
  shape(aboutY('12,31,4 11,56,9 6,60')),
  rect(0, 64, 23, 24, 10),
  rect(0, 65, 17, 11, 3, GLASS),
  segment(0, 52, 0, 32),
]

const between = dice(7)
const cloud = [
  joined(
    shape('-600,0 330,200 420,0 330,-200'),
    [
      [-250, 60, 80],
      [-90, 100, 110],
      [120, 160, 130],
      [330, 160, 140],
      [460, 0, 140],
    ].map(([x, y, r]) => [circle(x, y, r), circle(x, -y, r)]),
  ),
  times(70, (i) => {
    const along = ((i + 0.5) / 70) ** 0.7
    return circle(-540 + 1060 * along, 210 * along * between(-1, 1), 26 - 18 * along, BLACK)
  }),
]

/** In a corner of the frame, and what it sprays towards the middle. */
const jet = [shape('21,-2 21,2 9,7 9,-7', flat('#B5DDF2')), shape('29,-5,2 24,-6 24,6 29,5,2', DARK)]
const meter = [
  rod('-9,14 -9,22', 4, DARK),
  box(-20, -24, 2, 14, 4),
  box(-16, -3, -2, 10, 1.5, GLASS),
  letters('PPM', -9, 3.4, 5, BLACK, 11),
  [-14, -9, -4].map((x) => circle(x, -12, 1.9, DARK)),
  [0, 9, 18].map((x) => rod(`${x + 4},18 ${x + 9},10,9 ${x + 4},0,9 ${x + 9},-10`, 2.4, BLACK)),
]
/** Heaped earth, with strokes down both slopes, and what it stops. */
const dike = [
  blob(
    '-120,10 -90,26 -50,14 -10,24 30,38 74,26 84,0 74,-28 30,-36 -6,-20 -46,-26 -84,-8',
    filled('#5E7F96'),
  ),
  band(
    spread(-125, 125, 9, (angle) => polar(38, angle, 99)).map(([x, y, r]) => [x + 62, y, r] as const),
    24,
  ),
  [49, 34].map((radius) =>
    spread(-115, 115, 15, (angle) => moved(turned(segment(radius, 0, radius - 7, 0), angle), 62)),
  ),
]

export const response = folder(
  'Response',
  { collection: 'MappingHazmat|InvestigationHazmatPlacards' },
  zone('Hot', RED, 600, 0, hatching),
  zone('Warm', YELLOW, 900, 600, dots),
  zone('Cold', GREEN, 1200, 900),
  symbol(
    'Access Control Point',
    [
      icon('temaki/passport-checkpoint', 4, 6, 36),
      [-17, 14].map((x) => moved(plank(x), 0, -17)),
      arrow('-2,-24 -2,-9', 5, 12, filled(GREEN), 8),
    ],
    {
      line: 1,
      collection: 'MappingHazmat|MappingMarkings|InvestigationHazmatPlacards',
    },
  ),
  symbol('Decon Corridor', [
    [RED, YELLOW, GREEN].map((colour, i) => rect(120 * i - 120, 0, 120, 120, 0, filled(colour))),
    [-120, 0, 120].map((x) => [
      rect(x, 24, 76, 48, 10, LIGHT),
      rect(x, 24, 62, 34, 5, FOAM),
      ripple(x, 22, 40),
    ]),
    arrow('-150,-30 155,-30', 14, 44, LIGHT),
  ]),
  exhibit(
    'Decon Pool',
    [
      rect(0, 0, 60, 60, 8),
      rect(0, 0, 44, 44, 4, FOAM),
      [-15, 16].map((y) => [ripple(-12, y, 15), ripple(12, y - 2, 15)]),
      [-1, 1].map((side) =>
        moved(turned(scaled(painted(bootPrint, DARK.fill), 1.4, 1.4 * side), 90), 5 * side, side - 9),
      ),
    ],
    { paint: '#3E7CB8' },
  ),
  exhibit('Decon Shower', [
    merged(rect(0, 0, 48, 48, 5), rect(0, 0, 40, 40, 2)),
    turned(around(4, jet), 45),
    icon('temaki/shower', 0, 0, 27),
  ]),
  exhibit(
    'Spill Running Downhill',
    [
      blob(
        '-120,6 -112,40 -84,34 -62,48 -34,36 -16,14 20,18 44,8 70,14 112,10 120,-2 96,-10 60,-4 36,-14 4,-8 -22,-20 -40,-46 -70,-36 -98,-44 -108,-20',
      ),
      arrow('-92,2 -30,2,60 70,4', 7, 20, WHITE),
      circle(14, 34, 6),
      circle(66, -26, 4),
    ],
    { paint: '#9C6B30' },
  ),
  symbol(
    'Leak Point',
    [
      box(-24, 8, 24, 20, 0, filled('#B8BEC3')),
      pair(box(13, 4, 18, 24, 0, DARK)),
      shape('-5,8 -6,14 -2,12 0,18 2,12 6,14 5,8', BLACK),
      icon('maki/water', 0, -5, 20, MAIN),
      blob('-20,-20 -8,-17 10,-17 20,-20 10,-24 -10,-24'),
    ],
    { paint: '#A4C400', line: 1 },
  ),
  symbol('Vapor Cloud', cloud, { paint: '#B9C34A', opacity: 0.4 }),
  symbol(
    'Wind Arrow',
    [
      arrow('-24,-5 24,-5', 5, 16, BLACK),
      rod('-24,4.6 8,4.6,4.9 8,14.4,4.9 -1.6,14.4,4.9 -1.6,10', 3, BLACK),
    ],
    { collection: 'MappingHazmat|InvestigationIndicatorsandArrows', line: 0.5 },
  ),
  linear(
    'Absorbent Boom',
    { width: 8, length: 120, paint: '#F4EFDF' },
    every(24, rect(0, 0, 21, 8, 4)),
    every(24, rect(0, 0, 4, 5, 0, DARK), 0, 0),
  ),
  exhibit('Containment Dike', dike, { paint: '#B08D5E' }),
  symbol('Air Monitoring Point', meter, { line: 1.5 }),
  exhibit('Person in Hazmat Suit', suit, { paint: PALETTE.yellow }),
)
