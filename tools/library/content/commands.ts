/** The tools that are dropped on streets, walls and counter tops, each with a picture of what it does. */
import type { Listing } from '../catalog'
import {
  arrow,
  BLACK,
  both,
  box,
  circle,
  DETAIL,
  type Drawing,
  filled,
  flat,
  flippedX,
  GLASS,
  line,
  MAIN,
  merged,
  moved,
  pair,
  rect,
  rod,
  STEEL,
  scaled,
  segment,
  shape,
  spread,
  turned,
  WHITE,
} from '../figures'
import { bicycleMark } from '../parts/pictograms'
import { command } from '../symbols'

/** All pictures are drawn in a frame of 96 by 48. */
const FRAME = { body: { left: -48, right: 48, bottom: -24, top: 24 }, line: 1.5 }
/**
 * Names and colours are matched by position, so both lists must keep the same order. The results
 * are styles rather than colour strings.
 */
const [ASPHALT, ADDED, YELLOW, RED] = ['#5F666D', '#2E9E4F', '#FFD23C', '#D32F2F'].map(flat)

/**
 * Spans the full width of the frame, from a lower to an upper y; strip(0, 24) covers the upper
 * half of the road.
 */
const strip = (from: number, to: number, style = ASPHALT) => box(-48, from, 48, to, 0, style)
/**
 * The line is centred on y, so a width of 3 at y = 10 covers 8.5 to 11.5.
 */
const solid = (y: number, style = WHITE, width = 4) => rect(0, y, 96, width, 0, style)
/**
 * Dashes of 20 centred on -34, 0 and 34, which leaves gaps of 14 between them.
 */
const dashed = (y: number, style = WHITE, width = 4) =>
  spread(-34, 34, 3, (x) => rect(x, y, 20, width, 0, style))
/**
 * The remove tool turns this by 45 degrees into a cross. It draws it at 0,0 and moves it
 * afterwards, so that it turns on its own centre.
 */
const plus = (x: number, y: number, size = 14) => [
  rect(x, y, size, 4, 0, WHITE),
  rect(x, y, 4, size, 0, WHITE),
]
const road = strip(-24, 24)

/**
 * The road always goes first, because the picture would otherwise lie hidden under the asphalt.
 */
const street = (name: string, type: string, action: string, argument: string, ...picture: Drawing[]) =>
  command(name, [type, action, argument], [road, picture], FRAME)

const divider = (name: string, kind: string, ...picture: Drawing[]) =>
  street(name, 'dividerCmd', 'divideradd', kind, picture)

/**
 * The file is named after the pattern and not the label, as in Stripe_singledash, so a new label
 * leaves the file name as it is.
 */
const stripe = (name: string, pattern: string, ...picture: Drawing[]) =>
  command(name, ['stripeCmd', 'patternset', pattern], [road, picture], {
    ...FRAME,
    file: `Stripe_${pattern}`,
  })

/**
 * The turn lane shows it a second time, turned by 180 degrees about the origin, so the start at
 * -34,-3 lands on 34,3 for the opposite direction.
 */
const turnArrow = arrow('-34,-3 -14,-3,6 -6,7', 3, 9, WHITE, 7)

/**
 * Figures given through both are mirrored about the middle of the road, which is how the picture
 * for two shoulders differs from that for one. The slanted bars of the painted divider run from y
 * = -9 to 9 to meet its yellow lines at 10 and -10.
 */
export const laneTools = [
  street('Add a Lane', 'streetCmd', 'laneadd', 'travel', strip(0, 24, ADDED), dashed(0), plus(0, 13)),
  street(
    'Add a Bike Lane',
    'streetCmd',
    'laneadd',
    'bike',
    strip(-6, 24, ADDED),
    solid(-8),
    moved(scaled(bicycleMark(WHITE), 0.56), 0, 9),
  ),
  street(
    'Add Shoulders',
    'addShouldersCmd',
    'laneadd',
    'shoulders',
    both(strip(12, 24, ADDED), solid(12)),
    dashed(0, WHITE, 2),
  ),
  street(
    'Add Shoulder',
    'addShoulderCmd',
    'laneadd',
    'shoulder',
    strip(12, 24, ADDED),
    solid(12),
    dashed(-6, WHITE, 2),
  ),
  divider(
    '2 Way Left Turn Lane',
    '2way',
    both(solid(17, YELLOW, 2), dashed(13, YELLOW, 2)),
    turnArrow,
    turned(turnArrow, 180),
  ),
  divider(
    'Painted Divider',
    'painted',
    both(solid(10, YELLOW, 3)),
    spread(-40, 26, 4, (x) => shape(`${x},-9 ${x + 5},-9 ${x + 17},9 ${x + 12},9`, YELLOW)),
  ),
  divider('Grass Divider', 'grass', strip(-8, 8, flat('#7CBF5A')), both(solid(9, WHITE, 2))),
  divider('Wide Divider', 'wide', strip(-14, 14, flat('#D9D9D9')), both(solid(15, YELLOW, 2))),
  street(
    'Remove',
    'deleteRegionCmd',
    'regiondelete',
    '',
    strip(0, 24, RED),
    dashed(0),
    moved(turned(plus(0, 0, 18), 45), 0, 13),
  ),
]

