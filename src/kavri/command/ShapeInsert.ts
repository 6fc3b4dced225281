import { _PresenceBase } from './_PresenceBase'

/** A part that has taken the place of its group. */
export class ShapeInsert extends _PresenceBase {
  constructor({
    idShape,
    idShapeInsertBefore = null,
  }: { idShape: string; idShapeInsertBefore?: string | null }) {
    super(idShape)
    this.idNextShape = idShapeInsertBefore
  }

  undo(): void {
    this.takeOut()
  }

  redo(): void {
    this.putBack()
  }
}
