import { stripesOf } from '../components'
import { type JoinedStreet, runOn } from './joinedStreet'
import type { StripeConnection } from './records'

type Pair = Pick<StripeConnection, 'stripeStartKey' | 'stripeStopKey'>

/** Numbers both ends of connections across the road, from the left of the start street. */
export function placesAcross(start: JoinedStreet, stop: JoinedStreet) {
  const [starts, stops] = [start, stop].map(({ components }) => stripesOf(components).map(({ key }) => key))
  if (!runOn(start, stop)) stops.reverse()
  return ({ stripeStartKey, stripeStopKey }: Pair) =>
    [starts.indexOf(stripeStartKey), stops.indexOf(stripeStopKey)] as const
}

/** Whether the new connection neither crosses one of the list nor is there already. */
export function isValidConnection(
  list: readonly Pair[],
  candidate: Pair,
  start: JoinedStreet,
  stop: JoinedStreet,
): boolean {
  const placesOf = placesAcross(start, stop)
  const [from, to] = placesOf(candidate)
  return list.map(placesOf).every(([a, b]) => !(a === from && b === to) && (a - from) * (b - to) >= 0)
}
