/** What people carried, and things that were stolen, hidden in, or tied with. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  BRASS,
  band,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  GLASS,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polar,
  polygon,
  rect,
  ribs,
  ring,
  rod,
  SIGNAL_BLUE,
  SIGNAL_RED,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  times,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { aboutX, type Corner } from '../../outline'
import { PALETTE } from '../../palette'
import { letters } from '../../parts/letters'
import { ringed } from '../../parts/things'
import { exhibit } from '../../symbols'

/**
 * `pair` adds the mirrored left side. The three lines that meet at (1.5, 0) stand outside it and
 * so mark the right lens alone.
 */
const eyeglasses = [
  curve('-0.7,0.4 0,0.7 0.7,0.4', MAIN),
  pair(segment(2.5, 0.7, 2.75, 0.8, MAIN), shape('0.6,0.5,0.6 0.7,-0.5,0.7 2.3,-0.9,0.8 2.6,0.7,0.5')),
  line('1,-0.6 1.5,0 2.4,0.5'),
  line('1.5,0 1.4,0.7'),
  line('1.5,0 2.3,-0.4'),
]

/**
 * The ends of the headband at x = 3 and -3 lie under the cups, which are drawn later.
 */
const headphones = [
  band('-3,0 -3.2,6,3 3.2,6,3 3,0', 0.6, DARK),
  pair(box(2.3, -0.6, 3.7, 2.4, 0.5), box(1.9, -0.4, 2.6, 2.2, 0.3, DARK)),
]

/**
 * The strap is one piece from end to end and the case covers its middle. Both hands are a single
 * line, bent at the centre of the dial.
 */
const wristwatch = [
  shape(aboutX('-4.5,0.4 -4.3,0.5 -0.8,0.6 0.8,0.6 4,0.5,0.4 4.5,0')),
  [1.8, 2.3, 2.8, 3.3].map((x) => circle(x, 0, 0.08, LIGHT)),
  rect(-4.3, 0, 0.5, 1.2, 0.1, STEEL),
  circle(0, 0, 0.95, STEEL),
  circle(0, 0, 0.75, LIGHT),
  line('0,0.55 0,0 0.35,-0.2', MAIN),
]

/**
 * The stone starts at 0.38, inside the outer radius of 0.4, so no gap opens between it and the
 * band.
 */
const goldRing = [ring(0.4, 0.29, BRASS), shape('0.38,-0.16 0.38,0.16 0.52,0.24 0.66,0 0.52,-0.24', GLASS)]

const necklace = [
  times(30, (i) => {
    // The beads run from 12 to 348.4 degrees and leave a gap about +x for the pendant at 3.4. The
    // centres are stretched, not the drawing: the beads stay round on an oval of 3.4 by 2.6.
    const [x, y] = polar(1, 12 + i * 11.6)
    return circle(x * 3.4, y * 2.6, 0.3, BRASS)
  }),
  shape('3.4,0 4.2,0.7,0.3 5.2,0 4.2,-0.7,0.3'),
]

/**
 * Handle and side straps are drawn before the body, which covers their inner parts: a strap begins
 * at 5.4 and the body ends at 5.6.
 */
const backpack = [
  curve('-1.6,8.6 -1.4,10 1.4,10 1.6,8.6', MAIN),
  pair(box(5.4, -7, 6.4, 1, 0.6, DARK)),
  shape('-5.6,-9,1.4 -5.6,9,4 5.6,9,4 5.6,-9,1.4'),
  line('-5,2.4 -4.6,6.6,3 4.6,6.6,3 5,2.4'),
  box(-4, -7.8, 4, 0, 1),
  segment(-4, -2, 4, -2),
  pair(box(2, -9, 2.8, -7.8, 0, DARK)),
]

/**
 * The rods of the handle start at 9 and the wheels reach in to -9.6, both under the shell that
 * spans -10 to 10 and is drawn after them.
 */
const suitcase = [
  [-4, 4].map((y) => segment(9, y, 15, y, MAIN)),
  box(14.6, -4.6, 16, 4.6, 0.6, DARK),
  [-6, 6].map((y) => rect(-10.6, y, 2, 2.4, 0.6, DARK)),
  box(-10, -8.5, 10, 8.5, 2),
  spread(-5.4, 5.4, 5, (y) => segment(-8.6, y, 8.6, y)),
  box(8.6, -1.8, 10.4, 1.8, 0.4, DARK),
]

