/** Small tools in the profile in which they lie on a floor. */
import { folder } from '../../catalog'
import {
  around,
  band,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  flat,
  merged,
  pair,
  planks,
  rect,
  ribs,
  rod,
  SIGNAL_YELLOW,
  STEEL,
  shape,
  slab,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX } from '../../outline'
import { PALETTE } from '../../palette'
import { exhibit } from '../../symbols'

const WOOD = '#D7A86E'

const hammer = [
  slab(-6.5, 3.6, 1.1, 0.5),
  slab(-6.5, -2.4, 1.3, 0.6, DARK),
  shape('3.4,-1.4 3.6,-2.2 3,-2.6 3,-3.4 5.4,-3.4 5.4,-2.6 4.8,-2.2 5,0.6 4.6,2 2.4,4.2 2,3.8 3.4,1', STEEL),
]

const crowbar = [
  shape(
    '-12,-1 -10,-0.2,4 8,-0.2 9.6,0,1 10.4,1,1 9.6,2.4,1 7.4,3 7.2,2.4 8.8,1.8,0.4 9.2,1.2,0.4 8.4,0.8,0.4 -10.4,0.8,4 -12,-0.6',
  ),
]

const screwdriver = [
  slab(-0.6, 4.4, 0.34, 0, STEEL),
  shape('4,0.17 4.6,0.3 5,0.26 5,-0.26 4.6,-0.3 4,-0.17', STEEL),
  shape(aboutX('-5,0.4,0.3 -1.6,0.7,0.4 -1.2,0.4,0.2 -0.5,0.5,0.2')),
  planks(-4.4, -1.8, 3, 0.7),
]

const axe = [
  shape('-15,-1.4,0.6 -14.4,0.8,0.6 -8,0.2,9 12,0.7 12,-0.7 -8,-1,9 -13.4,-1.6,1'),
  shape('8.4,1.6 12.6,1.6 12.6,-1.4 14.6,-5.4 10.4,-6.4,9 6.2,-5.4 8.4,-1.4', STEEL),
  curve('6.8,-4.6 10.4,-5.4 14,-4.6'),
]

const wrench = [
  shape(
    '-4.6,0.55,0.5 2,0.5,2 2.9,1.3,1 4.9,1.1 5,0.3 3.6,0.3 3.4,-0.5 4.4,-0.5 4.4,-1.4,0.3 2.8,-1.5,1 1.8,-0.5,2 -4.6,-0.55,0.5',
  ),
  circle(-4.3, 0, 0.24, WHITE),
  rect(2.7, -0.45, 0.9, 0.7, 0.1, DARK),
]

const plierHalf = [
  shape('0.6,0.5 2,0.7,1 4,0.35 4,0.04 1.8,0.04', STEEL),
  shape('0.9,0.55 -0.4,-0.5 -1,-0.9,0.6 -4,-1.5,0.5 -4,-0.9,0.4 -1.4,-0.3,0.6 0,0.5'),
]
const pliers = [both(plierHalf), circle(0.3, 0, 0.5, STEEL), ribs(2.3, 3.8, 5, 0.3)]

const cutterHalf = [
  band('-11.4,3 -3,1.6 4,1', 1.1),
  band('-11.8,3 -7,2.2', 1.6, DARK, 0.6),
  shape('3.6,1.6 6.4,2 9.4,2.4 12,0.8 12,0.1 9,0.1 7.6,0.9 4,0.4', STEEL),
]
const boltCutter = [both(cutterHalf), both(circle(5, 1.1, 0.5, DARK)), circle(8, 0, 0.9, DARK)]

const handSaw = [
  shape('-6,3 12,0.2 12,-1.4 -6,-3', STEEL),
  merged(
    times(24, (i) =>
      shape(
        `${-5.6 + i * 0.73},${-3 + i * 0.065} ${-5.2 + i * 0.73},${-3.6 + i * 0.065} ${-4.87 + i * 0.73},${-2.94 + i * 0.065}`,
        DARK,
      ),
    ),
  ),
  merged(
    shape(
      '-5,3.2,0.6 -7.4,3.4,1 -9.4,2.6,1 -12,3,0.8 -11.2,0.4,1 -12,-2.4,0.8 -9,-3.4,1 -6,-3.2,0.6 -4.4,0,2',
    ),
    shape('-7.2,1.8,0.8 -9.6,1.4,0.8 -9.6,-1.4,0.8 -7.2,-1.8,0.8'),
  ),
]

