/** How the scene is run. */
import { folder } from '../../catalog'
import { around, BLACK, box, circle, moved, shape, turned } from '../../figures'
import { letters } from '../../parts/letters'
import { standingPerson } from '../../parts/pictograms'
import { symbol } from '../../symbols'
import { disc, INK, square } from './emergency'

const EVERYWHERE = 'MappingMarkings|MappingERS|MappingWildLand'

/** The bar lies on the building's side. */
const side = (letter: string, angle: number) =>
  symbol(
    `Side ${letter}`,
    [
      square,
      turned(box(-24, 17, 24, 24, 0, BLACK), angle),
      turned(moved(turned(letters(letter, 0, 0, 26), -angle), 0, -3.5), angle),
    ],
    INK,
  )

export const command = folder(
  'Command',
  { collection: 'MappingMarkings|MappingERS' },
  symbol('Command Post', [square, shape('-24,-24 24,-24 24,24', BLACK)], { ...INK, collection: EVERYWHERE }),
  symbol('Staging Area', [disc, letters('S', 0, 0, 30)], { ...INK, collection: EVERYWHERE }),
  symbol('Incident Base', [disc, letters('B', 0, 0, 30)], { ...INK, collection: EVERYWHERE }),
  side('A', 0),
  side('B', -90),
  side('C', 180),
  side('D', 90),
  symbol(
    'Point Last Seen',
    [
      around(4, box(-0.8, 14, 0.8, 24, 0, BLACK)),
      circle(0, 0, 18),
      standingPerson(0, -7, 0.56),
      letters('PLS', 0, -12, 5),
    ],
    INK,
  ),
)
