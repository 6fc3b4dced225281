import { kavri } from '../kavri'
import type { _CommandBase } from './_CommandBase'
import { _PresenceBase } from './_PresenceBase'

/** A shape that has been added. */
export class ShapeAdd extends _PresenceBase {
  constructor({ idShape, layerName }: { idShape: string; layerName?: string | null }) {
    super(idShape)
    this.layerName = layerName || kavri.diagramManager.getActiveLayerName()
  }

  undo(): void {
    this.takeOut()
  }

  redo(): void {
    this.putBack()
  }

  /** Drawing records the shape when it starts and again when it is complete. */
  override canMerge(other: _CommandBase): boolean {
    return other instanceof ShapeAdd && other.idShape === this.idShape
  }
}
