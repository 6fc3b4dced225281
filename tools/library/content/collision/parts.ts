/** What comes off a vehicle, and what is examined inside. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  band,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  GLASS,
  HEAD_LAMP,
  line,
  merged,
  moved,
  pair,
  polar,
  rect,
  ring,
  rod,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  TAIL_LAMP,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX, aboutY, readCorners } from '../../outline'
import { PALETTE } from '../../palette'
import { letters } from '../../parts/letters'
import { bear, carFromSide } from '../../parts/pictograms'
import { AMBER, twins } from '../../parts/vehicles/vehicle'
import { exhibit } from '../../symbols'

/**
 * The layers go from the largest disc to the hub, so each later one lies on top of those before
 * it. The broken-off wheel uses the same list and puts it last, which hides the inner ends of its
 * steel rods under the tire. A change here therefore shows in both pictures, and a smaller outer
 * radius than 13.5 would uncover more of those rods.
 */
const tire = [
  circle(0, 0, 13.5, DARK),
  circle(0, 0, 8.6),
  around(5, shape('3.4,1 7,2.6,1 7,-2.6,1 3.4,-1', DARK)),
  circle(0, 0, 1.6, DETAIL),
]

/** All from one car. */
const PAINTED = '#7FA8CC'

/** A web of cracks about the origin. */
const web = (radius: number) => [
  around(9, line([polar(0, 0), polar(radius * 0.5, 4), polar(radius, -3)])),
  [0.3, 0.62].map((size) => line(times(10, (i) => polar(radius * size * (i % 2 ? 1 : 0.86), i * 40)))),
]

/**
 * The bent rim as ten corners around the origin, between about 6 and 14 units away from it. The
 * bicycle wheel reads this one string three times: for the outer edge, for the inner edge at 0.87
 * of the size, and for a spoke to each corner at 0.8. The corner 13,2 thus gives an inner edge at
 * 11.31,1.74 and a spoke that ends at 10.4,1.6, just short of it. The corners must stay in order
 * around 0,0, because the scaling and the spokes both start there.
 */
const BUCKLED = '13,2 11,9 1,6 -7,11 -13,6 -13,-3 -10,-10 -1,-6 8,-11 13,-6'

/**
 * The light line for the two zigzags along the tread strip, at radii 47 and 42.6, between its
 * edges at 38 and 51. Each zigzag takes 18 angles from 56 to 124, which is a step of 4 degrees, so
 * the rounded quotient goes 14, 15, 16 and the radius switches between r and r + 1 at every point.
 * Another count or range needs the divisor changed with it, or the zigzag becomes irregular.
 */
const GROOVE = { stroke: '#D9D9D9' }
/** From one radius to the other and back, a torn end first. */
const treadEdge = (from: number, to: number, way: number) => [
  ...times(7, (i) => polar(from + ((to - from) * i) / 6, 90 - way * (36 + (i % 2 ? 3 : 0)))),
  ...times(17, (i) => polar(to + (i % 2 ? 0.9 : 0), 90 - way * (34 - i * 4))),
]

/**
 * Used for the band of the seat belt alone. The car battery has the same colour written out on its
 * own, so a change here does not reach it. The band is drawn first and ends at 0,0, where the
 * steel tongue and its dark slot cover the cut end.
 */
const WEBBING = filled('#5A6570')

/**
 * Later figures cover earlier ones. The tread strip joins two calls of treadEdge into one loop: a
 * torn end near 126 degrees from radius 51 in to 38, the inner edge across to 60 degrees, the
 * other torn end near 54 degrees out to 51, and the outer edge back to 120. Swapping the calls'
 * radii or directions would make the outline cross itself. On the battery the index picks the
 * terminal: 0 gives a bar alone, 1 adds the upright that makes a plus. The hitch's chain links sit
 * 5 units from 0.8,0.8, each turned 15 degrees further.
 */
