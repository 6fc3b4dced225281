import { Button, type ButtonOptions } from './Button'

export interface ToggleButtonOptions extends ButtonOptions {
  checked?: boolean
  onChange?(checked: boolean): void
}

/** A button that stays pressed. */
export class ToggleButton extends Button {
  onChange: (checked: boolean) => void
  private isChecked = false

  constructor(options: ToggleButtonOptions = {}) {
    super(options)
    this.onChange = () => {}
    this.checked = options.checked ?? false
    this.onChange = options.onChange ?? this.onChange
  }

  get checked(): boolean {
    return this.isChecked
  }

  set checked(checked: boolean) {
    const changed = checked !== this.isChecked
    this.isChecked = checked
    this.domNode.setAttribute('aria-pressed', String(checked))
    if (changed && this.reporting) this.onChange(checked)
  }

  protected override press(event: MouseEvent): void {
    this.checked = !this.checked
    super.press(event)
  }
}
