/** What soles, feet, paws, tyres and tools leave. The toes point to +x. */
import { folder } from '../../catalog'
import {
  BLACK,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  flippedY,
  MAIN,
  moved,
  oval,
  scaled,
  shape,
  tapered,
  times,
  turned,
} from '../../figures'
import { every, linear } from '../../linear'
import { bicycleMark } from '../../parts/pictograms'
import { bootPrint, chevrons, ringed, shoePrint } from '../../parts/things'
import { exhibit } from '../../symbols'

const DARK_PRINT = { paint: '#555555' }
const FOOTPRINT = { ...DARK_PRINT, keywords: 'footprint' }

const heelPrint = [
  blob('2.8,1 5,1.5 7.4,1.3 9,-0.1,0 7,-1.5 4.6,-1.2 2.8,-0.8'),
  shape('0,0.5,0.5 0.9,0.5,0.2 0.9,-0.5,0.2 0,-0.5,0.5'),
]

const partialPrint = [
  shape('0.8,1.8 0,1.1 0.9,0.7 0.3,0 1,-0.5 0.2,-1.2 1,-2 2.6,-2.2,3 4.9,-1.6,1.6 5.1,0.4,1.6 3.4,2.1,2'),
  chevrons(1.2, 1.4, 2.4, 3.4),
]

const barefoot = [
  blob('0,1.1 0.2,1.5 3.4,1 5.4,1.9 7.6,2.2 7.8,-1.8 6,-2 4.4,-0.4 2.6,-0.6 1,-1.6 -0.1,-1.1'),
  [
    [8.9, 1.3, 1.5],
    [9.2, 0.1, 1],
    [8.9, -0.8, 0.9],
    [8.4, -1.55, 0.8],
    [7.7, -2.15, 0.7],
  ].map(([x, y, size]) => oval(x, y, size * 1.15, size)),
]

/** Pads of a finger, from the palm outwards. */
const fingerPads = (x: number, y: number, angle: number, size: number) =>
  moved(
    turned(
      [0.5, 1.55, 2.6].map((at) => oval(at * size, 0, 1.15 * size, 0.95)),
      angle,
    ),
    x,
    y,
  )

const handprint = [
  blob('0.1,1.6 0.6,2.5 3.4,2.6 4.2,1.6 3.6,0.7 2,0.5 0.3,0.5'),
  blob('0,0.3 2,0.3 3.9,0.5 4.2,-1.9 3,-2.3 0.6,-1.9'),
  fingerPads(4, 1.9, 14, 0.96),
  fingerPads(4.1, 0.7, 3, 1.04),
  fingerPads(4, -0.5, -6, 0.98),
  fingerPads(3.6, -1.6, -18, 0.8),
  [0.5, 1.8].map((at) => moved(turned(oval(at, 0, 1.4, 1.05), 52), 1.6, 2.2)),
]

const heelDrags = [4, -4].map((y, i) => [
  tapered(`0,${y} 20,${y + 2} 44,${y - 1.4} 70,${y + 1.6 - i} 96,${y - 0.6}`, [0.6, 2.6, 3.4, 3.6, 5]),
  times(9, (at) => circle(14 + at * 9, y + (at % 2 ? 3.4 : -2.9), 0.4 + (at % 3) * 0.2, DETAIL)),
])

const pawPrint = [
  blob('-0.1,0.5 0,1.1 0.8,1 1.5,0.5 1.6,0 1.5,-0.5 0.8,-1 0,-1.1 -0.1,-0.5 0.2,0'),
  both(
    turned(oval(2.2, 0.36, 1, 0.62), 2),
    turned(oval(1.5, 0.98, 0.95, 0.6), 6),
    [
      [2.86, 0.44],
      [1.98, 1.16],
    ].map(([x, y]) => oval(x, y, 0.26, 0.14, DARK)),
  ),
]

const hoofPrint = both(blob('0.6,0.12 0.4,1.2 1.9,1.3 3,0.3,0 2,0.1', MAIN), oval(0.15, 0.75, 0.3, 0.42))

