/** By the manual that most of the states follow; its sizes are those for ordinary roads. */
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
  flippedY,
  merged,
  moved,
  oval,
  polygon,
  rect,
  rod,
  scaled,
  shape,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutY } from '../../outline'
import { icon } from '../../parts/icons'
import { lettering, letters } from '../../parts/letters'
import {
  bicycleMark,
  carFromBehind,
  leapingDeer,
  person,
  walker,
  wheelchairMark,
} from '../../parts/pictograms'
import {
  board,
  bordered,
  cross,
  diamond,
  forbidden,
  IN_RED,
  LIME,
  ORANGE,
  octagon,
  PLAIN,
  RED,
  stop,
  YELLOW,
} from '../../parts/plates'
import {
  bend,
  children,
  circulation,
  fitted,
  lights,
  rightTurn,
  sideRoad,
  skidding,
  tJunction,
  twoWay,
  uTurn,
  worker,
} from './marks'
import { blankSign, onDiamond, sign, warn } from './sign'

const GREEN = '#12864A'

const banned = (mark: Drawing) => [board(24, 24), mark, forbidden(10.4, 1.9, IN_RED)]

const oneWay = (way: number) => [
  rect(0, 0, 36, 12, 1.4),
  rect(0, 0, 35, 11, 1, BLACK),
  arrow(`${-16 * way},0 ${17 * way},0`, 5.6, 10, WHITE, 7.6),
  letters('ONE WAY', -2 * way, 0, 3.8, BLACK, 25),
]

/** 30 in wide at the top. */
const yieldPlate = [polygon(3, 20.8, -90, 2), polygon(3, 11.6, -90, 0.4, WHITE)]

const passing = [
  shape('-7.4,12,1 -7.4,3,2 -5,-1,1 -2.6,3,2 -2.6,12,1', BLACK),
  arrow('-3,-12 -3,-6,5 4.6,-1,5 4.6,12', 3, 8.4, BLACK, 6),
]
const turnOnly = (mark: Drawing) => [
  board(30, 36),
  moved(scaled(mark, 1.3), 0, 4.6),
  letters('ONLY', 0, -11, 7, BLACK, 23),
]

