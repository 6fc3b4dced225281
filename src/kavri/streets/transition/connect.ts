import type { JoinedStreet } from './joinedStreet'
import { matchStripes } from './matching'
import { withLanes } from './ordering'
import { type ConnectionItem, connectionsOf, regionsBetween, type StripeStatus } from './records'

export interface ConnectedStripes {
  items: ConnectionItem[]
  status: StripeStatus
}

/** Brings the connections up to date with the streets. What hasn't changed keeps its key and its look. */
export function connectStripes(
  start: JoinedStreet,
  stop: JoinedStreet,
  { items, status }: { items: readonly ConnectionItem[]; status: StripeStatus },
  newKey: () => number,
): ConnectedStripes {
  const previous = { connections: connectionsOf(items), status }
  const matched = matchStripes(start, stop, previous, newKey)
  return {
    items: withLanes(matched.connections, start, stop, regionsBetween(items), newKey),
    status: matched.status,
  }
}
