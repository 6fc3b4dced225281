import { Namespace } from '../tenum'
import { cachedByText } from './pathData'
import { cleanText, isXmlName } from './xmlText'

/** What a metadata element can hold. Absent values are never written. */
export type MetadataValue = string | number | boolean | null | undefined | Metadata | MetadataValue[]

/** Keys come from files: objects that were read inherit nothing. */
export interface Metadata {
  [key: string]: MetadataValue
}

/** To one without a prototype the engine gives a table of its own, which takes many times the room. */
const NewMetadata = (() => {
  function Metadata() {}
  Metadata.prototype = Object.create(null)
  return Metadata as unknown as new () => Metadata
})()

/** Names the element under which an object in a list is written. */
const TYPE_KEY = '__serializedType'
const ITEM = 'item'

/** Writes the object as the element's metadata element; an object without keys removes it. */
export function serializeMetadata(element: Element, object: object | null | undefined): void {
  const old = _getMetadataElement(element)
  if (typeof object !== 'object' || object === null || Object.keys(object).length === 0) {
    old?.remove()
    return
  }
  const before = old ? written.get(old) : undefined
  const metadata = writeMetadata(old, before, partsOf(object, 'metadata', before), element.ownerDocument)
  if (!old) element.prepend(metadata)
  else if (metadata !== old) old.replaceWith(metadata)
}

/** The object in the element's metadata element, or null when it has none. */
export function deserializeMetadata(element: Element): Metadata | null {
  const metadata = _getMetadataElement(element)
  return metadata && (readElement(metadata, false) as Metadata)
}

export function _getMetadataElement(element: Element): Element | null {
  for (let child = element.firstElementChild; child; child = child.nextElementSibling) {
    if (child.tagName === 'metadata') return child
  }
  return null
}

/** What an element of the metadata is made of. It never changes. */
interface Parts {
  readonly name: string
  /** Keys and values of its attributes, in turns. */
  readonly values: readonly unknown[]
  readonly children: readonly Parts[]
}

/** By metadata element: to compare with this is much quicker than with the elements. */
const written = new WeakMap<Element, Parts>()
/** Stands among the keys for the attribute that marks a list. */
const LIST = Symbol()

/** To be called by whoever else changes an element that is, or lies inside, a metadata element. */
export function forgetMetadataValues(element: Element): void {
  for (let at: Element | null = element; at; at = at.parentElement) written.delete(at)
}

/** The metadata that sparse copies have left out. */
const leftOut = new WeakMap<Element, Parts>()

/**
 * A copy that is only good for `cloneWhole`. Most elements of a street are its metadata: they are left out
 * where it is known what they are made of.
 */
export function cloneSparse<Shape extends Element>(shape: Shape): Shape {
  const metadata = _getMetadataElement(shape)
  const parts = metadata && written.get(metadata)
  if (!parts) return shape.cloneNode(true) as Shape
  const copy = shape.cloneNode() as Shape
  for (let child = shape.firstChild; child; child = child.nextSibling)
    copy.appendChild(child.cloneNode(child !== metadata))
  leftOut.set(copy, parts)
  return copy
}

/** A full copy, also of a sparse one. That is quickest with another state of the same shape at hand. */
export function cloneWhole<Shape extends Element>(shape: Shape, otherState: Shape): Shape {
  const copy = shape.cloneNode(true) as Shape
  const parts = leftOut.get(shape)
  if (!parts) return copy
  const other = _getMetadataElement(otherState)
  const before = other ? written.get(other) : undefined
  const start = before ? (other!.cloneNode(true) as Element) : null
  _getMetadataElement(copy)!.replaceWith(writeMetadata(start, before, parts, copy.ownerDocument))
  return copy
}

/**
 * Items of lists become elements, whatever their type. What is as `before` is the very same object: a street
 * with many crossings is written after every edit, mostly as it was.
 */
function partsOf(content: object, name: string, before: Parts | undefined): Parts {
  const firstValue = values.height
  const firstChild = children.height
  if (Array.isArray(content)) {
    values.put(LIST).put('array')
    for (const item of content) {
      const known = before?.children[children.height - firstChild]
      if (isPlain(item)) children.put(partsOf({ '': item }, ITEM, known))
      else if (typeof item === 'object' && item) children.put(partsOf(item, typeName(item), known))
    }
  } else {
    for (const key in content) {
      const value = (content as Metadata)[key]
      if (key === TYPE_KEY) continue
      if (isPlain(value)) values.put(key).put(value)
      else if (typeof value === 'object' && value && (!key || isElementName(key))) {
        const known = before?.children[children.height - firstChild]
        children.put(partsOf(value, key || typeName(value), known))
      }
    }
  }
  const ownValues = values.take(firstValue, before?.values)
  const ownChildren = children.take(firstChild, before?.children)
  const isAsBefore = before?.name === name && before.values === ownValues && before.children === ownChildren
  return isAsBefore ? before : { name, values: ownValues, children: ownChildren }
}

const isElementName = cachedByText(isXmlName)

/** Gathers the items of nested lists without making any list that is there already. */
class Pile<Item> {
  private readonly items: Item[] = []
  height = 0

