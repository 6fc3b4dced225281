import { html, nothing, type TemplateResult } from 'lit-html'
import { AsyncDirective, directive } from 'lit-html/async-directive.js'
import { live } from 'lit-html/directives/live.js'
import { writeDecimal } from '../../../../src/kavri/utility/decimalKey'
import { readDigits } from '../../../../src/kavri/utility/Measurement/grammar'
import {
  formatMeasurement,
  isMeasurementInRange,
  type Length,
  localSigns,
  parseMeasurementText,
  round,
  stepMeasurement,
  toStoredText,
  type Uom,
} from './lengths'
import { type LengthLimits, metricNote, type NumberLimits } from './limits'

const REPEAT_MS = 200
const WARNING_MS = 4000
const LONG_WARNING_MS = 6000

interface FieldProperties {
  id: string
  /** For one that no text beside it names. */
  label?: string
  disabled?: boolean
}

/** A field between a minus and a plus, with a warning that goes by itself. It lives as long as its pane. */
abstract class Spinner<Properties extends FieldProperties> extends AsyncDirective {
  protected properties!: Properties
  protected text = ''
  private isWarning = false
  private warningTimer: ReturnType<typeof setTimeout> | undefined
  private repeat: ReturnType<typeof setInterval> | undefined

  render(properties: Properties): TemplateResult {
    const before: Properties | undefined = this.properties
    this.properties = properties
    this.receive(before)
    return this.view()
  }

  protected abstract receive(before: Properties | undefined): void
  protected abstract step(direction: 1 | -1): void
  protected abstract leave(): void
  protected abstract warning(): string

  protected type(text: string): void {
    this.text = text
  }

  /** Shows the warning for so long; 0 hides it. */
  protected warn(ms: number): void {
    clearTimeout(this.warningTimer)
    this.isWarning = ms > 0
    if (ms > 0) this.warningTimer = setTimeout(() => this.act(() => this.warn(0)), ms)
  }

  protected override disconnected(): void {
    clearTimeout(this.warningTimer)
    this.release()
  }

  /** A field that is taken out of the page loses the focus too; it has nothing to say then. */
  private act(action: () => void): void {
    if (!this.isConnected) return
    action()
    this.setValue(this.view())
  }

  private press(direction: 1 | -1): void {
    if (this.repeat !== undefined || this.properties.disabled) return
    const step = () => this.act(() => this.step(direction))
    this.repeat = setInterval(step, REPEAT_MS)
    step()
  }

  private readonly release = () => {
    clearInterval(this.repeat)
    this.repeat = undefined
  }

  /** Who only looks into another window goes on typing here. */
  private readonly onBlur = () => {
    if (document.hasFocus()) this.act(() => this.leave())
  }

  private readonly onKey = (event: KeyboardEvent) => {
    writeDecimal(event, localSigns().decimal)
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
    event.preventDefault()
    this.act(() => this.step(event.key === 'ArrowUp' ? 1 : -1))
  }

  private view(): TemplateResult {
    const { id, label, disabled } = this.properties
    const button = (label: string, direction: 1 | -1) =>
      html`<button
        type="button"
        tabindex="-1"
        ?disabled=${disabled}
        @pointerdown=${({ button }: PointerEvent) => button === 0 && this.press(direction)}
        @pointerup=${this.release}
        @pointerleave=${this.release}
      >${label}</button>`
    return html`<span class="spinner">
      ${button('-', -1)}
      <input
        id=${id}
        aria-label=${label ?? nothing}
        dir="ltr"
        autocomplete="off"
        .value=${live(this.text)}
        ?disabled=${disabled}
        @input=${({ target }: Event) => this.act(() => this.type((target as HTMLInputElement).value))}
        @blur=${this.onBlur}
        @keydown=${this.onKey}
      />
      ${button('+', 1)}
      ${this.isWarning ? html`<span class="bubble" role="alert">${this.warning()}</span>` : nothing}
    </span>`
  }
}

