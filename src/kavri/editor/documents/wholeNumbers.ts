import { meets, toBox } from '../../shape/base/box'
import { writeAttributes } from '../../shape/elements'
import { MARKERS_ROLE } from '../../shape/measurement/markerParts'
import { agentName, Color, kvrAttr, layerName, NoColor, role } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { whileOffScreen } from '../../utility/offScreen'
import { createSvgElement } from '../../utility/UtilitySvg'
import { type Frame, readFrame } from '../print/frame'

/** The line that names the source of the map. */
export const ATTRIBUTION = `[${kvrAttr.role}="${role.attributionText}"]`

/** Lengths in pixels of the measured drawing, from its top left corner. */
interface Text {
  element: SVGElement
  box: GeomRect
}

/** What a text stands beside. */
interface Companion {
  /** The point that it names. */
  point?: PointLike
  /** Lines on which it would be hard to read. */
  lines?: (readonly [PointLike, PointLike])[]
  /** Says nothing without the text. */
  arrow?: Element
}

/** The drawing is measured at this size, in pixels of its longer side. */
const MEASURED_SIZE = 20_000
/** Pixels that get lost in the arithmetic. */
const TOLERANCE = 1
/** Text heights by which a label may leave its place beside a point: most have no letters below the line. */
const NUDGE = 0.25

/** The labels of the arms come before those of the points. */
const DIRECTIONS = 4

const layerNamed = (name: string) => `g:has(> metadata[slayer="${name}"])`
const withAgent = (name: string) => `[${kvrAttr.agent}="${name}"]`
const MEASUREMENTS = [layerName.topmost, layerName.measurement].map(layerNamed).join()
const NAME = withAgent(agentName.text)
const TEXT_GROUP = `${NAME}, ${ATTRIBUTION}`
/** The letters of a symbol are part of it. */
const MOVABLE = [
  MEASUREMENTS,
  TEXT_GROUP,
  withAgent(agentName.axial),
  withAgent(agentName.measuringTape),
].join()
/** They move with their box. The line to what they tell about stays. */
const CALLOUT = [agentName.callout, agentName.gridCallout].map(withAgent).join()
const CALLOUT_LINE = [role.core, role.visibleCore, role.startTerminator, role.stopTerminator]
  .map((name) => `[${kvrAttr.role}="${name}"]`)
  .join()

/**
 * A number that the edge of a page cuts off is another number. It moves to where it is whole: to the other
 * side of the point that it names, or away from the edge between two pages, as all texts do. Where only a part
 * of the diagram is shown, numbers that would be cut all the same are left out. Answers whether the drawing has
 * changed.
 */
export function keepNumbersWhole(drawing: SVGElement, pages: readonly Frame[], isPart: boolean): boolean {
  return whileMeasured(drawing, false, (toPixels) => settle(drawing, pages.map(toPixels), isPart))
}

/** The first of the areas in which the drawing has no text; else the first of all. */
export function findFreeArea<Area extends Frame>(drawing: SVGElement, areas: readonly Area[]): Area {
  return whileMeasured(drawing, areas[0], (toPixels) => {
    const texts = findTexts(drawing)
    const isFree = (area: Frame) => !texts.some(({ box }) => box.DoesIntersect(toPixels(area)))
    return areas.find(isFree) ?? areas[0]
  })
}

/** Lays the drawing out where nobody sees it, unless it has nothing to measure. */
function whileMeasured<Result>(
  drawing: SVGElement,
  otherwise: Result,
  measure: (toPixels: (frame: Frame) => GeomRect) => Result,
): Result {
  const { left, top, width, height } = readFrame(drawing)
  if (!(width > 0 && height > 0 && drawing.querySelector('text'))) return otherwise
  const scale = MEASURED_SIZE / Math.max(width, height)
  const toPixels = (frame: Frame) =>
    new GeomRect({
      x: (frame.left - left) * scale,
      y: (frame.top - top) * scale,
      width: frame.width * scale,
      height: frame.height * scale,
    })
  const size = ['width', 'height'].map((name) => [name, drawing.getAttribute(name)])
  writeAttributes(drawing, { width: width * scale, height: height * scale })
  try {
    return whileOffScreen(drawing as SVGSVGElement, () => measure(toPixels))
  } finally {
    writeAttributes(drawing, Object.fromEntries(size))
  }
}

