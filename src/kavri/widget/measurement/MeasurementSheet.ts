import { html, nothing, render } from 'lit-html'
import { kavri } from '../../kavri'
import { type Cells, type Problem, Sheet, type SheetRow, type SheetRules } from '../../measuring/Sheet'
import { agentOf } from '../../shape/agents'
import type { AttributeName } from '../../shape/attributes'
import type { ShapeAgent } from '../../shape/types'
import { layerName, Topic } from '../../tenum'
import { subscribe } from '../../topic'
import { hideTip, isTouchMode, showTip, Widget, type WidgetOptions } from '../../ui'
import { Measurement } from '../../utility/Measurement'
import type { ShapeGetter } from '../_MixinShapeValueSelector'
import { type CellEditor, Grid, type GridColumn } from '../grid'

/** What a shape gives its sheet to show. */
export interface SheetContent<Entry> {
  /** All that the rows depend on. */
  record: object
  entries: readonly Entry[]
  rules: SheetRules<Entry>
}

export interface SheetColumn {
  field: string
  label: string
  /** Percent of the grid. */
  width: number
  editor: CellEditor
  editable?(cells: Cells): boolean
}

export const plainText: CellEditor = { kind: 'text' }
export const selectedText: CellEditor = { kind: 'text', selectOnEntry: true }
export const lengthText: CellEditor = { ...selectedText, isNumber: true }

const INVALID = 'kavriMarkerGridInvalidCellValue'

/**
 * The points of the selected measurement, one in each row. They are written when a row or the grid is
 * left, and only when they have changed.
 */
export abstract class MeasurementSheet<
  Shape extends ShapeAgent,
  Entry extends { description?: string },
