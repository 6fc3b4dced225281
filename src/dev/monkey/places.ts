/*
 * Finds places for the pointer: at random in the drawing area, near a given point, or on a shape
 * where a press meets it. Points are in pixels of the window, as getBoundingClientRect and
 * elementFromPoint use them, so those taken from a shape hold only until the view scrolls or
 * zooms. What a press would meet is asked of elementFromPoint, which also takes into account what
 * lies on top.
 */
import type { Chance } from '../../kavri/diagram/randomEdits.testing'
import { kavri } from '../../kavri/kavri'
import { shapesIn } from '../../kavri/shape/agents'
import { Topic } from '../../kavri/tenum'
import { publish } from '../../kavri/topic'
import { getTopLevelShape } from '../../kavri/utility/UtilitySvg'
import type { Point } from './input'

const round = (value: number) => Math.round(value)
export const show = ([x, y]: Point) => `${round(x)},${round(y)}`

export function around([x, y]: Point, reach: number, chance: Chance): Point {
  return [round(chance.around(x, reach)), round(chance.around(y, reach))]
}

/** Away from the edges and rulers, where a drag scrolls for as long as it lasts. */
function inner() {
  // A drawing area 1000 wide at left 0 gives left 40 and width 920, so places run from 40 to 960.
  const { left, top, width, height } = kavri.diagramManager.svgroot.getBoundingClientRect()
  const edge = 40
  return { left: left + edge, top: top + edge, width: width - 2 * edge, height: height - 2 * edge }
}

export function somewhere(chance: Chance): Point {
  const { left, top, width, height } = inner()
  return [round(left + chance.upTo(width)), round(top + chance.upTo(height))]
}

export function inside([x, y]: Point): Point {
  const { left, top, width, height } = inner()
  // With low 40 and size 920, a value of 10 becomes 40, 1000 becomes 960 and 500 stays.
  const within = (value: number, low: number, size: number) => Math.min(Math.max(value, low), low + size)
  return [round(within(x, left, width)), round(within(y, top, height))]
}

/** Brings the drawing into view when there is nothing to see of the shape. */
export function someShape(chance: Chance): SVGElement | undefined {
  // Undefined when the layer has no shapes. The view may have changed on return, so places on the
  // shape have to be measured afterwards.
  const shape = chance.of(shapesIn(kavri.diagramManager.getActiveLayer()!))
  const [x, y] = shape ? middleOf(shape) : [0, 0]
  if (shape && !(document.elementFromPoint(x, y) instanceof SVGElement)) publish(Topic.zoomToFit)
  return shape
}

/**
 * The given ids become the whole selection; an empty list leaves nothing selected.
 */
export function select(ids: string[]): void {
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapesSelect(ids)
  kavri.diagramManager.forceSelectionChange()
}

/**
 * The place itself comes first, so `pointOn` prefers it. `pointOn` uses these as whole pixels,
 * `isInside` as tenths.
 */
const SIDES: readonly Point[] = [
  [0, 0],
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
]

/** Not at its very edge, where a rounding decides what a press meets. */
export const isInside = (shape: Element, [x, y]: Point) =>
  SIDES.every(([dx, dy]) => {
    // Outside the window this is null, which counts as not inside.
    const found = document.elementFromPoint(x + dx / 10, y + dy / 10)
    return shape.contains(found) || (found instanceof SVGElement && getTopLevelShape(found) === shape)
  })

/** A place where a press takes hold of the shape or handle, if there seems to be one. */
export function pointOn(shape: Element, chance: Chance): Point {
  // Only parts below the shape are tried. A handle that is itself a circle has none and gets the
  // middle of its box.
  const tries = Array.from(shape.querySelectorAll<SVGGeometryElement>('path,line,rect,ellipse,circle'))
  for (const part of tries) {
    const matrix = part.getScreenCTM()
    const length = part.getTotalLength()
    // A part that isn't rendered has no matrix, and one without length has no outline to choose
    // from.
    if (!matrix || !length) continue
    const { x, y } = part.getPointAtLength(chance.upTo(length)).matrixTransform(matrix)
    // A point on the outline may just miss what is painted, so its four neighbours one pixel away
    // are tried too.
    const places = SIDES.map(([dx, dy]): Point => [x + dx, y + dy])
    const inside = places.find((place) => isInside(shape, place))
    if (inside) return inside
  }
  // Nobody has checked this place; a caller that must hit the shape asks `isInside`, as `dragWhat`
  // does.
  const { left, top, width, height } = shape.getBoundingClientRect()
  return [left + width / 2, top + height / 2]
}

export function middleOf(element: Element): Point {
  const { left, top, width, height } = element.getBoundingClientRect()
  return [left + width / 2, top + height / 2]
}

/**
 * False too when something else covers the middle, even if the rest can be seen.
 */
export const inView = (element: Element) => element.contains(document.elementFromPoint(...middleOf(element)))