function settle(drawing: SVGElement, pages: readonly GeomRect[], isPart: boolean): boolean {
  const shown = pages.reduce((all, page) => all.AccumRect(page), pages[0].clone())
  const texts = findTexts(drawing, shown)
  const isWhole = (box: GeomRect) => pages.some((page) => page.IsRectInside(shrunk(box)))
  const origin = drawing.getBoundingClientRect()
  const cut = texts
    .filter(({ box }) => !isWhole(box))
    .map((text) => ({ text, companion: findCompanion(text.element, origin) }))
    .filter(
      ({ text, companion: { point } }) =>
        shown.DoesIntersect(shrunk(text.box)) || (point && shown.IsPtInside(point)),
    )
  for (const { text, companion } of cut) {
    const { element, box } = text
    const { point, lines = [], arrow } = companion
    const hides = findHiding(text)
    const isClear = (place: GeomRect) =>
      !hides(place) &&
      !texts.some((other) => other !== text && other.box.DoesIntersect(place)) &&
      !lines.some(([from, to]) => meets([from, to, to], place))
    const isMovable = element.closest(MOVABLE) || element.matches(CALLOUT)
    const mayMove = isMovable && (!isPart || shown.IsRectInside(shrunk(box)))
    const places = [
      ...(point ? aroundPoint(box, point, pages) : []),
      ...(mayMove ? [...alongItsLine(text, pages), ...insidePages(box, pages)] : []),
    ]
    const place = places.find(isClear) ?? places[0]
    if (place) {
      for (const part of partsOf(element)) move(part, place.left - box.left, place.bottom - box.bottom)
      text.box = place
    } else if (isPart && isNumber(element)) {
      element.remove()
      arrow?.remove()
      text.box = new GeomRect()
    }
  }
  return cut.length > 0
}

/** Letters of measurements, too, tell one point from another. */
const isNumber = (element: Element) =>
  /\p{N}/u.test(element.textContent) || element.closest(MEASUREMENTS) !== null

const shrunk = (box: GeomRect) => box.clone().InflateRect(-TOLERANCE, -TOLERANCE)

/** Where the label is, and on the other sides of the point. */
function aroundPoint(box: GeomRect, { x, y }: PointLike, pages: readonly GeomRect[]): GeomRect[] {
  const [dx, dy] = [2 * (x - box.Center().x), 2 * (y - box.Center().y)]
  const sides = [0, dy].flatMap((up) => [0, dx].map((across) => box.clone().OffsetRect(across, up)))
  return sides.flatMap((side) => insidePages(side, pages, NUDGE * box.Height()))
}

/** The place moved just inside each page that shows a part of it, the nearest first. */
function insidePages(
  place: GeomRect,
  pages: readonly GeomRect[],
  farthest = Number.POSITIVE_INFINITY,
): GeomRect[] {
  const ways = pages
    .filter((page) => page.DoesIntersect(place))
    .filter((page) => page.Width() > place.Width() && page.Height() > place.Height())
    .map((page) => [
      Math.max(0, page.left - place.left) + Math.min(0, page.right - place.right),
      Math.max(0, page.bottom - place.bottom) + Math.min(0, page.top - place.top),
    ])
    .filter((way) => Math.hypot(...way) <= farthest)
  ways.sort((a, b) => Math.hypot(...a) - Math.hypot(...b))
  return ways.map(([dx, dy]) => place.clone().OffsetRect(dx, dy))
}

/** Where the name of a turned car stays beside the car: farther along its own line, by its length at most. */
function alongItsLine({ element, box }: Text, pages: readonly GeomRect[]): GeomRect[] {
  if (!element.matches(NAME)) return []
  const { a, b } = element.querySelector('text')!.getScreenCTM()!
  return insidePages(box, pages)
    .map(({ left, bottom }) => (left === box.left ? (bottom - box.bottom) / b : (left - box.left) / a))
    .filter((length) => Math.abs(length) * Math.hypot(a, b) < Math.max(box.Width(), box.Height()))
    .map((length) => box.clone().OffsetRect(length * a, length * b))
    .filter((place) => pages.some((page) => page.IsRectInside(shrunk(place))))
}

/** Whether a name at that place would hide the car beside which it stands. */
function findHiding({ element, box }: Text): (place: GeomRect) => boolean {
  const named = element.matches(NAME) ? element.parentElement : null
  const body = named?.querySelector<SVGGraphicsElement>(`:scope > [${kvrAttr.role}="${role.core}"]`)
  if (!body) return () => false
  const [toBody, toName] = [body, element as SVGGraphicsElement].map((part) =>
    Matrix.from(part.getScreenCTM()!),
  )
  // Nobody sees a car without a width.
  if (!toBody.determinant) return () => false
  const [car, name] = [body, element as SVGGraphicsElement].map((part) => new GeomRect(part.getBBox()))
  const hides = ({ left, bottom }: GeomRect) => {
    const way = Matrix.translation(left - box.left, bottom - box.bottom).multiply(toName)
    return name.getTransformedBoundingBox(toBody.inverse().multiply(way)).DoesIntersect(car)
  }
  return hides(box) ? () => false : hides
}

