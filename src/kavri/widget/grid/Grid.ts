import { html, nothing, render } from 'lit-html'
import { followPointer, isRightToLeft, selectUntilPressed, Widget, type WidgetOptions } from '../../ui'
import { writeDecimalSign } from '../numberText'
import { type CellValue, cellContent, cellValue, type GridColumn, type GridRow, type RowId } from './columns'
import { cellAfterKey } from './GridKeyboard'

export interface GridOptions<Row> extends WidgetOptions {
  columns: readonly GridColumn<Row>[]
  showHeader?: boolean
  /**
   * The grid is one tab stop, and keys move the focus from cell to cell. Otherwise each editor is one, and Enter
   * goes on to the next text of the column.
   */
  cellNavigation?: boolean
  /** Columns are made wider and narrower at their headers. */
  resizable?: boolean
  rowClass?(row: Row): string | undefined
  /** Makes the grid a tree that opens in its first column. Rows that can't be opened answer nothing. */
  childrenOf?(row: Row): readonly Row[] | undefined
  /** Every keystroke in a text editor. */
  onInput?(row: Row, field: string, text: string): void
  /** A finished text, a choice, a tick. The cell shows it only if the owner puts it into the row. */
  onChange?(row: Row, field: string, value: CellValue): void
  onCellFocus?(row: Row, field: string): void
  /** The focus has gone to something outside the grid. */
  onBlur?(): void
}

/** A row at its place in the grid. */
interface Line<Row> {
  row: Row
  depth: number
}

interface Cell {
  id: RowId
  field: string
}

/** Pixels. */
const ROW_HEIGHT = 27
const MIN_COLUMN_WIDTH = 24
const INDENT = 14
/** Rows that are kept ready above and below the visible ones. */
const SPARE_ROWS = 6
/** How many rows a grid shows that hasn't been laid out yet. */
const FIRST_ROWS = 12

const element = (className: string, role: string) =>
  Object.assign(document.createElement('div'), { className, role })

/**
 * A table with editors in its cells. Only the rows in sight are in the page, and the one with the focus.
 * It is as high as its rows unless a style sheet gives it a height.
 */
export class Grid<Row extends GridRow> extends Widget {
  private readonly header = element('kvr-grid-header', 'row')
  private readonly body = element('kvr-grid-body', 'rowgroup')
  private readonly rowNodes = new Map<RowId, HTMLElement>()
  private readonly expanded = new Set<RowId>()
  private columnList: readonly GridColumn<Row>[] = []
  private rowList: readonly Row[] = []
  private lines: Line<Row>[] = []
  private places = new Map<RowId, number>()
  private focused: Cell | undefined
  /** The unfinished text of the focused cell, which a refresh leaves alone. */
  private typed: string | undefined
  private isRendering = false
  private readonly selectField = selectUntilPressed(this, this.body)
  /** Kept, so that a keystroke needn't ask the page. */
  private sight = { top: 0, height: FIRST_ROWS * ROW_HEIGHT }

  constructor(private readonly options: GridOptions<Row>) {
    super(options)
    this.addClass('kvr-grid')
    this.domNode.role = options.childrenOf ? 'treegrid' : 'grid'
    this.domNode.style.setProperty('--kvr-grid-row', `${ROW_HEIGHT}px`)
    if (options.showHeader ?? true) this.domNode.append(this.header)
    this.domNode.append(this.body)
    this.columns = options.columns
    this.listen(this.domNode, 'scroll', () => this.onSightChange())
    this.listen<FocusEvent>(this.body, 'focusin', (event) => this.onFocusIn(event))
    this.listen<FocusEvent>(this.body, 'focusout', (event) => this.onFocusOut(event))
    this.listen<KeyboardEvent>(this.body, 'keydown', (event) => this.onKey(event))
    this.listen(this.body, 'input', (event) => this.onInput(event))
    this.listen<MouseEvent>(this.body, 'click', (event) => this.onClick(event))
    const sizes = new ResizeObserver(() => requestAnimationFrame(() => this.onSightChange()))
    sizes.observe(this.domNode)
    this.own({ remove: () => sizes.disconnect() })
  }

  get columns(): readonly GridColumn<Row>[] {
    return this.columnList
  }

