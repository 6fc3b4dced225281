import Papa from 'papaparse'
import { nls, supportedLocales } from '../nls'
import { Limits } from '../tenum'
import { Measurement, type Uom } from '../utility/Measurement'
import type { NumberSigns } from '../utility/Measurement/grammar'
import { isUnsureNumber, userLanguages } from '../utility/unsureNumber'
import { toInches } from './lengths'
import type { Frame, XYMarker } from './markers'
import { xyProblems } from './sheetRules'

/** Cells as they are written. */
export type CsvRows = readonly (readonly string[])[]

export interface CsvFile {
  rows: CsvRows
  /** What parts the cells. */
  delimiter?: string
}

/** What a column is imported as. */
export const columnRole = { none: '0', x: '1', y: '2', id: '3', description: '4' } as const
export type ColumnRole = (typeof columnRole)[keyof typeof columnRole]

const texts = nls.nls_XYMeasurement

/** In which Windows writes a language, where that isn't its code page of Western Europe. */
const CODE_PAGES: Readonly<Record<string, string>> = {
  ar: 'windows-1256',
  cs: 'windows-1250',
  el: 'windows-1253',
  he: 'windows-1255',
  hu: 'windows-1250',
  pl: 'windows-1250',
  ru: 'windows-1251',
  tr: 'windows-1254',
  zh: 'big5',
}

/** Spreadsheets write UTF-16 with its mark, UTF-8, or the code page of Windows. */
export function decodeCsv(bytes: Uint8Array): string {
  const wide = { '255,254': 'utf-16le', '254,255': 'utf-16be' }[String(bytes.subarray(0, 2))]
  const codePages = userLanguages().flatMap((language) => CODE_PAGES[language.slice(0, 2)] ?? [])
  for (const encoding of [wide ?? 'utf-8', ...codePages])
    try {
      return new TextDecoder(encoding, { fatal: true }).decode(bytes)
    } catch {
      // It is written in another one.
    }
  return new TextDecoder('windows-1252').decode(bytes)
}

/** The comma comes last: where another sign splits the lines as well, it is a decimal sign. */
const DELIMITERS = ['\t', ';', '|', ',']

/** The one that gives the shortest of the first rows most cells; nothing when none gives it enough. */
function findDelimiter(text: string): string | undefined {
  const counts = DELIMITERS.map((delimiter) => {
    const { data } = Papa.parse<string[]>(text, { delimiter, preview: 10, skipEmptyLines: 'greedy' })
    return data.length && Math.min(...data.map((row) => row.length))
  })
  const most = Math.max(...counts)
  return most >= Limits.minCsvImportColumns ? DELIMITERS[counts.indexOf(most)] : undefined
}

/** Spreadsheets may say in a first line what parts the cells: sep=; */
function takeSeparatorLine(text: string): { delimiter?: string; table: string } {
  const [line, named] = /^\s*"?sep *=([^\r\n]*)(?:\r\n?|\n|$)/i.exec(text) ?? []
  if (line === undefined) return { table: text }
  const signs = named.replaceAll('"', '')
  return { delimiter: /[^ ]/.exec(signs)?.[0] ?? signs[0], table: text.slice(line.length) }
}

/** The rows that can be imported, a header and one more; or why the file is refused. */
export function readCsv(text: string): CsvFile | { refusal: string } {
  if (text.includes('\0')) return { refusal: texts.unableToImportMsg }
  const { table, delimiter = findDelimiter(table) } = takeSeparatorLine(text)
  const rows: string[][] = []
  let isMalformed = false
  Papa.parse<string[]>(table, {
    skipEmptyLines: 'greedy',
    delimiter,
    step({ data, errors }, parser) {
      isMalformed ||= errors.some(({ code }) => code === 'MissingQuotes' || code === 'UndetectableDelimiter')
      if (rows.push(data) > Limits.maxCsvImportRows + 1) parser.abort()
    },
  })
  if (!rows.length) return { refusal: texts.noDataMsg }
  if (isMalformed) return { refusal: texts.unableToImportMsg }
  const imported = rows.slice(0, Limits.maxCsvImportRows + Number(hasHeaderRow(rows)))
  return imported.some((row) => row.length < Limits.minCsvImportColumns)
    ? { refusal: texts.dataColumnErr }
    : { rows, delimiter }
}

/** A length with its unit counts in that one. It may have a sign, and a number an exponent: -1,25E+01. */
function readLength(cell: string, uom?: Uom, numberSigns?: NumberSigns): number {
  const [, sign, length, exponent = ''] = /^\s*([+-]?)(.*?)(e[+-]?\d+\s*)?$/is.exec(cell)!
  return Number(sign + Measurement.parseTyped(length, { uom, numberSigns }, false) + exponent)
}

/** A number or a length, with a decimal point or as the page's language writes it; NaN for anything else. */
export function readNumber(cell = '', uom?: Uom): number {
  const value = readLength(cell, uom, { decimal: '.' })
  return Number.isNaN(value) ? readLength(cell, uom) : value
}

/** As "1.234,5" and "0,750" are written. A point without a comma would rather be a decimal sign itself. */
function readWithComma(cell = '', uom?: Uom): number {
  if (cell.includes('.') && !cell.includes(',')) return Number.NaN
  return readLength(cell, uom, { decimal: ',', group: '.' })
}

