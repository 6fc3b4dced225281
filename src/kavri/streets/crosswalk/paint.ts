import { type CrosswalkStripeType, crosswalkStripeType } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import { GeomPoint } from '../../utility/GeomPoint'
import { cosDeg, sinDeg } from '../../utility/UtilityMath'
import type { Band, Corners } from './band'

export interface CrosswalkStyle {
  type: CrosswalkStripeType
  outsideWidth: number
  /** Of the bars between the outside stripes. */
  insideWidth: number
  insideGap: number
  /** Degrees by which the ends of the outside stripes are turned from square. */
  endAngles: Corners<number>
}

export interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** A painted part, before the crosswalk is turned to its direction. */
export type Painted =
  | ({ kind: 'bar' } & Box)
  | { kind: 'area'; points: GeomPoint[] }
  /** Dashes of the width along the line; only what lies in the outline is seen. */
  | { kind: 'dashes'; outline: GeomPoint[]; line: GeomLine; width: number }

/** Inches by which the borders may miss being parallel. */
const PARALLEL = 0.01

/** Tangent of the angle by which zebra bars lean. */
const LEAN = Math.tan(Math.PI / 9)

const { vertical, solid, dashed, zebra, ladder } = crosswalkStripeType

/** The band as if the crosswalk pointed to the right. */
export function levelBox({ line, width }: Pick<Band, 'line' | 'width'>): Box {
  const center = line.getMidPoint()
  const length = line.getLength()
  return { x: center.x - length / 2, y: center.y - width / 2, width: length, height: width }
}

/** What lies under the stripes. */
export function background(band: Pick<Band, 'line' | 'width'>, outsideWidth: number): Box {
  const box = levelBox(band)
  const inset = insetOf(band, outsideWidth)
  return { ...box, x: box.x + inset, width: box.width - 2 * inset }
}

const insetOf = ({ line }: Pick<Band, 'line'>, outsideWidth: number) =>
  outsideWidth > line.getLength() ? 0 : outsideWidth / 2

/** How the background becomes slanted, to lie between borders that the crosswalk doesn't meet squarely. */
export interface Slant {
  /** The first and the third member of a matrix, and the fifth: the others are those of the identity. */
  stretch: number
  lean: number
  shift: number
  /** The background, before it is slanted, without what would reach over a border that isn't parallel. */
  outline?: GeomPoint[]
}

export function slantOf(
  band: Band,
  { outsideWidth, endAngles }: Pick<CrosswalkStyle, 'outsideWidth' | 'endAngles'>,
): Slant | undefined {
  const { x, y, width, height } = background(band, outsideWidth)
  if (!Object.values(endAngles).some(Boolean) || !(width > 0 && height > 0)) return undefined
  const { topLeft, topRight, bottomLeft, bottomRight } = band.reach
  const inset = insetOf(band, outsideWidth)
  const middle = band.line.getMidPoint().x
  const [upper, lower] = [topLeft + topRight, bottomLeft + bottomRight].map((length) => length - 2 * inset)
  const stretch = Math.max(upper, lower) / width
  const lean = (bottomLeft - topLeft) / height
  const shift = middle - topLeft + inset - stretch * x - lean * (y + height)
  if (Math.abs(upper - lower) < PARALLEL) return { stretch, lean, shift }
  const outline = [
    new GeomPoint(x, y + height),
    new GeomPoint(x, y),
    new GeomPoint(x + lower / stretch, y),
    new GeomPoint(x + upper / stretch, y + height),
  ]
  return { stretch, lean, shift, outline }
}

export function paint(band: Band, style: CrosswalkStyle): Painted[] {
  const outside = () => outsideStripes(band, style)
  const bars = () =>
    barStarts(band, style).map((start) => straightBar(levelBox(band), start, style.insideWidth))
  switch (style.type) {
    case vertical:
      return bars()
    case ladder:
      return [...outside().map(area), ...bars()]
    case zebra:
      return [...outside().map(area), ...leaningBars(band, style)]
    case solid:
      return [area(middleStripe(band, style))]
    case dashed:
      return outside().map((outline) => dashes(outline, style.outsideWidth))
    default:
      return outside().map(area)
  }
}

