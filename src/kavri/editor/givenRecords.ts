import { isTypeofString, isValid } from '../utility/Utility'

export type JsonRecord = Record<string, unknown>

/** Hosts that talk through pipes or frames give records as JSON text. Nothing stays nothing. */
export function readRecord(value: unknown, refusal: string): JsonRecord | undefined {
  const record = isTypeofString(value) ? parse(value, refusal) : value
  if (!isValid(record)) return undefined
  if (typeof record !== 'object') throw new Error(refusal)
  return record as JsonRecord
}

function parse(text: string, refusal: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw new Error(refusal)
  }
}
