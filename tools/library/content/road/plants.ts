/** Trees and what else grows. */
import { folder } from '../../catalog'
import {
  around,
  blob,
  box,
  circle,
  curve,
  DETAIL,
  type Drawing,
  dice,
  filled,
  line,
  MAIN,
  merged,
  moved,
  oval,
  polar,
  rod,
  SIGNAL_YELLOW,
  scaled,
  segment,
  shape,
  slab,
  spread,
  tapered,
  times,
  turned,
} from '../../figures'
import { type Corner, readCorners, SMOOTH } from '../../outline'
import { joined } from '../../parts/joined'
import { ragged } from '../../parts/scatter'
import { CUT_WOOD, log } from '../../parts/things'
import { symbol } from '../../symbols'
import { hedge, treeLine } from '../lines'

/** A crown of so many lobes. */
function crown(radius: number, lobes: number, seed: number, style = MAIN) {
  // One source of numbers, made from the seed, serves the whole crown; two are drawn from it for
  // each lobe.
  const between = dice(seed)
  // Each lobe yields a list of three corners, so 15 lobes make an outline of 45.
  const corners = times(lobes, (i) => {
    // The angle that one lobe takes up: 24 degrees for 15 lobes.
    const step = 360 / lobes
    // A lobe may shift by 12 percent of its step, which is 2.88 degrees of 24, and its radius
    // varies from 97 to 104 percent.
    const [at, out] = [i * step + between(-0.12, 0.12) * step, radius * between(0.97, 1.04)]
    // A sharp notch, then two smooth corners that form the bulge. The last lies at 0.76 of the
    // step, and with the largest shifts it comes to 0.88, just where the next notch can begin at
    // the earliest. Larger shifts could put corners out of order and make the outline cross
    // itself.
    return [polar(out * 0.88, at), polar(out, at + step * 0.2, SMOOTH), polar(out, at + step * 0.76, SMOOTH)]
  })
  // Flattens one level, from lobes to corners; the corners are arrays too and must stay whole.
  return shape(corners.flat(), style)
}

/**
 * A style of its own, so trunks stay brown whatever paint the symbol has.
 */
const TRUNK = filled('#7A5C43')
/**
 * A listing rather than a style: it colours the parts that are drawn in the symbol's paint.
 */
const LEAVES = { paint: '#CFE5B8' }
/**
 * Bare Tree and the cut or broken pieces of wood take this as their listing.
 */
const WOOD = { paint: '#9C7552' }
/**
 * The number of lobes is also the seed of the outer crown. The inner one has four lobes fewer, so
 * the argument must be well above 4: 15 gives 11 inside. Turning it by 20 keeps its notches from
 * lining up with the outer ones.
 */
const tree = (radius: number, lobes: number) => [
  crown(radius, lobes, lobes),
  turned(crown(radius * 0.62, lobes - 4, 3, DETAIL), 20),
  circle(0, 0, radius / 11, TRUNK),
]
/**
 * Even corners lie on the outer radius and odd ones on the inner. With 18 points there are 36
 * corners, one every 10 degrees.
 */
const needles = (outer: number, inner: number, points: number, style = MAIN) =>
  shape(
    times(2 * points, (i) => polar(i % 2 ? inner : outer, (180 * i) / points)),
    style,
  )

/**
 * Just the radius differs between its uses, 12.6 and 15, and the rings drawn on top must be
 * smaller than that.
 */
const bark = (radius: number) => shape(ragged(radius, 18, 3, 0.88), MAIN)
/**
 * The blob is 2 long with its stalk at the origin, so dividing by 2 makes size the length of the
 * leaf. It is moved last, which puts the stalk at x,y.
 */
const leafAt = (x: number, y: number, angle: number, size: number) =>
  moved(scaled(turned(blob('0,0,0 1,0.6 2,0,0 1,-0.6'), angle), size / 2), x, y)

/** A tuft with so many blades on either side of the tallest. */
export const grass = (side: number) =>
  times(2 * side + 1, (i) => {
    // With side 4 the blades run from -24 to 24 in steps of 6, and the middle one has x 0.
    const x = (i - side) * 6
    // Roots crowd within a quarter of the spread while the tips fan out and sink: the blade at 24
    // starts at 6 and ends 24 high, the middle one 36.
    return tapered(`${x / 4},0 ${x / 2},18 ${x},${36 - Math.abs(x) / 2}`, [3, 2.4, 0.4])
  })

/** A limb that forks until it is a twig. */
function limb([x, y]: Corner, length: number, angle: number, width: number): Drawing[] {
  // An offset from the start of the limb, not a point on the drawing.
  const [dx, dy] = polar(length, angle)
  // The twigs begin exactly here, so the fork has no gap.
  const end: Corner = [x + dx, y + dy]
  // Width ends the recursion, shrinking from 9 to 5.4, 3.24 and 1.94, where it stops. That makes 1
  // + 2 + 4 + 8 = 15 rods for a limb. The first twig has 0.72 of the length and the second 0.62,
  // so forks are uneven. A factor of 1 or more for the width would never end.
  const twigs =
    width > 3
      ? [-34, 20].flatMap((turn, i) => limb(end, length * (0.72 - i * 0.1), angle + turn, width * 0.6))
      : []
  // Twigs come back as a flat list, so the whole limb is one array of rods.
  return [rod([[x, y], end], width), ...twigs]
}

