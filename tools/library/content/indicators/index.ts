/** Arrows and marks that explain a diagram. They aren't things, and have a size that reads at 1 in = 20 ft. */
import { folder } from '../../catalog'
import { around, arrow, circle, DETAIL, flippedY, MAIN, shape, turned } from '../../figures'
import { letters } from '../../parts/letters'
import { recorded } from '../../recorded'
import { symbol } from '../../symbols'

const SOLID = { fill: '#000000' }
const INK = { paint: '#000000' }
const point = (length: number, width: number) => [
  shape(`0,0 ${width},${width} 0,${length}`),
  shape(`0,0 ${-width},${width} 0,${length}`, SOLID),
]

const turn = arrow('0,0 110,0,60 110,100', 8, 30, MAIN, 36)
const spin = arrow('20,-50 -50,-50,50 -50,50,50 50,50,50 50,-40', 7, 26, MAIN, 32)

export const indicators = folder(
  'Indicators/Arrows',
  { collection: 'InvestigationIndicatorsandArrows', keywords: 'arrow' },
  symbol(
    'North Arrow',
    [shape('0,-40 34,-68 0,62'), shape('0,-40 -34,-68 0,62', SOLID), letters('N', 0, 92, 40)],
    { keywords: 'compass' },
  ),
  symbol(
    'North Circle',
    [circle(0, 0, 60), shape('0,58 36,-46 0,-24 -36,-46', SOLID), letters('N', 0, 88, 36)],
    { keywords: 'compass' },
  ),
  symbol(
    'Compass Rose',
    [
      circle(0, 0, 46),
      circle(0, 0, 40, DETAIL),
      turned(around(4, point(52, 9)), 45),
      around(4, point(80, 13)),
      letters('N', 0, 104, 32),
    ],
    { keywords: 'north' },
  ),
  symbol('Direction of Travel', arrow('0,0 120,0', 8, 30, MAIN, 36), { ...INK, align: 'lane' }),
  symbol('Turning Left', turn, INK),
  symbol('Turning Right', flippedY(turn), INK),
  symbol('Clockwise Rotation', spin, INK),
  symbol('Counterclockwise Rotation', flippedY(spin), INK),
)

const numbered = (name: string, frame: 'callout' | 'circle' | 'ellipse' | 'rectangle', tip: string) =>
  recorded(name, { kind: 'number', frame }, { tip })

export const labels = folder(
  'Labels',
  { collection: 'NumberedShapeLabels' },
  numbered('Numbered Callout', 'callout', 'A Callout shape with automatic numbering'),
  numbered('Numbered Circle', 'circle', 'A Circle shape with automatic numbering'),
  numbered('Numbered Ellipse', 'ellipse', 'An Ellipse shape with automatic numbering'),
  numbered('Numbered Rectangle', 'rectangle', 'A Rectangle shape with automatic numbering'),
)