> extends Widget {
  readonly messageArea = document.createElement('div')
  protected readonly grid: Grid<SheetRow<Entry>>
  protected shape: Shape | undefined
  private sheet: Sheet<Entry> | undefined
  private current: SheetRow<Entry> | undefined
  /** As texts: what the rows were made from, and the entries that they last gave. */
  private loaded = ''
  private written = ''
  private isWriting = false
  private tipAnchor: Element | undefined

  protected abstract readonly attributeName: AttributeName
  /** Whether distances are checked with every keystroke, or else the whole row whenever a cell is left. */
  protected abstract readonly checksWhileTyping: boolean
  protected abstract getContent(shape: Shape): SheetContent<Entry>
  protected abstract getColumns(shape: Shape): SheetColumn[]
  protected abstract getHint(field: string, cells: Cells, shape: Shape): string
  /** The value of the attribute. */
  protected abstract toValue(entries: Entry[]): unknown
  /** The row that the user works in, whenever that may have changed. */
  protected onRow(_cells: Cells): void {}

  constructor(options: WidgetOptions = {}) {
    super(options)
    this.addClass('kavriMarkerGrid')
    const grid = new Grid<SheetRow<Entry>>({
      className: 'kavriMeasurementGrid',
      columns: [],
      cellNavigation: true,
      onInput: (row, field, text) => this.onInput(row, field, text),
      onChange: (row, field, value) => this.onCellChange(row, field, String(value)),
      onCellFocus: (row, field) => this.onCellFocus(row, field),
      onBlur: () => this.onGridBlur(),
    })
    this.grid = this.own(grid).placeAt(this)
    this.messageArea.className = 'kavriMarkerGridMessageArea'
    this.domNode.append(this.messageArea)
    this.listen(grid.domNode, 'wheel', () => this.hideProblem(), { passive: true })
    this.own(subscribe(Topic.takeOverTyping, (isAsked) => isAsked && this.commit(this.current)))
    this.own(
      subscribe(Topic.findTyping, (answer) => {
        const { sheet, shape } = this
        if (shape?.isInDom() && sheet?.rows.some((row) => sheet.isPending(row))) answer.isFound = true
      }),
    )
  }

  /** Recorded ones, and those that are typed but can't be. */
  get hasPoints(): boolean {
    return !!this.sheet?.rows.some((row) => row.isStored || this.sheet?.isOpen(row))
  }

  /** Loads the rows anew only when the shape, its record or the unit has changed. */
  setSelectorValue([getter]: readonly ShapeGetter[]): void {
    const shape = getter?.() as Shape | undefined
    if (!shape || this.isWriting) return
    const isSameShape = shape.getId() === this.shape?.getId()
    if (!isSameShape) this.commit()
    this.shape = shape
    const content = this.getContent(shape)
    if (isSameShape && this.sheet && describe(content) === this.loaded) this.sheet.rules = content.rules
    else this.load(shape, content, isSameShape ? this.sheet : undefined)
  }

  /** Replaces all points. */
  setEntries(entries: Entry[]): void {
    if (!this.shape) return
    this.write(this.shape, entries)
    this.load(this.shape, this.getContent(this.shape))
  }

  /** The page has been opened. Keys that step through the tabs keep the focus there. */
  refreshGrid(): void {
    if (!isTouchMode() && !document.activeElement?.matches('[role=tab]:focus-visible')) this.grid.focus()
  }

  // Rows that can't be recorded as they are typed

  /** By their IDs and descriptions; none when the measurement itself has gone. */
  getOpenRows(): string[] {
    this.onGridBlur()
    if (!this.shape?.isInDom()) return []
    return this.openRows.map(({ cells }) => `${cells.visibleId} ${cells.description}`.trim())
  }

  isFor(getters: readonly ShapeGetter[]): boolean {
    return getters.length === 1 && getters[0]()?.getId() === this.shape?.getId()
  }

  /** Selects the measurement again if need be, and shows what is wrong with the first of them. */
  goToOpenRow(): void {
    const { shape } = this
    if (!shape) return
    const { diagramManager, transactor } = kavri
    if (String(diagramManager.idsSelectedShapes) !== shape.getId()) {
      transactor.changeLayer(layerName.measurement)
      diagramManager.shapesSelect([shape.getId()])
      diagramManager.forceSelectionChange()
    }
    const [row] = this.openRows
    if (!row) return
    const field = row.problems[0]?.fields[0] ?? this.sheet?.rules.distanceFields[0] ?? ''
    this.grid.focusCell(row.id, field)
    this.showProblem(row, row.problems[0], field)
  }

  /** Their points are shown as they are recorded. */
  dropOpenRows(): void {
    if (this.shape?.isInDom()) this.load(this.shape, this.getContent(this.shape))
  }

  private get openRows(): SheetRow<Entry>[] {
    const { sheet } = this
    return sheet?.rows.filter((row) => sheet.isOpen(row)) ?? []
  }

  onGridBlur(): void {
    if (this.current && this.sheet?.isEdited(this.current)) this.sheet.leave(this.current)
    this.commit(this.grid.hasFocus ? this.current : undefined)
    this.hideProblem()
  }

  override destroy(): void {
    this.hideProblem()
    super.destroy()
  }

  // Reading and writing

  /** The sheet before is given when it is for the same shape: what is typed there goes on here. */
  protected load(shape: Shape, content: SheetContent<Entry>, before?: Sheet<Entry>): void {
    const sheet = new Sheet(content.rules, content.entries)
    const placeBefore = this.current?.id
    this.current = before && sheet.continueFrom(before, this.current)
    this.hideProblem()
    this.sheet = sheet
    this.loaded = describe(content)
    this.written = JSON.stringify(content.entries)
    this.grid.dropTyping()
    this.grid.columns = this.getColumns(shape).map(gridColumn)
    this.grid.rows = sheet.rows
    if (this.current && this.current.id !== placeBefore) this.grid.moveFocus(this.current.id)
    // The row with the focus may be gone, and have left an empty one in its place.
    if (this.current?.isUsed === false && this.grid.hasFocus) this.enter(this.current)
  }

  /** Only into the very shape that the rows came from: another drawing may use its id. */
  private commit(typedIn?: SheetRow<Entry>): void {
    const { sheet, shape } = this
    if (!sheet || !shape?.isInDom() || this.isWriting) return
    const entries = sheet.commit(typedIn)
    const text = JSON.stringify(entries)
    if (text !== this.written) {
      this.written = text
      const before = this.loaded
      this.write(shape, entries)
      const content = this.getContent(this.shape ?? shape)
      this.loaded = describe(content)
      if (this.loaded === before) this.load(this.shape ?? shape, content, sheet)
    }
    this.grid.refresh()
  }

  private write(shape: Shape, entries: Entry[]): void {
    const change = { attributeName: this.attributeName, value: this.toValue(entries), isMergeable: false }
    this.isWriting = true
    try {
      kavri.transactor.changeAttributeShapes([shape.node], change)
    } finally {
      this.isWriting = false
    }
    // A refused change leaves the shape with a new agent.
    this.shape = agentOf<Shape>(shape.node)
  }

  // Typing

  private onInput(row: SheetRow<Entry>, field: string, text: string): void {
    const { sheet } = this
    if (!sheet || !row.isUsed) return
    sheet.edit(row, field, text)
    if (!this.checksWhileTyping || !sheet.rules.distanceFields.includes(field)) return
    sheet.check(row, field)
    this.grid.refresh()
    this.showProblem(row, problemAt(row, field), field)
  }

  private onCellChange(row: SheetRow<Entry>, field: string, text: string): void {
    const { sheet } = this
    if (!sheet || !row.isUsed) return
    sheet.edit(row, field, text)
    if (this.checksWhileTyping) return
    sheet.check(row)
    this.showProblem(row, row.problems[0], field)
    this.onRow(row.cells)
  }

  private onCellFocus(wanted: SheetRow<Entry>, field: string): void {
    const left = this.current
    const isLeaving = left && left !== wanted && this.sheet?.isEdited(left)
    if (isLeaving) {
      this.sheet?.leave(left)
      this.commit()
    }
    const row = this.sheet?.rows[wanted.id - 1]
    if (!row || !this.enter(row, field)) return
    const isChecked = isLeaving || (left === row && !this.checksWhileTyping)
    const own = problemAt(row, field)
    if (!own && isChecked) this.showProblem(left, left.problems[0])
    else this.showProblem(row, own, field)
  }

  /** False when the focus had to go elsewhere. */
  private enter(wanted: SheetRow<Entry>, field?: string): boolean {
    const { sheet, shape } = this
    if (!sheet || !shape) return false
    const row = sheet.rowToEnter(wanted)
    const count = sheet.rows.length
    sheet.start(row)
    this.current = row
    if (row !== wanted) sheet.check(row)
    if (sheet.rows.length > count || row !== wanted) this.grid.rows = sheet.rows
    else this.grid.refresh()
    if (row !== wanted) {
      this.grid.focusCell(row.id, 'visibleId')
      this.showProblem(row, row.problems[0])
      return false
    }
    if (field) this.showHint(this.getHint(field, row.cells, shape))
    this.onRow(row.cells)
    return true
  }

  // Messages

  /** Paragraphs are set apart by an empty line. */
  showHint(text: string): void {
    render(paragraphs(text), this.messageArea)
  }

  /** At the cell, if that is one of the problem's. */
  private showProblem({ id }: SheetRow<Entry>, problem: Problem | undefined, field = ''): void {
    this.hideProblem()
    if (!problem?.message) return
    const { fields, isOfRow, message } = problem
    const anchor = isOfRow
      ? this.grid.rowNode(id)
      : this.grid.cellNode(id, fields.includes(field) ? field : fields[0])
    if (!anchor) return
    const icon =
      isOfRow && !this.checksWhileTyping ? html`<span id="kavriMarkerGridErrIcon"></span>` : nothing
    const kind = isOfRow ? 'kvr-row-problem' : 'kvr-cell-problem'
    showTip(anchor, html`${icon}<div class=${kind}>${paragraphs(message)}</div>`, {
      place: 'above',
      isError: true,
    })
    this.tipAnchor = anchor
  }

  private hideProblem(): void {
    if (this.tipAnchor) hideTip(this.tipAnchor)
    this.tipAnchor = undefined
  }
}

const describe = ({ record }: { record: object }) => JSON.stringify([Measurement.currentUom, record])

const paragraphs = (text: string) => text.split('\n\n').map((part) => html`<p>${part}</p>`)

/** One that marks the cell, or else the whole row. */
function problemAt({ problems }: SheetRow<unknown>, field: string): Problem | undefined {
  return (
    problems.find(({ fields }) => fields.includes(field)) ?? problems.find(({ fields }) => !fields.length)
  )
}

function gridColumn<Entry>({ editable, ...column }: SheetColumn): GridColumn<SheetRow<Entry>> {
  return {
    ...column,
    value: ({ cells }) => cells[column.field] ?? '',
    editable: ({ cells, isUsed }) => column.editor.kind === 'text' || (isUsed && (editable?.(cells) ?? true)),
    cellClass: ({ problems }) =>
      problems.some(({ fields }) => fields.includes(column.field)) ? INVALID : undefined,
  }
}
