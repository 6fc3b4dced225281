import { kavri } from '../../../kavri'
import { regionClosest, stripeClosest } from '../../../streets/closest'
import {
  findByKey,
  isRegion,
  isStripe,
  largestKey,
  neighboursOf,
  stripesOf,
} from '../../../streets/components'
import { fillPathData } from '../../../streets/outline'
import type { RegionRecord, StreetComponent, StripeRecord } from '../../../streets/records'
import type { StripeAtPoint } from '../../../streets/StreetLike'
import {
  agentName,
  kvrMeta,
  type StreetRegionType,
  type SurfaceType,
  shapeOrder,
  surfaceType,
} from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { agentOf } from '../../agents'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import type { PathCore } from '../../pathCore'
import { _ShapeBase } from '../../ShapeBase'

/** Inches, for streets that don't say how wide their lanes are. */
const LANE_WIDTH = 120

/** What streets and transitions answer about their cross-section, whichever way they keep it. */
export abstract class StreetBase extends compose(_ShapeBase, _MixinLifeCycle) {
  /** The centre line. */
  declare axis: SVGElement
  /** Key of the selected component; undefined while the shape is selected as a whole. */
  declare idSelectedComponent?: number
  /** Number of the selected section of the selected stripe. */
  declare idSelectedSubComponent?: number

  /** The stored list itself. */
  abstract getComponents(): StreetComponent[]
  abstract setComponents(components: StreetComponent[]): void

  get axisAgent(): PathCore {
    return agentOf<PathCore>(this.axis)
  }
  getAxisPath(): GeomPolyArc {
    const path = this.axisAgent.getGeomPolyArc()
    path.isClosed = this.hasClosedShapeProfile()
    return path
  }
  hasClosedShapeProfile(): boolean {
    return this.axisAgent.getAgentName() === agentName.closedPolyArc
  }

  getKey(): number {
    return Number(this.getMetadata(kvrMeta.key)) || 0
  }
  getSurfaceType(): SurfaceType {
    return this.getMetadata<SurfaceType>(kvrMeta.surfaceType) || surfaceType.paved
  }
  override getOrderGroup(): number {
    return shapeOrder.street[this.getSurfaceType()] ?? shapeOrder.street.paved
  }
  override canBeInsideStructure(): boolean {
    return false
  }
  getLaneWidthDefault(): number {
    return Number(this.getMetadata(kvrMeta.laneWidth)) || LANE_WIDTH
  }
  override endTransform(): void {
    if (this.getMetadata(kvrMeta.editorEvent)) this.removeMetadata(kvrMeta.editorEvent)
  }

  getStripes(): StripeRecord[] {
    return stripesOf(this.getComponents())
  }
  _getComponentItem(key: unknown): StreetComponent | undefined {
    return findByKey(this.getComponents(), key)
  }
  getStripePathDataPrimary(key: number): string | null {
    const stripe = this._getComponentItem(key)
    return isStripe(stripe) ? stripe.primary.profile : null
  }
  getAdjacentRegions(stripeKey: number) {
    const [previous, next] = neighboursOf(this.getComponents(), stripeKey)
    return { previous: isRegion(previous) ? previous : null, next: isRegion(next) ? next : null }
  }
  /** Keys aren't used again. */
  getNextComponentKey(): number {
    const key = Number(this.getMetadata(kvrMeta.nextKey)) || largestKey(this.getComponents()) + 1
    this.setMetadata(kvrMeta.nextKey, key + 1)
    return key
  }

  getRegionClosest(point: GeomPoint, kind?: StreetRegionType): RegionRecord | undefined {
    return structuredClone(regionClosest(this.getComponents(), point, kind))
  }
  getStripeClosest(point: GeomPoint): StripeAtPoint | undefined {
    return structuredClone(stripeClosest(this.getComponents(), point))
  }
  getStripeInProximity(point: GeomPoint, proximity: number): StripeAtPoint | undefined {
    return structuredClone(stripeClosest(this.getComponents(), point, proximity))
  }
  _getStripeHitTestProximity(): number {
    return kavri.diagramManager.getStripeSelectionWidth()
  }

  /** The line of the first or the last border. */
  getBorderPathData(first: boolean): string | undefined {
    const stripes = this.getStripes()
    return stripes.length > 1 ? stripes.at(first ? 0 : -1)!.primary.profile : undefined
  }
  getFillPathData(): string | undefined {
    return fillPathData(this.getComponents())
  }
}
