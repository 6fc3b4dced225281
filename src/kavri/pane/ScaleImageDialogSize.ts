import { html } from 'lit-html'
import { nls } from '../nls'
import { id, Limits } from '../tenum'
import { ConfirmDialog, type ConfirmDialogOptions } from '../ui'
import { MeasurementTextBox } from '../widget/MeasurementTextBox'

/** Takes the real size of a feature that the user has marked in a picture. */
export class ScaleImageDialogSize extends ConfirmDialog {
  readonly measurementTextBox = this.own(
    new MeasurementTextBox({
      className: 'kvr-feature-size',
      constraints: { min: Limits.minFeatureSize, max: Limits.maxFeatureSize },
      intermediateChanges: true,
    }),
  )

  constructor(options: ConfirmDialogOptions = {}) {
    super({
      id: id.scaleImageDialogSize,
      title: nls.core.scaleImageDialogTitle,
      className: 'kavri-scale-image-size',
      ...options,
    })
    const { scaleImgSizeInput, scaleImgFeatureSizeTitle } = nls.nlsScaleImage
    const box = this.measurementTextBox
    this.content = html`<p style="width: 475px">${scaleImgSizeInput}</p>
      <label class="kvr-field-row"><span>${scaleImgFeatureSizeTitle}</span>${box.domNode}</label>`
    this.listen(box.control, 'input', () => {
      this.okButton.disabled = !box.isValid() || box.readTyped() === null
    })
  }

  /** Answers the length in feet or metres. */
  show(callback: (isGiven: boolean, length?: number) => void): void {
    this.onExecute = () => callback(true, this.measurementTextBox.readTyped() ?? undefined)
    this.onCancel = () => callback(false)
    this.measurementTextBox.set('value', null, false)
    this.okButton.disabled = true
    void this.present()
  }
}
