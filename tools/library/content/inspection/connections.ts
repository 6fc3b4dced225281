/** Where a fire crew connects to a building's water, and its valves. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  BRASS,
  band,
  blob,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  GLASS,
  LIGHT,
  MAIN,
  moved,
  pair,
  rect,
  ribs,
  rod,
  SIGNAL_RED,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
} from '../../figures'
import { PALETTE } from '../../palette'
import { ladder } from '../../parts/fittings'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { RED } from '../../parts/plates'
import { WATER } from '../../parts/water'
import { exhibit, symbol } from '../../symbols'

export const gauge = (radius: number): Drawing => [
  circle(0, 0, radius, LIGHT),
  turned(segment(0, 0, radius * 0.7, 0, {}), 50),
]

export const bell = [
  blob('0,8 -4,7 -4.4,1 -7,-3,0.6 -7,-4,0 7,-4,0 7,-3,0.6 4.4,1 4,7', WHITE),
  circle(0, -5.4, 1.6, WHITE),
]

const HOSE = filled('#F2E3B8')
const red = (name: string, ...drawing: Drawing[]) => exhibit(name, drawing, { paint: RED })

/** Along +x from the origin, closed by a cap with lugs. */
const inlet = (length: number, width: number, degrees: number) =>
  turned(
    [
      slab(0, length, width),
      box(length, -width * 0.7, length + width * 0.5, width * 0.7, 0.3, BRASS),
      slab(length + width * 0.5, length + width * 0.9, width * 0.4, 0, BRASS),
    ],
    degrees,
  )

const flange = (x: number, width: number) => rect(x, 0, 1.6, width, 0.3, MAIN)

export const connections = folder(
  'FD Connections',
  { collection: 'InspectionFDConnections' },
  red(
    'Fire Dept Connection, Wall',
    box(-9, 4, 9, 7, 0, STEEL),
    moved([inlet(6, 4, -50), inlet(6, 4, -130)], 0, 3),
    circle(0, 3, 3.4),
  ),
  red(
    'Fire Dept Connection, Post',
    box(-3.4, 0, 3.4, 25),
    moved([inlet(5, 5.6, 14), inlet(5, 5.6, 166)], 0, 26.5),
    circle(0, 27, 4.8),
    box(-9, 0, 9, 2.4, 0, DARK),
  ),
  symbol(
    'FDC Sign',
    [
      rect(0, 0, 48, 48, 4),
      letters('FDC', 0, 9.6, 19, WHITE, 40),
      arrow('0,-3.2 0,-21.6', 5.6, 16, WHITE, 10.4),
    ],
    { paint: RED },
  ),
  exhibit(
    'Standpipe Outlet',
    [
      box(-4.4, -6, 0.4, 2),
      moved(inlet(3.4, 3.6, 0), -1, 0),
      circle(-2, 0, 3),
      box(-2.6, 2, -1.4, 4.6, 0, STEEL),
      box(-6, 4.2, 2, 6, 0.8, SIGNAL_RED),
    ],
    { paint: PALETTE.brass },
  ),
  exhibit(
    'Fire Hose Cabinet',
    [
      rect(0, 0, 32, 32, 1),
      rect(0, 0, 27, 27, 0, GLASS),
      rod(
        '-10,8.4 -10,-8,1.9 -6,-8,1.9 -6,8.4,1.9 -2,8.4,1.9 -2,-8,1.9 2,-8,1.9 2,8.4,1.9 6,8.4,1.9 6,-4',
        2.6,
        HOSE,
      ),
      box(-12, 8.4, 9, 10.4, 0, DARK),
      shape('4.2,-4 7.8,-4 7,-11 5,-11', BRASS),
    ],
    { paint: RED, collection: 'InspectionFDConnections|ObjectsSuppression' },
  ),
  red(
    'Sprinkler Riser',
    [54, 16].map((y) => box(3, y - 1.4, 8, y + 1.4, 0, STEEL)),
    box(-9, 0, 1, 72),
    [3, 25, 47, 69].map((y) => rect(-4, y, 16, 4, 0.6)),
    shape('-11,27 -13,36 -11,45 3,45 5,36 3,27'),
    [54, 16].map((y) => moved(gauge(5.6), 7, y)),
  ),
  red(
    'Sprinkler Control Valve',
    slab(-7, 7, 6),
    [-6, 6].map((x) => flange(x, 10)),
    shape('-4.4,-4 4.4,-4 3.4,6 -3.4,6'),
    box(-1.2, 6, 1.2, 24, 0, STEEL),
    spread(15.6, 23, 6, (y) => segment(-1.2, y, 1.2, y + 0.8, MAIN)),
    pair(rod('2.8,6 2.8,12', 1.2, DARK)),
    box(-7, 11.4, 7, 14.2, 1.2, DARK),
  ),
  red(
    'Post Indicator Valve',
    box(-4, 0, 4, 30, 0.8),
    box(-5.4, 0, 5.4, 3),
    rect(0, 20, 6.4, 7, 0.4, WHITE),
    letters('OPEN', 0, 20, 3, BLACK, 5.6),
    box(-5, 30, 5, 32),
    rod('-1,33.4 6,33.4,1 6,24', 1.6, DARK),
  ),
  red(
    'Sprinkler Alarm Bell',
    rect(0, 0, 14, 2.6, 0, STEEL),
    circle(0, 0, 6),
    circle(0, 0, 4.9, DETAIL),
    scaled(bell, 0.44),
  ),
  red(
    'Fire Pump',
    rect(-30, 0, 10, 36),
    [-16.4, 16.4].map((y) => rect(-30, y, 15, 3.2, 0.6)),
    blob('-44,0 -40,12 -26,13 -16,6 -16,-8 -28,-13 -42,-10'),
    curve('-36,0 -32,5 -25,4 -23,-4 -31,-7 -39,-3', MAIN),
    slab(-16, -6, 5, 0, STEEL),
    slab(-6, 40, 22, 3, filled('#6F8FA8')),
    ribs(2, 30, 8, 22),
    slab(36, 42, 16, 1, DARK),
  ),
  exhibit(
    'Dry Hydrant',
    [
      band('-10,-16 -10,10,7 9,10', 9),
      rect(-10, -16.5, 14, 3, 0, DARK),
      box(9, 3, 12, 17, 0.4),
      box(12, 2, 18, 18, 1, DARK),
    ],
    {
      paint: RED,
      backdrop: blob('-26,-20,0 -26,-6,0 -18,-3 -10,-7 -2,-3 6,-7 14,-3 22,-6,0 22,-20,0', WATER),
    },
  ),
  exhibit(
    'Fire Water Tank',
    [
      circle(0, 0, 120),
      around(12, segment(50, 0, 120, 0)),
      circle(0, 0, 54, WATER),
      icon('maki/water', 0, 0, 70, WHITE),
      moved(turned(ladder(54, 22, 4, DARK), 90), 0, -91),
    ],
    { paint: '#D5DEE4', line: 2 },
  ),
)
