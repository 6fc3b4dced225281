import { symbolAddress } from '../../diagram/symbolAddress'
import { nls } from '../../nls'
import { createError, isNonEmptyString } from '../../utility/Utility'
import { getWithSessionToken } from '../../utility/UtilityXhr'
import { type OnError, reporting } from './failures'

/** What auto-draw sources and map files give: lists of things by kind, placed by latitude and longitude. */
export type GeographicShapes = Readonly<Record<string, unknown>>

type Symbols = ReadonlyMap<string, string>

/** Adds the shapes of a record, given as JSON text. */
export function addShapesFromJSON(text: string, onSuccess: () => void, onError?: OnError): void {
  const fail = reporting(onError)
  const record = JSON.parse(text) as GeographicShapes
  const add = (symbols: Symbols) => ingest(record, symbols, onSuccess, fail)
  fetchSymbols(record).then(add, (cause) =>
    fail(Object.assign(createError(nls.errorMessages.ringNextGetFailed1190, 1190), { cause })),
  )
}

/** Each symbol that the record names, once. */
export function findSymbolNames({ symbols, linearSymbols }: GeographicShapes): string[] {
  const records = [symbols, linearSymbols].flatMap((list) => (Array.isArray(list) ? list : []))
  return [...new Set(records.map(({ symbolName }) => symbolName).filter(isNonEmptyString))]
}

async function fetchSymbols(record: GeographicShapes): Promise<Symbols> {
  const fetchOne = async (name: string) => [name, await getWithSessionToken(symbolAddress(name))] as const
  return new Map(await Promise.all(findSymbolNames(record).map(fetchOne)))
}

function ingest(
  _record: GeographicShapes,
  _symbols: Symbols,
  _onSuccess: () => void,
  fail: (error: Error) => void,
): void {
  fail(new Error('This editor can’t draw geographic shapes yet.'))
}
