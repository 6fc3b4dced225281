import { type ValueOptions, ValueWidget } from './ValueWidget'

export interface SliderOptions extends ValueOptions<number> {
  minimum?: number
  maximum?: number
  step?: number
  /** Report while the knob moves, not only when it is released. */
  intermediateChanges?: boolean
}

export class Slider extends ValueWidget<number> {
  readonly control = document.createElement('input')

  constructor(options: SliderOptions = {}) {
    super(options, document.createElement('span'))
    const { minimum = 0, maximum = 100, step = 1, intermediateChanges } = options
    Object.assign(this.control, {
      type: 'range',
      className: 'kvr-ui-range',
      min: minimum,
      max: maximum,
      step,
    })
    this.addClass('kvr-ui-slider')
    this.domNode.append(this.control)
    this.start({ value: minimum, ...options })
    this.listen(this.control, intermediateChanges ? 'input change' : 'change', () => {
      this.value = this.control.valueAsNumber
    })
  }

  protected show(value: number | null): void {
    this.control.value = String(value ?? this.control.min)
  }
}
