/** What somebody drank or took, and what drugs are made, sold and used with. Bottles lie with the neck to +x. */
import { folder } from '../../catalog'
import {
  band,
  blob,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  GLASS,
  LIGHT,
  MAIN,
  moved,
  oval,
  planks,
  rect,
  ribs,
  rod,
  SIGNAL_ORANGE,
  SIGNAL_RED,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  tapered,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX, type Corner } from '../../outline'
import { PALETTE } from '../../palette'
import { joined } from '../../parts/joined'
import { cross } from '../../parts/plates'
import { ragged } from '../../parts/scatter'
import { exhibit } from '../../symbols'

/**
 * Shared by the spill from the cup and the filling in the flask.
 */
const LIQUID = filled(PALETTE.ochre)

/**
 * `aboutX` takes the upper half of an outline and `slab` the full width, so the label of 3.5
 * matches the body given as 1.75.
 */
const liquorBottle = [
  shape(aboutX('0,1.75,0.4 8,1.75,0.6 8.6,0.7,0.3 11,0.7')),
  slab(10.6, 12, 1.7, 0.2, DARK),
  slab(1.2, 7, 3.5, 0, LIGHT),
  slab(1.8, 6.4, 2, 0, filled('#7A1F1F')),
]

/**
 * The spill is drawn first and begins at 4.2, a little inside the rim at 4.4, so the cup hides
 * where it starts.
 */
const cup = [
  blob('4.2,-1.7 5.6,-3 9,-2.4 8.4,-0.4 5.6,0.6 4.4,1.4', LIQUID),
  shape(aboutX('0,1.15,0.2 4.4,1.7')),
  ribs(1.3, 2.6, 2, 2.7, MAIN),
  oval(4.4, 0, 1, 3.7, LIGHT),
]

/**
 * The wine repeats the lower curve of the bowl slightly narrower, 1.55 against nearly 1.7 at its
 * surface. A change to the bowl has to be followed here, or the wine would cross the glass.
 */
const wineGlass = [
  shape(aboutX('0,1.5,0.1 0.3,1.5,0.3 0.7,0.2,0.3 3.2,0.14,1 4.2,1.5,2 6,1.7,3 8,1.2')),
  shape(aboutX('3.6,0.3,0.4 4.4,1.4,1.6 5.8,1.55'), filled(PALETTE.darkRed)),
]

const pillBottle = [
  slab(0, 2.5, 1.6, 0.15),
  slab(0.4, 2, 1.6, 0, LIGHT),
  spread(-0.4, 0.4, 3, (y) => segment(0.6, y, 1.8, y)),
  slab(2.3, 3.5, 1.8, 0.12, LIGHT),
  planks(2.4, 3.5, 7, 1.4),
]

/**
 * Centred on the origin, because the pills turn it before they move it. The light slab covers the
 * full length and the second shape paints over its right half, with the same half width of 0.21.
 */
const capsule = [slab(-0.5, 0.5, 0.42, 0.21, LIGHT), shape(aboutX('0,0.21 0.5,0.21,0.21 0.5,0'))]
const tablet = [circle(0, 0, 0.34, LIGHT), segment(-0.2, -0.2, 0.2, 0.2)]
/**
 * The tablets come after the capsules and so lie on top where they touch.
 */
const pills = [
  moved(turned(capsule, 30), -0.6, 0.5),
  moved(turned(capsule, -50), 0.85, -0.3),
  moved(turned(capsule, 100), -0.95, -0.45),
  moved(tablet, 0.55, 0.65),
  moved(tablet, -0.1, -0.35),
  moved(tablet, 0.15, 0.1),
]

const blister = [
  rect(0, 0, 4, 1.8, 0.2),
  times(10, (i) => {
    // Five columns, 0.76 apart, in two rows: pocket 3 lies at (0.76, 0.42) and pocket 6 at (-0.76,
    // -0.42). Pockets 2, 3 and 6 are the burst ones; their ragged holes are a little larger than
    // the intact circles, and `i + 1` gives each its own number.
    const [x, y] = [((i % 5) - 2) * 0.76, i < 5 ? 0.42 : -0.42]
    return [2, 3, 6].includes(i)
      ? moved(shape(ragged(0.32, 9, i + 1, 0.6), DARK), x, y)
      : circle(x, y, 0.3, LIGHT)
  }),
]