  set columns(columns: readonly GridColumn<Row>[]) {
    this.columnList = columns
    this.setWidths(columns.map(({ width = 1 }) => width))
    const heading = ({ field, label = '' }: GridColumn<Row>, index: number) =>
      html`<div class="kvr-grid-cell field-${field}" role="columnheader"><span class="kvr-grid-text">${label}</span>${
        this.options.resizable && index < columns.length - 1
          ? html`<span class="kvr-grid-resizer" @pointerdown=${(press: PointerEvent) => this.onResize(press, index)}></span>`
          : nothing
      }</div>`
    render(columns.map(heading), this.header)
    this.render()
  }

  /** In a tree, those at the top. Scroll position, focus and open rows go by the ids, and stay. */
  get rows(): readonly Row[] {
    return this.rowList
  }

  set rows(rows: readonly Row[]) {
    this.rowList = rows
    const linesOf = (list: readonly Row[], depth: number): Line<Row>[] =>
      list.flatMap((row) => [
        { row, depth },
        ...(this.expanded.has(row.id) ? linesOf(this.options.childrenOf?.(row) ?? [], depth + 1) : []),
      ])
    const placeBefore = this.focused && this.places.get(this.focused.id)
    const hadFocus = this.hasFocus
    this.lines = linesOf(rows, 0)
    this.places = new Map(this.lines.map(({ row }, index) => [row.id, index]))
    this.domNode.ariaRowCount = String(this.lines.length)
    this.body.style.height = `${this.lines.length * ROW_HEIGHT}px`
    if (this.focused && !this.places.has(this.focused.id)) {
      const heir = this.lines[placeBefore ?? 0] ?? this.lines.at(-1)
      this.focused = heir && { id: heir.row.id, field: this.focused.field }
      this.typed = undefined
    }
    this.render()
    if (hadFocus && !this.hasFocus) this.focus()
  }

  get hasFocus(): boolean {
    return this.body.contains(document.activeElement)
  }

  /** Shows what has changed inside the rows. */
  refresh(): void {
    const hadFocus = this.hasFocus
    this.render()
    if (hadFocus && !this.hasFocus) this.focus()
  }

  expand(id: RowId, isExpanded = true): void {
    if (isExpanded) this.expanded.add(id)
    else this.expanded.delete(id)
    this.rows = this.rowList
  }

  /** Nothing for a row that is out of sight. */
  rowNode(id: RowId): HTMLElement | undefined {
    return this.rowNodes.get(id)
  }

  cellNode(id: RowId, field: string): HTMLElement | undefined {
    return this.rowNode(id)?.children[this.columnIndex(field)] as HTMLElement | undefined
  }

  /** Focuses the cell that had the focus last, or the first. */
  override focus(): void {
    const cell = this.tabStop()
    if (cell) this.focusCell(cell.id, cell.field)
  }

  focusCell(id: RowId, field: string): void {
    this.scrollToRow(id)
    const cell = this.cellNode(id, field)
    const control = cell?.querySelector<HTMLElement>('input:enabled, select') ?? cell
    control?.focus({ preventScroll: true })
  }

  /** To another row, in the column that had the focus last. */
  moveFocus(id: RowId): void {
    const field = this.focused?.field
    if (!field) return
    if (this.hasFocus) this.focusCell(id, field)
    else this.focused = { id, field }
  }

  /** The focused cell has a text that its row doesn't have yet. */
  get isTyping(): boolean {
    const { focused, typed } = this
    const row = focused && this.rowOf(focused)
    if (!row || typed === undefined) return false
    return typed !== cellValue(row, this.columnList[this.columnIndex(focused.field)])
  }

  /** Reports the text that is being typed as finished. */
  finishTyping(): void {
    const { focused, typed } = this
    if (!focused || typed === undefined) return
    this.typed = undefined
    this.report(focused, typed)
  }

  /** The owner says anew what the cell holds in which a text was being typed. */
  dropTyping(): void {
    this.typed = undefined
  }

  // Rendering