  put(item: Item): this {
    this.items[this.height++] = item
    return this
  }
  /** Those from that height on; the known list itself when it has just these. */
  take(from: number, known: readonly Item[] | undefined): readonly Item[] {
    const { items, height } = this
    this.height = from
    let isKnown = known?.length === height - from
    for (let i = from; isKnown && i < height; i++) isKnown = items[i] === known![i - from]
    return isKnown ? known! : items.slice(from, height)
  }
}

const values = new Pile<unknown>()
const children = new Pile<Parts>()

function isPlain(value: unknown): boolean {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
}

function writeMetadata(old: Element | null, before: Parts | undefined, now: Parts, owner: Document): Element {
  const metadata = elementFor(old, before, now, owner, Namespace.svg)
  written.set(metadata, now)
  return metadata
}

/** The old element, made of `before`, where it has the right attributes, else a new one; and so for its children. */
function elementFor(
  old: Element | null,
  before: Parts | undefined,
  now: Parts,
  owner: Document,
  namespace: string = Namespace.kavri,
): Element {
  const isKept = old && before?.name === now.name && updateValues(old, before.values, now.values)
  const element = isKept ? old : withAttributes(owner.createElementNS(namespace, now.name), now.values)
  const known = isKept ? before.children : []
  let next = known.length > 0 ? element.firstElementChild : null
  now.children.forEach((child, i) => {
    const oldChild = next
    next = next?.nextElementSibling ?? null
    if (child === known[i]) return
    const made = elementFor(oldChild, known[i], child, owner)
    if (!oldChild) element.append(made)
    else if (made !== oldChild) oldChild.replaceWith(made)
  })
  for (let i = now.children.length; i < known.length; i++) element.lastElementChild!.remove()
  return element
}

/** Writes the values that differ. Answers false, and writes nothing, where other attributes are needed. */
function updateValues(element: Element, before: readonly unknown[], values: readonly unknown[]): boolean {
  if (before.length !== values.length) return false
  for (let i = 0; i < values.length; i += 2)
    if (before[i] !== values[i] || typeof before[i + 1] !== typeof values[i + 1]) return false
  for (let i = 0; i < values.length; i += 2) {
    const value = values[i + 1]
    if (value !== before[i + 1]) writeValue(element, attributeFor(String(values[i]), value), value)
  }
  return true
}

function withAttributes(element: Element, values: readonly unknown[]): Element {
  for (let i = 0; i < values.length; i += 2) {
    const key = values[i]
    const value = values[i + 1]
    if (key === LIST) element.setAttribute('type', 'array')
    else writeValue(element, attributeFor(String(key), value), value)
  }
  return element
}

function writeValue(element: Element, name: string, value: unknown): void {
  if (isDataAttribute(name))
    element.setAttribute(name, typeof value === 'string' ? cleanText(value) : String(value))
}

function attributeFor(key: string, value: unknown): string {
  return (typeof value).charAt(0) + key
}

/** They look like a type letter and a key, but a page would load what they name. */
const LIVE_ATTRIBUTES = /^(style|stroke|src|srcset|srcdoc|background)$/i

export const isDataAttribute: (name: string) => boolean = cachedByText(
  (name) => /^[snb]/.test(name) && isXmlName(name) && !LIVE_ATTRIBUTES.test(name),
)

/** Records may lie that deep in each other. */
const DEEPEST = 100

/** The first key, this or one inside its value, that would not be read back as it was written. */
export function findUnwritableKey(key: string, value: unknown, depth = 0): string | undefined {
  if (isPlain(value)) return key && isDataAttribute(attributeFor(key, value)) ? undefined : key
  if (typeof value !== 'object' || !value) return undefined
  if (!isXmlName(key) || depth > DEEPEST) return key
  const entries = Array.isArray(value) ? value.map((item) => [ITEM, item]) : Object.entries(value)
  for (const [innerKey, inner] of entries) {
    const found = findUnwritableKey(innerKey, inner, depth + 1)
    if (found !== undefined) return found
  }
  return undefined
}

function typeName(item: object): string {
  const name = (item as Metadata)[TYPE_KEY]
  return typeof name === 'string' && isElementName(name) ? name : ITEM
}

function readElement(element: Element, isItem: boolean): MetadataValue {
  if (element.getAttribute('type') === 'array') {
    return Array.from(element.children, (child) => readElement(child, true))
  }
  const result = new NewMetadata()
  if (isItem && element.tagName !== ITEM) result[TYPE_KEY] = element.tagName
  for (const name of element.getAttributeNames()) {
    const read = readers[name.charAt(0)]
    if (!read) continue
    const key = name.slice(1)
    const value = read(element.getAttribute(name)!)
    if (isItem && !key) return value
    result[key] = value
  }
  for (let child = element.firstElementChild; child; child = child.nextElementSibling) {
    result[child.tagName] = readElement(child, false)
  }
  return result
}

const readers: Partial<Record<string, (text: string) => MetadataValue>> = {
  s: (text) => text,
  n: Number,
  b: (text) => text === '1' || text.toLowerCase() === 'true',
}
