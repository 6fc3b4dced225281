import { isEditorId } from '../editorIds'
import { isAddress } from './allowed'
import { countFilterSteps } from './filterSteps'

/** Deeper than any drawing: much more, and whoever walks through the elements runs out of stack. */
export const DEEPEST = 500
/** More than any drawing makes by references. A few lines of copies of copies would make billions. */
const MOST_COPIES = 50_000
/** As many elements are drawn while one step of a filter goes over all pixels. */
const FILTER_STEP = 1000
/** The same for a picture of its own that decides what is seen of another. */
const MASK = 10
/** Of symbols in one drawing that use the same id, each for its own part. */
const KINDS = 20

const ADDRESS = /url\(\s*["']?#([^"')]*)/gi
const PAINT = /^(pattern|linearGradient|radialGradient|clipPath)$/
export const MARKERS = ['marker', 'marker-start', 'marker-mid', 'marker-end']

/** The attributes by which elements refer to others: to the original of a copy, a pattern, a mask, a marker. */
export type Referring = ReadonlyMap<Element, string[]>

/**
 * Counts the elements as the page would multiply them. References to the editor's own elements, which
 * the count can't see, are taken out on the way. The filters of some elements may be known to be soon painted.
 */
export function expandsTooFar(
  root: Element,
  referring: Referring,
  lightlyFiltered: ReadonlySet<Element> = new Set(),
): boolean {
  if (referring.size === 0) return false
  const named = findNamed(root)
  // What the page does with them is up to what they are, not to the attribute or style that names them.
  const isOf = (type: string) => (id: string) => named.get(id)?.some(({ localName }) => localName === type)
  const [isMarker, isFilter, isMask] = [isOf('marker'), isOf('filter'), isOf('mask')]
  // These give way to a plain colour where they take too long.
  const isPaint = (id: string) => named.get(id)?.every(({ localName }) => PAINT.test(localName))
  // A light filter costs nothing, but a copy or mask of the same id does: it gets a name that no id can be.
  const besidesFilter = (id: string, isCopied: boolean) => {
    const name = `${isCopied ? 'copied' : 'painted'}\0${id}`
    const isMeant = ({ localName }: Element) =>
      isCopied ? localName !== 'filter' : /^(mask|marker)$/.test(localName)
    if (!named.has(name)) named.set(name, named.get(id)!.filter(isMeant))
    return name
  }
  const references = new Map(
    Array.from(referring, ([from, names]) => {
      const isLight = lightlyFiltered.has(from)
      const ids = names.flatMap((name) =>
        readReferences(from, [name])
          .filter((id) => isAddress(name) || !isPaint(id))
          .map((id) => (isLight && isFilter(id) ? besidesFilter(id, isAddress(name)) : id)),
      )
      return [from, ids]
    }),
  )

  const sizes = new Map<string, number>()
  const sizeOfId = (id: string, depth: number): number => {
    if (!sizes.has(id)) {
      // A ring of references is drawn once round, from wherever it is entered: no count holds for it.
      sizes.set(id, Number.POSITIVE_INFINITY)
      sizes.set(
        id,
        largest(named.get(id) ?? [], (element) => costOf(element) + sizeOf(element, depth + 1)),
      )
    }
    return sizes.get(id)!
  }
  const sizeOfReferences = (element: Element, depth: number) =>
    sum(references.get(element) ?? [], (id) => {
      const size = sizeOfId(id, depth)
      return isMarker(id) ? size * Math.max(1, cornersOf(element)) : size
    })
  const sizeOf = (element: Element, depth: number): number => {
    if (depth > DEEPEST) return Number.POSITIVE_INFINITY
    const inside = sum(element.children, (child) => sizeOf(child, depth + 1))
    // Each filter widens what the ones in it have to go over.
    const isWidened = references.get(element)?.some(isFilter)
    return 1 + (isWidened ? 2 * inside : inside) + sizeOfReferences(element, depth)
  }

  const corners = new Map<Element, number>()
  /** Where the shape, or the shapes in a group, would get a marker. */
  const cornersOf = (element: Element, depth = 0): number => {
    if (depth > DEEPEST) return 0
    if (!corners.has(element)) {
      corners.set(element, 0)
      const copied = element.localName === 'use' ? (references.get(element) ?? []) : []
      const inside = [...element.children, ...copied.flatMap((id) => named.get(id) ?? [])]
      corners.set(element, countCorners(element) + sum(inside, (part) => cornersOf(part, depth + 1)))
    }
    return corners.get(element)!
  }

  let copies = 0
  for (const [element, ids] of references) {
    const size = ids.some(isFilter) ? sizeOf(element, 0) : sizeOfReferences(element, 0)
    const isPaintedAnew = [isFilter, isMarker, isMask].some((isSuch) => ids.some(isSuch))
    if (element.localName === 'use' || isPaintedAnew) copies += size
    if (Math.max(size, copies) > MOST_COPIES) return true
  }
  return false
}

/**
 * By their ids. Of several with the same one, the page may take any in the end. Those that copies of a symbol
 * bring along are all alike: one stands for them.
 */
export function findNamed(root: Element): Map<string, Element[]> {
  const named = new Map<string, Element[]>()
  for (const element of [root, ...root.querySelectorAll('[id]')]) {
    const others = named.get(element.id)
    if (!others) named.set(element.id, [element])
    else if (!others.slice(-KINDS).some((other) => other.isEqualNode(element))) others.push(element)
  }
  return named
}

/** Takes out what a drawing can do without: filters or markers. */
export function dropEffects(elements: Iterable<Element>, names: readonly string[]): void {
  for (const element of elements)
    for (const name of names) {
      element.removeAttribute(name)
      if (element.hasAttribute('style')) (element as SVGElement).style.removeProperty(name)
    }
}

export function noteReference(
  referring: Map<Element, string[]>,
  element: Element,
  name: string,
  value: string,
): void {
  const isReference = isAddress(name) ? value.startsWith('#') : value.includes('#') && /url\(/i.test(value)
  if (isReference) referring.set(element, [...(referring.get(element) ?? []), name])
}

export function readReferences(element: Element, names: readonly string[]): string[] {
  return names.flatMap((name) => {
    const value = element.getAttribute(name) ?? ''
    const found = isAddress(name) ? [value.slice(1)] : Array.from(value.matchAll(ADDRESS), ([, id]) => id)
    const ids = found.map((id) => decoded(id.trim()))
    if (!ids.some(isEditorId)) return ids
    element.removeAttribute(name)
    return []
  })
}

/**
 * What a copy shows, or a definition builds on. Where several have the id, the page takes the first. Of a filter
 * it shows nothing: those in a ring are no ring of copies.
 */
export function findOriginal(copy: Element, named: ReadonlyMap<string, Element[]>): Element | undefined {
  const name = copy.getAttributeNames().find(isAddress)
  const original = name && named.get(decoded(copy.getAttribute(name)!.slice(1).trim()))?.[0]
  return original && original.localName !== 'filter' ? original : undefined
}

export function countAround(element: Element, counted: { has(around: Element): boolean }): number {
  let count = 0
  for (let around = element.parentElement; around; around = around.parentElement)
    if (counted.has(around)) count++
  return count
}

/** Of what is done with a definition where something refers to it; where it lies it costs nothing. */
function costOf(element: Element): number {
  if (element.localName === 'filter') return FILTER_STEP * countFilterSteps(element)
  return element.localName === 'mask' ? MASK : 0
}

export function countCorners(element: Element): number {
  if (element.localName === 'line') return 2
  const numbers = (element.getAttribute('d') ?? element.getAttribute('points'))?.match(/[\d.]+/g)
  return (numbers?.length ?? 0) / 2
}

export function decoded(id: string): string {
  try {
    return decodeURIComponent(id)
  } catch {
    return id
  }
}

export function sum<Item>(items: Iterable<Item>, count: (item: Item) => number): number {
  let total = 0
  for (const item of items) total += count(item)
  return total
}

export function largest<Item>(items: Iterable<Item>, count: (item: Item) => number): number {
  let most = 0
  for (const item of items) most = Math.max(most, count(item))
  return most
}
