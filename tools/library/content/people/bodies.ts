/** How somebody was found, seen from above. */
import { folder, type Listing } from '../../catalog'
import {
  band,
  blob,
  both,
  box,
  curve,
  DARK,
  type Drawing,
  filled,
  MAIN,
  moved,
  oval,
  ribs,
  rod,
  STEEL,
  scaled,
  shape,
  turned,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { bodyParts, drawingOf, frontal, type Pose } from '../../parts/body'
import { joined } from '../../parts/joined'
import { straps, stretcher } from '../../parts/things'
import { ripple } from '../../parts/water'
import { exhibit, jointed, type Look } from '../../symbols'
import { lying } from './people'
import {
  baby,
  backMarks,
  backOfHead,
  bellyMarks,
  curledUp,
  faceUp,
  flatOut,
  fromAbove,
  steeringWheel,
} from './poses'

const PERSON = { line: 0.7, keywords: 'dead body|victim' }
const found = (name: string, pose: Pose, look: Look & Listing = {}, size = 1) =>
  jointed(name, bodyParts(pose, size), { ...PERSON, ...look })

/** With another trunk drawn over arms and legs. */
const covered = (pose: Pose, ...more: Drawing[]): Pose => ({ ...pose, trunk: [pose.trunk, more] })

const bound = flatOut(backOfHead, backMarks, { arms: '44,11.4 39.4,1.6' })
const cuffed = [oval(2.6, 0, 6, 3.6), box(-1.4, -2.4, 0.8, 2.4, 0.4, DARK)]
const boundBehind: Pose = {
  ...bound,
  under: bound.under.filter(([kind]) => kind === 'leg'),
  over: bound.under.flatMap(([kind, [root, middle, end, side]]) =>
    kind === 'arm' ? [[kind, [root, middle, end, side, cuffed]] as const] : [],
  ),
}

const waves = [-16, -4, 8, 20].map((y, i) => ripple(30 + i * 3, y, 60))
const swimming = flatOut(backOfHead, backMarks, { arms: '58,17 68,21', legs: '20,10 6,16' })

const upright = frontal('-86,-90', '-87,-90')
const hanged: Pose = {
  ...upright,
  head: turned(upright.head, -16, 0, 22),
  trunk: [upright.trunk, rod('-2.6,23.4 2.6,22.4', 1.6, DARK), rod('-2.4,23.4 -3,54', 1.6, DARK)],
}

/** The cloth lies close to what it hides. */
const sheeted = [
  both(blob('0,8.6 1,3 9,1.6 12,5 9,9')),
  shape(aboutX('7,13,3 16,15.4,6 28,13.6,6 42,17,6 56,15.4,5 68,16.6,4 76,13,4 75,6,4 76,0')),
  blob(aboutX('72,0 71,4.4 65,5 61,3.4 58,9 50,10 38,8 12,8.4'), { fill: '#E4E9EC', line: 'hair' }),
  both(
    ['10,2.4 24,1.6 34,0.4', '61,3.4 66,10 72,13', '57,9.4 54,13 56,15', '38,8.4 40,13 37,15.6'].map((fold) =>
      curve(fold),
    ),
  ),
]

const bodyBag = [
  [
    [16, 6],
    [42, 9.6],
    [66, 11],
  ].map(([x, y]) =>
    both(band(`${x - 5},${y} ${x - 5},${y + 5},2 ${x + 5},${y + 5},2 ${x + 5},${y}`, 1.8, DARK)),
  ),
  shape(aboutX('0,8,4 56,14.4,20 76,13,8 86,7,6')),
  rod('6,0 76,0', 2.4, WHITE),
  ribs(7, 75, 35, 2.4, MAIN),
  rod('76,0 82,0', 2.4, STEEL),
]

const onCot = flatOut(faceUp, bellyMarks, { thumbs: -1, arms: '44,8.6 35,8', legs: '19.5,4 3.7,4.4' })
const childOnCot: Pose = { ...onCot, head: moved(scaled(moved(onCot.head, -58), 1.6), 58) }

const bowed = moved(oval(0, 0, 8.2, 6.8, DARK), 5)
const sprawled = flatOut([], [], { arms: '62,16 72,12 46,-15 37,-21', legs: '19.5,5.2 3.7,6.6 22,-14 8,-8' })
const diaper = shape(aboutX('40,6.6 33,7.8,1 29.6,3,1 29,0'), filled('#BBDEFB'))
const INFANT = { line: 0.4 }

export const bodies = folder(
  'Bodies',
  { collection: 'PersonBodyandParts', keywords: 'person' },
  lying,
  found('Curled Up Body', curledUp),
  found('Prone, Hands Behind Back', boundBehind),
  found('Slumped on Floor', fromAbove('-2,12 6,13', '17,5 33,6.4', { head: bowed })),
  found(
    'Slumped over Wheel',
    fromAbove('8,12 14,13', '13,5 18,5.4', {
      back: [steeringWheel, blob(aboutX('12,4 9,9 -2,10 -7,7 -8,0'))],
      head: moved(bowed, 9),
    }),
    { collection: 'PersonBodyandParts|DWI' },
  ),
  exhibit('Body under Sheet', sheeted, PERSON),
  exhibit('Body Bag', bodyBag, { ...PERSON, paint: '#546E7A' }),
  exhibit('Person on Stretcher', [stretcher, drawingOf(onCot), straps], PERSON),
  exhibit(
    'Child on Stretcher',
    [stretcher, moved(scaled(drawingOf(childOnCot), 0.62), 20), straps.map((strap) => moved(strap, 8))],
    PERSON,
  ),
  exhibit('Chalk Outline', joined(drawingOf(sprawled)), { ...PERSON, line: 2.4 }),
  found('Floating Body', covered(swimming, waves)),
  found('Hanging Body', hanged, { backdrop: box(-12, 54, 12, 57, 0, DARK) }),
  found('Burned Body', flatOut([], [], { arms: '46,14 54,17', legs: '22,10 10,3' }), { paint: '#616161' }),
  found('Infant on Back', baby(faceUp, diaper, true), INFANT, 0.3),
  found('Infant Face Down', baby(backOfHead, diaper, false), INFANT, 0.3),
)
