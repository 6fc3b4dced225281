import { html, render } from 'lit-html'
import { format, nls } from '../../nls'
import { Limits } from '../../tenum'
import { Select, type TabPage, Widget } from '../../ui'
import { optionRow } from '../optionRow'
import {
  formatScale,
  formatScaleUnit,
  roundScale,
  sceneParts,
  toInches,
  toPaperLength,
  toScaleFactor,
  toSceneLength,
  toSteps,
} from './lengths'
import {
  findUsualPaper,
  getDefaultMargin,
  getMinMargin,
  getPaperSize,
  getPaperSizeOptions,
  getPrintablePage,
  type PageOrientation,
  type PrintablePage,
  type UserPaper,
} from './PaperSizes'
import { layoutForScale, type PageLayout, type Size, validPageLayouts } from './pageLayout'
import { PrintMarginSelector, PrintScaleSelector } from './selectors'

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

type Choice = Pick<PageLayout, 'pages' | 'scaleFactor'>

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

  /** What the user last saw here, if it was what they chose. */
  private seen: Choice | undefined

  private isPaperChosen = false

  private readonly paperSize = new Select({
    id: 'kvr-paper-size',
    onChange: () => {
      this.isPaperChosen = true
      this.refresh()
    },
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
  private readonly pagesSelect = new Select({ id: 'kvr-print-pages' })
  private readonly printRatio = new PrintScaleSelector({
    id: 'kvr-print-ratio',
    className: 'kavriPrintScaleSelector',
    delta: 'major',
    onChange: (length) => length && this.want({ scaleFactor: toScaleFactor(length) }),
  })

  constructor() {
    super({ id: 'kvr-print-layout-page' })
    const fields = [this.paperSize, this.orientation, this.printMargin, this.pagesSelect, this.printRatio]
    for (const field of fields) this.own(field)
    this.printRatio.control.id = 'kvr-print-ratio-field'
    // The number of pages of a typed scale can be chosen too, which is no other value.
    this.listen(this.pagesSelect.control, 'change', () => this.fill())
    // Ahead of the field, which returns to its value then.
    const onEnd = ({ type, key }: KeyboardEvent) => {
      const isEmpty = !this.printRatio.control.value.trim()
      if (isEmpty && (type === 'blur' || key === 'Enter')) this.fill()
    }
    this.listen(this.printRatio.control, 'blur keydown', onEnd, { capture: true })
    this.proposePaper({ locale: navigator.language })
  }

  /** A paper that the user has chosen himself stays. */
  proposePaper(paper: UserPaper): void {
    const usual = findUsualPaper(paper)
    if (this.isPaperChosen || this.paperSize.value === String(usual)) return
    const options = getPaperSizeOptions(usual)
    this.paperSize.options = options.map(({ label, value }) => ({ label, value: String(value) }))
    this.paperSize.set('value', String(usual), false)
    this.refresh()
  }

  /** Takes what is to be printed; with `afresh` it goes on one page again, unless a scale was typed. */
  show(content: PrintContent, afresh = false): void {
    this.content = content
    if (afresh && !this.isScaleTyped) this.wanted = { pages: 1 }
    this.refresh()
  }

  /** A scale that was typed for one drawing or view says nothing about the next. */
  forgetScale(): void {
    if (this.isScaleTyped) this.wanted = { pages: 1 }
  }

  private get isScaleTyped(): boolean {
    return 'scaleFactor' in this.wanted
  }

  /** Whether a print would have the margin and the scale that were typed, and take no more pages than the user knows. */
  get isAsTyped(): boolean {
    const { seen } = this
    const chosen = this.choose()
    const isKnown =
      !this.isScaleTyped ||
      !chosen ||
      (chosen.scaleFactor === seen?.scaleFactor && chosen.pages <= seen.pages)
    return isKnown && this.printMargin.isValid() && this.printRatio.isValid()
  }

  noteSeen(): void {
    this.seen = this.choose()
  }

  /** Leads the user to the field that isn't. */
  showDifference(): void {
    if (this.printMargin.demand() && this.printRatio.demand()) this.printRatio.control.focus()
  }

  get pages(): number {
    return this.choose()?.pages ?? 1
  }

  getScale(): PrintScale {
    const page = this.getPage()
    const scaleFactor = this.choose()?.scaleFactor
    if (scaleFactor === undefined) return { page }
    return { page, scaleFactor, formattedScale: formatScale(scaleFactor) }
  }

  private want(wanted: LayoutPage['wanted']): void {
    this.wanted = wanted
    this.refresh()
    const chosen = this.choose()
    this.seen = 'scaleFactor' in wanted && chosen?.scaleFactor !== wanted.scaleFactor ? undefined : chosen
  }

  /** The largest scale on the pages that stand there. */
  private fill(): void {
    this.want({ pages: Number(this.pagesSelect.value) })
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
  private choose(): Choice | undefined {
    const { wanted, layouts } = this
    const layout =
      'pages' in wanted
        ? (layouts.find(({ pages }) => pages === wanted.pages) ?? layouts[0])
        : layoutForScale(layouts, wanted.scaleFactor)
    if (!layout) return undefined
    const isFitting = 'scaleFactor' in wanted && wanted.scaleFactor <= layout.scaleFactor
    return { ...layout, scaleFactor: isFitting ? wanted.scaleFactor : roundScale(layout.scaleFactor) }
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
    const option = (pages: number) => ({ value: String(pages), label: pagesLabel(pages) })
    const { pages } = this
    // Beside a typed scale the number is only told, so that it can still be chosen, for the largest one.
    const told = this.isScaleTyped ? pages : undefined
    this.pagesSelect.options = counts.flatMap((count) =>
      count === told ? [{ ...option(count), hidden: true }, option(count)] : option(count),
    )
    this.pagesSelect.set('value', String(pages), false)
    this.printRatio.constraints = { max: toPaperLength(Limits.maxPrintScale * 12) }
    this.printRatio.disabled = !size
    const length = chosen && toSteps(toSceneLength(chosen.scaleFactor), sceneParts())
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
