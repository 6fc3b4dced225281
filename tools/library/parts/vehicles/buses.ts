/*
 * Describes buses and campers from above as plain data, with x from the front at 0 to the rear and
 * y to either side of the middle line. Each `top` is painted in order, so tyres come before the
 * body and windows, hatches and lamps after it. The first two numbers of a `roof` bound a stretch
 * of x that the hatches and coolers leave free, so moving one of these means checking it. Window
 * rows use the same spacing as the side views, and three of the vehicles take their other views
 * from there.
 */
import {
  both,
  box,
  circle,
  DARK,
  DETAIL,
  GLASS,
  HEAD_LAMP,
  planks,
  rect,
  ribs,
  STEEL,
  shape,
  slab,
  TAIL_LAMP,
} from '../../figures'
import { aboutX } from '../../outline'
import * as views from './busViews'
import { BUS_AXLES, windows } from './busViews'
import { cooler, flatFront, hatch, hoodedCab, TYRE, tailLamps, vanCab } from './cabs'
import { screen } from './car'
import { type Trailer, tyres, type Vehicle } from './vehicle'

/**
 * A strip 4.4 wide just inside each edge: at a width of 102 it lies between 44 and 48.4 from the
 * middle.
 */
export const sideWindows = (from: number, to: number, count: number, width: number) =>
  both(windows(from, to, count, width / 2 - 7, width / 2 - 2.6))

export const bus: Vehicle = {
  length: 480,
  width: 102,
  top: [
    tyres(BUS_AXLES, 102, TYRE, 12),
    flatFront(480, 102, 8),
    sideWindows(26, 454, 9, 102),
    [72, 262].map((x) => hatch(x)),
    cooler(350, 100, 66),
    slab(440, 468, 60, 3, DETAIL),
    ribs(446, 462, 4, 50),
    tailLamps(479.5, 100),
  ],
  roof: [90, 246, 80],
  views: views.bus,
}

/**
 * The axles at 88 and 308 are written again in the side view and must stay equal to it.
 */
export const metroBus: Vehicle = {
  length: 420,
  width: 102,
  top: [
    tyres([88, 308], 102, TYRE, 12),
    flatFront(420, 102, 8),
    sideWindows(26, 398, 8, 102),
    slab(44, 176, 74, 14, STEEL),
    planks(56, 164, 4, 48),
    hatch(298),
    slab(334, 406, 72, 7, STEEL),
    both([352, 386].map((x) => circle(x, 17, 12, DARK))),
    tailLamps(419.5, 100),
  ],
  roof: [182, 282, 80],
  views: views.metroBus,
}

/**
 * The steel joint runs from 384 to 424, under the body's last 4 and 4 past the hitch, so that no
 * gap shows there.
 */
export const articulatedFront: Vehicle = {
  length: 420,
  width: 102,
  hitch: 420,
  top: [
    tyres([104, 334], 102, TYRE, 12),
    slab(384, 424, 94, 0, STEEL),
    ribs(394, 406, 3, 94),
    flatFront(388, 102, 2),
    sideWindows(26, 382, 8, 102),
    cooler(110, 100, 66),
    hatch(320),
  ],
}

/**
 * The circle is centred on the pin and its radius of 47 is half the joint's width of 94, so it
 * looks the same however far the rear turns.
 */
export const articulatedRear: Trailer = {
  length: 347,
  width: 102,
  pin: 47,
  axle: 212,
  top: [
    tyres([212], 102, TYRE, 12),
    circle(47, 0, 47, STEEL),
    slab(47, 82, 94, 0, STEEL),
    ribs(55, 71, 3, 94),
    shape(aboutX('79,51,2 347,51,8')),
    sideWindows(85, 325, 5, 102),
    hatch(130),
    cooler(250, 100, 66),
    tailLamps(346.5, 100),
  ],
}

/**
 * Only the rear axle is listed, as the cab draws its own tyres at 38. The red arm at 108 is on one
 * side only, and reaches 18 past the body.
 */
export const schoolBus: Vehicle = {
  length: 456,
  width: 96,
  top: [
    tyres([314], 96, TYRE, 12),
    hoodedCab(50, 104, 38),
    slab(444, 456, 92, 3, DARK),
    slab(72, 451, 96, 9),
    sideWindows(92, 436, 12, 96),
    [78, 445].map((x) => both(circle(x, 33, 3.4, TAIL_LAMP), circle(x, 24, 3.4, HEAD_LAMP))),
    [150, 370].map((x) => hatch(x)),
    ribs(110, 410, 2, 80),
    box(108, 48, 110.5, 66, 1, TAIL_LAMP),
  ],
  roof: [168, 352, 76],
  views: views.schoolBus,
}

export const shuttleBus: Vehicle = {
  length: 264,
  width: 96,
  top: [
    tyres([194], 96, 30),
    vanCab(90),
    shape(aboutX('66,22,s 72,44,14 96,48,40 264,48,7')),
    sideWindows(100, 254, 4, 96),
    hatch(112, 22),
    cooler(230, 34, 54),
    tailLamps(263.6, 94),
  ],
  roof: [128, 210, 76],
}

/**
 * A flat front brings no tyres, so both axles are listed here, unlike in the vehicles with a van's
 * cab.
 */
export const motorhome: Vehicle = {
  length: 408,
  width: 101,
  top: [
    tyres([70, 290], 101, 38, 11),
    flatFront(408, 101, 9),
    box(100, -50.5, 310, -45, 2, STEEL),
    [96, 310].map((x) => cooler(x)),
    hatch(250, 16),
    rect(366, 16, 26, 20, 5, GLASS),
    circle(50, 20, 10, STEEL),
    tailLamps(407.5, 99),
  ],
  roof: [120, 238, 80],
}

export const camper: Vehicle = {
  length: 300,
  width: 98,
  top: [
    tyres([194], 98, 30),
    vanCab(90),
    shape(aboutX('52,24,s 56,44,12 96,45 96,49,2 300,49,5')),
    screen(61, 28, 69, 27, 2),
    box(130, -49, 270, -44, 2, STEEL),
    hatch(92, 16),
    cooler(214),
    hatch(270, 16),
    tailLamps(300, 98),
  ],
  roof: [106, 190, 78],
}
