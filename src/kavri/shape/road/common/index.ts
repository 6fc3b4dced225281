import { kavri } from '../../../kavri'
import type { StripePart } from '../../../streets/records'
import { HandleBehavior, type StripePattern } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { getHandleTouchRadius } from '../../../utility/Utility'
import { changeShape } from '../../changeShape'
import type { DragHandleDef } from '../../DragHandleDef'
import type { ShapeCommand, ShapeTransaction } from '../../types'
import { StreetFollowers } from './followers'
import { px } from './pixels'

export { dimensionLineBeside } from './dimensionLine'
export type { StreetShape } from './passes'
export { px } from './pixels'

/** What streets and street transitions have in common. */
export abstract class StreetCommon extends StreetFollowers {
  /** Inches by which the handles of the axis ends stand off, clear of those of the stripes. */
  protected getEndExtension(): number {
    return px(2 * getHandleTouchRadius()) + 1
  }
  /** Indexes of the handles at the first and the last point of the axis. */
  protected getAxisEndIndexes(): [number, number] {
    const isLine = this.axis.localName === 'line'
    return isLine ? [1, 2] : [0, this.getAxisPath().arrSegments.length]
  }
  _extendAxisEndpointHandleDefs(handles: readonly DragHandleDef[]): void {
    const axis = this.getAxisPath()
    const [first, last] = this.getAxisEndIndexes()
    const extension = this.getEndExtension()
    const places = new Map([
      [first, -extension],
      [last, axis.getLength() + extension],
    ])
    for (const handle of handles) {
      const distance = places.get(handle.index ?? Number.NaN)
      if (handle.behavior !== HandleBehavior.endPointDrag || distance === undefined) continue
      handle.ptUser = axis.getAlignmentAtLength(distance)?.ptAlign
    }
  }

  /** When the edit ends, the streets of the layer are joined anew. */
  override transactionPending(transaction: ShapeTransaction): void {
    transaction.streetRecompute = true
    const layer = this.getParentLayerName()
    if (layer) transaction.addRecomputeLayer(layer)
  }

  /** Gives the stretch between two points of a stripe a section of its own. */
  abstract stripePaintPartialByKey(
    key: number,
    part: StripePart,
    from: PointLike,
    to: PointLike,
    pattern: StripePattern,
  ): void
  onStripePaintPartial(
    key: number,
    part: StripePart,
    pattern: StripePattern,
    from: PointLike,
    to: PointLike,
  ): ShapeCommand[] {
    this.selectUnlessSelected()
    return changeShape(this, (shape) => shape.stripePaintPartialByKey(key, part, from, to, pattern))
  }

  /** Whatever else was selected isn't any more. */
  selectUnlessSelected(): void {
    const { diagramManager } = kavri
    if (diagramManager.isShapeSelected(this.getId())) return
    diagramManager.shapesUnselectAll()
    diagramManager.shapeSelectById(this.getId())
  }
  protected refreshMarksIfSelected(): void {
    if (kavri.diagramManager.isShapeSelected(this.getId())) this.selectionMarksRefresh()
  }
}
