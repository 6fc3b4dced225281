/**
 * A place in the page for a copy of the canvas while it is prepared: there boxes and text lengths can be
 * measured, and its ids don't meet those of the live drawing.
 */
export class OutputHost {
  private readonly element = document.createElement('div')

  constructor(copy: SVGSVGElement) {
    this.element.style.cssText = 'position: fixed; width: 0; height: 0; overflow: hidden; visibility: hidden'
    this.element.setAttribute('aria-hidden', 'true')
    this.element.attachShadow({ mode: 'open' }).append(copy)
    document.body.append(this.element)
  }

  remove(): void {
    this.element.remove()
  }
}

/** For a canvas that the page doesn't show: there it has no boxes. */
export function whileInOutputHost<Result>(canvas: SVGSVGElement, measure: () => Result): Result {
  const { parentNode, nextSibling } = canvas
  const host = new OutputHost(canvas)
  try {
    return measure()
  } finally {
    parentNode?.insertBefore(canvas, nextSibling)
    host.remove()
  }
}
