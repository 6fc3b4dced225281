import { kavri } from '../kavri'
import { agentOf, registerLayer, shapesIn, shapesWith } from '../shape/agents'
import { asFieldMeasurement, asGridOrigin, asMeasuredPoints, asNetwork } from '../shape/roles'
import { agentName, kvrMeta, role, Topic } from '../tenum'
import { publish } from '../topic'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import { Measurement } from '../utility/Measurement'
import { createLayerElement } from './_LayerBase'
import { Layer } from './Layer'
import type { ParsedOutputOptions } from './outputOptions'
import { shapeMakers } from './shapeMakers'

/** The measurements taken at a scene, with values in the user's unit of measure. */
export interface FieldMeasurements {
  units: string
  stationLines: object[]
  xyMeasurements: object[]
  triangulationMeasurements: { markerPoints: object[] }
  angleMeasurements: object[]
}

const MEASUREMENTS: unknown[] = [
  agentName.angleMeasurement,
  agentName.triangulationNetwork,
  agentName.stationLine,
  agentName.xyMeasurement,
]

/** Holds the field measurements. Other shapes snap to its points; nothing can be drawn on it. */
export class MeasurementLayer extends Layer {
  protected override readonly idHighlight = 'kvr-snapHighlight'
  /** What to snap to, during a drag or drawing. */
  arrPtsMeasurement: GeomPoint[] = []

  static override createLayer(name: string): SVGGElement {
    return createLayerElement(agentName.measurementLayer, name)
  }

  override layerReady(): void {
    super.layerReady()
    this.alignActiveToGrid()
  }

  override connect(): void {
    const on = this.subscriptions
    on.subscribe(Topic.clearAlignToGridState, () => this.clearAlignToGridState())
    on.subscribe(Topic.measurementShapeDeleted, () => this.onMeasurementShapeDelete())
    on.subscribe(Topic.getIdOfCurrentlyAlignedToGrid, (answer) => this.getIdOfCurrentlyAlignedToGrid(answer))
    on.subscribe(Topic.showTriangMeasShading, (first, second) =>
      this._showTriangulationNetworkShading(first, second),
    )
    on.subscribe(Topic.deleteTriangMeasShading, () => this._deleteTriangulationNetworkShading())
    on.subscribe(Topic.propertyUIClosed, () => this._deleteTriangulationNetworkShading())
  }

  override activate(): void {
    super.activate()
    if (!this.getComponent(role.triangulationNetwork.baseShape)) this._createTriangulationNetworkShape()
  }

  private get network() {
    return asNetwork(this.getComponent(role.triangulationNetwork.baseShape))
  }

  _createTriangulationNetworkShape(): void {
    const network = shapeMakers.createTriangulationNetwork?.()
    if (!network) return
    network.id = kavri.diagramManager.getNextShapeId()
    this.node.append(network)
    agentOf(network)
  }

  /** A network without reference points shows nothing. */
  _cleanupTriangulationNetwork(): void {
    const points = this.network?.getMetadata<unknown[]>(kvrMeta.triangNetRefPts)
    if (this.network && !points?.length) this.network.node.remove()
  }

  /** Without the option the measurements stay in the text but aren't drawn. */
  override beforeStore(
    rect: GeomRect,
    topmost: SVGElement[],
    options: ParsedOutputOptions,
    unitsPerPixel: number,
  ): void {
    if (options.includeFieldMeasurements) super.beforeStore(rect, topmost, options, unitsPerPixel)
    else this.hide()
    this._cleanupTriangulationNetwork()
  }

  override isEmpty(): boolean {
    return shapesIn(this.node).every((shape) => {
      const agent = agentOf(shape)
      return (
        agent.getAgentName() === agentName.triangulationNetwork &&
        !asNetwork(shape)?.getMeasurements().referencePts.length
      )
    })
  }

  override shapeAddValid(): boolean {
    return false
  }

  override canPaste(): boolean {
    return false
  }

  override canCutCopy(): boolean {
    return false
  }

  override onZoomPan(isZoomed: boolean, isPanned: boolean): void {
    super.onZoomPan(isZoomed, isPanned)
    this.network?.updateDropTarget()
  }

  override touchBegin(): void {
    this.populateMeasurementPointArray()
  }

  override touchEnd(): void {
    this.arrPtsMeasurement = []
  }

  populateMeasurementPointArray(): void {
    this.arrPtsMeasurement = []
    for (const shape of shapesWith(this.node, 'getMeasurementPoints')) {
      asMeasuredPoints(shape)?.getMeasurementPoints(this.arrPtsMeasurement)
    }
  }

  /** The nearest point within the radius; those at the excluded point, as the other end of a line, don't count. */
  getMeasurementPointInProximity(
    point: PointLike,
    radius: number,
    excluded?: PointLike,
  ): GeomPoint | undefined {
    let nearest: GeomPoint | undefined
    let best = 2 * radius
    for (const candidate of this.arrPtsMeasurement) {
      const distance = candidate.distance(point)
      if (distance > radius || distance >= best) continue
      if (excluded && candidate.distance(excluded) < radius / 2) continue
      nearest = candidate
      best = distance
    }
    return nearest && new GeomPoint(nearest.x, nearest.y)
  }

  getMeasurementData(): FieldMeasurements {
    const record: FieldMeasurements = {
      units: Measurement.currentUom,
      stationLines: [],
      xyMeasurements: [],
      triangulationMeasurements: { markerPoints: [] },
      angleMeasurements: [],
    }
    for (const shape of shapesIn(this.node)) {
      const agent = agentOf(shape)
      if (MEASUREMENTS.includes(agent.getAgentName())) asFieldMeasurement(shape)?.getOutputMetadata(record)
    }
    return record
  }

  clearAlignToGridState(): void {
    for (const shape of shapesWith(this.node, 'setAlignToGrid')) asGridOrigin(shape)?.setAlignToGrid(false)
  }

  private isAligned(shape: SVGElement): boolean {
    return Boolean(agentOf(shape).getMetadata(kvrMeta.xyMeasurementAlignToGrid))
  }

  getIdOfCurrentlyAlignedToGrid(answer: { id?: string }): void {
    const aligned = shapesIn(this.node).findLast((shape) => this.isAligned(shape))
    if (aligned) answer.id = aligned.id
  }

  /** The grid follows the topmost measurement that it can follow, or returns to the origin. */
  onMeasurementShapeDelete(): void {
    const agent = asGridOrigin(shapesIn(this.node).at(-1))
    if (agent) {
      this.clearAlignToGridState()
      agent.setAlignToGrid(true)
    } else {
      publish(Topic.setGridToDiagramZero)
    }
  }

  alignActiveToGrid(): void {
    const aligned = shapesIn(this.node).find((shape) => this.isAligned(shape))
    if (aligned) asGridOrigin(aligned)?.setAlignToGrid(true)
  }

  _showTriangulationNetworkShading(first: unknown, second: unknown): void {
    if (first && second) this.network?.showMeasurementPtShading(first, second)
  }

  _deleteTriangulationNetworkShading(): void {
    if (kavri.diagramManager.getActiveLayer() === this.node) this.network?.hideDirectionShadeShape()
  }
}

registerLayer('MeasurementLayer', MeasurementLayer)
