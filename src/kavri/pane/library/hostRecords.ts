/*
 * Defines what the library keeps of the host's data and brings the given values into that form.
 * Case data and favorites are checked at run time and can be refused with an error; vehicles are
 * only tidied. The required symbols have no reader here and stay unchecked.
 */
import { format, nls } from '../../nls'
import { isNonEmptyString } from '../../utility/Utility'
import { findVehicleType, type VehicleDataRow } from '../../utility/vehicleData'

export interface CaseData {
  streetLabels: string[]
  unitLabels: string[]
}

export interface IncidentVehicle {
  label: string
  data: VehicleDataRow[]
  VIN?: string
  type?: string
}

export interface IncidentVehicles {
  decodeVINs?: boolean
  vehicles: IncidentVehicle[]
}

/** As a host gives them, once they have been checked. */
export interface GivenVehicles {
  decodeVINs?: boolean
  vehicles: { label: string; data?: VehicleDataRow[] }[]
}

export interface Favorite {
  /** The name of the symbol's file, as `filename`. */
  id: string
  name: string
  type: string
  filename: string
}

/** What the host has told the library. */
export interface HostRecords {
  caseData: CaseData
  vehicleData?: IncidentVehicles
  /** Unchecked. */
  requiredSymbols?: unknown
  favorites: Favorite[]
}

/**
 * Strict about names but lenient about values: an unknown key throws, while a list that is missing
 * or no array becomes empty. Null counts as an empty record.
 */
export function normalizeCaseData(record: unknown): CaseData {
  const { streetLabels, unitLabels, ...others } = (record ?? {}) as Record<string, unknown>
  const [name] = Object.keys(others)
  if (name !== undefined) throw new Error(format(nls.errorMessages.invalidCaseData, { name }))
  const texts = (list: unknown) => (Array.isArray(list) ? list.filter(isNonEmptyString) : [])
  return { streetLabels: texts(streetLabels), unitLabels: texts(unitLabels) }
}

export function normalizeVehicleData(record: GivenVehicles | undefined): IncidentVehicles {
  return { ...record, vehicles: (record?.vehicles ?? []).map(normalizeVehicle) }
}

function normalizeVehicle(given: GivenVehicles['vehicles'][number]): IncidentVehicle {
  // The rows are copied, so trimming doesn't alter the host's objects. A numeric id is kept, even
  // 0; otherwise the row's position serves.
  const data = (given.data ?? []).map((row, place) => ({
    ...row,
    name: row.name.trim(),
    value: row.value.trim(),
    id: typeof row.id === 'number' ? row.id : place,
  }))
  const vehicle: IncidentVehicle = { label: given.label.trim(), data }
  // The last such row wins, in whatever case its name is written: "vin" with A, then "VIN" with B,
  // gives B.
  const number = data.findLast(({ name }) => name.toLowerCase() === 'vin')
  if (number) vehicle.VIN = number.value
  const type = findVehicleType(data)
  if (type !== undefined) vehicle.type = type
  return vehicle
}

export function readFavorites(preferences: unknown): Favorite[] {
  // Null or a record without the list means no favorites; undefined is refused by the type test
  // below. One bad entry refuses the whole list, and what is accepted is cloned, so later changes
  // by the host don't reach it.
  const favorites: unknown = (preferences as { favorites?: unknown } | null)?.favorites ?? []
  if (typeof preferences === 'object' && Array.isArray(favorites) && favorites.every(isFavorite))
    return structuredClone(favorites)
  throw new Error('Attempted to set malformed favorites.')
}

function isFavorite(record: Partial<Favorite> | null): record is Favorite {
  return !!record && [record.id, record.name, record.type, record.filename].every(isNonEmptyString)
}
