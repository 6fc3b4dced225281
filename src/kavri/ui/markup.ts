import { html, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'

/** The style of an element that is only there at times. */
export function displayIf(isShown: boolean): string {
  return isShown ? '' : 'display: none'
}

/** For the clicks and keys of an element that acts as a button. */
export function pressable(onPress: () => void): (event: Event) => void {
  return (event) => {
    if (event instanceof KeyboardEvent && event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    onPress()
  }
}

/** A button of the card over the drawing. */
export function flyoutButton(id: string, label: string, onPress: () => void, isShown = true): TemplateResult {
  const press = pressable(onPress)
  return html`<div id=${id} class="kavri-autodraw-flyout-btn" style=${displayIf(isShown)} @click=${press}>
    <a role="button" tabindex="0" @keydown=${press}>${label}</a>
  </div>`
}

export interface RadioList {
  name: string
  /** The id of each button is this and its value. */
  idPrefix: string
  choices: readonly { value: number; label: string | undefined }[]
  checked: number | undefined
  onChange(value: number): void
}

export function radioButtons({ name, idPrefix, choices, checked, onChange }: RadioList): TemplateResult[] {
  return choices.map(
    ({ value, label }) =>
      html`<label class="kvr-radio">
        <input
          type="radio"
          form=""
          name=${name}
          id="${idPrefix}${value}"
          value=${value}
          .checked=${live(value === checked)}
          @change=${() => onChange(value)}
        />${label}
      </label>`,
  )
}
