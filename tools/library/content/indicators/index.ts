/** Arrows and marks that explain a diagram. They aren't things, and have a size that reads at 1 in = 20 ft. */
import { folder, type Listing } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  blob,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  flippedY,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  polar,
  rect,
  ribs,
  STEEL,
  segment,
  shape,
  spread,
  turned,
} from '../../figures'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { BLUE, RED } from '../../parts/plates'
import { type Look, symbol } from '../../symbols'

const SOLID = { fill: '#000000' }
const INK = { paint: '#000000' }
const point = (length: number, width: number) => [
  shape(`0,0 ${width},${width} 0,${length}`),
  shape(`0,0 ${-width},${width} 0,${length}`, SOLID),
]

const turn = arrow('0,0 110,0,60 110,100', 8, 30, MAIN, 36)
const spin = arrow('20,-50 -50,-50,50 -50,50,50 50,50,50 50,-40', 7, 26, MAIN, 32)

const ARROWS = 'InvestigationIndicatorsandArrows'
const IN_COLLISIONS = { collection: `${ARROWS}|InvestigationCollision` }
const METER = 39.37
const mark = (name: string, drawing: Drawing, more: Look & Listing = {}) =>
  symbol(name, drawing, { line: 0.5, ...more })

/** From above, heading along +x. */
const smallCar = [
  rect(0, 0, 17, 8, 2.6),
  shape('2,-3 4.6,-2.8,1 4.6,2.8,1 2,3', DARK),
  shape('-5,-2.6 -6.6,-2.4 -6.6,2.4 -5,2.6', DARK),
]
/** Where a wheel's rim is while it rolls over twice. */
const loops = spread(0, 1, 60, (t): readonly [number, number] => {
  const [x, y] = polar(1, 720 * t - 90)
  return [38 * t - 24 + 5.4 * x, 1 + 8 * y]
})
const bracket = merged(shape('-4,18 24,18 24,-18 -4,-18 -4,-7 0,-7 0,-14 20,-14 20,14 0,14 0,7 -4,7', DARK))

/** Each figure stands over the middle of its place, from end to end; the unit follows the last. */
const scaleBar = (
  name: string,
  length: number,
  width: number,
  figures: number[],
  unit: string,
  segments: Drawing,
) =>
  mark(`Scale Bar, ${name}`, [
    rect(0, 0, length, width),
    segments,
    figures.map((figure, i) =>
      letters(`${figure}`, (i / (figures.length - 1) - 0.5) * length, width / 2 + 8, 11),
    ),
    letters(unit, length / 2 + 17.5, width / 2 + 8, 11),
  ])