/**
 * The tiers of Conifer, Side are drawn from the bottom up, each overlapping the one below: bases
 * at 40, 130 and 220 have half widths 84, 66 and 48. Bare Tree joins seven copies of a limb that
 * all start at the origin.
 */
export const plants = folder(
  'Trees/Bushes',
  { collection: 'OutdoorVegetation' },
  symbol('Tree, Large', tree(144, 15), LEAVES),
  symbol('Tree, Small', tree(72, 11), LEAVES),
  symbol('Conifer', [needles(84, 62, 18), turned(needles(52, 34, 12, DETAIL), 10), circle(0, 0, 7, TRUNK)], {
    paint: '#A9CFA4',
    keywords: 'tree',
  }),
  symbol(
    'Palm',
    [
      around(9, blob('0,0,0 36,20 72,18 90,-6,0 66,-4 34,-10'), curve('6,1 50,12 86,-4')),
      circle(0, 0, 8, TRUNK),
    ],
    { ...LEAVES, keywords: 'tree' },
  ),
  symbol('Bare Tree', joined(around(7, limb([0, 0], 46, 0, 9))), WOOD),
  symbol(
    'Tree, Side',
    [shape('-14,0 -9,110 9,110 14,0', TRUNK), moved(scaled(crown(118, 13, 4), 1, 0.98), 0, 218)],
    LEAVES,
  ),
  symbol(
    'Conifer, Side',
    [
      box(-9, 0, 9, 50, 0, TRUNK),
      [40, 130, 220].map((y, i) => shape(`${-84 + 18 * i},${y} 0,${y + 180 - 20 * i} ${84 - 18 * i},${y}`)),
    ],
    { paint: '#A9CFA4', keywords: 'tree' },
  ),
  symbol('Bush', [crown(26, 9, 5), crown(14, 6, 2, DETAIL)], { ...LEAVES, line: 1 }),
  hedge,
  treeLine,
  symbol(
    'Tree Trunk',
    [bark(12.6), [9.6, 6.6, 3.6].map((r, i) => circle(0.3 * i, 0, r, i ? DETAIL : CUT_WOOD))],
    WOOD,
  ),
  symbol(
    'Struck Tree',
    [
      bark(15),
      [10, 6].map((r, i) => circle(-2, 0, r, i ? DETAIL : CUT_WOOD)),
      shape('1,0 12,13 13,8 18,9 14,4 20,2 14,-1 19,-6 13,-5 12,-12', filled('#FBEBCB')),
      ['4,1 14,6', '4,0 14,1', '4,-1 13,-6'].map((splinter) => line(splinter)),
    ],
    { ...WOOD, collection: 'OutdoorVegetation|InvestigationCollision' },
  ),
  symbol(
    'Fallen Tree',
    [
      [-40, -18, 6, 30].map((a) => tapered(`-170,0 -205,${a} -235,${a * 2.2}`, [16, 9, 2], TRUNK)),
      shape('-190,17 110,8 110,-8 -190,-17', TRUNK),
      moved(scaled(crown(104, 13, 4), 1.2, 1), 116, 0),
    ],
    LEAVES,
  ),
  symbol('Log', log, { ...WOOD, line: 0.8 }),
  symbol(
    'Fallen Branch',
    [
      tapered('-48,-6 -10,0 20,8 44,6', [6, 5, 3.5, 1.5]),
      tapered('-10,0 14,-10 36,-14', [4, 3, 1.4]),
      [leafAt(44, 6, 20, 12), leafAt(30, 8, 70, 12), leafAt(36, -14, -20, 12), leafAt(20, -11, -80, 12)],
    ],
    WOOD,
  ),
  symbol('Tall Grass', grass(4), { paint: '#8DB86B', line: 0.6 }),
  symbol(
    'Crop Field',
    [
      slab(-180, 180, 240, 0, filled('#C9AE8C')),
      spread(-90, 90, 4, (y) => [
        segment(-180, y, 180, y),
        spread(-156, 156, 8, (x) => [38, 90, 142].map((angle) => leafAt(x, y - 16, angle, 34))),
      ]),
    ],
    { paint: '#8DB86B' },
  ),
  symbol(
    'Flower Bed',
    [
      slab(-48, 48, 48, 20, filled('#A9865F')),
      readCorners('-28,6 0,-9 26,8').map(([x, y]) =>
        moved([around(5, oval(6, 0, 8, 7)), circle(0, 0, 3, SIGNAL_YELLOW)], x, y),
      ),
    ],
    { paint: '#E5739B' },
  ),
  symbol(
    'Cactus',
    [
      joined(
        rod('0,0 0,40', 11, MAIN),
        rod('0,12 -13,12,4 -13,28', 7.4, MAIN),
        rod('0,17 13,17,4 13,33', 7.4, MAIN),
      ),
      merged([-2, 2].map((x) => segment(x, 4, x, 40))),
    ],
    { paint: '#7FB77E', line: 0.9 },
  ),
)
