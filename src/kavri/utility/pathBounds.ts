import type { PointLike } from './GeomPoint'
import type { BoxLike } from './GeomRect'
import { type ArcItem, cachedByText, parsePath } from './pathData'
import { normalizeAngleRads, toRadians } from './UtilityMath'

/** The box of any path data, as the page would measure it, but without the page. */
export const pathBounds: (text: string) => Readonly<BoxLike> = cachedByText((text) => {
  const xs: number[] = []
  const ys: number[] = []
  let [at, start]: PointLike[] = [
    { x: 0, y: 0 },
    { x: 0, y: 0 },
  ]
  for (const item of parsePath(text)) {
    if (item.type === 'M') start = item
    const to = item.type === 'Z' ? start : item
    if (item.type !== 'M') {
      xs.push(at.x, to.x)
      ys.push(at.y, to.y)
    }
    if (item.type === 'Q' || item.type === 'C') {
      xs.push(...curveTurns(at.x, item.x1, item.type === 'C' ? item.x2 : undefined, to.x))
      ys.push(...curveTurns(at.y, item.y1, item.type === 'C' ? item.y2 : undefined, to.y))
    } else if (item.type === 'A') {
      for (const { x, y } of arcTurns(at, item)) {
        xs.push(x)
        ys.push(y)
      }
    }
    at = to
  }
  const [[x, right], [y, top]] = [range(xs), range(ys)]
  return { x, y, width: right - x, height: top - y }
})

function range(values: readonly number[]): [low: number, high: number] {
  if (!values.length) return [0, 0]
  return [values.reduce((a, b) => Math.min(a, b)), values.reduce((a, b) => Math.max(a, b))]
}

/** Where one coordinate of a curve turns back. Without a second control point the curve is quadratic. */
function curveTurns(from: number, first: number, second: number | undefined, to: number): number[] {
  const [p, q] = second === undefined ? [(from + 2 * first) / 3, (to + 2 * first) / 3] : [first, second]
  const [a, b, c] = [to - from + 3 * (p - q), 2 * (from - 2 * p + q), p - from]
  // This form of the roots holds also where `a` vanishes.
  const half = -(b + (b < 0 ? -1 : 1) * Math.sqrt(b * b - 4 * a * c)) / 2
  return [half / a, c / half]
    .filter((t) => t > 0 && t < 1)
    .map((t) => from + t * (3 * c + t * (1.5 * b + t * a)))
}

/** The points of an arc at which it runs level or plumb. */
function arcTurns(from: PointLike, arc: ArcItem): PointLike[] {
  const [cos, sin] = [Math.cos(toRadians(arc.angle)), Math.sin(toRadians(arc.angle))]
  const [dx, dy] = [(from.x - arc.x) / 2, (from.y - arc.y) / 2]
  // Half of the chord, where the ellipse is a circle of radius 1. One that is too small grows.
  const chord = [(cos * dx + sin * dy) / Math.abs(arc.r1), (cos * dy - sin * dx) / Math.abs(arc.r2)]
  const length = Math.hypot(...chord)
  if (!length || !Number.isFinite(length)) return []
  const growth = Math.max(1, length)
  const [rx, ry, u, v] = [
    Math.abs(arc.r1) * growth,
    Math.abs(arc.r2) * growth,
    chord[0] / growth,
    chord[1] / growth,
  ]
  const away = (arc.largeArcFlag === arc.sweepFlag ? -1 : 1) * Math.sqrt(Math.max(0, 1 / (u * u + v * v) - 1))
  const [cu, cv] = [away * v, -away * u]
  const first = Math.atan2(v - cv, u - cu)
  const swept = (angle: number) => normalizeAngleRads(arc.sweepFlag ? angle - first : first - angle)
  const sweep = swept(Math.atan2(-v - cv, -u - cu))
  return [Math.atan2(-ry * sin, rx * cos), Math.atan2(ry * cos, rx * sin)]
    .flatMap((angle) => [angle, angle + Math.PI])
    .filter((angle) => swept(angle) < sweep)
    .map((angle) => {
      const [x, y] = [rx * (cu + Math.cos(angle)), ry * (cv + Math.sin(angle))]
      return { x: arc.x + dx + cos * x - sin * y, y: arc.y + dy + sin * x + cos * y }
    })
}
