import { kavri } from '../kavri'
import type { FieldMeasurements } from '../measuring/record'
import type { ReferenceEntry } from '../measuring/triangulation'
import { agentOf, registerLayer, shapesIn, shapesWith } from '../shape/agents'
import { createTriangulationNetwork } from '../shape/measurement/network/create'
import { asFieldMeasurement, asGridOrigin, asMeasuredPoints, asNetwork, playing } from '../shape/roles'
import { agentName, id, kvrMeta, role, Topic } from '../tenum'
import { publish } from '../topic'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import { Measurement } from '../utility/Measurement'
import { createLayerElement } from './_LayerBase'
import { Layer } from './Layer'
import type { ParsedOutputOptions } from './outputOptions'

/** The network comes outside the history, and again after a redo; the steps that change it must find it. */
const NETWORK_ID = `${id.shapeRoot}0`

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

  override afterLoad(): void {
    super.afterLoad()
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
    const network = createTriangulationNetwork()
    network.id = NETWORK_ID
    this.node.append(network)
    agentOf(network)
  }

  /** A network without reference points shows nothing. */
  _cleanupTriangulationNetwork(): void {
    const points = this.network?.getMetadata<unknown[]>(kvrMeta.triangNetRefPts)
    if (this.network && !points?.length) this.network.node.remove()
  }

  /** Without the option the measurements stay in the text but aren't drawn; their sizes never depend on the zoom. */
  override beforeStore(
    rect: GeomRect,
    topmost: SVGElement[],
    options: ParsedOutputOptions,
    unitsPerPixel: number,
  ): void {
    super.beforeStore(rect, topmost, options, options.includeFieldMeasurements ? unitsPerPixel : 1)
    if (!options.includeFieldMeasurements) this.hide()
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
    for (const shape of playing(asFieldMeasurement, shapesIn(this.node))) shape.getOutputMetadata(record)
    return record
  }

  clearAlignToGridState(): void {
    for (const shape of shapesWith(this.node, 'setAlignToGrid')) asGridOrigin(shape)?.setAlignToGrid(false)
  }

  private isAligned(shape: SVGElement): boolean {
    return asGridOrigin(shape)?.getAlignToGrid() === true
  }

  /** Id of the measurement that the grid follows. */
  getGridOrigin(): string | undefined {
    return shapesIn(this.node).findLast((shape) => this.isAligned(shape))?.id
  }

  /** For undo and redo, in which measurements come and go and take the grid along. */
  restoreGridOrigin(idShape: string | undefined): void {
    if (idShape === this.getGridOrigin()) return
    this.clearAlignToGridState()
    const origin = asGridOrigin(kavri.diagramManager.findById(idShape))
    if (origin) origin.setAlignToGrid(true)
    else publish(Topic.setGridToDiagramZero)
  }

  getIdOfCurrentlyAlignedToGrid(answer: { id?: string }): void {
    answer.id = this.getGridOrigin() ?? answer.id
  }

  /** The grid has lost what it followed. It goes on with the topmost measurement that it can follow, or returns to the origin. */
  onMeasurementShapeDelete(): void {
    const agent = playing(asGridOrigin, shapesIn(this.node)).at(-1)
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

  _showTriangulationNetworkShading(first?: ReferenceEntry, second?: ReferenceEntry): void {
    if (first && second) this.network?.showMeasurementPtShading(first, second)
  }

  _deleteTriangulationNetworkShading(): void {
    if (kavri.diagramManager.getActiveLayer() === this.node) this.network?.hideDirectionShadeShape()
  }
}

registerLayer('MeasurementLayer', MeasurementLayer)