/**
 * The base of both cards. Their stripes run from -1.7 to 1.7, half of 3.4 to each side, and have
 * to follow if the width changes.
 */
const card = rect(0, 0, 3.4, 2.1, 0.16)

/**
 * Drawn about the origin; the ID card moves it into its photo field, whose inner edges leave 0.1
 * at each shoulder.
 */
const portrait = [
  circle(0, 0.2, 0.26, DARK),
  shape('-0.45,-0.62 -0.4,-0.1,0.25 0.4,-0.1,0.25 0.45,-0.62', DARK),
]

/**
 * The first text line has index 0, which counts as false, and so it gets the longer end of 1.4;
 * the other two stop at 1.1.
 */
const identityCard = [
  card,
  box(-1.7, 0.62, 1.7, 1.05, 0.1, SIGNAL_BLUE),
  box(-1.5, -0.8, -0.4, 0.45, 0.05, LIGHT),
  moved(portrait, -0.95, -0.16),
  [0.25, -0.15, -0.55].map((y, i) => segment(-0.1, y, i ? 1.1 : 1.4, y, MAIN)),
]

/**
 * Each of the four dashes is 0.48 long and centred on its x, which leaves 0.22 between neighbours.
 */
const creditCard = [
  card,
  box(-1.7, 0.4, 1.7, 0.82, 0, DARK),
  box(-1.4, -0.35, -0.8, 0.1, 0.08, BRASS),
  [-1.1, -0.4, 0.3, 1].map((x) => segment(x - 0.24, -0.65, x + 0.24, -0.65, { stroke: '#FFFFFF' })),
]

/**
 * Centred on the origin, with its lower left corner at (-3.05, -1.3). The entry for cash turns
 * three copies about a point next to that corner, which fans them out; the last one lies on top.
 */
const bill = [
  rect(0, 0, 6.1, 2.6, 0.05),
  rect(0, 0, 5.5, 2, 0, DETAIL),
  circle(0, 0, 0.8, LIGHT),
  letters('$', 0, 0, 1.1, BLACK),
]

/**
 * The octagon and the light panels share the corners at 22.5 and 67.5 degrees. The first panel and
 * its copies at 90, 180 and 270 degrees cover every other one of the eight, and the ribs run along
 * the seams.
 */
const umbrella = [
  polygon(8, 20, 22.5),
  shape([[0, 0], polar(20, 22.5), polar(20, 67.5)], LIGHT),
  [1, 2, 3].map((i) => turned(shape([[0, 0], polar(20, 22.5), polar(20, 67.5)], LIGHT), i * 90)),
  around(8, turned(segment(0, 0, 20, 0), 22.5)),
  circle(0, 0, 1, DARK),
]

/** Under the arm; lies with its foot at the origin. */
const crutch = [
  rod('1,0 18,0', 1.1, STEEL),
  both(rod('16,0 25,2.4,6 47,2.8', 1, STEEL)),
  rod('33,-2.8 33,2.8', 1.5, DARK),
  slab(46, 49, 8.4, 1.4, DARK),
  slab(0, 2.4, 1.9, 0.6, DARK),
]

/**
 * Each crutch has its foot 10.4 from the axis and leans 7 degrees inwards, so the arm pad ends up
 * about 4.4 from it at its middle. The pad is 8.4 wide, and the two mirrored pads therefore just
 * fail to touch; a steeper angle would make them cross.
 */
