/** By the convention that most countries have signed; the colours and sizes are those of Europe. */
import { folder, type Listing } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  band,
  box,
  circle,
  type Drawing,
  filled,
  flat,
  flippedX,
  moved,
  pair,
  polygon,
  rect,
  ring,
  scaled,
  shape,
  times,
  turned,
  WHITE,
} from '../../figures'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { bicycleMark, walker } from '../../parts/pictograms'
import { BLUE, board, cross, IN_RED, PLAIN, RED, stop, YELLOW } from '../../parts/plates'
import {
  bend,
  carFromBehind,
  chevron,
  children,
  circulation,
  doubleBend,
  leapingDeer,
  lights,
  oncoming,
  rightTurn,
  sideRoad,
  skidding,
  tJunction,
  uTurn,
  worker,
} from './marks'
import {
  blankSign,
  blueDisc,
  DISC,
  danger,
  discText,
  metric,
  redRing,
  standing,
  struck,
  triangle,
} from './sign'

/**
 * Regions are joined by a bar in one string. This list goes to the whole folder, while a sign that
 * some of these countries lack or draw differently states a shorter one.
 */
export const EVERYWHERE = { region: 'MS-Metric|ES|GB|IT|EG|SA|TW' }
/** All of them but Great Britain and Taiwan, which drive or write otherwise. */
const CONVENTION = { region: 'MS-Metric|ES|IT|EG|SA' }
/**
 * Keeps Taiwan, unlike CONVENTION. It marks signs that Great Britain has in a form of its own,
 * such as No Overtaking, which is mirrored there. limitRegion reads the bare string from it.
 */
const NOT_IN_BRITAIN = { region: 'MS-Metric|ES|IT|EG|SA|TW' }
/**
 * Each list is written out in full and none is derived from another, so a new region has to be
 * added to each one that should have it.
 */
export const NOT_IN_TAIWAN = { region: 'MS-Metric|ES|GB|IT|EG|SA' }

/**
 * The red car comes first and lands at -4.2, the black one at 4.2. A car 24 wide scaled by 0.31 is
 * 7.4 wide, so the step of 8.4 leaves a gap of about 1. The British sign mirrors the pair, which
 * swaps the two sides.
 */
export const overtaking = [IN_RED, BLACK].map((style, i) =>
  moved(scaled(carFromBehind(style), 0.31), 8.4 * i - 4.2),
)

/** A text between arrow heads, for what has to pass below. */
export const heightLimit = (name: string, sample: string, more: Listing) =>
  blankSign(name, PLAIN, redRing(around(2, shape('-3,8.4 3,8.4 0,4.4', BLACK))), 17, 7.6, 0, {
    sample,
    ...more,
  })

/**
 * The disc is shrunk about the origin before it is raised, so its centre ends at exactly 0,4 and
 * leaves room for the word below. Both texts are parameters because the British zone sign uses the
 * same layout with another number and word.
 */
export const zone = (value: string, word: string) => [
  board(24, 32),
  moved(scaled([ring(DISC, 9.3, IN_RED), discText(value)], 0.86), 0, 4),
  letters(word, 0, -11, 4.4, BLACK, 18),
]

/** Beside red it would vanish in a print without colour. */
const LIGHT_BLUE = '#3F8FE0'

/**
 * Signs to the left are mostly mirrored from those to the right. For No Left Turn the finished
 * sign is flipped, so its bar leans the other way as well. Stop leaves out Egypt, Saudi Arabia and
 * Taiwan, whose own folders hold one in their script. An empty list in struck gives No Parking its
 * ring and bar with no mark beneath. In the Height Limit one arrow head is given, with its tip at
 * 4.4, and around adds the opposite one, so the text fits between the tips.
 */
