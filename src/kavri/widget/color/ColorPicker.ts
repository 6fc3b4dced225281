/*
 * Lets a colour be picked by pointer, keys, hue slider or digits, all kept in step through one
 * `hsv` field. An accepted input ends in `pick`, which merges its change into that field, redraws
 * the controls with `refresh` and then reports through `onFineChange`. Setting `color` from
 * outside redraws without a report. `onDragging` brackets the pointer drags, so that a listener
 * can join the colours in between.
 */
import { html, render } from 'lit-html'
import { nls } from '../../nls'
import { Button, followPointer, Slider, TextBox, Widget } from '../../ui'
import { type Hsv, hexToHsv, hsvToHex } from './hsv'

const KEY_STEP = 0.02

const clamp = (value: number) => Math.max(0, Math.min(value, 1))

/** Any colour: a field of shades, a hue and the six digits. */
export class ColorPicker extends Widget {
  /** Called with "#RRGGBB" at every step of a change. */
  onFineChange: (color: string) => void = () => {}
  /** A drag in the picker has begun or ended; its steps belong together. */
  onDragging: (dragging: boolean) => void = () => {}
  /**
   * Kept as HSV because a hex colour loses the hue of a grey and the saturation of black.
   */
  private hsv: Hsv = { hue: 0, saturation: 0, brightness: 0 }
  private readonly shades = document.createElement('div')
  private readonly hue: Slider
  private readonly digits: TextBox

  constructor(onClose: () => void) {
    super()
    this.addClass('kvr-color-picker')
    this.shades.className = 'kvr-color-shades'
    this.shades.tabIndex = 0
    // The scale ends at 359 because 360 degrees is the same hue as 0.
    this.hue = this.own(new Slider({ maximum: 359, intermediateChanges: true }))
    this.hue.onChange = (hue) => this.pick({ hue: hue ?? 0 })
    this.listen(this.hue.control, 'pointerdown', () => this.onDragging(true))
    // A blur without a drag also reports an end, so a listener must accept one that had no
    // beginning.
    this.listen(this.hue.control, 'change blur', () => this.onDragging(false))
    this.digits = this.own(new TextBox({ maxLength: 7 }))
    this.digits.onChange = (text) => this.readDigits(text ?? '')
    const close = this.own(new Button({ label: nls.nlsColorPalette.close, onClick: onClose }))
    render(
      html`${this.shades} ${this.hue.domNode}
        <div class="kvr-color-row">${this.digits.domNode} ${close.domNode}</div>`,
      this.domNode,
    )
    this.listen<PointerEvent>(this.shades, 'pointerdown', (event) => this.onPress(event))
    this.listen<KeyboardEvent>(this.shades, 'keydown', (event) => this.onKey(event))
  }

  get color(): string {
    return hsvToHex(this.hsv)
  }

  set color(color: string) {
    // A colour that is already shown isn't parsed again: for #808080 that would turn a hue of 200
    // into 0.
    if (color !== this.color) this.hsv = hexToHsv(color)
    this.refresh()
  }

  override focus(): void {
    this.shades.focus()
  }

  private pick(change: Partial<Hsv>): void {
    this.hsv = { ...this.hsv, ...change }
    this.refresh()
    this.onFineChange(this.color)
  }

  private refresh(): void {
    const { hue, saturation, brightness } = this.hsv
    this.shades.style.setProperty('--hue', String(hue))
    this.shades.style.setProperty('--x', `${saturation * 100}%`)
    this.shades.style.setProperty('--y', `${(1 - brightness) * 100}%`)
    this.shades.setAttribute('aria-label', this.color)
    // The false keeps both fields from reporting back, which would run `pick` again with a rounded
    // hue.
    this.hue.set('value', Math.round(hue), false)
    this.digits.set('value', this.color, false)
  }

  private readDigits(text: string): void {
    const digits = text.trim().replace(/^#/, '')
    // Text that isn't six hex digits is replaced by the current colour.
    if (/^[\da-f]{6}$/i.test(digits)) this.pick(hexToHsv(digits))
    else this.refresh()
  }

  private onPress(event: PointerEvent): void {
    if (event.button !== 0) return
    followPointer(
      event,
      (move) => this.pickAt(move),
      () => this.onDragging(false),
    )
    // The beginning comes before the first colour, so that this one belongs to the drag too.
    this.onDragging(true)
    this.pickAt(event)
  }

  private pickAt({ clientX, clientY }: PointerEvent): void {
    const { left, top, width, height } = this.shades.getBoundingClientRect()
    this.pick({
      saturation: clamp((clientX - left) / width),
      brightness: clamp(1 - (clientY - top) / height),
    })
  }

  private onKey(event: KeyboardEvent): void {
    const steps: Record<string, [number, number]> = {
      ArrowLeft: [-KEY_STEP, 0],
      ArrowRight: [KEY_STEP, 0],
      ArrowUp: [0, KEY_STEP],
      ArrowDown: [0, -KEY_STEP],
    }
    const step = steps[event.key]
    if (!step) return
    event.preventDefault()
    const { saturation, brightness } = this.hsv
    this.pick({ saturation: clamp(saturation + step[0]), brightness: clamp(brightness + step[1]) })
  }
}
