/*
 * Wraps a button in a span as a two-state widget: a click writes the inverse of `value`, and
 * `show` mirrors it in `aria-pressed`, null counting as not pressed.
 */
import { Button, type ValueOptions, ValueWidget } from '../ui'

/** A picture that is pressed in or not. */
export class ToggleButton extends ValueWidget<boolean> {
  readonly control: HTMLButtonElement

  constructor({ iconClass, ...options }: ValueOptions<boolean> & { iconClass?: string }) {
    super(options, document.createElement('span'))
    const face = new Button({ iconClass, onClick: () => (this.value = !this.value) })
    this.control = this.own(face).placeAt(this).domNode
    // `show` writes to `control`, so that is set first.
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
