/** Signs are drawn face on in their standard size, and placed at twice that so that they can be read. */
import { fileOf, folder, type Listing } from '../../catalog'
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
  pair,
  polygon,
  rect,
  type Style,
  scaled,
  shape,
  times,
  turned,
  WHITE,
} from '../../figures'
import { lettering, letters } from '../../parts/letters'
import { bicycleMark, carFromBehind, leapingDeer, walker } from '../../parts/pictograms'
import { board, bordered, cross, diamond, forbidden, ring } from '../../parts/plates'
import { symbol } from '../../symbols'

const [RED, YELLOW, ORANGE, LIME, BLUE, PLAIN] = [
  '#C8102E',
  '#FFCD00',
  '#FF7A1A',
  '#CEE000',
  '#0B5CAD',
  '#FFFFFF',
]
const IN_RED = flat(RED)

function sign(name: string, paint: string, face: Drawing, more: Listing = {}) {
  const file = `Sign_${fileOf(name, more)}`
  return symbol(name, scaled(face, 2), { paint, line: 0.9, ...more, file })
}

const stop = [
  polygon(8, 16.24, 22.5, 0),
  merged(polygon(8, 15.9, 22.5, 0, WHITE), polygon(8, 15, 22.5, 0)),
  letters('STOP', 0, 0, 10, WHITE, 25.4),
]

const rightTurn = centred(arrow('0,0 0,10,4 11,10', 2.6, 7, BLACK, 5), 0.4, 0)
const uTurn = centred(arrow('7,0 7,13,3.5 0,13,3.5 0,0.6', 2.4, 6.4, BLACK, 4.6), -0.6, 0)
const banned = (mark: Drawing) => [board(24, 24), mark, forbidden(10.4, 1.9, IN_RED)]

const oneWay = (way: number) => [
  rect(0, 0, 36, 12, 1.4),
  rect(0, 0, 35, 11, 1, BLACK),
  arrow(`${-16 * way},0 ${17 * way},0`, 5.6, 10, WHITE, 7.6),
  letters('ONE WAY', -2 * way, 0, 3.8, BLACK, 25),
]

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

const island = shape('-7.4,12,1 -7.4,3,2 -5,-1,1 -2.6,3,2 -2.6,12,1', BLACK)

const regulatory = folder(
  'Regulatory',
  {},
  sign('Stop', RED, stop),
  sign('Yield', RED, [
    polygon(3, 20.8, -90, 2),
    polygon(3, 11.6, -90, 0.4, WHITE),
    letters('YIELD', 0, 3.2, 3, IN_RED, 12),
  ]),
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
  sign('No U-Turn', PLAIN, banned(uTurn)),
  sign('No Turns', PLAIN, [board(24, 24), lettering(5.6, 8.6, 19, BLACK, 'NO', 'TURNS')]),
  sign('No Turn on Red', PLAIN, [board(24, 30), lettering(5, 8, 19, BLACK, 'NO', 'TURN', 'ON RED')]),
  sign('No Parking', PLAIN, banned(letters('P', 0.4, 0, 12))),
  sign('Do Not Pass', PLAIN, [board(24, 30), lettering(5.6, 8.4, 19, BLACK, 'DO', 'NOT', 'PASS')]),
  sign('Keep Right', PLAIN, [
    board(24, 30),
    island,
    arrow('-3,-12 -3,-6,5 4.6,-1,5 4.6,12', 3, 8.4, BLACK, 6),
  ]),
)

const bend = centred(arrow('0,0 0,11,9 9,21', 3.6, 9.6, BLACK, 7))
const sharpTurn = centred(arrow('0,0 0,13,3 15,13', 3.6, 9.6, BLACK, 7), 1, 1)
const lights = [
  rect(0, 0, 8.4, 22, 1.6, BLACK),
  [RED, YELLOW, '#1E9E4A'].map((colour, i) => circle(0, 6.8 - 6.8 * i, 2.8, flat(colour))),
]
const skidding = [
  moved(turned(scaled(carFromBehind(BLACK), 0.55), -8), 0, 5),
  [-4, 3.6].map((x) => band(`${x},-1.6 ${x - 3},-4,1.4 ${x + 3},-7,1.4 ${x - 1},-10`, 1.2, BLACK)),
]
const circulation = (style: Style) => around(3, arrow('-5.4,-6 0,-10.4,7 7.6,-3.4', 2.2, 5.6, style, 4))

