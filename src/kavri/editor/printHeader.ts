import { nls } from '../nls'
import type { PrintHeader } from '../pane/print/PaperSizes'
import { isTypeofString } from '../utility/Utility'
import type { JsonRecord } from './givenRecords'

const MAX_ROWS = 3

/** Throws when the record doesn't describe what can stand above a printed diagram. */
export function checkPrintHeader(record: JsonRecord): PrintHeader {
  const { title, header = [], diagramCaption = '' } = record
  const { printHeaderValidationError, printHeaderValidationRowCountError } = nls.errorMessages
  if (Array.isArray(header) && header.length > MAX_ROWS) throw new Error(printHeaderValidationRowCountError)
  const isRight = isTypeofString(title) && isTypeofString(diagramCaption)
  if (!isRight || !Array.isArray(header) || !header.every(isRow)) throw new Error(printHeaderValidationError)
  return structuredClone(record) as object as PrintHeader
}

function isRow(row: unknown): boolean {
  return (
    Array.isArray(row) && row.every((cell) => isTypeofString(cell?.caption) && isTypeofString(cell?.value))
  )
}
