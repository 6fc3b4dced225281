import { format, nls } from '../nls'
import { isTypeofNumber } from '../utility/Utility'
import type { GeoLocation } from './MapLayer'

const LIMITS = { latitude: 90, longitude: 180 }

/** Nothing stands for no location. */
export function checkLocation(location: unknown): asserts location is GeoLocation | undefined {
  const { mustBeBetween, mustBeObjectOrUndefined, mustBeString } = nls.errorMessages
  if (location === undefined) return
  if (typeof location !== 'object' || !location) fail(mustBeObjectOrUndefined, { name: 'location' })
  const record = location as Record<string, unknown>
  for (const [name, max] of Object.entries(LIMITS)) {
    const value = record[name]
    const isInside = isTypeofNumber(value) && Math.abs(value) <= max
    if (!isInside) fail(mustBeBetween, { name, min: -max, max })
  }
  if (record.description && typeof record.description !== 'string')
    fail(mustBeString, { name: 'description' })
}

function fail(message: string, values: Record<string, string | number>): never {
  throw new Error(format(message, values))
}
