/** Cars, vans and pickups, from a few measures each. */
import {
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  flippedY,
  GLASS,
  HEAD_LAMP,
  line,
  merged,
  moved,
  pair,
  planks,
  rect,
  rod,
  STEEL,
  segment,
  shape,
  slab,
  TAIL_LAMP,
  turned,
} from '../../figures'
import { aboutX, aboutY, type Corner, SMOOTH } from '../../outline'
import { arch, axle, driveLine, plate, treads, tyres, type Vehicle, type Views, wheel } from './vehicle'

/**
 * The nose lies at x 0 and the tail at `length`. Seen from above, y 0 is the centre line, so
 * drawings use half the width and mirror it. The side view keeps the same x and measures y upwards
 * from the ground.
 */
export interface Car {
  kind: 'sedan' | 'wagon' | 'pickup' | 'open' | 'van'
  length: number
  /**
   * Of the body alone; the mirrors reach 7.5 further out on either side.
   */
  width: number
  /** From the nose to the front axle. */
  overhang: number
  /**
   * Added to the overhang to place the rear axle: 38 and 117 put it at 155.
   */
  wheelbase: number
  /**
   * The diameter of a wheel seen from the side. The height of the sill follows from it as 0.36 of
   * it less 2, so 28 gives 8.08.
   */
  tyre: number
  /** The foot of the windscreen, both ends of the roof, and the foot of the rear window. */
  cabin: readonly [number, number, number, number]
  /** Where the side windows are divided, and last where they end. */
  pillars: readonly number[]
  /** How far the front and the rear corners are rounded. */
  rounding: readonly [number, number]
  /** Of the roof and of the lower edge of the windows; only a car that has them is seen from all sides. */
  heights?: readonly [number, number]
  /** What stands on the roof, and what tells it from others in one view. */
  extras?: Partial<Record<'top' | 'side' | 'end' | 'front' | 'rear', Drawing>>
  /** What is seen where the roof is cut away. */
  inside?: Drawing
  /**
   * With 'driver' one front door stands open, with 'front' both do, and 'all' adds the rear pair,
   * which reads the second pillar and so needs one.
   */
  openDoors?: 'driver' | 'front' | 'all'
}

const axlesOf = ({ overhang, wheelbase }: Car) => [overhang, overhang + wheelbase]

/**
 * Half the body seen from above, from nose to tail, then mirrored about the centre line. The
 * points must keep rising in x, so the car has to be longer than 2.4 times the nose rounding plus
 * 2.6 times the tail rounding. With length 200 and roundings 20 and 15 the sides run straight from
 * 48 to 161.
 */
export function outline({ length, width, rounding: [nose, tail] }: Car) {
  const h = width / 2
  return blob(
    aboutX([
      [0, h * 0.42],
      [nose * 0.26, h - nose * 0.16],
      [nose * 1.25, h],
      [nose * 2.4, h],
      [length - tail * 2.6, h],
      [length - tail * 1.25, h],
      [length - tail * 0.2, h - tail * 0.16],
      [length, h * 0.5],
    ]),
  )
}

function lamps({ length, width, rounding: [nose, tail] }: Car) {
  const h = width / 2
  // One lamp shape serves both ends: `x` turns a depth measured from the end of the car into a
  // position, either the depth itself or the length less the depth. A rounding of 20 puts the
  // headlamp between 3.4 and 21, so a rounder corner gets a longer lamp that stays inside the
  // body's edge.
  const lamp = (size: number, reach: number, x: (depth: number) => number): Corner[] => [
    [x(size * 0.1 + 1.4), h - 19, 0.6],
    [x(size * 0.3 + 1.6), h - size * 0.2 - 1.8, SMOOTH],
    [x(size * 0.7 + reach), h - 2.6, 0.6],
    [x(size * 0.4 + 6), h - 12, SMOOTH],
    [x(size * 0.1 + 5), h - 19, 0.6],
  ]
  return both(
    shape(
      lamp(nose, 7, (depth) => depth),
      HEAD_LAMP,
    ),
    shape(
      lamp(tail, 4, (depth) => length - depth),
      TAIL_LAMP,
    ),
  )
}

