import { Namespace } from '../tenum'
import { cachedByText } from './pathData'
import { cleanText, isXmlName } from './xmlText'

/** What a metadata element can hold. Absent values are never written. */
export type MetadataValue = string | number | boolean | null | undefined | Metadata | MetadataValue[]

/** Keys come from files: objects that were read have no prototype. */
export interface Metadata {
  [key: string]: MetadataValue
}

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
  const metadata = elementFor(object, 'metadata', old, element.ownerDocument, Namespace.svg)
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

/** Keys and values, in turns, from which an element's attributes were made. */
const madeFrom = new WeakMap<Element, unknown[]>()
/** Stands among the keys for the attribute that marks a list. */
const LIST = Symbol()

/** To be called by whoever else changes an attribute inside a metadata element. */
export function forgetMetadataValues(element: Element): void {
  madeFrom.delete(element)
}

/**
 * The old element where it has the right attributes, else a new one; and so for its children. A
 * street with many crossings is written after every edit, mostly as it was.
 */
function elementFor(
  content: object,
  name: string,
  old: Element | null,
  owner: Document,
  namespace: string = Namespace.kavri,
): Element {
  const { values, children } = partsOf(content)
  const isKept = old?.tagName === name && updateValues(old, values)
  const element = isKept ? old : withAttributes(owner.createElementNS(namespace, name), values)
  let previous: Element | undefined
  for (const [childName, child] of children) {
    const oldChild = previous ? previous.nextElementSibling : element.firstElementChild
    previous = elementFor(child, childName, oldChild, owner)
    if (!oldChild) element.append(previous)
    else if (previous !== oldChild) oldChild.replaceWith(previous)
  }
  while (element.lastElementChild && element.lastElementChild !== previous) element.lastElementChild.remove()
  return element
}

/** What becomes attributes, and what becomes elements. Items of lists are elements, whatever their type. */
function partsOf(content: object) {
  const values: unknown[] = []
  const children: [name: string, content: object][] = []
  if (Array.isArray(content)) {
    values.push(LIST, 'array')
    for (const item of content) {
      if (isPlain(item)) children.push([ITEM, { '': item }])
      else if (typeof item === 'object' && item) children.push([typeName(item), item])
    }
  } else {
    for (const key of Object.keys(content)) {
      const value = (content as Metadata)[key]
      if (key === TYPE_KEY) continue
      if (isPlain(value)) values.push(key, value)
      else if (typeof value !== 'object' || !value) continue
      else if (!key || isXmlName(key)) children.push([key || typeName(value), value])
    }
  }
  return { values, children }
}

function isPlain(value: unknown): boolean {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
}

/** Writes the values that differ. Answers false, and writes nothing, where other attributes are needed. */
function updateValues(element: Element, values: readonly unknown[]): boolean {
  const before = madeFrom.get(element)
  if (before?.length !== values.length) return false
  for (let i = 0; i < values.length; i += 2)
    if (before[i] !== values[i] || typeof before[i + 1] !== typeof values[i + 1]) return false
  for (let i = 0; i < values.length; i += 2) {
    const value = values[i + 1]
    if (value === before[i + 1]) continue
    writeValue(element, attributeFor(String(values[i]), value), value)
    before[i + 1] = value
  }
  return true
}

function withAttributes(element: Element, values: unknown[]): Element {
  for (let i = 0; i < values.length; i += 2) {
    const key = values[i]
    const value = values[i + 1]
    if (key === LIST) element.setAttribute('type', 'array')
    else writeValue(element, attributeFor(String(key), value), value)
  }
  madeFrom.set(element, values)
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
  return typeof name === 'string' && isXmlName(name) ? name : ITEM
}

function readElement(element: Element, isItem: boolean): MetadataValue {
  if (element.getAttribute('type') === 'array') {
    return Array.from(element.children, (child) => readElement(child, true))
  }
  const result: Metadata = Object.create(null)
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
