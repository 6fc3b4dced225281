/** What furniture and fittings are made of. From above they have their back at +y. */
import type { Listing } from '../../catalog'
import {
  blob,
  box,
  boxOf,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  GLASS,
  merged,
  oval,
  pair,
  rect,
  rod,
  STEEL,
  shape,
  times,
} from '../../figures'
import { aboutY } from '../../outline'
import { exhibit, type Look, symbol } from '../../symbols'

/** Rooms are drawn at a larger scale than roads: what fits into one has the line of small things. */
function lineOf(drawing: Drawing): number | undefined {
  const { left, bottom, right, top } = boxOf(drawing)
  const size = Math.max(right - left, top - bottom)
  return size >= 48 && size < 150 ? 0.5 : undefined
}

/** Stands at a wall. */
export const piece = (name: string, drawing: Drawing, more: Look & Listing = {}) =>
  symbol(name, drawing, { line: 0.5, align: 'wall', ...more })
/** Stands anywhere. */
export const placed = (name: string, drawing: Drawing, more: Look & Listing = {}) =>
  symbol(name, drawing, { line: lineOf(drawing), ...more })
/** Can be carried off. */
export const portable = (name: string, drawing: Drawing, more: Look & Listing = {}) =>
  exhibit(name, drawing, { line: lineOf(drawing), ...more })

/** Boxes side by side over a width. */
export const row = (count: number, width: number, draw: (x: number, width: number) => Drawing) =>
  times(count, (i) => draw(((i + 0.5) / count - 0.5) * width, width / count))

export function bed(width: number, length: number, pillows: number) {
  const [h, top] = [width / 2, length / 2]
  return [
    rect(0, 0, width, length, 2),
    box(-h, top - 2.5, h, top, 0.5, STEEL),
    row(pillows, width - 6, (x, room) => rect(x, top - 12, Math.min(26, room - 3), 14, 4, DETAIL)),
    box(-h, -top, h, top - 23, 2),
    box(-h, top - 31, h, top - 23, 1, DETAIL),
  ]
}

export const sofa = (width: number, seats: number) => [
  box(-width / 2, -15, width / 2, 18, 3),
  row(seats, width - 14, (x, room) => [rect(x, -5, room, 26, 2.5), rect(x, 9.5, room, 7, 3, DETAIL)]),
  pair(box(width / 2 - 7, -17, width / 2, 13, 3)),
]

export const chair = [shape(aboutY('9,-9,3 8,8,1')), blob('-9,6,0.6 0,9 9,6,0.6 9,8.4,0.6 0,11.6 -9,8.4,0.6')]
export const tap = (y: number) => [rod(`0,${y + 1} 0,${y - 5}`, 1.4, STEEL), pair(circle(3.6, y, 1.1, STEEL))]
export const drain = (x: number, y: number) => circle(x, y, 1.1, DARK)
export const appliance = (width: number, depth: number) => [
  rect(0, 0, width, depth, 1),
  box(-width / 2, depth / 2 - 4, width / 2, depth / 2, 1, STEEL),
]
export const burners = pair([3.4, -7.2].map((y) => [circle(7.4, y, 4.4, DARK), circle(7.4, y, 1.8, STEEL)]))
export const toilet = [
  blob(aboutY('4.6,7,0 7.6,0 7,-10 3,-14')),
  oval(0, -4.6, 9.6, 13.6, GLASS),
  box(-10, 6, 10, 14, 1.6),
  circle(0, 10, 1, STEEL),
]
export const bathtub = [
  rect(0, 0, 60, 30, 1),
  shape('-26,12,5 27,12,12 27,-12,12 -26,-12,5', GLASS),
  drain(-19, 0),
]

export const stool = (x: number, y: number) => [circle(x, y, 7), circle(x, y, 5, DETAIL)]

/** A pad of keys whose first one is there. */
export const keys = (x: number, y: number, columns: number, rows: number, step: number) =>
  merged(
    times(columns, (i) =>
      times(rows, (j) => rect(x + i * step, y - j * step, step * 0.65, step * 0.65, 0, DARK)),
    ),
  )