/**
 * The foot lies 2 inside the body's edge, so a body drawn afterwards hides the joint.
 */
function mirrors(x: number, h: number) {
  return both(
    shape(`${x - 1},${h - 2} ${x + 1},${h + 7},2.5 ${x + 5.5},${h + 7.5},1 ${x + 4.5},${h - 2}`, DETAIL),
  )
}

/** A pane across the car: its edge on the body bulges away from its edge on the roof. */
export function screen(foot: number, footHalf: number, head: number, headHalf: number, bulge: number) {
  // The sign of `bulge` tells which way the pane faces. A windscreen with foot 58 and bulge 6.5
  // has its middle at 51.5 and its corner at 60.6; a rear window takes a negative bulge and curves
  // towards the tail. The edge on the roof bends by less than half as much.
  const half: Corner[] = [
    [foot - bulge, footHalf * 0.5, SMOOTH],
    [foot + bulge * 0.4, footHalf, 1.5],
    [head + bulge * 0.3, headHalf, 1.5],
    [head - bulge * 0.3, headHalf * 0.5, SMOOTH],
  ]
  return shape(aboutX(half), GLASS)
}

/** Panes between two heights, the first and the last one slanted. */
function panes(
  foot: number,
  head: number,
  pillars: readonly number[],
  slant: number,
  y1: number,
  y2: number,
) {
  // Each pane ends 1.5 short of a pillar and the next starts 1.5 past it, which leaves a post 3
  // wide. With foot 65 and pillars 114 and 157 the panes run from 65 to 112.5 and from 115.5 to
  // 157. A single pillar gives one pane slanted at both ends, and an empty list gives none.
  return pillars.map((pillar, i) => {
    const [isFirst, isLast] = [i === 0, i === pillars.length - 1]
    const [from, to] = [isFirst ? foot : pillars[i - 1] + 1.5, isLast ? pillar : pillar - 1.5]
    const corners: Corner[] = [
      [from, y1, 0.4],
      [to, y1, 0.4],
      [isLast ? to - slant : to, y2, isLast ? slant + 1 : 0.4],
      [isFirst ? head : from, y2, isFirst ? 14 : 0.4],
    ]
    return shape(corners, GLASS)
  })
}

/**
 * For a sedan the top of the last pane ends 3 ahead of the roof's rear edge, wherever the pillar
 * stands: 157 - 143 + 3 is 17, and 157 - 17 is 140. That case needs at least one pillar.
 */
function slantOf({ kind, cabin, pillars }: Car) {
  if (kind === 'sedan') return pillars.at(-1)! - cabin[2] + 3
  return kind === 'wagon' ? 6 : 2
}

/**
 * `x` is the middle of the cushion. The backrest and the headrest lie behind it, towards the tail,
 * and come later so that they cover its rear edge.
 */
export const seat = (x: number, y: number, width = 19) => [
  rect(x, y, 19, width, 4, STEEL),
  rect(x + 10, y, 7, width, 3, STEEL),
  rect(x + 12.5, y, 4.5, width * 0.5, 2, DARK),
]

export const steeringWheel = (x: number, y: number) => rect(x, y, 3, 15, 1.5, DARK)

/** From the foot of the windscreen to the rear of the cabin. */
function openCabin({ kind, width, cabin: [cowl, roofFront, roofRear, deck], inside }: Car) {
  const h = width / 2
  // A pickup's cabin stops short of the bed. In the others the floor runs to 2 past the middle
  // between the roof's end and the foot of the rear window: 143 and 170 give 158.5.
  const end = kind === 'pickup' ? deck - 3 : (roofRear + deck) / 2 + 2
  return [
    slab(roofFront - 16, end, width - 11, 9, DARK),
    inside,
    screen(cowl + 4, h - 5.5, cowl + 15, h - 7, 6.5),
  ]
}

/**
 * Half the roof's width sets how far the glass slopes inwards: a sedan 75 wide has 24.5. A
 * cut-away roof is settled first, then open cars, then vans, and what is left gets a rear window.
 */
