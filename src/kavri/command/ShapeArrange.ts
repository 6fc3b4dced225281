import { kavri } from '../kavri'
import { _ShapeCommandBase } from './_ShapeCommandBase'

/** A shape that is about to be brought to the front or sent to the back. */
export class ShapeArrange extends _ShapeCommandBase {
  /** The shape above it before and after; none for the top of the layer. */
  preArrangeNextShapeId: string | null
  postArrangeNextShapeId: string | null = null

  constructor({ idShape, preArrangeNextShapeId }: { idShape: string; preArrangeNextShapeId: string | null }) {
    super(idShape)
    this.preArrangeNextShapeId = preArrangeNextShapeId
  }

  undo(): void {
    const shape = this.getShape()
    if (!shape) return
    this.postArrangeNextShapeId = kavri.diagramManager.getShapeIdNextShape(shape)
    kavri.diagramManager.shapeRestorePosition(shape, this.preArrangeNextShapeId)
  }

  redo(): void {
    const shape = this.getShape()
    if (shape) kavri.diagramManager.shapeRestorePosition(shape, this.postArrangeNextShapeId)
  }
}