const regulatory = folder(
  'Regulatory',
  {},
  metric('Stop', RED, scaled(stop, 1.18), { region: 'MS-Metric|ES|GB|IT' }),
  metric('Give Way', PLAIN, triangle(-90), { ...CONVENTION, keywords: 'yield' }),
  metric(
    'Priority Road',
    PLAIN,
    [polygon(4, 16.7, 0, 1.4), polygon(4, 11, 0, 0.4, flat(YELLOW))],
    CONVENTION,
  ),
  metric('No Entry', RED, [circle(0, 0, DISC), rect(0, 0, 18.6, 4.4, 0, WHITE)]),
  metric('Closed to Vehicles', PLAIN, redRing(), NOT_IN_TAIWAN),
  metric('No Goods Vehicles', PLAIN, redRing(icon('temaki/truck', 0, 0, 14)), NOT_IN_TAIWAN),
  heightLimit('Height Limit', '3.5 m', { ...NOT_IN_BRITAIN, file: 'Metric_Height_Limit' }),
  metric('No Left Turn', PLAIN, flippedX(struck(rightTurn))),
  metric('No Right Turn', PLAIN, struck(rightTurn)),
  metric('No U-Turn', PLAIN, struck(uTurn(BLACK))),
  metric('No Overtaking', PLAIN, redRing(overtaking), NOT_IN_BRITAIN),
  metric(
    'Yield to Oncoming',
    PLAIN,
    redRing(arrow('-3.4,6.8 -3.4,-7', 3, 7, BLACK, 5.6), arrow('3.8,-5 3.8,5.6', 2.2, 5.4, IN_RED, 4.6)),
    CONVENTION,
  ),
  metric('No Parking', BLUE, struck([])),
  metric('No Stopping', LIGHT_BLUE, [
    circle(0, 0, DISC),
    turned(cross(10, 1.2, IN_RED), 45),
    ring(DISC, 9.4, IN_RED),
  ]),
  metric('Dead End Street', BLUE, [
    board(23.6, 23.6, WHITE),
    rect(0, -1.6, 4.4, 16, 0, WHITE),
    rect(0, 6.4, 15, 4.4, 0, filled(RED)),
  ]),
  metric('Ahead Only', BLUE, blueDisc(arrow('0,-8.6 0,9', 3, 9, WHITE, 7))),
  metric('Mandatory Left Turn', BLUE, blueDisc(arrow('8.6,0 -9,0', 3, 9, WHITE, 7))),
  metric('Mandatory Right Turn', BLUE, blueDisc(arrow('-8.6,0 9,0', 3, 9, WHITE, 7))),
  metric('Keep Right', BLUE, blueDisc(arrow('-6,6 6.4,-6.4', 3, 9, WHITE, 7))),
  metric('Pass Left Side', BLUE, blueDisc(arrow('6,6 -6.4,-6.4', 3, 9, WHITE, 7))),
  metric('Roundabout', BLUE, blueDisc(scaled(circulation(WHITE), 0.9)), NOT_IN_BRITAIN),
  blankSign('Kilometer Marker', PLAIN, [board(12, 18), letters('km', 0, 4.6, 3)], 9.4, 9.4, -2.8, {
    sample: '12',
    turns: 'withLetters',
    ...NOT_IN_BRITAIN,
  }),
  metric('One Way', BLUE, [board(23.6, 23.6, WHITE), arrow('0,-8.6 0,9', 4, 11, WHITE, 8)]),
  metric(
    'One-Way Arrow, Italy',
    BLUE,
    [
      rect(0, 0, 39, 10, 0.8),
      arrow('-18,0 18,0', 5, 9, WHITE, 7),
      letters('SENSO UNICO', -3.4, 0, 3, flat(BLUE), 26),
    ],
    { region: 'IT' },
  ),
  metric(
    'Pedestrian Crossing',
    BLUE,
    [
      board(23.6, 23.6, WHITE),
      shape('-9.4,-8 9.4,-8 0,9', WHITE),
      pair([1.6, 5].map((x) => box(x - 1, -7.4, x + 1, -6, 0, BLACK))),
      moved(scaled(walker(BLACK), 0.26), 0, -0.8),
    ],
    CONVENTION,
  ),
)

/**
 * Called while speedLimits is being built, at load, so the region constants must be declared
 * further up; a const read before its line throws. The checks depend on their order, each taking
 * only what the ones before let through.
 */
function limitRegion(value: number) {
  // Limits from 10 to 70 state no region of their own.
  if (value <= 70) return undefined
  // Reached by 80, 90, 100 and 110.
  if (value <= 110) return NOT_IN_BRITAIN.region
  // Of the values made below, 120 and 130 get this far, and 130 takes the shorter list. A larger
  // one would take it too, which is why 140 for Saudi Arabia is listed on its own among the
  // national signs.
  return value === 120 ? CONVENTION.region : 'MS-Metric|IT'
}

/**
 * The bars of End of Limits are chords of the disc: at height y the full chord is twice the root
 * of DISC² - y², and taking off 0.6 stops each end 0.3 short of the edge. They are turned about
 * the centre of the disc, so they still fit afterwards. DISC has to stay above 3.2, or the root of
 * the outer bars is not a number.
 */
const speedLimits = folder(
  'Speed Limits',
  {},
  times(13, (i) => {
    // Runs from 10 for i = 0 to 130 for i = 12.
    const value = 10 + 10 * i
    // The name is the same for all thirteen, and the number travels beside it as value. The file
    // name holds the number too, as in Limit_30_km_h, which keeps the files apart.
    return metric('Limit {}', PLAIN, redRing(discText(`${value}`)), {
      value,
      region: limitRegion(value),
      file: `Limit_${value}_km_h`,
    })
  }),
  metric(
    'End of Limits',
    PLAIN,
    [
      circle(0, 0, DISC),
      [-3.2, -1.6, 0, 1.6, 3.2].map((y) =>
        turned(rect(0, y, 2 * Math.sqrt(DISC ** 2 - y * y) - 0.6, 0.7, 0, BLACK), 45),
      ),
    ],
    CONVENTION,
  ),
  metric('30 Zone', PLAIN, zone('30', 'ZONA'), { region: 'ES|IT' }),
)

