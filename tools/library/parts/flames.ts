/** Fire, smoke and sparks. */
import {
  blob,
  circle,
  type Drawing,
  dice,
  filled,
  flat,
  moved,
  rod,
  type Style,
  scaled,
  shape,
  times,
} from '../figures'
import { type Corner, readCorners } from '../outline'
import { joined } from './joined'

export const FIRE = filled('#F4701F')
export const GLOW = flat('#FFD54A')
export const SMOKE = filled('#B4B4B4')
export const SOOT = flat('#2B2724')

/** Upright on the point, with three tongues, about as wide as high. */
export const flames = (x: number, y: number, height: number): Drawing =>
  moved(
    scaled(
      [
        blob(
          '0,0 -4,0 -5.4,4 -4.4,8,0 -3,5.6 -2,5.8 -1.6,9 0.6,12,0 1,8.6 2.6,5.4 3.4,5.6 4.4,8,0 5.4,4 4,0',
          FIRE,
        ),
        blob('0,0.6 -2.4,0.6 -2.8,3 -1,4 0.2,7.4,0 1,4.4 2.8,3 2.4,0.6', GLOW),
      ],
      height / 12,
    ),
    x,
    y,
  )

/** A single tongue on the point, as of a candle. */
export const tongue = (x: number, y: number, height: number, outer = FIRE, inner = GLOW): Drawing =>
  moved(
    scaled(
      [
        blob('0,0 -3,0.2 -2.6,4.4 0,10,0 2.6,4.4 3,0.2', outer),
        blob('0,0.8 -1.6,0.8 -1.2,3 0,6,0 1.2,3 1.6,0.8', inner),
      ],
      height / 10,
    ),
    x,
    y,
  )

/** A curl of smoke that rises from the point. */
export const wisp = (x: number, y: number, height: number) =>
  moved(scaled(rod('0,0 -2.4,2,s 2.4,5,s -1.6,7.6,s 0.4,10', 1.3, SMOKE), height / 10), x, y)

/** Uneven rays about the origin. */
export function flash(rays: number, outer: number, inner: number, style = GLOW) {
  const between = dice(rays)
  return shape(
    times(2 * rays, (i): Corner => {
      const radius = i % 2 ? inner : outer * between(0.75, 1)
      const angle = (Math.PI * i) / rays
      return [radius * Math.cos(angle), radius * Math.sin(angle)]
    }),
    style,
  )
}

/** Billows that widen to the right, 118 long. */
export const billows = (style: Style) =>
  joined(
    readCorners('-52,0,6 -42,2,9 -28,-3,13 -10,4,17 8,-8,18 14,12,18 36,-10,20 40,10,20').map(
      ([x, y, r = 0]) => circle(x, y, r, style),
    ),
  )
