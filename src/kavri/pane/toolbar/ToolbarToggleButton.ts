/*
 * Draws a button that stays pressed or not, inside a span that also holds its label. A click
 * anywhere in the span goes to press, which flips checked and then reports the new state to
 * onClick. Setting checked from code changes only the look and calls no handler.
 */
import { Widget, type WidgetOptions } from '../../ui'

export interface ToolbarToggleButtonOptions extends WidgetOptions {
  key: string
  label: string
  showLabel?: boolean
  checked?: boolean
  onClick?(checked: boolean): void
}

/** The square button of the toolbar. Its picture hangs on the id of the inner button. */
export class ToolbarToggleButton extends Widget {
  readonly label: string
  /**
   * Can be replaced after construction; press reads it at each click.
   */
  onClick: (checked: boolean) => void
  private readonly toolbarButton = document.createElement('button')
  private isChecked = false

  constructor(options: ToolbarToggleButtonOptions) {
    super(options, document.createElement('span'))
    this.label = options.label
    this.onClick = options.onClick ?? (() => {})
    this.addClass('kvr-tbar-btn-container')
    const { toolbarButton } = this
    toolbarButton.type = 'button'
    toolbarButton.setAttribute('form', '')
    toolbarButton.className = 'kvr-toolbar-button'
    toolbarButton.id = `kvr-tbar-btn-${options.key}`
    toolbarButton.setAttribute('aria-label', this.label)
    const labelSpan = document.createElement('span')
    if (options.showLabel) labelSpan.textContent = this.label
    this.domNode.append(toolbarButton, labelSpan)
    this.checked = options.checked ?? false
    // Given options come last, so a tooltip among them wins over the label.
    this.applyOptions({ tooltip: this.label, ...options })
    this.listen(this.domNode, 'click', () => this.press())
  }

  get checked(): boolean {
    return this.isChecked
  }

  set checked(checked: boolean) {
    this.isChecked = checked
    this.toolbarButton.setAttribute('aria-pressed', String(checked))
    this.domNode.classList.toggle('kvr-tbar-btn-container-toggled', checked)
  }

  override focus(): void {
    this.toolbarButton.focus()
  }

  protected override showDisabled(disabled: boolean): void {
    this.toolbarButton.disabled = disabled
    this.domNode.classList.toggle('kvr-tbar-btn-container-disabled', disabled)
  }

  private press(): void {
    // The label still receives clicks while the inner button is disabled.
    if (this.disabled) return
    // Flipped before the handler runs, so the handler can set it back.
    this.checked = !this.checked
    this.onClick(this.checked)
  }
}