const area = (points: GeomPoint[]): Painted => ({ kind: 'area', points })

function outsideStripes(band: Band, { outsideWidth, endAngles }: CrosswalkStyle): GeomPoint[][] {
  const { reach } = band
  const { x, y } = band.line.getMidPoint()
  const half = band.width / 2
  return [
    stripe(x, y + half, reach.topLeft, reach.topRight, endAngles.topLeft, endAngles.topRight, outsideWidth),
    stripe(
      x,
      y - half,
      reach.bottomLeft,
      reach.bottomRight,
      endAngles.bottomLeft,
      endAngles.bottomRight,
      outsideWidth,
    ),
  ]
}

function middleStripe({ line, width, reach }: Band, { endAngles }: CrosswalkStyle): GeomPoint[] {
  const { x, y } = line.getMidPoint()
  const left = (reach.topLeft + reach.bottomLeft) / 2
  const right = (reach.topRight + reach.bottomRight) / 2
  return stripe(x, y, left, right, endAngles.topLeft, endAngles.topRight, width)
}

/** Left upper, left lower, right lower and right upper corner of a stripe around a level line. */
function stripe(
  x: number,
  y: number,
  left: number,
  right: number,
  leftAngle: number,
  rightAngle: number,
  width: number,
): GeomPoint[] {
  const half = Math.max(0, width / 2)
  const [l, r] = [slant(leftAngle, half), slant(rightAngle, half)]
  return [
    new GeomPoint(x - left + l.x, y + l.y),
    new GeomPoint(x - left - l.x, y - l.y),
    new GeomPoint(x + right - r.x, y - r.y),
    new GeomPoint(x + right + r.x, y + r.y),
  ]
}

/** From the middle of a stripe's end to its upper corner. */
function slant(degrees: number, half: number): { x: number; y: number } {
  const [cos, sin] = [cosDeg(degrees), sinDeg(degrees)]
  return cos ? { x: (-half * sin) / cos, y: half } : { x: -half * sin, y: 0 }
}

/** Distances of the bars from the left end; together they lie in the middle. */
function barStarts({ line }: Band, { insideWidth, insideGap }: CrosswalkStyle): number[] {
  const length = line.getLength()
  const period = insideWidth + insideGap
  const starts: number[] = []
  if (!(period > 0)) return starts
  const first = ((length % period) + period - insideWidth) / 2
  for (let n = 0; first + n * period + insideWidth < length; n++) starts.push(first + n * period)
  return starts
}

function straightBar({ x, y, height }: Box, start: number, width: number): Painted {
  return { kind: 'bar', x: x + start, y, width, height }
}

/** Bars that would reach beyond the ends are left out. */
function leaningBars(band: Band, style: CrosswalkStyle): Painted[] {
  const { x, y, width, height } = levelBox(band)
  const lean = LEAN * height
  return barStarts(band, style)
    .map((start) => x + start + lean / 2)
    .filter((upper) => upper - lean >= x && upper + style.insideWidth <= x + width)
    .map((upper) =>
      area([
        new GeomPoint(upper, y + height),
        new GeomPoint(upper - lean, y),
        new GeomPoint(upper - lean + style.insideWidth, y),
        new GeomPoint(upper + style.insideWidth, y + height),
      ]),
    )
}

/** The line runs in the middle of the stripe. */
function dashes(outline: GeomPoint[], width: number): Painted {
  const [leftUpper, , , rightUpper] = outline
  const line = new GeomLine(leftUpper, rightUpper)
  line.offsetNormal(-width / 2)
  return { kind: 'dashes', outline, line, width }
}
