/** Rails, fences and gates. */
import { folder } from '../../catalog'
import {
  BLACK,
  band,
  box,
  circle,
  DARK,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  rect,
  SIGNAL_YELLOW,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  stripes,
  turned,
} from '../../figures'
import { PALETTE } from '../../palette'
import { symbol } from '../../symbols'
import * as lines from '../lines'

/** As the guardrail that is drawn along a path has them: posts behind two lines. */
const guardrail = (axis: string, ...posts: [x: number, y: number, angle?: number][]) => [
  posts.map(([x, y, angle = 0]) => turned(rect(x, y - 9, 6, 12, 0, BLACK), angle, x, y)),
  band(axis, 5),
]

/** Standing open at its hinge in the origin, with the arc that it sweeps. */
const leaf = (length: number) => [
  line(`0,${length} ${length},${length},${length} ${length},0`),
  rect(0, length / 2, 7, length),
  spread(length * 0.2, length * 0.8, 4, (y) => segment(-3.5, y, 3.5, y)),
  rect(0, 0, 13, 13, 0, DARK),
]

/**
 * Parts are listed from back to front, so each terminal, hinge block or plate covers the ends
 * drawn before it: the yellow plate of Guardrail End spans x 97 to 127 and hides the rail's end at
 * 100. A leaf of 126 hinged at 0 sweeps to x 126, just at the face of the post at 132, which is 13
 * wide and starts at 125.5. In Double Gate the leaf of 84 is moved to -88 and ends its sweep at
 * -4, so the mirrored halves leave a gap of 8. The bent rail's middle post turns by 50 about its
 * point on the rail and stays attached.
 */
export const barriers = folder(
  'Barriers/Fences',
  { collection: 'OutdoorBarriers', keywords: 'barrier' },
  lines.barriers,
  symbol('Guardrail End', [
    guardrail('-125,0 100,0', [-100, 0], [-40, 0], [20, 0], [80, 0]),
    rect(112, 0, 30, 30, 0, SIGNAL_YELLOW),
    ['97,-15 97,-4 116,15 127,15', '108,-15 119,-15 127,-7 127,4'].map((stripe) => shape(stripe, BLACK)),
  ]),
  symbol(
    'Damaged Guardrail',
    guardrail(
      '-150,14 -70,14,30 -20,-26,26 30,-26,26 80,14,30 150,14',
      [-130, 14],
      [-80, 14],
      [4, -26, 50],
      [90, 14],
      [136, 14],
    ),
    { collection: 'OutdoorBarriers|InvestigationCollision' },
  ),
  symbol('Gate', [
    segment(-40, 0, 0, 0, MAIN),
    segment(132, 0, 172, 0, MAIN),
    leaf(126),
    rect(132, 0, 13, 13, 0, DARK),
  ]),
  symbol('Double Gate', pair(segment(-116, 0, -88, 0, MAIN), moved(leaf(84), -88))),
  symbol(
    'Barrier Arm',
    [
      slab(0, 130, 7, 1),
      stripes(12, 130, 6, 24, PALETTE.red),
      rect(-4, 0, 22, 22, 2, SIGNAL_YELLOW),
      circle(0, 0, 5, DARK),
    ],
    { isAnchored: true },
  ),
  symbol(
    'Bollard',
    [
      oval(0, 0, 16, 5, DARK),
      shape('-4.5,0 -4.5,36,4.5 4.5,36,4.5 4.5,0'),
      [12, 22].map((y) => box(-4.5, y, 4.5, y + 4.6, 0, DARK)),
    ],
    { paint: PALETTE.yellow, line: 0.7 },
  ),
  symbol(
    'Crowd Barrier',
    [
      pair(box(28, 0, 40, 3, 1, DARK)),
      merged(rect(0, 23, 92, 38, 6), rect(0, 23, 87, 33, 4)),
      spread(-36, 36, 13, (x) => box(x - 0.8, 6, x + 0.8, 40, 0, STEEL)),
    ],
    { paint: '#BDBDBD', line: 0.8 },
  ),
)
