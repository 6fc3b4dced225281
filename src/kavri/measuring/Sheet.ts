import { nls } from '../nls'
import { Measurement } from '../utility/Measurement'
import { isUnsureNumber } from '../utility/unsureNumber'

/** The texts of a row, by field. Every row has `visibleId` and `description`. */
export type Cells = Readonly<Record<string, string>>

export interface Problem {
  /** The cells that are marked. */
  fields: readonly string[]
  message: string
  /** It lies in how the cells go together. */
  isOfRow?: boolean
}

export interface Reading<Entry> {
  /** Where the point lies; nothing when the cells don't make one. */
  values?: Partial<Entry>
  problems: Problem[]
}

/** What one kind of measurement makes of its rows. */
export interface SheetRules<Entry> {
  /** The key of an entry's ID, and whether an automatic one is stored as a number. */
  id: { key: keyof Entry & string; isNumber?: boolean }
  /** Clearing one of these deletes the point. */
  distanceFields: readonly string[]
  /** Besides ID and description. */
  newCells: Cells
  cellsOf(entry: Entry): Cells
  /** `kept` answers the stored entry for a field that wasn't edited: its text is rounded, and isn't to be read. */
  read(cells: Cells, kept: (field: string) => Entry | undefined): Reading<Entry>
  /** Where storing puts a row's cells in another order: the field under which this one comes back. */
  fieldAsStored?(field: string, cells: Cells): string
}

export interface SheetRow<Entry> {
  /** Counts from 1. */
  id: number
  isUsed: boolean
  cells: Cells
  /** The cells before they were edited. */
  settled: Cells
  /** What the row stands for; it keeps that of a deleted point, whose other distance may be wanted again. */
  entry?: Entry
  isStored: boolean
  problems: Problem[]
}

const LEAST_ROWS = 9
const EMPTY: Cells = {}
const LABELS = ['visibleId', 'description']

const editedFields = ({ cells, settled }: SheetRow<unknown>) =>
  Object.keys(cells).filter((field) => cells[field] !== settled[field])

/**
 * The rows in which measured points are entered, one after the other. A row keeps its stored entry, and
 * only what is edited is read: looking at a point never rounds or drops it.
 */
export class Sheet<Entry extends { description?: string }> {
  readonly rows: SheetRow<Entry>[] = []
  private readonly uom = Measurement.currentUom

  constructor(
    public rules: SheetRules<Entry>,
    entries: readonly Entry[],
  ) {
    for (const entry of entries) {
      const cells = {
        visibleId: String(entry[rules.id.key] ?? '') || ' ',
        description: String(entry.description ?? ''),
        ...rules.cellsOf(entry),
      }
      this.check(Object.assign(this.addRow(), { isUsed: true, cells, settled: cells, entry, isStored: true }))
    }
    do this.addRow()
    while (this.rows.length < LEAST_ROWS)
    this.start(this.rows[0])
  }

  private addRow(index = this.rows.length): SheetRow<Entry> {
    const row = { id: 0, isUsed: false, cells: EMPTY, settled: EMPTY, isStored: false, problems: [] }
    this.rows.splice(index, 0, row)
    for (let place = index; place < this.rows.length; place++) this.rows[place].id = place + 1
    return row
  }

  /** Follows the highest number of the other rows. One without an ID takes a number, too. */
  private nextNumber(row: SheetRow<Entry>): number {
    const others = this.rows.filter((other) => other.isUsed && other !== row)
    return others.reduce((next, { cells }) => {
      const number = Number(cells.visibleId)
      if (!cells.visibleId.trim()) return next + 1
      return Number.isFinite(number) ? Math.max(next, Math.floor(number) + 1) : next
    }, 1)
  }

  /** Gives a row in which nothing stands the next number. There is always an empty one at the end. */
  start(row: SheetRow<Entry>, visibleId = String(this.nextNumber(row))): void {
    if (row.isUsed && (row.entry || this.isEdited(row))) return
    const cells = { visibleId, description: '', ...this.rules.newCells }
    Object.assign(row, { isUsed: true, cells, settled: cells })
    if (row === this.rows.at(-1)) this.addRow()
  }

  /** No row is skipped: the way to an empty one ends in the last used row, or behind it when something stands in that. */
  rowToEnter(wanted: SheetRow<Entry>): SheetRow<Entry> {
    if (wanted.isUsed) return wanted
    const last = this.rows.findLastIndex((row) => row.isUsed)
    return this.rows[this.rows[last].entry || this.isEdited(this.rows[last]) ? last + 1 : last]
  }

  edit(row: SheetRow<Entry>, field: string, text: string): void {
    row.cells = { ...row.cells, [field]: text }
  }
  isEdited(row: SheetRow<Entry>): boolean {
    return row.cells !== row.settled && editedFields(row).length > 0
  }

  /** Something stands in the row that can't be recorded. Clearing a distance is no such thing: it deletes the point. */
  isOpen(row: SheetRow<Entry>): boolean {
    const isBlank = (field: string) => !row.cells[field].trim()
    const edited = editedFields(row)
    if (edited.every(isBlank)) return false
    const isLabelled = edited.every((field) => LABELS.includes(field))
    if (row.entry && (isLabelled || this.rules.distanceFields.some(isBlank))) return false
    return !this.read(row).values
  }

