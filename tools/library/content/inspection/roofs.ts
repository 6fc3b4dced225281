/** Buildings from above. Light comes from the upper left: a slope's courses are the closer, the darker it lies. */
import { folder } from '../../catalog'
import {
  BLACK,
  box,
  circle,
  DARK,
  type Drawing,
  filled,
  GLASS,
  line,
  MAIN,
  merged,
  moved,
  painted,
  pair,
  planks,
  polar,
  rect,
  ribs,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  times,
  turned,
  WHITE,
} from '../../figures'
import { type Corner, readCorners } from '../../outline'
import { bond, fan } from '../../parts/fittings'
import { billows, SMOKE } from '../../parts/flames'
import { symbol } from '../../symbols'

/**
 * Draws roofs in plan and the things that stand on or open in them. Most of the roofs are put
 * together from calls of slope, which outlines one face and rules its courses, and roof wraps such
 * faces in a symbol with a common paint and line width. Faces are listed by their corners, and
 * neighbours have to repeat the same ridge and hip points to meet without a gap. The features are
 * drawn in far smaller units and set their own line widths, though the dormer borrows slope for
 * its courses.
 */
const GRID = { stroke: '#FFFFFF', line: 'detail' } as const
const [LIGHT, DIM] = [4, 12]

/** From both ends of its eave to those of its ridge, with so many courses. */
function slope(corners: string, courses: number): Drawing {
  // The order matters: a and b end the eave, c lies up the slope from b, and d up from a. Swapping
  // c and d would make the courses cross. With three corners d falls back to c, the ridge shrinks
  // to a point and the courses narrow towards it, as on the ends of a hip roof.
  const [a, b, c, d = c] = readCorners(corners)
  // The point at fraction t of the way from the first corner to the second, as text, since line
  // reads its corners from a string.
  const between = ([x1, y1]: Corner, [x2, y2]: Corner, t: number) =>
    `${x1 + (x2 - x1) * t},${y1 + (y2 - y1) * t}`
  // One line fewer than courses, because the outline already draws eave and ridge. With 4 courses
  // the lines lie at 0.25, 0.5 and 0.75, which on the upper half of the gable roof is y 126, 84
  // and 42.
  return [
    shape(corners),
    merged(
      times(courses - 1, (i) =>
        line(`${between(a, d, (i + 1) / courses)} ${between(b, c, (i + 1) / courses)}`),
      ),
    ),
  ]
}

/**
 * Accepts any drawing, not just slopes: the shed roof passes a plain rectangle with ribs, the
 * mansard roof ends with its flat deck.
 */
const roof = (name: string, ...slopes: Drawing[]) => symbol(name, slopes, { paint: '#C98F72', line: 3 })

/**
 * The pyramid turns a single face by quarter turns, top, left, bottom, right, so the first two are
 * the lit ones. The round roof turns a wedge twelve times by 30 degrees; 4.5 steps are 135
 * degrees, the upper left, and the cosine is positive for i from 2 to 7, which lights the six
 * wedges around that direction. The half step keeps every wedge clear of a cosine of 0.
 */
export const roofs = folder(
  'Roofs',
  { collection: 'InvestigationRoofTypes' },
  roof(
    'Gable Roof',
    slope('-240,168 240,168 240,0 -240,0', LIGHT),
    slope('-240,-168 240,-168 240,0 -240,0', DIM),
  ),
  roof(
    'Hip Roof',
    slope('-240,168 240,168 72,0 -72,0', LIGHT),
    slope('-240,-168 240,-168 72,0 -72,0', DIM),
    slope('-240,-168 -240,168 -72,0', LIGHT),
    slope('240,-168 240,168 72,0', DIM),
  ),
  roof(
    'Pyramid Roof',
    [LIGHT, LIGHT, DIM, DIM].map((courses, i) => turned(slope('-168,168 168,168 0,0', courses), 90 * i)),
  ),
  roof('Shed Roof', rect(0, 0, 240, 144), ribs(-100, 100, 9, 144, MAIN), box(-120, -78, 120, -66, 4, STEEL)),
  symbol(
    'Flat Roof',
    [
      rect(0, 0, 720, 480),
      rect(0, 0, 660, 420),
      pair([-1, 1].map((side) => segment(330, 210 * side, 360, 240 * side))),
      circle(290, -170, 16, DARK),
      [-190, -60].map((x) => [rect(x, 90, 100, 100, 4, WHITE), moved(fan(40), x, 90)]),
      [0, 90].map((x) => rect(170, x, 110, 60, 4, GLASS)),
    ],
    { paint: '#B9BEC2', line: 3 },
  ),
  roof(
    'Gambrel Roof',
    slope('-240,180 240,180 240,110 -240,110', DIM),
    slope('-240,110 240,110 240,0 -240,0', LIGHT),
    slope('-240,-110 240,-110 240,0 -240,0', LIGHT),
    slope('-240,-180 240,-180 240,-110 -240,-110', DIM),
  ),
  roof(
    'Mansard Roof',
    [0, 180].map((degrees) =>
      turned(
        [slope('-240,180 240,180 170,110 -170,110', DIM), slope('240,180 240,-180 170,-110 170,110', DIM)],
        degrees,
      ),
    ),
    rect(0, 0, 340, 220, 0, STEEL),
  ),
  roof(
    'L-Shaped Gable Roof',
    slope('-240,210 240,210 240,110 -140,110', LIGHT),
    slope('-40,10 240,10 240,110 -140,110', DIM),
    slope('-240,-210 -240,210 -140,110 -140,-210', LIGHT),
    slope('-40,-210 -40,10 -140,110 -140,-210', DIM),
  ),
  roof(
    'L-Shaped Hip Roof',
    slope('-240,210 240,210 140,110 -140,110', LIGHT),
    slope('-240,10 40,10 140,110 -140,110', DIM),
    slope('-240,10 -240,210 -140,110', LIGHT),
    slope('240,-210 240,210 140,110 140,-110', DIM),
    slope('40,-210 40,10 140,110 140,-110', LIGHT),
    slope('40,-210 240,-210 140,-110', DIM),
  ),
  symbol(
    'Arched Roof',
    [
      rect(0, 0, 720, 480),
      merged(
        spread(-84, 84, 21, (angle) => {
          // Equal steps of 8.4 degrees along the arch, seen from above, so only the height across
          // the roof counts. The lines crowd towards the eaves: the first gap from the ridge is
          // about 35 units, the last about 6.
          const [, y] = polar(240, angle)
          return segment(-360, y, 360, y)
        }),
      ),
      ribs(-240, 240, 5, 480, MAIN),
    ],
    { paint: '#B9BEC2', line: 3 },
  ),
  roof(
    'Round Roof',
    times(12, (i) =>
      turned(slope('116,31 116,-31 0,0', Math.cos(((i - 4.5) * Math.PI) / 6) > 0 ? LIGHT : 8), 30 * i),
    ),
    circle(0, 0, 12, STEEL),
    moved([rect(0, 0, 34, 34, 0, filled('#9C4A36')), rect(0, 0, 18, 18, 0, BLACK)], 52, 52),
  ),
)

