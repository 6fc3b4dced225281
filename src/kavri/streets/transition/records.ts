/** What a street transition keeps in its metadata. Lengths are inches, profiles and paths are path data. */
import type { DirectionOfTravel, DividerTypeCode } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import type { StripeRecord, StripeSection } from '../records'

/** How the path of a stripe crosses from one side of its axis to the other. */
export interface PathInfo {
  curveStartOffset: number
  stopOffset: number
  transitionPercentFromStart: number
  axisPath: string
}

/** Joins a stripe of the start street to one of the stop street. */
export interface StripeConnection {
  key: number
  stripeStartKey: number
  /** The transition leaves that street at its start. */
  stripeStartEnd: boolean
  ptStart: PointLike
  startStripeProfile?: string
  stripeStopKey: number
  stripeStopEnd: boolean
  ptStop: PointLike
  stopStripeProfile?: string
  /** False once the user has made or moved it. */
  autoConnect: boolean
  /** False once the user has painted it. */
  autoPattern: boolean
  patterns: StripeSection[]
  color?: string | null
  width?: number
  /** On both stripes beside a divider. */
  divider?: DividerTypeCode | false
  pathInfo?: PathInfo | null
  dashLength?: number
  gapLength?: number
}

/** What lies between two neighbouring connections. */
export interface TransitionRegion {
  __serializedType: 'lane' | 'divider'
  key: number
  travelDir: DirectionOfTravel
  /** Keys of the connections on both sides. */
  stripe1: number
  stripe2: number
  color: string
  opacity: number
  /** Mean distance of the start street's lanes from the border of its directions, positive to the left. */
  laneTravelDirectionNormalValue?: number
  /** The outline; only in the transition's cross-section. */
  path?: string
  divider?: DividerTypeCode
}

/** Connections in the order of the start street, and a region between any two. */
export type ConnectionItem = StripeConnection | TransitionRegion

/** A stripe as the transition draws it; its key is that of its connection. */
export interface TransitionStripe extends StripeRecord {
  divider?: DividerTypeCode | false
  pathInfo: PathInfo | null
  width?: number
  color?: string | null
}

/** "softblocked" are the stripes beside a divider that the other street doesn't have. */
export type EndStatus = 'connected' | 'blocked' | 'softblocked' | 'free'

/** By the keys of the stripes of both streets. */
export interface StripeStatus {
  streetStart: Record<string, EndStatus>
  streetStop: Record<string, EndStatus>
}

export const noStatus = (): StripeStatus => ({ streetStart: {}, streetStop: {} })

export const isConnection = (item: ConnectionItem): item is StripeConnection => !('__serializedType' in item)
export const connectionsOf = (items: readonly ConnectionItem[]) => items.filter(isConnection)
export const regionsBetween = (items: readonly ConnectionItem[]) =>
  items.filter((item): item is TransitionRegion => !isConnection(item))
