import { symbolAddress } from '../../diagram/symbolAddress'
import { nls } from '../../nls'
import { type OnError, reporting } from '../../service/failures'
import { notAvailable } from '../../service/unbuilt'
import { createError, isNonEmptyString } from '../../utility/Utility'
import { getWithSessionToken } from '../../utility/UtilityXhr'

/** What auto-draw sources and map files give: lists of things by kind, placed by latitude and longitude. */
export type GeographicShapes = Readonly<Record<string, unknown>>

const NO_DRAWING = notAvailable('Drawing geographic shapes')

/** Reads a record, given as JSON text, and fetches its symbols. Nothing draws them yet, so it always fails. */
export function addShapesFromJSON(text: string, _onSuccess: () => void, onError?: OnError): void {
  const fail = reporting(onError)
  const noSymbol = `${nls.errorMessages.ringNextGetFailed1190} ${NO_DRAWING}`
  fetchSymbols(JSON.parse(text)).then(
    () => fail(new Error(NO_DRAWING)),
    (cause) => fail(Object.assign(createError(noSymbol, 1190), { cause })),
  )
}

/** Each symbol that the record names, once. */
function findSymbolNames({ symbols, linearSymbols }: GeographicShapes): string[] {
  const records = [symbols, linearSymbols].flatMap((list) => (Array.isArray(list) ? list : []))
  return [...new Set(records.map(({ symbolName }) => symbolName).filter(isNonEmptyString))]
}

async function fetchSymbols(record: GeographicShapes): Promise<Map<string, string>> {
  const fetchOne = async (name: string) => [name, await getWithSessionToken(symbolAddress(name))] as const
  return new Map(await Promise.all(findSymbolNames(record).map(fetchOne)))
}
