import { Namespace } from '../../tenum'
import { staysInside } from './allowed'
import { sum } from './expansion'

/** What takes time wherever it is said, what can hide it, and names that double a text again and again. */
export const DEAR =
  /url\(|(filter|dasharray|(?<!template-)column(s|-count|-width))\s*:|\\|@import|var\([^;]*var\(/i
/** Another sheet in the sheet, or letters that can hide one. */
const IMPORT = /\\|@import((?!@import)[^;])*data:/i
/** The longer an outline is, the more dashes it has. */
const DASHED = '[stroke-dasharray], [style*="dasharray" i]'
const SIZE = /(?<![\w-])(d|r[xy]?|width|height|font(-size)?):/

/** For such a selector the page may look through the whole drawing at each element, or it can't be weighed. */
const ELABORATE = /[~&|[]|:target|of-type|:(?!not|nth)[\w-]+\(|:[\w-]+\([^)]*[\s,(]/
/** For some media, or for nobody. */
const CONDITIONAL = '[media], [title], [type]:not([type="text/css"]), :has(*)'
/** Elements to look at for all rules together, once for each around them, and letters to write into them. */
const MOST_WORK = 2e7

/** Such as "blur(2px)". It takes as long as a step of a filter, and is judged as this one. */
const FILTER_FUNCTION = /(?!url|var)[a-z-]+\(([^()]|\([^()]*\))*\)/g
const STEP = `<filter xmlns="${Namespace.svg}" id="filter-function"><feOffset/></filter>`

interface Rule {
  selector: string
  style: string
}

/**
 * Writes what the style sheets of a drawing say into the styles of its elements, where it is judged. Gives whether
 * the rest, which only holds at times or can't be judged, takes no time. Gives null for rules beyond any drawing.
 */
export function writeStyles(drawing: Element): boolean | null {
  const page = drawing.ownerDocument
  const rules: Rule[] = []
  let rest = ''
  for (const { style } of page.querySelectorAll<SVGElement>('[style*="("]'))
    if (style) rest += takeUnknown(style)
  for (const element of page.querySelectorAll('style')) {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(element.textContent)
    rest += IMPORT.exec(element.textContent)?.[0] ?? ''
    const isAlwaysUsed = element instanceof SVGStyleElement && !element.matches(CONDITIONAL)
    for (const rule of sheet.cssRules)
      if (isAlwaysUsed && isPlain(rule)) {
        rest += takeUnknown(rule.style)
        for (const selector of rule.selectorText.split(','))
          rules.push({ selector, style: rule.style.cssText })
      } else if (!(rule instanceof CSSFontFaceRule)) rest += rule.cssText
  }
  const others = rest.split(/[{,]/).length - 1
  if (!writeRules(drawing, rules, others)) return null
  drawing.insertAdjacentHTML('beforeend', STEP)
  const isResized = SIZE.test(rest) && page.querySelector(DASHED) !== null
  return !(isResized || DEAR.test(rest) || ELABORATE.test(rest))
}

function isPlain(rule: CSSRule): rule is CSSStyleRule {
  return rule instanceof CSSStyleRule && !rule.cssRules.length && !ELABORATE.test(rule.selectorText)
}

/** Functions that aren't known, and names: for one of them the whole style would be left out. */
function takeUnknown(style: CSSStyleDeclaration): string {
  if (style.filter) style.filter = style.filter.replace(FILTER_FUNCTION, 'url(#filter-function)')
  let taken = ''
  for (const name of Array.from(style)) {
    const value = style.getPropertyValue(name)
    if (staysInside(value) && !name.startsWith('--')) continue
    taken += `${name}: ${value};`
    style.removeProperty(name)
  }
  return taken
}

/** Gives whether that is soon done, here and in the page. */
function writeRules(drawing: Element, rules: Rule[], others: number): boolean {
  const styles = new Map<Element, string>()
  const count = rules.length + others
  let work = count && count * countLevels(drawing)
  for (const { selector, style } of rules.sort((a, b) => weigh(a.selector) - weigh(b.selector))) {
    if (work > MOST_WORK) return false
    for (const element of drawing.ownerDocument.querySelectorAll(selector)) {
      styles.set(element, (styles.get(element) ?? '') + style)
      work += style.length
    }
  }
  for (const [element, style] of styles)
    element.setAttribute('style', style + (element.getAttribute('style') ?? ''))
  return work <= MOST_WORK
}

const countLevels = (element: Element, level = 1): number =>
  level + sum(element.children, (child) => countLevels(child, level + 1))

/** Of two rules for an element the page follows the one with more ids, then classes, then names. */
function weigh(selector: string): number {
  const count = (part: RegExp) => selector.match(part)?.length ?? 0
  return 1e6 * count(/#/g) + 1e3 * count(/[.[]|:(?!not)/g) + count(/(^|\s|:not\()[^\s>+.#*:[]/g)
}
