/** What a collision leaves on the road. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  blob,
  circle,
  DARK,
  DETAIL,
  filled,
  GLASS,
  HEAD_LAMP,
  line,
  MAIN,
  merged,
  polar,
  rect,
  STEEL,
  type Style,
  segment,
  shape,
  times,
  turned,
} from '../../figures'
import { aboutY } from '../../outline'
import { ragged, strewn } from '../../parts/scatter'
import { exhibit } from '../../symbols'
import { tireMarks } from '../lines'

const shard = (size: number, corners: number, style: Style) => (seed: number) =>
  shape(ragged(size * (0.55 + ((seed * 7) % 10) / 20), corners, seed, 0.5, 0.75), style)

const burst = shape(times(24, (i) => polar(i % 2 ? 13 : i % 4 ? 22 : 30, i * 15)))

const marks = folder(
  'Impact/Debris',
  { collection: 'InvestigationCollision' },
  exhibit('Point of Impact', [burst, circle(0, 0, 3.5, BLACK)], { paint: '#FFD600', keywords: 'crash' }),
  exhibit(
    'Impact Cross',
    [circle(0, 0, 18), turned([segment(-18, 0, 18, 0, MAIN), segment(0, -18, 0, 18, MAIN)], 45)],
    { line: 2, keywords: 'crash' },
  ),
  exhibit(
    'Debris',
    [merged(strewn(17, 96, 56, shard(9, 5, DETAIL))), merged(strewn(11, 108, 66, shard(4, 4, DARK)))],
    { paint: '#A6A6A6' },
  ),
  exhibit('Broken Glass', merged(strewn(34, 66, 42, shard(5.6, 3, DETAIL))), {
    paint: '#BFDDF2',
    keywords: 'debris',
  }),
  exhibit(
    'Fluid Spill',
    [
      blob(ragged(44, 13, 4, 0.55, 0.62)),
      blob(ragged(20, 8, 9, 0.6, 0.5), DETAIL),
      circle(44, -14, 3.4),
      circle(-40, 17, 2.6),
    ],
    { paint: '#B9C7CF', line: 1, keywords: 'oil|water' },
  ),
  exhibit(
    'Gouge',
    [
      shape('-18,0 -9,2 -5,1.2 3,3.2 12,2 18,0.4 13,-2.4 6,-1.6 0,-3 -8,-1.2'),
      shape('-8,5 2,6.4 12,5.6 3,4.8'),
      shape('-12,-4.4 -2,-5 8,-5.6 -3,-6.4'),
    ],
    {
      paint: '#333333',
      collection: 'RoadwayMarks',
    },
  ),
  exhibit(
    'Scrape Marks',
    ['-30,6 -8,7 22,5.6', '-22,2.4 4,3 30,2', '-28,-1.4 0,-0.8 16,-1.8', '-14,-5 8,-4.6 26,-6'].map(
      (corners) => line(corners, MAIN),
    ),
    { line: 1, collection: 'RoadwayMarks' },
  ),
)

const parts = folder(
  'Vehicle Parts',
  { collection: 'VehicleParts', keywords: 'debris' },
  exhibit(
    'Tire',
    [
      circle(0, 0, 13.5, DARK),
      circle(0, 0, 8.6),
      around(5, shape('3.4,1 7,2.6,1 7,-2.6,1 3.4,-1', DARK)),
      circle(0, 0, 1.6, DETAIL),
    ],
    { keywords: 'wheel' },
  ),
  exhibit(
    'Bumper',
    [shape(aboutY('18,8,s 34,6,9 35,-10,1 31,-10,1 29,0,5 16,2,s')), rect(0, 5, 12, 2.4, 0.5, STEEL)],
    { line: 1 },
  ),
  exhibit('Headlamp', [
    shape('-9,-3.6,2.4 -9,3.2,2.4 1,4.4,9 11,2.6,1 6,-3.6,2.4', GLASS),
    shape('4.6,3 9.4,2.3,0.5 5.6,-2.6,0.6 4.6,-2.6', filled('#FF9D1A')),
    circle(-3.6, 0, 3.1, STEEL),
    circle(-3.6, 0, 2, HEAD_LAMP),
  ]),
  exhibit('License Plate', [rect(0, 0, 12, 6, 0.6), [-4, 4].map((x) => circle(x, 2.3, 0.25, DARK))], {
    text: { left: -5.5, right: 5.5, bottom: -2.6, top: 1.8 },
  }),
)

export const collision = folder(
  'Collision',
  {},
  marks,
  folder('Tire Marks', { collection: 'RoadwayMarks', keywords: 'tire|skid' }, tireMarks),
  parts,
)
