/** What is painted on lanes, in its standard size. Traffic moves along +x. */
import { folder, type Listing } from '../../catalog'
import {
  arrow,
  BLACK,
  band,
  both,
  box,
  type Drawing,
  flippedY,
  MAIN,
  merged,
  moved,
  rect,
  scaled,
  shape,
  spread,
  turned,
  WHITE,
} from '../../figures'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { bicycleMark, wheelchairMark } from '../../parts/pictograms'
import { symbol } from '../../symbols'

/** Paint is drawn long, for drivers see it from low above the road. */
const word = (text: string, width: number, height = 96) =>
  turned(scaled(letters(text, 0, 0, 40, MAIN, width), 1, height / 40), -90)

/**
 * The shaft is 12 wide, from y -6 to 6, and bends towards +y, which is left for traffic along +x;
 * the tip is at 76,50. Flipping y gives the right turn.
 */
const left = shape('0,-6 58,-6,s 78,20 96,14 76,50 36,36 56,28 46,6,s 0,6')
/**
 * Runs from the +y side of the shaft over the tip at 153,0 to the -y side, so an outline must
 * arrive along y 6 and go back along y -6.
 */
const STRAIGHT = '100,6 100,20 153,0 100,-20 100,-6'
/**
 * Lists the corners of a side arrow from where it leaves the shaft at x 26 to where it rejoins it
 * at x 58. A negative sign puts a minus behind the first comma, so 46,6,s becomes 46,-6,s and the
 * suffix survives. This works because the y values here are all positive.
 */
const branch = (sign: number) =>
  ['26,6', '46,6,s', '54,28', '34,36', '74,52', '94,16', '76,21', '68,10,s', '58,6'].map((corner) =>
    sign > 0 ? corner : corner.replace(',', ',-'),
  )
/**
 * Goes out along the left edge, round the branch and the head, then straight back along y -6.
 */
const straightLeft = shape(`0,6 ${branch(1).join(' ')} ${STRAIGHT} 0,-6`)
/**
 * Mirrored about y 0. The corner at 62,0 is the notch where the two arms part, in place of a head.
 */
const leftRight = shape(
  `0,6 46,6,s 56,28 36,36 76,50 96,14 78,20 72,6,s 62,0 72,-6,s 78,-20 96,-14 76,-50 36,-36 56,-28 46,-6,s 0,-6`,
)
/**
 * The second branch is reversed because the outline is then on its way back from the head, and
 * must meet x 58 before x 26; in the listed order it would cross itself.
 */
const allWays = shape(`0,6 ${branch(1).join(' ')} ${STRAIGHT} ${branch(-1).reverse().join(' ')} 0,-6`)

/** Black, as the stripes of a street are. */
export const marking = (name: string, drawing: Drawing, more: Listing = {}) =>
  symbol(name, drawing, { align: 'lane', paint: '#000000', line: 0.5, ...more })

/** The outline of a box in one piece. */
export const frame = (length: number, width: number, line: number) =>
  merged(rect(0, 0, length, width), rect(0, 0, length - 2 * line, width - 2 * line))

/**
 * Points along +x and is 7 thick. For x 38 the tip is at 59 and for x 54 the inner notch is at 68,
 * which leaves 9 between the pair used for shared lanes.
 */
const chevron = (x: number) => shape(`${x},20 ${x + 7},20 ${x + 21},0 ${x + 7},-20 ${x},-20 ${x + 14},0`)
/**
 * Scaled before it is turned, so that 1.5 stretches the height, which then lies along the lane,
 * and 0.6 narrows the width.
 */
const bicycle = turned(scaled(bicycleMark(MAIN), 0.6, 1.5), -90)

/**
 * Yield Line places four triangles 36 apart, each 24 wide, with the points at x 0 facing the
 * traffic that arrives. Accessible Parking calls symbol directly, because marking would add the
 * lane alignment that it does without.
 */