export const regulatory = folder(
  'Regulatory',
  {},
  sign('Stop', RED, stop),
  sign('All-Way Stop', RED, [
    moved(stop, 0, 4),
    moved([board(18, 6, WHITE), letters('ALL WAY', 0, 0, 3, WHITE, 14)], 0, -16),
  ]),
  sign('Yield', RED, [yieldPlate, letters('YIELD', 0, 3.2, 3, IN_RED, 12)]),
  sign('Do Not Enter', PLAIN, [
    rect(0, 0, 30, 30, 1.8),
    circle(0, 0, 14.2, IN_RED),
    rect(0, 0, 24, 5, 0, WHITE),
    lettering(4, 13, 18, WHITE, 'DO NOT', 'ENTER'),
  ]),
  sign('Wrong Way', RED, [board(36, 24, WHITE), lettering(6, 9, 29, WHITE, 'WRONG', 'WAY')]),
  sign('One Way Left', PLAIN, oneWay(-1)),
  sign('One Way Right', PLAIN, oneWay(1)),
  sign('No Left Turn', PLAIN, banned(flippedX(rightTurn))),
  sign('No Right Turn', PLAIN, banned(rightTurn)),
  sign('No U-Turn', PLAIN, banned(uTurn(BLACK))),
  sign('No Turns', PLAIN, [board(24, 24), lettering(5.6, 8.6, 19, BLACK, 'NO', 'TURNS')]),
  sign('No Turn on Red', PLAIN, [board(24, 30), lettering(5, 8, 19, BLACK, 'NO', 'TURN', 'ON RED')]),
  sign('Stop Here on Red', PLAIN, [
    board(24, 36),
    moved(lettering(4.6, 6.6, 19, BLACK, 'STOP', 'HERE ON', 'RED'), 0, 7),
    arrow('7,-4.6 7,-9,4 -2,-9,4 -7,-14.6', 2.8, 7.6, BLACK, 5.6),
  ]),
  sign('Left Turn Yield on Green', PLAIN, [
    board(30, 36),
    moved(lettering(4.4, 6.2, 24, BLACK, 'LEFT TURN', 'YIELD', 'ON GREEN'), 0, 6),
    circle(0, -9.6, 5, flat('#1E9E4A')),
  ]),
  sign('Left Turn Only', PLAIN, turnOnly(flippedX(rightTurn))),
  sign('Right Turn Only', PLAIN, turnOnly(rightTurn)),
  sign('Center Turn Lane', PLAIN, [
    board(24, 36),
    moved(lettering(3.4, 4.8, 19, BLACK, 'CENTER', 'LANE'), 0, 11.6),
    moved(around(2, arrow('7.4,-9 7.4,-3.4,3 -4.4,-3.4', 2.2, 6, BLACK, 4.8)), 0, -1.8),
    letters('ONLY', 0, -13.6, 3.4),
  ]),
  sign('Keep Right', PLAIN, [board(24, 30), passing]),
  sign('Keep Left', PLAIN, [board(24, 30), flippedX(passing)]),
  sign('Do Not Pass', PLAIN, [board(24, 30), lettering(5.6, 8.4, 19, BLACK, 'DO', 'NOT', 'PASS')]),
  sign('Divided Highway', PLAIN, [
    board(30, 24),
    moved(lettering(3.6, 5, 25, BLACK, 'DIVIDED', 'HIGHWAY'), 0, 5.4),
    [-2.8, -7].map((y) => rect(0, y, 25, 2.4, 0, BLACK)),
    rect(0, -4.9, 3.4, 10, 0, BLACK),
  ]),
  sign('No Parking', PLAIN, banned(letters('P', 0.4, 0, 12))),
  sign('No Trucks', PLAIN, banned(icon('temaki/truck', 0, 0, 15))),
  sign('No Pedestrians', PLAIN, scaled(banned(scaled(walker(BLACK), 0.4)), 0.75)),
  sign('In-Street Crosswalk Sign', LIME, [
    board(12, 36),
    rect(0, 0, 9, 29, 0.6, WHITE),
    moved(lettering(2.2, 3.2, 7.6, BLACK, 'STATE', 'LAW'), 0, 10.4),
    moved(scaled([polygon(3, 20.8, -90, 2, IN_RED), polygon(3, 11.6, -90, 0.4, WHITE)], 0.2), 0, 4.6),
    letters('TO', 0, -1.6, 2.2),
    fitted(walker(BLACK), 8, 9, 0, -8.8),
  ]),
)

const speedLimit = (value: number) =>
  sign(
    'Speed Limit {}',
    PLAIN,
    [
      board(24, 30),
      moved(lettering(4, 5.8, 18, BLACK, 'SPEED', 'LIMIT'), 0, 7),
      letters(`${value}`, 0, -6.4, 10, BLACK, 18),
    ],
    { value },
  )

const advisory = (value: number) =>
  sign(
    'Advisory Speed {}',
    YELLOW,
    [board(18, 18), letters(`${value}`, 0, 2, 8), letters('MPH', 0, -5.4, 2.8)],
    { value },
  )

export const speedLimits = folder(
  'Speed Limits',
  {},
  times(16, (i) => speedLimit(5 + 5 * i)),
  sign('School Speed Limit 20', LIME, [
    board(24, 48),
    letters('SCHOOL', 0, 19, 4.4, BLACK, 19),
    rect(0, -3.6, 21, 38, 0.8, WHITE),
    moved(lettering(3.8, 5.4, 16, BLACK, 'SPEED', 'LIMIT'), 0, 9),
    letters('20', 0, -3, 10),
    moved(lettering(2.8, 4.2, 17, BLACK, 'WHEN', 'FLASHING'), 0, -15.6),
  ]),
  times(7, (i) => advisory(15 + 5 * i)),
)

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
  warn('Two-Way Traffic', twoWay),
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
  warn('Deer Crossing', moved(scaled(leapingDeer(BLACK), 0.46), -0.6, 1.6)),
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

