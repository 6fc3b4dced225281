import { html } from 'lit-html'
import { nls } from '../nls'
import { ConfirmDialog } from '../ui'

const texts = nls.nlsXYMeasurementMarkerGrid

/** Tells which rows of measured points can't be recorded. Only its own button drops them, not Escape. */
export class OpenRowsDialog extends ConfirmDialog {
  private onAnswer: (isDropped: boolean) => void = () => {}

  constructor() {
    super({
      title: texts.openRowsTitle,
      buttonOk: texts.correctRows,
      buttonCancel: texts.dropRows,
    })
    this.cancelButton.onClick = () => this.answer(true)
    // The browser would take back what was typed last, which is in the rows behind the question.
    this.listen<KeyboardEvent>(this.domNode, 'keydown', (event) => {
      if ((event.ctrlKey || event.metaKey) && /^[zy]$/i.test(event.key)) event.preventDefault()
    })
  }

  show(rows: readonly string[], onAnswer: (isDropped: boolean) => void): void {
    this.onAnswer = onAnswer
    this.content = html`<div style="width: 400px">
      <p>${texts.openRowsMessage}</p>
      <ul style="margin-bottom: 1em">${rows.map((row) => html`<li>${row}</li>`)}</ul>
      <p>${texts.dropRowsMessage}</p>
    </div>`
    void this.present()
  }

  protected override execute(): void {
    this.answer(false)
  }

  protected override cancel(): void {
    this.answer(false)
  }

  /** Who wants to correct a row gets the focus there. */
  private answer(isDropped: boolean): void {
    if (!this.showing) return
    this.refocus = isDropped
    void this.hide()
    this.onAnswer(isDropped)
  }
}
