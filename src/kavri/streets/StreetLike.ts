import type { SurfaceType } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import type { MedianCapArea } from './medianCaps'
import type { IntersectionAreaRecord, RegionRecord, StripePart, StripeRecord } from './records'

/**
 * What streets and street transitions offer to whoever joins, fills or measures them. Both shape agents
 * are such objects; in tests a plain object will do.
 */
export interface StreetLike {
  /** Names the shape among the street-like shapes of its layer; 0 until the first recompute. */
  getKey(): number
  getSurfaceType(): SurfaceType
  /** The centre line, shared: clone it before a change. */
  getAxisPath(): GeomPolyArc
  hasClosedShapeProfile(): boolean
  getStreetWidth(): number

  /** The stored records, in the order of the cross-section. */
  getStripes(): StripeRecord[]
  /** The element that draws the component. */
  getComponentByKey(key: number): SVGElement | null
  getStripePathDataPrimary(stripeKey: number): string | null
  getAdjacentRegions(stripeKey: number): { previous: RegionRecord | null; next: RegionRecord | null }
  getStripeInProximity(point: GeomPoint, proximity: number): StripeAtPoint | undefined
  getNextComponentKey(): number

  /** The stripe that continues this one into the shape joined at this shape's start. */
  getConnectedStripeAtStart(stripeKey: number): ConnectedStripe | undefined
  getConnectedStripeAtEnd(stripeKey: number): ConnectedStripe | undefined
  /** Of a street its transitions, of a transition its one or two streets. */
  getConnectedStreets(): StreetLike[]

  /** The stored records, in the order of the components. */
  getIntersectionAreas(): IntersectionAreaRecord[]
  setIntersectionAreas(areas: readonly IntersectionAreaRecord[]): void
  isPointInShape(point: GeomPoint, tolerance?: number): boolean
  isPointInOverpass(point: GeomPoint): boolean

  /** Only of streets that were drawn from map data. */
  getHints(): StreetHints | undefined

  /** From the first border forward and along the last one back; nothing with fewer than two stripes. */
  getFillPathData(): string | undefined
  refreshLaneFillShapes(): void
  applyMedianEndcaps(areas: readonly MedianCapArea[]): void
}

export interface StreetTransitionLike extends StreetLike {
  /** Whether the street runs against the transition. */
  streetIsBackwards(street: StreetLike): boolean
  updateStripeConnections(): void
  updateStripeMetadata(): void
  refreshNonCoreElements(): void
}

/** A stripe of a neighbouring shape: its record, with what its owner knows of it. Clone it to keep it. */
export interface ConnectedStripe extends StripeRecord {
  /** It runs against the stripe that it continues. */
  backwards: boolean
  gpaStripe: GeomPolyArc
  streetKey: number
}

export interface StripeAtPoint {
  stripe: StripeRecord
  part: StripePart
  fromStartPercent: number
}

/** A stretch of the axis, in inches from its start. */
export interface AxisSection {
  start: number
  end: number
  /** Of a bridge that lies on another one: the higher has more. */
  layer?: number
}

/** What map data say about a street. */
export interface StreetHints {
  bridge?: boolean
  bridgeSections?: AxisSection[]
  tunnel?: boolean
  tunnelSections?: AxisSection[]
  /** Of the bridge. */
  layer?: number | string
  oneway?: boolean
  /** Part of a ring, which stays one whatever leaves it. */
  roundabout?: boolean
  bikelane_left?: boolean
  bikelane_right?: boolean
  lanes_forward?: number | string
  lanes_backward?: number | string
}
