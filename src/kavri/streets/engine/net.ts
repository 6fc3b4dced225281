/**
 * What the streets of a layer look like to the engine that joins them: plain records, read in one pass
 * over the drawing, and one net for each kind of surface, for streets of different surfaces never meet.
 * Lengths are inches. Paths and records are shared by all who ask for them: clone one before a change.
 */
import type { StreetBreakLineType, SurfaceType } from '../../tenum'
import type { Edges } from '../../utility/GeomCrop'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { MedianCapArea } from '../medianCaps'
import type {
  CurbReturnStripeRecord,
  HiddenSegment,
  IntersectionAreaRecord,
  RegionRecord,
  StripeRecord,
} from '../records'
import type { AxisSection } from '../StreetLike'
import type { StreetBreakLine } from './breakLine'

export interface StreetNet {
  surface: SurfaceType
  /** Streets in document order, then transitions in document order. */
  streets: NetStreet[]
  byKey: ReadonlyMap<number, NetStreet>
  /** In the order of their keys. */
  curbReturns: readonly CurbReturn[]
  /** Those that a third street covers: only the streets know of them. */
  covered?: readonly CurbReturn[]
  /** The middle lines, up to the borders beside their ends, of those that stay whatever becomes of the streets. */
  crosswalks?: readonly GeomPolyArc[]
  /** Path data of the outlines that the streets had when they were joined last, by key. */
  lastOutlines: ReadonlyMap<number, string>
  /** The key that the next new curb return gets. */
  nextKey: number
  settings: StreetSettings
}

export interface StreetSettings {
  /** How far a new curb return reaches from its apex. */
  curbReturnSetback: Record<SurfaceType, number>
  /** How far lane lines end before an intersection; break lines lie as far from the apexes. */
  interiorStripeSetback: number
  /** Painted pieces of lane line shorter than this vanish between two hidden ones. */
  interiorStripeSegmentMin: number
}

/** A street, or a transition that joins two of them. */
export interface NetStreet {
  kind: 'street' | 'transition'
  key: number
  surface: SurfaceType
  axis: GeomPolyArc
  /** The axis is a loop. */
  isClosed: boolean
  /** Across the street; the first and the last are the borders. */
  stripes: NetStripe[]
  /** Lanes, dividers and shoulders: region i lies between stripes i and i + 1. */
  regions: readonly (RegionRecord | null)[]
  width: number
  laneWidthDefault: number
  /** As the last recompute left them. */
  areas: IntersectionAreaRecord[]
  covered?: Covered
  /** The key that the next new part of the street gets. */
  nextComponentKey: number
  /** The transitions at the ends of a street; the two streets of a transition. */
  connected: Connection[]
  hints?: StreetHints
  /** Map data have its traffic run one way: 1 along the axis, -1 against it. */
  oneWay?: 1 | -1
  /** Of a street that ends in another one at a slant. */
  paved?: readonly PavedBorder[]
  /** The lines across its paved start and stop, from the first border to the last. */
  pavedEnds?: readonly GeomPolyArc[]
  /** The stretch of its axis beside which both borders are paved, as distances along it. */
  pavedAxis?: { from: number; to: number }
}

/** As far as there is pavement beside a border: less or more than the border itself, in inches from its start. */
export interface PavedBorder {
  path: GeomPolyArc
  box: Edges
  from: number
  to: number
  /** The ring beside which it begins, and the one beside which it ends. */
  rings: readonly (NetStreet | undefined)[]
}

/** What a street had where a third one has come to lie over its crossing with another, until that is gone. */
export interface Covered {
  corners: readonly CurbReturn[]
  areas: readonly IntersectionAreaRecord[]
}

export interface Connection {
  key: number
  /** The two shapes run against each other. */
  isBackwards: boolean
}

/** Stretches in which automatic drawing found a bridge or a tunnel, as distances along the axis. */
export interface StreetHints {
  bridgeSections: AxisSection[]
  tunnelSections: AxisSection[]
}

export interface NetStripe {
  key: number
  record: StripeRecord
  /** The stripe as it is painted; a loop when its street is one. */
  path: GeomPolyArc
  length: number
  box: Edges
  /** With a turn bay: the line that the stripe would follow without it. */
  axis?: GeomPolyArc
  /** The stripes of the connected shapes that go on from its ends. */
  beforeStart?: NextStripe
  afterStop?: NextStripe
  strokeWidth: number
  stroke: string
}

export interface NextStripe {
  streetKey: number
  stripeKey: number
  /** It runs against the stripe that it goes on from. */
  backwards: boolean
}

