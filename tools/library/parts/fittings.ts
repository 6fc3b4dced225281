/** What machines and pipes have in common, about the origin. */
import {
  around,
  blob,
  box,
  circle,
  DARK,
  type Drawing,
  filled,
  merged,
  STEEL,
  type Style,
  scaled,
  segment,
  slab,
  spread,
  turned,
} from '../figures'
import { ring } from './plates'

/** Behind a guard. */
export const fan = (radius: number, blades = 4): Drawing =>
  scaled(
    [
      circle(0, 0, 10, DARK),
      around(blades, blob('0,0 6.6,-2.6 9,1.4 3.6,3', STEEL)),
      merged([8, 5.4].map((r) => circle(0, 0, r, { fill: 'transparent', line: 'detail' }))),
      circle(0, 0, 1.8, STEEL),
    ],
    radius / 10,
  )

export const handwheel = (radius: number, style: Style = filled('#C8102E')) => [
  ring(radius, radius * 0.72, style),
  around(3, slab(-radius * 0.76, radius * 0.76, radius * 0.2, 0, style)),
  circle(0, 0, radius * 0.24, STEEL),
]

export const gauge = (radius: number, needle = 50): Drawing => [
  circle(0, 0, radius, filled('#FFFFFF')),
  turned(segment(0, 0, radius * 0.7, 0, {}), needle),
]

export const bell = (style: Style) => [
  blob('0,8 -4,7 -4.4,1 -7,-3,0.6 -7,-4,0 7,-4,0 7,-3,0.6 4.4,1 4,7', style),
  circle(0, -5.4, 1.6, style),
]

/** Between its rails, along the x axis. */
export const ladder = (length: number, width: number, rungs: number, style: Style = STEEL) => [
  spread(length / rungs / 2 - length / 2, length / 2 - length / rungs / 2, rungs, (x) =>
    box(x - width / 16, -width / 2, x + width / 16, width / 2, 0, style),
  ),
  [-1, 1].map((side) =>
    box(-length / 2, (side * width) / 2 - width / 16, length / 2, (side * width) / 2 + width / 16, 0, style),
  ),
]
