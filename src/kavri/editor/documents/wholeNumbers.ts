import { GeomRect } from '../../utility/GeomRect'
import { type Frame, readFrame } from '../print/frame'
import {
  distance,
  holds,
  isNearer,
  overlap,
  type Place,
  placeAt,
  placeOf,
  shifted,
  whileMeasured,
} from './places'
import {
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

/** Ways from where a text stands to places around, up to some 20 heights of its lines away: the shortest first. */
const STEPS = Array.from({ length: 34 }, (_, i) => 0.5 * 1.12 ** i).flatMap((step) => [step, -step])
const WAYS = [0, ...STEPS]
  .flatMap((x, _, all) => all.map((y) => ({ x, y, length: Math.hypot(x, y) })))
  .sort((one, other) => one.length - other.length)

/**
 * What must be read as a whole, as "12 ft 6 in" or "30 mph": from the first word with a digit to the last one, and the
 * unit behind it. That is short, and doesn't begin with a capital, as "St" does.
 */
const NUMBERS = /\S*\p{N}(?:.*\p{N})?\S*(?:\s[^\s\p{Lu}]\S{0,3}(?!\S))?/u
/** Free of ink above and below the digits, in heights of the line. */
const AROUND_DIGITS = 1 / 8

/**
 * A number that the edge of a page cuts off is another number. So in a drawing that is to be printed or exported,
 * texts that lie on the edge between two pages move to where they are whole. Where only a part of the diagram is
 * shown, texts on its outer edge may belong to what isn't: they stay, without the lines whose numbers can't be read
 * for certain. Answers whether any text was cut.
 */
export function keepNumbersWhole(drawing: SVGElement, pages: readonly Frame[], isPart: boolean): boolean {
  const { width, height } = readFrame(drawing)
  if (!(width > 0 && height > 0 && drawing.querySelector('text'))) return false
  return whileMeasured(drawing, (toPixels) => settle(drawing, pages.map(toPixels), isPart))
}

function settle(drawing: SVGElement, pages: readonly Place[], isPart: boolean): boolean {
  const all = pages.reduce((sum, { box }) => sum.AccumRect(box), new GeomRect())
  const shown = placeAt(all.getVertices())
  const namesShownPoint = ({ point }: Text) => point !== undefined && all.IsPtInside(point)
  const isNamedOn = (page: Place, { named }: Text) => named.some((part) => overlap(part, page))
  /** On one page, together with what it names. */
  const isWhole = (text: Text, place: Place) =>
    pages.some((page) => isWithin(place, page) && (isNamedOn(page, text) || !isNamedOn(shown, text)))

  const texts = findTexts(drawing)
  const cut = texts.filter(
    (text) => !isWhole(text, text.place) && (all.DoesIntersect(text.place.box) || namesShownPoint(text)),
  )
  if (!cut.length) return false
  const named = new Set(texts.flatMap((text) => text.named))
  const things = [...findThings(drawing), ...named]
  for (const text of cut) {
    const belongsHere = !isPart || namesShownPoint(text) || isWithin(text.place, shown)
    const obstacles = [...things, ...texts.map(({ place }) => place)]
    const place = belongsHere && !isPartOfSymbol(text) && findPlace(text, isWhole, obstacles, named)
    if (place) moveText(text, place)
    else if (isPart) removeLinesWithCutNumbers(text, shown)
  }
  return true
}

const isWithin = ({ box }: Place, area: Place) =>
  area.box.IsRectInside(box.clone().InflateRect(-TOLERANCE, -TOLERANCE))

/**
 * The nearest place where the text is whole, covers nothing, and stands nearer to what it names than to what other
 * texts name; or else the one with the fewest things in the way. What it lies on already is a ground to write on.
 */
function findPlace(
  text: Text,
  isWhole: (text: Text, place: Place) => boolean,
  things: readonly Place[],
  named: ReadonlySet<Place>,
): Place | undefined {
  const [top, bottom] = text.place.corners
  const lines = linesOf(text).length
  const [across, down] = [(bottom.x - top.x) / lines, (bottom.y - top.y) / lines]
  // It can't come to cover anything beyond.
  const farthest = WAYS.at(-1)!.length * Math.hypot(across, down)
  const obstacles = things.filter(
    (thing) => isNearer(thing, text.place, farthest) && !holds(thing, text.place),
  )
  let [best, fewest]: [Place | undefined, number] = [undefined, Number.POSITIVE_INFINITY]
  for (const { x, y } of WAYS) {
    const place = shifted(text.place, x * down + y * across, y * down - x * across)
    if (!isWhole(text, place)) continue
    const reach = text.named.length ? Math.min(...text.named.map((part) => distance(place, part))) : 0
    const isInTheWay = (thing: Place) =>
      overlap(place, thing) || (named.has(thing) && isNearer(place, thing, reach))
    let inTheWay = 0
    for (const thing of obstacles) if (isInTheWay(thing) && ++inTheWay === fewest) break
    if (!inTheWay) return place
    if (inTheWay < fewest) [best, fewest] = [place, inTheWay]
  }
  return best
}

/** Without its number, a line would say something else. */
function removeLinesWithCutNumbers(text: Text, shown: Place): void {
  for (const line of linesOf(text)) {
    // Places of letters are counted as they are drawn: with one blank for several.
    const content = line.textContent.replace(/^[ \n\t]+|[ \n\t]+(?=[ \n\t])/g, '')
    const [numbers = ''] = isMeasurement(text) ? [content] : (NUMBERS.exec(content) ?? [])
    if (numbers.trim() && isCut(line, content.indexOf(numbers), numbers.length, shown)) removeLine(text, line)
  }
}

function isCut(line: SVGTextElement, start: number, length: number, shown: Place): boolean {
  const [first, last] = [start, start + length - 1].map((index) => new GeomRect(line.getExtentOfChar(index)))
  const box = first.IncludeRect(last)
  const digits = placeOf(line, box.InflateRect(0, -AROUND_DIGITS * box.Height()).getVertices())
  return overlap(digits, shown) && !isWithin(digits, shown)
}
