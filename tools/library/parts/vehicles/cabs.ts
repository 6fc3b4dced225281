/** The fronts of trucks and buses from above, and the bodies that several of them carry. */
import {
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  GLASS,
  HEAD_LAMP,
  LIGHT,
  line,
  merged,
  planks,
  rect,
  ribs,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  TAIL_LAMP,
} from '../../figures'
import { aboutX } from '../../outline'
import { screen } from './car'
import { rails, tyres } from './vehicle'

/**
 * One measure for the wheels in plans and views, so that they agree; the vans pass 30 instead.
 */
export const TYRE = 41

/** Mirrors on arms, from a side at `h`. */
export const armMirrors = (x: number, h: number, reach = 11) =>
  both(
    box(x, h - 2, x + 1.6, h + reach - 4, 0, DARK),
    box(x - 1, h + reach - 7, x + 4, h + reach, 1.5, STEEL),
  )

/**
 * Lies within the body's edge and must be drawn after it. For 479.5 and 100 the lamps run from
 * 474.5 to 478.7, between 32 and 45 from the middle. A width under 36 would make the two sides
 * overlap.
 */
export const tailLamps = (end: number, width: number) =>
  both(box(end - 5, width / 2 - 18, end - 0.8, width / 2 - 5, 1, TAIL_LAMP))

/** A cab behind a hood between two fenders. */
export function hoodedCab(hood: number, end: number, axle: number) {
  // Half widths: the fenders stand out 5 beyond the cab.
  const [h, cab] = [48, 43]
  // Painted from the ground up: tyres, bumper, fenders, hood, then the cab. The hood runs on to
  // `hood` + 10 while the cab starts at `hood` - 2, so their seam is hidden. The tyres of the
  // front axle are included, and callers list only the others.
  return [
    tyres([axle], 92, TYRE, 12),
    slab(0, 9, 92, 4, STEEL),
    both(
      shape(`7,18 9,${h - 2},15 ${axle + 25},${h - 2},5 ${hood + 6},18`),
      shape(`10.5,${h - 20},1 12.5,${h - 8},6 21,${h - 5},1 17,${h - 19},3`, HEAD_LAMP),
    ),
    shape(aboutX(`3,22,6 ${hood + 10},${cab - 8}`)),
    slab(3, 7, 34, 1.5, DARK),
    segment(11, 0, hood - 4, 0),
    armMirrors(hood + 18, cab, 16),
    shape(aboutX(`${hood - 2},${cab * 0.5},s ${hood + 6},${cab},5 ${end},${cab},5`)),
    screen(hood + 6, cab - 4, hood + 20, cab - 8, 4.5),
    both(
      shape(
        `${hood + 14},${cab - 2.2} ${hood + 48},${cab - 2.2} ${hood + 48},${cab - 6} ${hood + 23},${cab - 6},6`,
        GLASS,
      ),
    ),
  ]
}

/** A flat front, for a cab over its engine or a bus. */
export const flatFront = (end: number, width: number, tail = 5) => [
  armMirrors(12, width / 2),
  flatNose(end, width, tail),
]

export function flatNose(end: number, width: number, tail = 5) {
  // At a width of 102 the nose starts 28 from the middle and widens to 51, with lamps between 27
  // and 41. The lamps' inner edge is `h` - 24, so the width must be over 48 to keep the two apart.
  const h = width / 2
  return [
    shape(aboutX(`0,${h * 0.55},s 2,${h},8 ${end},${h},${tail}`)),
    screen(7.5, h - 4.5, 24, h - 9, 3),
    both(shape(`1.6,${h - 24} 2.6,${h - 10},1 5,${h - 10} 4,${h - 24}`, HEAD_LAMP)),
  ]
}

export function cabOver(end: number, axle: number, width = 96) {
  const h = width / 2
  // The side windows stay between 26 and 54 whatever the length, so `end` has to lie beyond 54.
  return [tyres([axle], width, TYRE, 12), flatFront(end, width), both(box(26, h - 7, 54, h - 2.5, 1, GLASS))]
}

/**
 * Ends in square corners at `end`, where a wider body usually covers it.
 */
export const vanOutline = (end: number) => [
  armMirrors(52, 39, 17),
  blob(aboutX(`0,17 3.5,37.5 16,39.5 32,39.5 ${end},39.5,0`)),
]

