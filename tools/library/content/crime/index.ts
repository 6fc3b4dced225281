/** Evidence, true to size; only markers and the camera are signs and larger than life. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  flippedY,
  GLASS,
  line,
  MAIN,
  merged,
  moved,
  oval,
  rect,
  ribs,
  rod,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  times,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { letters } from '../../parts/letters'
import { ragged, strewn } from '../../parts/scatter'
import { exhibit } from '../../symbols'
import { barrierTape } from '../lines'

/** Its number fills it: 15 in are 4.5 points at 1 in = 20 ft. */
const tent = [shape('-8,-8.5,1 8,-8.5,1 8,8.5,1 -8,8.5,1'), shape('8,-8.5 10,-6 8,8.5', DETAIL)]
const MARKER = { paint: '#FFD600', line: 0.5, keywords: 'evidence|marker' }

const markers = folder(
  'Markers',
  { collection: 'InvestigationCluesandClueTags' },
  exhibit('Evidence Marker', tent, { ...MARKER, text: { left: -7.7, right: 7.7, bottom: -8.2, top: 8.2 } }),
  times(10, (i) =>
    exhibit('Marker {}', [tent, letters(`${i + 1}`, 0, 0, 15, BLACK, 14.4)], {
      ...MARKER,
      value: i + 1,
      file: `Evidence_Marker_${i + 1}`,
    }),
  ),
  exhibit(
    'Camera Position',
    [
      both(segment(5, 2, 26, 12, MAIN)),
      curve('20,9 24,0 20,-9'),
      shape(aboutX('0,2.6 5.6,3.4'), DARK),
      slab(-6, 1, 13, 1.2),
      circle(-2.5, 4, 1.2, DARK),
    ],
    { isAnchored: true, keywords: 'photo' },
  ),
  barrierTape,
)

const WOOD = filled('#A1795A')
const guard = (x: number, y: number) => [
  rod(`${x - 0.9},${y} ${x - 0.8},${y - 1.15},0.4 ${x + 1},${y - 1.15},0.5 ${x + 1.1},${y}`, 0.18, DARK),
  rod(`${x - 0.1},${y} ${x - 0.2},${y - 0.5},0.4 ${x + 0.15},${y - 0.85}`, 0.18, DARK),
]

const handgun = [
  guard(3.2, 3.9),
  shape('0.2,4.5 7.2,4.5 7.2,3.8,0.2 2.5,3.7,0.2 1.9,0.1,0.15 -0.2,0.1,0.3 0.9,3.7,0.6 0.1,4'),
  shape('0.4,0.6,0.1 1.6,0.6,0.1 2,3.2,0.1 1.2,3.2,0.1', DARK),
  [0.6, 6.8].map((x) => box(x, 5.2, x + 0.3, 5.5, 0, DARK)),
  box(0.3, 4.4, 7.4, 5.3, 0.15),
  moved(ribs(0.8, 1.8, 5, 0.6), 0, 4.85),
  box(3.2, 4.85, 4.4, 5.3, 0, DARK),
]

const revolver = [
  guard(3.3, 3.2),
  shape('2,4.6 1.2,5.3,0.1 1.5,5.4 2.6,4.8', DARK),
  shape('8.6,5 9.3,5.4 9.4,5', DARK),
  box(4.8, 3.8, 7.2, 4.3, 0.2, STEEL),
  box(4.6, 4.3, 9.5, 5.05, 0.1),
  shape('1.2,3.4 2.4,5.15,0.8 5,5.15,0.1 5,3.1,0.4 2.2,3'),
  box(2.9, 3.45, 4.6, 4.95, 0.15, STEEL),
  box(3.6, 4, 4.6, 4.4, 0.2, DETAIL),
  blob('1.5,3.9,0 0.2,2.8 -0.1,0,0.3 1.9,0,0.3 1.7,2.2 2.5,3.1,0', WOOD),
]

const rifle = [
  guard(13.6, 4),
  box(16, 5.3, 42, 6.1, 0.1),
  shape(
    '0,0,0.3 0,5,0.3 8,4.8,2 10,4.2,2 12.6,5.4 30,5.4,0.4 30,4.4,0.6 12,3.6,2 10,1.9,0.3 8.6,2.6,1',
    WOOD,
  ),
  box(12.4, 5.2, 19.6, 6.4, 0.4),
  [14.4, 18.4].map((x) => box(x, 6.4, x + 0.6, 7.2, 0, DARK)),
  shape(
    '10.6,6.9 13,6.9 13.6,7.1 20,7.1 21,6.7 23.4,6.7 23.4,8.5 21,8.5 20,8.1 13.6,8.1 13,8.3 10.6,8.3',
    DARK,
  ),
]

