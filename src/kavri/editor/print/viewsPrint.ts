import { html, nothing, type TemplateResult } from 'lit-html'
import { kavri } from '../../kavri'
import { formatPageDimension, getHeaderHeight } from '../../pane/print/PaperSizes'
import { asView, type ViewState } from '../../shape/roles'
import { headerBlock } from './header'
import { pagesStyles } from './pageStyles'
import type { PrintDocument } from './printFrame'
import { fieldMeasurementReport } from './report'
import {
  fittedSize,
  type OutputOptions,
  type PagedOptions,
  parseDrawing,
  type StoredDiagram,
  storeForPrint,
} from './storedForPrint'

/** The whole diagram, then each chosen view, on pages of their own. */
export async function viewsDocument(options: PagedOptions, output: OutputOptions): Promise<PrintDocument> {
  const {
    page,
    printHeader,
    printScale,
    formattedScale,
    selectedViews = [],
    includeFieldMeasurements,
  } = options
  const header = printHeader ? kavri.printHeaderConfiguration : undefined
  const height = page.getPrintHeight() - (header ? getHeaderHeight() : 0)
  const border = options.printBorders ? '1px solid black' : 'none'
  const pageOf = ({ text }: StoredDiagram, label: string | undefined): TemplateResult => {
    const box = `width: ${formatPageDimension(page.getPrintWidth())}; height: ${formatPageDimension(height)}`
    return html`${header ? headerBlock(header) : nothing}
      <div class="page" style="${box}; box-sizing: border-box; border: ${border}">
        ${parseDrawing(text)} ${label ? html`<div class="label">${label}</div>` : nothing}
      </div>`
  }
  // No view has the key 0.
  const whole = { ...output, viewKey: 0 }
  const size = fittedSize(kavri.diagramManager.getDiagramOutputBBox(whole))
  const first = storeForPrint({ ...whole, ...size })
  const views = selectedViews
    .filter((view) => includeFieldMeasurements || hasContent(view))
    .map(async (view) => pageOf(await storeView(view, { ...output, ...size }), view.name))
  const stored = await first
  return {
    title: header?.title,
    styles: pagesStyles(page),
    content: html`<div id="pages">
        ${pageOf(stored, printScale ? formattedScale : undefined)} ${await Promise.all(views)}
      </div>
      ${includeFieldMeasurements ? fieldMeasurementReport(stored.info.fieldMeasurements) : nothing}`,
  }
}

function hasContent({ key }: ViewState): boolean {
  const view = kavri.diagramManager.findViewShapeByKey(key)
  return asView(view)?.shapesInRect() === true
}

/** Which shapes are visible depends on the active view; the store takes its copy at once. */
function storeView({ key }: ViewState, output: OutputOptions): Promise<StoredDiagram> {
  const { diagramManager } = kavri
  const active = diagramManager.getActiveViewKey()
  if (key !== active) diagramManager.setActiveView(key)
  try {
    return storeForPrint({ ...output, viewKey: key })
  } finally {
    if (key !== active) diagramManager.setActiveView(active)
  }
}
