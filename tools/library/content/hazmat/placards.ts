/** Placards after 49 CFR 172 and ADR. They are larger than they are, so that one can read them in a diagram. */
import { folder } from '../../catalog'
import {
  around,
  BLACK,
  box,
  circle,
  type Drawing,
  merged,
  moved,
  polygon,
  rect,
  ring,
  type Style,
  scaled,
  shape,
  spread,
  turned,
  WHITE,
} from '../../figures'
import type { Corner } from '../../outline'
import { icon } from '../../parts/icons'
import { lettering, letters } from '../../parts/letters'
import { GREEN, IN_RED, ORANGE, PLAIN, RED, YELLOW } from '../../parts/plates'
import { symbol } from '../../symbols'
import { trefoil } from './radiation'

/** Lighter than that of signs: in grey, too, one tells it from red. */
export const BLUE = '#0072CE'

/**
 * The one place where the line width is set for placards, panels and marks alike.
 */
export const plate = (name: string, paint: string, face: Drawing) => symbol(name, face, { paint, line: 0.8 })

/**
 * The inset is measured square to the sides. Moving a side in by 1 draws the corner in by about
 * 1.41, the root of 2, so an inset of 1.3 leaves a radius of 22.17.
 */
export const diamond = (inset: number, style?: Style) => polygon(4, 24 - inset * 1.41, 0, 1, style)
/**
 * A band 0.6 wide, left where the inner diamond is cut out of the outer one.
 */
const border = (ink: Style) => merged(diamond(1.3, ink), diamond(1.9))

/** Over what may be painted, and under the border. */
const upperHalf = (style: Style) => shape('-23.4,0 0,23.4 23.4,0', style)
/**
 * Mirrored from the upper half, so both keep the same edge when one is changed.
 */
const lowerHalf = (style: Style) => scaled(upperHalf(style), 1, -1)

/** Across the middle, as far as the border. */
const belt = (top: number, bottom: number) =>
  shape(
    [
      [top - 21, top],
      [21 - top, top],
      [21, 0],
      [21 + bottom, bottom],
      [-21 - bottom, bottom],
      [-21, 0],
    ],
    WHITE,
  )

/** Seven, up to the border and down to it or to the middle. */
const stripes = (style: Style, isWhole: boolean) =>
  spread(-18, 18, 7, (x) => {
    // The tops follow the line where |x| + y = 21. The stripe at 6 goes from 4.5,16.5 to 7.5,13.5.
    // The middle one gets an extra point at 0, or its tip would be cut flat at 19.5 instead of
    // reaching 21.
    const edge = [x - 1.5, ...(x ? [] : [0]), x + 1.5].map((at): Corner => [at, 21 - Math.abs(at)])
    // The edge runs left to right, so the foot has to run right to left; otherwise the outline
    // would cross itself.
    const foot = isWhole
      ? edge.map(([at, y]): Corner => [at, -y]).reverse()
      : ([
          [x + 1.5, 0],
          [x - 1.5, 0],
        ] as const)
    // With isWhole false, the stripe at 6 has the corners 4.5,16.5, 7.5,13.5, 7.5,0 and 4.5,0.
    return shape([...edge, ...foot], style)
  })

/**
 * The style is left to the caller, as the flame is white on red and black on a pale ground.
 */
export const flame = (style: Style) => icon('temaki/gas', 0, 11.4, 14, style)
/**
 * The ring's lowest point, 6.6 - 4, is 2.6, so it rests exactly on the bar.
 */
const oxygenFlame = [
  merged(circle(0, 6.6, 4, BLACK), circle(0, 6.6, 2.6)),
  icon('maki/fire-station', 0, 14, 9),
  box(-5, 1.6, 5, 2.6, 0, BLACK),
]
/**
 * Set in the upper half, clear of the text.
 */
const skull = icon('maki/danger', 0, 9.4, 14)
/**
 * The black patch follows |x| + y = 21.4 at the top, so its edge slips under the border, whose
 * inner side is at 21.3.
 */
