/** Drums, cylinders and tanks, most of them from above. */
import { folder } from '../../catalog'
import {
  around,
  band,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  line,
  MAIN,
  merged,
  moved,
  oval,
  polar,
  polygon,
  rect,
  rod,
  SIGNAL_RED,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import { ladder } from '../../parts/fittings'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { exhibit, symbol } from '../../symbols'

/**
 * A set of options for exhibit, not a colour or a style, shared by the three drum pieces so that
 * they match. The BLUE in placards.ts is a plain colour string, and the two can't be swapped.
 */
const BLUE = { paint: '#5B8FC7' }

/**
 * Drums on Pallet sets four of these at 11.9 from the middle each way. With a radius of 12 they
 * reach 23.9, just within the pallet's 24, and neighbours overlap by 0.2. A larger lid would hang
 * over the edge.
 */
const lid = [
  circle(0, 0, 12),
  circle(0, 0, 10.2),
  circle(6.4, 2.6, 2.2, DARK),
  circle(-7, -2, 1.2, DARK),
  polygon(4, 4.6, 0, 0, SIGNAL_RED),
  icon('temaki/gas', 0, 0, 5, WHITE),
]

/**
 * Thirteen treads, 8.5 degrees apart. Each is made on the x axis and turned about the tank's
 * centre, so it points outwards. Being 26 long at radius 163, it covers 150 to 176 and leaves a
 * dark edge on the 34 wide band, which must be drawn first.
 */
const steps = spread(194, 296, 13, (angle) => turned(rect(163, 0, 26, 11, 0, WHITE), angle))

/**
 * One unit is an inch: the 30 ft tank is 360 across, hence the radius of 180. aboutX and aboutY
 * take half an outline and complete it across that axis, so the cylinders stay symmetrical when a
 * point changes. On the large tank the stair band starts at 190 degrees, the angle to which the
 * ladder is turned, so the two must move together.
 */
export const containers = folder(
  'Drums/Tanks',
  { collection: 'MappingHazmat|InvestigationHazmatPlacards' },
  exhibit('Steel Drum 55 gal', lid, BLUE),
  exhibit(
    'Steel Drum, Lying',
    [
      blob('13,12,0 -14,12,0 -17.5,11 -19,0 -17.5,-11 -14,-12,0 13,-12,0'),
      [-7, 2].map((x) => curve(`${x},12 ${x - 4},9 ${x - 4},-9 ${x},-12`, MAIN)),
      oval(12.5, 0, 9, 24),
      oval(12.5, 0, 6.6, 20, DETAIL),
      oval(13, 4.6, 2, 4, DARK),
    ],
    BLUE,
  ),
  exhibit(
    'Drums on Pallet',
    [
      [-21, 0, 21].map((y) => rect(0, y, 48, 6, 0, WOOD)),
      [-20.5, -7, 7, 20.5].map((x) => rect(x, 0, 7, 48, 0, WOOD)),
      [-11.9, 11.9].map((x) => [-11.9, 11.9].map((y) => moved(lid, x, y))),
    ],
    BLUE,
  ),
  exhibit('IBC Tote', [
    rect(0, 0, 48, 40, 2, STEEL),
    rect(0, 0, 43, 35, 5),
    merged(spread(-16, 16, 5, (x) => rect(x, 0, 1.4, 40, 0, DARK))),
    merged(spread(-12, 12, 3, (y) => rect(0, y, 48, 1.4, 0, DARK))),
    circle(0, 0, 7.4, SIGNAL_RED),
    circle(0, 0, 4.6, DETAIL),
  ]),
  exhibit('Chemical Pail 5 gal', [
    rod('-5.6,0 -6,-7.6,6 6,-7.6,6 5.6,0', 0.4, DARK),
    rod('-1.6,-7.5 1.6,-7.5', 1.2, WHITE),
    around(16, rect(5.4, 0, 1.4, 1.3, 0.4)),
    circle(0, 0, 5.3),
    circle(0, 0, 4.5, DETAIL),
    icon('temaki/gas', 0, 0.2, 6.4),
  ]),
  exhibit(
    'Compressed Gas Cylinder',
    [
      slab(20, 26, 2.4, 0, STEEL),
      slab(25, 28, 6.4, 0.8, DARK),
      shape(aboutX('-28,4.5,1 14,4.5,5 21,1.8,1')),
      slab(17, 19, 6, 0, DETAIL),
      moved(polygon(4, 3.8, 0, 0, WHITE), -3),
      letters('2', -3, 0, 3),
    ],
    { paint: '#3FA35A', line: 0.5 },
  ),
  exhibit('Propane Cylinder 20 lb', [
    box(-4.4, 0, 4.4, 2.4, 0, STEEL),
    merged(shape('-4,13 -4.4,18,0.6 4.4,18,0.6 4,13'), box(-2.4, 14, 2.4, 16.6, 0.8)),
    box(-1, 13, 1, 16, 0, DARK),
    shape(aboutY('6,2,2.6 6,13.6,3.4')),
    line('-6,7.6 6,7.6'),
  ]),
  exhibit('Fuel Storage Tank 1000 gal', [
    [-40, 40].map((x) => rect(x, 0, 10, 58, 0, DARK)),
    slab(-65, 65, 48, 3),
    [-60, 60].map((x) => segment(x, -24, x, 24)),
    both(box(-60, 16, 60, 23, 0, STEEL)),
    circle(46, 0, 7, STEEL),
    circle(46, 0, 3, DARK),
    circle(-48, 0, 4, DARK),
    letters('FUEL', 0, 0, 17),
  ]),
  symbol('Bulk Storage Tank 30 ft', [
    circle(0, 0, 180),
    circle(0, 0, 162, STEEL),
    turned(around(8, segment(30, 0, 162, 0)), 22.5),
    circle(0, 0, 30, STEEL),
    band(
      spread(190, 300, 9, (angle) => polar(163, angle, 300)),
      34,
      DARK,
    ),
    steps,
    turned(moved(ladder(130, 30, 9), 85), 190),
  ]),
)
