import { kvrAttr, Namespace, role } from '../../tenum'
import { placeOffScreen } from '../offScreen'
import { dropEffects, findNamed, largest, type Referring, readReferences, sum } from './expansion'
import { countFilterSteps, type SeenSize } from './filterSteps'

/** Over the whole drawing, by all its filters together. */
const MOST_STEPS = 50
/** Of the drawing. On smaller shapes a step takes no less time. */
const SMALLEST_AREA = 1 / 200
/** Pixels of a drawing in the window. */
const SEEN_SIZE = 1000

const LENGTH = /^\d*\.?\d+(px)?$/

/** Areas are shares of the drawing. */
interface Measured {
  area: number
  unitArea: number
  seen: SeenSize
}

/**
 * A step takes as long as its shape is large: many small shadows are soon painted, a few over everything
 * aren't. Drops those that take longest, and gives the elements whose filters stay. Filters in what is shown
 * by references are left alone: their sizes aren't known.
 */
export function dropDearFilters(root: Element, referring: Referring): Set<Element> {
  const filters = findFilters(root, referring)
  const measured = measureShapes(root, filters)
  const stepsOf = (element: Element) => {
    const shape = measured.get(element)!
    return sum(filters.get(element)!, (kinds) =>
      largest(kinds, (filter) => countFilterSteps(filter, shape.seen) * areaOf(filter, shape)),
    )
  }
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

function measureShapes(root: Element, filtered: ReadonlyMap<Element, unknown>): Map<Element, Measured> {
  const canvas = document.createElementNS(Namespace.svg, 'svg') as SVGSVGElement
  canvas.setAttribute('width', `${SEEN_SIZE}`)
  canvas.setAttribute('height', `${SEEN_SIZE}`)
  const copy = root.cloneNode(true) as SVGElement
  // The page shows nothing of a drawing that says it has no size; the editor does.
  for (const name of ['width', 'height', 'viewBox']) copy.removeAttribute(name)
  canvas.append(copy)
  const copies = [copy, ...copy.querySelectorAll<SVGElement>('*')]
  // Hidden layers may be shown later.
  for (const element of copies) {
    element.removeAttribute('display')
    if (element.hasAttribute('style')) element.style.removeProperty('display')
  }
  const host = placeOffScreen(canvas)
  const whole = copy.getBoundingClientRect()
  const wholeArea = whole.width * whole.height
  const pixels = SEEN_SIZE / Math.max(whole.width, whole.height)
  const measured = new Map<Element, Measured>()
  for (const [index, element] of [root, ...root.querySelectorAll('*')].entries()) {
    if (!filtered.has(element)) continue
    const { width, height } = copies[index]!.getBoundingClientRect()
    const { a, b, c, d } = (copies[index] as SVGGraphicsElement).getScreenCTM?.() ?? new DOMMatrix()
    measured.set(element, {
      area: (width * height) / wholeArea,
      unitArea: Math.abs(a * d - b * c) / wholeArea,
      seen: {
        unit: Math.max(Math.hypot(a, b), Math.hypot(c, d)) * pixels,
        shape: Math.max(width, height) * pixels,
      },
    })
  }
  host.remove()
  return measured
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