/** A text without a box brings a light ground along, for whatever it comes to lie on. */
function move(element: SVGElement, dx: number, dy: number): void {
  const { a, b, c, d } = (element.parentNode as SVGGraphicsElement).getScreenCTM()!
  const { x, y } = new Matrix(a, b, c, d, 0, 0).inverse().apply({ x: dx, y: dy })
  const transform = `translate(${x} ${y}) ${element.getAttribute('transform') ?? ''}`
  element.setAttribute('transform', transform)
  if (element.parentElement?.matches(CALLOUT)) return
  const ground = createSvgElement('rect')
  const box = toBox(new GeomRect((element as SVGGraphicsElement).getBBox()))
  writeAttributes(ground, { ...box, transform, fill: Color.white, 'fill-opacity': 1, stroke: NoColor })
  element.before(ground)
}

function partsOf(element: SVGElement): SVGElement[] {
  if (!element.matches(CALLOUT)) return [element]
  return Array.from(element.querySelectorAll<SVGElement>(`:scope > :not(metadata, ${CALLOUT_LINE})`))
}

/** Callouts that lie in the given area are taken as a whole. */
function findTexts(drawing: SVGElement, shown?: GeomRect): Text[] {
  const origin = drawing.getBoundingClientRect()
  const boxOf = (element: SVGElement) => {
    const box = new GeomRect()
    for (const part of partsOf(element)) {
      const { x, y, width, height } = part.getBoundingClientRect()
      if (width) box.AccumRect(new GeomRect({ x: x - origin.x, y: y - origin.y, width, height }))
    }
    return box
  }
  const toOwner = (text: SVGElement) => {
    const callout = shown && text.closest<SVGElement>(CALLOUT)
    if (callout && shown.IsRectInside(shrunk(boxOf(callout)))) return callout
    return text.closest<SVGElement>(TEXT_GROUP) ?? text
  }
  const texts = Array.from(drawing.querySelectorAll<SVGElement>('text')).filter(
    (text) => !text.closest('defs'),
  )
  return Array.from(new Set(texts.map(toOwner)), (element) => ({ element, box: boxOf(element) })).filter(
    ({ box }) => box.Width(),
  )
}

/** What the shapes draw beside their texts. */
function findCompanion(element: Element, origin: PointLike): Companion {
  if (element.matches(CALLOUT)) return {}
  const group = element.parentElement!
  const index = Array.from(group.children).indexOf(element)
  const numbers = (path: Element) =>
    Array.from(path.getAttribute('d')?.matchAll(/-?[\d.]+(?:e-?\d+)?/g) ?? [], Number)
  const toPage = (owner: Element, at: PointLike): PointLike => {
    const place = Matrix.from((owner as SVGGraphicsElement).getScreenCTM()!).apply(at)
    return { x: place.x - origin.x, y: place.y - origin.y }
  }
  const named = (name: string) => group.parentElement?.querySelector(`:scope > [${kvrAttr.role}="${name}"]`)

  const crosses = named(MARKERS_ROLE)
  if (crosses && index >= DIRECTIONS) {
    // A level and an upright line for each point
    const [, y, , , x] = numbers(crosses).slice(8 * (index - DIRECTIONS))
    return { point: toPage(crosses, { x, y }) }
  }
  const ticks = named(role.measuringTape.majorMarks)
  if (ticks) {
    const ends = numbers(ticks)
    const lines = ends.flatMap((x1, i) => {
      const [y1, x2, y2] = ends.slice(i + 1)
      return i % 4 ? [] : [[toPage(ticks, { x: x1, y: y1 }), toPage(ticks, { x: x2, y: y2 })] as const]
    })
    return { lines }
  }
  const mark = element.previousElementSibling
  if (mark?.localName === 'path' && !element.matches(TEXT_GROUP)) {
    const { x, y, width, height } = (mark as SVGGraphicsElement).getBBox()
    return { point: toPage(mark, { x: x + width / 2, y: y + height / 2 }) }
  }
  const arrow = group.parentElement?.querySelectorAll(':scope > path')[index]
  if (arrow && element.closest(layerNamed(layerName.topmost))) {
    const { x, width } = (arrow as SVGGraphicsElement).getBBox()
    return { arrow, lines: [[toPage(arrow, { x, y: 0 }), toPage(arrow, { x: x + width, y: 0 })]] }
  }
  return {}
}
