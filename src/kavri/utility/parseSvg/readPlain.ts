import { Namespace } from '../../tenum'
import { cleanText } from '../xmlText'

const XMLNS = 'http://www.w3.org/2000/xmlns/'
/** Deeper than any drawing: whoever reads on would run out of stack. */
const DEEPEST = 500
/** Tags of more letters hardly ever stand twice. */
const LONG = 250

const HEAD = /(<\?xml version="1\.0" encoding="UTF-8"\?>)?[ \n]*(<!--[^-]*-->)?[ \n]*/y
const ROOT = `<svg xmlns="${Namespace.svg}" xmlns:xlink="${Namespace.xlink}"`
const NAME = '(?!xmlns)[A-Za-z_][\\w.-]*'
const START = new RegExp(`<(${NAME})(?: xmlns="(${Namespace.kavri})")?`, 'y')
const ATTRIBUTE = new RegExp(` (xlink:href|${NAME})="([^<>"\\t\\n]*)"`, 'y')
const START_END = /\/?>/y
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
 * well-formed, and becomes what the page makes of it. It gives null for all else, whether that is well-formed or not.
 */
export function readPlain(text: string): Element | null {
  return UNKNOWN.test(text) || cleanText(text) !== text ? null : new Reader(text).readRoot()
}

class Reader {
  /** Nothing in it loads or runs. */
  private readonly page = document.implementation.createDocument(null, null)
  private at = 0
  /** By namespace around them, and tag: to copy one is quicker than to read the same again. */
  private readonly known: Readonly<Record<string, Map<string, Element>>> = {
    [Namespace.svg]: new Map(),
    [Namespace.kavri]: new Map(),
  }

  constructor(private readonly text: string) {}

  readRoot(): Element | null {
    this.take(HEAD)
    if (!this.text.startsWith(ROOT, this.at)) return null
    this.at += ROOT.length
    const root = this.page.createElementNS(Namespace.svg, 'svg')
    root.setAttributeNS(XMLNS, 'xmlns', Namespace.svg)
    root.setAttributeNS(XMLNS, 'xmlns:xlink', Namespace.xlink)
    return this.readAttributes(root) && this.readContent(root) && this.take(REST) ? root : null
  }

  /** From behind the start tag to behind the end tag. */
  private readContent(element: Element, depth = 0): boolean {
    if (depth > DEEPEST) return false
    if (this.text[this.at - 2] === '/') return true
    for (;;) {
      if (this.text[this.at] !== '<') element.append(decoded(this.take(TEXT)![0]))
      const end = this.take(END)
      if (end) return end[1] === element.localName
      const child = this.takeStart(element.namespaceURI!)
      if (!child) return false
      element.append(child)
      if (!this.readContent(child, depth + 1)) return false
    }
  }

  private takeStart(around: string): Element | null {
    const end = this.text.indexOf('>', this.at) + 1
    if (end - this.at > LONG) return this.readStart(around)
    const tag = this.text.slice(this.at, end)
    const same = this.known[around].get(tag)
    if (same) {
      this.at = end
      return same.cloneNode() as Element
    }
    const element = this.readStart(around)
    if (element) this.known[around].set(tag, element)
    return element
  }

  private readStart(around: string): Element | null {
    const start = this.take(START)
    if (!start) return null
    const [, name, namespace] = start
    const element = this.page.createElementNS(namespace ?? around, name)
    if (namespace) element.setAttributeNS(XMLNS, 'xmlns', namespace)
    return this.readAttributes(element) ? element : null
  }

  /** To the end of the start tag. */
  private readAttributes(element: Element): boolean {
    for (let found = this.take(ATTRIBUTE); found; found = this.take(ATTRIBUTE)) {
      const [, name, value] = found
      if (element.hasAttribute(name)) return false
      if (name.includes(':')) element.setAttributeNS(Namespace.xlink, name, decoded(value))
      else element.setAttribute(name, decoded(value))
    }
    return this.take(START_END) !== null
  }

  private take(part: RegExp): RegExpExecArray | null {
    part.lastIndex = this.at
    const found = part.exec(this.text)
    if (found) this.at = part.lastIndex
    return found
  }
}

function decoded(text: string): string {
  return text.includes('&') ? text.replace(ENTITY, (_, name: string) => ENTITIES[name]) : text
}