/**
 * y grows upwards, so the first word of a mixed pattern is the upper line: Dash & Solid has its
 * dashes at 6 and the solid line at -6.
 */
export const stripeTools = [
  stripe('Dash', 'singledash', dashed(0)),
  stripe('Solid', 'singlesolid', solid(0)),
  stripe('Double Solid', 'doublesolid', both(solid(6))),
  stripe('Double Dash', 'doubledash', both(dashed(6))),
  stripe('Dash & Solid', 'dashsolid', dashed(6), solid(-6)),
  stripe('Solid & Dash', 'soliddash', solid(6), dashed(-6)),
  stripe(
    'Reflectors',
    'circles',
    spread(-36, 36, 5, (x) => circle(x, 0, 4, WHITE)),
  ),
  stripe('Hidden', 'invisible', dashed(0, flat('#868D94')), rod('-13,-15 13,15', 5, RED)),
  stripe(
    'Split Pattern',
    'split',
    box(-48, -2, -4, 2, 0, WHITE),
    [14, 38].map((x) => rect(x, 0, 14, 4, 0, WHITE)),
    rect(0, 0, 4, 36, 0, RED),
  ),
]

/**
 * The extra settings are spread after the frame, so a key given in both takes its value from them.
 */
const forWalls = (name: string, action: string, argument: string, picture: Drawing, more: Listing = {}) =>
  command(name, ['structureCmd', action, argument], picture, { ...FRAME, ...more })

/**
 * The walls are 4 thick and leave 72 by 36 inside, exactly the lengths of the two black walls that
 * are added to it.
 */
const room = merged(box(-40, -22, 40, 22, 0, flat('#808080')), box(-36, -18, 36, 18))

export const wallTools = [
  forWalls('Add Wall Horizontal', 'addWall', "{'angle': '0'}", [room, rect(0, 0, 72, 6, 0, BLACK)]),
  forWalls('Add Wall Vertical', 'addWall', "{'angle': '90'}", [room, rect(0, 0, 6, 36, 0, BLACK)]),
]

/** A wall along y = 0 with a gap, from above. */
const wall = (gap: number) => pair(box(gap / 2, -4, 48, 4, 0, BLACK))
/**
 * The leaf stands open at a right angle, and the arc has the leaf's length as its radius. The 4 is
 * half the wall's thickness, so both start at the wall's face. Length should equal the gap: 36
 * from a hinge at -18 reaches 18.
 */
const leaf = (hinge: number, length: number) => [
  line(`${hinge},${length + 4} ${hinge + length},${length + 4},${length} ${hinge + length},4`, MAIN),
  box(hinge, 4, hinge + 3, length + 4, 0, STEEL),
]
/**
 * Centred on y and 4 thick, so the sliding door's panels at 2 and -2 lie face to face within the
 * wall's 8.
 */
const panel = (from: number, to: number, y: number) => box(from, y - 2, to, y + 2, 0, { fill: '#D9D9D9' })
/**
 * The panel is as long as the gap, 36, and stands 14 inside the white slot, half way into its
 * pocket. The left door is this picture flipped.
 */
const pocket = [wall(36), box(18, -2, 44, 2, 0, WHITE), panel(-4, 32, 0), arrow('-8,14 24,14', 2, 10, BLACK)]

/** Class, picture, and the side of a pocket. */
const OPENINGS = {
  Door: ['structureDoorStandard', [wall(36), leaf(-18, 36)]],
  Doorway: [
    'structureWallOpening',
    [wall(40), both(spread(-14, 14, 3, (x) => segment(x - 4, 3.5, x + 4, 3.5)))],
  ],
  'French Door': ['structureDoorFrench', [wall(60), pair(leaf(-30, 30))]],
  'Left Pocket Door': ['structureDoorPocket', flippedX(pocket), 'left'],
  'Right Pocket Door': ['structureDoorPocket', pocket, 'right'],
  'Sliding Door': [
    'structureDoorSliding',
    [wall(64), panel(-32, 4, 2), panel(-4, 32, -2), arrow('-26,14 4,14', 2, 10, BLACK)],
  ],
  'Garage Door': [
    'structureDoorGarage',
    [
      wall(76),
      box(-38, 0, 38, 34, 0, DETAIL),
      segment(-38, 0, 38, 34),
      segment(-38, 34, 38, 0),
      panel(-38, 38, 0),
    ],
  ],
  Window: [
    'structureWindowStandard',
    [wall(52), box(-26, -5, 26, 5, 0, { fill: GLASS.fill }), segment(-26, 0, 26, 0)],
  ],
} satisfies Record<string, [string, Drawing, string?]>

