import { html } from 'lit-html'
import { kavri } from '../kavri'
import { nls } from '../nls'
import { asView } from '../shape/roles'
import { id } from '../tenum'
import { ConfirmDialog, type ConfirmDialogOptions, TextBox } from '../ui'

const MAX_NAME_LENGTH = 24

/** Gives a view another name. */
export class ViewNameDialog extends ConfirmDialog {
  readonly viewNameSelector = this.own(
    new TextBox({ className: 'kavriTextSelector', maxLength: MAX_NAME_LENGTH, intermediateChanges: true }),
  )
  private viewShape: SVGElement | undefined

  constructor(options: ConfirmDialogOptions = {}) {
    super({ id: id.viewNameDialog, title: nls.core.viewNameDialogTitle, ...options })
    this.content = html`<p style="width: 475px">${nls.core.viewNameInput}</p>
      <label class="kvr-field-row"><span>${nls.core.viewName}</span>${this.viewNameSelector.domNode}</label>`
    this.viewNameSelector.onChange = (name) => (this.okButton.disabled = !name?.trim())
  }

  setViewShape(viewShape: SVGElement): void {
    this.viewShape = viewShape
  }

  /** `callback` runs when the dialog has been answered, either way. */
  show(callback: () => void): void {
    this.onExecute = () => {
      this.rename()
      callback()
    }
    this.onCancel = callback
    this.okButton.disabled = true
    if (this.viewShape) this.viewNameSelector.value = asView(this.viewShape)?.getViewState().name ?? ''
    void this.present()
    this.viewNameSelector.control.select()
  }

  private rename(): void {
    if (!this.viewShape) return
    const { value } = this.viewNameSelector
    kavri.transactor.changeAttributeShapes([this.viewShape], { attributeName: 'Name', value })
  }
}
