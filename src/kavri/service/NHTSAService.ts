import { notAvailable } from './unbuilt'

/** What a vehicle-identification number tells: names and values, as the decoder writes them. */
export interface DecodedVehicle {
  vin: string
  data?: { Variable: string; Value: string | null }[]
}

/** Nothing decodes vehicle-identification numbers yet, unless the host does. */
export const NHTSAService = {
  decodeVINs(_numbers: readonly (string | undefined)[]): Promise<DecodedVehicle[]> {
    return Promise.reject(new Error(notAvailable('Decoding of vehicle-identification numbers')))
  },
}