export const curves = folder(
  'Curves/Junctions',
  {},
  warn('Curve Left', flippedX(bend)),
  warn('Curve Right', bend),
  warn('Sharp Turn Left', flippedX(sharpTurn)),
  warn('Sharp Turn Right', sharpTurn),
  warn('Reverse Curve', arrow('4,-13 4,-6,6 -4,2,6 -4,13.6', 3.6, 9.6, BLACK, 7)),
  warn('Winding Road', arrow('0,-13 0,-9.6,3 4,-6,3 -4,0,3 0,4,3 0,14', 2.8, 8, BLACK, 6)),
  sign('Chevron', YELLOW, [board(18, 24), shape('-6,9 0,9 6.6,0 0,-9 -6,-9 0.6,0', BLACK)], {
    region: 'US|TW',
  }),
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

const clearance = shape('-4,0 4,0 0,5', BLACK)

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
  warn(
    'Low Clearance',
    [onDiamond(7, `12'-6"`), moved(clearance, 0, -13), flippedY(moved(clearance, 0, -13))],
    36,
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
    moved(scaled(octagon(letters('STOP', 0, 0, 10, WHITE, 25.4)), 0.6), 0, 27),
  ]),
)

export const routes = folder(
  'Routes/Places',
  {},
  blankSign('Street Name Sign', GREEN, board(36, 9, WHITE), 31, 6),
  blankSign(
    'Interstate Shield',
    '#2477C9',
    [
      shape(aboutY('0,10.6 4.6,11.8,6 9.4,12 13,5,8 12,-5,9 0,-12')),
      shape(aboutY('0,9.6 4.6,10.8,6 9,11 11.1,5.4'), IN_RED),
      letters('INTERSTATE', 0, 7.4, 2.4, WHITE, 18),
    ],
    19,
    10,
    -1.4,
  ),
  blankSign(
    'US Route Shield',
    PLAIN,
    [
      rect(0, 0, 24, 24, 1.8, BLACK),
      shape(aboutY('0,10.6 4.4,8.8,3 8,10.6 11,7.4 8.4,3.4,3 11.4,-4,5 7.4,-8.4,5 0,-10.8')),
    ],
    16,
    11,
  ),
  blankSign('State Route Marker', PLAIN, [rect(0, 0, 24, 24, 1.8, BLACK), oval(0, 0, 22, 19)], 16, 11),
  sign('Mile Marker', GREEN, [
    board(10, 27, WHITE),
    letters('MILE', 0, 9, 3, WHITE, 7),
    ['1', '2'].map((digit, i) => letters(digit, 0, 1.6 - 8.4 * i, 6.6, WHITE)),
  ]),
  sign(
    'Kilometer Marker',
    PLAIN,
    [board(12, 18), letters('km', 0, 4.6, 3), letters('12', 0, -3, 6.4, BLACK, 8.6)],
    { region: 'MS-Metric|ES|IT|EG|SA|TW' },
  ),
  sign('Exit Gore Sign', GREEN, [
    board(72, 60, WHITE),
    letters('EXIT', 0, 13, 17, WHITE, 58),
    arrow('-11,-24 11,-2', 6, 18, WHITE, 13),
  ]),
  sign('Reserved Parking', PLAIN, [
    board(12, 18),
    moved(lettering(1.8, 2.8, 9, flat(GREEN), 'RESERVED', 'PARKING'), 0, 5),
    rect(0, -3, 8.4, 8.4, 0.6, flat('#0B5CAD')),
    fitted(wheelchairMark(WHITE), 7, 7, 0, -3),
  ]),
)