function opening(kind: keyof typeof OPENINGS, size: number, unit: 'in' | 'mm', file?: string) {
  // The annotation is needed because satisfies keeps the exact type of each entry, and most
  // entries have no third element to take out.
  const [className, picture, side]: [string, Drawing, string?] = OPENINGS[kind]
  // Brings its own comma, so that openings without a side leave no trace in the argument.
  const align = side ? `, 'align': '${side}'` : ''
  // The pocket counts into the length.
  const length = side ? 2 * size : size
  // A 30 inch left pocket door yields an openingLength of '60 in' and an align of 'left', while
  // its label and file name keep the 30.
  const argument = `{'wallOpeningClass': '${className}', 'openingLength': '${length} ${unit}'${align}}`
  // Above 72 inches the label changes to feet: 108 becomes 9 with '{} ft', but 72 itself stays in
  // inches. Without a file name one is built from size, unit and kind, such as
  // Add_48in_French_Door.
  return forWalls(`{} ${kind}`, 'addWallOpening', argument, picture, {
    ...(size > 72 && unit === 'in'
      ? { value: size / 12, inserted: '{} ft' }
      : { value: size, inserted: `{} ${unit}` }),
    file: file ?? `Add_${size}${unit}_${kind.replaceAll(' ', '_')}`,
    region: unit === 'in' ? 'MS-Imperial' : 'MS-Metric',
  })
}

/**
 * Inches come first, then millimetres. An empty list adds nothing, which the garage doors use to
 * get metric sizes alone.
 */
const openings = (kind: keyof typeof OPENINGS, inches: number[], millimetres: number[]) => [
  ...inches.map((size) => opening(kind, size, 'in')),
  ...millimetres.map((size) => opening(kind, size, 'mm')),
]

/**
 * Openings that need a file name of their own call opening directly, since openings has no way to
 * pass one.
 */
export const doorTools = [
  ...openings('Door', [24, 28, 30, 32, 36], [726, 826, 926]),
  ...openings('Doorway', [30, 36, 48], [900]),
  ...openings('French Door', [48, 60, 72], [1200]),
  ...openings('Left Pocket Door', [30], [826]),
  opening('Right Pocket Door', 30, 'in', 'Add_30in_Pocket_Door_Right'),
  opening('Right Pocket Door', 826, 'mm'),
  ...openings('Sliding Door', [60, 72], [1800]),
  opening('Garage Door', 108, 'in', 'Add_9_Ft_Single_Garage_Door'),
  opening('Garage Door', 192, 'in', 'Add_16_Ft_Double_Garage_Door'),
  ...openings('Garage Door', [], [2400, 4800]),
]

export const windowTools = openings('Window', [24, 30, 36, 48, 60, 72], [600, 1200, 1800])

/**
 * The same edge goes into the filled top and the drawn line. The line leaves out the corner at
 * -44,-22, so the left and lower sides stay without an outline.
 */
const corner = (name: string, kind: string, edge: string) =>
  command(
    name,
    ['counterCmd', 'cornerset', kind],
    [shape(`-44,22 ${edge} 36,-22 -44,-22`, filled('#C0C0C0')), line(`-44,22 ${edge} 36,-22`, MAIN)],
    FRAME,
  )

/**
 * A third number rounds a corner by that radius, so the rounded and the square corner share the
 * point 36,22 and differ only in the 30.
 */
export const cornerTools = [
  corner('Angled Corner', 'angled', '8,22 36,-6'),
  corner('Rounded Corner', 'rounded', '36,22,30'),
  corner('Square Corner', 'square', '36,22'),
]

/**
 * The outer corner of each black quarter is rounded by 17, the radius of the circle, so its edge
 * follows the circle exactly.
 */
export const referencePoint = command(
  'Reference Point',
  ['addRefPtCmd', 'measurementCmd', 'addRefPt'],
  [
    circle(0, 0, 17),
    shape('0,0 17,0 17,17,17 0,17', BLACK),
    shape('0,0 -17,0 -17,-17,17 0,-17', BLACK),
    segment(-24, 0, 24, 0, MAIN),
    segment(0, -24, 0, 24, MAIN),
  ],
)
