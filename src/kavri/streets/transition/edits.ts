import type { GeomPoint } from '../../utility/GeomPoint'
import { stripesOf } from '../components'
import { endPoint, type JoinedStreet, stripeWithKey } from './joinedStreet'
import { type ConnectionItem, connectionsOf, type StripeStatus } from './records'
import { isValidConnection } from './validity'

/** The connections of a transition with what is known of the stripes that they could join. */
export interface EditedTransition {
  start: JoinedStreet
  stop: JoinedStreet
  items: ConnectionItem[]
  status: StripeStatus
}

/** An end of a stripe of one of the two streets. */
export interface StripeEnd {
  key: number
  point: GeomPoint
}

/** Joins two stripes by hand; false when the connection would cross another or is there already. */
export function addConnection(
  transition: EditedTransition,
  from: StripeEnd,
  to: StripeEnd,
  newKey: () => number,
) {
  const { start, stop, items, status } = transition
  const pair = { stripeStartKey: from.key, stripeStopKey: to.key }
  const stripe = stripeWithKey(start, from.key)
  if (!stripe || !isValidConnection(connectionsOf(items), pair, start, stop)) return false
  const section = stripe.primary.patterns.at(start.atStart ? 0 : -1)
  items.push({
    key: newKey(),
    autoPattern: true,
    autoConnect: false,
    ...pair,
    stripeStartEnd: start.atStart,
    stripeStopEnd: stop.atStart,
    ptStart: { x: from.point.x, y: from.point.y },
    ptStop: { x: to.point.x, y: to.point.y },
    patterns: section ? [{ ...section, startPct: 0 }] : [],
  })
  status.streetStart[from.key] = 'connected'
  status.streetStop[to.key] = 'connected'
  return true
}

/** Moves an end of the connection to another stripe of the same street. */
export function moveConnection(
  { start, stop, items, status }: EditedTransition,
  key: number,
  side: 'start' | 'stop',
  to: StripeEnd,
): boolean {
  const connection = connectionsOf(items).find((one) => one.key === key)
  if (!connection) return false
  const [keyName, pointName] =
    side === 'start' ? (['stripeStartKey', 'ptStart'] as const) : (['stripeStopKey', 'ptStop'] as const)
  if (!isValidConnection(connectionsOf(items), { ...connection, [keyName]: to.key }, start, stop))
    return false
  const ends = side === 'start' ? status.streetStart : status.streetStop
  ends[connection[keyName]] = 'free'
  ends[to.key] = 'connected'
  items[items.indexOf(connection)] = {
    ...connection,
    [keyName]: to.key,
    [pointName]: { x: to.point.x, y: to.point.y },
    autoConnect: false,
  }
  return true
}

/** The stripes that the connection joined aren't joined again, unless others use them. */
export function removeConnection(transition: EditedTransition, key: number): boolean {
  const { items, status } = transition
  const removed = connectionsOf(items).find((one) => one.key === key)
  if (!removed) return false
  transition.items = items.filter((item) => item !== removed)
  const rest = connectionsOf(transition.items)
  const { stripeStartKey, stripeStopKey } = removed
  if (rest.every((one) => one.stripeStartKey !== stripeStartKey))
    status.streetStart[stripeStartKey] = 'blocked'
  if (rest.every((one) => one.stripeStopKey !== stripeStopKey)) status.streetStop[stripeStopKey] = 'blocked'
  return true
}

/** The ends of stripes that no connection joins, of the start street and of the stop street. */
export function freeEnds(
  streets: readonly [JoinedStreet, JoinedStreet],
  items: readonly ConnectionItem[],
): [StripeEnd[], StripeEnd[]] {
  const connections = connectionsOf(items)
  const used = [
    new Set(connections.map(({ stripeStartKey }) => stripeStartKey)),
    new Set(connections.map(({ stripeStopKey }) => stripeStopKey)),
  ]
  const [start, stop] = streets.map((street, i) =>
    stripesOf(street.components)
      .filter(({ key }) => !used[i].has(key))
      .map(({ key, primary }) => ({ key, point: endPoint(street, primary.profile) })),
  )
  return [start, stop]
}
