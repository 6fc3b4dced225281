/*
 * Turns one section of a stripe into SVG path data, with one function for each way of drawing.
 * Positions are measured along the stripe's own line; for a double stripe, solid and dashed lines
 * translate them to the side line just before they cut its path. Lengths too short to draw make
 * dashes fall back to a solid line and circles to nothing.
 */
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { toFixed } from '../../utility/UtilityMath'
import type { StripeSection } from '../records'
import type { SideLine } from './SideLine'

/** A section on its line, in inches along it. */
export interface Stretch {
  line: GeomPolyArc
  length: number
  from: number
  to: number
  strokeWidth: number
  section: StripeSection
  /** The line of a double stripe that is drawn instead of the own one. */
  side?: SideLine
}

export type LineRenderer = (stretch: Stretch) => string

/** Distance between the corners of a jagged line, in inches. */
const JAG = 18
/** Shorter dashes, gaps and distances between circles can't be seen, and could be millions. */
const SHORTEST = 0.1

export const solid: LineRenderer = ({ line, side, length, from, to }) => {
  const path = side?.path ?? line
  if (from === 0 && to === length) return path.getSvgPathData()
  const start = side && from ? side.opposite(from) : from
  const stop = side && to < length ? side.opposite(to) : to
  // A side line differs in length from the own one around curves, so `length` would miss its end;
  // -1 asks for the path up to its end.
  return path.getPartialSvgPathData(start, to === length ? -1 : stop)
}

/**
 * The walk stays on the own line even for a side line, which keeps the dashes of both sides
 * opposite each other. A positive `initDash` replaces the first dash and makes `initGap`
 * irrelevant.
 */
export const dashed: LineRenderer = (stretch) => {
  const { line, side, length, from, to, section } = stretch
  const { dashLength = 0, gapLength = 0, initDash = 0, initGap = 0 } = section
  const remainder = dashLength / 4
  if (!(dashLength >= SHORTEST && gapLength >= SHORTEST) || length <= remainder) return solid(stretch)
  const path = side?.path ?? line
  const place = (distance: number) => (side && distance ? side.opposite(distance) : distance)
  const dashes: string[] = []
  let at = initDash > 0 ? from : from + Math.max(0, initGap)
  let dash = initDash > 0 ? initDash : dashLength
  while (to - at > remainder) {
    const start = place(at)
    const stop = place(Math.min(at + dash, to))
    // Beside a tight arc both ends can fall on the same point of the side line, which leaves no
    // dash to draw.
    if (start < stop) dashes.push(path.getPartialSvgPathData(start, stop))
    at += dash + gapLength
    dash = dashLength
  }
  return dashes.join(' ')
}

export const circles: LineRenderer = ({ line, from, to, strokeWidth, section: { gapLength = 0 } }) => {
  if (!(gapLength >= SHORTEST)) return ''
  const r = 0.75 * strokeWidth
  const texts: string[] = []
  // Centres keep three radii from both ends of the section: with r = 3 on 60 inches they lie from
  // 9 to below 51.
  for (let at = from + 3 * r; at < to - 3 * r; at += gapLength)
    texts.push(circle(line.getPointAtLength(at), r))
  return texts.join(' ')
}

function circle(center: GeomPoint, r: number): string {
  center.offset(-r, 0)
  // Two half arcs are needed, because SVG draws nothing for an arc that ends where it starts.
  const half = (dx: number) => ` a${toFixed(r)},${toFixed(r)} 0 1 1 ${toFixed(dx)},0`
  return `M${center}${half(2 * r)}${half(-2 * r)}`
}

/** The same stripe is always equally jagged. */
export const irregular: LineRenderer = ({ line, from, to, strokeWidth }) => {
  let text = `M${line.getPointAtLength(from)}`
  let random = 1
  for (let at = from + JAG; at < to; at += JAG) {
    // Each value seeds the next. From 1 comes 0.7098, so at width 4 the first corner is offset by
    // 4 * 0.2098 = 0.8394.
    random = fraction(10_000 * Math.sin(random))
    text += `L${line.getAlignmentAtLength(at, strokeWidth * (random - 0.5))!.ptAlign}`
  }
  return `${text}L${line.getPointAtLength(to)}`
}

const fraction = (value: number) => value - Math.floor(value)
