/** What is marked or built on pavement besides lanes, and what is wrong with it. Traffic moves along +x. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  band,
  blob,
  both,
  circle,
  DARK,
  DETAIL,
  filled,
  flat,
  GRASS,
  line,
  MAIN,
  moved,
  oval,
  pair,
  rect,
  rod,
  SIGNAL_YELLOW,
  scaled,
  shape,
  slab,
  spread,
  turned,
  WHITE,
} from '../../figures'
import { readCorners } from '../../outline'
import { joined } from '../../parts/joined'
import { wheelchairMark } from '../../parts/pictograms'
import { ragged, strewn } from '../../parts/scatter'
import { recorded } from '../../recorded'
import { symbol } from '../../symbols'
import { rumbleStrip } from '../lines'
import { frame, marking } from './markings'

/**
 * The const assertion keeps align as the literal 'street'; otherwise its type would widen to
 * string before the object is spread into a listing.
 */
const CONCRETE = { paint: '#D9D9D9', align: 'street' } as const
/**
 * The folder below sets no keywords of its own, so its two painted entries at the end carry this.
 */
const MARKING = { keywords: 'marking' }
/**
 * Spread into the listings of Speed Hump and Turn Island, which name this collection instead of
 * the folder's lane markers.
 */
const ROADSIDE = { collection: 'RoadwayRoadside|Streets' }

/** Its arms end at the edges of a wedge that starts at the origin. */
function chevron(x: number) {
  // The wedge's edge rises by reach for each unit of x, close to the 84 over 720 of the gore
  // lines. An arm moves on by spread in x for each unit of y. The name hides the imported spread
  // inside this function.
  const [reach, spread] = [0.117, 1.3]
  // Solves y = reach * (x + spread * y), the point where the arm meets the edge. For x 90 that is
  // 10.53 / 0.8479, about 12.4, at x 106.1, and 0.117 * 106.1 is 12.4 again. The product of the
  // two numbers must stay below 1.
  const y = (reach * x) / (1 - spread * reach)
  // The point at x,0 faces the origin, and both arms open away from it.
  return band(`${x + spread * y},${y} ${x},0 ${x + spread * y},${-y}`, 12)
}

/** Bars that fill a square from edge to edge. */
const diagonals = (half: number, count: number) =>
  spread(-1.6 * half, 1.6 * half, count, (x) => {
    // The bar follows the line y = t - x, and these limits keep both t and t - x within the
    // square. With half 139 the last bar has x 222.4 and runs from t 83.4 to 139. An x beyond
    // twice half would put from above to; the factor 1.6 stays below that.
    const [from, to] = [Math.max(-half, x - half), Math.min(half, x + half)]
    // For that last bar the ends are 83.4,-139 and 139,-83.4, so it cuts just the lower right
    // corner.
    return band(`${from},${from - x} ${to},${to - x}`, 7)
  })

/** Only in the picture, to tell stalls from other lines. */
const parked = (x: number, y: number, degrees: number) =>
  moved(
    turned(
      [slab(-92, 92, 70, 24, flat('#C4C4C4')), [-34, 48].map((at) => rect(at, 0, 22, 54, 4, WHITE))],
      degrees,
    ),
    x,
    y,
  )

/**
 * The hatching of Access Aisle runs to y 27, a little under the frame whose inner edge is at 26,
 * so no gap shows. The bars of Keep-Clear Box end at 139 in the same way, inside a frame from 135
 * to 144. Speed Hump draws one triangle at y -72 pointing along +x, and the half turn of around(2)
 * supplies the one for oncoming traffic at y 72.
 */
