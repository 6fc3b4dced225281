import { html, type TemplateResult } from 'lit-html'
import { nls } from '../../nls'
import { ConfirmDialog, type ConfirmDialogOptions } from './ConfirmDialog'

/** An error with its icon and one button, Close. */
export class ErrorDialog extends ConfirmDialog {
  constructor(options: ConfirmDialogOptions = {}) {
    super({ ...options, buttonOk: nls.core.buttonClose })
    this.addClass('kvr-ui-error-dialog')
    this.domNode.setAttribute('role', 'alertdialog')
    this.cancelButton.visible = false
  }

  protected override renderBody(): TemplateResult {
    return html`<div class="kvr-ui-error-dialog-body">
      <div class="kvr-ui-error-dialog-icon" aria-hidden="true"></div>
      <div class="kvr-ui-dialog-content"></div>
    </div>`
  }
}
