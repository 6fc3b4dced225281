/** What stands beside the boxes of a crash report: damage clocks, seats, injuries and manners of crash. */
import { folder } from '../../catalog'
import {
  arrow,
  BLACK,
  both,
  box,
  circle,
  DARK,
  type Drawing,
  filled,
  flippedX,
  HEAD_LAMP,
  MAIN,
  moved,
  polar,
  rect,
  ribs,
  SIGNAL_YELLOW,
  STEEL,
  type Style,
  scaled,
  segment,
  shape,
  star,
  TAIL_LAMP,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { letters } from '../../parts/letters'
import { boxBody } from '../../parts/vehicles/cabs'
import { outline } from '../../parts/vehicles/car'
import { largeSedan, MIDSIZE, midsize } from '../../parts/vehicles/cars'
import { motorcycle } from '../../parts/vehicles/small'
import { tractor } from '../../parts/vehicles/trucks'
import { type Vehicle, wheel } from '../../parts/vehicles/vehicle'
import { symbol } from '../../symbols'

/** From above with its nose at +x, its middle at the origin. */
const facing = ({ length, top }: Vehicle) => moved(flippedX(top), length / 2)

/** Twelve is ahead of the vehicle, three on its right. */
const clock = (name: string, width: number, height: number, size: number, vehicle: Drawing) =>
  symbol(
    `Damage Clock, ${name}`,
    [
      scaled(circle(0, 0, 1), width / 2, height / 2),
      times(12, (i) => {
        const [x, y] = polar(1, -30 * (i + 1))
        const [a, b] = [width / 2, height / 2]
        return [
          segment(x * a, y * b, x * (a - size * 0.3), y * (b - size * 0.3), MAIN),
          letters(String(i + 1), x * (a - size), y * (b - size * 0.85), size * 0.64),
        ]
      }),
      vehicle,
    ],
    { line: size / 12 },
  )

/** Small enough for a pictogram, pointing to +x. */
const car = (style: Style = MAIN) => [
  shape(aboutX('-11,3.6,1.6 -9,5,3 8,5,4 11,3,5'), style),
  shape(aboutX('6,0,s 5,3.8,1 1.6,3,1'), DARK),
  shape(aboutX('-8.6,3.4,0.6 -6,3,0.6'), DARK),
  both(shape('8.8,4.4 10.4,3.4 10.6,2 9,2.6', HEAD_LAMP), rect(-10, 3, 1.2, 2, 0, TAIL_LAMP)),
]
const [RED, GREY] = [filled('#E57368'), filled('#C9D3DC')]
const hit = (x: number, y: number, size = 1) => moved(scaled(star(9, 6.4, 2.8, SIGNAL_YELLOW), size), x, y)
const way = (points: string) => arrow(points, 2.2, 6, BLACK, 5)

const crash = (name: string, ...drawing: Drawing[]) => symbol(name, drawing, { line: 0.7 })

export const reportForms = folder(
  'Report Forms',
  { collection: 'NHTSA' },
  clock('Car', 288, 192, 26, scaled(facing(midsize), 0.9)),
  clock(
    'Truck',
    480,
    216,
    34,
    scaled([moved(flippedX(tractor.top), 190), moved(flippedX(boxBody(0, 250, 102)), 60)], 0.78),
  ),
  clock('Motorcycle', 168, 120, 18, facing(motorcycle)),
  symbol(
    'Seating Position Chart',
    [
      scaled(moved(flippedX(outline(MIDSIZE)), 96), 1.06, 1.1),
      shape(aboutX('46,34,4 56,30,4 62,12,s'), DARK),
      [26, -18, -62].map((x, row) =>
        [24, 0, -24].map((y, seat) => [
          rect(x, y, 34, 21, 4, STEEL),
          letters(`${row + 1}${seat + 1}`, x, y, 13),
        ]),
      ),
    ],
    { line: 1.4 },
  ),
  symbol(
    'Injury Scale',
    ['K', 'A', 'B', 'C', 'O'].map((code, i) => [
      rect(-24 + 12 * i, 0, 12, 15, 0, filled(['#000000', '#4D4D4D', '#8C8C8C', '#CCCCCC', '#FFFFFF'][i])),
      letters(code, -24 + 12 * i, 0, 8.6, i < 2 ? WHITE : BLACK),
    ]),
    { line: 0.8 },
  ),
  crash(
    'Rear-End Crash',
    moved(car(RED), -12.6, -4),
    moved(car(GREY), 12.6, -4),
    hit(0, -4),
    way('-22,8 -4,8'),
    way('4,8 22,8'),
  ),
  crash(
    'Angle Crash',
    moved(turned(car(GREY), 90), 13, 0),
    moved(car(RED), -3.4, 0),
    hit(7.6, 0),
    way('-26,0 -16,0'),
    way('13,12.6 13,22'),
  ),
  crash(
    'Head-On Crash',
    moved(car(RED), -12.6, -4),
    moved(turned(car(GREY), 180), 12.6, -4),
    hit(0, -4),
    way('-22,8 -4,8'),
    way('22,8 4,8'),
  ),
  crash(
    'Sideswipe, Same Way',
    moved(car(RED), -4, 5.2),
    moved(car(GREY), 2, -5.2),
    hit(-1, 0, 0.7),
    way('9,5.2 24,5.2'),
    way('15,-5.2 24,-5.2'),
  ),
  crash(
    'Sideswipe, Opposite Way',
    moved(car(RED), 0, 5.2),
    moved(turned(car(GREY), 180), 0, -5.2),
    hit(0, 0, 0.7),
    way('13,5.2 24,5.2'),
    way('-13,-5.2 -24,-5.2'),
  ),
  crash(
    'Rear-to-Side Crash',
    moved(turned(car(GREY), 90), 13, 0),
    moved(turned(car(RED), 180), -3.4, 0),
    hit(7.6, 0),
    way('-16,5 -16,10,3 2,10'),
  ),
  symbol(
    'Underride',
    [
      largeSedan.views!.side,
      [-160, -112].map((x) => wheel(x, 41, 0.56)),
      box(-280, 40, -60, 47, 0, DARK),
      box(-280, 47, 100, 162, 2, filled('#C9D3DC')),
      moved(ribs(-250, 70, 9, 115), 0, 104.5),
      box(94, 50, 99, 60, 1, TAIL_LAMP),
    ],
    { paint: '#E57368' },
  ),
)