const pryMark = [
  box(-1, -0.75, 1, 0.75, 0, filled('#D9B98C')),
  [-0.5, 0.56].map((y) => curve(`-1,${y} -0.5,${y * 1.1} 0.5,${y * 0.9} 1,${y}`)),
  shape('0,0.4 -0.6,0.34 -0.6,-0.14 0,-0.2', filled('#F6E8CE')),
  shape('0,0.28 0.56,0.34 0.56,-0.22 0,-0.28', filled('#F6E8CE')),
  shape(
    '-0.09,0.75 -0.09,0.3 -0.2,0.22 -0.14,0.1 -0.26,0 -0.12,-0.14 -0.09,-0.75 0.09,-0.75 0.09,-0.24 0.24,-0.12 0.12,0 0.22,0.14 0.09,0.24 0.09,0.75',
  ),
]

const MUD = '#6D5A48'
const track = (name: string, width: number, ...wrappers: string[]) =>
  linear(name, { width, length: 240, sample: 90, paint: MUD }, ...wrappers)

export const prints = folder(
  'Prints/Tracks',
  { collection: 'PersonPrintsandTracks' },
  exhibit('Shoe Print, Left', shoePrint, { ...FOOTPRINT, line: 0.12 }),
  exhibit('Shoe Print, Right', flippedY(shoePrint), { ...FOOTPRINT, line: 0.12 }),
  exhibit('Fingerprint', ringed(times(6, (i) => oval(0, 0, 0.85 - i * 0.13, 1.25 - i * 0.2, DETAIL))), {
    line: 0.06,
  }),
  exhibit('Boot Print', bootPrint, { ...DARK_PRINT, line: 0.12 }),
  exhibit('High Heel Print', heelPrint, { ...DARK_PRINT, line: 0.12 }),
  exhibit('Partial Shoe Print', partialPrint, { ...DARK_PRINT, line: 0.08 }),
  exhibit(
    'Shoe Print Trail',
    times(6, (i) => moved(i % 2 ? flippedY(shoePrint) : shoePrint, i * 27.6, i % 2 ? -3.6 : 3.6)),
    { ...DARK_PRINT, line: 0.12 },
  ),
  exhibit('Bare Footprint', barefoot, { ...DARK_PRINT, line: 0.1 }),
  exhibit('Handprint', handprint, { ...DARK_PRINT, line: 0.08 }),
  exhibit('Paw Print', pawPrint, DARK_PRINT),
  exhibit('Hoof Print', hoofPrint, DARK_PRINT),
  exhibit('Heel Drag Marks', heelDrags, { paint: MUD, line: 0.3 }),
  exhibit('Pry Mark', pryMark, {
    paint: '#5D4037',
    collection: 'PersonPrintsandTracks|InvestigationCluesandClueTags',
  }),
  linear(
    'Bicycle Tire Track',
    {
      width: 8,
      length: 240,
      sample: 96,
      stroke: MUD,
      backdrop: moved(scaled(bicycleMark(BLACK), 0.6), 22, 12),
    },
    every(60, curve('-30,0 -20,2.6 -10,2.6 10,-2.6 20,-2.6 30,0', MAIN)),
    every(60, curve('-30,0 -20,-3.4 -10,-3.4 10,3.4 20,3.4 30,0', MAIN)),
  ),
  track(
    'Dual Tire Track',
    22,
    [6.6, -6.6].map((y) => every(7, shape('-3,4.4 0,4.4 3,0 0,-4.4 -3,-4.4 0,0', DETAIL), y)).join(''),
  ),
  track(
    'Lugged Tire Track',
    16,
    every(13, shape('-6,3.6 -2,3.6 6,-3.6 2,-3.6', DETAIL), 4.4),
    every(13, shape('-6,-3.6 -2,-3.6 6,3.6 2,3.6', DETAIL), -4.4, 13),
  ),
  track('Crawler Track', 18, every(8, box(-2, -9, 2, 9, 0, DETAIL))),
)
