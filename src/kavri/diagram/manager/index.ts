import type { Diagram } from '../../shape/engine'
import { addConcerns, type Joined } from '../../utility/concerns'
import '../topics'
import type { FileRecord } from '../../command/snapshot'
import { kavri } from '../../kavri'
import renameMap from '../../resource/renameMap/SymbolRenameMap.txt?raw'
import { agentOf } from '../../shape/agents'
import type { Renaming, SymbolRings } from '../../symbols/aspects'
import {
  type DiagramDirtyState,
  diagramDirtyState,
  diagramLayerNames,
  id,
  kvrAttr,
  type LayerName,
  layerName,
  Topic,
} from '../../tenum'
import { type Channel, publish, Subscriptions } from '../../topic'
import type { Dialog } from '../../ui'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { UserSettings } from '../../utility/UserSettings'
import {
  deserializeMetadata,
  findUnwritableKey,
  type MetadataValue,
  serializeMetadata,
} from '../../utility/UtilitySerialize'
import type { _LayerBase } from '../_LayerBase'
import { GridLayer } from '../grid'
import { type DiagramHost, plainHost } from '../host'
import { Layer } from '../Layer'
import { layerAgentOf } from '../layers'
import { MapLayer } from '../MapLayer'
import { MapUpdates } from '../MapUpdates'
import { MeasurementLayer } from '../MeasurementLayer'
import { DOCUMENT_VERSION } from '../storedDiagram'
import { ViewsLayer } from '../ViewsLayer'
import { WatermarkLayer } from '../WatermarkLayer'
import { arranging } from './arranging'
import { caseData } from './caseData'
import { coordinates, LIMIT } from './coordinates'
import { enabling } from './enabling'
import { finding } from './finding'
import { loading } from './loading'
import { marks } from './marks'
import { output } from './output'
import { panels } from './panels'
import { selection } from './selection'
import { snapshots } from './snapshots'
import { storing } from './storing'
import { structures } from './structures'
import { textSize } from './text'
import { viewing } from './viewing'

export interface DiagramOptions {
  svgroot: SVGSVGElement
  viewport: SVGGElement
  host?: Partial<DiagramHost>
}

interface LayerClass {
  createLayer(name: string): SVGGElement
}

/** From bottom to top. */
const LAYERS: Readonly<Record<string, LayerClass>> = {
  [layerName.map]: MapLayer,
  [layerName.base]: Layer,
  [layerName.structures]: Layer,
  [layerName.symbols]: Layer,
  [layerName.measurement]: MeasurementLayer,
  [layerName.views]: ViewsLayer,
  [layerName.watermark]: WatermarkLayer,
  [layerName.grid]: GridLayer,
}

const MEASURED_LAYERS = [layerName.base, layerName.structures, layerName.symbols, layerName.grid]

const MAP_REQUESTS: { [Name in Channel]?: (map: MapLayer) => void } = {
  [Topic.cmdRefreshMap]: (map) => map.refreshMap(),
  [Topic.cmdRefreshMapFromMetadata]: (map) => map.refreshMapFromMetadata(),
  [Topic.cmdRequestCasebookLocation]: (map) => map.requestCasebookLocation(),
  [Topic.cmdRequestLocation]: (map) => map.requestLocation(),
  [Topic.cmdRequestMap]: (map) => map.requestMap(),
}

/** Each lies in its file, in no order. */
const CONCERNS = [
  arranging,
  caseData,
  coordinates,
  enabling,
  finding,
  loading,
  marks,
  output,
  panels,
  selection,
  snapshots,
  storing,
  structures,
  textSize,
  viewing,
] as const
export interface DiagramManager extends Joined<typeof CONCERNS> {}

