/*
 * Describes trucks as seen from above, as plain `Vehicle` records that `vehicle`, `train` and
 * `folded` can turn into library items. Each `top` is a list painted in order, so what lies
 * lowest, such as tyres and chassis, comes first and the cab and body cover it. `truck` assembles
 * the straight trucks with a hood, and some records spread its result to add side views from
 * truckViews.ts. Lengths and axle positions are repeated in those views and have to be changed
 * together.
 */
import {
  around,
  both,
  box,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  HEAD_LAMP,
  line,
  merged,
  moved,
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
import {
  armMirrors,
  boxBody,
  cabOver,
  chassis,
  dumpBody,
  fifthWheel,
  flatBed,
  fuelTanks,
  hoodedCab,
  TYRE,
  tailLamps,
  tank,
  vanCab,
} from './cabs'
import { screen } from './car'
import * as views from './truckViews'
import { twins, tyres, type Vehicle } from './vehicle'

export const boxVan: Vehicle = {
  length: 276,
  width: 96,
  top: [tyres([194], 96, 30), vanCab(104), boxBody(102, 276, 96)],
  roof: [110, 266, 84],
  views: views.boxVan,
}

/**
 * `hitch` and `fifthWheel` must get the same x, because `train` places a trailer's nose at hitch
 * minus its pin: a pin of 36 would put it at 240.
 */
export const tractor: Vehicle = {
  length: 330,
  width: 96,
  hitch: 276,
  top: [
    twins([256, 308], 96, TYRE),
    chassis(190, 330),
    both(box(325, 6, 330, 17, 0.5, TAIL_LAMP)),
    fifthWheel(276),
    fuelTanks(150, 222),
    hoodedCab(74, 204, 42),
    line('201,37 134,33,24 110,0,60 134,-33,24 201,-37'),
    both(circle(134, 45, 3.6, STEEL)),
  ],
  roof: [130, 200, 60],
  views: views.tractor,
}

/**
 * Without `views`, `aspectsOf` returns undefined, so this one is listed from above alone.
 */
export const cabOverTractor: Vehicle = {
  length: 236,
  width: 98,
  hitch: 180,
  top: [
    twins([202], 98, TYRE),
    chassis(80, 236),
    both(box(231, 6, 236, 17, 0.5, TAIL_LAMP)),
    fifthWheel(180),
    fuelTanks(100, 158),
    cabOver(90, 55, 98),
    line('87,39 38,34,14 32,0,90 38,-34,14 87,-39'),
  ],
  roof: [34, 86, 66],
}

/** A straight truck: a day cab, and a body over the rear axles. */
export function truck(length: number, rearAxles: number[], body: Drawing, roof?: Vehicle['roof']): Vehicle {
  // The chassis starts at 100, under the cab that ends at 112, so no gap shows between them, and
  // it stops 8 short of the rear.
  const below = [tyres(rearAxles, 96, TYRE, 12), chassis(100, length - 8)]
  // Without a roof argument the text goes on the cab, which suits bodies with no flat top. The
  // cab's 52, 112 and 40 are also what the side views pass to `hoodedSide`.
  return { length, width: 96, top: [below, hoodedCab(52, 112, 40), body], roof: roof ?? [76, 110, 66] }
}

export const boxTruck: Vehicle = {
  ...truck(410, [294], boxBody(118, 410, 96), [126, 400, 84]),
  views: views.boxTruck,
}
export const flatbedTruck = truck(336, [250], flatBed(118, 336, 96))
/** With a coupling: together with the drawbar trailer it has the 18.75 m that Europe allows. */
export const cabOverFlatbed: Vehicle = {
  length: 372,
  width: 100,
  hitch: 376,
  top: [tyres([286], 100, TYRE, 12), chassis(80, 110), cabOver(88, 55, 98), flatBed(96, 372, 100)],
}
export const tankerTruck = truck(348, [240, 292], tank(118, 348, 96, 3))
export const dumpTruck: Vehicle = {
  ...truck(312, [220, 272], dumpBody(122, 312, 96)),
  views: views.dumpTruck,
}

/**
 * The ribs are 19 wide and shifted by 38.5, so they fill 29 to 48: from the edge of the inner slab
 * to the edge of the body.
 */
export const towTruck = truck(
  276,
  [200],
  [
    slab(118, 252, 96, 4),
    slab(124, 248, 58, 2, STEEL),
    both(moved(ribs(160, 210, 2, 19), 0, 38.5)),
    tailLamps(252, 96),
    slab(250, 272, 7, 0, DARK),
    slab(270, 276, 74, 1.5, DARK),
    both(box(256, 33, 276, 37, 1, DARK)),
    slab(132, 152, 30, 3, DARK),
    shape(aboutX('142,8,2 258,5,3')),
    segment(148, 0, 252, 0),
    circle(256, 0, 4, STEEL),
    rect(100, 0, 10, 60, 3, HEAD_LAMP),
  ],
)

/**
 * The bands across the drum must end inside its outline. At 292 the taper from 46 to 22 has come
 * down to about 31.5, hence 31.
 */
export const mixerTruck = truck(
  372,
  [250, 304],
  [
    slab(226, 336, 96, 3, STEEL),
    tailLamps(336, 96),
    slab(120, 140, 60, 8, STEEL),
    shape(aboutX('334,9 372,6,2'), STEEL),
    shape(aboutX('144,26,8 184,46,20 240,46,30 326,22,3')),
    merged(segment(184, -45, 184, 45), segment(240, -45, 240, 45), segment(292, -31, 292, 31)),
    shape(aboutX('320,15,2 348,21,5'), DETAIL),
    slab(328, 343, 24, 3, DARK),
  ],
)

/**
 * Written out in full because `truck` would give it a hooded cab. The text goes on the cab, and
 * the rear part starts at 318 to overlap the body by 4.
 */
export const garbageTruck: Vehicle = {
  length: 396,
  width: 96,
  top: [
    tyres([250, 304], 96, TYRE, 12),
    chassis(60, 120),
    cabOver(76, 56),
    slab(88, 322, 96, 5),
    spread(124, 286, 4, (x) => rect(x, 0, 6, 94, 0, DETAIL)),
    shape(aboutX('318,48,2 396,48,12')),
    slab(356, 389, 76, 4, DARK),
    both(box(296, 36, 352, 41, 2, STEEL), box(386, 39, 393, 45, 1, TAIL_LAMP)),
  ],
  roof: [28, 72, 76],
}

/**
 * One outline covers cab and body, so the bumper and both pairs of tyres precede it and show just
 * at its edges.
 */
export const deliveryVan: Vehicle = {
  length: 288,
  width: 90,
  top: [
    tyres([34, 202], 90, 32),
    armMirrors(46, 45),
    slab(276, 288, 74, 2, STEEL),
    shape(aboutX('0,22,s 3,41,10 34,45,40 280,45,4')),
    both(shape('2.6,23,1 4.6,37,4 11,39,1 8,23,1', HEAD_LAMP), line('8,18 30,28')),
    screen(36, 41, 52, 38, 3),
    slab(84, 268, 62, 3, DETAIL),
    ribs(121, 231, 4, 62, { line: 'hair' }),
    tailLamps(280, 90),
  ],
  roof: [86, 266, 60],
  views: views.deliveryVan,
}

/**
 * Built about the origin, where the 20 bristles are turned 18° apart, and then moved into place.
 */
const brush = (x: number, y: number, radius: number) =>
  moved(
    [
      circle(0, 0, radius, STEEL),
      merged(around(20, segment(radius * 0.4, 0, radius, 0))),
      circle(0, 0, radius * 0.4, DARK),
    ],
    x,
    y,
  )

/**
 * The brushes come first, so cab and body hide their inner part. They reach 65 from the centre,
 * while `width` counts the body's 90 alone.
 */
export const sweeper: Vehicle = {
  length: 240,
  width: 90,
  top: [
    both(brush(92, 44, 21)),
    tyres([176], 90, 32),
    chassis(60, 110),
    cabOver(66, 44, 82),
    rect(44, 0, 8, 40, 3, HEAD_LAMP),
    slab(74, 108, 62, 4, STEEL),
    ribs(82, 100, 4, 44),
    slab(112, 240, 90, 12),
    slab(126, 206, 58, 6, DETAIL),
    circle(222, 0, 9, DARK),
    tailLamps(239, 84),
  ],
  roof: [128, 204, 56],
}