/** The front of a van, ahead of a wider body. */
export function vanCab(end: number) {
  // The side windows end 3 before `end`, but at 90 at the latest: an `end` of 90 gives 87, one of
  // 120 gives 90. Their lower edge starts at 64, so an `end` of 67 or less would fold them over.
  return [
    tyres([36], 79, 30),
    vanOutline(end),
    both(shape('2.8,20,1 5.5,35,s 16,37,1 11,27,s 6.5,20,1', HEAD_LAMP), curve('8,17 20,25 37,28')),
    screen(40, 34, 60, 28.5, 5),
    both(shape(`49,36 ${Math.min(end - 3, 90)},36 ${Math.min(end - 3, 90)},31.3 64,31.3,14`, GLASS)),
  ]
}

export const chassis = (from: number, to: number) => [slab(from, to, 34, 0, STEEL), rails(from, to, 34)]

/**
 * The notch opens to the rear, 14 wide at `x` + 21, and narrows to 4 at `x` + 2.
 */
export const fifthWheel = (x: number) =>
  shape(aboutX(`${x - 19},17,17 ${x + 19},17,4 ${x + 21},7 ${x + 2},2,2`), DARK)

export const fuelTanks = (from: number, to: number) => both(box(from, 22, to, 46, 5, STEEL))

export function boxBody(from: number, to: number, width: number) {
  // Bays of about 60, and at least two: a body 300 long gets five, with ribs from 60 to 240. One
  // 100 long gets two of 50, and its ribs start and end at the same place in the middle.
  const bays = Math.max(2, Math.round((to - from) / 60))
  const step = (to - from) / bays
  return [
    shape(aboutX(`${from},${width / 2},5 ${to},${width / 2},1`)),
    slab(from + 4, to - 6, width - 8, 2, DETAIL),
    ribs(from + step, to - step, Math.max(2, bays - 1), width - 8, { line: 'hair' }),
    tailLamps(to, width),
  ]
}

export const flatBed = (from: number, to: number, width: number) => [
  slab(from, to, width, 1.5),
  planks(from + 6, to - 6, 9, width - 12),
  slab(from, from + 6, width, 1, DARK),
  tailLamps(to, width),
]

export function tank(from: number, to: number, width: number, hatches: number) {
  const h = width / 2
  // The hatches are spread about a point 2 ahead of the middle, which is also the middle of the
  // walkway below them. From 0 to 400 with four, their centres run from 56 to 340. `hatches` must
  // not be 0, as it divides the length.
  const step = (to - from) / hatches
  return [
    slab(to - 30, to, width - 4, 1, STEEL),
    tailLamps(to, width),
    shape(aboutX(`${from},${h * 0.5},s ${from + 7},${h},14 ${to - 14},${h},14 ${to - 7},${h * 0.5},s`)),
    both(segment(from + 10, h - 9, to - 17, h - 9)),
    slab(from + 18, to - 22, 28, 3, STEEL),
    spread(from + step / 2 + 6, to - step / 2 - 10, hatches, (x) => [
      circle(x, 0, 10, DETAIL),
      circle(x, 0, 3.5, DARK),
    ]),
  ]
}

/**
 * The first slab reaches 22 ahead of the body, over what is in front. The slanted lines lead from
 * the rim's front corners to those of the floor, which lies further in, so the front wall seems to
 * slope.
 */
export const dumpBody = (from: number, to: number, width: number) => [
  slab(from - 22, from + 4, width - 14, 3),
  slab(from, to, width, 2),
  slab(from + 6, to - 7, width - 12, 3, STEEL),
  slab(from + 20, to - 12, width - 34, 2, DETAIL),
  both(line(`${from + 7},${width / 2 - 7} ${from + 20},${width / 2 - 17}`)),
  tailLamps(to, width),
]

/** A hatch or a cooler on a roof. */
export const hatch = (x: number, size = 24) => [
  rect(x, 0, size, size, 3, STEEL),
  rect(x, 0, size - 7, size - 7, 1.5, DETAIL),
]
/**
 * The ribs cover only the part behind the centre: 13 of the usual 40.
 */
export const cooler = (x: number, length = 40, width = 28) => [
  rect(x, 0, length, width, 7, STEEL),
  ribs(x, x + length / 2 - 7, 4, width - 10),
]

/** Striped cloth rolled out to the right, from an edge of the roof. */
export function awning(from: number, to: number, edge: number, depth: number, stripe = TAIL_LAMP) {
  // The cloth is cut into 2 × `count` - 1 equal strips, so that it both starts and ends with a
  // coloured one. A length of 200 gives five bars and nine strips of 22.2, with bars at 0, 44.4
  // and so on to 177.8. It has to be at least 20 long, since less rounds to no bars and makes the
  // step negative.
  const count = Math.round((to - from) / 40)
  const step = (to - from) / (2 * count - 1)
  const bars = spread(from, to - step, count, (x) => box(x, edge - depth, x + step, edge, 0, stripe))
  return [box(from, edge - depth, to, edge, 1, LIGHT), merged(bars)]
}
