import { vehicleColors, vehicleDataNames, vehicleTypes, vehicleTypesById } from '../tenum'

/** A row of what a host or a decoded identification number tells of a vehicle. */
export interface VehicleDataRow {
  name: string
  value: string
  show?: boolean
  id?: number
}

type Table = Readonly<Record<string, string | undefined>>

const symbolsById: Table = vehicleTypesById
const symbolsByType: Table = vehicleTypes
const colors: Table = vehicleColors

/** Whether a row that is new in a vehicle's data is shown beside the vehicle. */
export function isShownByDefault(rowName: string): boolean {
  const { year, make, model } = vehicleDataNames
  return [year, make, model].some((name) => name === rowName.toLowerCase())
}

/** A type id, a type word, or the text as it was given when it names neither. */
export function findVehicleType(rows: readonly VehicleDataRow[]): string | undefined {
  const value = findValue(rows, 'typeid') ?? findValue(rows, vehicleDataNames.type)
  if (value === undefined || symbolsById[value]) return value
  return Object.keys(vehicleTypes).findLast((word) => value.toLowerCase().startsWith(word)) ?? value
}

/** File name of the library symbol that stands for the type; a mere label for an unknown one. */
export function findVehicleSymbol(type = ''): string {
  return symbolsById[type] ?? symbolsByType[type] ?? vehicleTypes.other
}

export function findVehicleColor(rows: readonly VehicleDataRow[]): string | undefined {
  return colors[findValue(rows, vehicleDataNames.color) ?? '']
}

function findValue(rows: readonly VehicleDataRow[], name: string): string | undefined {
  return rows.find((row) => row.name.toLowerCase() === name)?.value
}
