import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { _CommandBase } from './_CommandBase'
import { ShapeTransform } from './ShapeTransform'

/**
 * Makes all text one step larger or smaller. Sizes are whole steps of the unit of measure, so the way
 * back isn't a factor: the shapes that hold text come back as they were.
 */
export class TextGlobalResize extends _CommandBase {
  override isMergeable = false
  readonly bSizeIncrease: boolean
  private sizeBefore?: number
  private sizeAfter?: number
  private shapes: ShapeTransform[] = []

  constructor({ bSizeIncrease = true }: { bSizeIncrease?: boolean } = {}) {
    super()
    this.bSizeIncrease = bSizeIncrease
  }

  execute(): void {
    const manager = kavri.diagramManager
    this.sizeBefore = manager.getDefaultTextSize()
    this.shapes = this.shapesWithText().map((shape) => {
      const agent = agentOf(shape)
      return new ShapeTransform({
        idShape: shape.id,
        preTransformShape: agent.cloneShape(),
        preTransformState: agent.getState(),
      })
    })
    manager.resizeAllText(this.bSizeIncrease)
  }

  private shapesWithText(): SVGElement[] {
    const shapes: SVGElement[] = []
    kavri.diagramManager.forEachShape((shape) => {
      if (shape.querySelector('text')) shapes.push(shape)
    })
    return shapes
  }

  override canMerge(other: _CommandBase): boolean {
    return other instanceof TextGlobalResize
  }

  undo(): void {
    this.sizeAfter = kavri.diagramManager.getDefaultTextSize()
    if (this.sizeBefore) kavri.diagramManager.setDefaultTextSize(this.sizeBefore)
    for (const shape of this.shapes) shape.undo()
  }

  redo(): void {
    if (this.sizeAfter) kavri.diagramManager.setDefaultTextSize(this.sizeAfter)
    for (const shape of this.shapes) shape.redo()
  }

  override getWeight(): number {
    return 1 + this.shapes.length
  }
}
