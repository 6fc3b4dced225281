/** Signal heads are face on and twice their size, as signs are. What stands on its post is true to size. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  both,
  box,
  centred,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  flat,
  LIGHT,
  MAIN,
  merged,
  moved,
  pair,
  polygon,
  rect,
  rod,
  SIGNAL_RED,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  stripes,
  times,
  turned,
  WHITE,
} from '../../figures'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { standingPerson, walker } from '../../parts/pictograms'
import { diamond } from '../../parts/plates'
import { symbol } from '../../symbols'
import { trailer } from './workZone'

/**
 * The order is that of the lenses from the top, and callers use it as an index: 0 is red, 1 yellow
 * and 2 green.
 */
const LENSES = [PALETTE.litRed, PALETTE.litYellow, '#2EB24B'].map(filled)
/**
 * Names for picking single lenses, as the four-lens arrow and the beacons do.
 */
const [RED, YELLOW, GREEN] = LENSES
/**
 * Lighter than the housing, so that a dark lens can still be told from it.
 */
const UNLIT = filled('#4A4A4A')
/**
 * A listing that gives the paint; symbols that need a region or a keyword spread it and add
 * theirs.
 */
const HOUSING = { paint: '#333333' }

/**
 * Three strokes on either side, and none above or below, where the neighbouring lenses are. They
 * start 19 from the middle; turned by 28 that is still 16.8 sideways, outside the housing's edge
 * at 14.5.
 */
const rays = pair([-28, 0, 28].map((angle) => turned(segment(19, 0, 30, 0, MAIN), angle)))

/** The lens that is lit has rays, which also show in a print without colour. */
function head(lit?: number): Drawing {
  // Without a number, all the lenses show their colours and there are no rays. The test is against
  // undefined, not for truth, because 0 is a valid choice and means red.
  const lens = (i: number) => [
    circle(0, 0, 11, lit === undefined || i === lit ? LENSES[i] : UNLIT),
    i === lit && rays,
  ]
  // The lenses sit at y 27, 0 and -27. With a radius of 11 the outer ones reach 38, which leaves 4
  // to the housing's edge at 42.
  return [rect(0, 0, 29, 84, 5), times(3, (i) => moved(lens(i), 0, 27 - 27 * i))]
}

/**
 * Leaves out the rays, because its users differ: Flashing Stop Beacon adds the sideways ones,
 * Flashing Beacon a full ring of eight.
 */
const beacon = (lens: typeof RED) => [rect(0, 0, 29, 29, 4), circle(0, 0, 11, lens)]
/**
 * Points to the left. Both defaults are black, so a caller has to pass a colour for one of them: a
 * lit lens has a coloured arrow on black, a dark one a black arrow on grey.
 */
const arrowLens = (style = BLACK, ground = BLACK) => [
  circle(0, 0, 11, ground),
  arrow('8,0 -9,0', 4.5, 14, style, 9),
]

/** Turn arrows from the top; one of them is lit. */
const arrows = (lenses: (typeof UNLIT)[], lit: number) => [
  rect(0, 0, 29, 27 * lenses.length + 3, 5),
  lenses.map((lens, i) =>
    moved(
      [i === lit ? arrowLens(lens) : arrowLens(BLACK, UNLIT), i === lit && rays],
      0,
      ((lenses.length - 1) / 2 - i) * 27,
    ),
  ),
]

/** From above, true to size and facing -y. The visors are drawn one beyond the other, to show all colours. */
const headFromAbove = (x: number) => [
  [...LENSES].reverse().map((lens, i) => box(x - 6, -22 + 4 * i, x + 6, -5, 3, lens)),
  rect(x, -5, 14, 8, 1, DARK),
]

/**
 * The arm narrows from 8 to 4 over its length, and the numbers after it are the x of the heads.
 * Passing headFromAbove straight to map works because it takes a single parameter and ignores the
 * index.
 */
const mast = (length: number, ...heads: number[]) => [
  shape(`0,4 ${length},2 ${length},-2 0,-4`),
  circle(0, 0, 10),
  circle(0, 0, 5, DARK),
  heads.map(headFromAbove),
]

/**
 * Flashing Yellow Arrow has yellow twice, which is why the lit lens is chosen by position: index 2
 * is the third from the top, at y -13.5 in a housing 111 high. Horizontal Signal turns the upright
 * head by 90, so red goes from the top to the left. In Signal Cabinet the head is moved before it
 * is scaled, so the shift shrinks as well: 64 becomes 25.6, near the middle of the cabinet, and
 * the 84 of the housing becomes 33.6, which fits its door.
 */
