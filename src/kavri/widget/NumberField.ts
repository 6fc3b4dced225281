import type { Refusal } from '../diagram/transactor/attributes'
import { format, nls } from '../nls'
import {
  hideTip,
  isTouchMode,
  type Place,
  selectUntilPressed,
  showTip,
  type ValueOptions,
  ValueWidget,
} from '../ui'
import { features } from '../utility/Compatibility'
import { isUnsureNumber } from '../utility/unsureNumber'
import { _MixinSetBlurValue } from './_MixinSetBlurValue'
import { formatNumber, parseNumber, writeDecimalSign } from './numberText'

export interface Limits {
  min?: number
  max?: number
}

export interface NumberFieldOptions extends ValueOptions<number> {
  constraints?: Limits
  /** Report while the user types, not only the finished text. */
  intermediateChanges?: boolean
  promptMessage?: string
}

export type FieldState = '' | 'Incomplete' | 'Error'

/** A field for a number between limits. What is no number, or lies outside them, isn't reported. */
export class NumberField extends ValueWidget<number> {
  readonly control = document.createElement('input')
  state: FieldState = ''
  promptMessage: string
  private limits: Required<Limits> = { min: 0, max: 1_000_000 }
  /** Where messages leave free what the user needs to see. */
  protected readonly messagePlace: Place = 'above'
  private typing = false
  private readonly commit: () => void
  /** A value within the limits that didn't do nevertheless; it stays in the field until another is set. */
  private refused?: { text: string; message: string }

  constructor(options: NumberFieldOptions = {}) {
    super(options)
    this.promptMessage = options.promptMessage ?? ''
    this.control.className = 'kvr-ui-text'
    this.control.autocomplete = 'off'
    this.addClass('kvr-ui-textbox')
    this.buildParts()
    this.commit = _MixinSetBlurValue(this)
    this.listen(this.control, 'input', () => this.onInput(options.intermediateChanges === true))
    const selectText = selectUntilPressed(this, this.control)
    this.listen(this.control, 'focus', () => {
      selectText(this.control)
      this.validate()
    })
    this.listen(this.control, 'blur', () => this.onBlur())
    this.listen<KeyboardEvent>(this.control, 'keydown', ({ key }) => key === 'Enter' && this.onEnter())
    this.listen(this.control, 'keydown', writeDecimalSign)
    this.openToTouch()
  }

  /** Missing limits take their defaults. */
  get constraints(): Required<Limits> {
    return this.limits
  }

  set constraints(limits: Limits) {
    this.limits = this.completeLimits(limits)
    this.validate()
  }

  parse(text: string): number {
    return parseNumber(text)
  }

  format(value: number): string {
    return formatNumber(value)
  }

  getErrorMessage(): string {
    return ''
  }

  getRangeMessage(): string {
    const { min, max } = this.limits
    return format(nls.nlsNumberSpinner.rangeMessage, { min: this.format(min), max: this.format(max) })
  }

  /** What stands in the field, if it is a number. */
  readTyped(): number | null {
    const typed = this.parse(this.control.value)
    return Number.isFinite(typed) ? typed : null
  }

  /** Something has been typed that isn't the value yet. */
  get isEdited(): boolean {
    return this.control.value !== this.textOf(this.value)
  }

  override get isTyping(): boolean {
    const typed = this.readTyped()
    return this.isEdited && typed !== null && typed !== this.value && this.isValid()
  }

  override takeTyped(): void {
    this.typing = true
    this.commit()
    this.typing = false
  }

  isValid(): boolean {
    const typed = this.readTyped()
    return this.disabled || (typed === null ? !this.control.value.trim() : this.isInRange(typed))
  }

  /** Whether it holds a number within its limits. If not, it takes the focus and says what it needs. */
  demand(): boolean {
    if (this.disabled || (this.readTyped() !== null && this.isValid())) return true
    this.control.focus()
    this.showError()
    return false
  }

