import { kavri } from '../kavri'
import type { LayerName } from '../tenum'
import { _CommandBase } from './_CommandBase'

/** Another layer that has become the active one. */
export class LayerChange extends _CommandBase {
  override isDirtying = false
  readonly previousLayerName: LayerName | null
  readonly selectedLayerName: LayerName

  constructor(names: { previousLayerName: LayerName | null; selectedLayerName: LayerName }) {
    super()
    this.previousLayerName = names.previousLayerName
    this.selectedLayerName = names.selectedLayerName
  }

  undo(): void {
    if (this.previousLayerName) kavri.diagramManager.setActiveLayer(this.previousLayerName)
  }

  redo(): void {
    kavri.diagramManager.setActiveLayer(this.selectedLayerName)
  }
}
