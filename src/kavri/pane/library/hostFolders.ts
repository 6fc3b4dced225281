/*
 * Turns the host's records into library items and adds them to those read from a file. Each of the
 * two exported functions returns a new list in which a folder holds the made items and the same
 * items also stand at the top level; favorites are only in their folder. Labels go into the file's
 * own labels folder if it has one. Ids are numbered by position, so they hold only as long as the
 * host's lists keep their order.
 */
import { nls } from '../../nls'
import { vehicleTypes } from '../../tenum'
import { isNonEmptyString } from '../../utility/Utility'
import { findVehicleSymbol, type VehicleDataRow } from '../../utility/vehicleData'
import type { HostRecords, IncidentVehicle } from './hostRecords'
import { type Item, isRoot } from './items'

const text = nls.nlsSymbolManager
/**
 * The file of every label made here. As a result of findVehicleSymbol it means that there is no
 * symbol to offer besides the label.
 */
const TAG = vehicleTypes.other
const DEFAULT_UNITS = [1, 2, 3, 4, 5]

export const FAVORITES = 'Favorites'

/** The items of the streets' file, with the names of the case's streets. */
export function withStreetLabels(items: readonly Item[], { caseData }: HostRecords): Item[] {
  const labels = caseData.streetLabels.map((name, at) => ({
    id: `streetLabel_${at + 1}`,
    name,
    type: 'labelstreet',
    filename: TAG,
    toolTip: text.streetLabelToolTip,
  }))
  return withLabels(items, labels)
}

/**
 * The items of the symbols' file, with the host's folders. Their content is listed too, for the search;
 * but no favorite, which would be found twice.
 */
export function withCaseFolders(items: readonly Item[], records: HostRecords): Item[] {
  const required = requiredItems(records.requiredSymbols)
  const vehicles = (records.vehicleData?.vehicles ?? []).flatMap(vehicleItems)
  const favorites = records.favorites.map(({ id, name, type, filename }) => ({ id, name, type, filename }))
  return [
    folder('Required Symbols', text.requiredLabel, required),
    folder('Incident Vehicles', text.incidentVehiclesLabel, vehicles),
    { ...folder(FAVORITES, text.favoritesLabel, favorites), empty: false },
    ...required,
    ...vehicles,
    ...withLabels(items, unitLabels(records.caseData.unitLabels)),
  ]
}

/**
 * An empty folder is still listed, but marked so that the tree hides it. The favorites folder
 * overrides the mark.
 */
function folder(id: string, name: string, symbols: Item[]): Item {
  return { id, name, type: 'root', symbols, empty: !symbols.length }
}

/**
 * The labels folder is recognized by its displayed name. A copy takes its place and the given
 * items stay as they are, so calling this again with them doesn't pile up labels.
 */
function withLabels(items: readonly Item[], labels: Item[]): Item[] {
  const own = items.find((item) => isRoot(item) && item.name === text.labelsLabel)
  if (!own) return [...items, folder('Labels', text.labelsLabel, labels), ...labels]
  const filled = { ...own, symbols: [...labels, ...(own.symbols ?? [])] }
  return [...items.map((item) => (item === own ? filled : item)), ...labels]
}

function unitLabel(id: string, name: string): Item {
  return { id, name, type: 'labelunit', filename: TAG, toolTip: text.unitLabelToolTip }
}

function unitLabels(names: readonly string[]): Item[] {
  if (names.length) return names.map((name, at) => unitLabel(`unitLabel_${at + 1}`, name))
  return DEFAULT_UNITS.map((n) => unitLabel(`unitDefaultLabel_${n}`, `${text.defaultUnitLabel} ${n}`))
}

/**
 * Gives a label and, if the type has a symbol, that symbol as well; both share one id. A blank
 * label or VIN is passed over for the name, which is why this uses || and not ??.
 */
function vehicleItems({ label, VIN, type, data }: IncidentVehicle, at: number): Item[] {
  const tag = {
    ...unitLabel(`unitVehicle_${at + 1}`, label || VIN || text.unknownVehicleName),
    ...rows(data),
  }
  const filename = findVehicleSymbol(type)
  return filename === TAG ? [tag] : [tag, { ...tag, type: 'symbol', filename, label }]
}

function requiredItems(record: unknown): Item[] {
  const entries = (record as { symbols?: unknown } | null | undefined)?.symbols
  if (!Array.isArray(entries)) return []
  // Nothing has checked the entries, so each field is tested before use. The position counts
  // skipped entries too.
  return entries.flatMap((entry: Record<string, unknown> | null, at) => {
    const { filename, label, VIN, data } = entry ?? {}
    if (!isNonEmptyString(filename)) return []
    const name = [label, VIN].find(isNonEmptyString) ?? filename
    const item = { ...unitLabel(`symbolItem_${at + 1}`, name), type: 'symbol', filename, ...rows(data) }
    return [isNonEmptyString(label) ? { ...item, label } : item]
  })
}

/**
 * An empty list counts as no data, and the key is then left out: SymbolManager.mayBeFavorite
 * refuses an item as soon as it has data, and an empty array would be truthy.
 */
function rows(data: unknown): { data?: VehicleDataRow[] } {
  return Array.isArray(data) && data.length ? { data } : {}
}