export const parts = folder(
  'Vehicle Parts',
  { collection: 'VehicleParts', keywords: 'debris' },
  exhibit('Tire', tire, { keywords: 'wheel' }),
  exhibit(
    'Bumper',
    [shape(aboutY('18,8,s 34,6,9 35,-10,1 31,-10,1 29,0,5 16,2,s')), rect(0, 5, 12, 2.4, 0.5, STEEL)],
    { line: 1 },
  ),
  exhibit('Headlamp', [
    shape('-9,-3.6,2.4 -9,3.2,2.4 1,4.4,9 11,2.6,1 6,-3.6,2.4', GLASS),
    shape('4.6,3 9.4,2.3,0.5 5.6,-2.6,0.6 4.6,-2.6', filled(PALETTE.amber)),
    circle(-3.6, 0, 3.1, STEEL),
    circle(-3.6, 0, 2, HEAD_LAMP),
  ]),
  exhibit('License Plate', [rect(0, 0, 12, 6, 0.6), [-4, 4].map((x) => circle(x, 2.3, 0.25, DARK))], {
    text: { left: -5.5, right: 5.5, bottom: -2.6, top: 1.8 },
  }),
  exhibit(
    'Hubcap',
    [
      circle(0, 0, 8),
      around(9, shape('3.6,0.7,0.5 6.6,1.4,0.6 6.6,-1.4,0.6 3.6,-0.7,0.5', DARK)),
      circle(0, 0, 2.2, DETAIL),
    ],
    { paint: '#D9D9D9' },
  ),
  exhibit(
    'Side Mirror',
    [
      shape('-5.6,-3 -4.6,-2 -5.4,-1.2 -4.4,-0.4 -2,0 -2,-3', DARK),
      shape('-3.4,-2.6,1.4 -3.2,2.4,2.4 1,3.5,8 5,2.4,2 5,-2.4,2 1,-3.5,8'),
      shape('-2.2,-1.8,1 -2,1.6,1.6 1,2.4,7 4,1.6,1.2 4,-1.6,1.2 1,-2.4,7', GLASS),
      both(segment(-0.6, -1.4, 1.4, 1.4)),
    ],
    { paint: PAINTED },
  ),
  exhibit(
    'Taillight',
    [
      shape('-9,-4,1.6 -9,4,2 2,5,20 9,3.6,1 7.4,1.2 8.2,0.2 5.2,-1.4 5.6,-3 3.4,-4.6'),
      shape('-4,4.4 -8.2,3.6,1 -8.2,0.6 -4,0.6', AMBER),
      shape('-4,-0.6 -8.2,-0.6 -8.2,-3.4,1 -4,-3.8', WHITE),
      segment(-3, -4.4, -3, 4.5),
      [2.6, 0.4, -1.8].map((y) => segment(-2, y, 5, y)),
    ],
    { paint: PALETTE.red },
  ),
  exhibit(
    'Windshield',
    [
      shape(aboutY('20,16,s 24,14,4 29,-13,4 14,-16,s'), GLASS),
      moved(web(11), 9, 1),
      shape(aboutY('3,15 3,12.6'), DARK),
    ],
    { line: 0.8 },
  ),
  exhibit(
    'Car Door',
    [
      shape('-23,2 -4,22,5 21,22,3 23,0,20 21,-22,3 -20,-22,4 -23,-14'),
      shape('-17,3 -3,18.6,3 18,18.6,2 19,3', GLASS),
      rect(14, -3, 9, 2.6, 1.3, DARK),
      line('-21,-14 20,-14'),
      shape('-18,3,1 -9,3,1 -10,8,2 -17,7,2', DARK),
    ],
    { paint: PAINTED, line: 1 },
  ),
  exhibit(
    'Hood',
    [
      both(rod('-24,20 -31,22', 3, STEEL)),
      shape(aboutX('29,6,30 27,13,2 13,21,8 11,25,3 -25,27,4 -22,10,40')),
      both(curve('27,9 6,10 -23,17'), rod('-14,6 -14,9', 1.6, DARK)),
      rect(24, 0, 3, 7, 1.4, STEEL),
    ],
    { paint: PAINTED, line: 1 },
  ),
  exhibit(
    'Fender',
    [
      shape('-24,2 -20,11,9 14,12,30 24,6,6 24,-13 16,-13 15,-4,9 -1,5,12 -14,-4,9 -15,-13 -24,-13'),
      shape('-24,2 -19.6,8 -17,3 -24,-4', HEAD_LAMP),
      line('-14,8 14,9,20 24,4'),
    ],
    { paint: PAINTED, line: 0.8 },
  ),
  exhibit('Broken-Off Wheel', [
    rod('-4,0 12,8 27,6', 3, STEEL),
    rod('-4,0 14,-7 28,-4', 3, STEEL),
    rod('12,8 14,-7', 2.4, STEEL),
    tire,
  ]),
  exhibit(
    'Tread Strip',
    [
      [-3, 0, 3.6].map((y) => rod([polar(44 + y, 50), polar(46 + y, 42)], 0.5, DARK)),
      shape(treadEdge(51, 38, -1).concat(treadEdge(38, 51, 1))),
      [47, 42.6].map((r) =>
        curve(
          spread(56, 124, 18, (a) => polar(r + (Math.round(a / 4) % 2), a)),
          GROOVE,
        ),
      ),
    ],
    { paint: '#444444', line: 0.6 },
  ),
  exhibit(
    'Headlamp Bulb',
    [
      blob('0.5,0.5,0 -0.6,0.5 -1.5,0.36 -1.5,-0.36 -0.6,-0.5 0.5,-0.5,0', GLASS),
      line('0.5,0.3 -0.9,0.3 -0.8,0.16 -0.66,0.3 -0.5,0 -0.36,0.2'),
      box(0.4, -0.75, 0.7, 0.75, 0.06, STEEL),
      box(0.7, -0.5, 1.1, 0.5, 0.06, STEEL),
      [-0.3, 0.3].map((y) => box(1.1, y - 0.08, 1.5, y + 0.08, 0, DARK)),
    ],
    { line: 0.05 },
  ),
  exhibit('Axle with Wheels', [
    turned(twins([0], 96, 40), 90),
    slab(-25, 25, 5, 0, STEEL),
    circle(0, 0, 8, STEEL),
  ]),
  exhibit(
    'Trailer Hitch',
    [
      rod('-1.6,-3 -1.6,0', 1.4, STEEL),
      shape('-7,-4.4 -7,-2.4 1,-2.4,0.8 1,-4.4', DARK),
      circle(-1.6, 0.2, 1.9, STEEL),
      shape('-4.6,0.4 -4.4,3,2 -1.6,4.4,2.4 2,3.4,2 7,3.4 7,1 2.4,1,1 1,0 0.6,0.4,1 -1.6,3,2 -3.8,0.4,1'),
      times(7, (i) => turned(moved(ring(0.75, 0.35, DARK), 5.8, 0.8), -i * 15, 0.8, 0.8)),
    ],
    { paint: PALETTE.red },
  ),
  exhibit(
    'Engine',
    [
      box(-9, -11, 13, 4, 1, STEEL),
      box(-8, 4, 12, 9, 2),
      spread(-5, 9, 4, (x) => [
        circle(x, 6.5, 1.1, DARK),
        rod(`${x},2 ${x},-3,2 ${x + 3},-6`, 2.4, filled('#A0705A')),
      ]),
      rod('-5,-7 13.8,-7', 3, filled('#A0705A')),
      rod('-11.4,-7 -11.4,7', 4, DARK),
      [-7, 0, 7].map((y) => rect(-11.4, y, 3, 4.6, 0.6, STEEL)),
    ],
    { paint: PALETTE.red },
  ),
  exhibit(
    'Car Battery',
    [
      rect(0, 0, 10, 7, 0.4),
      rect(0, -1.2, 9, 3.6, 0.2, filled('#5A6570')),
      [-3.4, 3.4].map((x, i) => [
        circle(x, 2, 0.95, i ? TAIL_LAMP : STEEL),
        merged(rect(x, -1.2, 2, 0.6, 0, WHITE), i > 0 && rect(x, -1.2, 0.6, 2, 0, WHITE)),
      ]),
    ],
    { paint: '#333333' },
  ),
  exhibit('Bent Bicycle Wheel', [
    merged(blob(BUCKLED, DARK), scaled(blob(BUCKLED), 0.87)),
    readCorners(BUCKLED).map(([x, y]) => segment(0, 0, x * 0.8, y * 0.8)),
    circle(0, 0, 1.5, STEEL),
  ]),
  exhibit(
    'Wheel Chock',
    [
      shape('-5,-4,0.6 -3.6,4,0.8 -1.8,4,0.6 0,-1,7 5,-3,0.4 5,-4,0.3'),
      [-2.6, -0.8, 1, 2.8].map((x, i) => segment(x, -3.6, x, [3.4, -0.2, -1.8, -2.6][i])),
    ],
    { paint: PALETTE.litYellow },
  ),
)

