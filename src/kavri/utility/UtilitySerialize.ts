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
  const now = write(
    object,
    'metadata',
    old ? written.get(old) : undefined,
    element.ownerDocument,
    Namespace.svg,
  )
  if (now.element === old) return
  written.set(now.element, now)
  if (old) old.replaceWith(now.element)
  else element.prepend(now.element)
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

/** An element inside a metadata element, or that itself, as it was written. */
interface Written {
  element: Element
  name: string
  /** Keys and values, in turns, from which its attributes were made. */
  values: unknown[]
  children: Written[]
}

/** By metadata element: to compare with this is much quicker than with the elements. */
const written = new WeakMap<Element, Written>()
/** Stands among the keys for the attribute that marks a list. */
const LIST = Symbol()

/** To be called by whoever else changes an element that is, or lies inside, a metadata element. */
export function forgetMetadataValues(element: Element): void {
  for (let at: Element | null = element; at; at = at.parentElement) written.delete(at)
}

/**
 * The old element where it has the right attributes, else a new one; and so for its children. A
 * street with many crossings is written after every edit, mostly as it was.
 */
function write(
  content: object,
  name: string,
  old: Written | undefined,
  owner: Document,
  namespace: string = Namespace.kavri,
): Written {
  const { values, children } = partsOf(content)
  const now =
    old?.name === name && updateValues(old, values)
      ? old
      : {
          element: withAttributes(owner.createElementNS(namespace, name), values),
          name,
          values,
          children: [],
        }
  for (let i = 0; i < children.length; i++) {
    const before: Written | undefined = now.children[i]
    const child = write(children[i][1], children[i][0], before, owner)
    if (!before) now.element.append(child.element)
    else if (child !== before) before.element.replaceWith(child.element)
    now.children[i] = child
  }
  while (now.children.length > children.length) now.children.pop()!.element.remove()
  return now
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
function updateValues({ element, values: before }: Written, values: readonly unknown[]): boolean {
  if (before.length !== values.length) return false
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
