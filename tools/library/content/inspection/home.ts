/** The systems of a dwelling and its defects. */
import { folder } from '../../catalog'
import {
  BLACK,
  blob,
  box,
  COPPER,
  circle,
  DARK,
  dice,
  filled,
  flat,
  GLASS,
  LIGHT,
  MAIN,
  moved,
  PAINT,
  pair,
  rect,
  ribs,
  rod,
  SIGNAL_RED,
  STEEL,
  type Style,
  segment,
  shape,
  slab,
  times,
  WHITE,
} from '../../figures'
import { PALETTE } from '../../palette'
import { bond, fan } from '../../parts/fittings'
import { flash, SOOT } from '../../parts/flames'
import { icon } from '../../parts/icons'
import { joined } from '../../parts/joined'
import { at } from '../../parts/scatter'
import { WATER } from '../../parts/water'
import { exhibit, symbol } from '../../symbols'
import { gauge } from './connections'

/**
 * Draws the installations and the defects of a dwelling as two folders of symbols. Every entry
 * hands a name, a list of figures and a set of options to exhibit or symbol, and the list is in
 * drawing order, so that a later figure lies over an earlier one. Coordinates are centred on the
 * origin with y counting upward; rect takes a centre and a size, box two opposite corners. The
 * spots of the mould are the exception to hand-set places: they are drawn by lot in spores.
 */
const GREY = '#BFC4C8'
/**
 * Inner colour of the water stain. Both lobes are drawn twice, first in the paint of the entry and
 * then smaller in this colour, which leaves a dark rim: the left one reaches -23 outside and -20
 * inside, so its rim is 3 wide there. Drawing the pale shape first would hide it.
 */
const PALE = flat('#EBD8B2')
/**
 * Names two collections separated by a bar. The first repeats the one given to the folder, so that
 * an entry with this value still names it.
 */
const OUTSIDE = 'InspectionHomeInspection|OutdoorUtilities'
/**
 * Shared by both folders: the panel and the outlet use it among the systems, the exposed wiring
 * among the defects.
 */
const CAUSE = 'InspectionHomeInspection|InvestigationStarters'

/**
 * The breakers sit in five rows at 9.6, 4.8, 0, -4.8 and -9.6, and pair mirrors each to the other
 * column, so only the right one is written out. Parts that stick out of a housing come before it:
 * the pipes of the gas meter start at y 3, inside a body that reaches up to 5, and the body hides
 * their ends.
 */
export const homeSystems = folder(
  'Home Systems',
  { collection: 'InspectionHomeInspection' },
  exhibit(
    'Breaker Panel',
    [
      rect(0, 0, 15, 30, 1),
      rect(0, 0, 12, 26, 0.4, WHITE),
      times(5, (i) =>
        pair(rect(2.8, 9.6 - 4.8 * i, 4.4, 3, 0.2, DARK), rect(1.8, 9.6 - 4.8 * i, 1.2, 2, 0, WHITE)),
      ),
    ],
    { paint: GREY, collection: CAUSE },
  ),
  symbol('Electrical Outlet', [circle(0, 0, 5), [-1.7, 1.7].map((x) => segment(x, -6, x, 6, MAIN))], {
    line: 0.4,
    collection: CAUSE,
    align: 'wall',
  }),
  exhibit(
    'AC Condenser',
    [
      [-13, 13].map((x) => rect(x, -13, 6, 3, 0, DARK)),
      [-7, -3].map((y) => rod(`17,${y} 21,${y},1 21,-14`, 1.2, COPPER)),
      rect(0, 0, 38, 24, 1.6),
      moved(fan(10), -7),
      icon('temaki/snow', 11.4, 3, 11, flat('#1E78C8')),
      [-5, -7.4].map((y) => rect(11.4, y, 10, 0.8, 0, DARK)),
    ],
    { collection: OUTSIDE },
  ),
  exhibit(
    'Electric Meter',
    [
      box(-6, -9, 6, 9, 0.6),
      circle(0, 2, 5, GLASS),
      rect(0, 3.4, 6, 2, 0, WHITE),
      icon('temaki/power', 0, -0.6, 3.4),
      rect(0, -6, 5, 2.4, 0, DARK),
    ],
    { paint: GREY, collection: OUTSIDE },
  ),
  exhibit(
    'Gas Meter',
    [
      pair(rod('6,3 6,7.6,1.4 9,7.6', 1.8, STEEL)),
      shape('-8,-9,3 -8,5,3 8,5,3 8,-9,3'),
      moved(gauge(3), 0, 1),
      icon('temaki/gas', 0, -5.4, 5.4),
    ],
    { paint: '#A9B4BC', collection: OUTSIDE },
  ),
  exhibit(
    'Propane Tank',
    [
      slab(-60, 60, 38, 19),
      pair(segment(42, -19, 42, 19)),
      circle(0, 0, 8, STEEL),
      circle(0, 0, 4, DARK),
      icon('temaki/gas', 26, 0, 20, flat(PALETTE.red)),
    ],
    { line: 1, collection: OUTSIDE },
  ),
  exhibit(
    'Dryer Vent',
    [
      rect(0, 0, 12, 12, 1),
      [3, 0, -3].map((y) => rect(0, y, 9.4, 2, 0, DARK)),
      blob('0.6,-2.6 2,-1.6 3.4,-2.4 4.6,-3.6 4,-5.4 2.4,-5 1,-5.6 0,-4.2', flat('#A9A39B')),
    ],
    {
      backdrop: [
        box(-26, -7, -12, 8, 0.8),
        segment(-26, 5, -12, 5),
        circle(-14.4, 6.5, 0.7, DARK),
        circle(-19, -1.2, 4.8, DARK),
        circle(-19, -1.2, 3.4, GLASS),
        box(-12, -2, -6, 3, 0, STEEL),
        moved(ribs(-11, -7, 4, 5), 0, 0.5),
      ],
    },
  ),
  exhibit(
    'Septic Tank',
    [
      slab(-51, 51, 9, 0, STEEL),
      slab(-42, 42, 60, 2),
      box(-37, -25, 9, 25, 0, filled('#7A5C3E')),
      box(14, -25, 37, 25, 0, filled('#A88962')),
      [-14, 25.5].map((x) => [circle(x, 0, 10, STEEL), slab(x - 4, x + 4, 2, 0, DARK)]),
    ],
    { paint: '#C4BEB2', line: 1, collection: OUTSIDE },
  ),
)

