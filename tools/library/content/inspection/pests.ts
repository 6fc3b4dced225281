/** Pests, what they leave, and what is set for them: marks of a plan, larger than life. */
import { folder } from '../../catalog'
import {
  BLACK,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  type Drawing,
  filled,
  flat,
  line,
  MAIN,
  moved,
  oval,
  pair,
  rect,
  rod,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { aboutY, readCorners } from '../../outline'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { at, ragged } from '../../parts/scatter'
import { exhibit } from '../../symbols'

/** Facing +x: its legs and feelers under the body. */
const insect = (name: string, paint: string, legs: string[], ...body: Drawing[]) =>
  exhibit(name, [both(legs.map((leg) => rod(leg, 1.2, DARK))), body], { paint, line: 0.5 })

/**
 * A half disc with its flat side on y 0, and five strokes fanning out from 2 to 7.6 units off the
 * origin. The angles mirror each other about 90, as 25 does 155 and 58 does 122. It has to be
 * drawn around the origin, because turned swings the strokes about that point. Wood Rot uses it
 * twice, at full size and at 0.7, and there scaling comes before moving: the small one ends up at
 * 0,-8, whereas scaling last would shrink that shift to -5.6 as well.
 */
const bracketFungus = [
  blob('-10,0,0 -8,8 0,11 8,8 10,0,0', filled('#F7F1E3')),
  [25, 58, 90, 122, 155].map((angle) => turned(segment(2, 0, 7.6, 0), angle)),
]

/**
 * An insect lists the legs of one side only, with y above 0, and both mirrors them. The stripes of
 * the bed bug take their half length from a second list by index, so the two lists must stay
 * equally long; the values keep inside the oval, as at x -18, where it is about 10.7 high to each
 * side and the stripe 8. The bands of the wasp nest are also given by their right end alone: 16,14
 * yields a curve from -16,14 to 16,14 that is pulled down by 4 in between.
 */
export const pests = folder(
  'Pests',
  { collection: 'InspectionPestControl' },
  insect(
    'Termites',
    '#EFD9A7',
    ['8,2 12,9,1 17,11', '4,2 4,10,1 1,12', '0,2 -5,9,1 -10,11', '16,2 20,5 24,6'],
    slab(-24, 6, 11, 5.5),
    [-18, -13, -8, -3, 2].map((x) => segment(x, -5, x, 5)),
    slab(2, 11, 8, 3),
    oval(14.4, 0, 9, 9.6, filled('#C98B3D')),
    both(circle(20, 4.8, 1, DARK), circle(23, 5.8, 1, DARK)),
  ),
  insect(
    'Carpenter Ants',
    '#2E2A28',
    ['6,2 10,8,1 15,11', '2,2 2,9,1 -1,12', '-1,2 -7,8,1 -12,11', '17,2 20,7,1 24,5'],
    oval(-14, 0, 20, 12),
    slab(-5, -1, 1.8, 0.6),
    oval(3, 0, 11, 6),
    oval(14, 0, 10, 9),
  ),
  insect(
    'Cockroach',
    '#8A4B23',
    ['6,3 10,10,1 14,11', '0,3 -2,11,1 -6,12', '-6,3 -12,10,1 -20,12', '12,1 18,6,4 24,11'],
    oval(-5, 0, 32, 15),
    segment(-21, 0, 5, 0),
    oval(7, 0, 9, 12, filled('#B9733C')),
    oval(12, 0, 5, 6, DARK),
  ),
  insect(
    'Bed Bug',
    '#A23B2A',
    ['12,4 17,11,1 22,13', '6,8 9,16,1 13,18', '0,9 -3,16,1 -7,18', '18,2 22,5 24,6'],
    oval(-4, 0, 40, 30),
    [-18, -12, -6, 0].map((x, i) => segment(x, -[8, 13, 14.6, 14.6][i], x, [8, 13, 14.6, 14.6][i], MAIN)),
    oval(13, 0, 8, 16),
    oval(18, 0, 6, 7),
  ),
  exhibit(
    'Termite Mud Tubes',
    [
      rect(0, 0, 48, 48),
      box(-24, -24, 24, -18, 0, filled('#8A6A4F')),
      [
        '-8,-20 -9,-4,8 -4,8,8 -8,24',
        '-8,-2 -16,8,6 -17,18',
        '9,-20 7,-8,8 11,2,8 9,14',
        '10,0 17,8,6 16,24',
      ].map((tube) => rod(tube, 3.4, filled('#9C6B3F'))),
    ],
    { paint: '#C4C4C4', line: 0.6 },
  ),
  exhibit(
    'Wood Rot',
    [
      shape('-24,-12 -24,12 8,12 12,8 16,10 18,4 23,5 21,-1 24,-5 18,-8 13,-12'),
      [-6, 0, 6].map((y) => segment(-24, y, 4, y)),
      blob(
        '2,12,0 6,4 2,-3 8,-7 5,-12,0 13,-12 18,-8 24,-5 21,-1 23,5 18,4 16,10 12,8 8,12',
        filled('#5E3F27'),
      ),
      ['8,8 13,3 12,-3 18,-5', '13,3 20,2', '12,-3 7,-8'].map((crack) => line(crack, { stroke: '#C99B62' })),
      moved(bracketFungus, -11, -1),
      moved(scaled(bracketFungus, 0.7), 0, -8),
    ],
    { paint: '#D9B382', line: 0.6 },
  ),
  exhibit(
    'Rodent Droppings',
    [
      at(
        '-19,8,20 -15,-8,80 -3,9,130 -2,-3,40 3,-10,170 7,2,100 17,-9,30 20,8,150 -22,0,110',
        slab(-3.6, 3.6, 3, 1.5),
      ),
      at('-10,2,-70 14,-1,-70 10,10,-70', icon('maki/veterinary', 0, 0, 7, flat('#8A8A8A'))),
    ],
    { paint: '#3A2E26', line: 0.3 },
  ),
  exhibit(
    'Rodent Entry Hole',
    [
      rect(0, 0, 48, 36),
      box(-24, -18, 24, -9, 0, WOOD),
      shape('-10,-18 -11,-8 -9,-3 -7,1 -3,3 0,6 3,4 7,2 9,-3 10,-8 11,-18', BLACK),
      at('-15,-16 14,-16,80 18,-15.6,200', shape(ragged(1.6, 5, 1), WOOD)),
    ],
    { paint: '#F1E6D0', line: 0.6 },
  ),
  exhibit(
    'Wasp Nest',
    [
      rect(0, 22, 8, 4, 0, DARK),
      blob(aboutY('0,22 16,20 23,4 14,-16 6,-24 0,-24')),
      readCorners('16,14 19.6,7 20,0 17,-7 12,-14').map(([x, y]) =>
        curve(`${-x},${y} -7,${y - 4} 7,${y - 4} ${x},${y}`, MAIN),
      ),
      circle(0, -19, 3.4, BLACK),
    ],
    { paint: '#B9B1A4', line: 0.8 },
  ),
  exhibit(
    'Rodent Bait Station',
    [
      rect(0, 0, 24, 20, 3),
      rect(0, 2, 17, 11, 1),
      pair(box(9, -8.4, 12, -3.4, 1.4, WHITE)),
      icon('maki/danger', 0, 2, 8, WHITE),
      circle(0, -7, 1.4, STEEL),
    ],
    { paint: '#2E2E2E' },
  ),
  exhibit(
    'Snap Trap',
    [
      rect(0, 0, 24, 12, 0.4),
      line('0,-4.6 10,-4.6,1 10,4.6,1 0,4.6', { line: undefined }),
      spread(-4, 4, 9, (y) => rect(0, y, 2, 0.9, 0.3, STEEL)),
      rect(-6, 0, 5, 4.6, 0.4, filled(PALETTE.ochre)),
      rod('-4,0 9,0', 0.6, STEEL),
    ],
    { paint: '#DDB47E' },
  ),
)
