/** Marks to lay on body charts. Small wounds are larger than life, or they would vanish there. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  band,
  blob,
  box,
  circle,
  type Drawing,
  dice,
  filled,
  flat,
  line,
  MAIN,
  moved,
  PAINT,
  polar,
  polygon,
  rect,
  type Style,
  scaled,
  segment,
  shape,
  spread,
  star,
  tapered,
  times,
  turned,
} from '../../figures'
import { beside, readCorners } from '../../outline'
import { anchor } from '../../parts/pictograms'
import { ragged, strewn } from '../../parts/scatter'
import { symbol } from '../../symbols'

const SKIN = '#C98B7B'
const WOUND = '#A94442'
const mark = (name: string, paint: string, ...drawing: Drawing[]) =>
  symbol(name, drawing, { paint, line: 0.09 })

/** Pointed at both ends. */
const cutOf = (length: number, width: number, style: Style = MAIN) =>
  shape(`0,0 ${length / 2},${width},s ${length},0 ${length / 2},${-width},s`, style)

/** Deep inside. */
const DEPTH = flat('#5E1F1F')

const scrapes = times(15, (i) => {
  const y = (i - 7) * 0.28
  const half = 2.9 * Math.sqrt(1 - (y / 2.2) ** 2) + 0.2
  return moved(cutOf(half * (i % 3 ? 1.5 : 1.9), 0.16, PAINT), -half + (i % 4) * 0.3, y)
})

const burn = [
  blob(ragged(3.5, 15, 5, 0.8, 0.72)),
  blob(ragged(2.3, 11, 9, 0.7, 0.72), flat('#B5483A')),
  ['-1.2,0.7', '0.9,1', '1.4,-0.6', '-0.4,-0.8', '-2.5,-0.4', '2.5,0.7'].map((at, i) =>
    readCorners(at).map(([x, y]) => circle(x, y, 0.34 + (i % 3) * 0.1, filled('#FFF1E6'))),
  ),
]

const laceration = [
  shape(
    '-2.5,0 -1.6,0.3 -1.3,0.05 -0.7,0.75 -0.3,0.5 0.3,0.9 0.8,0.35 1.4,0.6 2.5,0.2 1.5,-0.15 1.2,-0.5 0.5,-0.3 0.1,-0.8 -0.6,-0.4 -1,-0.6 -1.5,-0.2',
  ),
  ['-1.2,0.3 -0.9,-0.5', '-0.2,0.7 0.1,-0.6', '0.9,0.8 1.1,-0.4'].map((strand) =>
    band(strand, 0.14, filled(SKIN)),
  ),
]

const exitWound = [around(6, shape('0.8,-0.5 2,0 0.8,0.5')), star(6, 1.35, 0.6, BLACK)]
const shotgun = [
  polygon(10, 1.7, 0, 0),
  blob(
    times(20, (i) => polar(i % 2 ? 1 : 1.5, i * 18)),
    BLACK,
  ),
  times(14, (i) => {
    const [x, y] = polar(2.6 + (i % 3) * 0.55, i * 25.7)
    return circle(x, y, 0.27, BLACK)
  }),
]
const stippling = times(110, (i) => {
  const chance = dice(i + 3)
  const [x, y] = polar(1 + 2 * chance(0, 1) ** 0.7, chance(0, 360) + i * 137.5)
  return circle(x, y, 0.08, BLACK)
})

const bite = [1, -1].map((side) =>
  times(7, (i) => {
    const degrees = 25 + (130 * i) / 6
    const [x, y] = polar(1, degrees)
    return moved(
      turned(rect(0, 0, 0.26, i === 1 || i === 5 ? 0.4 : 0.54, 0.1), degrees),
      x * 1.9,
      side * (0.2 + y * 1.4),
    )
  }),
)

const dicing = strewn(19, 6.4, 4.4, (seed) =>
  seed % 3 ? shape('0,0 0.6,0 0.6,0.12 0.12,0.12 0.12,0.5 0,0.5', BLACK) : box(0, 0, 0.36, 0.3, 0, BLACK),
)

