import { html } from 'lit-html'
import { nls } from '../nls'
import { id, Limits } from '../tenum'
import { ConfirmDialog, type ConfirmDialogOptions, type DialogPosition } from '../ui'
import { MeasurementTextBox } from '../widget/MeasurementTextBox'

const GAP = 10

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

  /** Answers the length in feet or metres. What the user has marked stays in sight. */
  show(callback: (isGiven: boolean, length?: number) => void, marked?: Element): void {
    this.onExecute = () => callback(true, this.measurementTextBox.value ?? undefined)
    this.onCancel = () => callback(false)
    this.measurementTextBox.set('value', null, false)
    this.okButton.disabled = true
    void this.present(true, marked && clearOf(marked))
  }
}

/** Below the element or above it; nothing when there is no room. */
function clearOf(marked: Element): DialogPosition {
  const { left, right, top, bottom } = marked.getBoundingClientRect()
  return ({ l, t, w, h }, width, height) => {
    const x = Math.max(l, Math.min((left + right - width) / 2, l + w - width))
    const y = [bottom + GAP, top - GAP - height].find((y) => y >= t && y + height <= t + h)
    return y === undefined ? null : { x, y }
  }
}
