import { GeomRect } from '../GeomRect'
import { memoize } from '../UtilityMemoize'
import { getEffectiveAttribute } from '../UtilitySvg'
import { getLines } from './lines'
import { wrapText } from './wrap'

/** Pixels. Measured this large, a text is as long as its font says; small ones are off by percents. */
const MEASURED_SIZE = 1000
/** Of pages, for texts without a size. */
const DEFAULT_SIZE = 16

let context: CanvasRenderingContext2D | undefined

function createContext(): CanvasRenderingContext2D {
  const created = document.createElement('canvas').getContext('2d')!
  // Spaces are kerned as in the drawing.
  created.textRendering = 'geometricPrecision'
  return created
}

/** The text as the element's font would set it, in multiples of the font size. */
function measureText(text: string, element: Element): TextMetrics {
  context ??= createContext()
  const read = (name: string) => getEffectiveAttribute(element, `font-${name}`)
  const style = `${read('style') ?? 'normal'} ${read('weight') ?? 'normal'}`
  context.font = `${style} ${MEASURED_SIZE}px ${read('family') ?? 'Arial'}`
  return context.measureText(text)
}

/** Inches, as all sizes of drawn text. */
function sizeOf(element: Element): number {
  const size = Number.parseFloat(getEffectiveAttribute(element, 'font-size') ?? '')
  return Number.isNaN(size) ? DEFAULT_SIZE : size
}

function fontKey(element: Element): string {
  return ['font-size', 'font-style', 'font-weight'].map((name) => getEffectiveAttribute(element, name)).join()
}

/** Length of the text on one line in the font that the element has. Neither element nor page is touched. */
export const getComputedTextLength = memoize(
  (text: string, element: Element) =>
    text ? (measureText(text, element).width / MEASURED_SIZE) * sizeOf(element) : 0,
  1000,
  (text, element) => `${text},${fontKey(element)}`,
)

export interface MeasuredLines {
  readonly lines: readonly string[]
  readonly maxTextLength: number
}

export const getMeasuredLines = memoize(
  (text: string, element: Element): MeasuredLines => {
    const lines = getLines(text)
    return { lines, maxTextLength: getMaxTextLength(lines, element) }
  },
  5,
  (text, element) => `${text},${fontKey(element)}`,
)

export function getMaxTextLength(lines: readonly string[], element: Element): number {
  return Math.max(0, ...lines.map((line) => getComputedTextLength(line, element)))
}

const wrapInto = memoize(
  (text: string, rect: GeomRect, element: Element): readonly string[] => {
    const maxLines = Math.floor(Math.max(1, rect.Height() / sizeOf(element)))
    return wrapText(text, rect.Width(), maxLines, (part) => getComputedTextLength(part, element))
  },
  5,
  (text, rect, element) => [text, rect.Width(), rect.Height(), fontKey(element)].join(),
)

/** The lines into which the text wraps inside the rectangle; none without an element to measure with. */
export function getAutoWrappedLines(
  text: string,
  rect: GeomRect,
  element: Element | null | undefined,
): readonly string[] {
  return element ? wrapInto(text, rect, element) : []
}

/** Where the letter has ink, from its place on the line, in multiples of the font size; y runs down. */
export function getLetterBox(letter: string, element: Element): GeomRect {
  const ink = measureText(letter, element)
  const at = (x: number, y: number) => ({ x: x / MEASURED_SIZE, y: y / MEASURED_SIZE })
  return new GeomRect(
    at(-ink.actualBoundingBoxLeft, -ink.actualBoundingBoxAscent),
    at(ink.actualBoundingBoxRight, ink.actualBoundingBoxDescent),
  )
}

const EXTENT = { ascent: 0, descent: 0 }
const extents = new Map<string, typeof EXTENT>()

/** How far the element's font reaches above and below the baseline, in multiples of its size. */
export function getFontExtent(element: Element): typeof EXTENT {
  const key = fontKey(element).replace(/^[^,]*/, '')
  const known = extents.get(key)
  if (known) return known
  const { fontBoundingBoxAscent, fontBoundingBoxDescent } = measureText('x', element)
  const extent = {
    ascent: fontBoundingBoxAscent / MEASURED_SIZE,
    descent: fontBoundingBoxDescent / MEASURED_SIZE,
  }
  extents.set(key, extent)
  return extent
}
