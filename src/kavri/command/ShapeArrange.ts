import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { _getMetadataElement } from '../utility/UtilitySerialize'
import type { _CommandBase } from './_CommandBase'
import { _ShapeCommandBase } from './_ShapeCommandBase'

interface Place {
  /** The shape directly above; none for the top of the layer. */
  idNextShape: string | null
  /** Holds the order group, among others. */
  metadata: Element | null
}

/** A shape that is about to be brought to the front or sent to the back. */
export class ShapeArrange extends _ShapeCommandBase {
  override isMergeable = false
  private readonly before?: Place
  private after?: Place

  constructor({ idShape }: { idShape: string }) {
    super(idShape)
    this.before = this.findPlace()
  }

  override canMerge(other: _CommandBase): boolean {
    return other instanceof ShapeArrange && other.idShape === this.idShape
  }

  private findPlace(): Place | undefined {
    const shape = this.getShape()
    if (!shape) return undefined
    const idNextShape = kavri.diagramManager.getShapeIdNextShape(shape)
    const metadata = _getMetadataElement(shape)?.cloneNode(true) as Element | undefined
    return { idNextShape, metadata: metadata ?? null }
  }

  private moveTo(place: Place | undefined): void {
    const shape = this.getShape()
    if (!shape || !place) return
    kavri.diagramManager.shapePlaceBelow(shape, place.idNextShape)
    _getMetadataElement(shape)?.remove()
    if (place.metadata) shape.prepend(place.metadata.cloneNode(true))
    agentOf(shape).loadMetadata()
  }

  undo(): void {
    this.after = this.findPlace()
    this.moveTo(this.before)
  }

  redo(): void {
    this.moveTo(this.after)
  }
}
