import { isEditorId } from '../editorIds'
import { isAddress } from './allowed'

/** Deeper than any drawing: much more, and whoever walks through the elements runs out of stack. */
export const DEEPEST = 500
/** More than any drawing makes by references. A few lines of copies of copies would make billions. */
const MOST_COPIES = 50_000

const ADDRESS = /url\(\s*["']?#([^"')]*)/gi

/** What an element refers to: the original of a copy, a pattern, a mask, a marker. */
interface Reference {
  name: string
  id: string
}

/**
 * Counts the elements as the page would multiply them. References to the editor's own elements, which
 * the count can't see, are taken out on the way.
 */
export function expandsTooFar(root: Element, referring: ReadonlyMap<Element, string[]>): boolean {
  if (referring.size === 0) return false
  const references = new Map(Array.from(referring, ([from, names]) => [from, readReferences(from, names)]))
  const named = new Map<string, Element[]>()
  for (const element of [root, ...root.querySelectorAll('[id]')]) {
    if (named.has(element.id)) named.get(element.id)!.push(element)
    else named.set(element.id, [element])
  }

  const sizes = new Map<string, number>()
  const sizeOfId = (id: string, depth: number): number => {
    if (!sizes.has(id)) {
      // A ring of references is drawn once round, from wherever it is entered: no count holds for it.
      sizes.set(id, Number.POSITIVE_INFINITY)
      sizes.set(
        id,
        sum(named.get(id) ?? [], (element) => sizeOf(element, depth + 1)),
      )
    }
    return sizes.get(id)!
  }
  const sizeOf = (element: Element, depth: number): number =>
    depth > DEEPEST
      ? Number.POSITIVE_INFINITY
      : 1 +
        sum(element.children, (child) => sizeOf(child, depth + 1)) +
        sum(references.get(element) ?? [], ({ id }) => sizeOfId(id, depth))

  let copies = 0
  for (const [element, all] of references) {
    const size = sum(all, ({ id }) => sizeOfId(id, 0))
    if (element.localName === 'use') copies += size
    if (Math.max(size, copies) > MOST_COPIES) return true
  }
  return false
}

export function refersToSomething(name: string, value: string): boolean {
  return isAddress(name) ? value.startsWith('#') : value.includes('#') && /url\(/i.test(value)
}

function readReferences(element: Element, names: readonly string[]): Reference[] {
  const all = names.flatMap((name) => {
    const value = element.getAttribute(name) ?? ''
    const ids = isAddress(name) ? [value.slice(1)] : Array.from(value.matchAll(ADDRESS), ([, id]) => id)
    return ids.map((id) => ({ name, id: decoded(id.trim()) }))
  })
  for (const { name, id } of all) if (isEditorId(id)) element.removeAttribute(name)
  return all.filter(({ name }) => element.hasAttribute(name))
}

function decoded(id: string): string {
  try {
    return decodeURIComponent(id)
  } catch {
    return id
  }
}

function sum<Item>(items: Iterable<Item>, count: (item: Item) => number): number {
  let total = 0
  for (const item of items) total += count(item)
  return total
}
