import { html, nothing, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'

const fieldOf = ({ target }: Event) => target as HTMLInputElement

export function checkBox(
  label: string,
  checked: unknown,
  onChange: (checked: boolean) => void,
): TemplateResult {
  return html`<label class="choice">
    <input type="checkbox" .checked=${live(!!checked)} @change=${(event: Event) => onChange(fieldOf(event).checked)} />
    ${label}
  </label>`
}

export function radioButton(
  group: string,
  label: string,
  chosen: boolean,
  onChoose: () => void,
): TemplateResult {
  return html`<label class="choice">
    <input type="radio" name=${group} .checked=${live(chosen)} @change=${onChoose} /> ${label}
  </label>`
}

export interface TextFieldOptions {
  id?: string
  placeholder?: string
  /** What is read out where no label or placeholder names the field. */
  name?: string
  disabled?: boolean
  isSecret?: boolean
}

/** For keys, paths and addresses, which run from left to right in every language. */
export function textField(
  value: string | number | null | undefined,
  onInput: (text: string) => void,
  { id, placeholder, name, disabled, isSecret }: TextFieldOptions = {},
): TemplateResult {
  return html`<input
    id=${id ?? nothing}
    type=${isSecret ? 'password' : 'text'}
    dir="ltr"
    autocomplete="off"
    spellcheck="false"
    placeholder=${placeholder ?? nothing}
    aria-label=${name ?? nothing}
    ?disabled=${disabled}
    .value=${live(`${value ?? ''}`)}
    @input=${(event: Event) => onInput(fieldOf(event).value)}
  />`
}

/** @param otherwise what it shows while the value is none of its items */
export function dropDown<Value>(
  id: string,
  items: readonly (readonly [value: Value, label: string])[],
  value: unknown,
  onPick: (value: Value) => void,
  { otherwise = '', disabled = false } = {},
): TemplateResult {
  const isListed = items.some(([each]) => each === value)
  const pick = (event: Event) => onPick(items[Number(fieldOf(event).value)][0])
  return html`<select id=${id} ?disabled=${disabled} @change=${pick}>
    ${isListed ? nothing : html`<option hidden selected>${otherwise}</option>`}
    ${items.map(
      ([each, label], index) =>
        html`<option value=${index} .selected=${live(each === value)}>${label}</option>`,
    )}
  </select>`
}

/** A line of a form: the label of the control with that id, then the control. */
export function field(label: string, id: string, control: unknown): TemplateResult {
  return html`<div class="field"><label for=${id}>${label}:</label> ${control}</div>`
}

export function group(title: string, ...content: unknown[]): TemplateResult {
  return html`<fieldset><legend>${title}</legend>${content}</fieldset>`
}
