import { Namespace } from '../../tenum'
import { cachedByText } from '../pathData'
import { cleanText } from '../xmlText'
import { isDrawingAttribute, isDrawingElement, isRecord, isRecordAttribute } from './allowed'
import { DEEPEST, noteReference } from './expansion'

const XMLNS = 'http://www.w3.org/2000/xmlns/'
/** Tags of more letters hardly ever stand twice. */
const LONG = 250

const HEAD = /(<\?xml version="1\.0" encoding="UTF-8"\?>)?[ \n]*(<!--[^-]*-->)?[ \n]*/y
const ROOT = `<svg xmlns="${Namespace.svg}" xmlns:xlink="${Namespace.xlink}"`
const NAME = '(?!xmlns)[A-Za-z_][\\w.-]*'
const START = new RegExp(`<(${NAME})(?: xmlns="(${Namespace.kavri})")?`, 'y')
const START_END = /^\/?>$/
/** Before each value. */
const ATTRIBUTE = new RegExp(`^ (xlink:href|${NAME})=$`)
/** Not in a tag: the page makes blanks of some. */
const NOT_IN_TAG = /[<\t\n]/
const TEXT = /[^<>]*/y
const END = /<\/([\w.-]+)>/y
const REST = /[ \n]*$/y

const ENTITIES: Readonly<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  '#10': '\n',
  '#xA': '\n',
}
const ENTITY = new RegExp(`&(${Object.keys(ENTITIES).join('|')});`, 'g')
/** The page notes errors in elements of that name. */
const UNKNOWN = new RegExp(`\\r|<parsererror|&(?!(${Object.keys(ENTITIES).join('|')});)`)

/**
 * Reads drawings as the program itself writes them, in a third of the time that the page takes. What it reads is
 * well-formed and harmless, and becomes what the page makes of it. It gives null for all else, whatever that is.
 * Notes the attributes by which elements refer to others.
 */
export function readPlain(text: string, referring: Map<Element, string[]>): Element | null {
  if (UNKNOWN.test(text) || cleanText(text) !== text) return null
  return new Reader(text, referring).readRoot()
}

/** What an element is, and may have, is up to where it stands. */
class Place {
  /** By their tags: to copy one is quicker than to read the same again. */
  readonly known = new Map<string, Element>()

  constructor(
    readonly namespace: string,
    readonly isRecord: boolean,
  ) {}
}

class Reader {
  /** Nothing in it loads or runs. */
  private readonly page = document.implementation.createDocument(null, null)
  private readonly drawing = new Place(Namespace.svg, false)
  private readonly metadata = new Place(Namespace.svg, true)
  private readonly record = new Place(Namespace.kavri, true)
  private at = 0

  constructor(
    private readonly text: string,
    private readonly referring: Map<Element, string[]>,
  ) {}

  readRoot(): Element | null {
    this.take(HEAD)
    if (!this.text.startsWith(ROOT, this.at)) return null
    this.at += ROOT.length
    const root = this.page.createElementNS(Namespace.svg, 'svg')
    root.setAttributeNS(XMLNS, 'xmlns', Namespace.svg)
    root.setAttributeNS(XMLNS, 'xmlns:xlink', Namespace.xlink)
    const isRead = this.readAttributes(root, false) && this.readContent(root, this.drawing)
    return isRead && this.take(REST) ? root : null
  }

  /** From behind the start tag to behind the end tag. */
  private readContent(element: Element, place: Place, depth = 0): boolean {
    if (depth > DEEPEST) return false
    if (this.text[this.at - 2] === '/') return true
    for (;;) {
      if (this.text[this.at] !== '<') {
        if (place.isRecord) return false
        element.appendChild(this.page.createTextNode(decoded(this.take(TEXT)![0])))
      }
      const end = this.take(END)
      if (end) return end[1] === element.localName
      const child = this.takeStart(place)
      if (!child) return false
      element.appendChild(child)
      if (!this.readContent(child, this.placeIn(child, place), depth + 1)) return false
    }
  }

  private placeIn(element: Element, around: Place): Place {
    if (around.isRecord) return element.namespaceURI === Namespace.kavri ? this.record : this.metadata
    return element.localName === 'metadata' ? this.metadata : this.drawing
  }

  private takeStart(place: Place): Element | null {
    const end = this.text.indexOf('>', this.at) + 1
    if (end - this.at > LONG) return this.readStart(place)
    const tag = this.text.slice(this.at, end)
    const same = place.known.get(tag)
    if (!same) {
      const element = this.readStart(place)
      if (element) place.known.set(tag, element)
      return element
    }
    this.at = end
    const copy = same.cloneNode() as Element
    const references = this.referring.get(same)
    if (references) this.referring.set(copy, references)
    return copy
  }

  private readStart(place: Place): Element | null {
    const start = this.take(START)
    if (!start) return null
    const [, name, namespace] = start
    const element = this.page.createElementNS(namespace ?? place.namespace, name)
    if (namespace) element.setAttributeNS(XMLNS, 'xmlns', namespace)
    if (!(place.isRecord ? isRecord : isDrawingElement)(element)) return null
    return this.readAttributes(element, place.isRecord || name === 'metadata') ? element : null
  }

  /** To the end of the start tag. */
  private readAttributes(element: Element, isRecord: boolean): boolean {
    const end = this.text.indexOf('>', this.at) + 1
    const tag = this.text.slice(this.at, end)
    const parts = tag.split('"')
    this.at = end
    if (NOT_IN_TAG.test(tag) || !START_END.test(parts.pop()!) || parts.length % 2) return false
    for (let i = 0; i < parts.length; i += 2) {
      const name = nameBefore(parts[i])
      const value = decoded(parts[i + 1])
      if (!name || element.hasAttribute(name)) return false
      if (!(isRecord ? isRecordAttribute(name) : isDrawingAttribute(element, name, value))) return false
      if (!isRecord) noteReference(this.referring, element, name, value)
      if (name === 'xlink:href') element.setAttributeNS(Namespace.xlink, name, value)
      else element.setAttribute(name, value)
    }
    return true
  }

  private take(part: RegExp): RegExpExecArray | null {
    part.lastIndex = this.at
    const found = part.exec(this.text)
    if (found) this.at = part.lastIndex
    return found
  }
}

const nameBefore = cachedByText((part) => ATTRIBUTE.exec(part)?.[1] ?? '')

function decoded(text: string): string {
  return text.includes('&') ? text.replace(ENTITY, (_, name: string) => ENTITIES[name]) : text
}
