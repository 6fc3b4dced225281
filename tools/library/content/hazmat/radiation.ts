/** Instruments and sources, and what is read and roped off around them. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  band,
  box,
  circle,
  curve,
  DARK,
  filled,
  flat,
  GLASS,
  merged,
  moved,
  polar,
  rect,
  rod,
  SIGNAL_RED,
  STEEL,
  segment,
  shape,
  spread,
  turned,
  WHITE,
} from '../../figures'
import { every, linear, rail } from '../../linear'
import { PALETTE } from '../../palette'
import { letters } from '../../parts/letters'
import { YELLOW } from '../../parts/plates'
import { exhibit } from '../../symbols'

/** The sign for radiation, with the proportions of ISO 361. */
export function trefoil(radius: number) {
  const arc = (r: number) => polar(r / Math.cos(Math.PI / 6), 0, r)
  const [outer, inner] = [radius, radius * 0.3]
  const blade = [
    polar(inner, -30),
    polar(outer, -30),
    arc(outer),
    polar(outer, 30),
    polar(inner, 30),
    arc(inner),
  ]
  return merged(circle(0, 0, radius / 5, BLACK), turned(around(3, shape(blade)), 30))
}

const MAGENTA = '#B0127B'

const label = (y: number, size: number) => [
  rect(0, y, size, size, size / 10, filled(YELLOW)),
  moved(trefoil(size * 0.42), 0, y),
]

const ray = curve('0,0.5 0.1,0.62 -0.1,0.74 0.1,0.86 0,1')

/** The sign's blades in one run, as a pattern needs it. */
const propeller = shape(
  [30, 150, 270].flatMap((at) => [[0, 0], polar(4.4, at - 30), polar(4.4, at + 30)] as const),
  flat(MAGENTA),
)

export const radiationTools = folder(
  'Radiation Tools',
  { collection: 'RadiationTools|ObjectsTools' },
  exhibit(
    'Survey Meter',
    [
      box(-4.5, -2.5, 4.5, 2.5, 0.5),
      shape('-4,-1.2,0.2 -4,0.6,1.7 -3,2.1,1.7 -0.6,2.1,1.7 0.4,0.6,1.7 0.4,-1.2,0.2', WHITE),
      spread(30, 150, 7, (angle) => moved(turned(segment(1.9, 0, 2.3, 0), angle), -1.8, -0.8)),
      rod('-1.8,-0.8 -0.7,1', 0.22, SIGNAL_RED),
      moved(trefoil(1.3), 2.5, 0.6),
      [1.5, 3.4].map((x) => circle(x, -1.6, 0.5, DARK)),
    ],
    { paint: YELLOW },
  ),
  exhibit(
    'Personal Dosimeter',
    [
      box(-0.5, 1.2, 0.5, 2, 0.15, STEEL),
      box(-1.1, -1.5, 1.1, 1.5, 0.25),
      box(-0.8, 0.4, 0.8, 1.1, 0.08, GLASS),
      moved(trefoil(0.72), 0, -0.55),
    ],
    { paint: YELLOW, text: { left: -0.8, right: 0.8, bottom: 0.4, top: 1.1, sample: '0.12' } },
  ),
  exhibit(
    'Dose Rate Reading',
    [rect(0, 0, 48, 24, 2), moved(trefoil(9), -13, 0), letters('mR/h', 10, -6.6, 5.6)],
    {
      paint: YELLOW,
      line: 1,
      text: { left: -3, right: 23, bottom: -2, top: 11, turns: 'withLetters' },
    },
  ),
  linear(
    'Radiation Boundary',
    { width: 10, length: 120, stroke: MAGENTA, paint: YELLOW },
    rail(0, { stroke: YELLOW, 'stroke-width': 3 }),
    rail(0, { 'stroke-width': 3, 'stroke-dasharray': '5 5' }),
    every(40, rect(0, 0, 10, 10, 1, filled(YELLOW))),
    every(40, propeller),
  ),
  exhibit(
    'Sealed Source',
    [around(8, ray), box(-0.5, -0.2, 0.5, 0.2, 0.1), box(0.2, -0.2, 0.3, 0.2, 0, DARK)],
    { paint: '#D9D9D9' },
  ),
  exhibit(
    'Shielded Container',
    [
      box(-1, 3.4, 1, 4.6, 0.3, DARK),
      box(-4, 2, 4, 3.6, 0.4, STEEL),
      box(-5, -4, 5, 2.4, 0.5),
      label(-0.9, 4.6),
    ],
    { paint: '#8C949B' },
  ),
  exhibit(
    'Radiography Camera',
    [
      band('6,-1.6 11,-1.6,2 11,3.4,2 15,3.4,2 15,-0.6', 0.9, STEEL),
      rod('-4,2.6 -4,5,1 4,5,1 4,2.6', 1, DARK),
      box(-7, -4, 7, 2.8, 1),
      label(-0.6, 5.4),
      box(-7.8, -2.6, -6.4, -0.6, 0.2, DARK),
      box(6.4, -2.6, 7.8, -0.6, 0.2, DARK),
    ],
    { paint: PALETTE.orange },
  ),
)