/** The rounded corner between two border stripes. */
export interface CurbReturn {
  /** 0 until the engine gives it one. */
  key: number
  surface: SurfaceType
  /** Where the two stripes cross. */
  apex: GeomPoint
  /** Two, unless the document is damaged; at most one `isOverpass`. */
  stripes: CurbReturnStripeRecord[]
  /** Hidden by the user, or because one of the streets passes over the other. */
  isHidden: boolean
  /** Path data of the curve from stripe 0 to stripe 1. */
  curve: string
  /** Path data of the stretches of stripe 0 and 1 that are painted again beside an overpass. */
  spans: [string?, string?]
}

/** A point where the borders of two streets cross. */
export interface Crossing {
  pt: GeomPoint
  sides: [CrossingSide, CrossingSide]
}

export interface CrossingSide {
  street: NetStreet
  stripe: NetStripe
  /** Distance of the crossing along the stripe. */
  offset: number
  /** Forward along the stripe is the way out of the other street. */
  leadsAway: boolean
}

/** What is wanted of a curb return on one side of its crossing. */
export type CurbReturnFit = Pick<CurbReturnStripeRecord, 'setbackPref' | 'isOverpass'>

/** What curb returns propose for a line across a street; the engine turns it the way areas need it. */
export interface BreakLineProposal {
  type: StreetBreakLineType
  /** Where the line crosses the street's axis. */
  axisOffset: number
  /** The street is painted again beyond the line: it closes an intersection area. Otherwise it opens one. */
  closes: boolean
  /** Keys; the second is 0 when the line goes across to a border without a curb return. */
  curbReturnKeys: [number, number]
  points: [GeomPoint, GeomPoint]
  stripeKeys: [number, number]
  crossStreetKeys: [number, number]
  /** This street passes over the other one. */
  isOverpass: boolean
  /** The other street passes over this one. */
  isUnderpass: boolean
  apexes: [GeomPoint, GeomPoint]
  /** Whether the line runs from the second point to the first; without it the stripe keys decide. */
  isFlipped?: boolean
}

/** What an edit did to the streets. */
export interface StreetChanges {
  /** Keys of what was changed; nothing when everything counts as changed. */
  changed?: readonly number[]
  /** For new streets whose lane lines don't all end where they usually do. */
  endLines?: ReadonlyMap<number, EndLines>
}

/** Answers the area of the street with other distances at which its lane lines end. */
export type EndLines = (area: IntersectionAreaRecord) => IntersectionAreaRecord

/** What the drawing must become. */
export interface StreetPlan {
  curbReturns: { added: CurbReturn[]; changed: CurbReturn[]; deleted: CurbReturn[] }
  /** Those of the streets that the edit concerns, as they are now. */
  corners: CurbReturn[]
  /** Of the streets that the edit concerns. */
  streets: StreetPlanEntry[]
  /** Those that were found anew, for developers to look at. */
  breakLines: StreetBreakLine[]
  nextKey: number
}

export interface StreetPlanEntry {
  street: NetStreet
  /** Its lines changed: all stripes are drawn anew. Otherwise only those whose hidden stretches differ. */
  isRedrawn: boolean
  areas: readonly MedianCapArea[]
  covered?: Covered
  nextComponentKey: number
  /** In the order of the street's stripes. */
  stripes: StripePlanEntry[]
}

export interface StripePlanEntry {
  /** Disjoint and ascending. */
  hidden: HiddenSegment[]
  /** Those of the turn bay's line. */
  axisHidden: HiddenSegment[]
}

export function findStripe(net: StreetNet, streetKey: number, stripeKey: number): NetStripe | undefined {
  return net.byKey.get(streetKey)?.stripes.find((stripe) => stripe.key === stripeKey)
}

/** The first and the last stripe; none of a shape with fewer than two. */
export function bordersOf({ stripes }: NetStreet): NetStripe[] {
  return stripes.length < 2 ? [] : [stripes[0], stripes.at(-1)!]
}

export function pavedBorderOf({ paved, stripes }: NetStreet, stripe: NetStripe): PavedBorder {
  const { path, box, length } = stripe
  return paved?.[stripe === stripes[0] ? 0 : 1] ?? { path, box, from: 0, to: length, rings: [] }
}

export function streetKeysOf({ stripes }: CurbReturn): [number, number] {
  return [stripes[0]?.keyStreet ?? 0, stripes[1]?.keyStreet ?? 0]
}

/** Whether the road goes on at a joint: at the start of the street, and at its end. */
export function goesOn({ stripes }: NetStreet): [atStart: boolean, atEnd: boolean] {
  return [stripes.some(({ beforeStart }) => beforeStart), stripes.some(({ afterStop }) => afterStop)]
}

/** A transition meets the two streets that it joins at their ends, without corners. */
export function areJoined(a: NetStreet, b: NetStreet): boolean {
  return a.connected.some(({ key }) => key === b.key)
}
