import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { publish } from '../topic'
import type { _CommandBase } from './_CommandBase'
import { _ShapeCommandBase } from './_ShapeCommandBase'

/** A shape that has been added. */
export class ShapeAdd extends _ShapeCommandBase {
  layerName: string | null
  /** The shape while it is out of the document. */
  svgShape: SVGElement | null = null
  bSelected = false

  constructor({ idShape, layerName }: { idShape: string; layerName?: string | null }) {
    super(idShape)
    this.layerName = layerName || kavri.diagramManager.getActiveLayerName()
  }

  undo(): void {
    const shape = this.getShape()
    if (!shape) return
    this.bSelected = kavri.diagramManager.isShapeSelected(this.idShape)
    this.svgShape = shape
    kavri.diagramManager.shapeDelete(shape)
  }

  redo(): void {
    const layer = this.layerName && kavri.diagramManager.getLayer(this.layerName)
    if (!this.svgShape || !layer) return
    kavri.diagramManager.shapeAddToLayerOrdered(this.svgShape, layer)
    if (this.bSelected) publish(Topic.shapeSelectByIdNoRefresh, this.idShape)
    this.svgShape = null
    this.bSelected = false
  }

  /** Drawing records the shape when it starts and again when it is complete. */
  override canMerge(other: _CommandBase): boolean {
    return other instanceof ShapeAdd && other.idShape === this.idShape
  }
}
