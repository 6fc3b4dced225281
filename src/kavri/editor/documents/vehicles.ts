import { nls } from '../../nls'
import { ComputeService } from '../../service/ComputeService'
import { type OnError, reporting, toError } from '../../service/failures'
import type { DecodedVehicle } from '../../service/NHTSAService'
import { isNonEmptyString } from '../../utility/Utility'
import { isShownByDefault, type VehicleDataRow } from '../../utility/vehicleData'

export interface Vehicle {
  label: string
  data?: VehicleDataRow[]
}

/** What a host knows of the vehicles in the case. */
export interface VehicleData {
  vehicles: Vehicle[]
  decodeVINs?: boolean
}

const MAX_LENGTH = 30

const isShort = (value: unknown) => typeof value === 'string' && [...value].length <= MAX_LENGTH
const isFlag = (value: unknown) => value === undefined || typeof value === 'boolean'

/** Throws when a host's record isn't what it should be. */
export function checkVehicleData(record: { vehicles?: unknown; decodeVINs?: unknown }): VehicleData {
  const { vehicles, decodeVINs } = record
  const isRow = (row: VehicleDataRow) => isShort(row?.name) && isShort(row.value) && isFlag(row.show)
  const isVehicle = ({ label, data }: Vehicle) => isShort(label) && Array.isArray(data) && data.every(isRow)
  if (Array.isArray(vehicles) && vehicles.every((one) => one && isVehicle(one)) && isFlag(decodeVINs))
    return record as VehicleData
  throw new Error(nls.errorMessages.vehicleDataValidationError)
}

const named = (name: string) => (row: VehicleDataRow) => row.name.toLowerCase() === name.toLowerCase()

function findVIN({ data }: Vehicle): string | undefined {
  return data?.find(named('vin'))?.value?.trim()
}

/** Answers a copy of the record, completed by what the identification numbers tell. */
export function lookupVINs(
  vehicleData: VehicleData,
  onSuccess: (completed: VehicleData) => void,
  onError?: OnError,
): void {
  const fail = reporting(onError)
  const failHere = (error: unknown) => {
    fail(new Error(`Unable to lookup VINS. ${toError(error).message}`, { cause: error }))
  }
  try {
    const completed = structuredClone(vehicleData)
    const take = (decoded: DecodedVehicle[]) => {
      try {
        complete(completed, decoded)
      } catch (error) {
        return failHere(error)
      }
      onSuccess(completed)
    }
    ComputeService.decodeVINs(completed.vehicles.map(findVIN), take, fail)
  } catch (error) {
    failHere(error)
  }
}

/** Writes what was decoded into the rows of the vehicle with that number. */
function complete({ vehicles }: VehicleData, decoded: readonly DecodedVehicle[]): void {
  for (const { vin, data = [] } of decoded) {
    const vehicle = vehicles.find((one) => findVIN(one) === vin)
    if (!vehicle) continue
    vehicle.data ??= []
    for (const { Variable, Value } of data) {
      if (isNonEmptyString(Variable) && isNonEmptyString(Value))
        setRow(vehicle.data, Variable.slice(0, MAX_LENGTH), Value.slice(0, MAX_LENGTH))
    }
  }
}

function setRow(rows: VehicleDataRow[], name: string, value: string): void {
  const row = rows.find(named(name))
  if (row) row.value = value
  else rows.push({ name, value, show: isShownByDefault(name) })
}