const warn = (name: string, ...mark: Drawing[]) => sign(name, YELLOW, [diamond, mark])

const schoolPlate = bordered((i, style) =>
  shape(
    `${i - 18},${i - 18},2 ${18 - i},${i - 18},2 ${18 - i},${-i * 0.4},2 0,${18 - i * 1.4},2 ${i - 18},${-i * 0.4},2`,
    style,
  ),
)
const children = [moved(scaled(walker(BLACK), 0.56), 4.6, -3.6), moved(scaled(walker(BLACK), 0.44), -7.4, -6)]
const RAIL = { collection: 'RoadwayRailroadSigns', keywords: 'railway|train' }

const warnings = folder(
  'Warning',
  {},
  warn('Curve Left', flippedX(bend)),
  warn('Curve Right', bend),
  warn('Sharp Turn Left', flippedX(sharpTurn)),
  warn('Sharp Turn Right', sharpTurn),
  warn('Winding Road', arrow('0,-13 0,-9.6,3 4,-6,3 -4,0,3 0,4,3 0,14', 2.8, 8, BLACK, 6)),
  warn('Crossroads', cross(11.5, 2.2)),
  warn('T-Junction', shape('-9.6,7.6 9.6,7.6 9.6,3.2 2.2,3.2 2.2,-12 -2.2,-12 -2.2,3.2 -9.6,3.2', BLACK)),
  warn('Merge', band('8,-8.6 6,-3,6 0,2', 3, BLACK), arrow('-1,-12 -1,14', 3.6, 9.6, BLACK, 7)),
  warn('Two-Way Traffic', around(2, arrow('4.6,-10 4.6,10.4', 3, 7.6, BLACK, 6))),
  warn('Roundabout', circulation(BLACK)),
  warn('Signal Ahead', lights),
  warn('Stop Ahead', arrow('0,4 0,15', 4, 10, BLACK, 6.4), moved(polygon(8, 8, 22.5, 0, IN_RED), 0, -4.6)),
  warn('Slippery Road', skidding),
  warn('Pedestrian Crossing', scaled(walker(BLACK), 0.58)),
  warn('Bicycle Crossing', moved(scaled(bicycleMark(BLACK), -0.36, 0.36), 0, 1.6)),
  warn('Deer Crossing', moved(scaled(leapingDeer(BLACK), 0.46), -0.6, 1.6)),
  sign('Road Work Ahead', ORANGE, [diamond, lettering(4.2, 6, 18, BLACK, 'ROAD', 'WORK', 'AHEAD')]),
  sign('School', LIME, [schoolPlate, children]),
  sign(
    'Railroad Ahead',
    YELLOW,
    [
      bordered((inset, style) => circle(0, 0, 18 - inset, style)),
      turned(cross(17, 1.7), 45),
      [-10.6, 10.6].map((x) => letters('R', x, 0, 7.4)),
    ],
    RAIL,
  ),
  sign(
    'Railroad Crossing',
    PLAIN,
    [
      turned(
        [rect(0, 0, 48, 9), letters('RAIL', -14, 0, 5.4, BLACK, 16), letters('ROAD', 14, 0, 5.4, BLACK, 16)],
        -45,
      ),
      turned([rect(0, 0, 48, 9), letters('CROSSING', 0, 0, 5.4, BLACK, 43)], 45),
    ],
    RAIL,
  ),
)

/** Discs are 600 mm across, triangles 900 mm along a side. */
const DISC = 11.8
const redRing = (...mark: Drawing[]) => [circle(0, 0, DISC), mark, ring(DISC, 9.3, IN_RED)]
const struck = (mark: Drawing) => [circle(0, 0, DISC), scaled(mark, 0.9), forbidden(DISC, 2.4, IN_RED)]
const triangle = (first: number) => [
  polygon(3, 20.4, first, 1.8),
  merged(polygon(3, 20.4, first, 1.8, IN_RED), polygon(3, 14.4, first, 0)),
]
const blueDisc = (mark: Drawing) => [circle(0, 0, DISC), ring(11.4, 10.9, WHITE), mark]

