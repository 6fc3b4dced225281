import { formatPageDimension, type PrintablePage } from '../../pane/print/PaperSizes'
import { headerStyles } from './header'
import { labelStyles } from './pageLabel'
import { reportStyles } from './report'
import { scaleStyles } from './trueScale'

export const BORDER = '0.003in solid black'

export const plainPage = `
html, body {
  width: 100%; height: 100%; margin: 0; padding: 0; border: 0; box-sizing: border-box;
  font: 12pt Tahoma, Arial, Helvetica, sans-serif;
}
div > svg { display: block; }`

export const pagesStyles = (page: PrintablePage) => `${plainPage}
#pages > div.page { position: relative; break-after: page; }
#pages > div.page:last-child { break-after: auto; }
#pages > div.page > svg { position: absolute; inset: 0; margin: auto; }${labelStyles}
@media print { @page { margin: ${formatPageDimension(page.margin)}; size: ${sizeOf(page)}; } }${scaleStyles(page)}
${reportStyles}${headerStyles}`

/** Papers without a name are given by their sides, which don't go together with "landscape". */
function sizeOf({ cssPageSize, width, height }: PrintablePage): string {
  const isNamed = !/^\d/.test(cssPageSize)
  return isNamed ? cssPageSize : [width, height].map(formatPageDimension).join(' ')
}
