import type { CurbReturnStripeRecord } from '../records'

/** Says whether the street passes over the other one; at most one of the two does. */
export function setOverpass(
  stripes: readonly CurbReturnStripeRecord[],
  streetKey: number,
  isOverpass: boolean,
): void {
  const record = stripes.find(({ keyStreet }) => keyStreet === streetKey)
  if (!record) return
  if (isOverpass) for (const stripe of stripes) stripe.isOverpass = false
  record.isOverpass = isOverpass
}