function cabinFromAbove(car: Car): Drawing {
  const { kind, length, width, pillars } = car
  const [cowl, roofFront, roofRear, deck] = car.cabin
  const h = width / 2
  const roof = h - (kind === 'sedan' ? 13 : 11)
  // False for other kinds, which adds nothing to the drawing. It starts 6 behind the cabin, so a
  // pickup 232 long with its cabin ending at 153 has a bed from 159 to 225.
  const bed = kind === 'pickup' && [
    slab(deck + 6, length - 7, width - 15, 2, STEEL),
    planks(deck + 10, length - 11, 5, width - 44),
    both(rect(axlesOf(car)[1], h - 12, 32, 9, 3, DETAIL)),
    segment(deck + 3, -h, deck + 3, h),
  ]
  if (car.inside) return [openCabin(car), bed]
  const windscreen = screen(cowl + 4, h - 5.5, roofFront, roof, kind === 'van' ? 4 : 6.5)
  // Returns before the panes are made, so an open car may have no pillars.
  if (kind === 'open') {
    const seats = both(seat(roofRear - 19, h / 2 - 3.5))
    const cockpit = slab(roofFront - 4, roofRear, width - 12, 7, DETAIL)
    const lid = slab(deck, length - 12, width - 26, 6, DETAIL)
    return [cockpit, seats, steeringWheel(roofFront + 6, h / 2 - 3.5), windscreen, lid]
  }
  const sides = both(panes(cowl + 13, roofFront + 4, pillars, slantOf(car), h - 3.4, roof + 2.8))
  if (kind === 'van') return [windscreen, sides, planks(roofFront + 16, length - 14, 5, width - 36)]
  // Open cars and vans have returned by now, so these three kinds are the ones left to look up.
  const bulge = { sedan: -4.5, wagon: -2.5, pickup: -1 }[kind]
  // The bulge is added to the foot because `screen` takes it off again, so the middle of the lower
  // edge lies at `deck - 1` for each kind. With deck 170 and bulge -4.5 the foot is 164.5, the
  // middle 169 and the corner 162.7.
  const rearWindow = screen(deck + bulge - 1, h - (kind === 'wagon' ? 13 : 9), roofRear, roof - 1, bulge)
  return [windscreen, rearWindow, sides, bed]
}

/** On the left, between its hinges and where it would shut. */
function openDoor(from: number, to: number, h: number, mirror?: Drawing) {
  const length = to - from
  // Drawn shut, with the hinge at the origin and the outer face along y 0. It has to be turned
  // before it is moved, or it would swing about the nose of the car instead of its hinge.
  const door = [mirror, box(0, -7, length, 0, 2), box(9, -4.8, length - 4, -2, 0, GLASS)]
  return [box(from, h - 9, to, h - 1, 0, DARK), moved(turned(door, 54), from, h)]
}

function doorsOf(car: Car) {
  const { cabin, pillars, width, openDoors } = car
  const [hinge, h] = [cabin[0] + 9, width / 2]
  const front = openDoor(hinge, pillars[0], h, box(3, -1, 8, 8, 2, DETAIL))
  // The open door carries its own mirror, so the other side needs just one: the first of the pair,
  // flipped across the centre line.
  if (openDoors === 'driver') return [flippedY(mirrors(cabin[0] + 14, h)[0]), front]
  return both(
    front,
    openDoors === 'all' && openDoor(pillars[0] + 2, Math.min(pillars[1], axlesOf(car)[1]), h),
  )
}

function fromAbove(car: Car): Drawing {
  const { width, cabin, rounding } = car
  const h = width / 2
  const hood = curve(
    `${rounding[0] * 0.3 + 4},${h - 22} ${cabin[0] * 0.45},${h - 14} ${cabin[0] + 1},${h - 11}`,
  )
  const body = [outline(car), both(hood), cabinFromAbove(car), lamps(car)]
  // Closed cars get their mirrors under the body, which hides the feet. Open doors bring mirrors
  // along and must lie over the body, since they cover its edge.
  const sides = car.openDoors ? [body, doorsOf(car)] : [mirrors(cabin[0] + 14, h), body]
  return [tyres(axlesOf(car), width, car.tyre), sides, car.extras?.top]
}

/**
 * The corners from the roof's rear edge down to the tail, as x, y and rounding, to be joined into
 * the outline of the side.
 */
