import type { PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { type Frame, readFrame } from '../print/frame'
import { hiddenPart, holds, overlap, type Place, placeAt, placeOf, shifted, whileMeasured } from './places'
import {
  findNamedSymbol,
  findPointsOfLine,
  findTexts,
  findThings,
  isMeasurement,
  isPartOfSymbol,
  linesOf,
  moveText,
  removeLine,
  type Text,
} from './printedTexts'

/** Pixels that get lost in the arithmetic. */
const TOLERANCE = 1

/** Ways from where a text stands to all places around, in heights of its lines: the shortest first. */
const STEPS = Array.from({ length: 44 }, (_, i) => 0.5 * 1.12 ** i).flatMap((step) => [step, -step])
const WAYS = [0, ...STEPS]
  .flatMap((x, _, all) => all.map((y) => ({ x, y, length: Math.hypot(x, y) })))
  .sort((one, other) => one.length - other.length)

/**
 * How far a text goes rather than hide a thing, in heights of its lines. What names or measures something hardly
 * leaves it: beside another car, line or point it would be wrong.
 */
const HIDING = { named: 1, other: 20 }
const STEPS_ALONG_LINE = 32

/** From the first word with a digit to the last one, and a unit behind it. */
const NUMBERS = /\S*\p{N}(?:.*\p{N})?\S*(?:\s\S{1,2}(?!\S))?/u
/** Free of ink above and below the digits, in heights of the line. */
const AROUND_DIGITS = 1 / 8

/**
 * A number that the edge of a page cuts off is another number. So texts that a page would cut move to where they
 * are whole. Where only a part of the diagram is shown, texts that its edge cuts stay where they are, without the
 * numbers that can't be read for certain. Answers whether the drawing has changed.
 */
export function keepNumbersWhole(drawing: SVGElement, pages: readonly Frame[], isPart: boolean): boolean {
  const { width, height } = readFrame(drawing)
  if (!(width > 0 && height > 0 && drawing.querySelector('text'))) return false
  return whileMeasured(drawing, (toPixels) => settle(drawing, pages.map(toPixels), isPart))
}

function settle(drawing: SVGElement, pages: readonly GeomRect[], isPart: boolean): boolean {
  const shown = pages.reduce((all, page) => all.AccumRect(page), pages[0].clone())
  const namesShownPoint = ({ point }: Text) => point !== undefined && shown.IsPtInside(point)
  /** On one page, together with the point that it names. */
  const isWhole = (text: Text, { box }: Place) =>
    pages.some((page) => isWithin(box, page) && (!namesShownPoint(text) || page.IsPtInside(text.point!)))

  const texts = findTexts(drawing)
  const cut = texts.filter(
    (text) => !isWhole(text, text.place) && (shown.DoesIntersect(text.place.box) || namesShownPoint(text)),
  )
  if (!cut.length) return false
  const points = texts.flatMap(({ point }) => (point ? placeAt([point, point, point]) : []))
  const lines = new Map(
    texts.map((text) => {
      const [from, to] = findPointsOfLine(text, 1)
      return [text, from ? [placeAt([from, to, to])] : []]
    }),
  )
  const things = [...findThings(drawing), ...points]
  for (const text of cut) {
    const belongsHere = !isPart || namesShownPoint(text) || isWithin(text.place.box, shown)
    const others = texts.flatMap((other) => (other === text ? [] : [other.place, ...lines.get(other)!]))
    const place = belongsHere && !isPartOfSymbol(text) && findPlace(text, isWhole, [...things, ...others])
    if (place) moveText(text, place)
    else if (isPart) removeCutNumbers(text, shown)
  }
  return true
}

const isWithin = (box: GeomRect, area: GeomRect) =>
  area.IsRectInside(box.clone().InflateRect(-TOLERANCE, -TOLERANCE))

/**
 * The best place where the text is whole: near to where it belongs, and hiding little. What it lies on already is a
 * ground to write on.
 */
function findPlace(
  text: Text,
  isWhole: (text: Text, place: Place) => boolean,
  things: readonly Place[],
): Place | undefined {
  const obstacles = things.filter((thing) => !holds(thing, text.place))
  const places = placesBesideNamed(text)
  const weight = places.length || isMeasurement(text) ? HIDING.named : HIDING.other
  const [top, bottom] = text.place.corners
  const lineHeight = Math.hypot(top.x - bottom.x, top.y - bottom.y) / linesOf(text).length
  let [best, lowest]: [Place | undefined, number] = [undefined, Number.POSITIVE_INFINITY]
  for (const { x, y, length } of WAYS) {
    if (length >= lowest) break
    for (const from of places.length ? places : [text.place]) {
      const place = shifted(from, x * lineHeight, y * lineHeight)
      if (!isWhole(text, place)) continue
      let harm = length
      for (const thing of obstacles) {
        harm += weight * hiddenPart(thing, place)
        if (harm >= lowest) break
      }
      if (harm < lowest) [best, lowest] = [place, harm]
    }
  }
  return best
}

/** Where a text that names or measures something may stand as well. */
function placesBesideNamed(text: Text): Place[] {
  const line = findPointsOfLine(text, STEPS_ALONG_LINE)
  if (line.length) return placesAlong(text, line)
  const point = text.point ?? findNamedSymbol(text)
  return point ? placesAround(text, point) : []
}

/** Elsewhere along the line, the nearest places first. */
function placesAlong({ place }: Text, line: readonly PointLike[]): Place[] {
  const middle = place.box.Center()
  const ways = line.map(({ x, y }) => ({ x, y, length: Math.hypot(x - middle.x, y - middle.y) }))
  const [nearest] = ways.sort((one, other) => one.length - other.length)
  return ways.map(({ x, y }) => shifted(place, x - nearest.x, y - nearest.y))
}

/** On each side of the point. */
function placesAround({ place }: Text, point: PointLike): Place[] {
  const middle = place.box.Center()
  const [across, down] = [2 * (point.x - middle.x), 2 * (point.y - middle.y)]
  return [0, down].flatMap((dy) => [0, across].map((dx) => shifted(place, dx, dy)))
}

function removeCutNumbers(text: Text, shown: GeomRect): void {
  for (const line of linesOf(text)) {
    // As it is drawn: of several blanks, one counts.
    const content = line.textContent.replace(/^[ \n\t]+|[ \n\t]+(?=[ \n\t])/g, '')
    const [numbers = ''] = isMeasurement(text) ? [content] : (NUMBERS.exec(content) ?? [])
    if (numbers.trim() && isCut(line, content.indexOf(numbers), numbers.length, shown)) removeLine(text, line)
  }
}

function isCut(line: SVGTextElement, start: number, length: number, shown: GeomRect): boolean {
  const [first, last] = [start, start + length - 1].map((index) => new GeomRect(line.getExtentOfChar(index)))
  const box = first.IncludeRect(last)
  const digits = placeOf(line, box.InflateRect(0, -AROUND_DIGITS * box.Height()).getVertices())
  return overlap(digits, placeAt(shown.getVertices())) && !isWithin(digits.box, shown)
}
