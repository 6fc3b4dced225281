import { toBytes } from '../UtilityImage/tags'
import { parseXml } from '../UtilityXml'
import { isAddress } from './allowed'
import { readStyleSheets } from './styleSheets'

const DRAWING = /^data:image\/svg/i
const IN_BASE64 = /;base64,$/i
const UTF_8 = /^utf-?8$/i
/** In these, a text without accents is the same. */
const SAME_LETTERS = /^(utf-?8|us-ascii|iso-8859-\d+|windows-125\d)$/i
/** Browsers take any note that begins so for one. */
const DECLARATION = /^<\?xml[^>]*>/
const DECLARED_CHARSET = /^<\?xml[^>]*?encoding\s*=\s*["']([^"']+)/
const CHARSET_IN_HEAD = /;charset="?([^;",]+)/i

/** Beside references, what can take the page long, or can hide them from the one who judges a drawing. */
const DEAR_NAME = /^(filter|stroke-dasharray)$/
const DEAR_VALUE = /url\(|data:|\\/i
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
    return cleanDrawing(address, readText(address, head), clean)
  } catch {
    // The page can't read it, either.
    return undefined
  }
}

function cleanDrawing(
  address: string,
  { text, isUsual }: ReturnType<typeof readText>,
  clean: (drawing: Element) => Element | null,
): string | undefined {
  const drawing = parseXml(text)
  if (!drawing) return undefined
  const isSure = readStyleSheets(drawing)
  const dear = findDearParts(drawing)
  const cleaned = isSure === null ? null : clean(drawing)
  if (!cleaned) return undefined
  if (!isSure || TRANSFORMED.test(text) || findDearParts(cleaned) !== dear)
    return addressOf(new XMLSerializer().serializeToString(cleaned))
  return isUsual ? address : addressOf(text.replace(DECLARATION, ''))
}

const addressOf = (text: string) => `data:image/svg+xml,${encodeURIComponent(text)}`

/** What counts for the time that the drawing takes: nothing of it may get lost, or another drawing was judged. */
function findDearParts(drawing: Element): string {
  const parts: string[] = []
  for (const element of [drawing, ...drawing.querySelectorAll('*')]) {
    if (ANIMATION.test(element.localName)) parts.push(element.localName)
    for (const { name, value } of element.attributes) {
      const isDear = isAddress(name)
        ? element.localName !== 'a'
        : !name.includes(':') && (DEAR_NAME.test(name) || DEAR_VALUE.test(value))
      if (isDear) parts.push(value)
    }
  }
  return parts.join('\n')
}

/** Where browsers may read it otherwise, it isn't usual: they have to get what was read here. */
function readText(address: string, head: string): { text: string; isUsual: boolean } {
  // Behind "#" stands which part of the drawing is shown.
  const content = address.slice(address.indexOf(',') + 1).replace(/#.*$|[\t\n\r]/gs, '')
  const binary = content
    .replace(/[^\0-\x7f]+/g, encodeURIComponent)
    .replace(/%([\da-f]{2})/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))
  const file = IN_BASE64.test(head) ? atob(binary) : binary
  const declared = [DECLARED_CHARSET.exec(file), CHARSET_IN_HEAD.exec(head)].flatMap(
    (found) => found?.[1] ?? [],
  )
  const decoder = decoderFor(file, declared[0])
  const usual = /^[\t\n\r -~]*$/.test(file) ? SAME_LETTERS : UTF_8
  const text = decoder.decode(toBytes(file))
  const isUsual = [decoder.encoding, ...declared].every((name) => usual.test(name))
  return { text, isUsual }
}

function decoderFor(file: string, declared?: string): TextDecoder {
  if (file.startsWith('\xff\xfe')) return new TextDecoder('utf-16le')
  if (file.startsWith('\xfe\xff')) return new TextDecoder('utf-16be')
  // Whoever could read that it is in UTF-16 has shown that it isn't.
  if (/utf-?16/i.test(declared ?? '')) return new TextDecoder()
  try {
    return new TextDecoder(declared)
  } catch {
    return new TextDecoder()
  }
}
