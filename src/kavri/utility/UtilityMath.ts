import type { PointLike } from './GeomPoint'
import type { AffineMatrix } from './Matrix'

/** Angles closer than this to an axis are taken for the axis. */
const AXIS_SNAP_DEGREES = 3

export function toRadians(degrees: number): number {
  return (degrees * Math.PI) / 180
}

export function toDegrees(radians: number): number {
  return radians / (Math.PI / 180)
}

/** Cosine that is exact for quarter turns, so that turned shapes stay on the axes. */
export function cosDeg(degrees: number): number {
  return sinDeg(degrees + 90)
}

/** Sine that is exact for quarter turns. */
export function sinDeg(degrees: number): number {
  switch (normalizeAngleDeg(degrees)) {
    case 0:
    case 180:
      return 0
    case 90:
      return 1
    case 270:
      return -1
    default:
      return Math.sin(toRadians(degrees))
  }
}

function snapToMultiple(degrees: number, step: number): number {
  const angle = normalizeAngleDeg(degrees)
  const axis = Math.round(angle / step) * step
  return Math.abs(axis - angle) < AXIS_SNAP_DEGREES ? axis % 360 : angle
}

export function snapToAxis(degrees: number): number {
  return snapToMultiple(degrees, 90)
}

export function snap180(degrees: number): number {
  return snapToMultiple(degrees, 180)
}

function normalize(angle: number, turn: number): number {
  const rest = angle % turn
  // A tiny negative angle plus a whole turn rounds to the whole turn.
  return rest < 0 ? (rest + turn) % turn : rest
}

export function normalizeAngleRads(radians: number): number {
  return normalize(radians, 2 * Math.PI)
}

export function normalizeAngleDeg(degrees: number): number {
  return normalize(degrees, 360)
}

export function isBetween(value: number, low: number, high: number): boolean {
  return low <= value && value <= high
}

export function isStrictlyBetween(value: number, low: number, high: number): boolean {
  return low < value && value < high
}

/** Three points in a line count as clockwise. */
export function isClockwise(a: PointLike, b: PointLike, c: PointLike): boolean {
  return !isCounterClockwise(a, b, c)
}

export function isCounterClockwise(a: PointLike, b: PointLike, c: PointLike): boolean {
  return (b.x - a.x) * (c.y - a.y) > (b.y - a.y) * (c.x - a.x)
}

/**
 * Whether the ray from the point toward +x crosses the edge. Each edge owns its lower end only, so that
 * a ray through a corner counts once.
 */
export function crossesRay(point: PointLike, from: PointLike, to: PointLike): boolean {
  if (from.y > point.y === to.y > point.y) return false
  return point.x < from.x + ((to.x - from.x) * (point.y - from.y)) / (to.y - from.y)
}

/** Even-odd rule. */
export function isPointInPolygon(point: PointLike, vertices: readonly PointLike[]): boolean {
  let inside = false
  let from = vertices[vertices.length - 1]
  for (const to of vertices) {
    if (crossesRay(point, from, to)) inside = !inside
    from = to
  }
  return inside
}

/** Rounds to the nearest, halves up: -2.5 gives -2. */
export function round(value: number, decimals: number): number {
  const factor = 10 ** decimals
  return Math.round(value * factor) / factor
}

/** Number text with at most that many decimals, without trailing zeros; a small negative value gives "-0". */
export function toFixed(value: number, decimals = 4): string {
  // All path data pass here, and whole numbers are written several times as fast.
  const unit = POWERS_OF_TEN[decimals]
  const scaled = Math.abs(value) * unit
  const rounded = Math.round(scaled)
  // Next to a half, the product's own rounding could tip it.
  if (!(scaled < 1e12 && Math.abs(scaled - rounded) < 0.499)) return trimZeros(value.toFixed(decimals))
  const whole = Math.floor(rounded / unit)
  const text = value < 0 ? `-${whole}` : `${whole}`
  let digits = rounded - whole * unit
  if (digits === 0) return text
  digits += unit
  while (digits % 10 === 0) digits /= 10
  return `${text}.${`${digits}`.slice(1)}`
}

const POWERS_OF_TEN = [1, 10, 100, 1e3, 1e4, 1e5, 1e6]

function trimZeros(text: string): string {
  return text.includes('.') ? text.replace(/\.?0+$/, '') : text
}

/** Transform attribute text with 7 decimals. */
export function composeTransformMatrixAttr({ a, b, c, d, e, f }: AffineMatrix): string {
  return `matrix(${[a, b, c, d, e, f].map((entry) => Number(entry.toFixed(7))).join(',')})`
}

/** The first of those with the lowest rank. */
export function lowest<Item>(items: Iterable<Item>, rankOf: (item: Item) => number): Item | undefined {
  let best: Item | undefined
  let bestRank = Number.POSITIVE_INFINITY
  for (const item of items) {
    const rank = rankOf(item)
    if (rank < bestRank) [best, bestRank] = [item, rank]
  }
  return best
}