/**
 * A folder of its own, so the debris keyword of the vehicle parts is not set here. The airbag's 20
 * corners switch between radii 9.8 and 11.4 for a scalloped edge; an even count keeps that going
 * across the seam, and 11.4 stays inside the wheel rim, which begins at 11.8. The bag is drawn
 * after the spokes to cover them. Straps and bolts are given for one side and mirrored, while a
 * strap on the centre line, such as the child seat's lowest one, stays outside the pair so that it
 * is not drawn twice.
 */
export const interior = folder(
  'Inside the Vehicle',
  { collection: 'VehicleParts' },
  exhibit('Deployed Airbag', [
    ring(13.5, 11.8, DARK),
    pair(rod('4,0 12,1', 3, DARK)),
    rod('0,0 0,-12', 3, DARK),
    blob(times(20, (i) => polar(i % 2 ? 11.4 : 9.8, i * 18))),
    around(10, curve('5,0.4 7,1 9,0')),
    letters('AIRBAG', 0, 0, 3.4, BLACK, 15),
    pair(circle(2.4, -5, 1, BLACK)),
  ]),
  exhibit('Seat Belt', [
    band('-12,4.4 -5,4.4,4 -5,0,2 0,0', 3.2, WEBBING),
    rod('9,0 12,-4', 1.6, DARK),
    shape('-1,-2.6,0.5 -1,2.6,0.5 3,2.6,0.5 4.2,1.2 7,1.2 7,-1.2 4.2,-1.2 3,-2.6,0.5', STEEL),
    rect(0.4, 0, 0.9, 3.6, 0.4, DARK),
    rect(8.4, 0, 6, 5, 0.8, DARK),
    rect(9.4, 0, 2.4, 3.4, 0.4, TAIL_LAMP),
  ]),
  exhibit('Steering Wheel', [
    merged(
      blob('-7.5,0 -7,7 0,7.6 7,7 7.5,0 6,-5 2,-4.4 0,-7 -3,-7.4 -6.6,-5', DARK),
      blob('-6.1,0 -5.8,5.6 0,6.2 5.8,5.6 6.1,0 4.6,-3.6 1.6,-3 -0.8,-5.6 -3,-6 -5.2,-4'),
    ),
    pair(rod('2,0.6 6.4,1.2', 1.7, DARK)),
    rod('0,-1 -1.4,-5.4', 1.7, DARK),
    shape(aboutY('2.8,2.2,1 2.4,-2,1.4'), STEEL),
  ]),
  exhibit(
    'Event Data Recorder',
    [
      pair(both(circle(2.5, 1.7, 0.5, STEEL))),
      rect(0, 0.3, 5, 3.8, 0.3),
      rect(0, -2, 3.6, 1.2, 0.1, DARK),
      moved(scaled(carFromSide(BLACK), 0.07), -0.3, 1.1),
      rod('-2.1,-0.7 -1,-0.7 -0.6,-0.2 0,-1.2 0.5,-0.2 0.9,-0.7 2.1,-0.7', 0.2, TAIL_LAMP),
    ],
    { paint: '#F2F2F2' },
  ),
  exhibit(
    'Forward-Facing Child Seat',
    [
      blob(aboutY('5,11,1 7.4,9 8,4 11,0 11,-6 8,-8,1'), DARK),
      blob(aboutY('3.6,9,1 4.6,5 5,0 5,-7,1')),
      pair(rod('2,6.6 1.6,0 0.6,-2', 1.1, TAIL_LAMP), rod('5,-4 0.6,-2.4', 1.1, TAIL_LAMP)),
      rod('0,-2 0,-7', 1.1, TAIL_LAMP),
      circle(0, -2.2, 1.3, STEEL),
    ],
    { collection: 'NHTSA', paint: '#9CC3E6' },
  ),
  exhibit(
    'Booster Seat',
    [
      shape(aboutY('6,7.6,3 7,-5,4 0,-8,6')),
      curve('-6,-3.4 0,-5.6 6,-3.4'),
      pair(rect(6.6, 1, 2.8, 11, 1.3, DARK)),
      moved(bear(3), 0, 1.6),
    ],
    { collection: 'NHTSA', paint: '#9CC3E6' },
  ),
)