const gasSkull = [shape('-15.4,6 0,21.4 15.4,6 11,2 -11,2', BLACK), icon('maki/danger', 0, 10.2, 12.4, WHITE)]
/** Rays and splinters fly off the ball, none as far as the next. */
const bomb = moved(
  [
    circle(0, 0, 3.2, BLACK),
    [8, 52, 84, 118, 160, 208, 330].map((angle, i) =>
      turned(
        [
          shape(`4,-1 ${[8, 6.4, 9.4][i % 3]},0 4,1`, BLACK),
          moved(turned(box(-0.9, -0.9, 0.9, 0.7, 0, BLACK), 30 * i), [8.4, 7.4, 6.6][i % 3], 2.2),
        ],
        angle,
      ),
    ),
  ],
  0,
  8.6,
)
/**
 * Built lying along x, with its middle at the origin, and turned before it is moved, as turning
 * goes about the origin.
 */
const cylinder = (style: Style) =>
  moved(
    turned(
      [rect(0, 0, 14, 5.4, 2.4, style), box(6.8, -1, 9, 1, 0, style), box(9, -2, 10.4, 2, 0.4, style)],
      30,
    ),
    -0.8,
    10,
  )

/**
 * The inner circle touches the outer one at y = 8.8, so the crescent is 2 thick at the bottom and
 * thins to nothing at the top.
 */
const crescent = merged(circle(0, 4.2, 4.6, BLACK), circle(0, 5.2, 3.6))
/**
 * The three are set round the origin first and lifted as a whole, or they would circle the wrong
 * point.
 */
const biohazard = moved([around(3, crescent), ring(4.6, 3.7, BLACK)], 0, 10)

/**
 * The drops stay outside the turn, so they fall straight down while the vessel tilts. Corrosion
 * uses it twice, once mirrored.
 */
const pouring = [
  turned([box(0, -1.3, 9, 1.3, 1.2, BLACK), box(-0.4, -1.9, 0.6, 1.9, 0.3, BLACK)], 24),
  [0, 1].map((i) => circle(-1.2, -2.6 - 2.5 * i, 0.8, BLACK)),
]
/** On a hand and on metal, which it eats. */
const corrosion = [
  moved(scaled(pouring, -1, 1), -3.4, 12.6),
  moved(pouring, 5.4, 12.6),
  shape(
    '-16,5,0.8 -9,6.4,0.4 -7.4,6.4 -6.4,4.6,0.5 -5,4.6,0.4 -4,6.2 -1.6,5.6,0.6 -2,3.4,0.6 -8,2 -17,2',
    BLACK,
  ),
  shape('1.4,5.6 4,5.6 5,4,0.5 6.6,4,0.5 7.6,5.6 14.6,5.6 14.6,2 1.4,2', BLACK),
]

/**
 * Just the paint is required; placard fills in the rest.
 */
interface Placard {
  /**
   * A colour for the whole ground, not a style.
   */
  paint: string
  /**
   * Colours text and border, and the foot too unless that has its own; black if left out.
   */
  ink?: Style
  /**
   * In the plate's own coordinates, with 0,0 at its centre and y upwards.
   */
  mark?: Drawing
  /** Lines of text across the middle. */
  text?: string[]
  /** At the foot. */
  hazard?: string
  /** Another colour for the foot. */
  foot?: Style
}

/**
 * The order counts: the ground, then the mark, which may paint whole halves, then the text and the
 * class, and the border last, to cover the edges of what was painted. Two lines are set smaller
 * and a little lower than one. Without text the lettering simply gets no lines.
 */
export const placard = (
  name: string,
  { paint, ink = BLACK, mark, text = [], hazard = '', foot = ink }: Placard,
) =>
  plate(name, paint, [
    diamond(0),
    mark,
    text.length > 1
      ? moved(lettering(3.7, 4.5, 24, ink, ...text), 0, -4.4)
      : moved(lettering(5, 0, 31, ink, ...text), 0, -3),
    hazard && letters(hazard, 0, -13.8, 4.8, foot, 9),
    border(ink),
  ])

/**
 * Divisions are compared as strings, which works while there is one digit after the point: '1.4'
 * and up show a large number, the lower ones the bomb with a small number beneath. A '1.10' would
 * sort before '1.3'.
 */
