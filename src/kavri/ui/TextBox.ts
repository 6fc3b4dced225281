import { type ValueOptions, ValueWidget } from './ValueWidget'

export interface TextBoxOptions extends ValueOptions<string> {
  maxLength?: number
  placeholder?: string
  /** Report every keystroke, not only the finished text. */
  intermediateChanges?: boolean
}

/** A line of text. */
export class TextBox extends ValueWidget<string> {
  readonly control: HTMLInputElement | HTMLTextAreaElement
  /** The value as the control holds it, which has no line breaks of another kind. */
  private shown = ''

  constructor(options: TextBoxOptions = {}, control?: HTMLTextAreaElement) {
    super(options)
    // Host pages style `input[type=text]`, which would win: without the attribute it is a text field all the same.
    this.control = control ?? document.createElement('input')
    this.control.className = 'kvr-ui-text'
    this.control.autocomplete = 'off'
    if (options.maxLength) this.control.maxLength = options.maxLength
    if (options.placeholder) this.control.placeholder = options.placeholder
    this.addClass('kvr-ui-textbox')
    this.domNode.append(this.control)
    this.start(options)
    // Not on "change": the field says that, too, when its user only looks into another window.
    this.listen(this.control, options.intermediateChanges ? 'input blur' : 'blur', () => this.finish())
    if (!control)
      this.listen<KeyboardEvent>(this.control, 'keydown', ({ key }) => key === 'Enter' && this.finish())
  }

  override get isTyping(): boolean {
    return this.control.value !== this.shown
  }

  override takeTyped(): void {
    this.value = this.control.value
  }

  protected override accept(value: string | null): string {
    return value ?? ''
  }

  protected show(value: string | null): void {
    if (this.control.value !== value) this.control.value = value ?? ''
    this.shown = this.control.value
  }

  private finish(): void {
    if (this.isTyping) this.takeTyped()
  }
}

/** Several lines of text. */
export class TextArea extends TextBox {
  constructor({ rows = 3, ...options }: TextBoxOptions & { rows?: number } = {}) {
    super(options, Object.assign(document.createElement('textarea'), { rows }))
  }
}
