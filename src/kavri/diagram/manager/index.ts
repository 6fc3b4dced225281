import { diagramDirtyState, layerName, Topic } from '../../tenum'
import { Subscriptions } from '../../topic'
import { serializeMetadata } from '../../utility/UtilitySerialize'
import { layerAgentOf } from '../agents'
import { Layer } from '../Layer'
import type { DiagramOptions } from './document'
import { DiagramRest } from './rest'

interface LayerClass {
  createLayer(name: string): SVGGElement
}

/** Owns the diagram: every other part of the engine reaches it as `kavri.diagramManager`. */
export class DiagramManager extends DiagramRest {
  private readonly subscriptions = new Subscriptions()

  constructor(options: DiagramOptions) {
    super(options)
    const on = this.subscriptions
    on.subscribe(Topic.viewportChange, () => this.readViewport())
    on.subscribe(Topic.resize, () => this.readCanvasGeometry())
    on.subscribe(Topic.userSettingsChange, () => this.onUserSettingsChange())
    on.subscribe(`${Topic.cmdRoot}executed`, () => this.refreshSelectedShapes())
    on.subscribe(Topic.shapeUnselect, (id) => this.shapeUnselectById(id))
    on.subscribe(Topic.shapeUnselectAll, () => this.shapesUnselectAll())
    on.subscribe(Topic.shapeSelectAll, () => this.shapesSelectAll())
    on.subscribe(Topic.shapeSelectById, (id) => this.shapeSelectById(id))
    on.subscribe(Topic.shapeSelectByIdNoRefresh, (id) => this.shapeSelectByIdNoRefresh(id))
    on.subscribe(Topic.refreshActionButton, () => this.refreshActionButton())
  }

  initializeDiagram(): void {
    serializeMetadata(this.viewport, { version: 1, strokePattern: 'solid' })
    for (const name of ['base', 'structures', 'symbols'] as const) this.createLayer(Layer, layerName[name])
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
