import { html, nothing, type TemplateResult } from 'lit-html'
import { CheckBox, type Widget } from '../ui'

interface Field extends Widget {
  control: HTMLElement
}

/** A control with its label: before a field, behind a check box. */
export function optionRow(label: string, field: Field, id?: string): TemplateResult {
  const { control, domNode } = field
  control.id ||= `${field.id}-field`
  const text = html`<label for=${control.id}>${label}</label>`
  const parts = field instanceof CheckBox ? [domNode, text] : [text, domNode]
  return html`<div id=${id ?? nothing} class="kvr-option-row">${parts}</div>`
}