/**
 * Scales before it lowers, so the shift is 0.4 at any size. The size is picked by hand for each
 * mark, which should therefore be drawn about the origin.
 */
const marked = (size: number, mark: Drawing) => moved(scaled(mark, size), 0, -0.4)
/** Half as wide as it says. */
const hump = (x: number, half: number) =>
  shape(`${x - half},0 ${x - half * 0.4},6,4 ${x + half * 0.4},6,4 ${x + half},0`, BLACK)
/**
 * The stripes narrow and lean inwards as they go up, as if seen along the road. The one at 10 runs
 * from 7.6 to 12 at the bottom and from 6 to 9.6 at the top, because the upper corners start from
 * x * 0.8.
 */
const crossing = [
  [-10, -3.4, 3.4, 10].map((x) =>
    shape(`${x - 2.4},0 ${x + 2},0 ${x * 0.8 + 1.6},4 ${x * 0.8 - 2},4`, BLACK),
  ),
  moved(scaled(walker(BLACK), 0.64), 0, 17.4),
]

/**
 * Road Works comes twice: on a plain ground for MS-Metric, Great Britain and Egypt, and on yellow
 * for Spain, Italy and Saudi Arabia. The two lists must not overlap, or a country would have both;
 * Taiwan has its own elsewhere. The humps of Uneven Road are 6 to each side of -7 and 7, so they
 * end at -1 and 1 and leave a dip of 2 between them.
 */
const warnings = folder(
  'Warning',
  {},
  danger(
    'Danger',
    marked(1, [shape('-1.3,7,1.2 1.3,7,1.2 0.7,-2,0.6 -0.7,-2,0.6', BLACK), circle(0, -4.4, 1.3, BLACK)]),
  ),
  danger('Curve Left', marked(0.52, flippedX(bend))),
  danger('Curve Right', marked(0.52, bend)),
  danger('Double Bend', standing(doubleBend, 12, 15)),
  danger('Crossroads', marked(0.55, moved(turned(cross(10, 1.8), 45), 0, -2)), CONVENTION),
  danger(
    'Priority Crossroads',
    standing([arrow('0,-11 0,12', 5.4, 12, BLACK, 8.4), rect(0, -4.4, 23, 2.6, 0, BLACK)], 14, 15),
    CONVENTION,
  ),
  danger('Side Road Ahead', standing(sideRoad, 9, 13), { region: 'GB|TW' }),
  danger('T-Junction Ahead', standing(tJunction, 11, 11), { region: 'GB|TW' }),
  danger('Roundabout Ahead', standing(circulation(BLACK), 13, 12), NOT_IN_BRITAIN),
  danger('Oncoming Traffic', standing(oncoming, 13, 13), NOT_IN_BRITAIN),
  danger('Signal Ahead', marked(0.54, lights)),
  danger('Pedestrians Ahead', standing(crossing, 15, 14)),
  danger('Children', marked(0.42, moved(children, 0, 2))),
  danger('Cyclists Ahead', standing(scaled(bicycleMark(BLACK), -1, 1), 14.4, 9)),
  danger('Narrow Road', standing(pair(band('7,-9 7,-3,3 2.6,3,3 2.6,10', 2.8, BLACK)), 12, 12)),
  danger('Slippery Road', marked(0.56, skidding)),
  blankSign('Steep Descent', PLAIN, [triangle(90), shape('-8,-6 -8,-0.4 9.6,-6', BLACK)], 10, 6.2, 2, {
    sample: '10%',
    ...NOT_IN_TAIWAN,
    file: 'Metric_Steep_Descent',
  }),
  danger('Road Hump', standing([hump(0, 8), rect(0, -0.8, 26, 1.8, 0, BLACK)], 16, 8)),
  danger('Uneven Road', standing([hump(-7, 6), hump(7, 6), rect(0, -0.8, 30, 1.8, 0, BLACK)], 17, 8)),
  danger('Rockfall', standing(flippedX(icon('temaki/cliff-falling-rocks', 0, 0, 12)), 13, 11)),
  danger('Wild Animals', standing(leapingDeer, 13, 10)),
  danger('Road Works', standing(worker), { region: 'MS-Metric|GB|EG' }),
  metric('Road Works, Yellow', YELLOW, [triangle(90), standing(worker)], { region: 'ES|IT|SA' }),
  metric('Curve Chevron, Black', '#1A1A1A', [rect(0, 0, 24, 24, 1), chevron(WHITE)], {
    region: 'MS-Metric|GB|IT',
  }),
  metric(
    'Curve Chevron, Blue',
    '#12408F',
    [rect(0, 0, 32, 16, 1), [-10, -0.4, 9.2].map((x) => moved(scaled(chevron(WHITE), 0.8), x))],
    { region: 'ES' },
  ),
)

/**
 * The national signs import zone, heightLimit and overtaking from here and use them as they load,
 * so importing anything back from there would close a circle.
 */
export const international = folder('International', EVERYWHERE, regulatory, speedLimits, warnings)
