/*
 * Turns the stored metadata of an older corner into the values to set now: lengths are rescaled
 * and the legacy ids move into the current keys. Values that were not stored are left out of the
 * result, so nothing is set for them.
 */
import type { CurbReturnStripeRecord } from '../../../streets/records'
import { kvrMeta } from '../../../tenum'
import { parseToGeomPoint } from '../../../utility/Utility'

/** Documents of the first version measure in this part of an inch. */
const OLD_UNITS = 63.5

interface OldRecord extends CurbReturnStripeRecord {
  legacyIdStreet?: number
  legacyIdStripe?: number
}

/** What to set in the metadata of a corner that was stored by an older version. */
export function upgradedMetadata(
  read: <Value>(key: string) => Value | undefined,
  storedVersion: number,
): Record<string, unknown> {
  // From version 2 on nothing is rescaled; before that, a stored 635 becomes 10.
  const scale = storedVersion < 2 ? 1 / OLD_UNITS : 1
  const legacyKey = read<number>(kvrMeta.legacyId)
  const records = read<OldRecord[]>(kvrMeta.streetStripes)
  const ptApex = read<string>(kvrMeta.ptApex)
  return {
    ...(ptApex && { [kvrMeta.ptApex]: scaled(ptApex, scale) }),
    ...(typeof legacyKey === 'number' && { [kvrMeta.key]: legacyKey }),
    [kvrMeta.legacyId]: undefined,
    ...(records && { [kvrMeta.streetStripes]: records.map((record) => upgraded(record, scale)) }),
  }
}

/**
 * The legacy ids are taken out of the record, and win over its keys where present, even when they
 * are 0.
 */
function upgraded({ legacyIdStreet, legacyIdStripe, ...record }: OldRecord, scale: number): OldRecord {
  return {
    ...record,
    keyStreet: legacyIdStreet ?? record.keyStreet,
    keyStripe: legacyIdStripe ?? record.keyStripe,
    ptSetback: scaled(record.ptSetback, scale),
    apexOffset: record.apexOffset * scale,
    setbackOffset: record.setbackOffset * scale,
    ...(record.setbackPref !== undefined && { setbackPref: record.setbackPref * scale }),
  }
}

function scaled(text: string, scale: number): string {
  const point = parseToGeomPoint(text)
  point?.scale(scale, scale)
  // Text that can't be parsed, or needs no scaling, is returned exactly as it was stored.
  return point && scale !== 1 ? String(point) : text
}