const shotgun = [
  guard(14.4, 4.2),
  box(20, 4.3, 35, 5.2, 0.3),
  box(19, 5.3, 40, 6.2, 0.1),
  shape('0,0,0.3 0,5,0.3 8.6,5.2,2 10.4,4.8,2 13,5.8 13,4,1 10.6,2.4,0.3 9,3,1', WOOD),
  shape('12.8,4 12.8,5.8 14.6,6.3,2 20.4,6.3 20.4,4'),
  box(16.4, 5, 19.2, 5.8, 0.3, DARK),
  box(24, 3.7, 31.6, 5.5, 0.6, WOOD),
  moved(ribs(25.2, 30.4, 7, 1.6), 0, 4.6),
]

const knife = [
  shape('4.8,0.75 10,0.75,12 12.4,0.3 9.6,-0.85,6 4.8,-0.85'),
  line('5.2,-0.45 9.6,-0.45,6 11.9,0.3'),
  shape('0,0.75,0.4 4.7,0.75 4.7,-0.4 1,-0.3,2 0,-0.6,0.3', DARK),
  box(4.6, -0.9, 5, 0.8, 0.1, STEEL),
  spread(1, 3.8, 3, (x) => circle(x, 0.2, 0.13, STEEL)),
]

const BRASS = filled('#D4A938')
/** Too small to be found on a plan without the ring that is chalked around it. */
const ringed = (...thing: Drawing[]) => [circle(0, 0, 1.1), thing]
const GUNMETAL = { paint: '#8C8C8C', keywords: 'gun|firearm' }

const weapons = folder(
  'Weapons',
  { collection: 'ObjectsWeapons', keywords: 'weapon' },
  exhibit('Handgun', handgun, { ...GUNMETAL, keywords: 'gun|firearm|pistol' }),
  exhibit('Revolver', revolver, GUNMETAL),
  exhibit('Rifle', rifle, { ...GUNMETAL, line: 0.25 }),
  exhibit('Shotgun', shotgun, { ...GUNMETAL, line: 0.25 }),
  exhibit('Knife', knife, { paint: '#EDEDED', line: 0.12 }),
  exhibit('Baseball Bat', shape(aboutX('0,1,0.4 0.8,1,0.3 1,0.5,0.3 12,0.55,40 24,1.3,40 33,1.3,0.9')), {
    paint: '#D9B98C',
    line: 0.25,
  }),
  exhibit(
    'Casing',
    ringed(
      slab(-0.4, 0.38, 0.36, 0, DARK),
      slab(-0.27, 0.38, 0.39, 0, BRASS),
      slab(-0.4, -0.33, 0.39, 0, BRASS),
    ),
    { line: 0.08, keywords: 'ammunition' },
  ),
  exhibit('Bullet', ringed(shape(aboutX('-0.3,0.18 0.05,0.18,0.5 0.32,0.06,0.1'), filled('#B87333'))), {
    line: 0.08,
    keywords: 'ammunition',
  }),
  exhibit(
    'Bullet Hole',
    ringed(
      merged(around(9, line('0.3,0 0.6,0.07 0.95,0'))),
      shape(ragged(0.5, 12, 3, 0.7), STEEL),
      circle(0, 0, 0.2, BLACK),
    ),
    { line: 0.08 },
  ),
)

const BLOOD = { paint: '#9E1B1B', collection: 'InvestigationBloodMarkings' }
const drop = (size: number) => blob(ragged(size, 7, Math.round(size * 100), 0.8), DETAIL)

const shoePrint = [
  blob('4.4,1.6,0.2 7.4,2.3 10,1.7 12.2,-0.2 11.8,-2.2 7.6,-2.5 6,-1.1 4.4,-1.1,0.2'),
  shape('0,1.5,1.5 3.4,1.5,0.2 3.4,-1.5,0.2 0,-1.5,1.5'),
  merged(
    [1, 2.1, 6.6, 7.7, 8.8, 9.9].map((x) =>
      shape(`${x},1.1 ${x + 0.4},1.1 ${x + 0.9},0 ${x + 0.4},-1.1 ${x},-1.1 ${x + 0.5},0`, WHITE),
    ),
  ),
]

