import { staysInside } from './allowed'

/** What can take the page long in rules that are for some moments or places only. */
const DEAR = /url\(|data:|dash|filter|scale|matrix|zoom/i
/** Another sheet in the sheet, or letters that can hide one. */
const IMPORT = /\\|@import[^;]*data:/i
/** Selectors that are soon looked up. */
const PLAIN_SELECTOR = /^[^(+~|]*$/
/** With a value that is calculated, too. */
const HARMLESS = /^(--.*|fill|stroke|(.*-)?color|background(-.*)?)$/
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
  const styles = new Map<Element, string>()
  const size = page.getElementsByTagName('*').length
  let work = 0
  for (const { textContent: text } of page.querySelectorAll('style')) {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(text ?? '')
    if (IMPORT.test(text ?? '')) isSure = false
    for (const rule of sheet.cssRules) {
      if (rule instanceof CSSFontFaceRule) continue
      const isPlain =
        rule instanceof CSSStyleRule && !rule.cssRules?.length && PLAIN_SELECTOR.test(rule.selectorText)
      if (!isPlain) {
        if (DEAR.test(rule.cssText)) isSure = false
        continue
      }
      const elements = page.querySelectorAll(rule.selectorText)
      work += size + MATCH * elements.length
      if (work > MOST_WORK) return null
      for (const element of elements) styles.set(element, `${styles.get(element) ?? ''}${rule.style.cssText}`)
    }
  }
  for (const [element, style] of styles)
    element.setAttribute('style', style + (element.getAttribute('style') ?? ''))
  for (const element of page.querySelectorAll('[style*="("]')) if (!dropUnknown(element)) isSure = false
  return isSure
}

/** Else the whole style would be left out. */
function dropUnknown(element: Element): boolean {
  const { style } = element as Partial<SVGElement>
  if (!style) return false
  let isSure = true
  for (const name of Array.from(style)) {
    const value = style.getPropertyValue(name)
    const isReference = /url\(|data:/i.test(value)
    // Any style may use it under that name.
    const isNamed = isReference && name.startsWith('--')
    if (staysInside(value) && !isNamed) continue
    style.removeProperty(name)
    if (isReference || !HARMLESS.test(name)) isSure = false
  }
  return isSure
}