/**
 * The contents end at x = 0.75, short of the red strip that starts at 0.95.
 */
const baggie = [
  shape('-1.5,-1,0.15 1.5,-1 1.5,1 -1.5,1,0.15'),
  box(0.95, -1, 1.15, 1, 0, SIGNAL_RED),
  blob('-1.45,-0.95 -1.5,0.9 -0.9,0.85 -0.3,0.1 0.3,-0.1 0.75,-0.95', LIGHT),
]

/**
 * Drawn about the origin, so that it can be turned in place before it is laid beside the powder.
 */
const razorBlade = [
  rect(0, 0, 2.6, 1.6, 0.1, STEEL),
  rect(0, 0, 1.6, 0.24, 0.12, DARK),
  [-0.9, 0.9].map((x) => circle(x, 0, 0.2, DARK)),
]
const lines = [
  rect(0, 0, 8, 6, 0.3),
  spread(-1.6, 1.6, 3, (y) => rod(`-3,${y - 0.3} 0.8,${y + 0.3}`, 0.6, WHITE)),
  moved(turned(razorBlade, 70), 2.4),
]

/**
 * The tear comes after the tape and so goes through it as well as through the wrapping; it also
 * runs over the lower right corner of the block.
 */
const brick = [
  rect(0, 0, 8, 5.5, 0.5),
  [-1.6, 1.6].map((x) => rect(x, 0, 0.9, 5.5, 0, filled('#C9B27C'))),
  rect(0, 0, 8, 1, 0, filled('#C9B27C')),
  blob('1.8,-2.6 2.4,-1.2 3.4,-1.5 4,-0.4 4.8,-1 5.8,-2.4 5,-3.2 3,-3', LIGHT),
  [
    [3, -2.1],
    [4.2, -1.6],
    [4.4, -2.5],
  ].map(([x, y]) => circle(x, y, 0.08, DARK)),
]

/**
 * The handle starts at 1.6, inside the bowl that reaches to 2, and is drawn first so that the bowl
 * covers the joint.
 */
const spoon = [
  tapered('1.6,0 2.6,0.1 4.4,0.5 6.4,0.1', [0.3, 0.24, 0.36, 0.6], DETAIL),
  oval(1, 0, 2, 1.4),
  oval(1, 0, 1.5, 1, DARK),
]

/**
 * The bulb spans 0 to 1.24 and hides the start of the stem at 0.9. The opening sits on top of the
 * bulb, just under the curve that the entry passes as backdrop.
 */
const glassPipe = [
  slab(0.9, 5, 0.36, 0.1),
  circle(0.62, 0, 0.62),
  blob('0.02,-0.1,0 0.05,-0.6 0.62,-0.64 1.2,-0.6 1.22,-0.1,0 0.6,0.1', DARK),
  oval(0.62, 0.58, 0.4, 0.16, DARK),
]

/**
 * Tube and neck come before the base, which covers their lower ends. The water comes last and
 * stays within the base, 2.1 against 2.9 at half width.
 */
const waterPipe = [
  rod('2.6,1 5.6,3.6', 0.5, STEEL),
  shape('5,3.4 6,4.4 6.4,3.2 5.8,2.5', DARK),
  slab(3.4, 13.6, 1.6, 0.2),
  slab(13.2, 14, 2.2, 0.3),
  blob(aboutX('0,1.9,0.6 2,2.9 4.4,1.4')),
  shape(aboutX('0.3,1.6,0.4 1.8,2.1,1 1.8,0'), filled('#9CC8E0')),
]

/**
 * The orange band from 2.14 to 2.3 is drawn over the seam at 2.28 between paper and burnt tip. The
 * specks, on alternate sides of the axis, end at 1.96, before the band.
 */
