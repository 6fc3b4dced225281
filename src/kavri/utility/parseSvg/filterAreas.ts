import { kvrAttr, role } from '../../tenum'
import { type Appearances, SEEN_SIZE, whileLaidOut } from './appearances'
import {
  countAround,
  dropEffects,
  findNamed,
  largest,
  type Referring,
  readReferences,
  sum,
} from './expansion'
import { countFilterSteps, type SeenSize } from './filterSteps'

/** Over the whole drawing, by all its filters together. */
const MOST_STEPS = 50
/** Of the drawing. On smaller shapes a step takes no less time. */
const SMALLEST_AREA = 1 / 200
const LENGTH = /^\d*\.?\d+(px)?$/

/** Areas are shares of the drawing. */
interface Measured {
  area: number
  unitArea: number
  seen: SeenSize
}

/**
 * A step takes as long as its shape is large: many small shadows are soon painted, a few over everything
 * aren't. Drops those that take longest, and gives the elements whose filters stay. Filters in patterns, masks and markers
 * are left alone: their sizes aren't known.
 */
export function dropDearFilters(root: Element, referring: Referring): Set<Element> {
  const filters = findFilters(root, referring)
  const measured = whileLaidOut(root, (appearances) => measureShapes(appearances, filters))
  const stepsOf = (element: Element) =>
    sum(measured.get(element)!, (shape) =>
      sum(filters.get(element)!, (kinds) =>
        largest(kinds, (filter) => countFilterSteps(filter, shape.seen) * areaOf(filter, shape)),
      ),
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
    if (total + cost <= MOST_STEPS) {
      total += cost
      light.add(element)
    } else dropEffects([element], ['filter'])
  }
  return light
}

/** Several filters may have the same id. */
function findFilters(root: Element, referring: Referring): Map<Element, Element[][]> {
  const named = findNamed(root)
  const found = new Map<Element, Element[][]>()
  for (const [element, names] of referring) {
    const filters = readReferences(element, names)
      .map((id) => (named.get(id) ?? []).filter(({ localName }) => localName === 'filter'))
      .filter((kinds) => kinds.length > 0)
    if (filters.length > 0 && !element.closest('pattern, mask, clipPath, marker')) found.set(element, filters)
  }
  return found
}

function measureShapes(
  { whole, of }: Appearances,
  filtered: ReadonlyMap<Element, unknown>,
): Map<Element, Measured[]> {
  const { width, height } = whole.getBoundingClientRect()
  const pixels = SEEN_SIZE / Math.max(width, height)
  const measure = (shown: SVGGraphicsElement): Measured => {
    const box = shown.getBoundingClientRect()
    const { a, b, c, d } = shown.getScreenCTM?.() ?? new DOMMatrix()
    return {
      area: (box.width * box.height) / (width * height),
      unitArea: Math.abs(a * d - b * c) / (width * height),
      seen: {
        unit: Math.max(Math.hypot(a, b), Math.hypot(c, d)) * pixels,
        shape: Math.max(box.width, box.height) * pixels,
      },
    }
  }
  return new Map(Array.from(filtered.keys(), (element) => [element, (of.get(element) ?? []).map(measure)]))
}

function areaOf(filter: Element, { area, unitArea }: Measured): number {
  const share = filter.getAttribute('filterUnits') === 'userSpaceOnUse' ? regionOf(filter) * unitArea : area
  // Without a size, anything is possible.
  return share > 0 ? Math.min(1, Math.max(SMALLEST_AREA, share)) : 1
}

function regionOf(filter: Element): number {
  const [width, height] = ['width', 'height'].map((name) => {
    const text = filter.getAttribute(name) ?? ''
    return LENGTH.test(text) ? Number.parseFloat(text) : Number.NaN
  })
  return width! * height!
}
