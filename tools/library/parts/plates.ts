/** What signs, placards and map symbols are made of, about the origin. */
import {
  around,
  BLACK,
  circle,
  type Drawing,
  flat,
  merged,
  polar,
  polygon,
  rect,
  ring,
  type Style,
  scaled,
  shape,
  times,
  turned,
  WHITE,
} from '../figures'
import { letters } from './letters'

export const [RED, YELLOW, ORANGE, LIME, GREEN, BLUE, PLAIN] = [
  '#C8102E',
  '#FFCD00',
  '#FF7A1A',
  '#CEE000',
  '#00843D',
  '#0B5CAD',
  '#FFFFFF',
]
export const IN_RED = flat(RED)

/** A border along the edge: `plate` draws the plate so much smaller. */
export const bordered = (plate: (inset: number, style?: Style) => Drawing, style = BLACK) => [
  plate(0),
  merged(plate(0.6, style), plate(1.3)),
]

export const board = (width: number, height: number, style = BLACK) =>
  bordered((inset, s) => rect(0, 0, width - 2 * inset, height - 2 * inset, 1.8 - inset, s), style)
/** 30 in along a side. */
export const diamond = bordered((inset, style) => polygon(4, 21.2 - inset * 1.41, 0, 2 - inset, style))

/** A ring with a bar from the upper left, in one piece. */
export function forbidden(radius: number, width: number, style: Style) {
  const inner = radius - width
  const half = (sign: number) => {
    const [x, y] = [Math.sqrt(inner ** 2 - (width * 0.42) ** 2), sign * width * 0.42]
    return { d: `M${x},${y}A${inner},${inner} 0 0 ${sign > 0 ? 1 : 0} ${-x},${y}Z`, style }
  }
  return turned(merged(circle(0, 0, radius, style), half(1), half(-1)), -45)
}

/** A plus; `h` is half the width of its arms. */
export const cross = (arm: number, h: number, style = BLACK) =>
  shape(
    times(4, (i) => [
      polar(h * Math.SQRT2, 90 * i - 45),
      ...[-1, 1].map((side) =>
        polar(Math.hypot(arm, h), 90 * i + (side * Math.atan2(h, arm) * 180) / Math.PI),
      ),
    ]).flat(),
    style,
  )

/** The plate of a stop sign, 30 in wide. */
export const octagon = (...mark: Drawing[]) => [
  polygon(8, 16.24, 22.5, 0),
  merged(polygon(8, 15.9, 22.5, 0, WHITE), polygon(8, 15, 22.5, 0)),
  mark,
]
export const stop = octagon(letters('STOP', 0, 0, 10, WHITE, 25.4))

/** Most countries' discs are 600 mm across, and their triangles 900 mm along a side. */
export const DISC = 11.8
export const redRing = (...mark: Drawing[]) => [circle(0, 0, DISC), mark, ring(DISC, 9.3, IN_RED)]
export const struck = (mark: Drawing) => [circle(0, 0, DISC), scaled(mark, 0.9), forbidden(DISC, 2.4, IN_RED)]
export const blueDisc = (...mark: Drawing[]) => [circle(0, 0, DISC), ring(11.4, 10.9, WHITE), mark]
/** With its first corner at so many degrees. */
export const triangle = (first: number) => [
  polygon(3, 20.4, first, 1.8),
  merged(polygon(3, 20.4, first, 1.8, IN_RED), polygon(3, 14.4, first, 0)),
]

/** A crossbuck's boards, `angle` from the horizontal, the first of them below. */
export const crossbuck = (angle: number, length: number, width: number, ...marks: Drawing[]) =>
  [-angle, angle].map((way, i) => turned([rect(0, 0, length, width), marks[i]], way))

/** The sign for radiation, with the proportions of ISO 361. */
export function trefoil(radius: number, style = BLACK) {
  const arc = (r: number) => polar(r / Math.cos(Math.PI / 6), 0, r)
  const [outer, inner] = [radius, radius * 0.3]
  const blade = [
    polar(inner, -30),
    polar(outer, -30),
    arc(outer),
    polar(outer, 30),
    polar(inner, 30),
    arc(inner),
  ]
  return merged(circle(0, 0, radius / 5, style), turned(around(3, shape(blade)), 30))
}
