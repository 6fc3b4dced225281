import { html, render } from 'lit-html'
import { isTouchMode } from '../ui'
import { NumberField, type NumberFieldOptions } from './NumberField'

export interface NumberSpinnerOptions extends NumberFieldOptions {
  /** What the arrows and the up and down keys add. */
  smallDelta?: number
  /** What page up and page down add. */
  largeDelta?: number
}

const FIRST_REPEAT_MS = 200
const REPEAT_RATE = 0.7
const SHORTEST_REPEAT_MS = 10

/**
 * A number field with a minus and a plus. The constructor ends with `start`, so a subclass sets its
 * own fields there, before the inherited call, and only declares them.
 */
export class NumberSpinner extends NumberField {
  smallDelta: number
  largeDelta: number
  /** False where an empty field stands for many values, which a step would replace by one that nobody chose. */
  stepsFromEmpty = true
  private repeat: ReturnType<typeof setTimeout> | undefined

  constructor(options: NumberSpinnerOptions = {}) {
    super(options)
    this.smallDelta = options.smallDelta ?? 1
    this.largeDelta = options.largeDelta ?? 10
    this.listen<KeyboardEvent>(this.control, 'keydown', (event) => this.onKey(event))
    this.listen<WheelEvent>(this.control, 'wheel', (event) => this.onWheel(event), { passive: false })
    this.start(options)
  }

  /** The value after a step up or down; an empty field goes to the limit that the step comes from. */
  adjust(value: number | null, step: number): number {
    const { min, max } = this.constraints
    if (value === null) return step > 0 ? min : max
    return Math.max(min, Math.min(value + step, max))
  }

  override destroy(): void {
    clearTimeout(this.repeat)
    super.destroy()
  }

  protected override buildParts(): void {
    this.addClass('kavriNumberSpinner')
    this.control.setAttribute('role', 'spinbutton')
    const arrow = (className: string, step: 1 | -1) =>
      html`<div
        class="kavriArrowButton ${className}"
        aria-hidden="true"
        @pointerdown=${(event: PointerEvent) => this.onArrow(event, step)}
      ></div>`
    render(
      html`<div class="kavriSpinnerButtonContainer">
          <input class="kavriSpinnerButtonInner" form="" readonly tabindex="-1" aria-hidden="true" />
          ${arrow('kavriUpArrowButton', 1)} ${arrow('kavriDownArrowButton', -1)}
        </div>
        <div class="kavriInputContainer">${this.control}</div>`,
      this.domNode,
    )
  }

  /** The style sheet fits the type to the length of the text. */
  override validate(): void {
    super.validate()
    this.control.style.setProperty('--kvr-characters', String(this.control.value.length || 1))
  }

  protected override show(value: number | null): void {
    super.show(value)
    if (value === null) this.control.removeAttribute('aria-valuenow')
    else this.control.setAttribute('aria-valuenow', String(value))
  }

  /** Steps from what stands in the field, typed or not. */
  private step(delta: number): void {
    const from = this.readTyped() ?? this.value
    if (this.disabled || delta === 0 || (from === null && !this.stepsFromEmpty)) return
    this.value = this.adjust(from, delta)
  }

  private onArrow(event: PointerEvent, direction: 1 | -1): void {
    event.preventDefault()
    if (event.button !== 0 || this.disabled) return
    if (!isTouchMode()) this.focus()
    const arrow = event.currentTarget as HTMLElement
    arrow.setPointerCapture(event.pointerId)
    let delay = FIRST_REPEAT_MS
    const again = () => {
      this.step(direction * this.smallDelta)
      this.repeat = setTimeout(again, delay)
      delay = Math.max(SHORTEST_REPEAT_MS, delay * REPEAT_RATE)
    }
    again()
    arrow.addEventListener('lostpointercapture', () => clearTimeout(this.repeat), { once: true })
  }

  private onKey(event: KeyboardEvent): void {
    const steps: Record<string, number> = {
      ArrowUp: this.smallDelta,
      ArrowDown: -this.smallDelta,
      PageUp: this.largeDelta,
      PageDown: -this.largeDelta,
    }
    const delta = steps[event.key]
    if (delta === undefined) return
    event.preventDefault()
    this.step(delta)
  }

  private onWheel(event: WheelEvent): void {
    if (document.activeElement !== this.control) return
    event.preventDefault()
    this.step(event.deltaY < 0 ? this.smallDelta : -this.smallDelta)
  }
}
