import { kavri } from '../../kavri'
import { diagramDirtyState, layerName, Topic } from '../../tenum'
import { Subscriptions } from '../../topic'
import { UserSettings } from '../../utility/UserSettings'
import { serializeMetadata } from '../../utility/UtilitySerialize'
import '../topics'
import { type LayerAgent, layerAgentOf } from '../agents'
import { GridLayer } from '../grid'
import { Layer } from '../Layer'
import { MapLayer } from '../MapLayer'
import { MeasurementLayer } from '../MeasurementLayer'
import { ViewsLayer } from '../ViewsLayer'
import { WatermarkLayer } from '../WatermarkLayer'
import type { DiagramOptions } from './document'
import { DiagramPanels } from './panels'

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

const MAP_REQUESTS: Readonly<Record<string, (map: LayerAgent) => void>> = {
  [Topic.cmdRefreshMap]: (map) => map.refreshMap?.(),
  [Topic.cmdRefreshMapFromMetadata]: (map) => map.refreshMapFromMetadata?.(),
  [Topic.cmdRequestCasebookLocation]: (map) => map.requestCasebookLocation?.(),
  [Topic.cmdRequestLocation]: (map) => map.requestLocation?.(),
  [Topic.cmdRequestMap]: (map) => map.requestMap?.(),
}

/** Owns the diagram: every other part of the engine reaches it as `kavri.diagramManager`. */
export class DiagramManager extends DiagramPanels {
  private readonly subscriptions = new Subscriptions()

  constructor(options: DiagramOptions) {
    super(options)
    this.followView()
    this.followSelection()
    this.followCase()
    this.followMap()
    this.addLineStyles()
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
      this.subscriptions.subscribe(channel, () => this.getLayerAgents([layerName.map]).forEach(run))
    }
    this.subscriptions.subscribe(Topic.cmdDeleteAutoDrawShapes, () => {
      const shapes = this.findAutoDrawShapes()
      if (shapes.length) kavri.transactor.shapesDelete(shapes)
    })
  }

  /** Builds the layers of an empty diagram. None is active yet. */
  initializeDiagram(): void {
    const strokeWidth = UserSettings.getSettingInStdU('strokeWidth')
    const textSize = UserSettings.getSettingInStdU('textSize')
    serializeMetadata(this.viewport, { version: 1, strokePattern: 'solid' })
    if (strokeWidth !== undefined) this.viewport.setAttribute('stroke-width', String(strokeWidth))
    if (textSize !== undefined) this.viewport.setAttribute('font-size', String(textSize))
    for (const [name, Class] of Object.entries(LAYERS)) this.createLayer(Class, name)
    this.setDirtyState(diagramDirtyState.clean)
  }

  createLayer(Class: LayerClass, name: string): SVGGElement {
    const layer = Class.createLayer(name)
    this.viewport.append(layer)
    layerAgentOf(layer).layerReady()
    return layer
  }
}

declare module '../../kavri' {
  interface Kavri {
    diagramManager: DiagramManager
  }
}
