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
    .map(([cssClass]) => `.${cssClass} {}`)
    .join('\n')
  editor.append(style)
  if (style.sheet) updateLineStyles(style.sheet, unitsPerPixel)
}

/**
 * A titled sheet of the host page switches ours off; then the editor's root carries the widths. Only then,
 * because every shape inherits them, and would get its style anew at each zoom.
 */
export function updateLineStyles(sheet: CSSStyleSheet, unitsPerPixel: number): void {
  const owner = sheet.ownerNode as Element
  const isOff = Array.from(owner.ownerDocument.styleSheets).some(
    ({ title }) => title && title !== sheet.title,
  )
  const root = isOff ? owner.closest<HTMLElement>('.kavriEditor') : null
  root?.classList.add('kvr-untitled-lines')
  rules(unitsPerPixel).forEach(([cssClass, properties], index) => {
    const { style } = sheet.cssRules[index] as CSSStyleRule
    for (const [name, value] of Object.entries(properties)) {
      style.setProperty(name, value)
      root?.style.setProperty(`--${cssClass}-${name}`, value)
    }
  })
}
