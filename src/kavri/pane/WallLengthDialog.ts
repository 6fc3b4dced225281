import { html, type TemplateResult } from 'lit-html'
import { nls } from '../nls'
import type { WallQuestion } from '../shape/structure/building/drawing'
import { id, Limits } from '../tenum'
import { Button, CheckBox, Dialog, type DialogOptions } from '../ui'
import { Measurement } from '../utility/Measurement'
import { MeasurementSpinner } from '../widget/MeasurementSpinner'

/** Takes the length of each wall of a measured structure, and steers its drawing. */
export class WallLengthDialog extends Dialog {
  readonly measurementTextBox = this.own(
    new MeasurementSpinner({
      className: 'kvr-wall-length',
      delta: 'major',
      constraints: { min: Limits.minFeatureSize, max: Limits.maxFeatureSize },
      label: nls.nlsWallLengthDialog.wallLengthInputTitle,
    }),
  )
  readonly exteriorCheckbox = this.own(new CheckBox({ className: 'kavriWallLengthExteriorSelector' }))
  readonly doneButton = this.button(nls.nlsWallLengthDialog.stopDrawing, () => this.onDone())
  readonly redrawButton = this.button(nls.nlsWallLengthDialog.redrawWall, () => this.onRedraw())
  readonly continueButton = this.button(nls.nlsWallLengthDialog.drawNextWall, () => this.onContinue(), true)
  private question: WallQuestion | undefined
  /** The length that the question began with, as it was shown. */
  private drawnLength = ''

  constructor(options: DialogOptions = {}) {
    super({
      id: id.wallLengthDialog,
      title: nls.core.wallLengthDialogTitle,
      className: 'kavri-wall-length',
      ...options,
    })
    const { wallLengthInputTitle, exterior } = nls.nlsWallLengthDialog
    this.content = html`<div class="kvr-field-row">
      <span>${wallLengthInputTitle}</span>${this.measurementTextBox.domNode}
      <label for=${this.exteriorCheckbox.control.id}>${exterior}</label>${this.exteriorCheckbox.domNode}
    </div>`
    this.part('actions').append(
      this.doneButton.domNode,
      this.redrawButton.domNode,
      this.continueButton.domNode,
    )
    this.listen<KeyboardEvent>(this.domNode, 'keydown', (event) => this.onWallKey(event), { capture: true })
  }

  /** Begins with the length of the wall as it has been drawn. */
  show(question: WallQuestion): void {
    this.question = question
    const inches = question.getLength(this.exteriorCheckbox.checked)
    this.measurementTextBox.set('value', Measurement.convertFromStandardUnits(inches), false)
    this.drawnLength = this.measurementTextBox.control.value
    this.redrawButton.disabled = !question.redraw
    void this.present(true, question.getDialogPosition)
  }

  /** The drawing ends in the middle of the question, as when it is saved: a length that was typed still counts. */
  endQuestion(): void {
    const { question, measurementTextBox: field } = this
    this.question = undefined
    const length = field.control.value !== this.drawnLength && field.isValid() ? field.readTyped() : null
    if (length !== null)
      question?.setLength(Measurement.convertToStandardUnits(length), this.exteriorCheckbox.checked)
    void this.hide()
  }

  protected override renderFoot(): TemplateResult {
    return html`<div class="kvr-ui-dialog-actions"></div>`
  }

  private button(label: string, onClick: () => void, primary = false): Button {
    return this.own(new Button({ label, onClick, primary }))
  }

  /** Draw Next Wall. A length that isn't valid is refused: the wall would silently keep the one it was drawn with. */
  private onContinue(): void {
    if (!this.measurementTextBox.demand()) return
    const length = this.measurementTextBox.readTyped()!
    const inches = Measurement.convertToStandardUnits(length)
    if (this.question?.setLength(inches, this.exteriorCheckbox.checked) === false)
      this.measurementTextBox.refuse(length, 'outside')
    else this.leave()
  }

  private onDone(): void {
    this.leave()?.stop()
  }

  private onRedraw(): void {
    this.leave()?.redraw?.()
  }

  private leave(): WallQuestion | undefined {
    const { question } = this
    this.question = undefined
    void this.hide()
    return question
  }

  private onWallKey(event: KeyboardEvent): void {
    const isOnButton = event.target instanceof HTMLButtonElement
    if (event.key === 'Escape') this.onRedraw()
    else if (event.key === 'Enter' && !isOnButton) this.onContinue()
    else return
    event.preventDefault()
    event.stopPropagation()
  }
}