/** The denser, the nearer to the lower left corner of a field of 48 by 36. */
function spores(count: number, style: Style) {
  const between = dice(count)
  return times(count, () => {
    // The product of two draws between 0 and 1 averages a quarter instead of a half, which crowds
    // the spots towards 0 on both axes. A single draw for each would spread them evenly.
    const [x, y] = [between(0, 1) * between(0, 1), between(0, 1) * between(0, 1)]
    // Stretches the unit square over the wall: 0.25 and 0.25 land at -8.5 and -6. The larger
    // coordinate sets how much is taken off the size, here 0.35, so that a spot far out along just
    // one axis shrinks too.
    return circle(50 * x - 21, 36 * y - 15, between(0.8, 3) - 1.4 * Math.max(x, y), style)
  })
}

/**
 * The crack and the holes in the shingles step at quarters of the height, 6 of 24 and 9 of 36, in
 * keeping with the 4 given to bond. Their corners are written by hand, so they must be redrawn
 * when that height or number changes. In the wiring the copper ends come first, and the thicker
 * insulation then covers where they begin.
 */
export const defects = folder(
  'Defects',
  { collection: 'InspectionHomeInspection' },
  exhibit(
    'Foundation Crack',
    [
      rect(0, 0, 60, 24),
      bond(60, 24, 4, 12),
      shape(
        '-24,12 -17,12 -16,6 -6,5 -5,0 6,-1 7,-6 18,-7 19,-12 16,-12 15,-8.4 4,-7.4 3,-2.6 -8,-1.6 -9,3.4 -19,4.6',
        BLACK,
      ),
    ],
    { paint: '#C9C5BC', line: 0.6 },
  ),
  exhibit(
    'Water Stain',
    [
      blob('-23,3 -15,14 -4,15 3,18 14,12 17,4 13,-9 2,-12 -6,-16 -18,-9', PAINT),
      blob('-20,3 -13,11.6 -3,12.4 3,15 12,10 14.4,3 11,-7 1,-9.6 -6,-13 -16,-7', PALE),
      blob('2,6 10,10 20,8 25,0 22,-12 12,-15 4,-9', PAINT),
      blob('4,5.4 10,8 19,6 22.6,0 20,-10 12,-12.6 6,-8', PALE),
      blob('-14,3 -8,8 0,7.6 6,5 5,-2 -6,-6 -12,-3', flat('#DDB67A')),
      blob('9,1 14,4 18,-1 14,-8 9,-5', flat('#DDB67A')),
    ],
    { paint: '#B07C3C', opacity: 0.8 },
  ),
  exhibit(
    'Active Leak',
    [
      box(-12, 4, 12, 10),
      rect(0, 7, 7, 9, 0.6),
      at('-1.4,-0.4 1.6,-5', icon('maki/water', 0, 0, 4.4, flat('#2F86C9'))),
      blob('-10,-10 -5,-8 3,-7.6 11,-9.4 8,-12 -4,-12', WATER),
    ],
    { paint: '#C27A3F' },
  ),
  exhibit('Mold', [joined(spores(70, PAINT)), joined(spores(25, flat('#56684B')))], {
    paint: '#2B2724',
    line: 0.6,
    backdrop: rect(0, 0, 54, 40, 0, filled('#F1EDE2')),
  }),
  exhibit(
    'Exposed Wiring',
    [
      slab(-12, -2, 6, 0.6),
      ['7,6.4 10,7', '7,0 11,0', '7,-6.4 10,-7'].map((end) => rod(end, 0.8, COPPER)),
      rod('-3,1.6 2,4,2 7,6.4', 1.6, SIGNAL_RED),
      rod('-3,0 8,0', 1.6, LIGHT),
      rod('-3,-1.6 2,-4,2 7,-6.4', 1.6, filled('#4F8A5B')),
      moved(flash(7, 3.4, 1.2), 10, 3.4),
    ],
    { paint: '#333333', collection: CAUSE },
  ),
  exhibit(
    'Missing Shingles',
    [
      rect(0, 0, 60, 36),
      bond(60, 36, 4, 12),
      shape('-18,0 -18,9 -12,9 -12,18 0,18 0,9 6,9 6,0 -5,1.4', SOOT),
      shape('18,-18 17,-12 18,-9 30,-9 30,-18', SOOT),
    ],
    { paint: '#8E9AA3', line: 0.6 },
  ),
)