const traces = folder(
  'Traces',
  { collection: 'PersonPrintsandTracks' },
  exhibit(
    'Blood Pool',
    [blob(ragged(16, 14, 6, 0.62, 0.72)), moved(drop(1.4), 16, -6), moved(drop(0.9), -14, 9)],
    { ...BLOOD, line: 0.3 },
  ),
  exhibit(
    'Blood Spatter',
    [
      shape(ragged(4, 26, 2, 0.45), DETAIL),
      merged(
        strewn(30, 24, 16, (seed) => oval(0, 0, 0.5 + (seed % 4) * 0.35, 0.4 + (seed % 3) * 0.2, DETAIL)),
      ),
    ],
    { ...BLOOD, line: 0.15 },
  ),
  exhibit(
    'Blood Trail',
    times(8, (i) => moved(drop(1.5 - i * 0.11), i * 5, Math.sin(i * 1.9) * 1.6)),
    { ...BLOOD, line: 0.15 },
  ),
  exhibit('Shoe Print, Left', shoePrint, { paint: '#555555', line: 0.12, keywords: 'footprint' }),
  exhibit('Shoe Print, Right', flippedY(shoePrint), { paint: '#555555', line: 0.12, keywords: 'footprint' }),
  exhibit('Fingerprint', ringed(times(6, (i) => oval(0, 0, 0.85 - i * 0.13, 1.25 - i * 0.2, DETAIL))), {
    line: 0.06,
  }),
)

const DRUGS = { collection: 'InvestigationAlcoholandDrug' }

const objects = folder(
  'Objects',
  { collection: 'ObjectsPersonalEffects' },
  exhibit(
    'Phone',
    [rect(0, 0, 6, 2.9, 0.45), rect(0, 0, 5.4, 2.5, 0.2, GLASS), rect(2.45, 0, 0.14, 0.7, 0.07, DARK)],
    { paint: '#333333' },
  ),
  exhibit(
    'Wallet',
    [
      rect(0, 0, 4.4, 3.5, 0.3),
      rect(0, 0, 3.9, 3, 0.2, DETAIL),
      box(1, -0.5, 2.3, 0.5, 0.4, DETAIL),
      circle(1.5, 0, 0.2, STEEL),
    ],
    { paint: '#A1795A' },
  ),
  exhibit(
    'Key',
    [
      shape('0.8,0.2 2.3,0.2 2.45,0 2.25,-0.2 2.05,-0.05 1.85,-0.22 1.65,-0.05 1.45,-0.22 0.8,-0.2'),
      circle(0.5, 0, 0.5),
      circle(0.28, 0, 0.12, WHITE),
    ],
    { paint: '#D9D9D9' },
  ),
  exhibit(
    'Bag',
    [
      curve('-3.4,4 -3.4,10 3.4,10 3.4,4', MAIN),
      shape('-7,-4.6,1 7,-4.6,1 6,4.6,0.6 -6,4.6,0.6'),
      line('-6.2,3 -5.6,0,1 5.6,0,1 6.2,3'),
      rect(0, 0, 1.4, 1.4, 0.3, STEEL),
    ],
    { paint: '#A1795A' },
  ),
  exhibit(
    'Bottle',
    [
      shape(aboutX('0,1.2,0.3 5.4,1.2,0.9 6.4,0.6,1 9,0.45')),
      slab(1.4, 4.4, 2.4, 0, filled('#FFFFFF')),
      slab(8.8, 9.15, 1.05, 0.1, STEEL),
    ],
    { ...DRUGS, paint: '#6E9E5B', keywords: 'alcohol' },
  ),
  exhibit(
    'Can',
    [slab(0, 4.83, 2.15, 0.08, STEEL), slab(0.15, 4.65, 2.6, 0.4), oval(2.4, 0, 2.6, 1.4, filled('#FFFFFF'))],
    { ...DRUGS, paint: '#C62828', keywords: 'alcohol' },
  ),
  exhibit(
    'Syringe',
    [
      segment(4.6, 0, 5.8, 0, MAIN),
      slab(0, 1.6, 0.16, 0, STEEL),
      slab(0, 0.1, 0.6, 0.04, STEEL),
      slab(4.2, 4.7, 0.2, 0, filled('#FF7A1A')),
      slab(1.2, 4.3, 0.5, 0.08),
      slab(1.15, 1.27, 0.9, 0.05),
      slab(2.1, 2.3, 0.46, 0, DARK),
      moved(ribs(2.6, 4, 6, 0.22), 0, 0.12),
    ],
    { ...DRUGS, line: 0.06, keywords: 'needle|drugs' },
  ),
)

export const crimeScene = folder('Crime Scene', {}, markers, weapons, traces, objects)