interface LengthProperties extends FieldProperties {
  /** The stored text. */
  value: string
  uom: Uom
  limits: LengthLimits
  /** Takes a length as it is stored, or what was typed when it is none. */
  report(text: string): void
}

/** What the field of a length shows; one below half a centimetre isn't shown as nothing. */
export function showLength(length: Length | undefined, uom: Uom, { stepKind }: LengthLimits): string {
  const text = formatMeasurement(length, uom, stepKind, stepKind === 'minor')
  return text === '0m' ? formatMeasurement(length, uom) : text
}

class MeasurementSpinner extends Spinner<LengthProperties> {
  /** Where the next step starts: it may be finer than the text that shows it. */
  private current: Length | undefined

  protected receive(before: LengthProperties | undefined): void {
    const { value, uom, limits, disabled } = this.properties
    if (before?.uom === uom && before.disabled === disabled) return
    this.current = parseMeasurementText(value, uom)
    this.text = showLength(this.current, uom, limits)
  }

  protected override type(text: string): void {
    super.type(text)
    this.current = parseMeasurementText(text, this.properties.uom)
  }

  protected step(direction: 1 | -1): void {
    const { uom, limits } = this.properties
    if (!this.current) {
      this.warn(LONG_WARNING_MS)
      return
    }
    this.type(showLength(stepMeasurement(this.current, uom, limits.stepKind, direction), uom, limits))
    this.report(this.current)
  }

  protected leave(): void {
    const { uom, limits } = this.properties
    const shown = parseMeasurementText(this.text, uom)
    // Rounding for the eye mustn't push a length that is at its limit past it.
    if (this.isInRange(this.current) && !this.isInRange(shown)) return
    if (this.isInRange(shown)) this.text = showLength(shown, uom, limits)
    this.current = shown
    this.report(shown)
  }

  protected warning(): string {
    const { uom, limits } = this.properties
    const { min, max, message } = limits
    if (uom !== 'meters') return message(min, max)
    return `${message(...[min, max].map((limit) => showLength(parseMeasurementText(limit), uom, limits)))}\n${metricNote()}`
  }

  private isInRange(length: Length | undefined): boolean {
    return isMeasurementInRange(length, this.properties.limits.min, this.properties.limits.max)
  }

  private report(length: Length | undefined): void {
    this.warn(this.isInRange(length) ? 0 : WARNING_MS)
    this.properties.report(length ? toStoredText(length) : this.text)
  }
}

interface NumberProperties extends FieldProperties {
  value: number
  limits: NumberLimits
  report(value: number): void
}

class NumberSpinnerField extends Spinner<NumberProperties> {
  protected receive(before: NumberProperties | undefined): void {
    if (!before) this.text = `${this.properties.value}`
  }

  protected override type(text: string): void {
    super.type(text)
    this.warn(0)
  }

  protected step(direction: 1 | -1): void {
    this.warn(0)
    this.settle(round(this.typed + direction * this.properties.limits.step, 2))
  }

  protected leave(): void {
    this.settle(this.typed)
  }

  protected warning(): string {
    const { min, max, message } = this.properties.limits
    return message(min, max)
  }

  /** In the signs of the user's language, else the number with which the text begins. */
  private get typed(): number {
    const local = /^0\.\d/.test(this.text) ? Number.NaN : readDigits(this.text.trim(), localSigns())
    return Number.isNaN(local) ? Number.parseFloat(this.text) : local
  }

  private settle(wanted: number): void {
    const { min, max } = this.properties.limits
    const value = Number.isNaN(wanted) ? min : Math.min(max, Math.max(min, wanted))
    if (value !== wanted) this.warn(WARNING_MS)
    this.text = `${value}`
    this.properties.report(value)
  }
}

export const measurementSpinner = directive(MeasurementSpinner)
export const numberSpinnerField = directive(NumberSpinnerField)