/** Its comma can't part thousands. */
const hasDecimalComma = (cell: string) =>
  !Number.isNaN(readWithComma(cell)) &&
  Number.isNaN(readLength(cell, undefined, { decimal: '.', group: ',' }))

const isNumber = (cell: string) => [readNumber, readWithComma].some((read) => !Number.isNaN(read(cell)))

/** However its digits are written and parted, and with a unit of any language: "1 005,20 m" is no heading either. */
function tellsNumber(cell: string): boolean {
  const length = cell.replace(/\P{L}*\p{N}\P{L}*(e[+-]?\d+)?/iu, '1 ')
  return supportedLocales.some((locale) => !Number.isNaN(Measurement.parseTyped(length, { locale })))
}

export function hasHeaderRow([first]: CsvRows): boolean {
  return first.every((cell) => cell.trim() && !tellsNumber(cell))
}

/** What of the file is offered, and whether there was more. */
export function offeredTable(rows: CsvRows, hasHeader: boolean) {
  const { maxCsvImportRows, maxCsvImportColumns } = Limits
  const data = rows.slice(Number(hasHeader))
  const headings = rows[0].map((cell, index) => (hasHeader ? cell : `${texts.column}${index + 1}`))
  return {
    headings: headings.slice(0, maxCsvImportColumns),
    data: data.slice(0, maxCsvImportRows),
    hasMoreRows: data.length > maxCsvImportRows,
    hasMoreColumns: headings.length > maxCsvImportColumns,
  }
}

/** A role is taken from the column that had it. */
export function withRole(roles: readonly ColumnRole[], column: number, role: ColumnRole): ColumnRole[] {
  return roles.map((other, index) => (index === column ? role : other === role ? columnRole.none : other))
}

export interface ImportCheck {
  /** Nothing while a role is missing or a cell is bad. */
  markers?: XYMarker[]
  /** By column, the rows in which it is bad. */
  badCells: Map<number, Set<number>>
  messages: Set<string>
  /** In inches, NaN where there is none. */
  distances: Record<'x' | 'y', number>[]
}

/** The diagram's own steps; but where those are coarser, metres keep their centimetres. */
function stepsFor(uom: Uom): Uom {
  const { currentUom, getMinimumStandardUnits } = Measurement
  return uom === 'meters' && getMinimumStandardUnits(uom) < getMinimumStandardUnits() ? uom : currentUom
}

/** The points of the rows, for the measurement that stands in the frame. */
export function checkImport(
  data: CsvRows,
  roles: readonly ColumnRole[],
  uom: Uom,
  frame: Frame,
  delimiter?: string,
): ImportCheck {
  const { x, y, id, description } = columnRole
  const columns = { x: roles.indexOf(x), y: roles.indexOf(y) }
  const [idColumn, descriptionColumn] = [roles.indexOf(id), roles.indexOf(description)]
  const chosen = (['x', 'y'] as const).filter((field) => columns[field] >= 0)
  const check: ImportCheck = { badCells: new Map(), messages: new Set(), distances: [] }
  const mark = (row: number, field: 'x' | 'y', message: string) => {
    check.badCells.set(columns[field], (check.badCells.get(columns[field]) ?? new Set<number>()).add(row))
    check.messages.add(message)
  }
  const written = data.flatMap((cells) => chosen.map((field) => cells[columns[field]] ?? ''))
  const isText = (column: number) => column === idColumn || column === descriptionColumn
  // Where semicolons part the cells, a comma is a decimal sign unless a point comes after it.
  // Between tabs it is one where some comma can't part thousands.
  const hasDecimalCommas =
    delimiter === ';'
      ? written.some((cell) => /,[^.]*$/.test(cell))
      : delimiter !== ',' &&
        data.some((cells) => cells.some((cell, column) => !isText(column) && hasDecimalComma(cell))) &&
        written.filter(isNumber).every((cell) => !Number.isNaN(readWithComma(cell)))
  const read = hasDecimalCommas ? readWithComma : readNumber
  const steps = stepsFor(uom)
  const markers = data.map((cells, row) => {
    const numbers = { x: read(cells[columns.x], uom), y: read(cells[columns.y], uom) }
    const marker = {
      markerId: cells[idColumn] ?? '',
      ...(descriptionColumn >= 0 && { description: cells[descriptionColumn] ?? '' }),
      x: toInches(numbers.x, uom, steps),
      y: toInches(numbers.y, uom, steps),
    }
    check.distances.push(marker)
    const problems = xyProblems(frame, marker)
    // Where one cell is to blame, the other isn't marked.
    const ofRow = problems.every(({ isOfRow }) => isOfRow) ? problems[0] : undefined
    for (const field of chosen) {
      const refusal = problems.find(({ fields }) => fields.includes(field)) ?? ofRow
      const isUnsure = isUnsureNumber(cells[columns[field]] ?? '')
      if (Number.isNaN(numbers[field]))
        mark(row, field, isUnsure ? nls.nlsNumberSpinner.unsureMessage : texts.nonNumericRowMsg)
      else if (refusal) mark(row, field, refusal.message)
    }
    return marker
  })
  const isReady = chosen.length === 2 && idColumn >= 0 && !check.badCells.size
  return isReady ? { ...check, markers } : check
}
