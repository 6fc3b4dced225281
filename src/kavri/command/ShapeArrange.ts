import { agentOf } from '../diagram/agents'
import { kavri } from '../kavri'
import { kvrMeta } from '../tenum'
import { _ShapeCommandBase } from './_ShapeCommandBase'

interface Place {
  /** The shape directly above; none for the top of the layer. */
  idNextShape: string | null
  orderGroup: unknown
}

/** A shape that is about to be brought to the front or sent to the back. */
export class ShapeArrange extends _ShapeCommandBase {
  private readonly before?: Place
  private after?: Place

  constructor({ idShape }: { idShape: string }) {
    super(idShape)
    this.before = this.findPlace()
  }

  private findPlace(): Place | undefined {
    const shape = this.getShape()
    return shape
      ? {
          idNextShape: kavri.diagramManager.getShapeIdNextShape(shape),
          orderGroup: agentOf(shape).getMetadata(kvrMeta.orderGroup),
        }
      : undefined
  }

  private moveTo(place: Place | undefined): void {
    const shape = this.getShape()
    if (!shape || !place) return
    kavri.diagramManager.shapePlaceBelow(shape, place.idNextShape)
    agentOf(shape).setMetadata(kvrMeta.orderGroup, place.orderGroup)
  }

  undo(): void {
    this.after = this.findPlace()
    this.moveTo(this.before)
  }

  redo(): void {
    this.moveTo(this.after)
  }
}
