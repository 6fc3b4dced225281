import { Namespace } from '../../tenum'
import { toBytes } from '../UtilityImage/tags'
import { parseXml } from '../UtilityXml'
import { isAddress } from './allowed'
import { DEAR, writeStyles } from './styleSheets'

const DRAWING = /^data:image\/svg/i
const CHARSET = /(?:charset|encoding)\s*=\s*["']?([\w:.-]+)/i
/** Browsers take any note that begins so for one. */
const DECLARATION = /^<\?xml[^>]*>/
const MARKS: Readonly<Record<string, string>> = { '\xff\xfe': 'utf-16le', '\xfe\xff': 'utf-16be' }

const ANIMATION = /^(set|animate.*)$/i
/** The page may make another drawing of it. */
const TRANSFORMED = /<\?xml-stylesheet/

/**
 * The address of a picture as it may be shown, or nothing for a drawing that is beyond any. A drawing in it can load
 * and run nothing, but multiply itself all the same. One that is soon painted stays as it is, to the letter.
 * @param clean leaves what is known to be harmless and soon painted
 */
export function cleanPicture(
  address: string,
  clean: (drawing: Element) => Element | null,
): string | undefined {
  // The page reads addresses without them.
  const head = /^[^,]*,/.exec(address)?.[0].replace(/[\t\n\r ]/g, '') ?? ''
  if (!DRAWING.test(head)) return address
  try {
    const { text, isUsual } = readText(address, head)
    const drawing = parseXml(text)
    const isSure = drawing && writeStyles(drawing)
    if (isSure === null) return undefined
    const dear = findDearParts(drawing!)
    const cleaned = clean(drawing!)
    if (!cleaned) return undefined
    if (!isSure || TRANSFORMED.test(text) || findDearParts(cleaned) !== dear)
      return addressOf(new XMLSerializer().serializeToString(cleaned))
    return isUsual ? address : addressOf(text.replace(DECLARATION, ''))
  } catch {
    // The page can't read it, either.
    return undefined
  }
}

const addressOf = (text: string) => `data:image/svg+xml,${encodeURIComponent(text)}`

/** What may take time: where some of it gets lost, another drawing was judged. */
function findDearParts(drawing: Element): string {
  const parts: string[] = []
  for (const element of [drawing, ...drawing.querySelectorAll('*')]) {
    if (ANIMATION.test(element.localName)) parts.push(element.localName)
    const isOfPage = element.namespaceURI !== Namespace.svg
    for (const name of element.getAttributeNames()) {
      const value = element.getAttribute(name)!
      const isDear = isAddress(name)
        ? element.localName !== 'a' && /#|data:/i.test(value)
        : !name.includes(':') && (DEAR.test(`${name}:${value}`) || (isOfPage && /data:/i.test(value)))
      if (isDear) parts.push(value)
    }
  }
  return parts.join('\n')
}

/** Browsers read most drawings alike, whatever their encoding. Of others they get the text that was read here. */
function readText(address: string, head: string): { text: string; isUsual: boolean } {
  // Behind "#" stands which part of the drawing is shown.
  const content = address.slice(address.indexOf(',') + 1).replace(/#.*$|[\t\n\r]/gs, '')
  const binary = content
    .replace(/[^\0-\x7f]+/g, encodeURIComponent)
    .replace(/%([\da-f]{2})/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))
  const file = /;base64,$/i.test(head) ? atob(binary) : binary
  const charset = MARKS[file.slice(0, 2)] ?? CHARSET.exec(head + DECLARATION.exec(file))?.[1] ?? 'utf-8'
  const decode = (name: string) => new TextDecoder(name, { fatal: true }).decode(toBytes(file))
  const isUsual = /^utf-?8$/i.test(charset) || /^[\t\n\r -~]*$/.test(file)
  try {
    return { text: decode('utf-8'), isUsual }
  } catch {
    return { text: decode(charset), isUsual }
  }
}
