import { Namespace } from '../tenum'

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
  const metadata = element.ownerDocument.createElementNS(Namespace.svg, 'metadata')
  writeContent(metadata, object)
  if (old) old.replaceWith(metadata)
  else element.prepend(metadata)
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

function writeContent(target: Element, content: object): void {
  if (Array.isArray(content)) {
    target.setAttribute('type', 'array')
    for (const item of content) writeValue(target, '', item)
    return
  }
  for (const [key, value] of Object.entries(content)) {
    if (key !== TYPE_KEY) writeValue(target, key, value)
  }
}

/** Items of lists have an empty key and an element of their own, whatever their type. */
function writeValue(parent: Element, key: string, value: unknown): void {
  if (value === null || value === undefined) return
  if (typeof value === 'object') {
    writeContent(addChild(parent, key || typeName(value)), value)
  } else if (typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean') {
    const target = key ? parent : addChild(parent, ITEM)
    target.setAttribute((typeof value).charAt(0) + key, String(value))
  }
}

function addChild(parent: Element, name: string): Element {
  return parent.appendChild(parent.ownerDocument.createElementNS(Namespace.kavri, name))
}

function typeName(item: object): string {
  const name = (item as Metadata)[TYPE_KEY]
  return typeof name === 'string' && name ? name : ITEM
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
