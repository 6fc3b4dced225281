/** The symbols that follow a path. */
import {
  arrow,
  BLACK,
  box,
  circle,
  DARK,
  DETAIL,
  filled,
  flat,
  GRASS,
  MAIN,
  PAINT,
  pair,
  rect,
  SIGNAL_YELLOW,
  type Style,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
  WOOD,
} from '../figures'
import { atBothEnds, edges, every, FINE, linear, rail, wave } from '../linear'
import { type Corner, readCorners } from '../outline'
import { PALETTE } from '../palette'
import { icon } from '../parts/icons'
import { ragged } from '../parts/scatter'
import { WATER } from '../parts/water'

/**
 * Defines the symbols that are repeated along a path, from tire marks to barrier tape. Each call
 * of linear takes a name, the measures and a sequence of parts: rail and wave run along the path
 * at an offset, every repeats a figure at a fixed step, edges and atBothEnds finish the band.
 * Figures are drawn with x along the path and y across it, centred on the path. The parts are
 * strings, so lists of them are joined with an empty separator, and later parts lie over earlier
 * ones.
 */
const RUBBER = '#333333'
/**
 * Hides the stroke but leaves the line in place, so that it can still bound the painted band.
 */
const NO_LINE = { 'stroke-opacity': 0 }
/**
 * A stroke square to the path and centred on it: a width of 60 runs from -30 to 30 and so fills a
 * band of that width exactly.
 */
const across = (width: number, style = DETAIL) => segment(0, -width / 2, 0, width / 2, style)

/** Grey with dark streaks, so that a print without colour doesn't show it as a stripe of the street. */
const [SKID, STREAK] = ['#8C8C8C', '#1A1A1A']
/**
 * Goes below the line in the backdrops of the bridge rail and the curb.
 */
const PAVED = flat('#C4C4C4')
/** What lies above and below a line that is shown so long. */
const ground = (length: number, edge: number, above: Style, below?: Style) => [
  box(-length / 2, edge, length / 2, length / 4, 0, above),
  below && box(-length / 2, -length / 4, length / 2, edge, 0, below),
]
/** Grass between two roads with their edge lines. */
const median = [
  rect(0, 0, 150, 75, 0, flat('#5A5F63')),
  rect(0, 0, 150, 36, 0, GRASS),
  [23, -23].map((y) => rect(0, y, 150, 4, 0, flat(PALETTE.yellow))),
]
/**
 * Adds a third number, 2, to each corner of the ragged outline. The const assertion keeps the
 * three as a tuple; without it they would widen to a plain array of numbers.
 */
const stone = (seed: number) =>
  shape(
    ragged(8, 7, seed, 0.85, 1).map(([x, y]) => [x, y, 2] as const),
    filled('#D0CCC4'),
  )
/**
 * Samples one repeat of a curve at evenly spaced points, both ends included, hence one more point
 * than steps. The height function gets an angle that grows from 0 to pi, whatever the length.
 */
const along = (length: number, steps: number, height: (turn: number) => number) =>
  spread(0, length, steps + 1, (x): Corner => [x, height((Math.PI * x) / length)])
/**
 * Half a sine wave: 0 at both ends and highest in the middle, so repeats meet in a notch. A length
 * of 40 and a height of 10 peak at x 20. A negative height bulges to the other side.
 */
const bumps = (length: number, height: number) => along(length, 8, (turn) => height * Math.sin(turn))
/**
 * A full wave that begins and ends at 0, so that repeats join smoothly.
 */
const sine = (length: number, height: number) => along(length, 16, (turn) => height * Math.sin(2 * turn))
/**
 * Begins and ends at full height. Two of them with opposite signs are furthest apart at the ends
 * and the middle and cross at the quarters: for the cable barrier, at 24 and 72 of 96, midway
 * between posts 48 apart.
 */
const cosine = (length: number, height: number) => along(length, 16, (turn) => height * Math.cos(2 * turn))
/**
 * Starts and ends at -12, or the repeats would not connect. Its turns at x 0 and 60 are where the
 * split rail fence puts its crossed posts, on the side of each turn.
 */
