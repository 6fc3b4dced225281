/** What is built into a house, from above. Doors and windows lie over a wall, and cut no opening. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  band,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  filled,
  GLASS,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polar,
  rect,
  rod,
  SIGNAL_YELLOW,
  STEEL,
  segment,
  shape,
  spread,
  times,
  turned,
  WOOD,
} from '../../figures'
import { PALETTE } from '../../palette'
import { ladder } from '../../parts/fittings'
import { flames } from '../../parts/flames'
import { icon } from '../../parts/icons'
import { wheelchairMark } from '../../parts/pictograms'
import { bathtub, burners, drain, piece, placed, tap, toilet } from './pieces'

/**
 * Draws stairs, parts of buildings and fitted kitchens and baths as folders of named symbols,
 * which index.ts puts under Furniture. An entry is a list of shapes in plain coordinates, where a
 * later shape lies over an earlier one, so order matters. What stands at a wall goes through
 * piece, what stands anywhere through placed. Toilet, tub and burners come from pieces.ts around
 * the origin, and are turned first and moved second, as a turn after the move would swing them out
 * of place. BOTH is the collection of these folders, and entries that name their own repeat it.
 */
const BOTH = 'IndoorFurnishings|Structures'
/**
 * One style for the Fireplace surround and the Chimney, so that both follow the palette together.
 */
const BRICK = filled(PALETTE.brick)

/** The way up. */
const way = (corners: string, width = 2.6) => arrow(corners, width, width * 4.4, BLACK)

/**
 * Treads of a flight that runs along x: count upright lines between from and to, merged into one
 * drawing. A flight along y can't use it, so the L-Shaped Stairs spread level lines of their own
 * for the second leg.
 */
const steps = (count: number, from: number, to: number, y1: number, y2: number) =>
  merged(spread(from, to, count, (x) => segment(x, y1, x, y2)))

/**
 * A dash takes 0.6 of a period and the gap 0.4. Dividing by count - 0.4 leaves out the gap after
 * the last dash, so the line ends with ink exactly at x2, y2. With 9 dashes over 54 the period is
 * 54 / 8.6 = 6.28 and a dash 3.77 long. A count of 1 gives one unbroken line.
 */
const dashes = (x1: number, y1: number, x2: number, y2: number, count: number) =>
  merged(
    times(count, (i) => {
      // The point at share t of the way, 0 being the start and 1 the end. It has to be a tuple,
      // hence as const, or TypeScript would refuse to spread it into the arguments of segment.
      const at = (t: number) => [x1 + (x2 - x1) * t, y1 + (y2 - y1) * t] as const
      return segment(...at(i / (count - 0.4)), ...at((i + 0.6) / (count - 0.4)), MAIN)
    }),
  )

/**
 * Treads leave the landings free: in the L they start at -24, where the 36 wide corner square
 * ends, and the arrow keeps to the middle of each leg, at -42 and 42. The spiral covers three
 * quarters of a circle, so ten treads are 27 degrees apart and the last, at 270, closes the
 * outline; the dark post comes last to cover their inner ends. The escalator's treads stop at 180,
 * short of the yellow plates from 184 to 216. The attic hatch has 9 and 5 dashes on its sides to
 * keep their lengths alike.
 */
export const stairs = folder(
  'Stairs',
  { collection: BOTH },
  piece('L-Shaped Stairs', [
    shape('-60,60 60,60 60,24 -24,24 -24,-60 -60,-60'),
    steps(8, -24, 50, 24, 60),
    merged(spread(-50, 24, 8, (y) => segment(-60, y, -24, y))),
    way('-42,-56 -42,42 54,42'),
  ]),
  piece('U-Shaped Stairs', [
    rect(0, 0, 132, 76),
    steps(8, -28, 56, -38, 38),
    box(-28, -2, 66, 2, 0, DARK),
    way('60,-20 -46,-20 -46,20 60,20'),
  ]),
  placed('Spiral Stairs', [
    shape('0,0 0,30 -30,30,30 -30,-30,30 30,-30,30 30,0'),
    times(10, (i) => turned(segment(0, 4, 0, 30), 27 * (i + 1))),
    way('17,5 17,-17,17 -17,-17,17 -17,17,17 -4,17', 1.8),
    circle(0, 0, 4, DARK),
  ]),
  piece(
    'Elevator',
    [
      merged(rect(0, 0, 100, 75, 0, DARK), rect(0, 3, 86, 69)),
      rect(0, 6, 74, 54),
      merged(segment(-37, -21, 37, 33, MAIN), segment(-37, 33, 37, -21, MAIN)),
      pair(box(1, -35, 30, -28, 0, STEEL)),
      rect(0, 6, 30, 36, 3),
      icon('maki/elevator', 0, 6, 32),
    ],
    { collection: `${BOTH}|InspectionBuilding` },
  ),
  placed('Escalator', [
    rect(0, 0, 456, 62, 14, DARK),
    rect(0, 0, 432, 38, 0, STEEL),
    steps(25, -180, 180, -19, 19),
    pair(box(184, -19, 216, 19, 0, SIGNAL_YELLOW)),
    arrow('-130,0 130,0', 8, 30, BLACK, 34),
  ]),
  placed('Wheelchair Ramp', [
    rect(0, 0, 240, 48),
    both(
      rod('-118,22 118,22', 2.4, DARK),
      spread(-114, 114, 6, (x) => circle(x, 22, 2, DARK)),
    ),
    moved(wheelchairMark(BLACK), -84, 0),
    way('-54,0 108,0', 6),
  ]),
  placed('Attic Ladder', [
    dashes(-27, 12.5, 27, 12.5, 9),
    dashes(-27, -12.5, 27, -12.5, 9),
    pair(dashes(27, -12.5, 27, 12.5, 5)),
    ladder(46, 16, 7, DARK),
  ]),
)