export const personalEffects = folder(
  'Personal Effects',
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
  exhibit('Backpack', backpack, { paint: '#5C7FA3', line: 0.3 }),
  exhibit('Suitcase', suitcase, { paint: '#4E7C8A', line: 0.4 }),
  exhibit('Eyeglasses', eyeglasses, { paint: '#DCE9F2' }),
  exhibit('ID Card', identityCard, { paint: '#DCE9F2', line: 0.05 }),
  exhibit('Credit Card', creditCard, { paint: '#3F7FBF', line: 0.05 }),
  exhibit('Cash', [turned(bill, 24, -3, -1.3), turned(bill, 6, -3, -1.3), turned(bill, -12, -3, -1.3)], {
    paint: '#9CC29A',
    line: 0.08,
  }),
  exhibit('Wristwatch', wristwatch, { paint: '#8D6E63', line: 0.1 }),
  exhibit('Ring', ringed(goldRing), { line: 0.08 }),
  exhibit('Necklace', necklace, { paint: PALETTE.red, line: 0.06 }),
  exhibit('Headphones', headphones, { paint: '#607D8B' }),
  exhibit(
    'Walking Cane',
    [band('1,0 32,0 35.2,0,2 35.2,-4,2 32,-4,1 31.4,-3', 1.1), slab(0, 1.6, 1.5, 0.3, DARK)],
    { paint: '#A1795A', line: 0.2 },
  ),
  exhibit('Crutches', both(moved(turned(crutch, 7), 0, -10.4)), { line: 0.3 }),
  exhibit('Umbrella', umbrella, { paint: '#3F6FA8', line: 0.4 }),
)

/**
 * The hinge lies on y = 0, with the keyboard half below and the screen above. The white lines
 * divide the dark key field and come after it.
 */
const laptop = [
  box(-7, -9, 7, 0, 0.6),
  box(-6.2, -4.6, 6.2, -0.8, 0, DARK),
  [-1.8, -2.7, -3.6].map((y) => segment(-6.2, y, 6.2, y, { ...DETAIL, stroke: '#FFFFFF' })),
  box(-2.2, -8.2, 2.2, -5.4, 0.2, DETAIL),
  box(-7, 0, 7, 9, 0.6),
  box(-6.3, 0.8, 6.3, 8.4, 0, GLASS),
]

/**
 * The plug begins at 1.4 under the case, which reaches to 1.5 and is drawn later, so they join
 * without a gap.
 */
const usbStick = [
  slab(1.4, 2.3, 0.5, 0, STEEL),
  [-0.13, 0.13].map((y) => rect(1.95, y, 0.16, 0.12, 0, DARK)),
  slab(0, 1.5, 0.8, 0.14),
  slab(0.2, 0.9, 0.3, 0.1, LIGHT),
]

/**
 * The mount is drawn from the windscreen down to the body, each part over the one before. The
 * small light circle sits off the centre of the lens, as a reflection.
 */
const dashCamera = [
  shape('-2,1.5 2,1.5 1.7,2 -1.7,2', GLASS),
  oval(0, 1.45, 1.8, 0.5, DARK),
  box(-0.3, 0.7, 0.3, 1.3, 0, STEEL),
  box(-2, -1, 2, 0.8, 0.5),
  circle(-0.9, -0.1, 0.8, LIGHT),
  circle(-0.9, -0.1, 0.58, DARK),
  circle(-0.7, 0.1, 0.15, LIGHT),
  letters('REC', 0.95, -0.35, 0.5, WHITE, 1.3),
  circle(0.95, 0.3, 0.16, SIGNAL_RED),
]

/**
 * The shackle is made of two bands on y = 0.6: one stops at 1.2, the other at 0.55, and the 0.65
 * between them is the cut. Joining them into one band would close the lock.
 */
const padlock = [
  band('0.5,-0.6 2,-0.6,0.6 2,0.6,0.6 1.2,0.6', 0.34, STEEL),
  band('0.2,0.6 0.55,0.6', 0.34, STEEL),
  box(-1.5, -1, 0.4, 1, 0.15),
  circle(-0.5, 0, 0.2, DARK),
  box(-0.9, -0.08, -0.5, 0.08, 0, DARK),
]

/**
 * The flaps come first and meet the edges of the box. Each corner line joins a corner of the
 * opening, such as (6, 4), to the same corner of the bottom at (4, 2.3); the factors 1 and -1 give
 * all four.
 */
const carton = [
  shape('-6,4 -6.6,6 6.6,6 6,4'),
  shape('-6,-4 -6.6,-6 6.6,-6 6,-4'),
  shape('-6,4 -9,4.4 -9,-4.4 -6,-4'),
  shape('6,4 9,4.4 9,-4.4 6,-4'),
  rect(0, 0, 12, 8, 0, filled('#5D4632')),
  rect(0, 0, 8, 4.6, 0, filled('#8A6B4D')),
  [1, -1].map((x) => [1, -1].map((y) => segment(6 * x, 4 * y, 4 * x, 2.3 * y))),
]

