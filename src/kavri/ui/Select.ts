import { html, render } from 'lit-html'
import { type ValueOptions, ValueWidget } from './ValueWidget'

export interface SelectOption {
  value: string
  label: string
  disabled?: boolean
  /** Shown when it is the value, but not offered. */
  hidden?: boolean
}

export interface SelectOptions extends ValueOptions<string> {
  options?: readonly SelectOption[]
}

/** One of a list; a value that isn't in the list shows as none. */
export class Select extends ValueWidget<string> {
  readonly control = document.createElement('select')
  private list: readonly SelectOption[] = []

  constructor({ options = [], ...rest }: SelectOptions = {}) {
    super(rest, document.createElement('span'))
    this.control.className = 'kvr-ui-select'
    this.addClass('kvr-ui-selectbox')
    this.domNode.append(this.control)
    this.options = options
    this.start({ value: options[0]?.value ?? null, ...rest })
    this.listen(this.control, 'change', () => (this.value = this.control.value))
  }

  get options(): readonly SelectOption[] {
    return this.list
  }

  set options(options: readonly SelectOption[]) {
    this.list = options
    const option = ({ value, label, disabled, hidden }: SelectOption) =>
      html`<option value=${value} ?disabled=${disabled} ?hidden=${hidden}>${label}</option>`
    render(options.map(option), this.control)
    this.show(this.value)
  }

  protected show(value: string | null): void {
    this.control.value = value ?? ''
  }
}
