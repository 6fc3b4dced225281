import { Button, type ValueOptions, ValueWidget } from '../ui'

export interface LoopingButtonOptions<V> extends ValueOptions<V> {
  selections?: readonly V[]
  label?: string
}

/** A button that goes to the next value of a list with every click. */
export class LoopingButton<V> extends ValueWidget<V> {
  readonly control: HTMLButtonElement
  selections: readonly V[]

  constructor({ selections = [], label, ...options }: LoopingButtonOptions<V> = {}) {
    super(options, document.createElement('span'))
    this.selections = selections
    this.addClass('kavriLoopingButton')
    const face = this.own(new Button({ label, onClick: () => this.next() })).placeAt(this)
    this.control = face.domNode
    this.start(options)
  }

  /** A value outside the list counts as none; the next click takes the first. */
  protected override accept(value: V | null): V | null {
    return value !== null && this.selections.includes(value) ? value : null
  }

  protected show(): void {}

  private next(): void {
    const { selections, value } = this
    const index = value === null ? -1 : selections.indexOf(value)
    this.value = selections[(index + 1) % selections.length] ?? null
  }
}