export const laneMarkers = folder(
  'Lane Markers',
  { collection: 'RoadwayLaneMarkers|Streets', keywords: 'marking' },
  marking('Straight Arrow', arrow('0,0 114,0', 12, 42, MAIN, 60)),
  marking('Left Turn Arrow', left),
  marking('Right Turn Arrow', flippedY(left)),
  marking('Straight or Left Arrow', straightLeft),
  marking('Straight or Right Arrow', flippedY(straightLeft)),
  marking('Left or Right Arrow', leftRight),
  marking('Three-Way Arrow', allWays),
  marking('U-Turn Arrow', arrow('0,0 110,0,24 110,48,24 24,48', 11, 36, MAIN, 44)),
  marking('Merge Left Arrow', arrow('0,0 90,0,160 200,44', 12, 46, MAIN, 76)),
  marking('Merge Right Arrow', arrow('0,0 90,0,160 200,-44', 12, 46, MAIN, 76)),
  marking('ONLY Marking', word('ONLY', 71), { file: 'ONLY' }),
  marking('STOP Marking', word('STOP', 82), { file: 'STOP' }),
  marking('SLOW Marking', word('SLOW', 88), { file: 'SLOW' }),
  marking('SCHOOL Marking', word('SCHOOL', 112, 120), { file: 'SCHOOL' }),
  marking('BUS Marking', word('BUS', 64), { file: 'BUS' }),
  marking('YIELD Marking', word('YIELD', 74)),
  marking('XING Marking', word('XING', 70)),
  marking('AHEAD Marking', word('AHEAD', 88)),
  marking('Stop Bar', box(0, -72, 24, 72)),
  marking(
    'Yield Line',
    spread(-54, 54, 4, (y) => shape(`0,${y} 36,${y - 12} 36,${y + 12}`)),
  ),
  marking('Bicycle Marking', [bicycle, arrow('56,0 128,0', 6, 22, MAIN, 30)]),
  marking('Shared Lane Marking', [bicycle, chevron(38), chevron(54)]),
  marking('Railway Marking', [
    shape('-120,48 -120,32 -24,0 -120,-32 -120,-48 0,-8 120,-48 120,-32 24,0 120,32 120,48 0,8'),
    [-36, 36].map((y) => moved(word('R', 19, 72), 0, y)),
  ]),
  marking('Carpool Diamond', merged(shape('-72,0 0,20 72,0 0,-20'), shape('-50,0 0,14 50,0 0,-14'))),
  symbol(
    'Accessible Parking',
    [box(-24, -24, 24, 24, 2), wheelchairMark({ fill: '#FFFFFF', line: 'hair' })],
    { paint: '#1E5AC8' },
  ),
)

/**
 * Handed over whole as the listing of the four markings for this region.
 */
const TAIWAN = { region: 'TW' }

/**
 * The hatching ends at y 31 and -31, where the border strips begin, and its outer bars reach x 115
 * of 120. KEEP lies at x 40 and CLEAR at -40, so a driver passes over CLEAR first and sees KEEP
 * above it; at 64 long each, they are 16 apart.
 */
export const surfaceMarkings = folder(
  'Surface Markings',
  { collection: 'RoadwayLaneMarkers', keywords: 'marking' },
  marking('Hatched Area', [
    both(box(-120, 31, 120, 36)),
    spread(-92, 92, 7, (x) => band(`${x - 23},-31 ${x + 23},31`, 11)),
  ]),
  marking('KEEP CLEAR Marking', [moved(word('KEEP', 78, 64), 40), moved(word('CLEAR', 96, 64), -40)]),
  symbol(
    'Bike Box',
    [
      rect(0, 0, 144, 168),
      box(60, -84, 72, 84, 0, BLACK),
      moved(turned(scaled(bicycleMark(WHITE), 1.5, 2.2), -90), -8),
    ],
    { paint: '#43A867', align: 'lane', region: 'US|GB' },
  ),
  marking('Give Way Triangle', merged(shape('-74,0 74,24.5 74,-24.5'), shape('-42,0 66,17 66,-17')), {
    region: 'GB|ES|IT|TW',
  }),
  marking('Zigzag Lines', both(band('-120,42 -90,72 -60,42 -30,72 0,42 30,72 60,42 90,72 120,42', 7)), {
    region: 'GB',
  }),
  marking('Stop Marking, Arabic', turned(letters('قف', 0, 0, 78, MAIN, 112), -90), { region: 'EG|SA' }),
  marking('Stop Marking, Taiwan', word('停', 39, 98), TAIWAN),
  marking('Slow Marking, Taiwan', word('慢', 39, 98), TAIWAN),
  marking(
    'Motorcycle Waiting Box',
    [frame(118, 157, 4), turned(scaled(icon('temaki/motorcycle', 0, 0, 104, MAIN), 1.2, 1.35), -90)],
    TAIWAN,
  ),
  marking(
    'Two-Stage Turn Box',
    [
      frame(118, 59, 4),
      icon('maki/scooter', 24, -2, 40, MAIN),
      arrow('-12,-20 -12,8,4 -44,8', 6, 20, MAIN, 14),
    ],
    TAIWAN,
  ),
)
