import { GeomRect } from '../../utility/GeomRect'
import { type Frame, readFrame } from '../print/frame'
import { holds, overlap, type Place, placeAt, placeOf, shifted, whileMeasured } from './places'
import {
  findMeasuredLine,
  findSymbols,
  findTexts,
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
  const isWhole = ({ box }: Place) => pages.some((page) => isWithin(box, page))
  const namesShownPoint = ({ point }: Text) => point !== undefined && shown.IsPtInside(point)

  const texts = findTexts(drawing)
  const cut = texts.filter(
    (text) => !isWhole(text.place) && (shown.DoesIntersect(text.place.box) || namesShownPoint(text)),
  )
  if (!cut.length) return false
  const points = texts.flatMap(({ point }) => (point ? placeAt([point, point, point]) : []))
  const things = [...findSymbols(drawing), ...points]
  for (const text of cut) {
    const belongsHere = !isPart || namesShownPoint(text) || isWithin(text.place.box, shown)
    const others = texts.flatMap((other) => (other === text ? (findMeasuredLine(text) ?? []) : other.place))
    const place = belongsHere && !isPartOfSymbol(text) && findPlace(text, isWhole, [...things, ...others])
    if (place) moveText(text, place)
    else if (isPart) removeCutNumbers(text, shown)
  }
  return true
}

const isWithin = (box: GeomRect, area: GeomRect) =>
  area.IsRectInside(box.clone().InflateRect(-TOLERANCE, -TOLERANCE))

/**
 * The nearest place where the text is whole and covers nothing, or else the least. What it lies on already is a
 * ground to write on. The name of a point may as well stand on the other sides of the point.
 */
function findPlace(
  text: Text,
  isWhole: (place: Place) => boolean,
  things: readonly Place[],
): Place | undefined {
  const obstacles = things.filter((thing) => !holds(thing, text.place))
  const sides = sidesOf(text)
  const [top, bottom] = text.place.corners
  const lineHeight = Math.hypot(top.x - bottom.x, top.y - bottom.y) / linesOf(text).length
  let [best, fewest]: [Place | undefined, number] = [undefined, Number.POSITIVE_INFINITY]
  for (const { x, y } of WAYS)
    for (const side of sides) {
      const place = shifted(side, x * lineHeight, y * lineHeight)
      if (!isWhole(place)) continue
      let covered = 0
      for (const thing of obstacles) if (overlap(place, thing) && ++covered === fewest) break
      if (covered === fewest) continue
      if (!covered) return place
      ;[best, fewest] = [place, covered]
    }
  return best
}

function sidesOf({ place, point }: Text): Place[] {
  if (!point) return [place]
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
