/** The reconstructionist's marks: where and how vehicles met, moved and came to rest. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  both,
  box,
  circle,
  DARK,
  dashedOval,
  flat,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polar,
  rect,
  ring,
  rod,
  SIGNAL_ORANGE,
  STEEL,
  scaled,
  segment,
  shape,
  spread,
  star,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { SMOOTH } from '../../outline'
import { PALETTE } from '../../palette'
import { drawingOf, profile } from '../../parts/body'
import { letters } from '../../parts/letters'
import { carFromSide, eye } from '../../parts/pictograms'
import { cross } from '../../parts/plates'
import { exhibit, symbol } from '../../symbols'

/** So many dots from the first to the last place of a flight, as high as given. */
const flight = (from: number, to: number, height: number, count: number, size: number, ground = 0) =>
  spread(0, 1, count, (t) => circle(from + (to - from) * t, ground + height * 4 * t * (1 - t), size, BLACK))

/**
 * One corner is given and mirrored both ways into four. The arms stop at y = 14 and x = 64, which
 * leaves openings of 28 at the sides and 128 along the top and bottom.
 */
const bracket = pair(both(rod('93,14 93,33.5 64,33.5', 6, MAIN)))

/** How far each of the six measured places is pushed in, with its place. */
const DENT = [7, 15, 23, 20, 11, 4].map((depth, i) => [-36.5 + 14.6 * i, depth] as const)

/**
 * The angles are chosen to fit the chord: 260 times the cosine of 22.6 degrees is 240, and 260
 * times the sine is 100. Moved down by 100, the arc therefore ends at -240,0 and 240,0, where the
 * red rod ends, and peaks at 160. Radius, angles and shift have to change together.
 */
const arc = spread(22.6, 157.4, 17, (angle) => polar(260, angle, SMOOTH))

/**
 * The crush profile takes outline, measuring lines and labels C1 to C6 from DENT, so they stay
 * aligned; i % 5 is zero for the first and last depth, which keeps those two corners sharp. A
 * flight peaks halfway: the thrown pedestrian's middle dot is at x = 63, y = 4 + 44 = 48.
 */
export const reconstruction = folder(
  'Reconstruction',
  { collection: 'InvestigationCollision' },
  symbol(
    'Area of Impact',
    [
      oval(0, 0, 96, 72, flat('#FFD9D2')),
      merged(
        spread(-0.8, 0.8, 9, (at) => {
          // Each value is the cosine of half the arc that a hatch line cuts off, so equal steps of
          // 0.2 give equally spaced lines. Values must stay within -1 and 1, or acos yields NaN.
          const angle = (Math.acos(at) * 180) / Math.PI
          // Both ends lie equally far from the -45 degree axis, so all lines are parallel. For 0
          // the angle is 90 and the line runs through the centre, from 45 to -135 degrees.
          const [[x1, y1], [x2, y2]] = [polar(45, angle - 45), polar(45, -angle - 45)]
          // Squashing y turns the circle of radius 45 into an oval 32.85 high from its centre,
          // which stays inside the 36 of the area's own oval.
          return segment(x1, y1 * 0.73, x2, y2 * 0.73, { stroke: PALETTE.red })
        }),
      ),
      dashedOval(96, 72, 16, 3, BLACK),
    ],
    { line: 2.4 },
  ),
  symbol('Final Rest Marks', bracket, { paint: PALETTE.orange }),
  symbol(
    'Crush Profile',
    [
      shape([[-36.5, 0], ...DENT.map(([x, y], i) => [x, y, i % 5 ? 12 : 0] as const), [36.5, 0]]),
      DENT.map(([x, y]) => segment(x, 0, x, y, MAIN)),
      rod('-36.5,0 36.5,0', 1.6, DARK),
      DENT.map(([x], i) => letters(`C${i + 1}`, x * 0.92, -4.6, 5)),
    ],
    { paint: '#F7B2A6', line: 0.9 },
  ),
  symbol(
    'Pedestrian Throw',
    [
      turned(cross(16, 3.4, flat(PALETTE.red)), 45),
      flight(8, 118, 44, 11, 2.6, 4),
      moved(drawingOf(profile('0,0,0', '160,170 -20,10', '184,176 200,150')), 130, 0),
    ],
    { line: 1, paint: PALETTE.yellow },
  ),
  symbol('Witness Position', [shape('0,-18 -13,1,12 -13,18,13 13,18,13 13,1,12'), moved(eye, 0, 5)], {
    paint: '#1E88E5',
  }),
  symbol(
    'Blocked View',
    [
      shape('-300,0 300,120 300,-120', flat('#FFF0A8')),
      shape('-20,44 300,94 300,-60 -20,-30', flat('#6E6E6E')),
      rect(0, 8, 90, 78),
      moved(scaled(eye, 6), -240),
    ],
    { paint: PALETTE.brick, line: 4 },
  ),
  symbol(
    'Airborne Path',
    [
      shape('-120,0 -60,0 -60,20'),
      flight(-56, 90, 44, 12, 2.8, 22),
      moved(star(8, 22, 10, SIGNAL_ORANGE), 98, 20),
      line('-120,0 120,0', MAIN),
    ],
    { paint: '#C8B08A', backdrop: moved(turned(scaled(carFromSide(DARK), -1.2, 1.2), 8), -20, 66) },
  ),
  symbol(
    'Chord and Middle Ordinate',
    [
      moved(rod(arc, 9, DARK), 0, -100),
      rod('-240,0 240,0', 7, flat(PALETTE.red)),
      rod('0,0 0,158', 7, flat('#1565C0')),
      letters('M', 34, 70, 44),
      letters('C', -110, 34, 44),
    ],
    { line: 1.5 },
  ),
  exhibit(
    'Drag Sled',
    [
      spread(-16.2, -1.8, 5, (x) => rect(x, -5.9, 2.6, 1.6, 0, DARK)),
      shape('-18,-5.2 0,-5.2 1.6,-1.6,1 -19.6,-1.6,1', DARK),
      shape('-15,-1.6 -12.6,6,1 -5.4,6,1 -3,-1.6'),
      moved(ring(2, 1.1, DARK), -9, 7),
      letters('LB', -9, 2, 4, WHITE),
      rod('0,-3.2 18,2.4', 0.8, DARK),
      moved([circle(0, 0, 5, LIGHT), around(12, segment(3.6, 0, 4.6, 0))], 8.4, -0.4),
      segment(8.4, -0.4, 6, 2, MAIN),
      rod('16.6,6 19,-1', 2, WOOD),
    ],
    { paint: PALETTE.red, line: 0.3, backdrop: box(-22, -8.4, 22, -6.8, 0, STEEL) },
  ),
)
