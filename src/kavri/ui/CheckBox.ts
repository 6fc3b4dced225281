import { type ValueOptions, ValueWidget } from './ValueWidget'

/** Checked is true; no value shows as unchecked. */
export class CheckBox extends ValueWidget<boolean> {
  readonly control = document.createElement('input')

  constructor(options: ValueOptions<boolean> = {}) {
    super(options, document.createElement('span'))
    this.control.type = 'checkbox'
    this.control.className = 'kvr-ui-check'
    this.control.id = `${this.id}-box`
    this.addClass('kvr-ui-checkbox')
    this.domNode.append(this.control)
    this.start({ value: false, ...options })
    this.listen(this.control, 'change', () => (this.value = this.control.checked))
  }

  get checked(): boolean {
    return this.value === true
  }

  set checked(checked: boolean) {
    this.value = checked
  }

  protected show(value: boolean | null): void {
    this.control.checked = value === true
  }
}
