/** Power tools, what people climb on, and the instruments that measure a scene. */
import { folder } from '../../catalog'
import {
  around,
  band,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  flat,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  planks,
  rect,
  rod,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { PALETTE } from '../../palette'
import { ORANGE, YELLOW } from '../../parts/plates'
import { exhibit } from '../../symbols'

const chainsaw = [
  shape('0,-2.4 15,-2.4,1.8 15,1.2,1.8 0,1.2', STEEL),
  merged(
    times(15, (i) => shape(`${0.6 + i},1.2 ${1.1 + i},1.9 ${1.4 + i},1.2`, DARK)),
    times(15, (i) => shape(`${0.6 + i},-2.4 ${1.1 + i},-3.1 ${1.4 + i},-2.4`, DARK)),
  ),
  band('-3,1 -1.4,5,1.6 -8,5.4,1.6 -9.6,2', 1, DARK, 0.4),
  merged(
    shape('-9,3,1 -16,2.6,1.6 -16,-4,1.6 -9,-4.4', DARK),
    shape('-10.4,1 -14,0.8,1 -14,-2.2,1 -10.4,-2.4'),
  ),
  shape('-11,2.4,1 -7,3.4,1 -1,2.6,1 1.6,1,1 1.6,-3.6,1 -10.6,-4.4,1'),
  spread(-7.6, -4.6, 4, (x) => segment(x, -2.6, x, 1)),
  circle(-1.4, -1, 1, DARK),
]

const drill = [
  slab(4.4, 8, 0.5, 0, STEEL),
  shape(aboutX('2,1.2 4.6,0.6 4.6,0'), DARK),
  shape('-3.4,1.5,0.8 2.2,1.5,0.4 2.2,-1.5,0.4 0.6,-1.5 0,-5 -3,-5 -2.8,-1.4 -3.6,-1.2,0.4'),
  box(0.3, -2.6, 1, -1.5, 0.2, DARK),
  box(-3.8, -7, 1.6, -4.8, 0.5, DARK),
  segment(-1.8, 0.6, 1, 0.6),
]

const generator = [
  merged(rect(0, 0, 27, 22, 3, DARK), rect(0, 0, 24.6, 19.6, 2)),
  box(-11, -2, 5, 9, 2),
  circle(-3, 3.6, 1.8, DARK),
  box(-11, -9, 1, -3.4, 0.6, STEEL),
  planks(-10, 0, 4, 0, DETAIL),
  box(3, -9, 11, -3.4, 0.6, DARK),
  [5, 9].map((x) => circle(x, -6.2, 1.1, WHITE)),
  slab(7, 15, 3, 0.8, STEEL),
]

const stepladder = [
  rod('10,0 1,70', 2.4, STEEL),
  rod('-22,0 -1,70', 3.4, MAIN),
  spread(10, 58, 5, (y) => box(-22 + y * 0.3 - 2, y - 1, -22 + y * 0.3 + 7, y + 1, 0.4)),
  segment(-10, 38, 5.4, 36, MAIN),
  box(-7, 69, 5, 72, 1, DARK),
]

const scaffold = [
  [-40, 0, 40].map((x) => [box(x - 1.2, 2, x + 1.2, 78, 0, STEEL), box(x - 3, 0, x + 3, 2, 0, DARK)]),
  ['-39,4 -1,34', '-39,34 -1,4', '1,4 39,34', '1,34 39,4'].map((brace) => rod(brace, 1.4, STEEL)),
  [34, 62].map((y) => box(-42, y, 42, y + 4, 0)),
  [70, 77].map((y) => box(-41, y - 0.8, 41, y + 0.8, 0, STEEL)),
]

const crossed = (y: number) => ['-36,0 36,22', '-36,22 36,0'].map((arm) => moved(rod(arm, 4, STEEL), 0, y))
const scissorLift = [
  [20, 42, 64].map(crossed),
  [20, 42, 64].map((y) => circle(0, y + 11, 2, DARK)),
  [-44, -16, 16, 44].map((x) => box(x - 1, 92, x + 1, 118, 0, DARK)),
  [104, 118].map((y) => box(-46, y - 1.2, 46, y + 1.2, 0, DARK)),
  box(-48, 86, 48, 92, 1),
  box(-46, 7, 46, 20, 2),
  pair(circle(32, 7, 7, DARK), circle(32, 7, 3, STEEL)),
]

const totalStation = [
  [90, 210, 330].map((degrees) => turned([rod('4,0 20,0', 2.4), circle(20, 0, 1.4, DARK)], degrees)),
  circle(0, 0, 6, DARK),
  rect(0, 0, 10, 8, 1.5),
  slab(-5, 8, 4, 0.8, STEEL),
  circle(8, 0, 1.4, DARK),
]

const tapeMeasure = [
  box(0, -1.5, 8, -0.5, 0, filled('#FFF176')),
  spread(0.6, 7.4, 12, (x) => segment(x, -0.5, x, -1)),
  box(7.8, -1.8, 8.2, -0.4, 0, DARK),
  shape('-4,-1.6,0.4 -4,0.4,1.8 -2.4,1.5,1.4 -0.6,1.4,1.6 0.2,0,1 0.2,-1.6,0.2'),
  circle(-2, -0.1, 0.9, DARK),
]

const measuringWheel = [
  rod('0,7 0,36,3 6,40', 1.4, STEEL),
  rod('0,34 0,37,3 6,40', 2, DARK),
  merged(circle(0, 7, 7, DARK), circle(0, 7, 5.8)),
  moved(around(6, segment(0, 0, 5.8, 0, MAIN)), 0, 7),
  circle(0, 7, 1.2, DARK),
  box(-2.6, 15, 2.6, 19, 0.6),
  box(-1.8, 16, 1.8, 18, 0, WHITE),
]

const metalDetector = [
  rod('-20,19 -15,18,2 15,0', 1.6, STEEL),
  merged(oval(17, -1, 18, 5, DARK), oval(17, -1, 10, 2)),
  rod('-9,14.4 -8,20', 2.4, DARK),
  turned(rect(-5, 15, 8, 5, 0.8), -31, -5, 15),
  band('-24,23 -22,17,2 -17,16 -15,21', 1.6, DARK, 0.6),
]

const sceneLight = [
  ['0,26 -17,0', '0,26 17,0', '0,26 0,0'].map((foot) => rod(foot, 1.8, DARK)),
  rod('0,16 0,70', 1.8, STEEL),
  rod('-13,70 13,70', 1.8, DARK),
  pair(box(4, 66, 20, 80, 1.4), box(6, 68, 18, 78, 0.6, filled('#FFF9C4'))),
]

export const machines = folder(
  'Power Tools/Ladders',
  {},
  exhibit('Chainsaw', chainsaw, { paint: ORANGE }),
  exhibit('Cordless Drill', drill, { paint: YELLOW }),
  exhibit('Portable Generator', generator, { paint: PALETTE.red }),
  exhibit('Stepladder', stepladder, { paint: YELLOW, line: 0.8 }),
  exhibit('Scaffold', scaffold, { paint: '#D7A86E', line: 0.8 }),
  exhibit('Scissor Lift', scissorLift, {
    paint: ORANGE,
    line: 1,
    collection: 'ObjectsTools|VehicleCommercial',
  }),
)

export const sceneEquipment = folder(
  'Scene Equipment',
  {},
  exhibit('Total Station', totalStation, {
    paint: YELLOW,
    backdrop: times(5, (i) => slab(11 + i * 3.4, 13 + i * 3.4, 0.8, 0, flat(PALETTE.red))),
  }),
  exhibit('Tape Measure', tapeMeasure, { paint: YELLOW }),
  exhibit('Measuring Wheel', measuringWheel, { paint: ORANGE }),
  exhibit('Metal Detector', metalDetector, {
    paint: '#90A4AE',
    backdrop: [4, 7, 10].map((r) => curve(`${17 - r},-3 17,${-3 - r} ${17 + r},-3`, { stroke: PALETTE.red })),
  }),
  exhibit('Scene Light', sceneLight, {
    paint: YELLOW,
    backdrop: pair(shape('5,68 19,64 24,44 1,44', flat('#FFF59D'))),
  }),
)