export const indicators = folder(
  'Indicators/Arrows',
  { collection: ARROWS, keywords: 'arrow' },
  symbol(
    'North Arrow',
    [shape('0,-40 34,-68 0,62'), shape('0,-40 -34,-68 0,62', SOLID), letters('N', 0, 92, 40)],
    { keywords: 'compass' },
  ),
  symbol(
    'North Circle',
    [circle(0, 0, 60), shape('0,58 36,-46 0,-24 -36,-46', SOLID), letters('N', 0, 88, 36)],
    { keywords: 'compass' },
  ),
  symbol(
    'Compass Rose',
    [
      circle(0, 0, 46),
      circle(0, 0, 40, DETAIL),
      turned(around(4, point(52, 9)), 45),
      around(4, point(80, 13)),
      letters('N', 0, 104, 32),
    ],
    { keywords: 'north' },
  ),
  symbol('Direction of Travel', arrow('0,0 120,0', 8, 30, MAIN, 36), { ...INK, align: 'lane' }),
  symbol('Turning Left', turn, INK),
  symbol('Turning Right', flippedY(turn), INK),
  symbol('Clockwise Rotation', spin, INK),
  symbol('Counterclockwise Rotation', flippedY(spin), INK),
  mark('Two-Headed Arrow', shape('-24,0 -14,5 -14,1.5 14,1.5 14,5 24,0 14,-5 14,-1.5 -14,-1.5 -14,-5'), INK),
  mark(
    'Pedestrian Path',
    [
      icon('temaki/pedestrian', -21, 0, 11, MAIN),
      [-13, -5, 3, 10].map((x) => rect(x, 0, 5, 2.4)),
      shape('14,-5 24,0 14,5'),
    ],
    INK,
  ),
  mark(
    'Lane Change',
    [spread(-20, 20, 4, (x) => rect(x, 0, 8, 1.4, 0, DARK)), arrow('-24,-6.4 -8,-6.4,9 6,6,9 24,6', 3, 9)],
    { paint: BLUE },
  ),
  mark(
    'Spinout',
    [
      merged(curve('-24,-8 -14,-8 -4,-7 5,0', MAIN), curve('-24,-3 -16,-3 -6,-1 2,5', MAIN)),
      moved(turned(smallCar, 130), 8, 1),
      arrow('12,-11 21,-11,9 21,8', 2, 6, BLACK),
      arrow('3,12 -6,12,7 -6,3', 2, 6, BLACK),
    ],
    { paint: '#E05A4E' },
  ),
  mark('Rollover', [curve(loops, MAIN), shape('14,-11 24,-7 14,-3', BLACK)], { line: 1.8, ...IN_COLLISIONS }),
  mark('Backing Up', [moved(smallCar, 15), arrow('6,0 -24,0', 3, 10, filled(RED))], {
    collection: `${ARROWS}|VehicleLabels`,
  }),
  mark('Direction of Force', [arrow('-24,0 18,0', 10, 20), rect(21, 0, 4, 20, 0, DARK)], {
    paint: RED,
    ...IN_COLLISIONS,
  }),
  mark('Center of Mass', [circle(0, 0, 6), around(2, shape('0,0 6,0 6,6,6 0,6', BLACK))], IN_COLLISIONS),
  mark(
    'Line of Sight',
    [
      shape('-9.4,0 21,12 26,0,40 21,-12'),
      blob('-24,0,0 -17,6 -10,0,0 -17,-6', LIGHT),
      circle(-17, 0, 2.4, BLACK),
    ],
    { paint: '#FFE98A', opacity: 0.7, ...IN_COLLISIONS },
  ),
  mark('Bullet Path', [
    spread(-23, 4, 8, (x) => circle(x, 0, 1.1, BLACK)),
    box(8, -3, 11, 3, 0, STEEL),
    shape('11,-3 11,3 16,3,5 24,0 16,-3,5', filled('#C98A3A')),
  ]),
  mark('Point of Entry', [bracket, arrow('-24,0 14,0', 5, 15)], { paint: RED }),
  mark('Point of Exit', [bracket, arrow('12,0 -24,0', 5, 15)], { paint: '#2E9E4F' }),
  mark('Break Line', line('-24,0 -5,0 -1.6,6 1.6,-6 5,0 24,0', MAIN), { line: 1.4 }),
  mark(
    'Sun Position',
    [around(9, segment(0, 14.6, 0, 21, MAIN)), circle(0, 0, 11.6), arrow('9,-9 27,-27', 4, 11)],
    {
      paint: '#FFC928',
    },
  ),
  scaleBar(
    'Feet',
    120,
    7,
    [0, 5, 10],
    'ft',
    [-48, -24, 0, 24, 48].map((x) => rect(x, 0, 12, 7, 0, BLACK)),
  ),
  scaleBar(
    'Meters',
    5 * METER,
    11,
    [0, 1, 2, 3, 4, 5],
    'm',
    [-2, 0, 2].map((i) => moved([rect(0, 0, METER, 11, 0, STEEL), ribs(-12, 12, 4, 11, MAIN)], i * METER)),
  ),
)

export { labels } from './labels'
