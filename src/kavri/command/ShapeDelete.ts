import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { _ShapeCommandBase } from './_ShapeCommandBase'

export interface ShapeDeleteOptions {
  idShape: string
  svgShape: SVGElement
  /** The shape that lies directly above it. */
  idNextShape?: string | null
  bSelected?: boolean
  layerName?: string | null
}

/** A shape that is about to be removed by whoever makes the command. */
export class ShapeDelete extends _ShapeCommandBase {
  svgShape: SVGElement | null
  idNextShape: string | null
  bSelected: boolean
  layerName: string | null

  constructor({ idShape, svgShape, idNextShape = null, bSelected = false, layerName }: ShapeDeleteOptions) {
    super(idShape)
    this.svgShape = svgShape
    this.idNextShape = idNextShape
    this.bSelected = bSelected
    this.layerName = layerName || kavri.diagramManager.getActiveLayerName()
  }

  override getShape(): SVGElement | null {
    return this.svgShape ?? super.getShape()
  }

  undo(): void {
    const manager = kavri.diagramManager
    const layer = this.layerName && manager.getLayer(this.layerName)
    if (!this.svgShape || !layer) return
    manager.shapePutBack(this.svgShape, layer, this.idNextShape)
    if (this.bSelected) {
      publish(Topic.shapeUnselectAll)
      publish(Topic.shapeSelectById, this.idShape)
    }
    this.svgShape = null
  }

  redo(): void {
    const shape = super.getShape()
    if (!shape) return
    this.bSelected = kavri.diagramManager.isShapeSelected(this.idShape)
    this.idNextShape = kavri.diagramManager.getShapeIdNextShape(shape)
    kavri.diagramManager.shapeDelete(shape)
    this.svgShape = shape
  }
}
