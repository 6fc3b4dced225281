import { Button, DropDownButton, type DropDownButtonOptions, type ValueOptions, ValueWidget } from '../ui'

/** A picture that is pressed in or not. */
export class ToggleButton extends ValueWidget<boolean> {
  readonly control: HTMLButtonElement

  constructor({ iconClass, ...options }: ValueOptions<boolean> & { iconClass?: string }) {
    super(options, document.createElement('span'))
    const face = new Button({ iconClass, onClick: () => (this.value = !this.value) })
    this.control = this.own(face).placeAt(this).domNode
    this.start({ value: false, ...options })
  }

  get checked(): boolean {
    return this.value === true
  }

  set checked(checked: boolean) {
    this.value = checked
  }

  protected show(value: boolean | null): void {
    this.control.setAttribute('aria-pressed', String(value === true))
  }
}

export interface ToggleDropDownButtonOptions extends DropDownButtonOptions {
  checked?: boolean
}

/** A drop-down button that can look pressed, as long as one of its tools is in use. */
export class ToggleDropDownButton extends DropDownButton {
  private isChecked = false

  constructor(options: ToggleDropDownButtonOptions = {}) {
    super(options)
    this.checked = options.checked ?? false
  }

  get checked(): boolean {
    return this.isChecked
  }

  set checked(checked: boolean) {
    this.isChecked = checked
    this.domNode.classList.toggle('kvr-ui-checked', checked)
  }
}