const shovel = [
  slab(-24, 14, 1.5, 0.6),
  merged(
    shape('-28,2.6,1 -23,1,1 -23,-1,1 -28,-2.6,1', DARK),
    shape('-27,1.4 -24.6,0.7 -24.6,-0.7 -27,-1.4'),
  ),
  shape(aboutX('13,1 14.4,4.4,1 21,4.4,6 28,0,1'), STEEL),
  slab(12, 18, 2, 0.8, STEEL),
]

const lugWrench = [
  [0, 90].map((degrees) => turned(slab(-7, 7, 1), degrees)),
  around(4, slab(5.8, 8, 1.9, 0.3, DARK)),
]

/** From the side, its arm raised: from above it would be a racing car. */
const floorJack = [
  rod('-8,4 -13.4,12.4', 1.1, STEEL),
  shape('-9,2.4 -8,5.2,1 6,9.6,1 9.4,9.4,0.6 9,7.6,0.6 -2,3'),
  shape('5.4,10.4,0.3 11.6,10.4,0.3 10.4,9 6.6,9', DARK),
  shape('-13,2.2,0.6 -12,5.4,1 -6,5.4,1 -3,3.8,1 13,3.4,0.6 13,1.6,0.6'),
  circle(10.4, 2, 2, DARK),
  circle(10.4, 2, 0.8, STEEL),
  circle(-10.6, 1.4, 1.4, DARK),
]

const flashlight = [
  shape(aboutX('-5,0.7,0.3 1.6,0.7 3,1.3 5,1.4,0.2')),
  ribs(-4, 0.6, 9, 1.4),
  slab(4.6, 5.2, 2.8, 0, SIGNAL_YELLOW),
  rect(1.8, 0, 0.9, 0.5, 0.2, DARK),
]

const toolbox = [
  merged(
    shape('-5,4.6 -4,7.6,0.8 4,7.6,0.8 5,4.6', DARK),
    shape('-3.8,4.6 -3.2,6.4,0.4 3.2,6.4,0.4 3.8,4.6'),
  ),
  box(-10, -2.4, 10, 2, 0.6),
  box(-10, 1, 10, 4.8, 0.8),
  pair(box(4.6, -0.4, 6.8, 2, 0.2, STEEL)),
]

const wheelbarrow = [
  both(rod('-29,10 -6,8 20,2.4', 1.8, filled(WOOD)), rod('-29,10 -22,9.4', 2.6, DARK)),
  slab(16, 29, 4, 1.6, DARK),
  shape(aboutX('-14,10,3 8,13,4 17,8,3 17,0')),
  shape(aboutX('-10,6.6,2 6,8.6,2 11,5,2 11,0'), DETAIL),
]

export const handTools = folder(
  'Hand Tools',
  {},
  exhibit('Hammer', hammer, { paint: WOOD }),
  exhibit('Crowbar', crowbar, { paint: PALETTE.red }),
  exhibit('Screwdriver', screwdriver, { paint: PALETTE.amber }),
  exhibit('Axe', axe, { paint: WOOD }),
  exhibit('Adjustable Wrench', wrench, { paint: '#CFD8DC' }),
  exhibit('Pliers', pliers, { paint: PALETTE.red }),
  exhibit('Bolt Cutter', boltCutter, { paint: PALETTE.red }),
  exhibit('Hand Saw', handSaw, { paint: WOOD }),
  exhibit('Shovel', shovel, { paint: WOOD, line: 0.5 }),
  exhibit('Lug Wrench', lugWrench, { paint: '#CFD8DC' }),
  exhibit('Floor Jack', floorJack, { paint: PALETTE.red }),
  exhibit('Flashlight', flashlight, {
    paint: '#616161',
    backdrop: shape(aboutX('5.2,1.4 12,4 12,0'), flat('#FFF59D')),
  }),
  exhibit('Toolbox', toolbox, { paint: PALETTE.red }),
  exhibit('Wheelbarrow', wheelbarrow, { paint: '#81A78A', line: 0.6 }),
)
