/** Furniture and fittings from above, with their back at +y. */
import { folder } from '../../catalog'
import {
  around,
  blob,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  GLASS,
  HEAD_LAMP,
  line,
  moved,
  oval,
  pair,
  rect,
  rod,
  STEEL,
  segment,
  shape,
  times,
  turned,
} from '../../figures'
import { aboutY } from '../../outline'
import { letters } from '../../parts/letters'
import { symbol } from '../../symbols'

/** The line of small things, also for a bed: a room is drawn at a larger scale than a road. */
const piece = (name: string, ...drawing: Drawing[]) => symbol(name, drawing, { line: 0.5, align: 'wall' })

/** Boxes side by side over a width. */
const row = (count: number, width: number, draw: (x: number, width: number) => Drawing) =>
  times(count, (i) => draw(((i + 0.5) / count - 0.5) * width, width / count))

function bed(width: number, length: number, pillows: number) {
  const [h, top] = [width / 2, length / 2]
  return [
    rect(0, 0, width, length, 2),
    box(-h, top - 2.5, h, top, 0.5, STEEL),
    row(pillows, width - 6, (x, room) => rect(x, top - 12, Math.min(26, room - 3), 14, 4, DETAIL)),
    box(-h, -top, h, top - 23, 2),
    box(-h, top - 31, h, top - 23, 1, DETAIL),
  ]
}

const sofa = (width: number, seats: number) => [
  box(-width / 2, -15, width / 2, 18, 3),
  row(seats, width - 14, (x, room) => [rect(x, -5, room, 26, 2.5), rect(x, 9.5, room, 7, 3, DETAIL)]),
  pair(box(width / 2 - 7, -17, width / 2, 13, 3)),
]

const chair = [shape(aboutY('9,-9,3 8,8,1')), blob('-9,6,0.6 0,9 9,6,0.6 9,8.4,0.6 0,11.6 -9,8.4,0.6')]
const chairAt = (x: number, y: number) => moved(chair, x, y)
const tap = (y: number) => [rod(`0,${y + 1} 0,${y - 5}`, 1.4, STEEL), pair(circle(3.6, y, 1.1, STEEL))]
const drain = (x: number, y: number) => circle(x, y, 1.1, DARK)
const appliance = (width: number, depth: number) => [
  rect(0, 0, width, depth, 1),
  box(-width / 2, depth / 2 - 4, width / 2, depth / 2, 1, STEEL),
]

export const furniture = folder(
  'Furniture',
  { collection: 'IndoorFurnishings' },
  folder(
    'Living/Bedroom',
    {},
    piece('Single Bed', bed(39, 75, 1)),
    piece('Double Bed', bed(54, 75, 2)),
    piece(
      'Nightstand',
      rect(0, -8, 6, 1.6, 0.6, DARK),
      rect(0, 0, 20, 16, 0.6),
      segment(-10, -5.6, 10, -5.6),
      moved([around(8, segment(4, 0, 5, 0)), circle(0, 0, 3.2, HEAD_LAMP), circle(0, 0, 0.7, DARK)], -4, 1.6),
      moved(turned([rect(0, 0, 5, 7, 0.3, GLASS), segment(-1.8, -3.5, -1.8, 3.5)], 12), 5.4, 1.4),
    ),
    piece(
      'Dresser',
      rect(0, 0, 60, 18, 0.6),
      row(3, 57, (x) =>
        [-4, 4].map((y) => [rect(x, y, 17.6, 6.6, 0.4, DETAIL), rect(x, y, 5, 1.2, 0.5, DARK)]),
      ),
    ),
    piece('Sofa', sofa(84, 3)),
    piece('Loveseat', sofa(60, 2)),
    piece('Armchair', sofa(36, 1)),
    piece('Coffee Table', rect(0, 0, 48, 24, 2), rect(0, 0, 42, 18, 1, GLASS)),
    piece('Television', rect(0, 0, 56, 16, 0.6), rect(0, 5.4, 49, 2.4, 0.5, DARK), letters('TV', 0, -2, 8)),
    piece(
      'Desk',
      turned(chairAt(0, 17), 180),
      rect(0, 0, 60, 30, 0.6),
      rect(0, 7, 22, 1.6, 0.4, DARK),
      rect(0, -5, 17, 6, 0.6, STEEL),
    ),
  ),
  folder(
    'Kitchen/Dining',
    {},
    piece('Table', rect(0, 0, 60, 36, 1.5), rect(0, 0, 56, 32, 0.6, DETAIL)),
    piece('Chair', chair),
    piece(
      'Table with Chairs',
      around(2, pair(chairAt(15, 19)), turned(chairAt(0, 37), 90)),
      rect(0, 0, 72, 36, 1.5),
    ),
    piece('Round Table with Chairs', around(4, chairAt(0, 24)), circle(0, 0, 22)),
    piece(
      'Stove',
      appliance(30, 26),
      pair([3.4, -7.2].map((y) => [circle(7.4, y, 4.4, DARK), circle(7.4, y, 1.8, STEEL)])),
    ),
    piece(
      'Refrigerator',
      box(-18, -12, 18, 15, 0.6),
      pair(box(0.2, -15, 18, -12, 1), box(1.6, -16.6, 3, -15, 0.4, DARK)),
      moved(around(3, segment(-6, 0, 6, 0)), 0, 1.5),
    ),
    piece(
      'Kitchen Sink',
      rect(0, 0, 33, 22, 1.5),
      pair(box(0.8, -9.4, 15, 6, 2.5, STEEL), drain(7.9, -1.6)),
      tap(8.4),
    ),
    piece(
      'Dishwasher',
      rect(0, 0, 24, 24, 0.6),
      box(-12, -12, 12, -9.6, 0.6, STEEL),
      box(-10, -7.8, 10, 10, 1.5, STEEL),
      row(7, 18, (x) => rect(x, 4, 1.1, 9.6, 0.5)),
      row(4, 18, (x) => circle(x, -4.4, 1.9)),
    ),
  ),
  folder(
    'Bathroom',
    {},
    piece(
      'Toilet',
      blob(aboutY('4.6,7,0 7.6,0 7,-10 3,-14')),
      oval(0, -4.6, 9.6, 13.6, GLASS),
      box(-10, 6, 10, 14, 1.6),
      circle(0, 10, 1, STEEL),
    ),
    piece(
      'Washbasin',
      shape(aboutY('11,9,1 11,-9,8')),
      oval(0, -1.4, 17, 11.6, GLASS),
      drain(0, -1.4),
      tap(6.6),
    ),
    piece(
      'Bathtub',
      rect(0, 0, 60, 30, 1),
      shape('-26,12,5 27,12,12 27,-12,12 -26,-12,5', GLASS),
      drain(-19, 0),
      turned(tap(27.6), 90),
    ),
    piece(
      'Shower',
      rect(0, 0, 36, 36, 0.6),
      rect(0, 0, 31, 31, 2, GLASS),
      around(2, line('-14.6,-14.6 0,0 14.6,-14.6')),
      circle(0, 0, 2, STEEL),
    ),
    piece(
      'Washing Machine',
      appliance(27, 27),
      circle(0, -2, 9, STEEL),
      circle(0, -2, 6.6, GLASS),
      circle(9, 11.5, 1.2, DARK),
    ),
  ),
)
