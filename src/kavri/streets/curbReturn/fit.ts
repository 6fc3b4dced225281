import {
  type Crossing,
  type CrossingSide,
  type CurbReturn,
  type CurbReturnFit,
  findStripe,
  type StreetNet,
} from '../engine/net'
import type { CurbReturnStripeRecord } from '../records'
import { isBeyondApex, setbackPoint, sideOf, storedPoint, wrap } from './corner'
import { quadraticCurve } from './curve'

/** A curb return at the crossing; it has no key yet. The fits are those of the crossing's two sides. */
export function createCurbReturn(
  net: StreetNet,
  crossing: Crossing,
  fits: readonly [CurbReturnFit, CurbReturnFit],
): CurbReturn {
  const curbReturn: CurbReturn = {
    key: 0,
    surface: crossing.sides[0].street.surface,
    apex: crossing.pt,
    stripes: [],
    isHidden: false,
    curve: '',
    spans: [],
  }
  resetCurbReturn(net, curbReturn, crossing, fits)
  return curbReturn
}

/** Moves the curb return to the crossing. */
export function resetCurbReturn(
  net: StreetNet,
  curbReturn: CurbReturn,
  { pt, sides }: Crossing,
  fits: readonly [CurbReturnFit, CurbReturnFit],
): void {
  curbReturn.apex = storedPoint(pt)
  curbReturn.stripes = sides.map((side, i) => fitRecord(net, side, fits[i]))
  curbReturn.spans = []
  curbReturn.curve = quadraticCurve(curbReturn)
}

function fitRecord(net: StreetNet, side: CrossingSide, fit: CurbReturnFit): CurbReturnStripeRecord {
  const { street, stripe, next } = side
  const { apexOffset, setbackOffset, setbackPref, isOverpass } = fit
  // In the order in which a document keeps the fields, so that a stored corner compares equal.
  const record: CurbReturnStripeRecord = {
    __serializedType: 'stripe',
    keyStreet: street.key,
    keyStripe: stripe.key,
    ptSetback: '',
    apexOffset,
    setbackOffset,
    setbackPref,
    isOverpass,
    pathConstraint: undefined,
  }
  if (setbackOffset < 0 || setbackOffset > stripe.length) record.extendedInfo = connection(net, next)
  record.ptSetback = String(setbackPoint({ path: stripe.path, record }))
  return record
}

function connection(net: StreetNet, next: CrossingSide['next']): CurbReturnStripeRecord['extendedInfo'] {
  const stripe = next && findStripe(net, next.streetKey, next.stripeKey)
  if (!stripe) return undefined
  const { streetKey, stripeKey, backwards } = next
  return { streetKey, stripeKey, backwards, stripePath: stripe.record.primary.profile }
}

/** Takes the setbacks back to where they were wanted, after a neighbour has made room. */
export function resetSetbacks(net: StreetNet, curbReturn: CurbReturn): void {
  for (const record of curbReturn.stripes) {
    const side = sideOf(net, record)
    if (!side) continue
    const distance = isBeyondApex(record) ? record.setbackPref : -record.setbackPref
    if (side.path.isClosed) record.apexOffset = wrap(record.apexOffset, side.path.getLength())
    record.extendedInfo = connection(net, record.extendedInfo)
    record.setbackOffset = withinReach(
      record.apexOffset + distance,
      side.path,
      record.extendedInfo ? Number.POSITIVE_INFINITY : net.settings.curbReturnSetback[curbReturn.surface],
    )
    record.ptSetback = String(setbackPoint(side))
  }
}

/** Beyond the ends of an open stripe a setback reaches only so far. */
function withinReach(
  offset: number,
  path: { isClosed: boolean; getLength(): number },
  reach: number,
): number {
  return path.isClosed ? offset : Math.min(Math.max(offset, -reach), path.getLength() + reach)
}
