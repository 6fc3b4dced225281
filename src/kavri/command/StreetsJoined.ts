import { agentOf } from '../shape/agents'
import { cloneSparse } from '../utility/UtilitySerialize'
import { _CommandBase } from './_CommandBase'
import { ShapeTransform } from './ShapeTransform'

/**
 * What joining the streets after an edit has changed in other shapes. It depends on what was there before,
 * so an undo brings it back instead of joining them again.
 */
export class StreetsJoined extends _CommandBase {
  private readonly changes = new Map<string, ShapeTransform>()
  private readonly layers = new Set<string>()

  /** Called before joining changes the shape. Every crossed street is kept, so the copies are sparse. */
  keep(shape: SVGElement): void {
    if (this.changes.has(shape.id)) return
    const agent = agentOf(shape)
    agent.saveMetadata()
    const preTransformShape = cloneSparse(shape)
    const preTransformState = agent.getState()
    this.changes.set(
      shape.id,
      new ShapeTransform({ idShape: shape.id, preTransformShape, preTransformState }),
    )
  }

  hasChanged(idShape: string): boolean {
    return this.changes.has(idShape)
  }

  /** Called once the streets of the layer are joined. */
  complete(layer: SVGElement): void {
    this.layers.add(layer.id)
  }
  hasJoined(layer: SVGElement): boolean {
    return this.layers.has(layer.id)
  }

  undo(): void {
    for (const change of this.changes.values()) change.undo()
  }
  redo(): void {
    for (const change of this.changes.values()) change.redo()
  }

  /** Takes in what came after a later edit that continues the same one. */
  override merge(other: StreetsJoined): void {
    for (const [id, change] of other.changes) if (!this.changes.has(id)) this.changes.set(id, change)
    for (const layer of other.layers) this.layers.add(layer)
  }
}
