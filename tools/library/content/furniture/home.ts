/** What homes are furnished with, from above with its back at +y, or from where one knows it best. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BRASS,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  GLASS,
  HEAD_LAMP,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  planks,
  rect,
  ribs,
  rod,
  SIGNAL_BLUE,
  SIGNAL_RED,
  STEEL,
  segment,
  shape,
  spread,
  turned,
  WOOD,
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import { PALETTE } from '../../palette'
import { flames } from '../../parts/flames'
import { letters } from '../../parts/letters'
import { bear } from '../../parts/pictograms'
import {
  appliance,
  bathtub,
  bed,
  burners,
  chair,
  drain,
  piece,
  placed,
  portable,
  row,
  sofa,
  tap,
  toilet,
} from './pieces'

/** Books: where, how wide, which colour. */
const SPINES = [
  [-15.4, 2.6, PALETTE.brick],
  [-12.2, 3, '#333333'],
  [-9.4, 1.8, '#E0C060'],
  [-6.8, 2.6, '#4A6FA5'],
  [-3.4, 3.4, '#D9D9D9'],
  [-0.4, 1.8, '#333333'],
  [2.2, 2.6, PALETTE.brick],
  [5.2, 2.6, '#5B8C5A'],
  [8.4, 3, '#E0C060'],
  [11.2, 1.8, '#333333'],
  [14.2, 3.4, '#4A6FA5'],
] as const

/**
 * Only a stroke, as it goes to open curves, the three waves on the Dryer. The opening of the Wood
 * Stove has the same orange as a fill of its own, so change both to keep them alike.
 */
const HEAT = { stroke: '#FF8A3D' }

/**
 * One arm, repeated six times about the origin: a spoke out to size, and a barb whose corner is on
 * the spoke at 0.6 of it. For size 9 the corner is at 5.4 and the tips at 8.1, 2.7 to either side,
 * which is 8.5 from the middle. So nothing reaches beyond size, and the flake of the Chest Freezer
 * stays within its glass, 10.5 from middle to edge. Move it only when finished, since the arms are
 * set around the origin.
 */
const snowflake = (size: number) =>
  around(
    6,
    merged(
      segment(0, 0, size, 0, MAIN),
      line(`${size * 0.9},${size * 0.3} ${size * 0.6},0 ${size * 0.9},${-size * 0.3}`, MAIN),
    ),
  )

/**
 * The chair keeps its back at +y, so this alone serves the far side of a table. For another side,
 * turn the result about the origin, which carries the chair round and keeps its back outwards: at
 * 0, 17 and turned by 180, the Desk's chair stands at 0, -17. List chairs before the top, which
 * has to cover the front of their seats. At y = 19 a seat begins at 10, and a table edge at 18
 * hides 8 of it. In Table with Chairs, two mirrored chairs and one at the end, repeated by a half
 * turn, make six.
 */
const chairAt = (x: number, y: number) => moved(chair, x, y)

/** Of a piano, about the point. */
const keyboard = (width: number, y: number) => [
  rect(0, y, width, 7, 0, LIGHT),
  merged(spread(-width / 2, width / 2, 27, (x) => segment(x, y - 3.5, x, y + 3.5))),
  merged(
    spread(1 - width / 2, width / 2 - 3, 26, (x) => x)
      .filter((_, i) => ![2, 6].includes(i % 7))
      .map((x) => rect(x + 1, y + 1.4, 1.2, 4.2, 0, DARK)),
  ),
]

/**
 * A plain array of folders, handed as it is to the Furniture folder, whose collection they rely
 * on; entries with their own collection repeat IndoorFurnishings. An outer and an inner shape
 * merged make a ring, as in the Bunk Bed, where 80 by 36 around 75 by 31 leaves a frame 2.5 wide
 * with the bedding in view. The Sectional Sofa shifts its row by 4, so the seats end at 49, where
 * the arm begins. Grand Piano strings shorten to the right: the first ends at y = 26, the last at
 * -6.8. The shared bathtub has no tap, so Bathtub adds one beside the drain.
 */
