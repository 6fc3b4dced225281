/** What a street transition keeps in its metadata. Lengths are inches, profiles and paths are path data. */
import type { DirectionOfTravel, DividerTypeCode } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import type { StripeRecord, StripeSection } from '../records'

/** How the path of a stripe crosses from one side of its axis to the other. */
export interface PathInfo {
  readonly curveStartOffset: number
  readonly stopOffset: number
  readonly transitionPercentFromStart: number
  readonly axisPath: string
}

/** Joins a stripe of the start street to one of the stop street. */
export interface StripeConnection {
  readonly key: number
  readonly stripeStartKey: number
  /** The transition leaves that street at its start. */
  readonly stripeStartEnd: boolean
  readonly ptStart: PointLike
  readonly startStripeProfile?: string
  readonly stripeStopKey: number
  readonly stripeStopEnd: boolean
  readonly ptStop: PointLike
  readonly stopStripeProfile?: string
  /** False once the user has made or moved it. */
  readonly autoConnect: boolean
  /** False once the user has painted it. */
  readonly autoPattern: boolean
  readonly patterns: readonly StripeSection[]
  readonly color?: string | null
  readonly width?: number
  /** On both stripes beside a divider. */
  readonly divider?: DividerTypeCode | false
  readonly pathInfo?: PathInfo | null
  readonly dashLength?: number
  readonly gapLength?: number
}

/** What lies between two neighbouring connections. */
export interface TransitionRegion {
  readonly __serializedType: 'lane' | 'divider'
  readonly key: number
  readonly travelDir: DirectionOfTravel
  /** Keys of the connections on both sides. */
  readonly stripe1: number
  readonly stripe2: number
  readonly color: string
  readonly opacity: number
  /** Mean distance of the start street's lanes from the border of its directions, positive to the left. */
  readonly laneTravelDirectionNormalValue?: number
  /** The outline; only in the transition's cross-section. */
  readonly path?: string
  readonly divider?: DividerTypeCode
}

/** Connections in the order of the start street, and a region between any two. */
export type ConnectionItem = StripeConnection | TransitionRegion

/** A stripe as the transition draws it; its key is that of its connection. */
export interface TransitionStripe extends StripeRecord {
  readonly divider?: DividerTypeCode | false
  readonly pathInfo: PathInfo | null
  readonly width?: number
  readonly color?: string | null
}

/** "softblocked" are the stripes beside a divider that the other street doesn't have. */
export type EndStatus = 'connected' | 'blocked' | 'softblocked' | 'free'

/** By the keys of the stripes of both streets. */
export interface StripeStatus {
  readonly streetStart: Record<string, EndStatus>
  readonly streetStop: Record<string, EndStatus>
}

export const noStatus = (): StripeStatus => ({ streetStart: {}, streetStop: {} })

export const isConnection = (item: ConnectionItem): item is StripeConnection => !('__serializedType' in item)
export const connectionsOf = (items: readonly ConnectionItem[]) => items.filter(isConnection)
export const regionsBetween = (items: readonly ConnectionItem[]) =>
  items.filter((item): item is TransitionRegion => !isConnection(item))
