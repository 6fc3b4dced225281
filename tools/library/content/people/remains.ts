/** Parts of a body, and bones. */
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
import { fingernails, openHand } from '../../parts/body'
import { joined } from '../../parts/joined'
import { exhibit } from '../../symbols'
import { headSide } from './bodyCharts'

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

const torso = [
  blob([
    ...torn([28, -2.2], [28, 2.2], 2, -0.6),
    ...readCorners('26.6,2.6,0.6 25.6,7,2'),
    ...torn([24.4, 8], [20.4, 7.4], 2, -0.6),
    ...readCorners('13,5 7,6.6'),
    ...torn([3.4, 8], [0.6, 1], 3, -0.6),
    ...torn([0.6, -1], [3.4, -8], 3, -0.6),
    ...readCorners('7,-6.6 13,-5'),
    ...torn([20.4, -7.4], [24.4, -8], 2, -0.6),
    ...readCorners('25.6,-7,2 26.6,-2.6,0.6'),
  ]),
  circle(9.6, 0, 0.5, DARK),
  both(curve('26,0.8 25,3 25.2,6'), curve('20.4,0.6 18.4,3 20.4,6')),
  segment(18, 0, 12, 0),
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

const KEYS = { keywords: 'body' }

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
