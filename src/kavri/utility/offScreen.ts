import { CSS } from '../tenum'

/** A canvas that the page doesn't show, whoever has hidden it, has no boxes: it is measured elsewhere. */
export function whileMeasurable<Result>(canvas: SVGSVGElement, measure: () => Result): Result {
  if (canvas.getClientRects().length > 0) return measure()
  const { parentNode, nextSibling } = canvas
  const host = placeOffScreen(canvas)
  // They count as little as in the editor, whose style sheet doesn't reach this place.
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(`.${CSS.dropTargetClass} { display: none }`)
  host.shadowRoot!.adoptedStyleSheets = [sheet]
  try {
    return measure()
  } finally {
    parentNode?.insertBefore(canvas, nextSibling)
    host.remove()
  }
}

/** There boxes and text lengths can be measured, and ids don't meet those of the page. */
export function placeOffScreen(canvas: SVGSVGElement): HTMLElement {
  const host = document.createElement('div')
  host.style.cssText = 'position: fixed; width: 0; height: 0; overflow: hidden; visibility: hidden'
  host.dir = 'ltr'
  host.setAttribute('aria-hidden', 'true')
  host.attachShadow({ mode: 'open' }).append(canvas)
  document.body.append(host)
  return host
}