/** Owns the diagram: every other part of the engine reaches it as `kavri.diagramManager`. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the concerns are put on the prototype below
export class DiagramManager implements Diagram {
  readonly documentVersion = DOCUMENT_VERSION
  readonly svgroot: SVGSVGElement
  readonly viewport: SVGGElement
  readonly host: DiagramHost
  dirtyState?: DiagramDirtyState
  /** Grows with every change of the document. */
  revision = 0
  /** Another one whenever the diagram is erased or replaced: what was asked for the old one is void. */
  generation = Symbol()
  fileRecord: FileRecord = {}
  readonly mapUpdates = new MapUpdates()
  /** Whether an undo of all edits would still leave the document different from what was stored. */
  hasUnrecordedChange = false
  _activeLayerName: LayerName | null = null

  private readonly subscriptions = new Subscriptions()

  /** No shape may leave it. */
  readonly rCanvasLimits = new GeomRect({ x: -LIMIT, y: LIMIT }, { x: LIMIT, y: -LIMIT })
  /** From user units to device pixels. */
  viewportCTM = Matrix.identity
  /** While the view changes, the drawing's picture is moved instead: from its device pixels to the screen's. */
  pictureCTM = Matrix.identity
  /** Client position and size of the canvas. */
  domPosition = { x: 0, y: 0, w: 0, h: 0 }
  domMarginBox = { w: 0, h: 0 }

  idsSelectedShapes: string[] = []

  // What is shown for each selected shape, by its id.
  readonly marks = new Map<string, SVGElement[]>()
  readonly handles = new Map<string, SVGElement[]>()

  /** While many shapes come or go: whether the selection has changed meanwhile. */
  untold?: { isChanged: boolean }

  /** While the editor isn't shown, nothing can be measured. */
  isHidden = false

  /** The diagram's bounds as they were when the editor was hidden. */
  diagramBBox?: GeomRect
  measuredRevision = 0

  /** Empty until its file has arrived. */
  symbolRings: SymbolRings = {}
  readonly symbolRenameMap: readonly Renaming[] = JSON.parse(renameMap)

  warning?: Dialog

  isStructureMoveDialogVisible = false

  constructor({ svgroot, viewport, host }: DiagramOptions) {
    this.svgroot = svgroot
    this.viewport = viewport
    // Otherwise the page measures texts in whole pixels: their places and the bounds would vary with the zoom.
    svgroot.style.textRendering = 'geometricPrecision'
    this.host = { ...plainHost, ...host }
    this.readViewport()
    this.readCanvasGeometry()
    this.followView()
    this.followSelection()
    this.followCase()
    this.followMap()
    this.addLineStyles()
  }

  /** The element with that id anywhere on the canvas. */
  findById(elementId: string | null | undefined): SVGElement | null {
    return elementId ? (this.svgroot.getElementById(elementId) as SVGElement | null) : null
  }

  getLayer(name: string): SVGGElement | null {
    return this.findById(id.layerRoot + name) as SVGGElement | null
  }

  getLayerAgents(names: readonly string[]): _LayerBase[] {
    return names.flatMap((name) => {
      const layer = this.getLayer(name)
      return layer ? layerAgentOf(layer) : []
    })
  }

  getMapLayer(): MapLayer {
    return agentOf(this.getLayer(layerName.map)!, MapLayer)
  }
  getMeasurementLayer(): MeasurementLayer {
    return agentOf(this.getLayer(layerName.measurement)!, MeasurementLayer)
  }
  getViewsLayer(): ViewsLayer {
    return agentOf(this.getLayer(layerName.views)!, ViewsLayer)
  }
  getGridLayer(): GridLayer {
    return agentOf(this.getLayer(layerName.grid)!, GridLayer)
  }

  getActiveLayerName(): LayerName | null {
    return this._activeLayerName
  }

  getActiveLayer(): SVGGElement | null {
    return this._activeLayerName && this.getLayer(this._activeLayerName)
  }

  /** The stored layers that exist, from bottom to top. */
  getStoredLayers(): SVGGElement[] {
    return diagramLayerNames.map((name) => this.getLayer(name)).filter((layer) => layer !== null)
  }

  private get nextShapeNumber(): number {
    return Number.parseInt(this.svgroot.getAttribute(kvrAttr.idShapeNext) ?? '', 10) || 1
  }

  /** No shape has a higher one. */
  getLastShapeId(): string {
    return id.shapeRoot + (this.nextShapeNumber - 1)
  }

  getNextShapeId(): string {
    const next = this.nextShapeNumber
    this.svgroot.setAttribute(kvrAttr.idShapeNext, String(next + 1))
    return id.shapeRoot + next
  }

  /** Keeps the counter above the number of an id that came from elsewhere. */
  ensureIdShapeNext(shapeId: string): void {
    if (!shapeId.startsWith(id.shapeRoot)) return
    const taken = Number.parseInt(shapeId.slice(id.shapeRoot.length), 10)
    if (this.nextShapeNumber <= taken) this.svgroot.setAttribute(kvrAttr.idShapeNext, String(taken + 1))
  }

  isDiagramDirty(): boolean {
    return this.dirtyState !== diagramDirtyState.clean
  }

  /**
   * Tells of a change that no undo step records. One on behalf of the host outranks one of the user
   * until the diagram is clean again.
   */
  setDirtyState(state: DiagramDirtyState): void {
    this.hasUnrecordedChange = state !== diagramDirtyState.clean
    this.revision++
    this.enterDirtyState(state)
  }

  /** Tells of a recorded edit, or of its redo. */
  noteEdit(): void {
    this.revision++
    this.enterDirtyState(diagramDirtyState.dirty)
  }

  /** Tells that an edit was undone before which the diagram was as stored, or not. */
  noteUndo(wasDirty: boolean): void {
    this.revision++
    if (wasDirty || this.hasUnrecordedChange) this.enterDirtyState(diagramDirtyState.dirty)
    else this.enterDirtyState(diagramDirtyState.clean)
  }

  private enterDirtyState(state: DiagramDirtyState): void {
    const isOutranked = this.dirtyState === diagramDirtyState.dirtyAPI && state === diagramDirtyState.dirty
    if (state === this.dirtyState || isOutranked) return
    this.dirtyState = state
    publish(Topic.isDirty, this.isDiagramDirty())
  }

  isDiagramEmpty(excludedLayerNames: readonly string[] = []): boolean {
    const names = diagramLayerNames.filter((name) => !excludedLayerNames.includes(name))
    return this.getLayerAgents(names).every((layer) => layer.isEmpty())
  }

  updateEmptyDiagramInfoVisibility(): void {
    publish(Topic.showEmptyDiagramInfo, this.isDiagramEmpty())
  }

  getDiagramMetadata(key: string, element: Element = this.svgroot): MetadataValue {
    return deserializeMetadata(element)?.[key] ?? null
  }

  setDiagramMetadata(key: string, value?: MetadataValue, element: Element = this.svgroot): void {
    const refused = findUnwritableKey(key, value)
    if (refused !== undefined) throw new Error(`"${refused}" can't be a key of metadata.`)
    const metadata = deserializeMetadata(element) ?? {}
    if (value === undefined || value === null) delete metadata[key]
    else metadata[key] = value
    serializeMetadata(element, metadata)
  }

  private followView(): void {
    const on = this.subscriptions
    on.subscribe(Topic.viewportChange, () => this.readViewport())
    on.subscribe(Topic.zoomPan, (isZoomed, isPanned, refresh) => this.onZoomPan(isZoomed, isPanned, refresh))
    on.subscribe(Topic.resize, () => this.readCanvasGeometry())
    on.subscribe(Topic.userSettingsChange, () => this.onUserSettingsChange())
    on.subscribe(Topic.uomChange, () => {
      for (const layer of this.getLayerAgents(MEASURED_LAYERS)) layer.onUOMChange()
    })
  }

  private followSelection(): void {
    const on = this.subscriptions
    on.subscribe(`${Topic.cmdRoot}executed`, () => this.refreshSelectedShapes())
    on.subscribe(Topic.shapeDragContinuing, () => {
      for (const agent of this.getSelectedAgents()) agent.dragMarksRefresh()
    })
    on.subscribe(Topic.selectedShapesChanging, (isChanging) => this.refreshSelectedShapes(isChanging))
    on.subscribe(Topic.shapeUnselect, (shapeId) => this.shapeUnselectById(shapeId))
    on.subscribe(Topic.shapeUnselectAll, () => this.shapesUnselectAll())
    on.subscribe(Topic.shapeSelectAll, () => this.shapesSelectAll())
    on.subscribe(Topic.shapeSelectById, (shapeId) => this.shapeSelectById(shapeId))
    on.subscribe(Topic.shapeSelectByIdNoRefresh, (shapeId) => this.shapeSelectByIdNoRefresh(shapeId))
    on.subscribe(Topic.shapeNotifyMouseUp, (event, shapeId) => this.shapeNotifyMouseUp(event, shapeId))
    on.subscribe(Topic.shapeNotifyMouseDblClick, (event, shapeId) =>
      this.shapeNotifyMouseDblClick(event, shapeId),
    )
    on.subscribe(Topic.refreshActionButton, () => this.refreshActionButton())
    on.subscribe(Topic.propertyUIClosed, () => this.onPropertiesClosed())
    on.subscribe(Topic.cmdEditProperties, (page) => this.editProperties(page))
    on.subscribe(Topic.cmdTextEdit, (onComplete) => this.editText(onComplete))
  }

  private followCase(): void {
    const on = this.subscriptions
    on.subscribe(Topic.moveStructureToStructureLayer, (structureId) => this.askToMoveStructures(structureId))
    on.subscribe(Topic.cmdAddImageAttachment, (request) => this.addImageAttachmentShape(request))
    on.subscribe(Topic.cmdAddDocumentAttachment, (request) => this.addDocumentAttachmentShape(request))
    on.subscribe(Topic.cmdAddVideoAttachment, (request) => this.addVideoAttachmentShape(request))
  }

  private followMap(): void {
    for (const [channel, run] of Object.entries(MAP_REQUESTS)) {
      this.subscriptions.subscribe(channel as Channel, () => run(this.getMapLayer()))
    }
    this.subscriptions.subscribe(Topic.cmdDeleteAutoDrawShapes, () => {
      const shapes = this.findAutoDrawShapes()
      if (shapes.length) kavri.transactor.shapesDelete(shapes)
    })
  }

  /** Builds the layers of an empty diagram. None is active yet. */
  initializeDiagram(): void {
    serializeMetadata(this.viewport, { version: 1, strokePattern: 'solid' })
    this.resetStyles()
    for (const [name, Class] of Object.entries(LAYERS)) this.createLayer(Class, name)
    this.setDirtyState(diagramDirtyState.clean)
  }

  /** Line width and text size are those that the user has chosen for new diagrams. */
  resetStyles(): void {
    const textSize = UserSettings.getSettingInStdU('textSize')
    this.viewport.setAttribute('stroke-width', String(UserSettings.getSettingInStdU('strokeWidth') ?? 1))
    if (textSize === undefined) this.viewport.removeAttribute('font-size')
    else this.viewport.setAttribute('font-size', String(textSize))
  }

  createLayer(Class: LayerClass, name: string): SVGGElement {
    const layer = Class.createLayer(name)
    this.viewport.append(layer)
    layerAgentOf(layer).layerReady()
    return layer
  }
}
addConcerns(DiagramManager, CONCERNS)

declare module '../../kavri' {
  interface Kavri {
    diagramManager: DiagramManager
  }
}