function rearProfile(
  { kind, length, cabin: [, , roofRear, deck] }: Car,
  height: number,
  belt: number,
): string {
  if (kind === 'sedan')
    return `${roofRear + 2},${height},70 ${deck + 2},${belt + 3},30 ${length - 2},${belt + 2},5`
  if (kind === 'pickup') return `${deck - 2},${height},8 ${deck + 2},${belt + 2} ${length - 1},${belt + 2},2`
  return `${roofRear + 6},${height},14 ${length - 2},${belt + 2},12`
}

function fromTheSide(car: Car, height: number, belt: number, sill: number): Drawing {
  const { kind, length, tyre, pillars } = car
  const [cowl, roofFront, , deck] = car.cabin
  const [front, rear] = axlesOf(car)
  const nose = belt - (kind === 'pickup' ? 3 : 7)
  // Runs up the nose, over the roof, down the tail and back along the sill. The arches therefore
  // come rear first; in the other order the outline would cross itself.
  const edge = [
    `3,${sill},3 0,${sill + 6},6 0,${nose - 8},10 3,${nose},9 ${cowl * 0.55},${belt},160`,
    `${cowl + 1},${belt + 2},16 ${roofFront + 1},${height},45 ${rearProfile(car, height, belt)}`,
    `${length},${belt - 12},10 ${length},${sill + 4},5`,
    ...[rear, front].flatMap((x) => arch(x, tyre, sill)).map((corner) => corner.join()),
  ]
  // The front edge of the front door, then the rear edges of both doors. With one pillar the last
  // two fall together, as on a two-door car. The rear edge may reach 14 past the front of the rear
  // tyre: with the axle at 155 and a tyre of 28, a pillar at 157 is held to 155.
  const doors = [cowl + 9, pillars[0], Math.min(pillars[1] ?? pillars[0], rear - tyre / 2 + 14)]
  const seam = (x: number) => {
    // A seam that would run into the rear wheel is led round it. With the axle at 155 and a tyre
    // of 28 the limit is 135: a seam at 155 bends forward above the tyre and drops at 135, while
    // one at 114 goes straight down.
    const low = Math.min(x, rear - tyre / 2 - 6)
    return line(
      low < x
        ? `${x},${belt} ${x - 2},${tyre + 5},12 ${low},${tyre},14 ${low},${sill + 3}`
        : `${x},${belt} ${x},${sill + 3}`,
    )
  }
  return [
    shape(edge.join(' ')),
    panes(cowl + 11, roofFront + 5, pillars, slantOf(car), belt + 1, height - 3.6),
    merged(doors.map(seam), segment(doors[0], sill + 3, Math.min(doors[2], rear - tyre / 2 - 6), sill + 3)),
    doors.slice(1).map((x) => rect(x - 8, belt - 4.5, 7, 1.8, 0.9, STEEL)),
    kind === 'pickup' && segment(deck + 2, sill, deck + 2, belt + 2),
    shape(
      `${cowl + 15},${belt + 0.5},1 ${cowl + 22},${belt + 0.5},1 ${cowl + 22},${belt + 6},2 ${cowl + 16},${belt + 5},3`,
      DETAIL,
    ),
    shape(`1.6,${nose - 7},1 4.4,${nose - 2},2 19,${nose - 0.5},1 13,${nose - 6},6`, HEAD_LAMP),
    shape(
      `${length - 1.8},${belt - 8},1 ${length - 2.8},${belt - 1.5},1 ${length - 15},${belt - 2},1 ${length - 9},${belt - 7.5},5`,
      TAIL_LAMP,
    ),
    [front, rear].map((x) => wheel(x, tyre, 0.68)),
    car.extras?.side,
  ]
}

/**
 * Here x runs across the car and y upwards. What front and rear share is drawn once, from half an
 * outline mirrored about the middle; `viewsOf` lays the lamps and plates over it.
 */
