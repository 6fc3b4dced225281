/*
 * Asks for the size, margin, resolution and format of a picture, and hands them to a callback as
 * one object. The controls are made once and keep their values from one showing to the next.
 * `configure` sets the target and some of the values and renders the rows anew, so it belongs
 * before `show`. On OK, `execute` first has the number fields tested; after that the values are
 * read from the controls and passed on.
 */
import { html, render } from 'lit-html'
import { nls } from '../../nls'
import { type ExportTarget, exportTarget } from '../../tenum'
import { CheckBox, ConfirmDialog, type DialogOptions, Select, type ValueWidget } from '../../ui'
import { NumberSpinner } from '../../widget/NumberSpinner'
import { optionRow } from '../optionRow'

export interface ExportImageOptions {
  /** Pixels. */
  width: number | null
  /**
   * Null, as for the width, when the field holds no number.
   */
  height: number | null
  margin: number | null
  /** Pixels for each inch. */
  resolutionPixels: number
  format: string
  includeFieldMeasurements: boolean
}

/** Without options: the user doesn't want a picture. */
type OnChosen = (exported: boolean, options?: ExportImageOptions) => void

const labels = nls.nlsExportImageOptionsDialog
const PNG = 'image/png'
const steps = { smallDelta: 10, largeDelta: 100 }
/**
 * Shared by width and height, in pixels.
 */
const sizes = { ...steps, value: 1200, constraints: { min: 10, max: 10000 } }

/** Asks how a picture of the diagram is to be made, for a file or the clipboard. */
export class ExportImageOptionsDialog extends ConfirmDialog {
  target: ExportTarget = exportTarget.file
  private readonly controls = {
    width: new NumberSpinner({ id: 'kvr-widthSpinner', ...sizes, onChange: () => this.setMaxMargin() }),
    height: new NumberSpinner({ id: 'kvr-heightSpinner', ...sizes, onChange: () => this.setMaxMargin() }),
    margin: new NumberSpinner({
      id: 'kvr-marginSpinner',
      ...steps,
      value: 10,
      constraints: { min: 0, max: 300 },
    }),
    resolution: new Select({
      id: 'kvr-resolutionSelect',
      value: '150',
      options: [
        { value: '300', label: labels.resolutionHigh },
        { value: '150', label: labels.resolutionMedium },
        { value: '75', label: labels.resolutionLow },
      ],
    }),
    format: new Select({
      id: 'kvr-formatSelect',
      options: [
        { value: PNG, label: 'PNG' },
        { value: 'image/jpeg', label: 'JPEG' },
      ],
    }),
    includeMeasurements: new CheckBox({ id: 'kvr-export-measurementsCheck' }),
  }

  constructor(options: DialogOptions = {}) {
    super(options)
    this.addClass('kavri-export-image-options-dialog')
    // The controls are fields of this class and don't exist until `super()` has returned, so they
    // are taken over and rendered here.
    for (const control of Object.values(this.controls)) this.own(control)
    this.render()
  }

  /** Sets the controls that `values` names, and the title. */
  configure(target: ExportTarget, values: Readonly<Record<string, unknown>> = {}): void {
    this.target = target
    // The title belongs to the dialog itself, and the resolution may come as a number while the
    // options of its list are strings: 75 has to become "75" to match one. The other values go to
    // their controls as they are.
    const { title, resolution, ...others } = values
    if (title !== undefined) this.title = String(title)
    if (resolution !== undefined) this.controls.resolution.value = String(resolution)
    // Names without a control are ignored. `Object.hasOwn` also keeps out inherited names such as
    // `toString`, which a plain `in` would let through.
    for (const [name, value] of Object.entries(others))
      if (Object.hasOwn(this.controls, name))
        (this.controls[name as keyof typeof this.controls] as ValueWidget<unknown>).value = value
    this.render()
  }

  show(completionCallback: OnChosen): Promise<boolean> {
    // Both callbacks are replaced at each showing, so an answer goes to the latest caller. The
    // options are gathered when the user confirms, not when the dialog opens.
    this.onExecute = () => completionCallback(true, this.getOptions())
    this.onCancel = () => completionCallback(false)
    return this.present()
  }

  protected override execute(): void {
    const { width, height, margin } = this.controls
    // `every` stops at the first field that fails, so one field is reported at a time. Without
    // `super.execute()` the dialog gives no answer.
    if ([width, height, margin].every((field) => field.demand())) super.execute()
  }

  private getOptions(): ExportImageOptions {
    // For the clipboard the chosen format is disregarded, though its hidden control keeps it for a
    // later export to a file. PNG also stands in when no format is chosen.
    const { width, height, margin, resolution, format, includeMeasurements } = this.controls
    return {
      width: width.value,
      height: height.value,
      margin: margin.value,
      resolutionPixels: Number(resolution.value),
      format: this.target === exportTarget.clipboard ? PNG : (format.value ?? PNG),
      includeFieldMeasurements: includeMeasurements.checked,
    }
  }

  /** Something of the drawing must be left between the margins. */
  private setMaxMargin(): void {
    const { width, height, margin } = this.controls
    // While one side has no number, the earlier limit stays.
    if (width.value === null || height.value === null) return
    // Half of the shorter side, rounded down: 1200 by 45 gives 22, which leaves one pixel between
    // two margins. A larger picture raises the limit again but doesn't bring back a margin that
    // was cut.
    const max = Math.floor(Math.min(width.value, height.value) / 2)
    margin.constraints = { min: 0, max }
    if (margin.value !== null && margin.value > max) margin.value = max
  }

  private render(): void {
    const { width, height, margin, resolution, format, includeMeasurements } = this.controls
    const inPixels = (label: string) => `${label} (${labels.pixels})`
    // The clipboard only takes PNG, and keeps no resolution.
    const hidden = this.target !== exportTarget.file
    // Rendering again into the same node updates the rows in place, around the same controls.
    render(
      html`<div class="kvr-option-columns">
        <div>
          <h3>${labels.imageSize}</h3>
          ${optionRow(inPixels(labels.width), width)} ${optionRow(inPixels(labels.height), height)}
          ${optionRow(inPixels(labels.margin), margin)}
        </div>
        <div>
          ${optionRow(labels.resolution, resolution, { id: 'kvr-imageResolutionRow', hidden })}
          ${optionRow(labels.format, format, { id: 'kvr-imageFormatRow', hidden })}
          ${optionRow(labels.showMeasurementItems, includeMeasurements)}
        </div>
      </div>`,
      this.contentNode,
    )
  }
}