const ligature = [
  band('-6,-0.5 -3,0.3,9 3,0.3,9 6,-0.5', 0.8),
  spread(-5.2, 5.2, 17, (x) =>
    segment(x - 0.2, -0.1 - Math.abs(x) * 0.06, x + 0.2, 0.6 - Math.abs(x) * 0.06),
  ),
]

/** The edges of the webbing leave the strongest marks. */
const webbing = (axis: string) => [band(axis, 2.6), [0.8, -0.8].map((at) => line(beside(axis, at)))]
const beltMark = [webbing('-13,-4.6 -6,-5.8,9 6,-5.8,9 13,-4.6'), webbing('-9,-5.4 10,7')]

const brokenBone = [
  shape(
    '-0.3,0.7 -2.4,0.6,1 -3,1.3,0.6 -3.7,0.6,0.5 -3.4,0 -3.7,-0.6,0.5 -3,-1.3,0.6 -2.4,-0.6,1 -0.6,-0.7 -0.2,-0.3 -0.6,0 -0.1,0.3',
  ),
  moved(
    turned(
      shape(
        '0.4,0.7 0.7,0.3 0.2,0 0.6,-0.3 0.3,-0.7 2.4,-0.6,1 3,-1.3,0.6 3.7,-0.6,0.5 3.4,0 3.7,0.6,0.5 3,1.3,0.6 2.4,0.6,1',
      ),
      -14,
    ),
    0.2,
    0.2,
  ),
]

const needles = [
  tapered('-2.6,-0.1 -1,0.1 1,-0.1 2.6,0.1', [0.16, 0.22, 0.22, 0.16], filled('#90A4C8')),
  spread(-2, 2, 5, (x) => [circle(x, 0, 0.34), circle(x, 0, 0.13, BLACK)]),
]

export const injuries = folder(
  'Injury Marks',
  { collection: 'PersonInjury' },
  mark('Abrasion', WOUND, scrapes),
  mark(
    'Bruise',
    '#9575CD',
    blob(ragged(2.6, 9, 3, 0.84, 0.8), flat('#D8CF9A')),
    blob(ragged(2.1, 9, 6, 0.84, 0.8), PAINT),
    blob(ragged(1.2, 8, 8, 0.8, 0.8), flat('#5E35A0')),
  ),
  mark('Cut', WOUND, cutOf(5, 0.9), moved(cutOf(4, 0.45, DEPTH), 0.5)),
  mark('Laceration', WOUND, laceration),
  mark(
    'Stab Wound',
    WOUND,
    shape('0,0 1.8,0.75,s 3,0.6 3,-0.6 1.8,-0.75,s'),
    shape('0.6,0 1.8,0.34,s 2.74,0.3 2.74,-0.3 1.8,-0.34,s', DEPTH),
  ),
  mark('Entry Wound', SKIN, circle(0, 0, 1.25), circle(0, 0, 0.62, BLACK)),
  mark('Exit Wound', SKIN, exitWound),
  mark('Shotgun Wound', SKIN, shotgun),
  mark('Powder Stippling', SKIN, stippling),
  mark('Burn', '#E59A86', burn),
  mark('Bite Mark', WOUND, bite),
  mark(
    'Scratches',
    WOUND,
    spread(-1.1, 1.1, 4, (y) =>
      tapered(`-3,${y * 0.7 - 0.3} 0,${y + 0.5} 3,${y * 1.2 - 0.3}`, [0.06, 0.3, 0.06], PAINT),
    ),
  ),
  mark(
    'Tramline Bruise',
    '#7E57A2',
    [0.65, -0.65].map((y) => rect(0, y, 8, 0.7, 0.35, PAINT)),
  ),
  mark('Ligature Mark', SKIN, ligature),
  mark('Seat Belt Mark', '#B39DDB', beltMark),
  mark('Dicing Cuts', SKIN, dicing),
  mark('Needle Marks', '#F3C9BE', needles),
  mark('Fracture', '#FFF8E1', brokenBone),
  mark('Tattoo', SKIN, scaled(anchor(BLACK), 0.12)),
)
