import { html, nothing, render } from 'lit-html'
import { Widget, type WidgetOptions } from './Widget'

export interface ButtonOptions extends WidgetOptions {
  label?: string
  /** False shows the picture alone; the label is still read out. */
  showLabel?: boolean
  iconClass?: string
  /** The button that a dialog is there for. */
  primary?: boolean
  onClick?(event: MouseEvent): void
}

export class Button extends Widget {
  declare readonly domNode: HTMLButtonElement
  onClick: (event: MouseEvent) => void
  private labelText: string
  private readonly showLabel: boolean
  private iconClasses: string

  constructor(options: ButtonOptions = {}) {
    const button = document.createElement('button')
    button.type = 'button'
    button.setAttribute('form', '')
    super(options, button)
    this.labelText = options.label ?? ''
    this.showLabel = options.showLabel ?? true
    this.iconClasses = options.iconClass ?? ''
    this.onClick = options.onClick ?? (() => {})
    this.addClass(options.primary ? 'kvr-ui-button kvr-ui-primary' : 'kvr-ui-button')
    this.applyOptions(options)
    this.refresh()
    this.listen<MouseEvent>(button, 'click', (event) => this.press(event))
  }

  get label(): string {
    return this.labelText
  }

  set label(label: string) {
    this.labelText = label
    this.refresh()
  }

  get iconClass(): string {
    return this.iconClasses
  }

  set iconClass(iconClass: string) {
    this.iconClasses = iconClass
    this.refresh()
  }

  protected press(event: MouseEvent): void {
    this.onClick(event)
  }

  protected override showDisabled(disabled: boolean): void {
    this.domNode.disabled = disabled
  }

  /** What stands behind the label. */
  protected get mark(): unknown {
    return nothing
  }

  protected refresh(): void {
    const named = this.showLabel && this.labelText
    if (!named && this.labelText) this.domNode.setAttribute('aria-label', this.labelText)
    render(
      html`${this.iconClasses ? html`<span class="kvr-ui-icon ${this.iconClasses}"></span>` : nothing}
        ${named ? html`<span class="kvr-ui-button-label">${this.labelText}</span>` : nothing} ${this.mark}`,
      this.domNode,
    )
  }
}
