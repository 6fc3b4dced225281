/** Where a vegetation fire began, how it moved, what was built against it, and who stood where. */
import { folder } from '../../catalog'
import {
  arrow,
  BLACK,
  box,
  circle,
  DARK,
  MAIN,
  moved,
  pair,
  rect,
  ring,
  rod,
  SIGNAL_YELLOW,
  scaled,
  shape,
  turned,
  WHITE,
} from '../../figures'
import { every, linear, rail } from '../../linear'
import { PALETTE } from '../../palette'
import { flames } from '../../parts/flames'
import { letters } from '../../parts/letters'
import { eye } from '../../parts/pictograms'
import { BLUE, cross, GREEN, RED } from '../../parts/plates'
import { symbol } from '../../symbols'
import { disc, square } from './emergency'

const PURPLE = '#7B2D8E'
const IN = { line: 1 }

/** Behind its arrow, and leaning with the wind. */
const burning = (lean: number) => moved(turned(flames(0, -11, 22), lean), -14)

const fire = folder(
  'Fire',
  {},
  symbol('Wildfire Origin', [ring(24, 19.5, MAIN), turned({ ...cross(15, 2.6), style: MAIN }, 45)], {
    paint: RED,
    ...IN,
  }),
  symbol('Advancing Fire Arrow', [burning(-24), arrow('-4,0 24,0', 10, 22, MAIN, 14)], { paint: RED, ...IN }),
  symbol(
    'Lateral Fire Arrow',
    [burning(0), arrow('-4,0 24,0', 10, 22, MAIN, 14), box(-2, -1.6, 10, 1.6, 0, WHITE)],
    {
      paint: PALETTE.yellow,
      ...IN,
    },
  ),
  symbol(
    'Backing Fire Arrow',
    [burning(24), [-3, 4].map((x) => box(x, -4, x + 4.5, 4)), arrow('11,0 24,0', 8, 17, MAIN, 10)],
    {
      paint: BLUE,
      ...IN,
    },
  ),
  symbol('Spot Fire', [ring(24, 19, MAIN), circle(0, 0, 9)], { paint: RED, ...IN }),
  linear(
    'Uncontrolled Fire Edge',
    { width: 24, length: 240, stroke: RED, paint: RED },
    rail(0, { 'stroke-width': 5 }),
    every(20, rect(0, 0, 4, 10), -7),
  ),
)

const INK_LINE = { width: 24, length: 240, paint: '#000000' }
const controlLines = folder(
  'Control Lines',
  {},
  linear('Completed Dozer Line', INK_LINE, every(24, turned(cross(15, 2, BLACK), 45))),
  linear(
    'Completed Hand Line',
    INK_LINE,
    every(48, shape('-9,-12 -9,12 -5,12 -5,2 5,2 5,12 9,12 9,-12 5,-12 5,-2 -5,-2 -5,-12', BLACK)),
    every(48, rect(0, 0, 14, 4, 0, BLACK), 0, 0),
  ),
  linear(
    'Burnout Line',
    INK_LINE,
    rail(0, { 'stroke-width': 4 }),
    every(24, rect(0, 0, 4, 12, 0, BLACK), 6),
    every(24, circle(0, 0, 3, BLACK), 8, 0),
  ),
  symbol('Division Break', pair(rod('18,24 7,10,20 7,-10,20 18,-24', 5, BLACK)), {
    ...IN,
    collection: 'MappingWildLand|MappingMarkings',
  }),
)

const ON_BLUE = { paint: BLUE, ...IN }
const beside = (text: string) => letters(text, 12, 0, 20, BLACK, 23)
const facilities = folder(
  'Facilities',
  {},
  symbol('Drop Point', [rect(-13, 0, 22, 22), beside('DP')], ON_BLUE),
  symbol('Helispot', [circle(-13, 0, 11), beside('H-1')], { paint: PURPLE, ...IN }),
  symbol('Helibase', [ring(24, 19.5, MAIN), letters('H', 0, 0, 25, MAIN)], { paint: PURPLE, ...IN }),
  symbol('Fire Camp', [square, shape('-20,-15 -2,17 0,14 2,17 20,-15 6,-15 0,1 -6,-15', WHITE)], ON_BLUE),
  symbol(
    'Road Closure Point',
    [
      square,
      shape('-20,-24 -6,24 6,24 20,-24', DARK),
      [-17, 0, 15].map((y) => rect(0, y, 3, 8, 0, SIGNAL_YELLOW)),
      turned(cross(22, 4, WHITE), 45),
    ],
    ON_BLUE,
  ),
  symbol('Lookout Post', [square, scaled(eye, 2.1)], ON_BLUE),
  symbol('Safety Zone', [disc, letters('SZ', 0, 0, 21, WHITE, 34)], { paint: GREEN, ...IN }),
)

export const wildland = folder('Wildland', { collection: 'MappingWildLand' }, fire, controlLines, facilities)
