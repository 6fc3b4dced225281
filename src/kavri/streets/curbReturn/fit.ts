import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { cosDeg, sinDeg } from '../../utility/UtilityMath'
import { roomBeforeEnds } from '../engine/endsAcross'
import {
  type Crossing,
  type CrossingSide,
  type CurbReturn,
  type CurbReturnFit,
  findStripe,
  type NextStripe,
  pavedBorderOf,
  type StreetNet,
} from '../engine/net'
import { onLoop } from '../engine/paths'
import type { CurbReturnStripeRecord } from '../records'
import { isApart, isBeyondApex, SMALLEST_SETBACK, setbackPoint, storedPoint } from './corner'

/** Inches: how exactly the place is found where a curb line touches a ring. */
const STEP = 6

type Fits = readonly CurbReturnFit[]

/** A curb return at the crossing, without a key and a curve yet. The fits are those of the two sides. */
export function createCurbReturn(net: StreetNet, crossing: Crossing, fits: Fits): CurbReturn {
  const isHidden = fits.some(({ isOverpass }) => isOverpass)
  const { surface } = net
  const unfitted: CurbReturn = {
    key: 0,
    surface,
    apex: crossing.pt,
    stripes: [],
    isHidden,
    curve: '',
    spans: [],
  }
  return resetCurbReturn(net, unfitted, crossing, fits)
}

/** The curb return, moved to the crossing. */
export function resetCurbReturn(
  net: StreetNet,
  curbReturn: CurbReturn,
  { pt, sides }: Crossing,
  fits: Fits,
): CurbReturn {
  const stripes = sides.map((side, i) => fitRecord(net, side, fits[i], pt))
  return { ...curbReturn, apex: storedPoint(pt), stripes, spans: [] }
}

/** The curb return with its setbacks back where they were wanted, after a neighbour has made room. */
export function resetSetbacks(net: StreetNet, curbReturn: CurbReturn): CurbReturn {
  const stripes = curbReturn.stripes.map((record) => {
    const street = net.byKey.get(record.keyStreet)
    const stripe = findStripe(net, record.keyStreet, record.keyStripe)
    if (!street || !stripe) return { ...record }
    return fitRecord(
      net,
      { street, stripe, offset: record.apexOffset, leadsAway: isBeyondApex(record) },
      record,
      curbReturn.apex,
    )
  })
  return { ...curbReturn, stripes, spans: [] }
}

function fitRecord(
  net: StreetNet,
  { street, stripe, offset, leadsAway }: CrossingSide,
  { setbackPref, isOverpass }: CurbReturnFit,
  apex: GeomPoint,
): CurbReturnStripeRecord {
  const { path, length } = stripe
  const apexOffset = path.isClosed ? onLoop(offset, length) : offset
  const { from, to } = pavedBorderOf(street, stripe)
  const direction = leadsAway ? 1 : -1
  const room = leadsAway ? to - apexOffset : apexOffset - from
  const beyondEnd = Math.max(from - apexOffset, apexOffset - to)
  let wanted = Math.max(Math.abs(setbackPref), SMALLEST_SETBACK)
  // Beside a ring there is one line only that closes the edge: from the border's end to where it touches the ring.
  if (beyondEnd > 1) wanted = beyondEnd
  else if (isApart(path, apexOffset, apex)) wanted = reachToTangent(path, apexOffset, direction, apex)
  else wanted = Math.min(wanted, roomBeforeEnds(net, [street.key, stripe.key], apexOffset, direction))
  const extendedInfo =
    wanted > room ? connection(net, leadsAway ? stripe.afterStop : stripe.beforeStart) : undefined
  // Where nothing goes on from a stripe's end, the curb line ends there too.
  const isBound = !path.isClosed && !extendedInfo
  const reach = isBound ? Math.min(wanted, Math.max(room, SMALLEST_SETBACK)) : wanted
  const record: CurbReturnStripeRecord = {
    __serializedType: 'stripe',
    keyStreet: street.key,
    keyStripe: stripe.key,
    ptSetback: '',
    apexOffset,
    setbackOffset: apexOffset + (leadsAway ? reach : -reach),
    setbackPref,
    isOverpass,
    extendedInfo,
  }
  record.ptSetback = String(setbackPoint({ path, record }))
  return record
}

/** How far along a ring a line from the point touches it: there the curb line joins it without a bend. */
function reachToTangent(path: GeomPolyArc, from: number, direction: 1 | -1, point: GeomPoint): number {
  const length = path.getLength()
  const sideAt = (reach: number) => {
    const { ptAlign, rotateDeg } = path.getAlignmentAtLength(onLoop(from + direction * reach, length))!
    const [dx, dy] = [cosDeg(rotateDeg), sinDeg(rotateDeg)]
    return Math.sign(dx * (point.y - ptAlign.y) - dy * (point.x - ptAlign.x))
  }
  const side = sideAt(0)
  let reach = SMALLEST_SETBACK
  while (reach < length / 4 && sideAt(reach) === side) reach += STEP
  return reach < length / 4 ? reach : SMALLEST_SETBACK
}

function connection(net: StreetNet, next?: NextStripe): CurbReturnStripeRecord['extendedInfo'] {
  const stripe = next && findStripe(net, next.streetKey, next.stripeKey)
  if (!stripe) return undefined
  const { streetKey, stripeKey, backwards } = next
  return { streetKey, stripeKey, backwards, stripePath: stripe.record.primary.profile }
}