  /** Says why the value that was typed has not been taken. */
  refuse(value: number, reason: Refusal): void {
    const { outsideMessage, refusedMessage } = nls.nlsNumberSpinner
    const message = reason === 'outside' ? outsideMessage : refusedMessage
    this.set('value', value, false)
    this.refused = { text: this.control.value, message }
    this.validate()
  }

  /** Brings state and message in line with the text of the field. */
  validate(): void {
    const empty = !this.control.value.trim()
    const valid = this.isValid()
    this.state = !valid ? 'Error' : empty && this.promptMessage ? 'Incomplete' : ''
    this.domNode.classList.toggle('kvr-ui-error', !valid)
    this.control.setAttribute('aria-invalid', String(!valid))
    if (document.activeElement === this.control) this.showMessage()
  }

  override destroy(): void {
    hideTip(this.domNode)
    super.destroy()
  }

  /** A field that can't be used has no errors. */
  protected override showDisabled(disabled: boolean): void {
    super.showDisabled(disabled)
    this.validate()
  }

  /** Limits first, so that the value is checked against them. */
  protected override start({ constraints = {}, ...options }: NumberFieldOptions): void {
    this.constraints = constraints
    super.start(options)
  }

  /** Puts the text field into the widget. */
  protected buildParts(): void {
    this.domNode.append(this.control)
  }

  protected completeLimits({ min, max }: Limits): Required<Limits> {
    const lowest = typeof min === 'number' && !Number.isNaN(min) ? min : 0
    const highest = typeof max === 'number' && !Number.isNaN(max) ? max : 1_000_000
    return { min: lowest, max: Math.max(lowest, highest) }
  }

  protected isInRange(value: number): boolean {
    return value >= this.limits.min && value <= this.limits.max && this.format(value) !== this.refused?.text
  }

  protected override accept(value: number | null): number | null {
    return Number.isFinite(value) ? value : null
  }

  protected show(value: number | null): void {
    if (!this.typing) {
      this.refused = undefined
      this.showText(this.textOf(value))
    }
    this.validate()
  }

  /** What is typed next takes the place of a text that the user hasn't typed. */
  private showText(text: string): void {
    if (this.control.value === text) return
    this.control.value = text
    if (document.activeElement === this.control) this.control.select()
  }

  protected override report(value: number | null): void {
    super.report(this.state ? null : value)
  }

  private textOf(value: number | null): string {
    return value === null ? '' : this.format(value)
  }

  private showError(): void {
    const typed = this.readTyped()
    const isRefused = typed !== null && this.format(typed) === this.refused?.text
    const message = isRefused
      ? this.refused!.message
      : (typed === null && this.explainUnread()) || this.getRangeMessage()
    showTip(this.domNode, message, { place: this.messagePlace, isError: true })
  }

  private explainUnread(): string {
    return isUnsureNumber(this.control.value) ? nls.nlsNumberSpinner.unsureMessage : this.getErrorMessage()
  }

  private showMessage(): void {
    const place = this.messagePlace
    if (this.state === 'Error') this.showError()
    else if (this.state === 'Incomplete') showTip(this.domNode, this.promptMessage, { place })
    else hideTip(this.domNode)
  }

  private onInput(report: boolean): void {
    this.typing = true
    if (report) this.value = this.readTyped()
    this.typing = false
    this.validate()
  }

  /** What was typed is committed by now; it is shown as the field writes it, unless it is wrong. */
  private onBlur(): void {
    hideTip(this.domNode)
    this.typing = this.state === 'Error'
    this.set('value', this.typing ? this.readTyped() : this.value, false)
    this.typing = false
  }

  /** Committed too; the next thing typed replaces it. */
  private onEnter(): void {
    if (this.state !== 'Error') this.show(this.value)
    this.control.select()
  }

  /** In a browser on a touch screen, a field that gets the focus by itself mustn't raise the keyboard. */
  private openToTouch(): void {
    const close = () => (this.control.readOnly = isTouchMode() && !features.desktopRuntime)
    this.listen(this.control, 'pointerdown keydown keypress', () => (this.control.readOnly = false))
    this.listen(this.control, 'blur', close)
    close()
  }
}
