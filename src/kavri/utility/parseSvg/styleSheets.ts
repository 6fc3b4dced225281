import { Namespace } from '../../tenum'
import { staysInside } from './allowed'

/** Another sheet in the sheet, or letters that can hide one. */
const IMPORT = /\\|@import[^;]*data:/i
/** Names, classes and ids: soon looked up, and the same wherever the drawing is shown. */
const PLAIN_SELECTOR = /^[-\w\s.#*>,\x80-\uffff]*$/
const REFERENCE = /url\(|data:/i
/** Whatever their values, no drawing takes longer by them. */
const HARMLESS = /^(--.*|fill|stroke|(.*-)?color|background(-.*)?|opacity|display|cursor)$/
/** Elements to look through for all rules together, and how many of them one that a rule is for counts as. */
const MOST_WORK = 1e9
const MATCH = 1000

/**
 * Writes what the style sheets of a drawing say of its elements into their own styles, without what can't be judged.
 * Gives whether nothing of that matters for the time that the drawing takes, or null for rules beyond any drawing.
 */
export function readStyleSheets(drawing: Element): boolean | null {
  let isSure = true
  const page = drawing.ownerDocument
  const plain: { selector: string; weight: number; style: string }[] = []
  for (const element of page.querySelectorAll('style')) {
    const text = element.textContent ?? ''
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(text)
    if (IMPORT.test(text)) isSure = false
    for (const rule of sheet.cssRules) {
      if (isAlwaysUsed(element) && isPlain(rule))
        for (const selector of rule.selectorText.split(','))
          plain.push({ selector, weight: weigh(selector), style: rule.style.cssText })
      else if (!isHarmless(rule)) isSure = false
    }
  }
  const styles = new Map<Element, string>()
  const size = page.getElementsByTagName('*').length
  let work = 0
  for (const { selector, style } of plain.sort((a, b) => a.weight - b.weight)) {
    const elements = page.querySelectorAll(selector)
    work += size + MATCH * elements.length
    if (work > MOST_WORK) return null
    for (const element of elements) styles.set(element, `${styles.get(element) ?? ''}${style}`)
  }
  for (const [element, style] of styles)
    element.setAttribute('style', style + (element.getAttribute('style') ?? ''))
  for (const element of page.querySelectorAll('[style*="("]')) if (!dropUnknown(element)) isSure = false
  return isSure
}

/** Others are for some media, or for nobody. */
function isAlwaysUsed(sheet: Element): boolean {
  return (
    sheet.namespaceURI === Namespace.svg &&
    sheet.childElementCount === 0 &&
    !sheet.matches('[media], [title], [type]:not([type="text/css"])')
  )
}

function isPlain(rule: CSSRule): rule is CSSStyleRule {
  return rule instanceof CSSStyleRule && !rule.cssRules?.length && PLAIN_SELECTOR.test(rule.selectorText)
}

/** Of a rule that may hold or not. */
function isHarmless(rule: CSSRule): boolean {
  if (rule instanceof CSSFontFaceRule) return true
  const { style, cssRules } = rule as Partial<CSSStyleRule>
  return (
    Boolean(style ?? cssRules) &&
    Array.from(style ?? []).every((name) => isHarmlessValue(name, style!.getPropertyValue(name))) &&
    Array.from(cssRules ?? []).every(isHarmless)
  )
}

function isHarmlessValue(name: string, value: string): boolean {
  return HARMLESS.test(name) && !REFERENCE.test(value)
}

/** Of two rules for an element the page follows the one with more ids, then classes, then names. */
function weigh(selector: string): number {
  const count = (part: RegExp) => selector.match(part)?.length ?? 0
  return 1e6 * count(/#/g) + 1e3 * count(/\./g) + count(/(^|[\s>])[^\s.#*>]/g)
}

/** Else the whole style would be left out. */
function dropUnknown(element: Element): boolean {
  const { style } = element as Partial<SVGElement>
  if (!style) return false
  let isSure = true
  for (const name of Array.from(style)) {
    const value = style.getPropertyValue(name)
    // Any style may use it under that name.
    const isNamed = REFERENCE.test(value) && name.startsWith('--')
    if (staysInside(value) && !isNamed) continue
    style.removeProperty(name)
    if (!isHarmlessValue(name, value)) isSure = false
  }
  return isSure
}