export const home = [
  folder(
    'Living/Bedroom',
    {},
    piece('Single Bed', bed(39, 75, 1)),
    piece('Double Bed', bed(54, 75, 2)),
    piece('King Bed', [
      bed(76, 80, 2),
      row(2, 66, (x) => rect(x, 18, 25, 12, 4, STEEL)),
      box(-38, -34, 38, -18, 1.5, DARK),
    ]),
    piece('Nightstand', [
      rect(0, -8, 6, 1.6, 0.6, DARK),
      rect(0, 0, 20, 16, 0.6),
      segment(-10, -5.6, 10, -5.6),
      moved([around(8, segment(4, 0, 5, 0)), circle(0, 0, 3.2, HEAD_LAMP), circle(0, 0, 0.7, DARK)], -4, 1.6),
      moved(turned([rect(0, 0, 5, 7, 0.3, GLASS), segment(-1.8, -3.5, -1.8, 3.5)], 12), 5.4, 1.4),
    ]),
    piece('Dresser', [
      rect(0, 0, 60, 18, 0.6),
      row(3, 57, (x) =>
        [-4, 4].map((y) => [rect(x, y, 17.6, 6.6, 0.4, DETAIL), rect(x, y, 5, 1.2, 0.5, DARK)]),
      ),
    ]),
    piece('Sofa', sofa(84, 3)),
    piece('Loveseat', sofa(60, 2)),
    piece('Armchair', sofa(36, 1)),
    placed(
      'Recliner',
      turned(
        [
          rect(0, -25, 25, 15, 5),
          pair(box(5, -19, 7, -16, 0, DARK)),
          rect(0, 19, 26, 28, 7),
          rect(0, 25.5, 20, 9, 4, STEEL),
          rect(0, -4, 24, 26, 3),
          pair(box(11.5, -13, 18, 12, 3)),
        ],
        90,
      ),
    ),
    piece('Sectional Sofa', [
      shape('-56,43,5 56,43,5 56,7,3 -20,7 -20,-43,3 -56,-43,5'),
      row(3, 90, (x, room) => [rect(x + 4, 20, room, 24, 2.5), rect(x + 4, 35.5, room, 7, 3, DETAIL)]),
      [-5.5, -26.5].map((y) => [rect(-33, y, 24, 21, 2.5), rect(-48.5, y, 7, 21, 3, DETAIL)]),
      box(49, 5, 56, 40, 3),
      box(-54, -43, -18, -37, 3),
    ]),
    piece('Coffee Table', [rect(0, 0, 48, 24, 2), rect(0, 0, 42, 18, 1, GLASS)]),
    piece('Bookcase', [
      rect(0, 0, 36, 12, 0.4, WOOD),
      SPINES.map(([x, width, fill], i) => rect(x, -0.6 - (i % 3) * 0.5, width, 9, 0.2, filled(fill))),
    ]),
    piece('Television', [rect(0, 0, 56, 16, 0.6), rect(0, 5.4, 49, 2.4, 0.5, DARK), letters('TV', 0, -2, 8)]),
    piece('Desk', [
      turned(chairAt(0, 17), 180),
      rect(0, 0, 60, 30, 0.6),
      rect(0, 7, 22, 1.6, 0.4, DARK),
      rect(0, -5, 17, 6, 0.6, STEEL),
    ]),
    piece(
      'Piano',
      [
        rect(0, -23, 32, 13, 2, DARK),
        box(-29, 0, 29, 12, 0.6),
        box(-29, -12, 29, 0, 0.8),
        keyboard(52, -6),
        box(-9, 4, 9, 5, 0, LIGHT),
      ],
      { paint: '#7B5237' },
    ),
    placed(
      'Grand Piano',
      [
        rect(0, -45, 32, 14, 2, DARK),
        shape('-29,-36,1 29,-36,1 29,-12,10 20,4,16 14,22,12 4,34,14 -29,34,16'),
        shape('-25,-20,1 25,-20,1 25,-12,8 16,4,14 10,20,10 3,29.6,12 -25,29.6,12', BRASS),
        merged(spread(-21, 19, 9, (x) => segment(x, -19, x * 0.8 - 4, 26 - (x + 21) * 0.82))),
        keyboard(52, -29),
      ],
      { paint: '#4A4A4A' },
    ),
    placed('Mattress', [
      rect(0, 0, 75, 54, 5),
      rect(0, 0, 71, 50, 4, DETAIL),
      merged(line('-34,-22 10,22 32,0 10,-22 -34,22'), line('34,22 -10,-22 -32,0 -10,22 34,-22')),
      pair(both(circle(22, 10, 1.5, DARK)), circle(11, 0, 1.5, DARK)),
      both(circle(0, 11, 1.5, DARK)),
    ]),
    piece('Bunk Bed', [
      [-9, 9].map((x) => rod(`${x + 22},-14 ${x + 22},-24`, 2, DARK)),
      [-18, -22].map((y) => box(13, y - 1, 31, y + 1, 0, DARK)),
      rect(0, 0, 80, 36, 2),
      box(-35, -13, -19, 13, 4, STEEL),
      box(-14, -15, 37, 15, 2, DETAIL),
      merged(rect(0, 0, 80, 36, 2, DARK), rect(0, 0, 75, 31, 1)),
    ]),
    placed(
      'Area Rug',
      [
        pair(merged(spread(-28, 28, 15, (y) => segment(42, y, 48, y)))),
        rect(0, 0, 86, 60),
        rect(0, 0, 74, 48, 0, filled('#F0DDB8')),
        shape('-32,0 0,-20 32,0 0,20'),
        shape('-14,0 0,-9 14,0 0,9', DARK),
      ],
      { paint: PALETTE.brick },
    ),
  ),
  folder(
    'Nursery',
    {},
    piece('Crib', [
      rect(0, 0, 54, 30, 2.4, WOOD),
      rect(0, 0, 49, 25, 1, DARK),
      both(spread(-1, 1, 12, (t) => rod(`${t * 20},7 ${t * 23.4},12.5`, 1.3, WOOD))),
      pair(spread(-1, 1, 5, (t) => rod(`19,${t * 6.4} 24.5,${t * 10}`, 1.3, WOOD))),
      rect(0, 0, 41, 17, 1.5),
      box(-18.5, -6, -10, 6, 2.5, STEEL),
      box(-5, -8.5, 20.5, 8.5, 1, filled('#9CC3E6')),
      box(-5, -8.5, -1, 8.5, 0.6),
      moved(turned(bear(5), 90), 9),
    ]),
    placed(
      'Playpen',
      [
        rect(0, 0, 40, 28, 4),
        rect(0, 0, 31, 19, 1, STEEL),
        merged(segment(-15.5, 0, 15.5, 0), segment(0, -9.5, 0, 9.5)),
        bear(5.6),
        pair(both(circle(17, 11, 2.6, DARK))),
      ],
      { paint: '#9CC3E6' },
    ),
    portable(
      'Infant Car Seat',
      [
        blob(aboutX('13.5,5 7,8 -7,8.4 -13.5,6.6'), DARK),
        blob(aboutX('11.5,3.4 6,5.6 -6,6.6 -11.5,5')),
        blob(aboutX('-5.4,2 -6,5.4 -10.4,4.6 -11,2'), STEEL),
        both(rod('-5.6,2.8 1.6,0.6', 1.5, DARK)),
        rod('1.6,0 9,0', 1.5, DARK),
        circle(1.6, 0, 1.7, SIGNAL_RED),
        rod('-2,8.5 -2,-8.5', 1.8, STEEL),
      ],
      { collection: 'IndoorFurnishings|NHTSA|ObjectsOther' },
    ),
    portable(
      'Stroller',
      [
        pair(both(rect(11, 9.6, 8, 2.6, 1, DARK))),
        both(rod('-6,7 -19,7,2 -19,0', 1.4, DARK)),
        blob(aboutX('18,5 14,8 -4,8 -10,6'), STEEL),
        blob(aboutX('3,8,0 -7,9 -13,6')),
        merged([-2, -6, -9].map((x) => curve(`${x + 2},-8 ${x - 2},0 ${x + 2},8`))),
      ],
      { collection: 'IndoorFurnishings|VehiclePersonal|ObjectsOther' },
    ),
  ),
  folder(
    'Kitchen/Dining',
    {},
    piece('Table', [rect(0, 0, 60, 36, 1.5), rect(0, 0, 56, 32, 0.6, DETAIL)]),
    piece('Chair', chair),
    piece('Table with Chairs', [
      around(2, pair(chairAt(15, 19)), turned(chairAt(0, 37), 90)),
      rect(0, 0, 72, 36, 1.5),
    ]),
    piece('Round Table with Chairs', [around(4, chairAt(0, 24)), circle(0, 0, 22)]),
    piece('Stove', [appliance(30, 26), burners]),
    piece('Refrigerator', [
      box(-18, -12, 18, 15, 0.6),
      pair(box(0.2, -15, 18, -12, 1), box(1.6, -16.6, 3, -15, 0.4, DARK)),
      moved(around(3, segment(-6, 0, 6, 0)), 0, 1.5),
    ]),
    piece('Kitchen Sink', [
      rect(0, 0, 33, 22, 1.5),
      pair(box(0.8, -9.4, 15, 6, 2.5, STEEL), drain(7.9, -1.6)),
      tap(8.4),
    ]),
    piece('Dishwasher', [
      rect(0, 0, 24, 24, 0.6),
      box(-12, -12, 12, -9.6, 0.6, STEEL),
      box(-10, -7.8, 10, 10, 1.5, STEEL),
      row(7, 18, (x) => rect(x, 4, 1.1, 9.6, 0.5)),
      row(4, 18, (x) => circle(x, -4.4, 1.9)),
    ]),
    placed('Microwave', [
      rect(0, 0, 20, 12, 0.8),
      box(-9, -4.8, 4.4, 4.8, 0.8, DARK),
      rod('5.6,-4 5.6,4', 0.7, STEEL),
      box(6.8, 2.6, 9.4, 4.6, 0.2, filled('#5FD07A')),
      [7.1, 8.1, 9.1].map((x) => [1, -0.4, -1.8, -3.2].map((y) => rect(x, y, 0.7, 0.8, 0, DARK))),
    ]),
    piece('Chest Freezer', [
      pair(rect(15, 13.4, 5, 2, 0.4, DARK)),
      rect(0, -0.8, 46, 26.4, 2),
      rect(0, -1, 40, 21, 1.5, GLASS),
      moved(snowflake(9), 0, -1),
      rect(0, -13.2, 8, 1.6, 0.5, DARK),
    ]),
  ),
  folder(
    'Bathroom',
    {},
    piece('Toilet', toilet),
    piece('Washbasin', [
      shape(aboutY('11,9,1 11,-9,8')),
      oval(0, -1.4, 17, 11.6, GLASS),
      drain(0, -1.4),
      tap(6.6),
    ]),
    piece('Bathtub', [bathtub, turned(tap(27.6), 90)]),
    piece('Shower', [
      rect(0, 0, 36, 36, 0.6),
      rect(0, 0, 31, 31, 2, GLASS),
      around(2, line('-14.6,-14.6 0,0 14.6,-14.6')),
      circle(0, 0, 2, STEEL),
    ]),
    piece('Urinal', [
      rect(0, 6, 18, 2, 0.4, STEEL),
      shape(aboutY('6,5,1 6.4,-1,4 2.6,-7,3')),
      blob(aboutY('4.4,3 4.6,-1 1.6,-5.6'), GLASS),
      circle(0, -1.6, 1.2, DARK),
      rod('0,6.4 0,3.4', 1.6, STEEL),
    ]),
  ),
  folder(
    'Heating/Laundry',
    {},
    piece('Washing Machine', [
      appliance(27, 27),
      circle(0, -2, 9, STEEL),
      circle(0, -2, 6.6, GLASS),
      circle(9, 11.5, 1.2, DARK),
    ]),
    piece(
      'Dryer',
      [
        rod('-3,11 -3,15,3 11,15', 5, STEEL),
        merged([0, 2.4, 4.8, 7.2, 9.6].map((x) => segment(x, 12.5, x, 17.5))),
        appliance(29, 22),
        circle(0, -2.4, 7.8, DARK),
        [-3.4, 0, 3.4].map((x) =>
          curve(`${x - 0.8},-7.4 ${x + 1.6},-4.4 ${x - 1.6},-0.4 ${x + 0.8},2.6`, HEAT),
        ),
        circle(10.6, 9, 1.1, DARK),
      ],
      { collection: 'IndoorFurnishings|InvestigationStarters' },
    ),
    placed(
      'Water Heater',
      [
        circle(0, 0, 10),
        circle(0, 0, 7.6, STEEL),
        rod('-5,1 -5,9.6', 2, SIGNAL_RED),
        rod('5,1 5,9.6', 2, SIGNAL_BLUE),
        flames(0, -5.6, 8.4),
      ],
      { collection: 'IndoorFurnishings|InvestigationStarters|InspectionHomeInspection' },
    ),
    placed(
      'Furnace',
      [
        rect(0, 0, 28, 21, 1),
        rect(-6, 0, 13, 18, 0.5, STEEL),
        spread(-6, 6, 5, (y) => segment(-11, y, -1, y)),
        merged(circle(7.4, 6, 3, DARK), circle(7.4, 6, 1.8)),
        flames(7.4, -7.8, 10),
      ],
      {
        collection: 'IndoorFurnishings|InvestigationStarters|InspectionHomeInspection',
        backdrop: [
          box(-46, -6, -14, 6, 0, STEEL),
          spread(-38, -22, 3, (x) => segment(x, -6, x, 6)),
          arrow('-20,0 -42,0', 2.6, 7, SIGNAL_RED),
        ],
      },
    ),
    portable(
      'Space Heater',
      [
        rod('8,-4 11,-6,2 12,-2', 0.6, DARK),
        pair(box(4, -7, 8, -4.6, 0.4, DARK)),
        rect(0, 0.6, 18, 12, 1.4),
        rect(0, 0.6, 15.6, 9, 0.6, DARK),
        [2.8, -1.6].map((y) => rect(0, y, 14, 1.8, 0.9, filled('#FF5A1F'))),
        ribs(-6, 6, 7, 9),
      ],
      { collection: 'IndoorFurnishings|InvestigationStarters' },
    ),
    placed(
      'Wood Stove',
      [
        rect(0, 0, 48, 48),
        merged(planks(-24, 24, 4, 24), ribs(-12, 12, 3, 48)),
        rect(0, 2, 32, 25, 2, DARK),
        merged(circle(0, 6, 6, STEEL), circle(0, 6, 3.6)),
        box(-11, -14, 11, -8, 0.6, filled('#FF8A3D')),
      ],
      { paint: '#C08A5A', collection: 'IndoorFurnishings|InvestigationStarters|InspectionHomeInspection' },
    ),
  ),
]