/**
 * Numbers here depend on each other. The Porch steps are 10 deep but only 8 apart, at -42, -34 and
 * -26, and narrow from 60 to 56 to 52; each covers 2 of the one before, and the deck from -18
 * covers 2 of the last. The Balcony's side posts start at -15 because the front row already has
 * the corner at -21. Closet hangers tilt by -4, 0 or 4 degrees, each about its own place on the
 * rod. The stall's toilet, turned by 90, has its back at -14 and, moved by -14, meets the wall's
 * inner face at -28.
 */
export const buildingParts = folder(
  'Building Parts',
  { collection: BOTH },
  piece(
    'Fireplace',
    [
      rect(0, -17, 72, 14, 0, STEEL),
      shape('-36,24 36,24 36,-10 20,-10 14,12 -14,12 -20,-10 -36,-10', BRICK),
      flames(0, -9, 18),
    ],
    { collection: `${BOTH}|InvestigationStarters|InspectionHomeInspection` },
  ),
  placed(
    'Chimney',
    [
      rect(0, 0, 40, 28, 0, BRICK),
      merged(
        rect(0, 0, 30, 18, 0, DETAIL),
        [-13, -4, 5, 14].flatMap((x) => [segment(x, 9, x, 14), segment(x - 1, -9, x - 1, -14)]),
        [-5, 3].flatMap((y) => [segment(-20, y, -15, y), segment(15, y + 2, 20, y + 2)]),
      ),
      pair(rect(7.5, 0, 11, 14, 0, STEEL), rect(7.5, 0, 7.6, 10, 0, BLACK)),
    ],
    { collection: `${BOTH}|InspectionHomeInspection|InvestigationRoofTypes` },
  ),
  placed('Column, Round', [rect(0, 0, 18, 18), circle(0, 0, 7.6, DARK)]),
  placed('Column, Square', [
    rect(0, 0, 16, 16, 0, DARK),
    merged([segment(-8, -8, 8, 8, { stroke: '#FFFFFF' }), segment(-8, 8, 8, -8, { stroke: '#FFFFFF' })]),
  ]),
  piece(
    'Porch',
    [
      [-42, -34, -26].map((y, i) => box(2 * i - 30, y, 30 - 2 * i, y + 10, 0, STEEL)),
      box(-72, -18, 72, 42),
      merged([-9, 0, 9, 18, 27].map((y) => segment(-72, y, 72, y))),
      pair(
        rod('69,39 69,-15 28,-15', 2.4, DARK),
        [39, 12, -15].map((y) => rect(69, y, 6, 6, 0, DARK)),
        rect(28, -15, 6, 6, 0, DARK),
      ),
    ],
    { paint: '#C49A6C' },
  ),
  piece(
    'Balcony',
    [
      rect(0, 0, 96, 48),
      line('-45,24 -45,-21 45,-21 45,24', MAIN),
      spread(-45, 45, 16, (x) => circle(x, -21, 1.9, DARK)),
      pair(spread(-15, 21, 7, (y) => circle(45, y, 1.9, DARK))),
    ],
    { backdrop: [box(-54, 24, 54, 31, 0, DARK), box(-16, 24, 16, 31, 0, GLASS), segment(0, 24, 0, 31)] },
  ),
  piece('Closet', [
    shape('-36,13 36,13 36,-9 33,-9 33,10 -33,10 -33,-9 -36,-9', DARK),
    rod('-33,1 33,1', 1.4, STEEL),
    [-28, -23, -19, -14, -7, -1, 4, 10, 17, 22, 28].map((x, i) =>
      turned(rect(x, 1, 2.6, 15, 1.3, i % 3 ? MAIN : STEEL), (i % 3) * 4 - 4, x, 1),
    ),
    pair(rod('34,-9 8,-12', 1.6, WOOD)),
  ]),
  piece(
    'Bifold Door',
    pair(
      rod('17,-5.7 22.7,5.7', 2.6, WOOD),
      rod('17,-5.7 11.3,5.7', 2.6, filled('#E6C9A0')),
      circle(17, -5.7, 1.2, DARK),
    ),
    {
      backdrop: [
        shape('-30,22 30,22 30,4 24,4 24,18 -24,18 -24,4 -30,4', DARK),
        pair(arrow('1,-1 9,-1', 1.6, 5, BLACK)),
      ],
    },
  ),
  piece('Bay Window', [
    band('-48,10 -30,-9 30,-9 48,10', 5, GLASS),
    line('-48,10 -30,-9 30,-9 48,10'),
    pair(circle(30, -9, 2.8, DARK), rect(45, 10, 6, 5, 0, DARK)),
  ]),
  placed('Roller Shutter', [
    box(-54, -48, 54, 36, 0, DARK),
    box(-50, -12, 50, 40),
    merged(spread(-6, 30, 7, (y) => segment(-50, y, 50, y, MAIN))),
    box(-50, -16, 50, -11, 0, SIGNAL_YELLOW),
    rect(0, -13.5, 12, 2, 0.6, DARK),
    pair(box(50, -48, 55, 36, 0, STEEL)),
    box(-57, 34, 57, 48, 2, STEEL),
  ]),
  placed('Revolving Door', [
    circle(0, 0, 40, GLASS),
    around(2, band([polar(40, 48), [59.8, 0, 40], polar(40, -48)], 4, DARK)),
    around(4, rod('0,0 25,25', 2.6, DARK)),
    around(2, arrow('8,30 28,28,14 30,12', 3, 10, BLACK)),
  ]),
  placed('Restroom Stall', [
    both(box(-30, 16, 30, 18, 0, DARK)),
    box(-30, -18, -28, 18, 0, DARK),
    moved(turned(toilet, 90), -14, 0),
    both(box(28, 12, 30, 18, 0, DARK)),
    rod('29,-12 10,-8', 1.6, WOOD),
  ]),
  piece('Jail Cell', [
    rect(0, 0, 108, 72),
    shape('-54,36 54,36 54,-36 50,-36 50,32 -50,32 -50,-36 -54,-36', DARK),
    box(-48, -29, -20, 31, 1),
    box(-45, 18, -23, 28, 3, STEEL),
    moved(toilet, 34, 17),
    segment(-50, -33, 50, -33, MAIN),
    box(-6, -36, 26, -30, 0, STEEL),
    spread(-46, 46, 15, (x) => circle(x, -33, 2.4, DARK)),
  ]),
)

