import { html, render, type TemplateResult } from 'lit-html'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { asView, type ViewState } from '../../shape/roles'
import { CheckBox, type TabPage, Widget } from '../../ui'
import { optionRow } from '../optionRow'

const labels = nls.nlsPrintOptionsDialog

/** Whether the view shows anything that can be printed. */
export function hasContent({ key }: ViewState): boolean {
  const view = kavri.diagramManager.findViewShapeByKey(key)
  return asView(view)?.shapesInRect() === true
}

/** What goes on paper besides the drawing, and which views. */
export class ContentsPage extends Widget implements TabPage {
  readonly title = labels.contents
  readonly printBorders = this.check('kvr-print-border')
  readonly printScale = this.check('kvr-print-scale')
  readonly includeMeasurements = this.check('kvr-print-measurementsCheck', () => {
    this.refreshViews()
    this.onMeasurementsChange()
  })
  readonly includeHeader = this.check('kvr-print-include-hdr', () => this.onHeaderChange())
  readonly printAllViews = this.check('kvr-print-all-views', () =>
    this.onViewsChosen(this.printSelectedViews),
  )
  readonly printSelectedViews = this.check('kvr-print-selected-views', () =>
    this.onViewsChosen(this.printAllViews),
  )
  onMeasurementsChange: () => void = () => {}
  onHeaderChange: () => void = () => {}
  onViewsChange: () => void = () => {}
  private readonly views = new Map<number, CheckBox>()
  private viewStates: ViewState[] = []

  constructor(
    /** Pages can be laid out, so that scale and header make sense. */
    private readonly layoutsEnabled: boolean,
  ) {
    super({ id: 'kvr-print-contents-page' })
    this.includeHeader.set('value', true, false)
    this.render()
  }

  get printsViews(): boolean {
    return this.printAllViews.checked || this.printSelectedViews.checked
  }

  /** The views to print, in the order of the diagram. */
  getSelectedViews(): ViewState[] {
    return this.viewStates.filter(({ key }) => this.printAllViews.checked || this.views.get(key)?.checked)
  }

  /** Offers the views of the diagram; without any, none stays chosen. */
  showViews(views: ViewState[]): void {
    const keys = new Set(views.map(({ key }) => key))
    for (const [key, check] of this.views)
      if (!keys.has(key)) {
        check.destroy()
        this.views.delete(key)
      }
    for (const key of keys) if (!this.views.has(key)) this.views.set(key, this.checkOfView(key))
    this.viewStates = views
    if (!views.length) this.printAllViews.checked = this.printSelectedViews.checked = false
    this.refreshViews()
    for (const check of this.views.values()) if (check.disabled) check.checked = false
  }

  /** A view with nothing to print can't be chosen. */
  private refreshViews(): void {
    for (const view of this.viewStates)
      this.views.get(view.key)!.disabled = !this.includeMeasurements.checked && !hasContent(view)
    this.render()
  }

  private onViewsChosen(other: CheckBox): void {
    if (this.printAllViews.checked && this.printSelectedViews.checked) other.set('checked', false, false)
    this.render()
    this.onViewsChange()
  }

  private check(id: string, onChange?: () => void): CheckBox {
    return this.own(new CheckBox({ id, onChange }))
  }

  private checkOfView(key: number): CheckBox {
    const check = this.check(`viewPrintOption${key}`)
    Object.assign(check.control, { name: `view${key}`, value: String(key) })
    return check
  }

  private render(): void {
    const withHeader = this.layoutsEnabled && kavri.printHeaderConfiguration
    render(
      html`<div id="kvr-print-content-container">
        ${optionRow(labels.printBorderLines, this.printBorders)}
        ${optionRow(labels.printScale, this.printScale, { id: 'kvr-print-scale-div', hidden: !this.layoutsEnabled })}
        ${optionRow(labels.showMeasurementItems, this.includeMeasurements)}
        ${optionRow(labels.printHeader, this.includeHeader, { labelId: 'kvr-print-hdr-lbl', hidden: !withHeader })}
        <div ?hidden=${!this.viewStates.length}>${this.viewOptions()}</div>
      </div>`,
      this.domNode,
    )
  }

  private viewOptions(): TemplateResult {
    const rows = this.viewStates.map(({ key, name }) => {
      const check = this.views.get(key)!
      const label = check.disabled ? `${name} (${labels.noPrintableContent})` : name
      return optionRow(label, check, { id: `viewDiv${key}` })
    })
    return html`${optionRow(labels.printAllViews, this.printAllViews, { labelId: 'kvr-print-all-views-lbl' })}
      ${optionRow(labels.printSelectedViews, this.printSelectedViews, { labelId: 'kvr-print-selected-views-lbl' })}
      <fieldset class="option-fieldset" ?hidden=${!this.printSelectedViews.checked}>
        <legend>${labels.selectViews}</legend>
        <div id="kvr-print-views-container">${rows}</div>
      </fieldset>`
  }
}
