import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { _ShapeCommandBase } from './_ShapeCommandBase'

/** A part that took the place of its group. */
export class ShapeInsert extends _ShapeCommandBase {
  idShapeInsertBefore: string | null
  svgShape: SVGElement | null = null
  bSelected = false

  constructor({ idShape, idShapeInsertBefore }: { idShape: string; idShapeInsertBefore: string | null }) {
    super(idShape)
    this.idShapeInsertBefore = idShapeInsertBefore
  }

  override getShape(): SVGElement | null {
    return this.svgShape ?? super.getShape()
  }

  undo(): void {
    const shape = super.getShape()
    if (!shape) return
    this.bSelected = kavri.diagramManager.isShapeSelected(this.idShape)
    this.idShapeInsertBefore = kavri.diagramManager.getShapeIdNextShape(shape)
    kavri.diagramManager.shapeDelete(shape)
    this.svgShape = shape
  }

  redo(): void {
    if (!this.svgShape) return
    kavri.diagramManager.shapeAddToFront(this.svgShape)
    if (this.idShapeInsertBefore) {
      kavri.diagramManager.shapeRestorePosition(this.svgShape, this.idShapeInsertBefore)
    }
    if (this.bSelected) publish(Topic.shapeSelectByIdNoRefresh, this.idShape)
    this.svgShape = null
  }
}
