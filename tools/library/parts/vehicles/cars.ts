/*
 * Turns tables of measures into finished vehicles, seen from above and, where heights are given,
 * from four more sides. Tables are spread into variants, so a field a variant leaves out comes
 * from its base, and one set to undefined is switched off. Extras are laid over the standard
 * drawing, and several cover a standard plate or grille before adding their own. A finished
 * vehicle can be spread too, as the dually does, but its drawings no longer follow the measures.
 * The last two vehicles are drawn by hand, without `car`.
 */
import {
  blob,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  filled,
  flippedX,
  GLASS,
  HEAD_LAMP,
  line,
  merged,
  PAINT,
  pair,
  planks,
  rect,
  ribs,
  rod,
  STEEL,
  segment,
  shape,
  slab,
  TAIL_LAMP,
  WOOD,
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import { letters } from '../letters'
import { type Car, car, screen, seat, steeringWheel } from './car'
import { plate, type Vehicle } from './vehicle'

const roofRails = (from: number, to: number, y: number) => both(box(from, y - 1, to, y + 1, 1, DARK))
/**
 * From `x` to 17 behind it, and 15 to either side of the centre line.
 */
const sunRoof = (x: number) => slab(x, x + 17, 30, 3, GLASS)

/**
 * The base of several sedans below. Its heights go along with a spread, so a variant that should
 * be seen from above only has to clear them.
 */
export const LARGE: Car = {
  kind: 'sedan',
  length: 200,
  width: 75,
  overhang: 38,
  wheelbase: 117,
  tyre: 28,
  cabin: [54, 84, 143, 170],
  pillars: [114, 157],
  rounding: [20, 15],
  heights: [58, 38],
}

/**
 * Overhang, tyre and rounding stay those of the large sedan, which puts the axles at 38 and 149.
 * The heights are cleared because 58 and 38 belong to the larger body.
 */
export const MIDSIZE: Car = {
  ...LARGE,
  length: 192,
  width: 72,
  wheelbase: 111,
  cabin: [49, 80, 138, 166],
  pillars: [109, 153],
  heights: undefined,
}

/**
 * Has no heights, so a variant must bring its own to be seen from the side.
 */
export const FULL_SIZE: Car = {
  kind: 'wagon',
  length: 210,
  width: 81,
  overhang: 38,
  wheelbase: 121,
  tyre: 33,
  cabin: [54, 79, 194, 204],
  pillars: [114, 152, 195],
  rounding: [13, 8],
}

/**
 * The last pillar stands 1 ahead of the roof's end at 146. The bed is worked out from the last
 * cabin measure and the length, so it grows when a variant shortens the cabin.
 */
export const PICKUP: Car = {
  kind: 'pickup',
  length: 232,
  width: 80,
  overhang: 38,
  wheelbase: 145,
  tyre: 32,
  cabin: [54, 80, 146, 153],
  pillars: [113, 145],
  rounding: [12, 4],
}

export const MINIVAN: Car = {
  kind: 'wagon',
  length: 204,
  width: 79,
  overhang: 39,
  wheelbase: 120,
  tyre: 28,
  cabin: [37, 72, 186, 198],
  pillars: [104, 148, 188],
  rounding: [21, 11],
}

/**
 * One pillar means one pane on each side, beside the front seats; the rest of the side stays
 * closed.
 */
const VAN: Car = {
  kind: 'van',
  length: 224,
  width: 79,
  overhang: 39,
  wheelbase: 135,
  tyre: 30,
  cabin: [34, 58, 220, 222],
  pillars: [88],
  rounding: [13, 5],
}

/**
 * Kind and rounding come from the large sedan, while the measures that place wheels and windows
 * are replaced together, since they must fit one length.
 */
export const compact = car({
  ...LARGE,
  length: 180,
  width: 70,
  overhang: 36,
  wheelbase: 106,
  tyre: 25,
  cabin: [43, 75, 130, 157],
  pillars: [103, 144],
  heights: [56, 36],
})

/**
 * In front, the dark opening from 10.4 to 17 lies over the standard plate at 13.58, and a new
 * plate goes above it at 23.
 */
export const midsize = car({
  ...MIDSIZE,
  heights: [57, 37],
  extras: {
    top: sunRoof(87),
    side: box(70, 12, 132, 15, 1, DARK),
    front: [shape('-24,10.4 24,10.4 20,17,2 -20,17,2', DARK), plate(23)],
    rear: [box(-18, 30, 18, 33, 1, TAIL_LAMP), pair(rect(20, 10.5, 9, 3, 1.5, DARK))],
  },
})

export const largeSedan = car(LARGE)

/**
 * The patch of paint covers the standard grille, which runs from 31 down to 20, as far as 22, so
 * that a strip 2 high is left. The dark box then covers the plate at 12.5 and the new one sits on
 * it at 14.5.
 */
export const hatchback = car({
  kind: 'wagon',
  length: 168,
  width: 70,
  overhang: 34,
  wheelbase: 103,
  tyre: 25,
  cabin: [39, 69, 146, 161],
  pillars: [101, 143],
  rounding: [20, 12],
  heights: [58, 38],
  extras: {
    side: shape('140,56.4 159,55.6,1 159,58 140,59', DARK),
    front: [shape(aboutY('14,31 12,22,2'), PAINT), box(-22, 11, 22, 18, 3, DARK), plate(14.5)],
    rear: [
      shape(aboutY('24,57 26,53,1'), DARK),
      rod('0,42 14,45', 1.4, DARK),
      pair(shape('26,40 31,40,1 26.4,54 22.4,54,1', TAIL_LAMP)),
      box(-26, 11.6, 26, 17, 2, DARK),
    ],
  },
})

/**
 * Without heights, so it is drawn from above and from no other side.
 */
export const cityCar = car({
  kind: 'wagon',
  length: 141,
  width: 64,
  overhang: 28,
  wheelbase: 91,
  tyre: 23,
  cabin: [29, 54, 121, 134],
  pillars: [90, 119],
  rounding: [18, 12],
})

/**
 * Three pillars give three panes on each side, the last of them behind the rear doors.
 */
export const stationWagon = car({
  kind: 'wagon',
  length: 189,
  width: 72,
  overhang: 36,
  wheelbase: 112,
  tyre: 26,
  cabin: [51, 80, 168, 183],
  pillars: [109, 141, 171],
  rounding: [19, 11],
})

/**
 * A sedan with one pillar: its single side pane slants at both ends, by 140 - 126 + 3 = 17 at the
 * rear, and both rear door edges fall together at 140.
 */
export const sportsCar = car({
  kind: 'sedan',
  length: 184,
  width: 75,
  overhang: 37,
  wheelbase: 107,
  tyre: 27,
  cabin: [63, 92, 126, 162],
  pillars: [140],
  rounding: [25, 17],
  heights: [50, 32],
  extras: {
    top: [slab(169, 177, 56, 3, DETAIL), both(rect(36, 9, 16, 3.5, 1.7, DARK))],
    side: [shape('166,34 171,40 180,41,1 181,38,1 174,34', DARK), box(64, 8, 132, 11, 1, DARK)],
    front: [pair(shape('17,10 33,10,2 32,18,2 21,18', DARK)), shape(aboutY('13,10 11,18,2'), DARK)],
    rear: [
      pair(rod('22,33 22,38', 2, DARK)),
      box(-31, 37, 31, 40, 1, DARK),
      box(-27, 8, 27, 15, 2, DARK),
      pair(circle(15, 11.5, 2.6, STEEL), circle(9, 11.5, 2.6, STEEL)),
    ],
  },
})

/**
 * The empty list of pillars suits an open car seen from above. A side view reads the first pillar,
 * so heights could not be added without one.
 */
export const roadster = car({
  kind: 'open',
  length: 156,
  width: 68,
  overhang: 32,
  wheelbase: 91,
  tyre: 24,
  cabin: [53, 72, 115, 122],
  pillars: [],
  rounding: [23, 17],
})

/**
 * The four pillars make four panes on each side. The sunroof, from 232 to 249, must end before the
 * roof does at 268.
 */
export const limousine = car({
  ...LARGE,
  length: 335,
  width: 78,
  overhang: 43,
  wheelbase: 238,
  cabin: [62, 89, 268, 292],
  pillars: [120, 180, 240, 279],
  rounding: [15, 11],
  heights: undefined,
  extras: { top: sunRoof(232) },
})

/** The coffin is seen through the roof. */
export const hearse = car({
  kind: 'wagon',
  length: 246,
  width: 78,
  overhang: 40,
  wheelbase: 146,
  tyre: 28,
  cabin: [54, 84, 222, 239],
  pillars: [114, 168, 223],
  rounding: [18, 11],
  heights: [65, 40],
  extras: {
    top: [
      slab(118, 218, 44, 4, GLASS),
      shape(aboutX('126,8,1 144,14,1 212,8,1'), WOOD),
      shape(aboutX('131,6,1 145,10.6,1 207,5.6,1'), filled('#E0BE8E')),
      both(rod('150,13.4 168,11.4', 1.6, STEEL), rod('182,11.6 200,9.6', 1.6, STEEL)),
    ],
    side: [
      shape('119,41.5 221,41.5 213,61 119,61', DARK),
      rod('150,44 156,55,5 184,47,5 192,58', 2.2, STEEL),
    ],
  },
})

/**
 * The letters are set at -104 because the flip negates x, which brings them to 104, the middle of
 * the lamp. They end up mirrored in this drawing.
 */
export const taxi = car({
  ...LARGE,
  heights: undefined,
  extras: { top: [rect(104, 0, 32, 13, 3, HEAD_LAMP), flippedX(letters('TAXI', -104, 0, 7.5))] },
})

/**
 * The rails lie 22 from the centre line, inside the roof's edge at 25.5, and start behind the
 * windscreen's upper edge at 74.
 */
export const suv = car({
  kind: 'wagon',
  length: 182,
  width: 73,
  overhang: 37,
  wheelbase: 106,
  tyre: 29,
  cabin: [46, 74, 163, 176],
  pillars: [104, 137, 164],
  rounding: [17, 11],
  heights: [66, 43],
  extras: { top: roofRails(88, 156, 22) },
})

/**
 * The rails appear in three views that must agree: 25 from the centre line from above and from the
 * ends, and from 76, the roof's height, to 79 at the side. The sunroof ends at 103, just ahead of
 * rails and ribs. `end` serves both front and rear.
 */
export const fullSizeSuv = car({
  ...FULL_SIZE,
  heights: [76, 49],
  extras: {
    top: [roofRails(104, 188, 25), sunRoof(86), planks(112, 184, 4, 30)],
    side: [rod('100,76 104,79,1 184,79,1 188,76', 2, DARK), box(62, 10, 140, 14, 1, DARK)],
    end: pair(rect(25, 77.5, 2.4, 4, 1, DARK)),
    front: [
      merged([29, 34, 39].map((y) => box(-17, y, 17, y + 2, 0, STEEL))),
      box(-30, 9.9, 30, 12.4, 1, DARK),
    ],
    rear: [
      pair(shape('31,51 36.6,51,1 32.4,70 28,70,1', TAIL_LAMP)),
      rod('0,53 16,56', 1.6, DARK),
      box(-36, 10, 36, 18, 1, DARK),
    ],
  },
})

/**
 * The rear door ends at 148, past the limit of 139 set by the rear wheel, so its seam bends round
 * the tyre.
 */
export const minivan = car({ ...MINIVAN, heights: [69, 42] })

/**
 * The heights are added here and not in the shared table, which leaves the dually without side
 * views.
 */
export const pickup = car({ ...PICKUP, heights: [76, 50] })

/**
 * The cabin ends 30 earlier than on the other pickup while length and wheelbase shrink by 4 each.
 * The overhang behind the rear axle stays 49, and the bed grows from 66 to 92.
 */
export const singleCab = car({
  ...PICKUP,
  length: 228,
  wheelbase: 141,
  cabin: [54, 80, 116, 123],
  pillars: [115],
  heights: [76, 50],
  extras: {
    side: [box(0, 12, 14, 20, 1, STEEL), box(216, 12, 228, 20, 1, STEEL)],
    front: [
      box(-39, 11, 39, 21, 2, STEEL),
      merged([28, 34, 40].map((y) => box(-16, y, 16, y + 2.6, 0, STEEL))),
    ],
    rear: [box(-39, 10, 39, 20, 1, STEEL), box(-28, 28, 28, 42, 1, DARK), plate(15.5)],
  },
})

/**
 * The rear doors start 0.4 from the middle, which leaves a gap of 0.8 between them. They cover the
 * standard plate at 39, so another is drawn at 28.
 */
export const van = car({
  ...VAN,
  heights: [83, 49],
  extras: {
    side: [
      line('98,76 98,20 150,20 150,76 98,76'),
      box(150, 51, 214, 53, 0.5, DARK),
      rect(104, 46, 7, 2, 1, STEEL),
    ],
    front: merged([30, 36].map((y) => box(-16, y, 16, y + 2.4, 0, STEEL))),
    rear: [
      pair(
        shape('0.4,20 32,20 32,50 28,80,3 0.4,80', DETAIL),
        shape('4,54,2 28,54,2 25,75,3 4,75,2', GLASS),
        box(33, 34, 38, 54, 1.5, TAIL_LAMP),
      ),
      rect(4, 44, 2, 9, 1, DARK),
      plate(28),
    ],
  },
})

/**
 * Length and wheelbase both grow by 20, so the overhang at the rear stays 50. The longer list of
 * pillars is what puts windows along the whole side.
 */
export const passengerVan = car({
  ...VAN,
  length: 244,
  wheelbase: 155,
  cabin: [34, 58, 240, 242],
  pillars: [90, 138, 186, 232],
})

/** Twin tyres under fenders of their own. */
const dualRear = car({ ...PICKUP, length: 250, wheelbase: 160, cabin: [54, 80, 146, 153] })
/**
 * Fenders and tyres come first, so the body hides their inner edges. The fenders reach 48 from the
 * centre line, half of the width of 96, which replaces the 80 from the measures. The flat part of
 * the roof is still reckoned from 80, as the cabin is no wider.
 */
export const dually: Vehicle = {
  ...dualRear,
  width: 96,
  top: [both(rect(198, 42, 34, 14, 2, DARK), shape('172,36 176,48,6 220,48,6 224,36')), dualRear.top],
}

/**
 * The pillars that come with the midsize table are not used, since an open car returns before its
 * panes are made. `car` places one row of seats at 121 and the extras add the front row at 94.
 * Both lie 14.5 from the centre line: a quarter of the width less 3.5.
 */
export const convertible = car({
  ...MIDSIZE,
  length: 190,
  kind: 'open',
  cabin: [50, 70, 140, 158],
  extras: {
    top: [
      both(seat(94, 14.5)),
      slab(139, 157, 62, 6, DARK),
      ribs(144, 152, 3, 52, { stroke: '#FFFFFF', line: 'detail' }),
    ],
  },
})

/**
 * Built up from the ground: wheels, fenders, body, seats, then the cage over them. The bars along
 * the sides run from the windscreen to 146, and the cross bars behind each row of seats join them.
 * The spare wheel sits behind the body and ends at 164, within the length.
 */
export const offRoader: Vehicle = {
  length: 167,
  width: 74,
  top: [
    both([30, 126].map((x) => rect(x, 32, 32, 10, 3, DARK))),
    both(shape('8,18 8,37,3 50,37,4 58,24,4 58,18')),
    shape(aboutX('2,19,3 62,23')),
    planks(14, 52, 2, 26),
    both(rect(5, 13, 4, 7, 2, HEAD_LAMP), box(106, 28, 148, 37, 3)),
    slab(62, 150, 58, 4),
    slab(70, 146, 50, 3, DARK),
    both(seat(92, 12.5), seat(126, 12.5)),
    steeringWheel(77, 12.5),
    slab(62, 67, 54, 1, GLASS),
    both(rod('66,25 146,25', 4, STEEL)),
    [106, 145].map((x) => rod(`${x},-25 ${x},25`, 4.4, STEEL)),
    rect(158.5, 0, 11, 32, 4, DARK),
    slab(150, 154, 8, 0, STEEL),
    both(rect(150, 27, 3, 6, 1, TAIL_LAMP)),
  ],
}

/** Fenders stand beside its body, with a running board between them. */
export const antiqueCar: Vehicle = {
  length: 160,
  width: 66,
  top: [
    both(box(3, 10, 18, 13, 0, DARK)),
    slab(0, 5, 58, 2, STEEL),
    both(
      box(44, 22, 120, 31, 1, DARK),
      blob('10,20 12,33 30,33 52,31 56,22 30,18'),
      blob('106,20 112,33 130,33 146,31 148,22 128,18'),
    ),
    shape(aboutX('12,9,4 66,20 66,0')),
    segment(14, 0, 64, 0),
    both(circle(15, 14, 5, HEAD_LAMP)),
    shape(aboutX('64,20,3 76,23,8 132,23,12 150,13,8')),
    screen(68, 19, 76, 17, 1),
    slab(82, 128, 36, 6, DETAIL),
    slab(150, 160, 28, 4, DARK),
  ],
}