/**
 * Measures within an entry depend on each other. The streaks on the skylight end at 9.5 above and
 * below, half the 19 of the pane. The solar panels are 42 by 39 on centres 44 and 41 apart, which
 * leaves gaps of 2, and their grid is drawn around the origin before it is moved to each panel. On
 * the dormer only the right half, away from the light, gets courses.
 */
export const roofFeatures = folder(
  'Roof Features',
  { collection: 'InvestigationRoofTypes' },
  symbol(
    'Skylight',
    [
      rect(0, 0, 48, 24, 1),
      rect(0, 0, 43, 19, 0, filled('#9CCBEA')),
      shape('-12,-9.5 -2,9.5 4,9.5 -6,-9.5', WHITE),
      shape('0,-9.5 10,9.5 12,9.5 2,-9.5', WHITE),
    ],
    {
      paint: '#E4E6E8',
      line: 0.6,
      collection: 'InvestigationRoofTypes|InspectionHomeInspection',
    },
  ),
  symbol(
    'Smoke Vent',
    [slab(-26, 26, 48, 0, BLACK), pair(shape('26,-24 48,-21 48,21 26,24'), line('30,-17 44,16'))],
    { paint: '#D5DADE', line: 1, backdrop: moved(turned(scaled(billows(SMOKE), 0.6), 40), 8, 24) },
  ),
  symbol(
    'Rooftop AC Unit',
    [
      slab(-48, -32, 30, 0, STEEL),
      ribs(-45, -35, 4, 30),
      slab(-34, 48, 60, 2),
      [-12, 27].map((x) => moved(fan(17), x)),
    ],
    { paint: '#E3E0D6', line: 1 },
  ),
  symbol(
    'Solar Panels',
    [-44, 0, 44].map((x) =>
      [-20.5, 20.5].map((y) => [
        rect(x, y, 42, 39),
        moved([ribs(-7, 7, 2, 39, GRID), planks(-21, 21, 2, 13, GRID)], x, y),
      ]),
    ),
    { paint: '#27477A', line: 1, collection: 'InvestigationRoofTypes|OutdoorUtilities' },
  ),
  symbol(
    'Dormer',
    [
      shape('-33,-35 33,-35 33,0 0,42 -33,0'),
      slope('33,-35 33,0 0,42 0,-35', 9),
      box(-36, -42, 36, -35, 0, WHITE),
      [-16, 16].map((x) => rect(x, -38.5, 22, 4, 0, filled('#9CCBEA'))),
    ],
    { paint: '#C98F72', line: 1, backdrop: painted(slope('-60,-50 60,-50 60,54 -60,54', 9), '#DDB09A') },
  ),
  symbol(
    'Roof Ventilation Hole',
    [
      rect(0, 0, 80, 36, 0, BLACK),
      [-18, 18].map((y) => rect(0, y, 96, 1.6, 0, BLACK)),
      [-40, 40].map((x) => rect(x, 0, 1.6, 48, 0, BLACK)),
      [-14, 14].map((x) => rect(x, 0, 6, 36)),
    ],
    {
      paint: '#D9B382',
      line: 1,
      backdrop: [
        painted([rect(0, 0, 120, 64), bond(120, 64, 6, 16)], '#8E9AA3'),
        moved(turned(scaled(billows(SMOKE), 0.6), 24), 44, 22),
      ],
    },
  ),
)