export const pavement = folder(
  'Parking/Pavement',
  { collection: 'RoadwayLaneMarkers|Streets' },
  recorded(
    'Parking Stalls',
    { kind: 'parkingStalls', axis: 'M-408,0L408,0' },
    { backdrop: [-153, 255].map((x) => parked(x, 112, 90)) },
  ),
  recorded(
    'Angled Parking Stalls',
    { kind: 'parkingStalls', axis: 'M-408,0L408,0', angle: 60 },
    { backdrop: [-230, 123].map((x) => parked(x, 100, 120)) },
  ),
  recorded(
    'Parallel Parking Stalls',
    { kind: 'parkingStalls', axis: 'M-432,0L432,0', type: 'parallel2' },
    { shown: { left: -240, right: 240, bottom: -4, top: 108 }, backdrop: parked(108, 50, 0) },
  ),
  symbol(
    'Access Aisle',
    [
      frame(216, 60, 4),
      pair(spread(44, 84, 3, (x) => band(`${x - 16},-27 ${x + 16},27`, 6))),
      scaled(wheelchairMark(MAIN), 1.2),
    ],
    { paint: '#1E5AC8', line: 0.5 },
  ),
  symbol('Wheel Stop', [rect(0, 0, 72, 7, 1.6), [-24, 24].map((x) => circle(x, 0, 1.6, DARK))], {
    ...CONCRETE,
    line: 0.8,
  }),
  symbol(
    'Speed Hump',
    [
      slab(-72, 72, 288, 0, filled('#E3E3E3')),
      slab(-18, 18, 288, 0, SIGNAL_YELLOW),
      [-120, -72, -24, 24, 72, 120].map((y) => rect(0, y, 36, 24)),
      around(2, moved(shape('-66,-40 -66,40 -24,0'), 0, -72)),
    ],
    { paint: '#000000', line: 1, align: 'street', ...ROADSIDE },
  ),
  rumbleStrip,
  symbol(
    'Turn Island',
    [shape('-150,-90,30 120,-90,30 120,110,30'), shape('-108,-75,18 105,-75,18 105,82,18', GRASS)],
    { ...CONCRETE, ...ROADSIDE },
  ),
  marking('Keep-Clear Box', joined(frame(288, 288, 9), both(diagonals(139, 8))), MARKING),
  marking('Gore Chevrons', [both(band('0,0 720,84', 8)), [90, 190, 290, 390, 490].map(chevron)], MARKING),
)

/**
 * One outline for both the ice and the water, so a change here alters the two symbols.
 */
const patch = '-72,6 -60,34 -30,30 -8,48 30,40 50,46 72,14 60,-14 66,-36 30,-42 6,-34 -28,-48 -58,-34'

/**
 * The cracks of Pothole start at 13 from the middle and are drawn first, so that the hole covers
 * their inner ends. Side cracks of Road Crack begin on corners of the main line and must move with
 * it. In Standing Water the third number of a corner is the width of its ripples: 44 gives ovals
 * 44, 26.4 and 8.8 wide.
 */
export const conditions = folder(
  'Surface Conditions',
  { collection: 'RoadwayMarks' },
  symbol(
    'Pothole',
    [
      [20, 95, 150, 215, 300].map((angle, i) =>
        turned(line(`13,0 17,${i % 2 ? 2 : -2} 20,0 ${i % 2 ? '25,3' : '24,-2'}`), angle),
      ),
      shape(ragged(17, 13, 5, 0.8, 0.8)),
      shape(ragged(12, 11, 2, 0.75, 0.8), DARK),
    ],
    { paint: '#A6A6A6' },
  ),
  symbol('Road Crack', [
    band('-60,4 -48,-3 -36,5 -26,-2 -14,3 -2,-5 8,2 20,-3 30,5 42,-2 50,3 60,-2', 2.4, DARK),
    ['-36,5 -30,12 -22,11', '-2,-5 4,-11 12,-10', '20,-3 25,-10', '30,5 34,11 42,12'].map((branch) =>
      band(branch, 1.4, DARK),
    ),
  ]),
  symbol(
    'Ice Patch',
    [
      blob(patch),
      around(6, rod('0,0 34,0', 3, BLACK), rod('20,0 29,9', 3, BLACK), rod('20,0 29,-9', 3, BLACK)),
    ],
    { paint: '#CDE8F6' },
  ),
  symbol(
    'Standing Water',
    [
      blob(patch),
      readCorners('-26,8,44 28,-10,36 34,26,24').map(([x, y, length = 0]) =>
        [1, 0.6, 0.2].map((ring) => oval(x, y, length * ring, length * ring * 0.6, DETAIL)),
      ),
    ],
    { paint: '#7DBBE6' },
  ),
  symbol(
    'Loose Gravel',
    strewn(46, 120, 72, (seed) => shape(ragged(3 + (seed % 4), 6, seed, 0.8))),
    {
      paint: '#B9B2A7',
      line: 0.6,
    },
  ),
)
