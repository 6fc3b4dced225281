/**
 * The records that streets, street transitions and curb returns keep in their metadata.
 * Field names and values are stored as they stand. Lengths are inches, profiles are path data.
 */
import type {
  DirectionOfTravel,
  DividerTypeCode,
  StreetIntersectionLocation,
  StreetLaneType,
  StripePattern,
} from '../tenum'

/** How a stripe is painted from `startPct` of its length up to the next section. */
export interface StripeSection {
  pattern: StripePattern
  startPct: number
  /** False where a turn bay's own line lies over the section: it can't be picked there. */
  paintable?: boolean
  dashLength?: number
  gapLength?: number
  /** Length of the first dash, when above 0. */
  initDash?: number
  /** Length of the gap that the section begins with, when there is no `initDash`. */
  initGap?: number
}

/** The line that a stripe is drawn along, or that which its turn bay leaves. */
export type StripePart = 'primary' | 'axis'

export interface StripeLine {
  profile: string
  patterns: StripeSection[]
}

/** A stretch of a stripe that isn't drawn because it lies in an intersection. */
export interface HiddenSegment {
  startOffset: number
  startPct: number
  stopOffset: number
  stopPct: number
  relatedStreetKey?: number
  extendedStreetKey?: number
}

/** Sideways shifts of a stripe's first and last stretch, which open a turn lane. */
export interface TurnBay {
  arcOffsetStart?: number
  arcOffsetStop?: number
  stopOffsetStart?: number
  stopOffsetStop?: number
  trLenStart?: number
  trLenStop?: number
  trPctStart?: number
  trPctStop?: number
  trRadiusStart?: number
  trRadiusStop?: number
  trCurveStartOffset?: number
  trCurveStopOffset?: number
}

export interface StripeRecord extends TurnBay {
  __serializedType: 'stripe'
  key: number
  primary: StripeLine
  /** Only with a turn bay: the stripe's undisplaced position. */
  axis?: StripeLine
  hiddenSegments?: HiddenSegment[]
  opacity?: number
}

interface RegionFields {
  key: number
  width: number
  travelDir: DirectionOfTravel
  /** The region's centre line. */
  profile: string
  fillColor?: string
  opacity?: number
}

export interface LaneRecord extends RegionFields {
  __serializedType: 'lane'
  laneType: StreetLaneType
}

export interface DividerRecord extends RegionFields {
  __serializedType: 'divider'
  divider: DividerTypeCode
}

export interface ShoulderRecord extends RegionFields {
  __serializedType: 'shoulder'
}

export type RegionRecord = LaneRecord | DividerRecord | ShoulderRecord

/** Where the painted part of an inner stripe ends before an intersection. */
export interface StripeSetback {
  /** Key of the inner stripe. */
  key: number
  /** Distance along the stripe back from its crossing with the area's apex edge. */
  offset: number
  /** Distance of the end point from the stripe's start; beyond the stripe when `extraOffset` is set. */
  fromStart?: number
  /** How far the end point lies beyond the stripe: negative before its start, positive after its end. */
  extraOffset?: number
  /** The stripe of the connected street into which the hidden stretch goes on. */
  otherStripe?: StripeRecord & { backwards: boolean; streetKey: number }
}

/** The stretch of one street between two break lines where another street meets it. */
export interface IntersectionAreaRecord {
  __serializedType: 'isectarea'
  key: number
  /** Keys of the curb returns at both ends of the start line; 0 when the area begins with the street. */
  startB1key: number
  startB2key: number
  /** The same of the stop line; 0 when the area ends with the street. */
  stopB1key: number
  stopB2key: number
  /** The start line and the stop line, straight across the street. */
  border1: string
  border2: string
  /** The sides of the area along the street's stripes, from the start line to the stop line. */
  edge1?: string
  edge2?: string
  /** The edges through the apexes of the curb returns. */
  edgeStart?: string
  edgeStop?: string
  intLocation: StreetIntersectionLocation
  suppressStripes: boolean
  /** False once the user has shown or hidden the stripes of this area. */
  stripeVisibilityAuto: boolean
  medianEndCapAuto: boolean
  isOverpass: boolean
  isUnderpass: boolean
  isTeeOverpass?: boolean
  isTeeUnderpass?: boolean
  stripeSetbacksStart?: StripeSetback[]
  stripeSetbacksStop?: StripeSetback[]
}

/** A street's cross-section from left to right, then its intersection areas. */
export type StreetComponent = StripeRecord | RegionRecord | IntersectionAreaRecord

/** One of the two border stripes that a curb return joins. */
export interface CurbReturnStripeRecord {
  __serializedType: 'stripe'
  keyStreet: number
  keyStripe: number
  /** Point text: where the curve meets the stripe. */
  ptSetback: string
  /** Distances along the stripe's path from its start. */
  apexOffset: number
  setbackOffset: number
  /** The setback that the user or the settings ask for. */
  setbackPref: number
  isOverpass: boolean
  /** Present when the setback runs on to the stripe of a connected transition. */
  extendedInfo?: { streetKey: number; stripeKey: number; backwards: boolean; stripePath: string }
  /** The stretch of stripe along which the setback's handle moves. */
  pathConstraint?: string
  setbackPreDrag?: number
}

/** A filled outline of the street surface; intersection fills have no key. */
export interface SurfaceFill {
  key?: number
  role: 'streetFill' | 'crFill' | 'isectFill' | 'transitionFill'
  pathData: string
}
