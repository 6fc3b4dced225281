import '../../shape/allShapes'
import { render } from 'lit-html'
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import { getPrintablePage } from '../../pane/print'
import { createRectangle } from '../../shape/basic/closed/create'
import { type Printer, printAlone } from './printed.testing'
import type { PrintDocument } from './printFrame'
import { scaledDocument } from './scaledPrint'
import { watchScale } from './trueScale'

const LETTER = 0
const COLOURS = '#pages .label { color: #00f; } #pages .label.warning { color: #f00; }'
const page = getPrintablePage(LETTER, 0.5, 'portrait')
let printed: PrintDocument

const toDocument = () =>
  scaledDocument(
    { page, scaleFactor: 1 / 240, printScale: true, formattedScale: '1 in = 20 ft' } as never,
    {},
  )

beforeAll(async () => {
  openTestDrawing()
  kavri.transactor.shapeAddOrdered(createRectangle({ x: 0, y: 0 }, 1200, 2000))
  printed = await toDocument()
  watchScale(window.top!, page)
})

/** What a printer's edge does to a page that asks for it; a PDF has none. */
const EDGE = '@media print { @page { margin-right: 0.25in; } }'
const WIDE_EDGE = '@media print { @page { margin-right: 0.5in; } }'
const WIDE = { marginLeft: 0.5, marginRight: 0.5, marginTop: 0.8, marginBottom: 0.8 }
/** Margins: None, chosen in the print window. */
const NO_MARGINS = '@media print { @page { margin: 0; } }'
/** Margins: Minimum, on a printer with a wide lower edge. */
const LEAST_MARGINS = '@media print { @page { margin: 0.25in 0.25in 0.64in; } }'
/** Custom margins that leave an area of the usual proportions at a scale of 90 %. */
const CANCELLING = '@media print { @page { margin: 0.75in 0.5in 0.5in; } }'
const NARROW = '@media print { @page { margin: 0.5in 0.6in; } }'
const A4 = { paperWidth: 8.268, paperHeight: 11.693 }
const OWN_PAPER = { preferCSSPageSize: true }

function printPages(printer: Printer, more = '', { content, styles } = printed): Promise<string[]> {
  const place = document.createElement('div')
  render(content, place)
  return printAlone(place.querySelector('#pages')!, styles + COLOURS + more, printer)
}

test.each<[name: string, says: string, printer: Printer, edge?: string]>([
  ['its own paper', 'scale', {}],
  ['its own paper in a PDF', 'scale', OWN_PAPER],
  ['its own paper in a PDF, where others are usual', 'scale', { ...OWN_PAPER, ...A4 }],
  ['its own paper in a printer with wide edges', 'scale', WIDE, WIDE_EDGE],
  ['its own paper without margins', 'scale', {}, NO_MARGINS],
  ['its own paper without margins, smaller', 'warning', { ...OWN_PAPER, scale: 0.9 }, NO_MARGINS],
  ['its own paper with the least margins', 'scale', {}, LEAST_MARGINS],
  ['its own paper with margins that hide its scale', 'warning', { ...OWN_PAPER, scale: 0.9 }, CANCELLING],
  ['its own paper with margins that leave it too little room', 'warning', OWN_PAPER, NARROW],
  ['larger paper', 'scale', { paperWidth: 8.5, paperHeight: 14 }],
  ['a printer’s narrower paper', 'warning', A4, EDGE],
  ['its own paper, a little smaller', 'warning', { ...OWN_PAPER, scale: 0.99 }],
  ['its own paper, larger', 'warning', { ...OWN_PAPER, scale: 1.1 }],
])('on %s a page tells its %s', async (_, says, printer, edge = '') => {
  const [page = ''] = await printPages(printer, edge)
  const told = { scale: /\b0 0 1 rg/.test(page), warning: /\b1 0 0 rg/.test(page) }
  expect(told).toEqual({ scale: says === 'scale', warning: says === 'warning' })
})

/** Only a page that has a sheet for itself has the printer's edges there. */
const ALONE = '@media print { @page whole { margin-right: 0.25in; } }'

test('where several pages may get on a sheet, the scale holds only for a page that is alone there', async () => {
  kavri.printerAccess = { isPrepared: false, findPaper() {}, prepare() {} }
  onTestFinished(() => void (kavri.printerAccess = undefined))
  const open = await toDocument()
  const hasCondition = async (edge: string) => {
    const [text = ''] = await printPages({}, `.label div:last-child { color: #0f0; } ${edge}`, open)
    return [/\b0 0 1 rg/, /\b0 1 0 rg/].map((colour) => colour.test(text))
  }
  expect([await hasCondition(''), await hasCondition(ALONE)]).toEqual([
    [true, true],
    [true, false],
  ])
})