/**
 * The creases go through an arrow function because `curve` takes a style as its second argument,
 * and `map` would otherwise hand it the index.
 */
const plasticBag = [
  shape('-10,-5,1 3,-6,1 9,-5.6,0.8 9.6,-3.6,0.8 4,-2.6,2 4,2.6,2 9.6,3.6,0.8 9,5.6,0.8 3,6,1 -10,5,1'),
  ['-9,3 -4,2 2,3.6', '-9,-2 -3,-1 1,-3.4', '-8,0.4 -5,0 -3,0.8'].map((crease) => curve(crease)),
]

/**
 * The turned-back corner uses (40, 12) and (22, 30), the same points at which the outline is cut
 * off, so its fold lies exactly on that edge. Move both together.
 */
const blanket = [
  blob('-40,-28,3 -20,-30 0,-28 20,-30 40,-28,3 39,0 40,12,0 22,30,0 0,28 -20,30 -40,28,3 -39,0'),
  shape('40,12 22,30 20,11,3', LIGHT),
  ['-30,-27 -26,-8 -31,8 -27,27', '-12,-27 -8,-10 -13,8 -8,26', '6,-27 10,-12 5,4', '24,-27 27,-14 23,0'].map(
    (fold) => curve(fold),
  ),
]

/**
 * The sides are drawn in between the corners: 8.2 at the middle of the long sides against 10 at
 * the corners, and 11 against 13 at the short ones. The creases run from near each corner towards
 * the dent.
 */
const pillow = [
  shape('-13,-10,1.4 0,-8.2,30 13,-10,1.4 11,0,30 13,10,1.4 0,8.2,30 -13,10,1.4 -11,0,30'),
  blob('-5,0 -3.4,4.4 3,4 5,0.4 3,-4 -3,-4.4', filled('#E3E8EC')),
  [1, -1].map((x) => [1, -1].map((y) => segment(11.6 * x, 8.8 * y, 8 * x, 6 * y))),
]

/**
 * The tubes come first: their left ends vanish under the two pads and their right ends, both at
 * (8, -5), under the dark box. The loose strip is likewise covered by its roll.
 */
const medical = [
  curve('-4,3 0,8 5,6 8,-5', MAIN),
  curve('-3,-4 2,-1 5,-5 8,-5', MAIN),
  moved(turned([rect(0, 0, 6, 4.4, 1.2), circle(0, 0, 1.2, STEEL)], 20), -5.6, 2.8),
  moved(turned([rect(0, 0, 6, 4.4, 1.2), circle(0, 0, 1.2, STEEL)], -14), -5.4, -3.4),
  box(6.6, -6, 9, -4, 0.3, DARK),
  shape('3,-1.4 8,-0.4 9,2.6 3.6,1.8', LIGHT),
  circle(3, 0.4, 1.9, LIGHT),
  circle(3, 0.4, 1.1, DETAIL),
  circle(3, 0.4, 0.4, DETAIL),
]

/**
 * Line widths go with the size of the drawing: the blanket is 80 across and takes 0.8, the laptop
 * is 14 across and takes 0.25.
 */
export const objects = folder(
  'Objects',
  { collection: 'ObjectsOther' },
  exhibit('Laptop', laptop, { paint: '#B8C1C7', line: 0.25 }),
  exhibit('USB Stick', usbStick, { paint: '#3F7FBF' }),
  exhibit('Dash Camera', dashCamera, { paint: '#546E7A' }),
  exhibit('Cut Padlock', padlock, { paint: PALETTE.brass }),
  exhibit('Cardboard Box', carton, { paint: '#C79A66', line: 0.25 }),
  exhibit('Plastic Bag', plasticBag, { paint: '#F2F5F7', line: 0.25 }),
  exhibit('Blanket', blanket, { paint: '#8FB3D1', line: 0.8 }),
  exhibit('Pillow', pillow, { line: 0.4 }),
  exhibit('Medical Debris', medical, { paint: '#9CC8E0', line: 0.25 }),
)

/**
 * The plate is on the +x side. Moved by -2.75 and mirrored, the cuffs turn their plates to each
 * other, with 0.5 between them for the chain.
 */