export const signals = folder(
  'Signals',
  { collection: 'RoadwaySignals', keywords: 'signal' },
  symbol('Traffic Signal', head(), { ...HOUSING, keywords: 'light' }),
  symbol('Red Signal', head(0), HOUSING),
  symbol('Yellow Signal', head(1), HOUSING),
  symbol('Green Signal', head(2), HOUSING),
  symbol(
    'Left Turn Signal',
    [rect(0, 0, 29, 84, 5), times(3, (i) => moved(arrowLens(LENSES[i]), 0, 27 - 27 * i))],
    HOUSING,
  ),
  symbol('Red Left Arrow', arrows(LENSES, 0), HOUSING),
  symbol('Green Left Arrow', arrows(LENSES, 2), HOUSING),
  symbol('Flashing Yellow Arrow', arrows([RED, YELLOW, YELLOW, GREEN], 2), { ...HOUSING, region: 'US' }),
  symbol(
    'Five-Section Signal',
    [
      shape('-14.5,42,5 14.5,42,5 14.5,14 29,14,5 29,-42,5 -29,-42,5 -29,14,5 -14.5,14'),
      circle(0, 27, 11, RED),
      [YELLOW, GREEN].map((lens, i) => [moved(arrowLens(lens), -14, -27 * i), circle(14, -27 * i, 11, lens)]),
    ],
    { ...HOUSING, region: 'US' },
  ),
  symbol('Horizontal Signal', turned(head(), 90), { ...HOUSING, region: 'US|TW' }),
  symbol(
    'Dark Signal',
    [
      rect(0, 0, 29, 84, 5),
      times(3, (i) => circle(0, 27 - 27 * i, 10, { fill: '#000000', stroke: '#FFFFFF' })),
    ],
    HOUSING,
  ),
  symbol(
    'Flashing Stop Beacon',
    [
      polygon(8, 32.5, 22.5, 0, SIGNAL_RED),
      letters('STOP', 0, 0, 20, WHITE, 51),
      moved([beacon(RED), rays], 0, 45),
    ],
    { ...HOUSING, region: 'US' },
  ),
  symbol('Signal on Mast Arm', mast(300, 170, 286), { isAnchored: true }),
  symbol('Signal on Pole', [circle(0, 4, 5), circle(0, 4, 2, DARK), headFromAbove(0)], { line: 1 }),
  symbol('Span Wire Signal', [
    slab(-210, 210, 2, 0, DARK),
    pair([circle(210, 0, 10), circle(210, 0, 5, DARK)]),
    [-90, 0, 90].map(headFromAbove),
  ]),
  symbol('Portable Signal', [
    trailer(120, 72),
    slab(-6, 52, 7, 3, STEEL),
    circle(-4, 0, 8, DARK),
    moved(turned(headFromAbove(0), 90), 46),
  ]),
  symbol('Lane Control Signal', [
    pair(rect(12.5, 0, 24, 24, 2, BLACK)),
    ['-20,-7.5 -5,7.5', '-20,7.5 -5,-7.5'].map((bar) => rod(bar, 4, flat(PALETTE.litRed))),
    arrow('12.5,9 12.5,-9', 5, 16, flat('#2EB24B'), 9),
  ]),
  symbol(
    'Signal Cabinet',
    [
      box(-18, 0, 18, 4, 0, STEEL),
      box(-15, 4, 15, 46, 1.5),
      box(-12, 7, 12, 43, 1, DETAIL),
      scaled(moved(head(), 0, 64), 0.4),
      merged([9, 11.4].map((x) => segment(x, 22, x, 28, MAIN))),
    ],
    { paint: '#A6A6A6', line: 0.8 },
  ),
  symbol(
    'Railroad Flashers',
    [
      box(-2, 0, 2, 96, 0, STEEL),
      [-32, 32].map((angle) => moved(turned(rect(0, 0, 52, 9, 0.5), angle), 0, 96)),
      pair([circle(15, 62, 12, DARK), circle(15, 62, 7, RED)]),
    ],
    { keywords: 'railway' },
  ),
  symbol(
    'Railroad Gate',
    [
      slab(-30, 0, 12, 1, DARK),
      slab(0, 240, 6, 1),
      stripes(20, 240, 6, 32, PALETTE.red),
      circle(0, 0, 9, STEEL),
      both(circle(0, 17, 6, LENSES[0])),
    ],
    { isAnchored: true, keywords: 'railway' },
  ),
  symbol(
    'Railroad Gate, Broken',
    [
      slab(-30, 0, 12, 1, DARK),
      shape('0,3 96,3 90,1.4 101,0.4 92,-0.6 98,-3 0,-3'),
      stripes(20, 90, 6, 32, PALETTE.red),
      moved(
        turned([shape('4,3 140,3 140,-3 0,-3 8,-1 -3,0.6 7,1.6'), stripes(14, 140, 6, 32, PALETTE.red)], -34),
        104,
        -16,
      ),
      shape('100,10 112,12 104,7'),
      shape('108,-6 116,-2 112,-8'),
      circle(0, 0, 9, STEEL),
      both(circle(0, 17, 6, LENSES[0])),
    ],
    { isAnchored: true, keywords: 'railway' },
  ),
)

