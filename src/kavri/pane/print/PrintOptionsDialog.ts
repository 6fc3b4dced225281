/*
 * Asks for print options on a contents page and, where the browser allows it, a layout page, and
 * hands the answer to a callback. Each `show` compares drawing and view with the last ones, fills
 * the contents, measures the diagram into `size` and only then asks for the printer's paper.
 * Changes on the contents page measure again or switch the layout tab. Confirming reads both pages
 * once, tells the host the page and then calls back, unless the layout first has to be shown to
 * the user.
 */
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import type { ViewState } from '../../shape/roles'
import { layerName, Topic } from '../../tenum'
import { publish } from '../../topic'
import { ConfirmDialog, type DialogOptions, focusFirst, Tabs } from '../../ui'
import { features } from '../../utility/Compatibility'
import { UserSettings } from '../../utility/UserSettings'
import { ContentsPage } from './ContentsPage'
import { LayoutPage } from './LayoutPage'
import { getHeaderHeight, isPrintWindowOpen, type PrintablePage, type ScaledPage } from './PaperSizes'
import type { Size } from './pageLayout'

/**
 * Optional fields are left out rather than set to undefined: `selectedViews` unless views are
 * printed, `printHeader` without a layout page, and scale and page also when the diagram is empty.
 */
export interface PrintOptions {
  includeFieldMeasurements: boolean
  printBorders: boolean
  printAllViews: boolean
  printSelectedViews: boolean
  selectedViews?: ViewState[]
  printHeader?: boolean
  printScale?: boolean
  page?: PrintablePage
  /** Inches of paper for each inch of diagram. */
  scaleFactor?: number
  /** The scale as it stands on the page: "1 in = 20 ft". */
  formattedScale?: string
}

/** Without options: the user doesn't want to print. */
type OnChosen = (print: boolean, options?: PrintOptions) => void

const labels = nls.nlsPrintOptionsDialog

/** Asks what is to be printed, on which paper and at which scale. What is chosen lasts. */
export class PrintOptionsDialog extends ConfirmDialog {
  private readonly layoutsEnabled = features.safari === undefined
  private readonly contents = new ContentsPage(this.layoutsEnabled)
  private readonly layout = this.layoutsEnabled ? new LayoutPage() : undefined
  private readonly tabs = new Tabs()
  /**
   * Kept from `show`, so that later changes on the contents page measure the same view.
   */
  private viewKey: number | undefined
  /**
   * Undefined for an empty diagram, which keeps page and scale out of the answer.
   */
  private size: Size | undefined
  /** The drawing that was to be printed last, and its view; 0 for the whole of it. */
  private generation: symbol | undefined
  private shownView = 0

  constructor(options: DialogOptions = {}) {
    super({ ...options, buttonOk: labels.print, buttonCancel: labels.cancel })
    this.addClass('kavri-print-options-dialog')
    this.part('actions').id = 'kvr-print-btns'
    this.own(this.tabs).placeAt(this)
    this.tabs.addPage(this.contents)
    if (this.layout) this.tabs.addPage(this.layout)
    // Only an explicit `isPrepared` of false brings the advice; a missing host or a missing flag
    // brings none.
    if (this.layout && isPrintWindowOpen()) this.addAdvice()
    this.contents.onMeasurementsChange = () => this.refreshLayout(true)
    this.contents.onHeaderChange = () => this.refreshLayout()
    this.contents.onViewsChange = () => this.refreshTabs()
    // Ahead of the field, which commits on the same key or press.
    for (const type of ['keydown', 'pointerdown'])
      this.domNode.addEventListener(type, () => this.noteSeen(), true)
  }

  private addAdvice(): void {
    const advice = document.createElement('p')
    advice.className = 'kvr-print-window-advice'
    advice.textContent = labels.printWindowAdvice
    this.contentNode.append(advice)
  }

  /**
   * Counts only while the layout tab is in front. As it runs before the field commits, a scale
   * that this same press replaces has not been seen yet.
   */
  private noteSeen(): void {
    if (this.tabs.selectedPage === this.layout) this.layout?.noteSeen()
  }

