/** Parts of a body that lie by themselves. */
import { folder } from '../../catalog'
import {
  blob,
  both,
  circle,
  curve,
  DARK,
  DETAIL,
  moved,
  oval,
  scaled,
  segment,
  spread,
  turned,
} from '../../figures'
import { type Corner, readCorners } from '../../outline'
import { joined } from '../../parts/joined'
import { exhibit } from '../../symbols'
import { fingernails, headSide, openHand } from './bodyCharts'

const HAIR = '-8,30 7.6,30.8 10.4,26,0 2.4,24.4 1.4,19,0 -2.4,22 -4,15,0 -7.4,9,0 -11.6,13 -12.6,25'

/** Torn off between two points. */
function torn(from: Corner, to: Corner, teeth: number, depth: number): Corner[] {
  const [dx, dy] = [to[0] - from[0], to[1] - from[1]]
  const length = Math.hypot(dx, dy)
  return spread(0, 1, 2 * teeth + 1, (t): Corner => {
    const out = Math.round(t * 2 * teeth) % 2 ? depth : 0
    return [from[0] + dx * t + (dy / length) * out, from[1] + dy * t - (dx / length) * out, 0]
  })
}

/** The stump of the neck at +x. */
const torso = [
  blob([
    ...torn([28, -2.4], [28, 2.4], 2, -0.5),
    ...readCorners('25.4,2.4,1 24.6,5.6,2'),
    ...torn([23.4, 8], [18.6, 7], 3, -0.5),
    ...readCorners('12,4.4 6,5.6'),
    ...torn([3.4, 8], [0.6, 1.4], 3, -0.5),
    ...readCorners('2.4,0,0.6'),
    ...torn([0.6, -1.4], [3.4, -8], 3, -0.5),
    ...readCorners('6,-5.6 12,-4.4'),
    ...torn([18.6, -7], [23.4, -8], 3, -0.5),
    ...readCorners('24.6,-5.6,2 25.4,-2.4,1'),
  ]),
  circle(8.6, 0, 0.4, DARK),
  both(curve('24.4,0.8 23.6,3 23.8,6'), curve('18.8,0.6 17,3 18.6,6')),
  segment(17, 0, 11, 0),
]

const arm = joined(
  blob([...torn([0, -2.6], [0, 2.6], 2, -1), ...readCorners('11,2.9 21,0.8,0 21,-1.6,0 11,-1.9')]),
  moved(turned(openHand, -10), 21.4, -0.4),
)
const leg = [
  blob([
    ...torn([0, -4], [0, 4], 3, -1.2),
    ...readCorners(
      '12,4.6 19,3.4 26,3.2 33,0.8 34,4 35.6,6,1 37,5.4,1 36.8,-3.4,1.4 33,-3 24,-1.6 18,-2 10,-4',
    ),
  ]),
  curve('17.4,2 19,0.6 17.4,-0.8'),
]
const finger = [
  blob([...torn([0, -0.4], [0, 0.4], 2, -0.16), ...readCorners('1.4,0.42 3,0.4 3,-0.4 1.4,-0.42')]),
  [1, 1.1, 1.95, 2.05].map((x) => segment(x, -0.25, x, 0.25)),
  oval(2.66, 0, 0.5, 0.46, DETAIL),
]
const foot = [
  blob([
    ...torn([3.4, 6], [0.4, 6], 2, -0.5),
    ...readCorners('0.8,3.4 -0.2,1 0.6,0 4,0.5 9.4,0 10.2,0.8 9.4,1.7 6,2.8 3.8,4'),
  ]),
  [8.2, 8.9].map((x) => curve(`${x},0.3 ${x - 0.3},0.8 ${x},1.3`)),
  circle(2, 2.6, 0.4, DETAIL),
]

const KEYS = { keywords: 'dead body' }

export const bodyPartsFound = folder(
  'Body Parts',
  { collection: 'PersonBodyandParts' },
  exhibit('Head', scaled([headSide(torn([6, 0.6], [-10, 0.6], 4, -1.6)), blob(HAIR, DARK)], 1 / 3), KEYS),
  exhibit('Torso', torso, KEYS),
  exhibit('Arm', arm, KEYS),
  exhibit('Hand', [openHand, fingernails], KEYS),
  exhibit('Finger', finger, KEYS),
  exhibit('Leg', leg, KEYS),
  exhibit('Foot', foot, KEYS),
)