const explosive = (division: string, text = 'EXPLOSIVES') =>
  placard(`${text === 'EXPLOSIVES' ? 'Explosives' : 'Blasting Agents'} ${division}`, {
    paint: ORANGE,
    mark: division > '1.3' ? letters(division, 0, 8, 10) : [bomb, letters(division, 0, -8.4, 3.6)],
    text: [text],
    hazard: '1',
  })

/**
 * Marks that cover the ground come first in their list, so stripes precede the belt and the belt
 * precedes the flame. Corrosive writes its word inside the mark, since text would take the black
 * ink and be lost on the black half.
 */
export const placards = folder(
  'Placards',
  {},
  explosive('1.1'),
  explosive('1.2'),
  explosive('1.3'),
  explosive('1.4'),
  explosive('1.5', 'BLASTING AGENTS'),
  explosive('1.6'),
  placard('Flammable Gas', {
    paint: RED,
    ink: WHITE,
    mark: flame(WHITE),
    text: ['FLAMMABLE GAS'],
    hazard: '2',
  }),
  placard('Non-Flammable Gas', {
    paint: GREEN,
    ink: WHITE,
    mark: cylinder(WHITE),
    text: ['NON-FLAMMABLE', 'GAS'],
    hazard: '2',
  }),
  placard('Oxygen Placard', { paint: YELLOW, mark: oxygenFlame, text: ['OXYGEN'], hazard: '2' }),
  placard('Poison Gas', { paint: PLAIN, mark: gasSkull, text: ['POISON GAS'], hazard: '2' }),
  placard('Flammable Liquid', {
    paint: RED,
    ink: WHITE,
    mark: flame(WHITE),
    text: ['FLAMMABLE'],
    hazard: '3',
  }),
  placard('Combustible Liquid', {
    paint: RED,
    ink: WHITE,
    mark: flame(WHITE),
    text: ['COMBUSTIBLE'],
    hazard: '3',
  }),
  placard('Flammable Solid', {
    paint: PLAIN,
    mark: [stripes(IN_RED, true), belt(1.4, -9.4), flame(BLACK)],
    text: ['FLAMMABLE', 'SOLID'],
    hazard: '4',
  }),
  placard('Spontaneously Combustible', {
    paint: PLAIN,
    mark: [lowerHalf(IN_RED), flame(BLACK)],
    text: ['SPONTANEOUSLY', 'COMBUSTIBLE'],
    hazard: '4',
  }),
  placard('Dangerous When Wet', {
    paint: BLUE,
    ink: WHITE,
    mark: flame(WHITE),
    text: ['DANGEROUS', 'WHEN WET'],
    hazard: '4',
  }),
  placard('Oxidizer', { paint: YELLOW, mark: oxygenFlame, text: ['OXIDIZER'], hazard: '5.1' }),
  placard('Organic Peroxide', {
    paint: YELLOW,
    mark: [upperHalf(IN_RED), flame(WHITE)],
    text: ['ORGANIC', 'PEROXIDE'],
    hazard: '5.2',
  }),
  placard('Poison Placard', { paint: PLAIN, mark: skull, text: ['POISON'], hazard: '6' }),
  placard('Inhalation Hazard', { paint: PLAIN, mark: gasSkull, text: ['INHALATION', 'HAZARD'], hazard: '6' }),
  placard('Infectious Substance', {
    paint: PLAIN,
    mark: biohazard,
    text: ['INFECTIOUS', 'SUBSTANCE'],
    hazard: '6',
  }),
  placard('Radioactive', {
    paint: YELLOW,
    mark: [lowerHalf(WHITE), moved(trefoil(6.6), 0, 9.4)],
    text: ['RADIOACTIVE'],
    hazard: '7',
  }),
  placard('Corrosive', {
    paint: PLAIN,
    mark: [corrosion, lowerHalf(BLACK), letters('CORROSIVE', 0, -4, 5, WHITE, 30)],
    hazard: '8',
    foot: WHITE,
  }),
  placard('Class 9 Miscellaneous', {
    paint: PLAIN,
    mark: [stripes(BLACK, false), box(-2.2, -17.6, 2.2, -17, 0, BLACK)],
    hazard: '9',
  }),
  placard('Dangerous Placard', {
    paint: RED,
    mark: [belt(6, -6), letters('DANGEROUS', 0, 0, 6.4, BLACK, 35)],
  }),
)
