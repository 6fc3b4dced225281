import { html, render } from 'lit-html'
import { format, nls } from '../../nls'
import { Limits } from '../../tenum'
import { Select, type TabPage, Widget } from '../../ui'
import { Measurement } from '../../utility/Measurement'
import { optionRow } from '../optionRow'
import {
  getDefaultMargin,
  getMinMargin,
  getPaperSize,
  getPaperSizeOptions,
  getPrintablePage,
  type PageOrientation,
  type PrintablePage,
} from './PaperSizes'
import { layoutForScale, type PageLayout, type Size, validPageLayouts } from './pageLayout'
import {
  formatPaperLength,
  formatSceneLength,
  PrintMarginSelector,
  PrintScaleSelector,
  paperUom,
  toInches,
  toPaperLength,
} from './selectors'

/** What is to be printed. */
export interface PrintContent {
  /** Inches; nothing when there is nothing to print. */
  size: Size | undefined
  headerHeight: number
}

export interface PrintScale {
  page: PrintablePage
  /** Inches of paper for each inch of diagram. */
  scaleFactor?: number
  formattedScale?: string
}

const labels = nls.nlsPrintOptionsDialog
const pagesLabel = (pages: number) => format(pages === 1 ? labels.page : labels.pages, { pages })

/** Paper, and either a number of pages or a scale: each follows from the other. */
export class LayoutPage extends Widget implements TabPage {
  readonly title = labels.layout
  private content: PrintContent = { size: undefined, headerHeight: 0 }
  private layouts: PageLayout[] = []
  /** What the user chose last. */
  private wanted: { pages: number } | { scaleFactor: number } = { pages: 1 }
  /** Inches, so that a change of the unit doesn't touch it. */
  private margin: number | undefined

  /** The scale that was just typed gave way to another, which the user hasn't had time to see. */
  isScaleReplaced = false

  private readonly paperSize = new Select({
    id: 'kvr-paper-size',
    options: getPaperSizeOptions().map(({ label, value }) => ({ label, value: String(value) })),
    onChange: () => this.refresh(),
  })
  private readonly orientation = new Select({
    id: 'kvr-print-layout',
    options: [
      { value: 'portrait', label: labels.portrait },
      { value: 'landscape', label: labels.landscape },
    ],
    onChange: () => this.refresh(),
  })
  private readonly printMargin = new PrintMarginSelector({
    id: 'kvr-print-margin',
    className: 'kavriPrintMarginWidthSelector',
    onChange: (margin) => this.onMarginChange(margin),
  })
  private readonly pagesSelect = new Select({
    id: 'kvr-print-pages',
    onChange: (pages) => this.want({ pages: Number(pages) }),
  })
  private readonly printRatio = new PrintScaleSelector({
    id: 'kvr-print-ratio',
    className: 'kavriPrintScaleSelector',
    delta: 'major',
    onChange: (length) => length && this.want({ scaleFactor: scaleUnit() / toInches(length) }),
  })

  constructor() {
    super({ id: 'kvr-print-layout-page' })
    const fields = [this.paperSize, this.orientation, this.printMargin, this.pagesSelect, this.printRatio]
    for (const field of fields) this.own(field)
    this.printRatio.control.id = 'kvr-print-ratio-field'
    this.render()
  }

  /** Takes what is to be printed; with `afresh` it goes on one page again. */
  show(content: PrintContent, afresh = false): void {
    this.content = content
    if (afresh) this.wanted = { pages: 1 }
    this.refresh()
  }

  get isScaleTyped(): boolean {
    return 'scaleFactor' in this.wanted
  }

  /** Whether a print would have the margin and the scale that were typed. */
  get isAsTyped(): boolean {
    return !this.isScaleReplaced && this.printMargin.isValid() && this.printRatio.isValid()
  }

  /** Leads the user to the field that isn't. */
  showDifference(): void {
    if (this.printMargin.demand() && this.printRatio.demand()) this.printRatio.control.focus()
  }

  getScale(): PrintScale {
    const page = this.getPage()
    const scaleFactor = this.choose()?.scaleFactor
    if (scaleFactor === undefined) return { page }
    const length = toPaperLength(scaleUnit() / scaleFactor)
    return { page, scaleFactor, formattedScale: `${formatScaleUnit()} = ${formatSceneLength(length)}` }
  }

  private want(wanted: LayoutPage['wanted']): void {
    this.wanted = wanted
    this.refresh()
    this.isScaleReplaced = 'scaleFactor' in wanted && this.choose()?.scaleFactor !== wanted.scaleFactor
  }

  private onMarginChange(margin: number | null): void {
    if (margin !== null) this.margin = toInches(margin)
    this.refresh()
  }

  private getPage(): PrintablePage {
    const orientation = this.orientation.value as PageOrientation
    return getPrintablePage(Number(this.paperSize.value), this.margin ?? getDefaultMargin(), orientation)
  }

  /** The pages and the scale that come nearest to what the user chose. */
  private choose(): Pick<PageLayout, 'pages' | 'scaleFactor'> | undefined {
    const { wanted, layouts } = this
    if ('pages' in wanted) return layouts.find(({ pages }) => pages === wanted.pages) ?? layouts[0]
    const layout = layoutForScale(layouts, wanted.scaleFactor)
    return layout && { ...layout, scaleFactor: Math.min(wanted.scaleFactor, layout.scaleFactor) }
  }

  private refresh(): void {
    const page = this.getPage()
    const { size, headerHeight } = this.content
    const sheet = { width: page.getContentWidth(), height: page.getContentHeight() }
    this.layouts = size ? validPageLayouts(size, sheet, headerHeight) : []
    const counts = size ? this.layouts.map(({ pages }) => pages) : [1]
    const chosen = this.choose()

    const maxMargin = getPaperSize(Number(this.paperSize.value))!.getMaxMargin()
    this.printMargin.constraints = { min: toPaperLength(getMinMargin()), max: toPaperLength(maxMargin) }
    this.printMargin.set('value', toPaperLength(page.margin), false)
    this.pagesSelect.options = counts.map((count) => ({ value: String(count), label: pagesLabel(count) }))
    this.pagesSelect.set('value', String(chosen?.pages ?? 1), false)
    this.printRatio.constraints = { max: toPaperLength(Limits.maxPrintScale * 12) }
    this.printRatio.disabled = !size
    const length = chosen && toPaperLength(scaleUnit() / chosen.scaleFactor)
    this.printRatio.set('value', length ?? null, false)
    this.render()
  }

  private render(): void {
    const scaleLabel = html`<label for=${this.printRatio.control.id}>${labels.printAtScale}</label>`
    render(
      html`${optionRow(labels.paperSize, this.paperSize)} ${optionRow(labels.layout, this.orientation)}
        ${optionRow(labels.marginSize, this.printMargin)}
        <hr />
        <p>${labels.scaleFactorDesc}</p>
        ${optionRow(labels.printDiagramOn, this.pagesSelect)}
        <div id="kvr-scale-ratio-block" class="kvr-option-row" ?hidden=${!this.content.size}>
          ${scaleLabel}
          <span class="kvr-scale-ratio"><bdi id="kvr-scale-ratio-txt">${formatScaleUnit()}</bdi> = ${this.printRatio.domNode}</span>
        </div>`,
      this.domNode,
    )
  }
}

/** The length on paper that a scale starts from, in inches. */
const scaleUnit = () => (paperUom() === Measurement.uoms.meters ? Measurement.oneCentimeter : 1)
const formatScaleUnit = () => formatPaperLength(toPaperLength(scaleUnit()))
