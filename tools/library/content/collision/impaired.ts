/** How an impaired driver drove, and the tests that show it. */
import { folder, type Listing } from '../../catalog'
import {
  arrow,
  BLACK,
  band,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  type Drawing,
  filled,
  GLASS,
  line,
  MAIN,
  moved,
  oval,
  pair,
  polar,
  rect,
  rod,
  SIGNAL_BLUE,
  SIGNAL_RED,
  SIGNAL_YELLOW,
  scaled,
  segment,
  shape,
  slab,
  spread,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import { PALETTE } from '../../palette'
import { bodyParts, frontal, headFromAbove, type Pose, profile, shoulders } from '../../parts/body'
import { letters } from '../../parts/letters'
import { shoePrint } from '../../parts/things'
import { exhibit, jointed, symbol } from '../../symbols'

const path = (name: string, points: string) =>
  symbol(name, arrow(points, 30, 88, MAIN, 90), { paint: PALETTE.red })

const figure = (name: string, pose: Pose, more: Listing = {}) =>
  jointed(name, bodyParts(pose), { line: 0.8, ...more })

const TESTS = { collection: 'DWI|NHTSA' }

const heelToToe = profile('90,88,62', '-94,-88', '-80,-80 -100,-100')
const floorLine = rect(0, -35, 26, 3, 0, SIGNAL_YELLOW)

const almond = '-6,-0.2,0 -3,2.3 2,2.4 6,0,0 2.4,-2 -3,-2'
const BLUE = filled('#8DB6D8')
const eye = (name: string, iris: Drawing, white: Drawing = blob(almond), lid: Drawing = false) =>
  symbol(name, [white, iris, lid, curve('-6,-0.2 -3,2.9 2,3 6,0', MAIN)], { line: 0.22 })
const straight = (pupil: number) => [circle(0, 0.1, 1.95, BLUE), circle(0, 0.1, pupil, BLACK)]

const facing = frontal('-86,-88 150,9', '-88,-89')
const [kind, [shoulder, elbow, wrist, side]] = facing.under[3]
/** With eyes shut; the raised arm is before the face. */
const touchingNose: Pose = {
  ...facing,
  head: [
    facing.head,
    pair(segment(0.9, 29.8, 2.6, 29.8, MAIN)),
    rod('0,29 0,27', 1.2, MAIN),
    segment(-1.2, 25.2, 1.2, 25.2, MAIN),
  ],
  under: facing.under.slice(0, 3),
  over: [[kind, [shoulder, elbow, wrist, side, [rod('1,0 7,0', 1.5, MAIN), oval(1.8, 0, 4.4, 4)]]]],
}

export const impairedDriving = folder(
  'Impaired Driving',
  { collection: 'DWI' },
  path('Weaving Path', '-600,0 -500,48,s -300,-48,s -100,48,s 100,-48,s 300,48,s 450,-30,s 600,0'),
  path('Drifting Path', '-600,50 -300,50,s 100,-70,s 320,-70,s 600,20'),
  path('Swerving Path', '-450,-40 -60,-40,30 20,60,30 90,60,30 170,-40,30 450,-40'),
  symbol(
    'Wide Turn Path',
    [
      arrow('-270,-300 -270,270,380 300,270', 30, 88, MAIN, 90),
      spread(0, 1, 9, (t) => polar(1, 180 - 90 * t)).map(([x, y], i) =>
        turned(rect(190 * x - 40, 190 * y - 210, 16, 44, 0, BLACK), -11.25 * i, 190 * x - 40, 190 * y - 210),
      ),
      [20, 90, 160, 230].map((x) => rect(x + 20, -20, 44, 16, 0, BLACK)),
    ],
    { paint: PALETTE.red },
  ),
  symbol(
    'Walk-and-Turn Line',
    [
      slab(-55, 55, 2.4, 0, SIGNAL_YELLOW),
      times(9, (i) =>
        moved(scaled(shoePrint.slice(0, 2), 0.98, i % 2 ? -1.5 : 1.5), -55 + i * 12.2).map(({ d }) => ({
          d,
          style: i % 2 ? filled('#A8A8A8') : DARK,
        })),
      ),
    ],
    { ...TESTS, line: 0.6 },
  ),
  figure('Walking the Line', { ...heelToToe, trunk: [floorLine, heelToToe.trunk] }),
  figure('One-Leg Stand', profile('90,90,74', '-92,-88', '-90,-90 -56,-56'), TESTS),
  figure('Losing Balance', frontal('34,12 196,214', '-102,-104 -40,-66')),
  figure('Finger to Nose', touchingNose, TESTS),
  symbol(
    'Gaze Test from Above',
    [
      segment(-4, -2, 13, -2),
      segment(-4, -2, 5, 7),
      curve(
        [0, 22, 45].map((angle) => {
          const [x, y] = polar(11, angle)
          return [x - 5, y - 2] as const
        }),
      ),
      moved(scaled([shoulders, headFromAbove], 1.05), -6, -2),
      moved(turned([slab(0, 8, 2, 0.4, SIGNAL_BLUE), shape(aboutX('0,1 -2.6,0'), DARK)], 45), 6.6, 8.6),
    ],
    { ...TESTS, line: 0.5, paint: '#9CC3E6' },
  ),
  eye('Eye, Normal Pupil', straight(0.8)),
  eye('Eye, Pinpoint Pupil', straight(0.28)),
  eye('Eye, Dilated Pupil', straight(1.65)),
  eye(
    'Eye, Bloodshot',
    straight(0.8),
    [
      blob(almond, filled('#FBDCD6')),
      both(
        ['-5.4,0 -4,0.5 -3.2,0.1 -2.2,0.7', '5.4,0 4.2,0.5 3.2,0.1 2.2,0.6'].map((vein) =>
          line(vein, { stroke: PALETTE.red }),
        ),
      ),
      ['-4.4,-1 -3.2,-0.9 -2.2,-1.5', '4.4,-1 3.4,-0.9 2.2,-1.4'].map((vein) =>
        line(vein, { stroke: PALETTE.red }),
      ),
    ],
    blob('-6,-0.2,0 -3,2.9 2,3 6,0,0 2.4,1.3 -3,1.2', filled('#E8C3A4')),
  ),
  eye('Eye Looking Aside', [
    oval(3.5, 0.1, 2.5, 2.8, BLUE),
    oval(3.8, 0.1, 1, 1.3, BLACK),
    ['0,-3 4.6,-3', '0,-3 -4.6,-3'].map((way) => arrow(way, 0.4, 1.3, BLACK)),
  ]),
  exhibit(
    'Handheld Breath Tester',
    [
      rod('0.4,2 0.4,3.4', 0.6, WHITE),
      rect(0, -0.4, 2.6, 5, 0.5),
      rect(0, 0.8, 1.9, 1.5, 0.1, filled('#BFE3B4')),
      circle(0, -1.5, 0.5, SIGNAL_RED),
    ],
    { paint: '#455A64', text: { left: -0.9, right: 0.9, bottom: 0.1, top: 1.5, sample: '.08' } },
  ),
  exhibit(
    'Desktop Breath Tester',
    [
      band('6,1 11,3,3 11,-5,3 4,-5', 0.9, DARK),
      rect(4, -5, 3, 1.6, 0.4, WHITE),
      shape('-9,-3.4,0.6 -9,3,1 -7,5,1 6,5,1 8,3,1 8,-3.4,0.6'),
      rect(-4, 1.6, 7, 3.4, 0.3, filled('#BFE3B4')),
      [2, 3.8, 5.6].map((x) => [2.6, 1, -0.6].map((y) => rect(x, y, 1.1, 0.9, 0.1, WHITE))),
    ],
    { paint: '#607D8B', text: { left: -7.4, right: -0.6, bottom: 0, top: 3.2, sample: '0.12' } },
  ),
  exhibit(
    'Blood Sample Tubes',
    both(
      shape('-2,1.02,0.42 -2,0.18,0.42 1.2,0.18 1.2,1.02', GLASS),
      shape('-2,1.02,0.42 -2,0.18,0.42 0.4,0.18 0.4,1.02', SIGNAL_RED),
      box(-1.1, 0.18, -0.2, 1.02, 0, WHITE),
      box(1.1, 0.08, 2, 1.12, 0.1, filled('#8F979C')),
    ),
  ),
  exhibit(
    'Saliva Drug Test',
    [
      rod('1.4,0 2.2,0', 0.3, WHITE),
      rect(2.2, 0, 0.7, 0.8, 0.3, filled('#E9A9C0')),
      rect(-0.6, 0, 4, 1.5, 0.2),
      ['THC', 'COC'].map((drug, i) => [
        letters(drug, i * 1.8 - 1.5, 0.42, 0.36),
        rect(i * 1.8 - 1.5, -0.2, 1.3, 0.6, 0.1, WHITE),
        [-0.3, 0.2]
          .slice(i)
          .map((dx) => segment(i * 1.8 - 1.5 + dx, -0.5, i * 1.8 - 1.5 + dx, 0.1, { stroke: PALETTE.red })),
      ]),
    ],
    { paint: '#BFE0EE' },
  ),
  symbol(
    'Nose Touch Chart',
    [
      blob(aboutY('3,4.6 4,1 3,-3.4 1,-5'), filled('#F6DEC6')),
      blob(aboutY('2.6,5 4,3.4 3.8,1.6,0 3.2,2.6 1.6,3.4'), DARK),
      pair(curve('0.7,1.5 1.7,1 2.7,1.5', MAIN)),
      line('0.1,1.4 -0.7,-0.9,0.4 0.6,-0.9', MAIN),
      curve('-1,-3.6 0,-3.9 1,-3.6', MAIN),
      times(6, (i) => {
        const [x, y] = [(i % 2 ? 1 : -1) * (2.6 - 0.2 * (i >> 1)), 0.2 - (i >> 1) * 1.2]
        return [
          segment(0, -0.8, x, y, { stroke: PALETTE.red }),
          circle(x, y, 0.55, WHITE),
          letters(String(i + 1), x, y, 0.66),
        ]
      }),
      circle(0, -0.8, 0.3, SIGNAL_RED),
    ],
    { collection: 'NHTSA', line: 0.12 },
  ),
)
