/** What drivers in the United States are warned of: diamonds, and what stands with them. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  band,
  box,
  centred,
  circle,
  type Drawing,
  flat,
  flippedX,
  merged,
  moved,
  polygon,
  rect,
  rod,
  scaled,
  shape,
  turned,
  WHITE,
} from '../../figures'
import { icon } from '../../parts/icons'
import { lettering, letters } from '../../parts/letters'
import { bicycleMark, person, walker } from '../../parts/pictograms'
import {
  board,
  bordered,
  cross,
  diamond,
  IN_RED,
  LIME,
  ORANGE,
  PLAIN,
  RED,
  stop,
  YELLOW,
} from '../../parts/plates'
import {
  bend,
  carFromBehind,
  chevron,
  children,
  circulation,
  fitted,
  leapingDeer,
  lights,
  sideRoad,
  skidding,
  tJunction,
  worker,
} from './marks'
import { blankSign, onDiamond, sign, warn } from './sign'

const sharpTurn = centred(arrow('0,0 0,13,3 15,13', 3.6, 9.6, BLACK, 7), 1, 1)
const schoolPlate = bordered((i, style) =>
  shape(
    `${i - 18},${i - 18},2 ${18 - i},${i - 18},2 ${18 - i},${-i * 0.4},2 0,${18 - i * 1.4},2 ${i - 18},${-i * 0.4},2`,
    style,
  ),
)
const ahead = arrow('0,4 0,15', 4, 10, BLACK, 6.4)

export const warnings = folder(
  'Warning',
  {},
  warn('Signal Ahead', lights),
  warn('Stop Ahead', [ahead, moved(polygon(8, 8, 22.5, 0, IN_RED), 0, -4.6)]),
  warn('Yield Ahead', [
    ahead,
    moved([polygon(3, 11, -90, 1, IN_RED), polygon(3, 5.4, -90, 0.2, WHITE)], 0, -3),
  ]),
  warn('Dead End', onDiamond(8, 'DEAD', 'END')),
  warn('Merge', [band('8,-8.6 6,-3,6 0,2', 3, BLACK), arrow('-1,-12 -1,14', 3.6, 9.6, BLACK, 7)]),
  warn(
    'Lane Ends',
    [
      band('-7,-10 -7,10', 2.4, BLACK),
      band('7.4,-10 7.4,-4,3 1,5,3 1,13', 2.4, BLACK),
      [-9.4, -4].map((y) => rect(0, y, 2, 3.4, 0, BLACK)),
    ],
    36,
  ),
  warn('Two-Way Traffic', around(2, arrow('4.6,-10 4.6,10.4', 3, 7.6, BLACK, 6))),
  sign('No Passing Zone', YELLOW, [
    bordered((i, style) =>
      shape(`${i - 24},${i * 1.4 - 18},1 ${24 - i * 2.4},0,1 ${i - 24},${18 - i * 1.4},1`, style),
    ),
    ['NO', 'PASSING', 'ZONE'].map((word, i) =>
      letters(word, i === 1 ? -6.4 : -13, 7.4 - 7.4 * i, 5, BLACK, i === 1 ? 28 : 14),
    ),
  ]),
  warn('Pedestrian Crossing', scaled(walker(BLACK), 0.58)),
  sign('Crossing Arrow Plaque', YELLOW, [board(24, 12), arrow('7.4,3.6 -7.4,-3.6', 2.8, 7.4, BLACK, 6)]),
  warn('Bicycle Crossing', moved(scaled(bicycleMark(BLACK), -0.36, 0.36), 0, 1.6)),
  warn('Deer Crossing', moved(scaled(leapingDeer, 0.46), -0.6, 1.6)),
  sign('School', LIME, [schoolPlate, children]),
  warn(
    'School Bus Stop Ahead',
    [
      icon('temaki/school-bus', -3.4, 1, 18),
      [-7.6, -5.2, -1.6, 0.8].map((x) => circle(x, 8, 0.9, IN_RED)),
      fitted(walker(BLACK), 8, 9, 8, -3.6),
    ],
    36,
  ),
  sign('Object Marker', YELLOW, [
    rect(0, 0, 12, 36),
    merged(
      ['0,18 6,18 6,12', '-6,18 -6,12 6,0 6,6', '-6,6 -6,0 6,-12 6,-6', '-6,-6 -6,-12 0,-18 6,-18'].map(
        (bar) => shape(bar, BLACK),
      ),
    ),
  ]),
)

export const yellowChevron = sign('Chevron', YELLOW, [board(18, 24), chevron(BLACK)])

export const curves = folder(
  'Curves/Junctions',
  {},
  warn('Curve Left', flippedX(bend)),
  warn('Curve Right', bend),
  warn('Sharp Turn Left', flippedX(sharpTurn)),
  warn('Sharp Turn Right', sharpTurn),
  warn('Reverse Curve', arrow('4,-13 4,-6,6 -4,2,6 -4,13.6', 3.6, 9.6, BLACK, 7)),
  warn('Winding Road', arrow('0,-13 0,-9.6,3 4,-6,3 -4,0,3 0,4,3 0,14', 2.8, 8, BLACK, 6)),
  yellowChevron,
  sign('Curve Arrow', YELLOW, [board(48, 24), arrow('-20,0 20,0', 6, 16, BLACK, 13)]),
  sign('Double Arrow Sign', YELLOW, [
    board(48, 24),
    [1, -1].map((way) => arrow(`0,0 ${20 * way},0`, 6, 16, BLACK, 12)),
  ]),
  warn('Crossroads', cross(11.5, 2.2)),
  warn('T-Junction', tJunction),
  warn('Side Road', sideRoad),
  warn('Roundabout', circulation(BLACK)),
)

export const conditions = folder(
  'Road Conditions',
  {},
  warn('Slippery Road', skidding),
  warn('Hill', [shape('-12,-7 12,-7 12,3', BLACK), turned(icon('temaki/truck', 0, 5.4, 15), 22.6)]),
  warn('Bump', onDiamond(8.4, 'BUMP')),
  warn('Pavement Ends', onDiamond(5.6, 'PAVEMENT', 'ENDS'), 36),
  warn('Shoulder Drop-Off', [
    shape('-11.6,-6 3.4,-6 3.4,-9.4 8.6,-9.4 6.6,-11.4 -6.4,-11.4', BLACK),
    turned(moved(scaled(carFromBehind(BLACK), 0.62), 0, 3), -12),
  ]),
  warn('Narrow Bridge', onDiamond(5.6, 'NARROW', 'BRIDGE'), 36),
  blankSign(
    'Low Clearance',
    YELLOW,
    scaled([diamond, around(2, shape('-4,13 4,13 0,8', BLACK))], 1.2),
    32,
    12,
    0,
    { sample: `12'-6"` },
  ),
  warn('Bridge Ices Before Road', onDiamond(4, 'BRIDGE', 'ICES', 'BEFORE', 'ROAD'), 36),
)

const orange = (name: string, mark: Drawing) => warn(name, mark, 36, ORANGE)
const flagger = [
  person(
    BLACK,
    [
      [-8, -8],
      [84, 92],
    ],
    [
      [-8, 0],
      [8, 0],
    ],
    { breadth: 3 },
  ),
  rod('15.6,18 15.6,36', 1.2, BLACK),
  moved(polygon(8, 6, 22.5, 0, BLACK), 15.6, 38),
]

export const roadWork = folder(
  'Road Work',
  {},
  sign('Road Work Ahead', ORANGE, [diamond, lettering(4.2, 6, 18, BLACK, 'ROAD', 'WORK', 'AHEAD')]),
  orange('Workers Ahead', fitted(worker, 23, 19, 0, 1)),
  orange('Flagger Ahead', fitted(flagger, 20, 25)),
  orange('Lane Closed Ahead', onDiamond(4, 'RIGHT', 'LANE', 'CLOSED', 'AHEAD')),
  orange('Be Prepared to Stop', onDiamond(4.6, 'BE', 'PREPARED', 'TO STOP')),
  sign('Road Closed', PLAIN, [board(48, 30), lettering(8.4, 12, 40, BLACK, 'ROAD', 'CLOSED')]),
  sign('Detour Arrow', ORANGE, [
    board(48, 18),
    arrow('-21,0 21.4,0', 8.6, 14, BLACK, 11),
    letters('DETOUR', -4.4, 0, 5.4, flat(ORANGE), 29),
  ]),
  sign('End Road Work', ORANGE, [board(36, 18), lettering(5, 7, 30, BLACK, 'END', 'ROAD WORK')]),
  sign('Stop/Slow Paddle', RED, [
    box(-1.2, -36, 1.2, 20, 0.6, flat('#B98A56')),
    moved(scaled(stop, 0.6), 0, 27),
  ]),
)