const cuff = [ring(1.75, 1.3), shape('1,-1 2.5,-0.9,0.2 2.5,0.9,0.2 1,1 1.3,0')]
/**
 * The links are 0.66 long but only 0.32 apart, so they overlap, and the outer two reach over the
 * plates of the cuffs.
 */
const handcuffs = [
  pair(moved(cuff, -2.75)),
  [-0.4, 0, 0.4].map((x) => merged(oval(x * 0.8, 0, 0.66, 0.5), oval(x * 0.8, 0, 0.3, 0.18))),
]

/**
 * The band starts at its free tail, passes the head at (4.3, -1.5), goes round and ends under the
 * head again. The teeth are moved to y = -1.3 to lie on the tail.
 */
const zipTie = [
  band('8,-1.2 3,-1.6 -0.2,-1.4,1.6 -0.2,2,1.7 4.4,2,1.7 4.4,-1.7', 0.5),
  rect(4.3, -1.5, 1.1, 1, 0.1),
  moved(ribs(5.4, 7.6, 8, 0.4), 0, -1.3),
]

/**
 * The strip leaves the roll at y = -2.5, the lowest point of the circle about (-1, 0), and is
 * drawn first so that the roll covers its start. Its right edge is torn.
 */
const ductTape = [
  shape('-0.6,-2.5 4,-2.5 4.6,-2.2 4.2,-1.8 4.7,-1.3 4.2,-1 -0.6,-1'),
  circle(-1, 0, 2.5),
  circle(-1, 0, 2.2, DETAIL),
  circle(-1, 0, 1.9, DETAIL),
  circle(-1, 0, 1.5, WOOD),
  circle(-1, 0, 1.3, LIGHT),
]

/** Twisted strands along a way; the corners are close to each other. */
const strands = (way: Corner[], width: number) => [
  band(way, width, MAIN),
  merged(
    way.slice(1, -1).flatMap(([x, y], i) => {
      // The slice leaves out both ends, so `i` counts from the second corner: `way[i]` is the one
      // before and `way[i + 2]` the one after. Their difference gives the direction of the way at
      // this corner. With fewer than three corners there are no strokes.
      const [dx, dy] = [way[i + 2][0] - way[i][0], way[i + 2][1] - way[i][1]]
      // Degrees, as `turned` expects them. `Math.atan2` also copes with a vertical way, where `dx`
      // is 0 and a slope could not be divided out.
      const angle = (Math.atan2(dy, dx) * 180) / Math.PI
      // The stroke slants across the full width, for a rope of 1.5 from (-0.525, -0.75) to (0.525,
      // 0.75), before it is turned with the way and moved to its corner.
      return moved(turned(segment(-width * 0.35, -width / 2, width * 0.35, width / 2), angle), x, y)
    }),
  ),
]

const coil = strands(
  times(104, (i): Corner => {
    // With 11.25 degrees a step there are 32 corners to a turn, and the 104 make a little over
    // three turns. Each turn comes in by 32 * 0.05 = 1.6, just more than the rope's width of 1.5,
    // so step and width depend on each other. The factor 0.8 flattens the coil.
    const [x, y] = polar(8.2 - i * 0.05, i * 11.25 - 70)
    return [x, y * 0.8]
  }),
  1.5,
)

/**
 * Rope and loop both end beneath the wrapping from 10.4 to 18: the rope starts at 17 and the loop
 * reaches to 11.5. The wrapping therefore has to come after them.
 */
const noose = [
  strands(
    times(12, (i): Corner => [17 + i * 1.8, 0]),
    1.1,
  ),
  merged(oval(5, 0, 13, 8), oval(5, 0, 10.8, 5.8)),
  slab(10.4, 18, 2.6, 0.6),
  ribs(11.6, 16.8, 5, 2.6),
]

/**
 * A folder of its own, though it names the same collection as the objects above.
 */
export const restraints = folder(
  'Restraints',
  { collection: 'ObjectsOther' },
  exhibit('Handcuffs', handcuffs, { paint: '#BFC5C9' }),
  exhibit('Zip Tie', zipTie, { paint: '#F2F5F7' }),
  exhibit('Duct Tape', ductTape, { paint: '#9AA5AB' }),
  exhibit('Rope', coil, { paint: '#D9B98C', line: 0.2 }),
  exhibit('Noose', noose, { paint: '#D9B98C', line: 0.25 }),
)
