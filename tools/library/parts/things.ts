/** Things that symbols of several folders show. */
import {
  blob,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  LIGHT,
  line,
  merged,
  oval,
  rect,
  STEEL,
  shape,
  slab,
  times,
  WHITE,
} from '../figures'
import { joined } from './joined'

/** Too small to be found on a plan without the ring that is chalked around it. */
export const ringed = (...thing: Drawing[]) => [circle(0, 0, 1.1), thing]

/** The profile of a sole, each so far from its heel. */
export const chevrons = (half: number, ...from: number[]) =>
  merged(
    from.map((x) =>
      shape(
        `${x},${half} ${x + 0.4},${half} ${x + 0.9},0 ${x + 0.4},${-half} ${x},${-half} ${x + 0.5},0`,
        WHITE,
      ),
    ),
  )

export const shoePrint = [
  blob('4.4,1.6,0.2 7.4,2.3 10,1.7 12.2,-0.2 11.8,-2.2 7.6,-2.5 6,-1.1 4.4,-1.1,0.2'),
  shape('0,1.5,1.5 3.4,1.5,0.2 3.4,-1.5,0.2 0,-1.5,1.5'),
  chevrons(1.1, 1, 2.1, 6.6, 7.7, 8.8, 9.9),
]

export const bootPrint = joined(
  shape('4.8,1,0.4 7.4,1.5,3 10.4,1.3,2 12,0,1.6 11.4,-1.3,1.4 9.6,-1.6,3 6.4,-1,3 4.8,-0.9,0.4'),
  [
    [4.6, 1.7, -1.5],
    [6.2, 2.1, -1.6],
    [7.8, 2.3, -2],
    [9.4, 2.1, -2.3],
    [11, 1.3, -1.9],
  ].map(([x, top, bottom]) => box(x, bottom, x + 1.1, top, 0.2)),
  box(10.8, -0.8, 12.5, 0.5, 0.5),
  box(0.3, -1, 3.6, 1, 0.5),
  [0.1, 1.5, 2.9].map((x) => box(x, -1.7, x + 0.9, 1.7, 0.2)),
)

export const cigaretteButt = [
  shape('0,0.25 0,-0.2 0.7,-0.25 0.7,0.22', filled('#E0964A')),
  shape('0.7,0.22 0.7,-0.25 1.2,-0.2,0.1 1.36,0.05 1.2,0.26,0.1'),
  blob('1.14,0.24 1.24,0.3 1.5,0.2 1.44,0 1.5,-0.1 1.3,-0.22 1.16,-0.18', DARK),
  times(6, (i) => circle(0.1 + i * 0.1, i % 2 ? 0.08 : -0.08, 0.02, DARK)),
]

/** Without its straps, which go over whoever lies on it. */
export const stretcher = [
  box(-4, -11, 74, 11, 3, STEEL),
  box(-2, -9, 72, 9, 2),
  box(56, -8, 71, 8, 3, DETAIL),
]

export const straps = [22, 47].map((x) => box(x - 2, -11, x + 2, 11, 0.5, DARK))

export const CUT_WOOD = filled('#E3C79E')
export const log = [
  slab(-60, 60, 20, 8),
  oval(-52, 0, 14, 20, CUT_WOOD),
  oval(-52, 0, 7, 10, DETAIL),
  line('-36,5 0,6 20,4'),
  line('-20,-4 24,-6 50,-4'),
]

export const coneFromAbove = [
  rect(0, 0, 15, 15, 2.5),
  circle(0, 0, 5.5),
  circle(0, 0, 3.6, LIGHT),
  circle(0, 0, 1.6, DETAIL),
]
