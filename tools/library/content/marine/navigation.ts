/** Buoys and beacons, drawn afloat and from the side, and what charts warn of. */
import { folder } from '../../catalog'
import {
  BLACK,
  box,
  circle,
  DARK,
  DARK_WOOD,
  type Drawing,
  figuresOf,
  filled,
  flat,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polar,
  polygon,
  rect,
  ring,
  rod,
  type Style,
  scaled,
  segment,
  shape,
  spread,
  times,
  turned,
  WHITE,
} from '../../figures'
import { every, linear, rail } from '../../linear'
import { PALETTE } from '../../palette'
import { lettering, letters } from '../../parts/letters'
import { BLUE, cross, ORANGE, YELLOW } from '../../parts/plates'
import { afloat } from '../../parts/water'
import { exhibit, symbol } from '../../symbols'

/** A dark green and a light red, which a print without colour tells apart. */
const [GREEN, RED] = ['#006E32', PALETTE.litRed]
const BLACK_PAINT = '#1A1A1A'

const buoy = (name: string, paint: string, width: number, ...drawing: Drawing[]) =>
  symbol(name, [drawing, afloat(width)], { paint })

/** With a number that is typed, in a room about that height. */
const numbered = (
  name: string,
  paint: string,
  drawing: Drawing,
  sample: string,
  [y, width, height]: readonly [number, number, number],
) => {
  const text = { left: -width / 2, right: width / 2, bottom: y - height / 2, top: y + height / 2 }
  return exhibit(name, drawing, { paint, text: { ...text, sample, ink: '#FFFFFF' } })
}

const can = [rod('-4,60 -4,65,3 4,65,3 4,60', 2, DARK), box(-18, 0, 18, 60, 2)]
const nun = [rod('-3,60 -3,65,3 3,65,3 3,60', 2, DARK), shape('-18,0 -18,24 -5,60,2 5,60,2 18,24 18,0')]

/** An open tower on a round float, with a lamp that is lit. */
const lighted = [
  pair(
    [20, 50].map((angle) =>
      rod(
        [[...polar(14, angle)], [...polar(24, angle)]].map(([x, y]) => [x!, y! + 122] as const),
        2.4,
        DARK,
      ),
    ),
  ),
  box(-6, 114, 6, 130, 4),
  pair(rod('20,20 9,112', 5, MAIN), rod('19,26 -15,62', 3, MAIN)),
  box(-13, 106, 13, 113, 1),
  rect(0, 74, 27, 30, 2),
  box(-30, 0, 30, 24, 8),
  afloat(60),
]

/** On a pile, with a lighter border. */
const daybeacon = (board: (size: number, style?: Style) => Drawing) => [
  box(-4, 0, 4, 78, 0, DARK_WOOD),
  board(1),
  merged(figuresOf(board(0.9, WHITE)), figuresOf(board(0.8))),
  afloat(26),
]
const squareBoard = (size: number, style?: Style) => moved(rect(0, 0, 36 * size, 36 * size, 0, style), 0, 84)
const triangleBoard = (size: number, style?: Style) =>
  moved(scaled(shape('-21,-12 21,-12 0,24', style), size), 0, 78)

/** A pillar in bands from its top, and what it carries. */
const pillar = (name: string, bands: readonly string[], top: Drawing, taper = 14) => {
  const half = (y: number) => 12 + taper * (1 - y / 84)
  const slice = (low: number, high: number, style?: Style) =>
    shape(`${-half(low)},${low} ${-half(high)},${high} ${half(high)},${high} ${half(low)},${low}`, style)
  const step = 84 / bands.length
  return buoy(
    name,
    bands[0],
    60,
    box(-1.5, 84, 1.5, 138, 0, DARK),
    slice(0, 84),
    bands.slice(1).map((colour, i) => slice(84 - (i + 2) * step, 84 - (i + 1) * step, flat(colour))),
    moved(top, 0, 92),
  )
}

const up = (y: number) => shape(`-15,${y} 0,${y + 24} 15,${y}`, BLACK)
const down = (y: number) => shape(`-15,${y + 24} 0,${y} 15,${y + 24}`, BLACK)
const ball = (y: number, style = BLACK) => circle(0, y + 12, 12, style)

const ON_WHITE = { fill: ORANGE, line: 'hair' } as const
const ruling = (...mark: Drawing[]) => [
  box(-9, 0, 9, 42, 5),
  [5.4, 36].map((y) => rect(0, y, 18, 2.6, 0, ON_WHITE)),
  moved(mark, 0, 20.6),
]
const rule = (name: string, ...mark: Drawing[]) => buoy(name, '#FFFFFF', 18, ruling(mark))
const openDiamond = merged(polygon(4, 11, 0, 0, ON_WHITE), polygon(4, 8.6, 0))