const ZIGZAG = readCorners('0,-12 60,12 120,-12')
/**
 * Two bars 22 long, turned by 22 degrees either way about their common middle.
 */
const CROSSED = [22, -22].map((angle) => turned(slab(-11, 11, 6, 0, WOOD), angle))
const bolt = shape('8,24 -10,-2 0,-2 -7,-24 11,5 1,5', SIGNAL_YELLOW)
/**
 * Lies on top of a mark, so it must follow the rail or edges it streaks.
 */
const streak = (offset: number, width: number, dashes: string) =>
  rail(offset, { stroke: STREAK, 'stroke-width': width, 'stroke-dasharray': dashes })
/**
 * Dashes and gaps in turn. One repeats after 84 units, the other after 70, so side by side they
 * fall into step again only after 420, more than the 360 of the marks with two streaks.
 */
const [LONG, SHORT] = ['22 7 9 5 30 11', '8 9 26 6 13 8']

/**
 * Widths include the thickness of the outer tracks: 30.5 to each side and a track of 7 make 68.
 * Figures are placed by their middle, so in the gap skid mark a bar of 264 set at 132 covers 0 to
 * 264 and leaves 72 free before the next at 336.
 */
export const tireMarks = [
  linear(
    'Skid Mark',
    { width: 7, length: 360, paint: SKID },
    edges(7, NO_LINE),
    streak(2, 2, LONG),
    streak(-2, 2, SHORT),
  ),
  linear(
    'Skid Marks, Pair',
    { width: 68, length: 360, stroke: SKID },
    rail(30.5, { 'stroke-width': 7 }),
    rail(-30.5, { 'stroke-width': 7 }),
    streak(30.5, 3, LONG),
    streak(-30.5, 3, SHORT),
  ),
  linear(
    'Skip Skid Mark',
    { width: 7, length: 360, paint: SKID },
    every(36, rect(0, 0, 22, 7, 2, flat(SKID))),
    every(36, rect(0, 0, 14, 2, 0, flat(STREAK)), 2, 17),
    every(36, rect(0, 0, 12, 2, 0, flat(STREAK)), -2, 20),
  ),
  linear(
    'Yaw Mark',
    { width: 10, length: 360, radius: 900, stroke: RUBBER },
    rail(5, { 'stroke-width': 2 }),
    every(6, segment(-4, -5, 4, 5, MAIN)),
  ),
  linear(
    'Scuff Mark',
    { width: 8, length: 180, stroke: RUBBER },
    rail(3.2, { 'stroke-dasharray': '30 5 12 4' }),
    rail(0, { 'stroke-dasharray': '9 4 36 6' }),
    rail(-3.2, { 'stroke-dasharray': '20 7 26 3' }),
  ),
  linear(
    'Tire Track',
    { width: 9, length: 240, paint: RUBBER },
    every(7, shape('-3,4.5 0,4.5 3,0 0,-4.5 -3,-4.5 0,0', DETAIL)),
  ),
  linear(
    'Skid Marks, Four Wheels',
    { width: 72, length: 480, sample: 130, stroke: SKID },
    [32.5, 21, -21, -32.5].map((at) => rail(at, { 'stroke-width': 7 })).join(''),
    [32.5, -21].map((at) => streak(at, 3, LONG)).join(''),
    [21, -32.5].map((at) => streak(at, 3, SHORT)).join(''),
  ),
  linear(
    'ABS Marks',
    { width: 66, length: 480, sample: 130, stroke: '#6E6E6E' },
    [29, -29].map((at) => rail(at, { 'stroke-width': 8, 'stroke-dasharray': '5 7' })).join(''),
  ),
  linear(
    'Gap Skid Mark',
    { width: 8, length: 600, sample: 160, paint: RUBBER },
    every(336, rect(0, 0, 264, 8, 0, MAIN), 0, 132),
  ),
  linear(
    'Flat Tire Mark',
    { width: 10, length: 360, sample: 72, stroke: RUBBER },
    wave(sine(36, 1.3), 3.6, { 'stroke-width': 1.6 }),
    wave(sine(36, 1.3), -3.6, { 'stroke-width': 1.6 }),
  ),
]

