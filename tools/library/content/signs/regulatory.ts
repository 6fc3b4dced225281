/** What drivers in the United States must do; the sizes are those for ordinary roads. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  circle,
  type Drawing,
  flat,
  flippedX,
  MAIN,
  moved,
  polygon,
  rect,
  type Style,
  scaled,
  shape,
  times,
  WHITE,
} from '../../figures'
import { icon } from '../../parts/icons'
import { lettering, letters } from '../../parts/letters'
import { walker } from '../../parts/pictograms'
import { board, forbidden, IN_RED, LIME, PLAIN, RED, stop, YELLOW } from '../../parts/plates'
import { fitted, rightTurn, uTurn } from './marks'
import { sign } from './sign'

const banned = (mark: Drawing) => [board(24, 24), mark, forbidden(10.4, 1.9)]

const oneWay = (way: number) => [
  rect(0, 0, 36, 12, 1.4),
  rect(0, 0, 35, 11, 1, BLACK),
  arrow(`${-16 * way},0 ${17 * way},0`, 5.6, 10, WHITE, 7.6),
  letters('ONE WAY', -2 * way, 0, 3.8, BLACK, 25),
]

/** 30 in wide at the top. */
const yieldPlate = (style: Style = MAIN) => [
  polygon(3, 20.8, -90, 2, style),
  polygon(3, 11.6, -90, 0.4, WHITE),
]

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
  sign('Yield', RED, [yieldPlate(), letters('YIELD', 0, 3.2, 3, IN_RED, 12)]),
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
    moved(scaled(yieldPlate(IN_RED), 0.2), 0, 4.6),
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