function fromAnEnd(car: Car, height: number, belt: number, sill: number): Drawing {
  const h = car.width / 2
  const roof = h - (car.kind === 'sedan' ? 13 : 10)
  return [
    treads(car.width - 2, car.tyre, 9),
    pair(box(h - 4, belt + 1, h + 7, belt + 6.5, 2, DETAIL)),
    shape(
      aboutY(
        `${h - 1},${sill},4 ${h},${sill + 8},20 ${h},${belt - 5},14 ${h - 3.5},${belt + 2},8 ${roof},${height},8`,
      ),
    ),
    shape(aboutY(`${h - 7},${belt + 3},2 ${roof - 2},${height - 3.4},3.5`), GLASS),
    segment(-h, sill + 11, h, sill + 11),
    car.extras?.end,
  ]
}

/**
 * The order is reversed from the view above: mirrors and body lie furthest away, and the tyres
 * come last because they are nearest. It needs no heights.
 */
export function fromBelow(car: Car): Drawing {
  const { length, width, tyre } = car
  const [front, rear] = axlesOf(car)
  const h = width / 2
  return [
    mirrors(car.cabin[0] + 14, h),
    outline(car),
    slab(front + tyre / 2 + 5, rear - tyre / 2 - 5, width - 12, 3, DETAIL),
    both(box(12, h - 20, length - 10, h - 16.5, 1, DETAIL)),
    box(rear - 36, 4, rear - 11, h - 13, 3, STEEL),
    axle(front, width),
    rod(
      `${front + 8},-10 ${front + 34},-10,8 ${front + 42},-7,8 ${rear - 24},-7,8 ${rear - 10},-14,8 ${length - 3},-14`,
      2.4,
      DARK,
    ),
    rect(rear + 23, -14, 20, 10, 4, STEEL),
    driveLine(front - 18, rear),
    axle(rear, width, true),
    tyres([front, rear], width - 4, tyre),
  ]
}

function viewsOf(car: Car, height: number, belt: number): Views {
  const h = car.width / 2
  const sill = car.tyre * 0.36 - 2
  const end = fromAnEnd(car, height, belt, sill)
  // Its lower edge lies 6 below `top`. At a belt of 38 a headlamp spans 26 to 32 and the tail lamp
  // of a hatch 29 to 35.
  const lamp = (top: number) =>
    `${h - 19},${top - 1.5},1 ${h - 2.5},${top},2 ${h - 2.5},${top - 6},2 ${h - 17},${top - 6},2`
  const front = [
    pair(
      shape(lamp(belt - 6), HEAD_LAMP),
      curve(`${h - 20},${belt - 6} ${h - 15},${belt - 1} ${h - 9},${belt + 2}`),
    ),
    shape(aboutY(`${h - 21},${belt - 7},2 ${h - 23},${sill + 13},2`), DARK),
    pair(circle(h - 9, sill + 5.5, 2, HEAD_LAMP)),
    plate(sill + 5.5),
  ]
  const hatch = [
    line(`${18 - h},${belt + 1} ${18 - h},${sill + 13},3 ${h - 18},${sill + 13},3 ${h - 18},${belt + 1}`),
    pair(shape(lamp(belt - 3), TAIL_LAMP)),
    plate(belt - 10),
  ]
  const tailgate = [
    box(9 - h, sill + 13, h - 9, belt + 2, 1.5, DETAIL),
    rect(0, belt - 4, 11, 3, 1, DARK),
    pair(box(h - 8, belt - 18, h - 2, belt - 4, 1.5, TAIL_LAMP)),
    plate(sill + 5.5),
  ]
  const rear = [car.kind === 'pickup' ? tailgate : hatch, rect(h - 14, sill + 2.5, 6, 3, 1.5, DARK)]
  return {
    side: fromTheSide(car, height, belt, sill),
    front: [end, front, car.extras?.front],
    rear: [end, rear, car.extras?.rear],
    bottom: fromBelow(car),
  }
}

/**
 * Draws the car from above in any case, and from the other sides only when it has heights. The
 * flat part of the roof is held 2 in from either end and 14 from either side, so a roof from 84 to
 * 143 on a car 75 wide becomes 86, 141 and 47. The hitch lies 6 behind the tail.
 */
export function car(measures: Car): Vehicle {
  const { kind, length, width, cabin, heights } = measures
  return {
    length,
    width,
    top: fromAbove(measures),
    roof: kind === 'open' ? undefined : [cabin[1] + 2, cabin[2] - 2, width - 28],
    hitch: length + 6,
    views: heights && viewsOf(measures, ...heights),
  }
}
