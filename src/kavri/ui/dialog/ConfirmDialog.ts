import { html, type TemplateResult } from 'lit-html'
import { nls } from '../../nls'
import { Button } from '../Button'
import { focusFirst } from '../focus'
import { Dialog, type DialogOptions } from './Dialog'

export interface ConfirmDialogOptions extends DialogOptions {
  /** Labels of the buttons. */
  buttonOk?: string
  buttonCancel?: string
}

/** A dialog with OK and Cancel. Enter in a field is OK. */
export class ConfirmDialog extends Dialog {
  readonly okButton: Button
  readonly cancelButton: Button

  constructor(options: ConfirmDialogOptions = {}) {
    super(options)
    const bar = this.part('actions')
    const { buttonOk = nls.core.ok, buttonCancel = nls.core.cancel } = options
    this.okButton = this.own(new Button({ label: buttonOk, primary: true, onClick: () => this.execute() }))
    this.cancelButton = this.own(new Button({ label: buttonCancel, onClick: () => this.cancel() }))
    this.okButton.placeAt(bar)
    this.cancelButton.placeAt(bar)
    this.listen<KeyboardEvent>(this.contentNode, 'keydown', (event) => this.onEnter(event))
  }

  override focus(): void {
    if (!focusFirst(this.contentNode)) this.okButton.focus()
  }

  protected override renderFoot(): TemplateResult {
    return html`<div class="kvr-ui-dialog-actions"></div>`
  }

  private onEnter(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return
    event.preventDefault()
    if (this.okButton.disabled || !this.okButton.visible) return
    event.target.blur()
    this.execute()
  }
}