const joint = [
  shape(aboutX('0,0.12 2.3,0.26')),
  slab(0, 0.5, 0.24, 0, filled('#C9A26B')),
  blob('2.28,0.26,0 2.5,0.3 2.7,0.16 2.66,0 2.74,-0.16 2.5,-0.26 2.28,-0.26,0', DARK),
  box(2.14, -0.25, 2.3, 0.25, 0, SIGNAL_ORANGE),
  times(8, (i) => circle(0.7 + i * 0.18, i % 2 ? 0.07 : -0.07, 0.035, filled('#5E9E3E'))),
]

const vape = [
  slab(0, 2.8, 1.1, 0.2),
  shape(aboutX('2.8,0.45,0.2 3.2,0.2 3.5,0.2'), DARK),
  slab(0.4, 1.6, 0.6, 0.1, GLASS),
  circle(2.2, 0, 0.22, LIGHT),
]
/**
 * Joined, so that the overlapping circles share one outline. The first begins at 3.64, just past
 * the mouthpiece that ends at 3.5.
 */
const vapor = joined(
  [
    [3.9, 0, 0.26],
    [4.4, 0.25, 0.4],
    [4.5, -0.2, 0.36],
    [5, 0.05, 0.44],
  ].map(([x, y, r]) => circle(x, y, r, filled('#ECEFF1'))),
)

/** One finger of a leaf, toothed along both edges. */
const finger = (length: number, angle: number) => {
  // The half width of the finger, before the factors below: 2.4 for a length of 20.
  const width = length * 0.12
  const teeth = times(6, (i): Corner[] => {
    // The six factors belong to the six teeth and swell to 1.1 before they narrow. For length 20
    // the first tooth has its point at (3.2, 1.68) and its notch at (3, 1.21); since the notch
    // lies farther back, the teeth lean towards the tip.
    const [x, y] = [length * (0.16 + i * 0.13), width * [0.7, 1, 1.1, 1, 0.8, 0.5][i]]
    return [
      [x, y],
      [x - length * 0.01, y * 0.72],
    ]
  }).flat()
  return turned([shape(aboutX([[0, 0], ...teeth, [length, 0]])), segment(0, 0, length * 0.9, 0)], angle)
}
/**
 * The angles pair up to 180 degrees, as -28 with 208, and both of a pair have the same length,
 * which keeps the leaf symmetrical. The longest finger comes last and lies over the others.
 */
const leaf = [
  rod('0,0 -1,-9', 1, MAIN),
  [-28, 208, 8, 172, 48, 132, 90].map((angle, i) => finger([11, 11, 16, 16, 20, 20, 24][i], angle)),
]

/**
 * The second box is the display. The entry below gives the same bounds for its text, so the two
 * have to change together.
 */
const scales = [
  rect(0, 0, 6, 4, 0.4),
  box(-2.7, -1.7, 0.9, 1.7, 0.2, STEEL),
  box(1.2, -1.5, 2.7, 1.5, 0.1, filled('#B7E07A')),
]

/**
 * Beaker and burner stand on y = 0, while the flask has its bottom at 3, where the flame reaches
 * it. The tube is drawn first, so that the neck of the flask covers its lower part.
 */
const flask = [
  band('-3,8 -3,14.4,1.6 1,13,1.4 5.4,8', 0.7, STEEL),
  box(3.4, 0, 8, 5.6, 0.5, GLASS),
  box(3.4, 0, 8, 2.4, 0.5, LIQUID),
  shape('-3.6,13 -3.6,9.4,0.6 -7,7.6,2 -6.4,3,3 0.4,3,3 1,7.6,2 -2.4,9.4,0.6 -2.4,13'),
  blob('-6,5.8,0 -5.6,3.2 -3,2.9 -0.4,3.2 0,5.8,0', filled('#8BC34A')),
  box(-4.2, 0, -1.8, 1.6, 0.2, DARK),
  blob('-4,1.6,0 -4,2.2 -3,3.6,0 -2,2.2 -2,1.6,0', SIGNAL_ORANGE),
]

