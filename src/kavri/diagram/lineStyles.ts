import { CSS } from '../tenum'
import { getSelectionLineWidthPixels } from '../utility/Utility'

export const VIEW_LINE_PIXELS = 1
export const STRIPE_SELECTION_PIXELS = 5

/** Lines of the editor itself, as wide on the screen at every zoom. */
function rules(unitsPerPixel: number): [cssClass: string, properties: Record<string, string>][] {
  const px = (pixels: number) => `${unitsPerPixel * pixels}px`
  const dashes = [8, 2, 2, 2].map((length) => length * unitsPerPixel * VIEW_LINE_PIXELS).join()
  return [
    [CSS.selectionLineClass, { 'stroke-width': px(getSelectionLineWidthPixels()) }],
    [CSS.viewLineClass, { 'stroke-width': px(VIEW_LINE_PIXELS), 'stroke-dasharray': dashes }],
    [CSS.stripeSelectionClass, { 'stroke-width': px(STRIPE_SELECTION_PIXELS) }],
  ]
}

export function addLineStyles(editor: Element, unitsPerPixel: number): void {
  const style = editor.ownerDocument.createElement('style')
  style.title = CSS.styleSheetTitle
  style.textContent = rules(unitsPerPixel)
    .map(([cssClass, properties]) => `.${cssClass} { ${cssText(properties)} }`)
    .join('\n')
  editor.append(style)
  // The browser switches titled sheets off when the host page has one with another title.
  if (style.sheet) style.sheet.disabled = false
}

export function updateLineStyles(sheet: CSSStyleSheet, unitsPerPixel: number): void {
  for (const [cssClass, properties] of rules(unitsPerPixel)) {
    for (const rule of sheet.cssRules) {
      if (!(rule instanceof CSSStyleRule) || rule.selectorText !== `.${cssClass}`) continue
      for (const [name, value] of Object.entries(properties)) rule.style.setProperty(name, value)
    }
  }
}

function cssText(properties: Record<string, string>): string {
  return Object.entries(properties)
    .map(([name, value]) => `${name}: ${value};`)
    .join(' ')
}
