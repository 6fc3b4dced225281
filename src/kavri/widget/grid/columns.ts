import { html, nothing, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import type { SelectOption } from '../../ui'

export type RowId = string | number

export interface GridRow {
  readonly id: RowId
}

/** Texts for text editors and lists, yes or no for check boxes. */
export type CellValue = string | boolean

export type CellEditor =
  | { kind: 'text'; maxLength?: number; selectOnEntry?: boolean; isNumber?: boolean }
  | { kind: 'select'; options: readonly SelectOption[]; id?: string }
  | { kind: 'check' }

export interface GridColumn<Row> {
  /** Names the column; its cells carry the class "field-" and this name. */
  field: string
  label?: string
  /** A share of the grid's width among the other shares, or a length such as "3em". */
  width?: number | string
  /** Without it, the row's property of the column's name. */
  value?(row: Row): CellValue
  /** Editors are always open. */
  editor?: CellEditor
  /** A cell that can't be edited shows its text; its check box is disabled. */
  editable?(row: Row): boolean
  cellClass?(row: Row): string | undefined
}

export function cellValue<Row extends GridRow>(row: Row, column: GridColumn<Row>): CellValue {
  const value: unknown = column.value ? column.value(row) : Reflect.get(row, column.field)
  return column.editor?.kind === 'check' ? value === true : String(value ?? '')
}

/** What a cell holds: its editor, or its text. */
export function cellContent<Row>(
  { editor, label = '' }: GridColumn<Row>,
  value: CellValue,
  isEditable: boolean,
  tabIndex: number,
): TemplateResult {
  if (editor?.kind === 'check')
    return html`<input type="checkbox" form="" aria-label=${label} tabindex=${tabIndex} ?disabled=${!isEditable}
      .checked=${live(value)} />`
  if (!editor || !isEditable) {
    const option = editor?.kind === 'select' ? editor.options.find((it) => it.value === value) : undefined
    return html`<span class="kvr-grid-text">${option?.label ?? value}</span>`
  }
  if (editor.kind === 'text')
    return html`<input type="text" form="" autocomplete="off" spellcheck="false" aria-label=${label} tabindex=${tabIndex}
      maxlength=${editor.maxLength ?? nothing} .value=${live(value)} />`
  // A value that the list lacks is shown as it is, not as the first option.
  const options = editor.options.some((it) => it.value === value)
    ? editor.options
    : [...editor.options, { value: String(value), label: String(value), disabled: true }]
  const option = (it: SelectOption) =>
    html`<option value=${it.value} ?disabled=${it.disabled} .selected=${live(it.value === value)}>${it.label}</option>`
  return html`<select class="kvr-ui-select" form="" id=${editor.id ?? nothing} aria-label=${label} tabindex=${tabIndex}>
    ${options.map(option)}
  </select>`
}