const channelMarks = folder(
  'Channel Marks',
  {},
  numbered('Green Can Buoy', GREEN, [can, afloat(36)], '1', [33, 34, 40]),
  numbered('Red Nun Buoy', RED, [nun, afloat(36)], '2', [25, 28, 32]),
  numbered('Green Daybeacon', GREEN, daybeacon(squareBoard), '5', [84, 27, 28]),
  numbered('Red Daybeacon', RED, daybeacon(triangleBoard), '6', [76, 18, 18]),
  numbered('Green Lighted Buoy', GREEN, lighted, '3', [74, 26, 28]),
  numbered('Red Lighted Buoy', RED, lighted, '4', [74, 26, 28]),
  buoy('Junction Can Buoy', GREEN, 36, can, rect(0, 32, 36, 20, 0, filled(RED))),
  buoy('Junction Nun Buoy', RED, 36, nun, shape('-18,20 -18,24 -11.5,42 11.5,42 18,24 18,20', filled(GREEN))),
  pillar('Port Buoy, Region A', [RED], rect(0, 17, 30, 34), 3),
  pillar('Starboard Buoy, Region A', [GREEN], shape('-20,0 0,38 20,0')),
  symbol('Lighthouse', [
    pair(shape('30,790 150,850 150,740', filled('#FFF1A8'))),
    shape('-90,0 -54,720 54,720 90,0'),
    [
      [0, 144],
      [288, 432],
      [576, 720],
    ].map(([low, high]) => {
      const h = (y: number) => 90 - y / 20
      return shape(`${-h(low)},${low} ${-h(high)},${high} ${h(high)},${high} ${h(low)},${low}`, filled(RED))
    }),
    box(-74, 720, 74, 744, 0, DARK),
    box(-40, 744, 40, 836, 0, filled('#FFF1A8')),
    spread(-40, 40, 4, (x) => segment(x, 744, x, 836)),
    shape('-52,836 0,900 52,836', DARK),
  ]),
)

const waterwayRules = folder(
  'Waterway Rules',
  {},
  rule('No Wake Buoy', ring(8.6, 7, ON_WHITE), lettering(3, 3.8, 11, BLACK, 'SLOW', 'NO', 'WAKE')),
  exhibit('Danger Buoy', [ruling(openDiamond), afloat(18)], {
    text: { left: -5.2, right: 5.2, bottom: 17.4, top: 23.8, sample: 'ROCK' },
  }),
  rule(
    'Keep Out Buoy',
    moved(scaled([openDiamond, turned(cross(7.4, 1.9, ON_WHITE), 45)], 0.8), 0, 4.4),
    letters('NO BOATS', 0, -8.8, 3.6, BLACK, 15),
  ),
  buoy(
    'Mooring Buoy',
    '#FFFFFF',
    30,
    rod('-4,28 -4,37,4 4,37,4 4,28', 2, DARK),
    circle(0, 15, 15),
    shape('-14.4,11 -14.4,19 14.4,19 14.4,11', filled(BLUE)),
  ),
  linear(
    'Swim Area Rope',
    { width: 9, length: 240, paint: '#FFFFFF', sample: 60 },
    rail(0, { stroke: '#1F6FBF', 'stroke-width': 2 }),
    every(40, oval(0, 0, 13, 9)),
    every(40, oval(0, 0, 13, 9, filled(BLUE)), 0, 0),
  ),
)

const dotted = (width: number, height: number) =>
  times(20, (i) => {
    const [x, y] = polar(0.5, i * 18)
    return circle(x * width, y * height, 1.5, BLACK)
  })

const hazardMarks = folder(
  'Hazard Marks',
  {},
  pillar('North Cardinal Mark', [BLACK_PAINT, YELLOW], [up(0), up(25)]),
  pillar('East Cardinal Mark', [BLACK_PAINT, YELLOW, BLACK_PAINT], [down(0), up(27)]),
  pillar('South Cardinal Mark', [YELLOW, BLACK_PAINT], [down(0), down(25)]),
  pillar('West Cardinal Mark', [YELLOW, BLACK_PAINT, YELLOW], [up(0), down(24)]),
  pillar('Isolated Danger Mark', [BLACK_PAINT, RED, BLACK_PAINT], [ball(0), ball(25)]),
  pillar(
    'Safe Water Mark',
    ['#FFFFFF'],
    [
      moved(
        [-12, 0, 12].map((x) =>
          shape(`${x * 1.5 - 4},0 ${x * 0.7 - 2},84 ${x * 0.7 + 2},84 ${x * 1.5 + 4},0`, flat(RED)),
        ),
        0,
        -92,
      ),
      ball(4, flat(RED)),
    ],
  ),
  pillar('Special Mark', [YELLOW], moved(turned({ ...cross(18, 4), style: MAIN }, 45), 0, 18)),
  symbol(
    'Chart Wreck',
    [
      dotted(45, 34),
      rect(0, 0, 32, 2.4, 0, BLACK),
      rect(0, 0, 2.4, 22, 0, BLACK),
      [-8, 8].map((x) => rect(x, 0, 2.4, 14, 0, BLACK)),
    ],
    { line: 1 },
  ),
  symbol('Chart Rock, Underwater', [dotted(45, 45), cross(14, 1.4)], { line: 1 }),
  symbol(
    'Chart Rock, Uncovers',
    [dotted(45, 45), [0, 60, 120].map((angle) => turned(rect(0, 0, 29, 2.8, 0, BLACK), angle))],
    { line: 1 },
  ),
)

export const navigation = folder(
  'Navigation',
  { collection: 'MarineWaterNavigation' },
  channelMarks,
  waterwayRules,
  hazardMarks,
)
