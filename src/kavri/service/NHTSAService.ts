/*
 * Asks an outside decoder about vehicle numbers and boils each answer down to at most five rows:
 * type, type id, make, model and year. The requests run side by side, and a failed one becomes a
 * value in the list, so the other answers survive it.
 */
import { nls } from '../nls'
import type { DecodedVariable } from '../symbols/rows'
import { askOutside, serviceAddresses } from '../utility/outside'
import { isNonEmptyString, isNumeric } from '../utility/Utility'
import { handleError } from '../utility/UtilityXhr'

/** What a vehicle-identification number tells. A failure stands in its place as an error, without data. */
export interface DecodedVehicle {
  vin?: string
  data?: DecodedVariable[]
}

/**
 * ValueId comes from outside and may be of any type, so it is tested before use.
 */
type Result = DecodedVariable & { ValueId?: unknown }

let isInitialized = false

/** Decodes vehicle-identification numbers with the public decoder, which learns nothing but the number. */
export const NHTSAService = {
  initialize(): void {
    if (isInitialized) throw new Error('NHTSA Service already initialized')
    isInitialized = true
  },
  reset(): void {
    if (!isInitialized) throw new Error('NHTSA Service not initialized')
    isInitialized = false
  },

  /** One answer for each number that isn't empty. Fails when none tells anything. */
  async decodeVINs(numbers: readonly (string | undefined)[]): Promise<DecodedVehicle[]> {
    // The answers keep the order of the numbers, but not their places: 'A', '' and 'B' give two
    // answers, with B second.
    const vehicles = await Promise.all(numbers.filter(isNonEmptyString).map(decode))
    // One answer with data is enough. An empty list of numbers has none and fails too.
    if (vehicles.some(({ data }) => data?.length)) return vehicles
    throw new Error(nls.errorMessages.vinServiceConnectError)
  },
}

async function decode(vin: string): Promise<DecodedVehicle> {
  try {
    const address = `${serviceAddresses.vinDecoder}/api/vehicles/decodevin/${encodeURIComponent(vin)}?format=json`
    const reply = await askOutside(address, { handleAs: 'json', headers: { 'Content-Type': 'text/plain' } })
    const results = (reply as { Results?: unknown } | null)?.Results
    // Caught just below, so an answer of the wrong shape is treated like a failed request.
    if (!Array.isArray(results)) throw new Error('The answer of the VIN decoder holds no results.')
    return { vin, data: entriesOf(results) }
  } catch (error) {
    // Returned, not thrown: the error takes the place of the vehicle, and the caller sees that
    // data is missing.
    return handleError(error as Error & DecodedVehicle, true, true)
  }
}

function entriesOf(results: readonly (Result | null)[]): DecodedVariable[] {
  // Copies the first result of that name under a new one: 'Model Year' with the value 2015 becomes
  // 'Year' with 2015. The answer itself stays unchanged.
  const entry = (variable: string, Variable = variable) => {
    const result = results.find((one) => one?.Variable === variable)
    return result ? { ...result, Variable } : undefined
  }
  const type = entry('Body Class', 'Type')
  // A 'Body Class' with the ValueId 7 gives a second row, 'TypeId' with the value '7'. Without a
  // numeric ValueId that row is left out.
  const typeId =
    type && isNumeric(type.ValueId) ? { ...type, Variable: 'TypeId', Value: String(type.ValueId) } : undefined
  return [type, typeId, entry('Make'), entry('Model'), entry('Model Year', 'Year')].filter(
    (one) => one !== undefined,
  )
}
