export interface Size {
  width: number
  height: number
}

/** Pages side by side that the diagram fills; the scale is inches of paper for each inch of diagram. */
export interface PageLayout {
  pages: number
  xPages: number
  yPages: number
  scaleFactor: number
}

const MAX_PAGES = 20

/**
 * The grid of that many pages on which the diagram comes out largest. Nothing when every grid would
 * leave a whole row or column of pages empty. The header takes its height once from the whole grid.
 */
export function determinePrintLayout(
  pages: number,
  diagram: Size,
  page: Size,
  headerHeight = 0,
): PageLayout | undefined {
  let best: PageLayout | undefined
  let bestArea = 0
  for (let yPages = 1; yPages <= pages; yPages++) {
    if (pages % yPages) continue
    const xPages = pages / yPages
    const scaleFactor = largestScale(diagram, page, xPages, yPages, headerHeight)
    const area = diagram.width * diagram.height * scaleFactor ** 2
    if (area <= bestArea) continue
    best = { pages, xPages, yPages, scaleFactor }
    bestArea = area
  }
  return best
}

/** 0 when the diagram can't fill the grid. */
function largestScale(
  diagram: Size,
  page: Size,
  xPages: number,
  yPages: number,
  headerHeight: number,
): number {
  const width = page.width * xPages
  const height = page.height * yPages - headerHeight
  const toWidth = width / diagram.width
  const spareHeight = height - diagram.height * toWidth
  if (spareHeight >= 0 && spareHeight < page.height) return toWidth
  const toHeight = height / diagram.height
  const spareWidth = width - diagram.width * toHeight
  return spareWidth >= 0 && spareWidth < page.width ? toHeight : 0
}

/** The page counts that can be offered, in rising order. */
export function validPageLayouts(diagram: Size, page: Size, headerHeight = 0): PageLayout[] {
  const counts = Array.from({ length: MAX_PAGES }, (_, index) => index + 1)
  return counts.flatMap((pages) => determinePrintLayout(pages, diagram, page, headerHeight) ?? [])
}

/** The fewest pages that hold the diagram at that scale, else the most that there are. */
export function layoutForScale(layouts: readonly PageLayout[], scaleFactor: number): PageLayout | undefined {
  return layouts.find((layout) => layout.scaleFactor >= scaleFactor) ?? layouts.at(-1)
}