/**
 * The joints start at 60, not 0, because atBothEnds draws the stronger closing strokes; the slabs
 * come out square.
 */
export const sidewalk = linear(
  'Sidewalk',
  { width: 60, length: 600, paint: '#EDEDED' },
  edges(60),
  every(60, across(60), 0, 60),
  atBothEnds(across(60, MAIN)),
)

/** Standard gauge: 56.5 in between the heads of the rails. */
export const railroadTracks = linear(
  'Railroad Tracks',
  { width: 102, length: 720, keywords: 'railway|train' },
  every(24, rect(0, 0, 9, 102, 0, DETAIL)),
  rail(29.75, { 'stroke-width': 3 }),
  rail(-29.75, { 'stroke-width': 3 }),
)

/**
 * The ticks reach from the edge at 36 inward to 14 on both sides and leave the middle to the
 * dashed line.
 */
export const ditch = linear(
  'Ditch',
  { width: 72, length: 600, paint: '#EEF3E6' },
  edges(72, FINE),
  rail(0, { 'stroke-dasharray': '30 8 4 8' }),
  every(30, across(22), 25),
  every(30, across(22), -25),
)

/**
 * Offsets and strokes are fitted to the width. In the retaining wall the thick rail covers 3 to 9
 * and the ticks -9 to 3, together 18; in the brick wall each row of joints fills one side of the
 * middle line. The four stones start at 8, 23, 38 and 53 and repeat every 60, which spaces them
 * evenly at 15.
 */
export const barriers = [
  linear(
    'Guardrail',
    { width: 20, length: 450, sample: 170 },
    every(75, rect(0, 0, 6, 12, 0, BLACK), -3, 0),
    rail(7.5),
    rail(3.5),
  ),
  linear(
    'Concrete Barrier',
    { width: 24, length: 480, paint: '#D9D9D9' },
    edges(24),
    rail(3, FINE),
    rail(-3, FINE),
    every(120, across(24), 0, 120),
    atBothEnds(across(24, MAIN)),
  ),
  linear(
    'Chain-Link Fence',
    { width: 12, length: 480, sample: 120 },
    rail(0),
    every(48, [segment(-6, -6, 6, 6, MAIN), segment(-6, 6, 6, -6, MAIN)], 0, 0),
  ),
  linear('Wooden Fence', { width: 8, length: 480, sample: 120 }, rail(0), every(48, rect(0, 0, 7, 7), 0, 0)),
  linear(
    'Median Guardrail',
    { width: 24, length: 300, sample: 170 },
    every(75, rect(0, 0, 8, 13, 0, BLACK), 0, 0),
    [11, 7, -7, -11].map((at) => rail(at)).join(''),
  ),
  linear(
    'Cable Barrier',
    { width: 6, length: 480, sample: 150, backdrop: median },
    wave(cosine(96, 3.4)),
    wave(cosine(96, -3.4)),
    every(48, rect(0, 0, 7, 7, 0, BLACK), 0, 0),
  ),
  linear(
    'Bridge Rail',
    { width: 18, length: 240, sample: 100, paint: '#D9D9D9', backdrop: ground(100, 0, WATER, PAVED) },
    edges(18),
    rail(0),
    every(40, rect(0, 0, 9, 9, 0, BLACK), 0, 20),
  ),
  linear(
    'Barbed Wire Fence',
    { width: 6, length: 240, sample: 120 },
    rail(0, FINE),
    every(60, circle(0, 0, 4, BLACK), 0, 0),
    [-1, 1].map((way) => every(60, segment(-3, -4 * way, 3, 4 * way, MAIN), 0, 15)).join(''),
    [-1, 1].map((way) => every(60, segment(-3, -4 * way, 3, 4 * way, MAIN), 0, 30)).join(''),
    [-1, 1].map((way) => every(60, segment(-3, -4 * way, 3, 4 * way, MAIN), 0, 45)).join(''),
  ),
  linear(
    'Iron Fence',
    { width: 6, length: 240, sample: 90 },
    rail(3),
    rail(-3),
    every(9, circle(0, 0, 1.8, BLACK), 0, 0),
    every(54, rect(0, 0, 9, 9, 0, BLACK), 0, 18),
  ),
  linear(
    'Split Rail Fence',
    { width: 24, length: 360, sample: 200 },
    wave(ZIGZAG, 0, { 'stroke-width': 8 }),
    wave(ZIGZAG, 0, { 'stroke-width': 6, stroke: '#C49A6C' }),
    [-1, 1].map((side) => every(120, CROSSED, 12 * side, side < 0 ? 0 : 60)).join(''),
  ),
  linear(
    'Brick Wall',
    { width: 9, length: 240, sample: 50, paint: PALETTE.brick },
    edges(9),
    rail(0),
    every(8, across(4.5, MAIN), 2.25),
    every(8, across(4.5, MAIN), -2.25, 8),
  ),
  linear(
    'Stone Wall',
    { width: 18, length: 240, sample: 90 },
    [7, 11, 5, 9].map((seed, i) => every(60, stone(seed), i % 2 ? 1 : -1, 8 + 15 * i)).join(''),
  ),
  linear(
    'Retaining Wall',
    { width: 18, length: 240, sample: 90, backdrop: ground(90, 6, GRASS) },
    rail(6, { 'stroke-width': 6 }),
    every(12, across(12, MAIN), -3),
  ),
]

