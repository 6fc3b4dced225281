/** What the fire service finds in a building, by its abbreviations. */
import { folder } from '../../catalog'
import {
  BLACK,
  box,
  circle,
  type Drawing,
  MAIN,
  moved,
  pair,
  polygon,
  rod,
  segment,
  shape,
  WHITE,
} from '../../figures'
import { letters } from '../../parts/letters'
import { symbol } from '../../symbols'
import { disc, INK, square } from './emergency'

const lettered = (frame: Drawing, text: string, name: string) =>
  symbol(`${name} Symbol`, [frame, letters(text, 0, 0, 20, BLACK, 34)], INK)
const octagon = polygon(8, 25.98, 22.5)

export const fireService = folder(
  'Fire Service',
  { collection: 'MappingNFPA' },
  folder(
    'Access/Alarm',
    {},
    lettered(square, 'FD', 'Fire Dept Access'),
    lettered(square, 'K', 'Key Box'),
    lettered(square, 'RA', 'Roof Access'),
    symbol(
      'Smoke Vent Symbol',
      [
        square,
        letters('SV', 0, -11, 15, BLACK, 30),
        [-11, 0, 11].map((x) =>
          moved([rod('0,1 3,5,3 -3,11,3 0,15', 2, BLACK), shape('-3.4,14 3.4,14 0,20', BLACK)], x),
        ),
      ],
      INK,
    ),
    lettered(square, 'AP', 'Annunciator Panel'),
  ),
  folder(
    'Detection/Extinguishing',
    {},
    lettered(octagon, 'SD', 'Smoke Detector'),
    lettered(octagon, 'HD', 'Heat Detector'),
    lettered(octagon, 'PS', 'Pull Station'),
    symbol(
      'Fire Extinguisher Symbol',
      [shape('-24,-22 24,-22 0,22'), letters('ABC', 0, -13, 10, BLACK, 26)],
      {
        ...INK,
      },
    ),
    symbol('Sprinkler Head Symbol', [segment(-24, 0, 24, 0, MAIN), circle(0, 0, 12)], { line: 2 }),
  ),
  folder(
    'Water Supply',
    {},
    symbol('Hydrant Symbol', [box(-24, 2, 24, 8, 0, BLACK), box(-7, -24, 7, 0, 0, BLACK), circle(0, 5, 18)], {
      ...INK,
    }),
    symbol('FDC Symbol', [rod('0,-22 0,0', 5, BLACK), pair(rod('0,0 14,14', 5, BLACK), circle(16, 15, 8))], {
      ...INK,
      file: 'Fire_Dept_Connection_Symbol',
    }),
    symbol(
      'Standpipe Symbol',
      [
        box(8, -5, 20, 5, 0, BLACK),
        box(19, -9, 24, 9, 1, BLACK),
        circle(-6, 0, 18),
        letters('SP', -6, 0, 15, WHITE, 26),
      ],
      { ...INK, paint: '#000000' },
    ),
    lettered(disc, 'SR', 'Sprinkler Riser'),
    lettered(disc, 'HC', 'Hose Cabinet'),
    lettered(disc, 'FP', 'Fire Pump'),
    symbol(
      'Post Indicator Valve Symbol',
      [shape('-22,-22 -22,0 22,-22 22,0'), rod('0,-11 0,12', 3, BLACK), circle(0, 15, 8)],
      INK,
    ),
  ),
)