  /**
   * Prints at once unless the layout differs from what was typed. Then the dialog stays open for
   * another confirmation: at 1 in = 20 in, a diagram grown to 250 in needs 12.5 in of paper, more
   * than one Letter page holds.
   */
  protected override execute(): void {
    const { layout } = this
    if (!layout || this.contents.printsViews || layout.isAsTyped) {
      super.execute()
      return
    }
    // The tab has to be selected first, since `noteSeen` ignores the layout page while another is
    // in front.
    this.tabs.selectPage(layout)
    layout.showDifference()
    this.noteSeen()
  }

  /** Without a view key the whole diagram is to be printed, and its views are offered. */
  show(completionCallback: OnChosen, viewKey?: number): Promise<boolean> {
    const { generation } = kavri.diagramManager
    const views = kavri.diagramManager.getViewDefs()
    // The primary view stands in when no key is given, so a change of primary view counts as
    // another view; without one this is 0.
    const shownView = (viewKey ?? views.find(({ isPrimary }) => isPrimary)?.key) || 0
    // Has to come before the two fields are overwritten. A scale typed for one drawing or view
    // isn't carried over to another.
    if (generation !== this.generation || shownView !== this.shownView) this.layout?.forgetScale()
    this.generation = generation
    this.shownView = shownView
    this.viewKey = viewKey
    this.onExecute = () => {
      // Read once, so that host and callback get the same page; the host hears of it before the
      // callback can start printing.
      const options = this.getOptions()
      kavri.printerAccess?.prepare(this.toScaledPage(options))
      completionCallback(true, options)
    }
    this.onCancel = () => completionCallback(false)
    publish(Topic.closePropertyUI)
    const { contents } = this
    // Set ahead of `refreshLayout`, which reads this box to decide what is measured.
    contents.includeMeasurements.set('value', UserSettings.getSetting('includeFieldMeasurementsPrint'), false)
    contents.showViews(viewKey ? [] : views)
    this.refreshLayout()
    this.refreshTabs()
    this.tabs.selectPage(contents)
    // Comes after `refreshLayout`, so a paper proposed at once meets a layout page that has its
    // size. A later proposal can arrive while the dialog is open.
    kavri.printerAccess?.findPaper((paper) => this.layout?.proposePaper(paper))
    return this.present()
  }

  /** In a field rather than on a tab, so that Enter prints. */
  override focus(): void {
    if (!focusFirst(this.contents.domNode)) super.focus()
  }

  private refreshLayout(afresh = false): void {
    const { includeMeasurements, includeHeader } = this.contents
    const includeFieldMeasurements = includeMeasurements.checked
    const isEmpty = kavri.diagramManager.isDiagramEmpty(
      includeFieldMeasurements ? [] : [layerName.measurement],
    )
    const { viewKey } = this
    // An empty diagram is not measured; its undefined size tells the layout page that there is
    // nothing to scale.
    const box = isEmpty
      ? undefined
      : kavri.diagramManager.getDiagramOutputBBox({ includeFieldMeasurements, viewKey })
    this.size = box && { width: box.Width(), height: box.Height() }
    this.layout?.show(
      { size: this.size, headerHeight: includeHeader.checked ? getHeaderHeight() : 0 },
      afresh,
    )
  }

  /** Views are printed one to a page, so there is no layout to choose. */
  private refreshTabs(): void {
    if (this.layout) this.tabs.enablePage(this.layout, !this.contents.printsViews)
    this.resize()
  }

  /**
   * Page and scale come from the layout page alone, so it exists once both are there. Views have a
   * page each and are never parts of a larger sheet.
   */
  private toScaledPage({ page, scaleFactor }: PrintOptions): ScaledPage | undefined {
    if (!page || !scaleFactor) return undefined
    const { width, height } = page
    return { width, height, isPart: !this.contents.printsViews && this.layout!.pages > 1 }
  }

  private getOptions(): PrintOptions {
    const { contents, layout } = this
    return {
      includeFieldMeasurements: contents.includeMeasurements.checked,
      printBorders: contents.printBorders.checked,
      printAllViews: contents.printAllViews.checked,
      printSelectedViews: contents.printSelectedViews.checked,
      ...(contents.printsViews && { selectedViews: contents.getSelectedViews() }),
      ...(layout && { printHeader: contents.includeHeader.checked }),
      ...(layout && this.size && { printScale: contents.printScale.checked, ...layout.getScale() }),
    }
  }
}