  private render(): void {
    const { top, height } = this.sight
    const first = Math.max(0, Math.min(Math.floor(top / ROW_HEIGHT), this.lines.length) - SPARE_ROWS)
    const count = Math.ceil(height / ROW_HEIGHT) + 2 * SPARE_ROWS
    const places = new Set(Array.from({ length: count }, (_, index) => first + index))
    const tabStop = this.tabStop()
    if (tabStop) places.add(this.places.get(tabStop.id) ?? 0)
    const shown = [...places].filter((place) => place < this.lines.length).sort((a, b) => b - a)

    const field = document.activeElement instanceof HTMLInputElement ? document.activeElement : undefined
    const text = field?.value
    // An editor that leaves the page loses the focus, which is no news for the owner.
    this.isRendering = true
    for (const [id, node] of this.rowNodes) {
      if (places.has(this.places.get(id) ?? -1)) continue
      node.remove()
      this.rowNodes.delete(id)
    }
    let next: HTMLElement | null = null
    for (const place of shown) {
      const node = this.renderRow(place, tabStop)
      if (!node.parentNode || node.nextSibling !== next) this.body.insertBefore(node, next)
      next = node
    }
    this.isRendering = false
    if (field && field.value !== text) this.selectText(field)
  }

  private renderRow(place: number, tabStop: Cell | undefined): HTMLElement {
    const line = this.lines[place]
    const { row } = line
    const { cellNavigation, childrenOf, rowClass } = this.options
    const node = this.rowNodes.get(row.id) ?? element('', 'row')
    this.rowNodes.set(row.id, node)
    node.className = `kvr-grid-row ${rowClass?.(row) ?? ''}`
    node.ariaRowIndex = String(place + 1)
    node.style.top = `${place * ROW_HEIGHT}px`
    const cell = (column: GridColumn<Row>, index: number) => {
      const isStop = tabStop?.id === row.id && tabStop.field === column.field
      const isEditable = !!column.editor && (column.editable?.(row) ?? true)
      const tabIndex = isStop || !cellNavigation ? 0 : -1
      const value = (isStop ? this.typed : undefined) ?? cellValue(row, column)
      return html`<div class="kvr-grid-cell field-${column.field} ${column.cellClass?.(row) ?? ''}" role="gridcell"
        tabindex=${cellNavigation && !isEditable ? tabIndex : nothing}>${
          childrenOf && index === 0 ? this.expander(line) : nothing
        }${cellContent(column, value, isEditable, tabIndex)}</div>`
    }
    render(this.columnList.map(cell), node)
    return node
  }

  private expander({ row, depth }: Line<Row>) {
    const indent = `margin-inline-start:${depth * INDENT}px`
    if (!this.options.childrenOf?.(row)) return html`<span class="kvr-grid-expander" style=${indent}></span>`
    const isOpen = this.expanded.has(row.id)
    return html`<button type="button" form="" class="kvr-grid-expander" style=${indent} aria-expanded=${isOpen}
      aria-label=${cellValue(row, this.columnList[0])} @click=${() => this.expand(row.id, !isOpen)}></button>`
  }

  private setWidths(widths: readonly (number | string)[]): void {
    const track = (width: number | string) =>
      typeof width === 'number' ? `minmax(${MIN_COLUMN_WIDTH}px, ${width}fr)` : width
    this.domNode.style.setProperty('--kvr-grid-columns', widths.map(track).join(' '))
  }

  private onSightChange(): void {
    if (this.destroyed) return
    this.sight = { top: this.domNode.scrollTop, height: this.domNode.clientHeight || this.sight.height }
    this.render()
  }

  scrollToRow(id: RowId): void {
    const place = this.places.get(id)
    if (place === undefined) return
    const { domNode } = this
    const room = domNode.clientHeight - this.header.offsetHeight
    const top = place * ROW_HEIGHT
    domNode.scrollTop = Math.min(top, Math.max(domNode.scrollTop, top + ROW_HEIGHT - room))
    this.onSightChange()
  }

  // Cells

  private columnIndex(field: string): number {
    return this.columnList.findIndex((column) => column.field === field)
  }

  private rowOf({ id }: Cell): Row | undefined {
    return this.lines[this.places.get(id) ?? -1]?.row
  }

  private tabStop(): Cell | undefined {
    const [line] = this.lines
    const [column] = this.columnList
    return this.focused ?? (line && column && { id: line.row.id, field: column.field })
  }