  /** What is typed in the row isn't recorded yet, or can't be. */
  isPending(row: SheetRow<Entry>): boolean {
    if (row.cells === row.settled) return false
    const recorded = row.isStored ? row.entry : undefined
    return this.isOpen(row) || JSON.stringify(this.entryOf(row)) !== JSON.stringify(recorded)
  }

  /**
   * Takes over what the sheet before this one couldn't record, and the row that is being typed in; not
   * for a point that has gone meanwhile. Answers where that row is now.
   */
  continueFrom(before: Sheet<Entry>, typedIn?: SheetRow<Entry>): SheetRow<Entry> | undefined {
    const unit = before.uom === this.uom ? '' : before.uom === 'meters' ? ' m' : ' ft'
    let current = typedIn && this.rows[typedIn.id - 1]
    for (const row of before.rows) {
      const isTypedIn = row === typedIn && before.isEdited(row) && (row.isStored || !row.entry)
      if (!isTypedIn && !before.isOpen(row)) continue
      const continued = this.continueRow(row, unit)
      if (continued && row === typedIn) current = continued
    }
    return current
  }

  /** With the unit in which its bare numbers were typed, if that is no longer the one in force. */
  private continueRow(before: SheetRow<Entry>, unit: string): SheetRow<Entry> | undefined {
    const row = before.isStored ? this.rows[before.id - 1] : this.freeRow(before)
    if (!row || (before.isStored && row.settled.visibleId !== before.settled.visibleId)) return undefined
    for (const field of editedFields(before)) {
      const moved = before.isStored ? this.rules.fieldAsStored?.(field, before.settled) : undefined
      const isBare = this.rules.distanceFields.includes(field) && /\d\s*$/.test(before.cells[field])
      this.edit(row, moved ?? field, before.cells[field] + (isBare ? unit : ''))
    }
    if (before.problems.length) this.check(row)
    return row
  }

  /** For a row without a point, under its number and at its place, as far as there are rows before it. */
  private freeRow({ id, settled }: SheetRow<Entry>): SheetRow<Entry> {
    const free = this.rows.findIndex((row) => !row.isStored && !this.isEdited(row))
    const row = id - 1 < free ? this.addRow(id - 1) : this.rows[free]
    row.isUsed = false
    this.start(row, settled.visibleId)
    return row
  }

  private read(row: SheetRow<Entry>): Reading<Entry> {
    const { values, problems } = this.rules.read(row.cells, (field) =>
      row.cells[field] === row.settled[field] ? row.entry : undefined,
    )
    const isUnsure = (field: string) =>
      this.rules.distanceFields.includes(field) && isUnsureNumber(row.cells[field])
    const message = nls.nlsNumberSpinner.unsureMessage
    return {
      values,
      problems: problems.map((problem) =>
        problem.fields.some(isUnsure) ? { ...problem, message } : problem,
      ),
    }
  }

  /** Marks what is wrong with the row; with a field, only what is wrong with that cell by itself. */
  check(row: SheetRow<Entry>, field?: string): void {
    const { problems } = this.read(row)
    const isOwn = ({ fields, isOfRow }: Problem) => !isOfRow && fields.includes(field!)
    const isOthers = (problem: Problem) => !problem.isOfRow && !isOwn(problem)
    row.problems = field ? [...problems.filter(isOwn), ...row.problems.filter(isOthers)] : problems
  }

  /** Marks besides what keeps a row from being recorded that is no fault while it is typed in. */
  leave(row: SheetRow<Entry>): void {
    this.check(row)
    if (!this.isOpen(row) || row.problems.some(({ fields }) => fields.length)) return
    const { distanceFields } = this.rules
    const missing = distanceFields.filter((field) => !row.cells[field].trim())
    row.problems.push({ fields: missing.length ? missing : distanceFields, message: '' })
  }

  /** A cleared distance deletes the point; other text that makes none leaves it where it is stored. */
  entryOf(row: SheetRow<Entry>): Entry | undefined {
    // A cleared distance that is typed again as it was brings its point back.
    if (!this.isEdited(row)) return row.entry
    const { cells, entry, isStored } = row
    const edited = editedFields(row)
    const { id, distanceFields } = this.rules
    if (edited.some((field) => distanceFields.includes(field) && !cells[field].trim())) return undefined
    const values = entry && edited.every((field) => LABELS.includes(field)) ? {} : this.read(row).values
    if (!values && !isStored) return undefined
    const automatic = id.isNumber ? Number(cells.visibleId) : cells.visibleId
    return {
      ...(entry ?? { [id.key]: automatic, description: '' }),
      ...(edited.includes('visibleId') && { [id.key]: cells.visibleId }),
      ...(edited.includes('description') && { description: cells.description }),
      ...values,
    } as Entry
  }

  /**
   * Takes the edits into the entries, and answers those. Lengths are then shown as they are stored, but
   * in the row that is still being typed in. Text that makes no point stays, as an edit.
   */
  commit(typedIn?: SheetRow<Entry>): Entry[] {
    for (const row of this.rows) {
      if (row.cells === row.settled) continue
      const entry = this.entryOf(row)
      const isRead = this.read(row).values !== undefined
      row.isStored = entry !== undefined
      if (!entry) continue
      row.entry = entry
      const { visibleId, description } = row.cells
      if (isRead && row !== typedIn) row.cells = { visibleId, description, ...this.rules.cellsOf(entry) }
      row.settled = isRead ? row.cells : { ...row.settled, visibleId, description }
    }
    return this.rows.flatMap(({ entry, isStored }) => (entry && isStored ? entry : []))
  }
}
