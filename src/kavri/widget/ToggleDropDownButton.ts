import { DropDownButton } from '../ui'

/** A drop-down button that looks pressed while one of its tools is at work. */
export class ToggleDropDownButton extends DropDownButton {
  private isChecked = false

  get checked(): boolean {
    return this.isChecked
  }

  set checked(checked: boolean) {
    this.isChecked = checked
    this.domNode.classList.toggle('kvr-ui-checked', checked)
  }
}
