/** What signs, placards and map symbols are made of, about the origin. */
import {
  BLACK,
  circle,
  type Drawing,
  flat,
  merged,
  polar,
  polygon,
  rect,
  type Style,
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

/** A red ring with a bar from the upper left, in one piece. */
export function forbidden(radius: number, width: number) {
  const inner = radius - width
  const half = (sign: number) => {
    const [x, y] = [Math.sqrt(inner ** 2 - (width * 0.42) ** 2), sign * width * 0.42]
    return { d: `M${x},${y}A${inner},${inner} 0 0 ${sign > 0 ? 1 : 0} ${-x},${y}Z`, style: IN_RED }
  }
  return turned(merged(circle(0, 0, radius, IN_RED), half(1), half(-1)), -45)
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
