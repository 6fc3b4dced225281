import { format, nls, pageLocale } from '../../nls'
import {
  findUsualPaper,
  getPaperSize,
  isPrintWindowOpen,
  type PrintablePage,
} from '../../pane/print/PaperSizes'
import { PIXELS_PER_INCH } from './frame'

// Browsers shrink pages that are larger than the printer's paper, or as the user asks, and don't tell. But:
// - For media queries a page is as large as that paper, less the browser's usual margins or the printer's edges.
// - A custom scale changes the area that pages are laid out in, and so do other margins. But the margins take as much
//   from a page that lies the other way, so that the scale shows between the two.
// - Only printers have edges that they can't print on. A PDF has none, and pages of any size.
// - Several pages on one sheet get smaller without noticing, but lose the printer's edges: only a page that has some is
//   alone on its sheet.

/** Inches that media queries lack of paper: 0.79 without edges, up to 0.89 with the usual ones of a quarter inch. */
const [LEAST, USUAL] = [0.76, 0.9]
/** With edges of half an inch, and 0.7 at the bottom, they lack 1.0 of the shorter and 1.6 of the longer side. */
const [MOST_ACROSS, MOST_DOWN] = [1.1, 1.75]

/** Whether the paper is as large, or as small, whichever way it lies. */
function paperIs(limit: 'min' | 'max', width: number, height: number): string {
  const holds = (across: number, down: number) =>
    `((${limit}-width: ${across}in) and (${limit}-height: ${down}in))`
  return `(${holds(width, height)} or ${holds(height, width)})`
}

/** Neither the page's own paper, whatever its edges, nor one that is larger both ways. */
function onSmallerPaper({ width, height }: PrintablePage): string {
  const [short, long] = [Math.min(width, height), Math.max(width, height)]
  const isOwn = `(${paperIs('min', short - MOST_ACROSS, long - MOST_DOWN)} and ${paperIs('max', short - LEAST, long - LEAST)})`
  return `print and (not (${isOwn} or ${paperIs('min', short - USUAL, long - USUAL)}))`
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
@page turned { size: ${page.height}in ${page.width}in; }
@page whole { margin: 0; page-margin-safety: clamp; }
html:not(.shrunk) .warning, .shrunk .label:has(+ .warning) { display: none; }
${isPrintWindowOpen() ? '.alone .label:has(+ .warning) div:last-child { display: none; }' : ''}`

/** The scale as the page tells it. */
export const scaleText = (scale: string): string[] =>
  isPrintWindowOpen() ? [scale, nls.core.scaleOfOnePage] : [scale]

/** Marks the document whenever it is laid out for a paper or a scale with which it isn't true. */
export function watchScale(frame: Window, page: PrintablePage): void {
  // Other browsers, and older ones, may lay pages out otherwise: a true page mustn't warn there.
  if (!CSS.supports('page-margin-safety', 'clamp')) return
  const { documentElement } = frame.document
  frame.matchMedia('print').addEventListener('change', ({ matches }) => {
    if (!matches) return
    documentElement.classList.toggle('shrunk', !isTrue(frame, page))
    documentElement.classList.toggle('alone', widthOfPage('whole', frame.document) < page.width - TOLERANCE)
  })
}

/** Inches; the browser lays pages out in whole pixels. */
const TOLERANCE = 0.013
const isNear = (a: number, b: number) => Math.abs(a - b) < TOLERANCE

function isTrue(frame: Window, page: PrintablePage): boolean {
  const width = widthOf(frame.document.documentElement)
  // The browser also shrinks what is wider than its area.
  const hasRoom = frame.matchMedia(onSmallerPaper(page)).matches
    ? isNear(width, page.width - page.margin)
    : width > page.getPrintWidth() - TOLERANCE
  return hasRoom && isNear(widthOfPage('turned', frame.document) - width, page.height - page.width)
}

const widthOf = (element: Element) => element.getBoundingClientRect().width / PIXELS_PER_INCH

/** Of the area on a page of these styles, which isn't printed. */
function widthOfPage(name: string, document: Document): number {
  const content = document.documentElement.appendChild(document.createElement('div'))
  content.style.setProperty('page', name)
  const width = widthOf(content)
  content.remove()
  return width
}

/** Says that the page isn't to scale, and what to choose in the browser's print window. */
export function scaleWarning({ width, height }: PrintablePage): string[] {
  const paper = getPaperSize(findUsualPaper({ locale: pageLocale, size: { width, height } }))?.label
  return format(nls.core.notToScale, { paper }).split('\n')
}
