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
  STEEL,
  segment,
  shape,
  spread,
  turned,
} from '../../figures'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { BLUE, RED } from '../../parts/plates'
import { type Look, symbol, trueToSize } from '../../symbols'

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

/** As long as it says. Each figure stands over its place, from end to end; the unit follows the last. */
const scaleBar = (
  length: number,
  unit: 'ft' | 'm',
  { width, step, figures = 3, file }: { width: number; step: number; figures?: number; file?: string },
) => {
  const inches = length * (unit === 'ft' ? 12 : METER)
  const place = (at: number) => (at / length - 0.5) * inches
  const high = 1.4 * width + 1
  const y = width / 2 + 0.75 * high
  const name = `Scale Bar, {} ${unit}`
  return trueToSize(
    name,
    [
      rect(0, 0, inches, width),
      spread(0, length - step, length / step, (at) =>
        moved(rect(0, 0, ((inches / length) * step) / 2, width, 0, BLACK), place(at + step / 4)),
      ),
      spread(0, length, figures, (at) => letters(`${at}`, place(at), y, high)),
      letters(unit, inches / 2 + high * (0.9 + 0.4 * `${length}`.length), y, high),
    ],
    { line: width / 14, value: length, file },
  )
}

export const backingUp = mark('Backing Up', [moved(smallCar, 15), arrow('6,0 -24,0', 3, 10, filled(RED))], {
  collection: `${ARROWS}|VehicleLabels`,
  keywords: 'arrow',
})

export const bulletPath = mark(
  'Bullet Path',
  [
    spread(-23, 4, 8, (x) => circle(x, 0, 1.1, BLACK)),
    box(8, -3, 11, 3, 0, STEEL),
    shape('11,-3 11,3 16,3,5 24,0 16,-3,5', filled('#C98A3A')),
  ],
  { collection: `${ARROWS}|ObjectsWeapons`, keywords: 'arrow' },
)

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
  mark('Point of Entry', [bracket, arrow('-24,0 14,0', 5, 15)], { paint: RED }),
  mark('Point of Exit', [bracket, arrow('12,0 -24,0', 5, 15)], { paint: '#2E9E4F' }),
  mark('Break Line', line('-24,0 -5,0 -1.6,6 1.6,-6 5,0 24,0', MAIN), { line: 1.4 }),
  mark(
    'Sun Position',
    [around(9, segment(0, 14.6, 0, 21, MAIN)), circle(0, 0, 11.6), arrow('9,-9 27,-27', 4, 11)],
    {
      paint: PALETTE.litYellow,
    },
  ),
  scaleBar(10, 'ft', { width: 7, step: 2, file: 'Scale_Bar_Feet' }),
  scaleBar(50, 'ft', { width: 18, step: 10 }),
  scaleBar(100, 'ft', { width: 34, step: 20 }),
  scaleBar(5, 'm', { width: 11, step: 1, figures: 6, file: 'Scale_Bar_Meters' }),
  scaleBar(20, 'm', { width: 30, step: 5 }),
)

export { labels } from './labels'