const metric = (name: string, paint: string, face: Drawing, more: Listing = {}) =>
  sign(name, paint, face, { ...more, file: `Metric_${fileOf(name, more)}` })
const danger = (name: string, size: number, mark: Drawing) =>
  metric(name, PLAIN, [triangle(90), moved(scaled(mark, size), 0, -0.4)])

const european = folder(
  'European (Metric)',
  { region: 'MS-Metric|ES|GB|IT|EG|SA|TW' },
  metric('Stop', RED, scaled(stop, 1.18)),
  metric('Give Way', PLAIN, triangle(-90), { keywords: 'yield' }),
  metric('Priority Road', PLAIN, [polygon(4, 16.7, 0, 1.4), polygon(4, 11, 0, 0.4, flat(YELLOW))]),
  metric('No Entry', RED, [circle(0, 0, DISC), rect(0, 0, 18.6, 4.4, 0, WHITE)]),
  [20, 30, 40, 50, 60, 70, 80, 90, 100, 110, 120, 130].map((value) =>
    metric('Limit {} km/h', PLAIN, redRing(letters(`${value}`, 0, 0, 8.4, BLACK, 14.6)), { value }),
  ),
  metric('No Left Turn', PLAIN, flippedX(struck(rightTurn))),
  metric('No Right Turn', PLAIN, struck(rightTurn)),
  metric('No U-Turn', PLAIN, struck(uTurn)),
  metric(
    'No Overtaking',
    PLAIN,
    redRing([IN_RED, BLACK].map((style, i) => moved(scaled(carFromBehind(style), 0.31), 8.4 * i - 4.2))),
  ),
  metric('No Parking', BLUE, struck([])),
  metric('Ahead Only', BLUE, blueDisc(arrow('0,-8.6 0,9', 3, 9, WHITE, 7))),
  metric('Keep Right', BLUE, blueDisc(arrow('-6,6 6.4,-6.4', 3, 9, WHITE, 7))),
  metric('Roundabout', BLUE, blueDisc(scaled(circulation(WHITE), 0.9))),
  metric('One Way', BLUE, [board(23.6, 23.6, WHITE), arrow('0,-8.6 0,9', 4, 11, WHITE, 8)]),
  metric('Pedestrian Crossing', BLUE, [
    board(23.6, 23.6, WHITE),
    shape('-9.4,-8 9.4,-8 0,9', WHITE),
    pair([1.6, 5].map((x) => box(x - 1, -7.4, x + 1, -6, 0, BLACK))),
    moved(scaled(walker(BLACK), 0.26), 0, -0.8),
  ]),
  danger('Danger', 1, [
    shape('-1.3,7,1.2 1.3,7,1.2 0.7,-2,0.6 -0.7,-2,0.6', BLACK),
    circle(0, -4.4, 1.3, BLACK),
  ]),
  danger('Curve Left', 0.52, flippedX(bend)),
  danger('Curve Right', 0.52, bend),
  danger('Crossroads', 0.55, moved(turned(cross(10, 1.8), 45), 0, -2)),
  danger('Signal Ahead', 0.54, lights),
  danger('Slippery Road', 0.56, skidding),
  danger('Children', 0.42, moved(children, 0, 2)),
  metric(
    'Railroad Crossing',
    PLAIN,
    [-25, 25].map((angle) => turned([rect(0, 0, 47, 5), pair(box(15, -2.5, 23.5, 2.5, 0, IN_RED))], angle)),
    RAIL,
  ),
)

export const signs = folder(
  'Signs',
  { collection: 'RoadwaySigns', region: 'US', keywords: 'sign' },
  regulatory,
  folder(
    'Speed Limits',
    {},
    times(13, (i) => speedLimit(15 + 5 * i)),
  ),
  warnings,
  european,
)
