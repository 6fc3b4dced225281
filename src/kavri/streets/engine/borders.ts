import type { GeomPoint } from '../../utility/GeomPoint'
import { areaAt } from './areaAt'
import { endStretch, type Stretch } from './hidden'
import { type CurbReturn, findStripe, type NetStreet, type NetStripe, type StreetNet } from './net'
import { boxesMeet, boxOfLine, endLines, isInStreet, outlineOf } from './outline'
import { onLoop, pathOf } from './paths'
import type { Place } from './places'
import type { Surroundings } from './planStreet'

/** How far inside its street a border is looked at. */
const INSIDE = 1

/** Where a border isn't painted: inside other streets and beside the curb returns that take its place. */
export function hiddenBorder(street: NetStreet, stripe: NetStripe, surroundings: Surroundings): Stretch[] {
  const places = surroundings.places.on(street.key, stripe.key)
  return [
    ...coveredStretches(street, stripe, places, surroundings),
    ...places.flatMap(roundedOff),
    ...surroundings.extended.flatMap((one) => roundedOffFromJoint(surroundings.net, one, street, stripe)),
  ]
}

/** The border changes between covered and free only where it crosses a side of another street. */
function coveredStretches(
  street: NetStreet,
  stripe: NetStripe,
  places: readonly Place[],
  { net, areasAlong }: Surroundings,
): Stretch[] {
  const near = net.streets.filter(
    (other) => other !== street && other.stripes.length > 1 && boxesMeet(outlineOf(other).box, stripe.box),
  )
  if (near.length === 0) return []
  const apexes = places.map(({ record: { apexOffset } }) =>
    street.isClosed ? onLoop(apexOffset, stripe.length) : apexOffset,
  )
  const ends = near
    .filter(({ isClosed }) => !isClosed)
    .flatMap(endLines)
    .filter((line) => boxesMeet(boxOfLine(line), stripe.box))
  const crossings = ends.flatMap((line) => stripe.path.getIntersection(pathOf(line)))
  const offsets = [...apexes, ...crossings.map(({ offset0 }) => offset0)]
  const ascending = [0, ...offsets.filter((at) => at > 0 && at < stripe.length), stripe.length].sort(
    (a, b) => a - b,
  )
  const bridges = areasAlong(street).filter(({ isOverpass }) => isOverpass)
  return ascending.slice(1).flatMap((to, i): Stretch[] => {
    const from = ascending[i]
    if (to === from) return []
    const point = pointInside(street, stripe, (from + to) / 2)
    const isBridge = areaAt(bridges, point) !== undefined
    const cover = near.find(
      (other) => isInStreet(other, point) && !(isBridge && areaAt(areasAlong(other), point)?.isUnderpass),
    )
    return cover ? [{ from, to, streetKey: cover.key }] : []
  })
}

function pointInside({ axis }: NetStreet, { path }: NetStripe, at: number): GeomPoint {
  const point = path.getPointAtLength(at)
  const middle = axis.getPointClosest(point)
  if (middle) point.offsetToward(middle, INSIDE)
  return point
}

/** Between its apex and its setback a curb return takes the border's place. */
function roundedOff({ curbReturn, record }: Place): Stretch[] {
  const { stripes } = curbReturn
  if (stripes.some(({ isOverpass }) => isOverpass)) return []
  const { apexOffset, setbackOffset } = record
  const [from, to] = [Math.min(apexOffset, setbackOffset), Math.max(apexOffset, setbackOffset)]
  return [{ from, to, streetKey: stripes.find((other) => other !== record)?.keyStreet }]
}

/** The end of the stripe into which the setback of a curb return on a connected one reaches. */
function roundedOffFromJoint(
  net: StreetNet,
  { stripes }: CurbReturn,
  { key }: NetStreet,
  stripe: NetStripe,
): Stretch[] {
  if (stripes.some(({ isOverpass }) => isOverpass)) return []
  return stripes.flatMap(({ extendedInfo, keyStreet, keyStripe, setbackOffset }, i): Stretch[] => {
    if (extendedInfo?.streetKey !== key || extendedInfo.stripeKey !== stripe.key) return []
    const isBefore = setbackOffset < 0
    const length = findStripe(net, keyStreet, keyStripe)?.length ?? setbackOffset
    const reach = isBefore ? -setbackOffset : setbackOffset - length
    return [endStretch(stripe, reach, isBefore === extendedInfo.backwards, stripes[1 - i].keyStreet)]
  })
}