const naloxone = [
  slab(0, 1, 0.5, 0.1, SIGNAL_RED),
  slab(0.8, 1.1, 2, 0.15),
  slab(1, 2, 1, 0.15),
  moved(cross(0.38, 0.12, SIGNAL_RED), 1.5),
  shape(aboutX('2,0.4,0.1 3.3,0.16,0.15 3.5,0')),
]
/**
 * Each droplet is set out along +x, turned, and only then moved to 3.3, just behind the nozzle tip
 * at 3.5. The three rays therefore spread from the nozzle, with the nearest centre of the middle
 * ray at 3.8.
 */
const sprayed = [-18, 0, 18].map((angle) =>
  [0.5, 0.85, 1.2].map((at) => moved(turned(oval(at, 0, 0.2, 0.12, filled('#6FB1DC')), angle), 3.3)),
)

/**
 * The drawings differ in scale, from a pill about 1 long to a leaf with fingers of 24, so the line
 * is set where the default does not suit: 0.05 for the pills, 0.4 for the leaf.
 */
export const drugs = folder(
  'Alcohol/Drugs',
  { collection: 'InvestigationAlcoholandDrug' },
  exhibit(
    'Bottle',
    [
      shape(aboutX('0,1.2,0.3 5.4,1.2,0.9 6.4,0.6,1 9,0.45')),
      slab(1.4, 4.4, 2.4, 0, LIGHT),
      slab(8.8, 9.15, 1.05, 0.1, STEEL),
    ],
    { paint: '#6E9E5B', keywords: 'alcohol' },
  ),
  exhibit(
    'Can',
    [slab(0, 4.83, 2.15, 0.08, STEEL), slab(0.15, 4.65, 2.6, 0.4), oval(2.4, 0, 2.6, 1.4, LIGHT)],
    { paint: PALETTE.red, keywords: 'alcohol' },
  ),
  exhibit(
    'Syringe',
    [
      segment(4.6, 0, 5.8, 0, MAIN),
      slab(0, 1.6, 0.16, 0, STEEL),
      slab(0, 0.1, 0.6, 0.04, STEEL),
      slab(4.2, 4.7, 0.2, 0, SIGNAL_ORANGE),
      slab(1.2, 4.3, 0.5, 0.08),
      slab(1.15, 1.27, 0.9, 0.05),
      slab(2.1, 2.3, 0.46, 0, DARK),
      moved(ribs(2.6, 4, 6, 0.22), 0, 0.12),
    ],
    { line: 0.06, keywords: 'needle|drugs' },
  ),
  exhibit('Liquor Bottle', liquorBottle, { paint: '#C98A3A' }),
  exhibit('Wine Glass', wineGlass, { line: 0.12 }),
  exhibit('Plastic Cup', cup, { paint: PALETTE.red }),
  exhibit('Pill Bottle', pillBottle, { paint: '#F08A24' }),
  exhibit('Loose Pills', pills, { paint: PALETTE.red, line: 0.05 }),
  exhibit('Blister Pack', blister, { paint: '#BFC9CF' }),
  exhibit('Drug Baggie', baggie, { paint: '#B9D8E8' }),
  exhibit('Powder Lines', lines, { paint: '#37474F' }),
  exhibit('Wrapped Drug Brick', brick, { paint: '#546E7A' }),
  exhibit('Burnt Spoon', spoon, { paint: '#D9D9D9' }),
  exhibit('Glass Pipe', glassPipe, { paint: '#DCE9F2', backdrop: curve('0.6,0.75 0.4,1 0.8,1.2 0.5,1.5') }),
  exhibit('Water Pipe', waterPipe, { paint: '#DCE9F2' }),
  exhibit('Joint', joint, { backdrop: curve('2.7,0.2 2.9,0.4 2.7,0.6 3,0.8', MAIN) }),
  exhibit('Vape', vape, { paint: '#7E57C2', backdrop: vapor }),
  exhibit('Cannabis Plant', leaf, { paint: '#5E9E3E', line: 0.4 }),
  exhibit('Digital Scale', scales, {
    paint: '#546E7A',
    text: { left: 1.2, right: 2.7, bottom: -1.5, top: 1.5 },
  }),
  exhibit('Lab Flask', flask, { paint: '#DCE9F2' }),
  exhibit('Naloxone Spray', naloxone, { backdrop: sprayed }),
)
