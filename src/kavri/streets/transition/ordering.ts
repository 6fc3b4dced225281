import { directionOfTravel, TransparentColor } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { runsForward } from '../directions'
import type { RegionRecord } from '../records'
import { type JoinedStreet, regionsFrom } from './joinedStreet'
import type { ConnectionItem, StripeConnection, TransitionRegion } from './records'
import { placesAcross } from './validity'

/** The connections from left to right, with a lane between any two: the one that was there, or a new one. */
export function withLanes(
  connections: readonly StripeConnection[],
  start: JoinedStreet,
  stop: JoinedStreet,
  lanes: readonly TransitionRegion[],
  newKey: () => number,
): ConnectionItem[] {
  const placesOf = placesAcross(start, stop)
  const sorted = connections.toSorted((a, b) => {
    const [one, other] = [placesOf(a), placesOf(b)]
    return one[0] - other[0] || one[1] - other[1]
  })
  return sorted.flatMap((connection, i): ConnectionItem[] => {
    if (i === 0) return [connection]
    const before = sorted[i - 1]
    const lane = lanes.find(({ stripe1, stripe2 }) => stripe1 === before.key && stripe2 === connection.key)
    return [lane ?? newLane(before, connection, start, newKey()), connection]
  })
}

/** It looks like the lanes of the start street that run into it. */
function newLane(
  before: StripeConnection,
  after: StripeConnection,
  start: JoinedStreet,
  key: number,
): TransitionRegion {
  const [from, to] = [before.stripeStartKey, after.stripeStartKey]
  const forward = regionsFrom(start, from, to)
  const regions = forward.length ? forward : regionsFrom(start, to, from)
  const sides = regions.map((region) => besideBorder(start, region))
  const side = sides.reduce((sum, one) => sum + one, 0) / (regions.length || 1)
  const laneTravelDirectionNormalValue = start.atStart ? 0 - side : side
  const { normal, notNormal } = directionOfTravel
  const against = regions.filter(({ travelDir }) => travelDir === notNormal).length
  const [way, ...others] = regions.map(({ travelDir }, i) => runsForward(sides[i], travelDir))
  // Directions are told by the side of a border, on both sides of which lanes may run the same way.
  const isOneWay = way !== undefined && others.every((other) => other === way)
  const isAgainst = isOneWay
    ? laneTravelDirectionNormalValue <= 0 === (way === start.atStart)
    : against > regions.length / 2
  return {
    __serializedType: 'lane',
    key,
    travelDir: isAgainst ? notNormal : normal,
    stripe1: before.key,
    stripe2: after.key,
    color: regions[0]?.fillColor ?? TransparentColor,
    opacity: regions[0]?.opacity ?? 1,
    laneTravelDirectionNormalValue,
  }
}

/** Inches from the border of the directions, positive to the left. */
function besideBorder({ travelDirBorder }: JoinedStreet, { profile }: RegionRecord): number {
  const place = readPolyArc(profile).getPointStart()
  return (place && readPolyArc(travelDirBorder ?? '').getOffsetsToPoint(place)?.normal) || 0
}
