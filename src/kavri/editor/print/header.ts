import { html, nothing, type TemplateResult } from 'lit-html'
import { type PrintHeader, printHeaderRowHeight, printHeaderTitleHeight } from '../../pane/print/PaperSizes'

export const headerStyles = `
.kvrPrintHdrContainer { font-size: 12px; }
.kvrPrintHdrContainer table { width: 100%; border-collapse: collapse; }
.kvrPrintHdrContainer td { margin: 0; padding: 0; overflow: hidden; }
.kvrPrintHdrContainer table table { table-layout: fixed; }
.kvrPrintHdrContainer table table td {
  height: ${printHeaderRowHeight}in; padding-inline-start: 5px; border: solid #000; border-width: 1px 1px 0;
}
.kvrPrintHdrContainer table table td.last { border-bottom-width: 1px; }
.kvrRowCaption { font-size: 0.8em; font-weight: bold; font-style: italic; }
.kvrValueCaption { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
.kvrPrintHdrCaption { height: ${printHeaderTitleHeight}in; margin-top: 3px; font-size: 14px; font-weight: bold; }`

/** The host's facts about the case, above the drawing. */
export function headerBlock({ header = [], diagramCaption }: PrintHeader): TemplateResult {
  const row = (cells: NonNullable<PrintHeader['header']>[number], index: number) => {
    const width = `${Math.floor(100 / cells.length)}%`
    const className = index === header.length - 1 ? 'last' : ''
    const cell = ({ caption, value }: (typeof cells)[number]) => html`<td class=${className} width=${width}>
      <div class="kvrRowCaption">${caption}</div>
      <div class="kvrValueCaption"><bdi>${value}</bdi></div>
    </td>`
    return html`<tr>
      <td>
        <table>
          <tr>
            ${cells.map(cell)}
          </tr>
        </table>
      </td>
    </tr>`
  }
  return html`<div class="kvrPrintHdrContainer" dir=${document.dir || nothing}>
    <table>
      ${header.map(row)}
    </table>
    ${diagramCaption ? html`<div class="kvrPrintHdrCaption">${diagramCaption}</div>` : nothing}
  </div>`
}
