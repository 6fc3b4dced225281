/** For a canvas that the page doesn't show: there it has no boxes. */
export function whileOffScreen<Result>(canvas: SVGSVGElement, measure: () => Result): Result {
  const { parentNode, nextSibling } = canvas
  const host = placeOffScreen(canvas)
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
