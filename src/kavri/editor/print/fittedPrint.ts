import { html, nothing } from 'lit-html'
import { kavri } from '../../kavri'
import type { PrintOptions } from '../../pane/print'
import { makeLegible } from '../documents/legible'
import { readFrame } from './frame'
import { BORDER, plainPage } from './pageStyles'
import type { PrintDocument } from './printFrame'
import { fieldMeasurementReport, reportStyles } from './report'
import { fittedSize, type OutputOptions, parseDrawing, storeForPrint } from './storedForPrint'

/** The whole drawing on one page, as large as it gets there. */
export async function fittedDocument(
  { includeFieldMeasurements, printBorders }: PrintOptions,
  output: OutputOptions,
): Promise<PrintDocument> {
  const box = kavri.diagramManager.getDiagramOutputBBox(output)
  const { text, info } = await storeForPrint({ ...output, ...fittedSize(box) })
  const drawing = parseDrawing(text)
  await makeLegible(drawing, [readFrame(drawing)], kavri.diagramManager.showsPart(output))
  const border = printBorders ? `border: ${BORDER};` : ''
  return {
    styles: `@media print {
${plainPage}
#printedDiagram { position: absolute; inset: 0; margin: 5px; ${border} }
}
${reportStyles}`,
    content: html`<div id="printedDiagram">${drawing}</div>
      ${
        includeFieldMeasurements
          ? // The first page needs content of its own for the report to begin the second.
            html`<div style="visibility: hidden">X</div>
              ${fieldMeasurementReport(info.fieldMeasurements)}`
          : nothing
      }`,
  }
}
