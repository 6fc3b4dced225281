import { kvrAttr, Namespace, role } from '../../tenum'
import { placeOffScreen } from '../offScreen'
import { dropEffects, findNamed, largest, type Referring, readReferences, sum } from './expansion'
import { countFilterSteps } from './filterSteps'

/** Over the whole drawing, by all its filters together. */
const MOST_STEPS = 50
/** Of the drawing. On smaller shapes a step takes no less time. */
const SMALLEST_AREA = 1 / 200
const CANVAS_SIZE = 1000

const LENGTH = /^\d*\.?\d+(px)?$/

/**
 * A step takes as long as its shape is large: many small shadows are soon painted, a few over everything
 * aren't. Drops those that take longest, and gives the elements whose filters stay. Filters in what is shown
 * by references are left alone: their sizes aren't known.
 */
export function dropDearFilters(root: Element, referring: Referring): Set<Element> {
  const filters = findFilters(root, referring)
  const measure = measureAreas(root, filters)
  const stepsOf = (element: Element) =>
    sum(filters.get(element)!, (kinds) =>
      largest(kinds, (filter) => countFilterSteps(filter) * measure(element, filter)),
    )
  // Each filter doubles the work of those in it.
  const costs = Array.from(filters.keys(), (element): [Element, number] => [
    element,
    stepsOf(element) * 2 ** countAround(element, filters),
  ])
  // Without its halo, the text that names a map's source can't be read: it comes first.
  const rankOf = ([element, cost]: [Element, number]) =>
    element.getAttribute(kvrAttr.role) === role.attributionText ? 0 : cost
  const light = new Set<Element>()
  let total = 0
  for (const [element, cost] of costs.sort((a, b) => rankOf(a) - rankOf(b))) {
    if (total + cost > MOST_STEPS) dropEffects([element], ['filter'])
    else {
      total += cost
      light.add(element)
    }
  }
  return light
}

/** Of the elements that are shown only where they stand. Several filters may have the same id. */
function findFilters(root: Element, referring: Referring): Map<Element, Element[][]> {
  const named = findNamed(root)
  const references = Array.from(referring, ([from, names]) => [from, readReferences(from, names)] as const)
  const shownElsewhere = new Set(references.flatMap(([, ids]) => ids))
  const found = new Map<Element, Element[][]>()
  for (const [element, ids] of references) {
    const filters = ids
      .map((id) => (named.get(id) ?? []).filter(({ localName }) => localName === 'filter'))
      .filter((kinds) => kinds.length > 0)
    if (filters.length > 0 && !isWithin(element, ({ id }) => shownElsewhere.has(id)))
      found.set(element, filters)
  }
  return found
}

/** Gives the share of the drawing that a filter goes over. */
function measureAreas(
  root: Element,
  filtered: ReadonlyMap<Element, unknown>,
): (element: Element, filter: Element) => number {
  const canvas = document.createElementNS(Namespace.svg, 'svg') as SVGSVGElement
  canvas.setAttribute('width', `${CANVAS_SIZE}`)
  canvas.setAttribute('height', `${CANVAS_SIZE}`)
  const copy = root.cloneNode(true) as SVGElement
  canvas.append(copy)
  const copies = [copy, ...copy.querySelectorAll<SVGElement>('*')]
  // Hidden layers may be shown later.
  for (const element of copies) {
    element.removeAttribute('display')
    if (element.hasAttribute('style')) element.style.removeProperty('display')
  }
  const host = placeOffScreen(canvas)
  const whole = areaOf(copy)
  const areas = new Map<Element, { box: number; unit: number }>()
  for (const [index, element] of [root, ...root.querySelectorAll('*')].entries()) {
    if (!filtered.has(element)) continue
    const { a, b, c, d } = (copies[index] as SVGGraphicsElement).getScreenCTM?.() ?? new DOMMatrix()
    areas.set(element, { box: areaOf(copies[index]!) / whole, unit: Math.abs(a * d - b * c) / whole })
  }
  host.remove()
  return (element, filter) => {
    const { box, unit } = areas.get(element)!
    const area = filter.getAttribute('filterUnits') === 'userSpaceOnUse' ? regionOf(filter) * unit : box
    // Without a size, anything is possible.
    return area > 0 ? Math.min(1, Math.max(SMALLEST_AREA, area)) : 1
  }
}

function areaOf(element: Element): number {
  const { width, height } = element.getBoundingClientRect()
  return width * height
}

function regionOf(filter: Element): number {
  const [width, height] = ['width', 'height'].map((name) => {
    const text = filter.getAttribute(name) ?? ''
    return LENGTH.test(text) ? Number.parseFloat(text) : Number.NaN
  })
  return width! * height!
}

function countAround(element: Element, filtered: ReadonlyMap<Element, unknown>): number {
  let count = 0
  for (let around = element.parentElement; around; around = around.parentElement)
    if (filtered.has(around)) count++
  return count
}

function isWithin(element: Element, isSuch: (around: Element) => boolean): boolean {
  for (let around: Element | null = element; around; around = around.parentElement)
    if (isSuch(around)) return true
  return false
}
