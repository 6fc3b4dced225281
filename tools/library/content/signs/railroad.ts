import { folder } from '../../catalog'
import {
  BLACK,
  band,
  box,
  circle,
  type Drawing,
  flat,
  merged,
  moved,
  pair,
  rect,
  shape,
  turned,
  WHITE,
} from '../../figures'
import { lettering, letters } from '../../parts/letters'
import { BLUE, board, bordered, cross, IN_RED, PLAIN, YELLOW } from '../../parts/plates'
import { EVERYWHERE, NOT_IN_TAIWAN } from './international'
import { fence, steamEngine } from './marks'
import { blankSign, danger, metric, sign, standing, warn } from './sign'

/** A crossbuck's boards, `angle` from the horizontal, the first of them below. */
const crossbuck = (angle: number, length: number, width: number, ...marks: Drawing[]) =>
  [-angle, angle].map((way, i) => turned([rect(0, 0, length, width), marks[i]], way))

const redEnds = pair(box(15, -2.5, 23.5, 2.5, 0, IN_RED))

const taiwanBorder = merged(rect(0, 0, 51, 7, 0, IN_RED), rect(0, 0, 48.6, 4.6))

/** Across the origin, along the x axis. */
const track = [
  [-2, 2].map((y) => rect(0, y, 20, 1, 0, BLACK)),
  [-8, -4, 0, 4, 8].map((x) => rect(x, 0, 1.2, 7, 0, BLACK)),
]

/** A low trailer whose belly rests on the tracks. */
const grounded = [
  band('-15,-5 -8,-5,2 -3,-1,2 3,-1,2 8,-5,2 15,-5', 2.2, BLACK),
  band('-7,5 -5,1.4 14,1.4', 2.4, BLACK),
  merged(
    shape('-13.4,-1.6 -13.4,4,1 -11.6,8.4,1 -7,8.4 -7,-1.6', BLACK),
    shape('-12,3.4 -10.8,7 -8.6,7 -8.6,3.4'),
  ),
  [-10.6, 8.6, 12.4].map((x) => circle(x, -1.6, 2, BLACK)),
]

export const railroad = folder(
  'Railroad',
  { collection: 'RoadwayRailroadSigns', keywords: 'railway|train' },
  sign(
    'Railroad Crossing',
    PLAIN,
    crossbuck(
      45,
      48,
      9,
      [letters('RAIL', -14, 0, 5.4, BLACK, 16), letters('ROAD', 14, 0, 5.4, BLACK, 16)],
      letters('CROSSING', 0, 0, 5.4, BLACK, 43),
    ),
  ),
  sign('Two Tracks Plaque', PLAIN, [
    bordered((i, style) =>
      shape(
        `${i - 13.5},${i - 9} ${13.5 - i},${i - 9} ${13.5 - i},${-i} ${4.5 - i},${-i} ${4.5 - i},${9 - i} ${i - 4.5},${9 - i} ${i - 4.5},${-i} ${i - 13.5},${-i}`,
        style,
      ),
    ),
    letters('2', 0, 3, 6.6),
    letters('TRACKS', 0, -4.4, 4.4, BLACK, 22),
  ]),
  sign('Railroad Ahead', YELLOW, [
    bordered((inset, style) => circle(0, 0, 18 - inset, style)),
    turned(cross(17, 1.7), 45),
    [-10.6, 10.6].map((x) => letters('R', x, 0, 7.4)),
  ]),
  warn('Railroad on Side Road', [cross(12, 2), moved(turned(track, 90), 8)], 36),
  warn('Low Ground Clearance', grounded, 36),
  sign('Do Not Stop on Tracks', PLAIN, [
    board(24, 30),
    lettering(4, 6, 19, BLACK, 'DO NOT', 'STOP', 'ON', 'TRACKS'),
  ]),
  blankSign(
    'Crossing ID Sign',
    BLUE,
    [rect(0, 0, 12, 9, 0.6), letters('EMERGENCY', 0, 2.6, 1.9, WHITE, 10.6)],
    11,
    5,
    -1.4,
    { sample: '836 597H', ink: '#FFFFFF', turns: 'withLetters' },
  ),
  sign('Whistle Post', PLAIN, [
    box(-1, -30, 1, 30, 0, flat('#9A9A9A')),
    rect(0, 22, 12, 16, 0.8),
    letters('W', 0, 22, 10, BLACK, 10.4),
  ]),
  metric('Railroad Crossing', PLAIN, crossbuck(25, 47, 5, redEnds, redEnds), NOT_IN_TAIWAN),
  metric(
    'Crossbuck, Two Tracks',
    PLAIN,
    [
      band('-16.3,-13.2 0,-20.8 16.3,-13.2', 5),
      [-1, 1].map((way) => band(`${8.6 * way},-16.8 ${16.3 * way},-13.2`, 5, IN_RED)),
      crossbuck(25, 47, 5, redEnds, redEnds),
    ],
    NOT_IN_TAIWAN,
  ),
  sign(
    'Crossbuck, Taiwan',
    PLAIN,
    [
      crossbuck(45, 52, 8, taiwanBorder, taiwanBorder),
      moved([rect(0, 0, 26, 9, 0.8), letters('停看聽', 0, 0, 6.6, IN_RED)], 0, -20),
    ],
    { region: 'TW' },
  ),
  danger('Gated Crossing Ahead', standing(fence, 14, 8), EVERYWHERE),
  danger('Ungated Crossing Ahead', standing(steamEngine, 14, 9), EVERYWHERE),
  metric(
    'Crossing Countdown',
    PLAIN,
    [
      rect(0, 0, 14, 40, 1),
      [-11, 0, 11].map((y) => shape(`-5.6,${y - 4} -5.6,${y} 5.6,${y + 4} 5.6,${y}`, IN_RED)),
    ],
    { region: 'MS-Metric|ES|IT' },
  ),
)
