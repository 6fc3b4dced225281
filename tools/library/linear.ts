/** Symbols that are drawn along a path, from what their templates repeat. */
import type { Listing } from './catalog'
import { type Drawing, type Figure, figuresOf } from './figures'
import { element, figureMarkup, group, metadata, type Values } from './markup'
import { type Corner, pathThrough } from './outline'
import { recorded, type Thumbnail } from './recorded'

const LINE = 1.5
export const FINE = { 'stroke-width': 0.6 }

const wrapper = (role: string, data: Values, ...content: string[]) =>
  group(undefined, role, {}, metadata(data), ...content)

/** A line beside the axis, to its left. Between two edges lies the symbol's fill. */
export function rail(normalOffset: number, style: Values = {}, isEdge = false): string {
  const line = element('path', { 'kvr-agent': 'polyArc', d: 'M0,0L12,0', fill: 'none', ...style })
  return wrapper('shadowWrapper', { normalOffset, fillBoundary: isEdge }, line)
}

export const edges = (width: number, style: Values = {}) =>
  rail(width / 2, style, true) + rail(-width / 2, style, true)

/** An open path would be bent along the axis; a line is turned as a whole. */
function straight(figure: Figure): string {
  const ends = /^M(.+),(.+)L(.+),(.+)$/.exec(figure.d)?.slice(1)
  if (!ends || ends.some((value) => Number.isNaN(Number(value)))) return figureMarkup(figure, LINE)
  const [x1, y1, x2, y2] = ends
  return element('line', { x1, y1, x2, y2, ...(figure.style.line && FINE) })
}

/** The figures in one style, each with its middle on the line, every so many inches. */
export function every(
  repeatOffset: number,
  drawing: Drawing,
  normalOffset = 0,
  distFromStart = repeatOffset / 2,
) {
  const data = { normalOffset, repeatOffset, distFromStart, fillBoundary: false }
  return wrapper('multiFigWrapper', data, ...figuresOf(drawing).map(straight))
}

/**
 * The line through the corners, again and again from where it ended. It bends with the axis; curves would swell
 * where that has a corner. Between two such edges lies the symbol's fill.
 */
export function wave(
  corners: readonly Corner[],
  normalOffset = 0,
  style: Values = {},
  isEdge = false,
): string {
  const [repeatOffset] = corners.at(-1)!
  const d = pathThrough(corners, false)
  const line = element('path', { 'kvr-agent': 'polyArc', d, fill: 'none', ...style })
  return wrapper(
    'multiFigWrapper',
    { normalOffset, repeatOffset, distFromStart: 0, fillBoundary: isEdge },
    line,
  )
}

/** With its middle so far from either end of the line. */
export function atBothEnds(figure: Figure, distFromStart = 0): string {
  const data = {
    normalOffset: 0,
    repeatOffset: 0,
    distFromStart,
    repeatRule: 'terminatorBoth',
    fillBoundary: false,
  }
  return wrapper('multiFigWrapper', data, straight(figure))
}

interface Linear extends Listing, Pick<Thumbnail, 'backdrop'> {
  width: number
  /** Of the piece that a drop gives. */
  length: number
  /** Radius of that piece, when it is curved. */
  radius?: number
  /** Length of what the thumbnail shows, where three widths don't hold the pattern. */
  sample?: number
  paint?: string
  stroke?: string
}

export function linear(name: string, more: Linear, ...wrappers: string[]) {
  const { width, length, radius, paint = '#FFFFFF', stroke = '#000000' } = more
  const way = radius ? `A${radius},${radius} 0 0 0 ` : 'L'
  const d = `M${-length / 2},0${way}${length / 2},0`
  const data = {
    version: 3,
    width,
    extentPos: width / 2,
    extentNeg: width / 2,
    drawAxis: false,
    showLength: false,
    txtPosition: 1,
  }
  const markup = group(
    'symbolLinear',
    undefined,
    { fill: paint, stroke, 'stroke-width': LINE, 'stroke-linecap': 'butt' },
    metadata(data),
    element('path', { 'kvr-role': 'core', 'kvr-agent': 'polyArc', d, fill: 'none' }),
    group(undefined, 'symbolSource', { display: 'none' }, ...wrappers),
  )
  const half = (more.sample ?? Math.max(width * 3, 60)) / 2
  const middle = radius ? radius - Math.sqrt(radius ** 2 - length ** 2 / 4) : 0
  const reach = Math.max(half / 2, width / 2)
  const shown = { left: -half, right: half, bottom: middle - reach, top: middle + reach }
  return recorded(name, { kind: 'bare', markup }, { ...more, shown })
}