/**
 * Shared by the red and the green man, so that the two are listed for the same regions.
 */
const EUROPEAN = { ...HOUSING, region: 'GB|ES|IT|EG|SA|TW|MS-Metric' }
/** In its two lenses, of which one is dark. */
const lightMan = (y: number, figure: Drawing) => [
  rect(0, 0, 28, 56, 4),
  [-13.5, 13.5].map((at) => circle(0, at, 11.6, BLACK)),
  moved(figure, 0, y),
]

/**
 * The red man goes into the upper lens at 13.5 and the green one into the lower at -13.5. lightMan
 * just shifts its figure, which must therefore be centred beforehand: walker already is, while the
 * standing person gets wrapped. At half size the walker is 20 high and fits the lens of 23.2. The
 * pole of Belisha Beacon is six bands of 13, so 78 high, and the globe reaches down to 75 and
 * covers its top.
 */
export const pedestrianSignals = folder(
  'Pedestrian Signals',
  { collection: 'RoadwaySignals', keywords: 'signal' },
  symbol('Walk Signal', [rect(0, 0, 36, 36, 4), scaled(walker({ ...WHITE, stroke: '#FFFFFF' }), 0.7)], {
    ...HOUSING,
    line: 1.5,
    region: 'US',
    file: 'Pedestrian_Signal',
  }),
  symbol("Don't Walk Signal", [rect(0, 0, 36, 36, 4), icon('temaki/hand', 0, 0, 28, flat(PALETTE.orange))], {
    ...HOUSING,
    line: 1.5,
    region: 'US',
  }),
  symbol('Red Man', lightMan(13.5, centred(standingPerson(0, 0, 0.5, flat(PALETTE.litRed)))), EUROPEAN),
  symbol('Green Man', lightMan(-13.5, scaled(walker(flat('#2EDC55')), 0.5)), EUROPEAN),
  symbol(
    'Push Button',
    [
      rect(0, 0, 18, 30, 1.6),
      moved(scaled(walker(BLACK), 0.3), -2.5, 7),
      arrow('2.5,7 7.4,7', 1.6, 5, BLACK, 3),
      circle(0, -7, 5.6, STEEL),
      circle(0, -7, 3.4, DARK),
    ],
    { paint: PALETTE.yellow },
  ),
  symbol('Flashing Beacon', [beacon(YELLOW), around(8, segment(18, 0, 25, 0, MAIN))], HOUSING),
  symbol(
    'Hybrid Beacon',
    [
      shape('-29,27,4 29,27,4 29,0,4 14.5,0 14.5,-27,4 -14.5,-27,4 -14.5,0 -29,0,4'),
      pair(circle(14, 13.5, 11, RED)),
      circle(0, -13, 11, YELLOW),
    ],
    { ...HOUSING, region: 'US' },
  ),
  symbol(
    'Rapid Flashing Beacon',
    [
      moved([diamond, scaled(walker(BLACK), 0.58)], 0, 22),
      rect(0, -7, 38, 10, 1, DARK),
      pair(rect(11, -7, 12, 5.4, 1, YELLOW)),
      rect(0, -17, 4, 10, 0, STEEL),
    ],
    { paint: '#CEE000', region: 'US' },
  ),
  symbol(
    'Belisha Beacon',
    [times(6, (i) => box(-4, 13 * i, 4, 13 * i + 13, 0, i % 2 ? LIGHT : DARK)), circle(0, 87, 12)],
    { paint: PALETTE.amber, region: 'GB' },
  ),
)
