import { kavri } from '../kavri'
import { asLayer } from '../shape/roles'
import { _ShapeCommandBase } from './_ShapeCommandBase'

/** Takes a shape out of the document and puts it back, the same element in the same place. */
export abstract class _PresenceBase extends _ShapeCommandBase {
  /** The shape while it is out of the document. */
  svgShape: SVGElement | null = null
  layerName: string | null = null
  /** The shape directly above it, null for the top; empty leaves the place to its order group. */
  idNextShape: string | null = null
  /** Whether it was selected when it was taken out. */
  bSelected = false

  override getShape(): SVGElement | null {
    return this.svgShape ?? super.getShape()
  }

  override getShapeToSelect(): string | null {
    return this.bSelected && !this.svgShape ? this.idShape : null
  }

  protected takeOut(): void {
    const manager = kavri.diagramManager
    const shape = manager.findById(this.idShape)
    const layer = shape?.parentElement
    if (!shape || !layer) return
    this.bSelected = manager.isShapeSelected(this.idShape)
    this.idNextShape = manager.getShapeIdNextShape(shape)
    this.layerName = asLayer(layer)!.getLayerName()
    manager.shapeDelete(shape)
    this.svgShape = shape
  }

  protected putBack(): void {
    const layer = this.layerName && kavri.diagramManager.getLayer(this.layerName)
    if (!this.svgShape || !layer) return
    kavri.diagramManager.shapePutBack(this.svgShape, layer, this.idNextShape)
    this.svgShape = null
  }
}