/**
 * Grass and pavement meet at 0, underneath the curb, which covers 3 to either side.
 */
export const curb = linear(
  'Curb',
  { width: 6, length: 240, paint: '#D9D9D9', backdrop: ground(60, 0, GRASS, PAVED) },
  edges(6),
  every(120, across(6, MAIN), 0, 0),
)

/**
 * The strip covers -8 to 8, so the white line around -16 and the grass from 17 up stay clear of
 * it. The bars are 7 long at a step of 12, with 5 of the paint between them.
 */
export const rumbleStrip = linear(
  'Rumble Strip',
  {
    width: 16,
    length: 240,
    sample: 110,
    paint: '#4A4E51',
    collection: 'RoadwayRoadside|Streets',
    backdrop: [
      rect(0, 0, 110, 55, 0, flat('#9DA1A4')),
      box(-55, 17, 55, 27.5, 0, GRASS),
      rect(0, -16, 110, 5, 0, WHITE),
    ],
  },
  every(12, rect(0, 0, 7, 16, 2, PAINT), 0, 6),
)

/** It lies across the road. Fence and cow are only in the picture. */
export const cattleGuard = linear(
  'Cattle Guard',
  {
    width: 90,
    length: 192,
    sample: 384,
    paint: '#F2F2F2',
    backdrop: [
      rect(0, 0, 384, 192, 0, GRASS),
      rect(0, 0, 180, 192, 0, flat('#C9B48F')),
      icon('maki/slaughterhouse', -142, 54, 84),
      pair(
        box(96, -3, 192, 3, 0, WOOD),
        [104, 144, 184].map((x) => rect(x, 0, 12, 16, 0, DARK)),
      ),
    ],
  },
  edges(90),
  [-33, -22, -11, 0, 11, 22, 33].map((at) => rail(at, { 'stroke-width': 5 })).join(''),
  atBothEnds(across(90, MAIN)),
)

const LEAF = shape('-6,0 0,4,s 6,0 0,-4,s', filled('#6FA45C'))
/**
 * Kept apart so that the tree line can place them one after the other at the same spot, the trunk
 * last.
 */
const [CROWN, TRUNK] = [circle(0, 0, 29, filled('#B2D398')), circle(0, 0, 4, filled('#7A5C43'))]

/**
 * The two waves take the place of edges and bulge outward, the lower one by its negative height.
 * Leaves 12 long at a step of 14 leave 2 free, and the middle row is shifted by half a step.
 */
export const hedge = linear(
  'Hedge',
  { width: 36, length: 240, sample: 130, paint: '#9CC48A' },
  wave(bumps(18, 5), 15, {}, true),
  wave(bumps(18, -5), -15, {}, true),
  [9, 0, -9].map((at, i) => every(14, LEAF, at, 7 * (i % 2))).join(''),
)

