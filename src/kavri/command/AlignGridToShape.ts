import { kavri } from '../kavri'
import type { AttributeName } from '../shape/attributes'
import { asGridOrigin } from '../shape/roles'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { ShapeChange } from './ShapeChange'
import { setAttribute } from './ShapeChangeAttribute'

export interface GridAlignment {
  /** "AlignToGrid": set by the shape's `setAlignToGrid`. */
  attributeName: AttributeName
  value: unknown
  /** The measurement that the grid followed before. */
  previouslySelectedId?: string
}

/** Lets rulers and grid follow a measurement. */
export class AlignGridToShape extends ShapeChange {
  readonly previouslySelectedId?: string

  constructor({ idShape, attributeName, value, previouslySelectedId }: GridAlignment & { idShape: string }) {
    super({ idShape, action: setAttribute(attributeName), args: [value] })
    this.previouslySelectedId = previouslySelectedId
  }

  override undo(): void {
    const previous = kavri.diagramManager.findById(this.previouslySelectedId)
    if (previous) asGridOrigin(previous)?.setAlignToGrid(true)
    super.undo()
    if (!previous) publish(Topic.setGridToDiagramZero)
  }
}
