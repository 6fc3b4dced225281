import { html, nothing, type TemplateResult } from 'lit-html'
import { CheckBox, type Widget } from '../ui'

interface Field extends Widget {
  control: HTMLElement
}

interface RowLook {
  id?: string
  labelId?: string
  hidden?: boolean
}

/** A control with its label: before a field, behind a check box. */
export function optionRow(
  label: string,
  field: Field,
  { id, labelId, hidden }: RowLook = {},
): TemplateResult {
  const { control, domNode } = field
  control.id ||= `${field.id}-field`
  const text = html`<label id=${labelId ?? nothing} for=${control.id}>${label}</label>`
  const parts = field instanceof CheckBox ? [domNode, text] : [text, domNode]
  return html`<div id=${id ?? nothing} class="kvr-option-row" ?hidden=${hidden}>${parts}</div>`
}