/**
 * Bumpy on one side only; the other is a straight border at -72, half the width, without a visible
 * stroke. The second row of trees is shifted by 37.5, half the step, which keeps crowns of radius
 * 29 apart although the rows are only 56 from each other.
 */
export const treeLine = linear(
  'Tree Line',
  { width: 144, length: 600, paint: '#CFE5B8' },
  wave(bumps(75, 26), 58, {}, true),
  rail(-72, NO_LINE, true),
  [22, -34].map((at, i) => every(75, CROWN, at, 37.5 * i) + every(75, TRUNK, at, 37.5 * i)).join(''),
)

/**
 * Long wedges run from 23 to -23. The short ones, 20 long and set at 13, run from 23 to 3, so both
 * kinds hang with their broad end from the line at the top.
 */
export const embankment = linear(
  'Embankment',
  { width: 48, length: 240, paint: '#E3D3B4', backdrop: ground(144, 23, GRASS) },
  edges(48, FINE),
  rail(23),
  every(24, shape('-3,23 3,23 0,-23', BLACK), 0),
  every(24, shape('-3,10 3,10 0,-10', BLACK), 13, 24),
)

/**
 * Wedges 24 broad at a step of 30 leave 6 between them, their broad ends on the thick line along
 * the top.
 */
export const cliff = linear(
  'Cliff',
  { width: 36, length: 240, backdrop: ground(108, 16, GRASS) },
  rail(16, { 'stroke-width': 4 }),
  every(30, shape('-12,15 12,15 0,-15', BLACK), 0),
)

/**
 * Both banks use the same wave with the same sign, so the water keeps a breadth of 42 while it
 * winds; opposite signs would pinch it. With a swing of 9 the banks at 21 reach 30, half the
 * width.
 */
export const stream = linear(
  'Stream',
  { width: 60, length: 360, sample: 180, paint: '#A5D3EE' },
  wave(sine(180, 9), 21, {}, true),
  wave(sine(180, 9), -21, {}, true),
  every(360, arrow('-24,0 24,0', 4, 16, BLACK), 0, 180),
)

/**
 * Three strokes of about 18 units, some 60 degrees apart, make a star with six arms. The stars
 * repeat every 40 from 0, like the bumps, and so stand at the notches.
 */
export const snowBank = linear(
  'Snow Bank',
  { width: 48, length: 240, paint: '#F4F9FD' },
  wave(bumps(40, 10), 19, {}, true),
  wave(bumps(40, -6), -21, {}, true),
  every(
    40,
    [segment(-9, 0, 9, 0, MAIN), segment(-4.5, -8, 4.5, 8, MAIN), segment(-4.5, 8, 4.5, -8, MAIN)],
    0,
    0,
  ),
)

/**
 * Broader in front, 6 against 4.8 at the back, so that the prints show a direction along the path.
 */
const SOLE = shape('-6,2.4,2 6,3,3 6,-3,3 -6,-2.4,2', BLACK)
/**
 * Each side steps every 36; starting at 9 and at 27 puts left and right half a step apart.
 */
export const footpath = linear(
  'Footpath',
  { width: 36, length: 240, paint: '#EBDDC3' },
  edges(36, { 'stroke-dasharray': '14 8' }),
  every(36, SOLE, 6, 9),
  every(36, SOLE, -6, 27),
)

/** Only in the picture, to tell it from an electric fence. */
const towers = [-42, 42].map((x) => icon('temaki/power-tower', x, -8, 56))

/**
 * The first bolt sits at 60, half the step of 120, so none falls on the start of the line.
 */
export const powerLine = linear(
  'Power Line',
  { width: 12, length: 600, sample: 130, backdrop: towers },
  rail(0),
  every(120, bolt, 0, 60),
)

/**
 * The stripes lean by 4 over the breadth of the tape and end at 2 to each side, right on its
 * edges. At any height 4 units of black are followed by 8 of yellow.
 */
export const barrierTape = linear(
  'Barrier Tape',
  { width: 4, length: 240, paint: PALETTE.yellow, keywords: 'police' },
  edges(4, FINE),
  every(12, shape('-4,-2 0,-2 4,2 0,2', BLACK)),
)