/**
 * Bowl, drain and tap without a body, to be set into a top. The Double Vanity mirrors one at x =
 * 15: bowls 17 wide then lie from 6.5 to 23.5 on either side, within a top that ends at 30.
 */
const basin = (x: number, y: number) =>
  moved([oval(0, -1.4, 17, 11.6, GLASS), drain(0, -1.4), tap(6.6)], x, y)
/**
 * Centred on the origin, with the tap on the back rim: it runs from y = 10, just behind the edge
 * at 8.5, down to 4 over the bowl. Move it as a whole.
 */
const sink = [rect(0, 0, 28, 17, 3, STEEL), drain(0, 0), tap(9)]
/**
 * As deep as the worktops of both wall kitchens, 25, so that it lies flush in them. The three
 * lines cross in the middle and make a star of six arms.
 */
const fridge = [rect(0, 0, 30, 25, 1), box(-15, -12.5, 15, -9.5, 0.6, STEEL), around(3, segment(-6, 0, 6, 0))]

/**
 * The L-shaped worktop is 25 deep along both walls. Its burners are turned by 90 to have their
 * back at the left wall, and sit at x = -47.5, halfway between -60 and -35. The fridge at 45
 * reaches from 30 to 60, flush with the right end. In the Fitted Bathroom the tub of 60 by 30 is
 * turned to fill the whole depth of the room, from x = -48 to -18, and its drain comes to lie at
 * the front; the toilet's back then ends at 29, just inside the wall at 30.
 */
export const fitted = folder(
  'Fitted Kitchen/Bath',
  { collection: BOTH },
  piece('L-Shaped Kitchen', [
    shape('-60,48 60,48 60,23 -35,23 -35,-48 -60,-48', WOOD),
    moved(fridge, 45, 35.5),
    moved(sink, -6, 34.5),
    moved(turned(burners, 90), -47.5, -14),
  ]),
  piece('Straight Kitchen', [
    rect(0, 0, 120, 25, 0.6),
    moved(fridge, -45, 0),
    moved(sink, -8, -1),
    moved(burners, 40, 0),
  ]),
  placed(
    'Kitchen Island',
    [
      [-24, 0, 24].map((x) => [circle(x, -17.6, 7.4, STEEL), circle(x, -17.6, 4.6, DETAIL)]),
      rect(0, 8, 72, 33, 1.5),
      moved(sink, -18, 9),
      moved(burners, 18, 9),
    ],
    { paint: '#C49A6C' },
  ),
  piece('Fitted Bathroom', [
    rect(0, 0, 96, 60),
    moved(turned(bathtub, 90), -33, 0),
    moved(toilet, 2, 15),
    moved(basin(0, 0), 32, 20),
  ]),
  piece('Double Vanity', [rect(0, 0, 60, 22, 1), pair(basin(15, 0))]),
)