  private cellAt(target: EventTarget | null): (Cell & { column: GridColumn<Row> }) | undefined {
    const node = target instanceof Element ? target.closest('.kvr-grid-cell') : null
    const rowNode = node?.parentElement
    if (!node || !rowNode) return undefined
    const line = this.lines[Number(rowNode.ariaRowIndex) - 1]
    const column = this.columnList[[...rowNode.children].indexOf(node)]
    return line && column && { id: line.row.id, field: column.field, column }
  }

  private report(cell: Cell, value: CellValue): void {
    const row = this.rowOf(cell)
    if (row) this.options.onChange?.(row, cell.field, value)
    if (!this.destroyed) this.render()
  }

  // Events

  /** What is typed next takes the place of the text. */
  private selectText(target: EventTarget | null): void {
    const editor = this.cellAt(target)?.column.editor
    if (editor?.kind === 'text' && editor.selectOnEntry && target instanceof HTMLInputElement)
      this.selectField(target)
  }

  private onFocusIn({ target }: FocusEvent): void {
    const cell = this.cellAt(target)
    const row = cell && this.rowOf(cell)
    if (!cell || !row) return
    this.focused = { id: cell.id, field: cell.field }
    this.render()
    this.selectText(target)
    this.options.onCellFocus?.(row, cell.field)
  }

  private onFocusOut({ relatedTarget }: FocusEvent): void {
    if (this.isRendering) return
    this.finishTyping()
    if (!(relatedTarget instanceof Node && this.body.contains(relatedTarget))) this.options.onBlur?.()
  }

  private onInput({ target }: Event): void {
    const cell = this.cellAt(target)
    const row = cell && this.rowOf(cell)
    if (!cell || !row) return
    const control = target as HTMLInputElement
    const kind = cell.column.editor?.kind
    if (kind === 'text') {
      this.focused = { id: cell.id, field: cell.field }
      this.typed = control.value
      this.options.onInput?.(row, cell.field, control.value)
    } else this.report(cell, kind === 'check' ? control.checked : control.value)
  }

  /** A click beside a check box ticks it too. */
  private onClick({ target }: MouseEvent): void {
    if (target instanceof HTMLElement && target.matches('.kvr-grid-cell'))
      target.querySelector<HTMLElement>('input[type=checkbox]')?.click()
  }

  private onKey(event: KeyboardEvent): void {
    const cell = this.cellAt(event.target)
    if (!cell) return
    // While a text is being typed, undo means that text and not the drawing.
    if (this.typed !== undefined && (event.ctrlKey || event.metaKey)) event.stopPropagation()
    if (event.key === 'Enter') {
      this.finishTyping()
      this.selectText(event.target)
    }
    if (cell.column.editor?.kind === 'text' && cell.column.editor.isNumber) writeDecimalSign(event)
    const from = { row: this.places.get(cell.id) ?? 0, column: this.columnIndex(cell.field) }
    if (!this.options.cellNavigation) {
      const below = this.lines[from.row + 1]
      if (event.key === 'Enter' && cell.column.editor?.kind === 'text' && below)
        this.focusCell(below.row.id, cell.field)
      return
    }
    const extent = { rows: this.lines.length, columns: this.columnList.length, rightToLeft: isRightToLeft() }
    const editor = (event.target as Element).matches('input, select') ? cell.column.editor?.kind : undefined
    // Outside a field, Delete and the arrows would act on the drawing.
    if (!editor && event.key !== 'Escape') event.stopPropagation()
    const to = cellAfterKey(event, from, extent, editor)
    if (!to) return
    event.preventDefault()
    event.stopPropagation()
    this.focusCell(this.lines[to.row].row.id, this.columnList[to.column].field)
  }

  /** What a column gains, the next one loses. */
  private onResize(press: PointerEvent, index: number): void {
    press.preventDefault()
    const widths = Array.from(this.header.children, (cell) => cell.getBoundingClientRect().width)
    const both = widths[index] + widths[index + 1]
    followPointer(press, ({ clientX }) => {
      const wanted = widths[index] + (clientX - press.clientX) * (isRightToLeft() ? -1 : 1)
      const width = Math.max(MIN_COLUMN_WIDTH, Math.min(wanted, both - MIN_COLUMN_WIDTH))
      this.setWidths(widths.toSpliced(index, 2, width, both - width))
    })
  }
}
