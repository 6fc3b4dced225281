import { format, nls, pageLocale } from '../../nls'
import { findUsualPaper, getPaperSize, type PrintablePage } from '../../pane/print/PaperSizes'
import { PIXELS_PER_INCH } from './frame'

// Browsers shrink pages that are larger than the printer's paper, or as the user asks, and don't tell. But:
// - For media queries a page is as large as that paper, less the browser's usual margins.
// - A custom scale changes the area that the page is laid out in.
// - Only printers have edges that they can't print on. A PDF has none, and pages of any size.

/** Inches that media queries may lack of the shorter and the longer side: some printers have wide edges. */
const [LESS_ACROSS, LESS_DOWN] = [0.9, 1.3]

function onSmallerPaper({ width, height }: PrintablePage): string {
  const short = Math.min(width, height) - LESS_ACROSS
  const long = Math.max(width, height) - LESS_DOWN
  const holds = (across: number, down: number) => `((min-width: ${across}in) and (min-height: ${down}in))`
  return `print and (not ${holds(short, long)}) and (not ${holds(long, short)})`
}

/**
 * Where the paper seems too small, the page gives up its right margin, except for the printer's edge: nothing on
 * it moves, and the width of its area tells whether there is a printer.
 */
export const scaleStyles = (page: PrintablePage) => `
@media ${onSmallerPaper(page)} {
  @page { margin-right: 0; page-margin-safety: clamp; }
  body { width: ${page.width - 2 * page.margin}in; }
}
html:not(.shrunk) .warning, .shrunk .label:has(+ .warning) { display: none; }`

/** Marks the document whenever it is laid out for a paper or a scale with which it isn't true. */
export function watchScale(frame: Window, page: PrintablePage): void {
  const { documentElement } = frame.document
  frame.matchMedia('print').addEventListener('change', ({ matches }) => {
    if (matches) documentElement.classList.toggle('shrunk', !isTrue(frame, page))
  })
}

const TOLERANCE = 0.004
const isOne = (ratio: number) => Math.abs(ratio - 1) < TOLERANCE

function isTrue(frame: Window, page: PrintablePage): boolean {
  const { width, height } = frame.document.documentElement.getBoundingClientRect()
  const isOnSmallerPaper = frame.matchMedia(onSmallerPaper(page)).matches
  const across = ((page.width - (isOnSmallerPaper ? 1 : 2) * page.margin) * PIXELS_PER_INCH) / width
  const down = ((page.height - 2 * page.margin) * PIXELS_PER_INCH) / height
  if (isOne(across)) return true
  // Without margins, or with others, a page is as large as before, and its sides differ by different parts.
  return isOnSmallerPaper ? isOne((page.width * PIXELS_PER_INCH) / width) : !isOne(across / down)
}

/** Says that the page isn't to scale, and what to choose in the browser's print window. */
export function scaleWarning({ width, height }: PrintablePage): string[] {
  const paper = getPaperSize(findUsualPaper({ locale: pageLocale, size: { width, height } }))?.label
  return format(nls.core.notToScale, { paper }).split('\n')
}
