/** Signs that tell where one is, and in the United States the numbers of roads. */
import { folder } from '../../catalog'
import { arrow, BLACK, flat, moved, oval, rect, shape, WHITE } from '../../figures'
import { aboutY } from '../../outline'
import { lettering, letters } from '../../parts/letters'
import { wheelchairMark } from '../../parts/pictograms'
import { board, IN_RED, PLAIN } from '../../parts/plates'
import { fitted } from './marks'
import { blankSign, sign } from './sign'

const GREEN = '#12864A'

export const routes = folder(
  'Routes/Places',
  {},
  blankSign('Street Name Sign', GREEN, board(36, 9, WHITE), 31, 6),
  blankSign(
    'Interstate Shield',
    '#2477C9',
    [
      shape(aboutY('0,10.6 4.6,11.8,6 9.4,12 13,5,8 12,-5,9 0,-12')),
      shape(aboutY('0,9.6 4.6,10.8,6 9,11 11.1,5.4'), IN_RED),
      letters('INTERSTATE', 0, 7.4, 2.4, WHITE, 18),
    ],
    19,
    10,
    -1.4,
    { turns: 'withLetters' },
  ),
  blankSign(
    'US Route Shield',
    PLAIN,
    [
      rect(0, 0, 24, 24, 1.8, BLACK),
      shape(aboutY('0,10.6 4.4,8.8,3 8,10.6 11,7.4 8.4,3.4,3 11.4,-4,5 7.4,-8.4,5 0,-10.8')),
    ],
    16,
    11,
  ),
  blankSign('State Route Marker', PLAIN, [rect(0, 0, 24, 24, 1.8, BLACK), oval(0, 0, 22, 19)], 16, 11),
  blankSign(
    'Mile Marker',
    GREEN,
    [board(12, 18, WHITE), letters('MILE', 0, 5, 3, WHITE, 8.4)],
    9.4,
    9.4,
    -2.8,
    {
      sample: '12',
      ink: '#FFFFFF',
      turns: 'withLetters',
    },
  ),
  blankSign(
    'Exit Gore Sign',
    GREEN,
    [board(72, 60, WHITE), letters('EXIT', 0, 19, 12, WHITE, 58), arrow('-9,-26 8,-9', 5, 15, WHITE, 11)],
    60,
    16,
    2,
    { sample: '14B', ink: '#FFFFFF', turns: 'withLetters' },
  ),
  sign('Reserved Parking', PLAIN, [
    board(12, 18),
    moved(lettering(1.8, 2.8, 9, flat(GREEN), 'RESERVED', 'PARKING'), 0, 5),
    rect(0, -3, 8.4, 8.4, 0.6, flat('#0B5CAD')),
    fitted(wheelchairMark(WHITE), 7, 7, 0, -3),
  ]),
)
