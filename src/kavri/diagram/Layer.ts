import { kavri } from '../kavri'
import { registerLayer } from '../shape/agents'
import { agentName, layerName } from '../tenum'
import { createLayerElement } from './_LayerBase'
import { StreetLayer } from './streetLayer'

/** A layer to draw on: base, structures and symbols. */
export class Layer extends StreetLayer {
  static createLayer(name: string): SVGGElement {
    return createLayerElement(agentName.layer, name)
  }

  override layerReady(): void {
    this.deactivate()
  }

  override afterLoad(): void {
    this.refreshStreetDropTargets()
    super.afterLoad()
  }

  /** Makes the layer the one that takes input. */
  activate(): void {
    this.node.removeAttribute('pointer-events')
    this.dim(false)
    const canAdd = this.shapeAddValid()
    kavri.diagramManager.enableShapeAddActions(canAdd)
    kavri.diagramManager.enableStreetAddActions(canAdd && this.streetAddValid())
    kavri.diagramManager.enableStructureAddActions(canAdd && this.structureAddValid())
  }

  deactivate(): void {
    this.node.setAttribute('pointer-events', 'none')
    this.dim(true)
  }

  shapeAddValid(): boolean {
    return true
  }

  structureAddValid(): boolean {
    return this.getLayerName() === layerName.structures
  }

  streetAddValid(): boolean {
    const name = this.getLayerName()
    return name === layerName.base || name === layerName.symbols
  }

  canPaste(): boolean {
    return true
  }

  canCutCopy(): boolean {
    return true
  }
}

registerLayer('Layer', Layer)
