import { html, nothing, render } from 'lit-html'
import { findText, nls } from '../nls'
import { Color, TransparentColor } from '../tenum'
import {
  Button,
  DropDownButton,
  focusFirst,
  type Handle,
  openPopup,
  sidewaysStep,
  type ValueOptions,
  ValueWidget,
  Widget,
  zLevel,
} from '../ui'
import { ColorPicker } from './color/ColorPicker'

const COLUMNS = 6

export interface ColorPaletteOptions extends ValueOptions<string> {
  /** Colours without a swatch, as a list or separated by commas. */
  excludedColors?: readonly string[] | string
}

interface Swatch {
  color: string
  label: string
}

const allSwatches: readonly Swatch[] = [
  ...Object.entries(Color).map(([key, color]) => ({
    color,
    label: findText(nls.nlsColorPalette, key) ?? key,
  })),
  { color: TransparentColor, label: nls.nlsColorPalette.transparent },
]

/**
 * A colour as "#RRGGBB" or "transparent". A colour without a swatch of its own gets one at the end,
 * which the next such colour takes over.
 */
export class ColorPalettePopup extends ValueWidget<string> {
  readonly control: HTMLButtonElement
  readonly excludedColors: readonly string[]
  /** The steps of a drag in the picker belong together. */
  onDragging: (dragging: boolean) => void = () => {}
  private custom: Swatch | undefined
  private readonly button: DropDownButton
  private readonly palette = new Widget({ className: 'kvr-color-palette' })
  private readonly moreColors = this.own(
    new Button({ label: nls.nlsColorPalette.moreColors, onClick: () => this.openPicker() }),
  )
  private picker: ColorPicker | undefined
  private pickerPopup: Handle | undefined

  constructor({ excludedColors = [], ...options }: ColorPaletteOptions = {}) {
    super(options, document.createElement('span'))
    this.excludedColors =
      typeof excludedColors === 'string'
        ? excludedColors.split(',').map((color) => color.trim())
        : excludedColors
    this.addClass('kavriColorPalletPopup')
    this.button = new DropDownButton({ iconClass: 'kvr-color-face', dropDown: this.palette })
    this.control = this.own(this.button).placeAt(this).domNode
    this.listen<KeyboardEvent>(this.palette.domNode, 'keydown', (event) => this.onKey(event))
    this.palette.focus = () => void focusFirst(this.palette.domNode)
    this.start({ value: null, ...options })
  }

  protected override accept(color: string | null): string | null {
    return color && color !== TransparentColor ? color.toUpperCase() : color || null
  }

  protected show(color: string | null): void {
    const named = this.named()
    if (color && !named.some((swatch) => swatch.color === color)) this.custom = { color, label: color }
    const face = this.control.querySelector<HTMLElement>('.kvr-color-face')!
    face.classList.toggle('kvr-color-transparent', color === TransparentColor)
    face.classList.toggle('kvr-color-none', !color)
    face.style.backgroundColor = color && color !== TransparentColor ? color : ''
    const label = [...named, ...(this.custom ? [this.custom] : [])].find((swatch) => swatch.color === color)
    this.control.setAttribute('aria-label', [this.tooltip, label?.label].filter(Boolean).join(': '))
    this.renderPalette()
  }

  private named(): Swatch[] {
    return allSwatches.filter(({ color }) => !this.excludedColors.includes(color))
  }

  private renderPalette(): void {
    const swatches = [...this.named(), ...(this.custom ? [this.custom] : [])]
    const rows = Array.from({ length: Math.ceil(swatches.length / COLUMNS) }, (_, row) =>
      swatches.slice(row * COLUMNS, (row + 1) * COLUMNS),
    )
    const entry = this.value ?? swatches[0]?.color
    const cell = ({ color, label }: Swatch) => {
      const selected = color === this.value
      const transparent = color === TransparentColor
      return html`<td
        role="gridcell"
        tabindex=${color === entry ? 0 : -1}
        title=${label}
        aria-label=${label}
        aria-selected=${selected}
        data-kvr-color=${color}
        @click=${() => this.onSwatchClick(color)}
      >
        <span
          class="kvr-color-swatch ${transparent ? 'kvr-color-transparent' : ''}"
          style=${transparent ? nothing : `background-color: ${color}`}
        ></span>
      </td>`
    }
    render(
      html`<table class="kavriColorPalettePopup" role="grid">
          <tbody>
            ${rows.map((row) => html`<tr>${row.map(cell)}</tr>`)}
          </tbody>
        </table>
        <div class="kvr-more-colors-btn">${this.moreColors.domNode}</div>`,
      this.palette.domNode,
    )
  }

  private onSwatchClick(color: string): void {
    this.button.closeDropDown()
    this.value = color
  }

  private openPicker(): void {
    this.button.closeDropDown()
    this.picker ??= this.own(new ColorPicker(() => this.pickerPopup?.remove()))
    this.picker.onFineChange = (color) => (this.value = color)
    this.picker.onDragging = (dragging) => this.onDragging(dragging)
    this.picker.color = this.value?.startsWith('#') ? this.value : '#000000'
    this.pickerPopup = openPopup({
      node: this.picker.domNode,
      anchor: this.control,
      zIndex: zLevel('colorPicker'),
      onClose: () => this.onDragging(false),
    })
    this.picker.focus()
  }

  private onKey(event: KeyboardEvent): void {
    const cells = [...this.palette.domNode.querySelectorAll<HTMLElement>('td')]
    const at = cells.indexOf(document.activeElement as HTMLElement)
    if (at < 0) return
    const step = { ArrowDown: COLUMNS, ArrowUp: -COLUMNS }[event.key] ?? sidewaysStep(event)
    if (event.key === 'Enter' || event.key === ' ') cells[at]!.click()
    else if (step) (cells[at + step] ?? (step === COLUMNS ? this.moreColors.domNode : undefined))?.focus()
    else return
    event.preventDefault()
  }
}
