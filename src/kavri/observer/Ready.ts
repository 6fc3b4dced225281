import { kavri } from '../kavri'
import type { ClickTarget } from '../shape/types'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { shiftKeyOnly } from '../utility/UtilityKeys'
import { _ObserverBase, setCursor, type UserEvent } from './_ObserverBase'

/** The mode at rest: clicks select, and all other modes start from here. */
export class Ready extends _ObserverBase {
  /** What the press took hold of, until it becomes a click or a drag. */
  lButtonClickTarget: ClickTarget | null = null

  override activate(): void {
    super.activate()
    this.reset()
    setCursor()
  }

  reset(): void {
    this.lButtonClickTarget = null
  }

  override onMouseDown(event: UserEvent): void {
    this.lButtonClickTarget = this.getClickTarget(event)
  }

  /** The move that turns a press into a drag selects what it takes along. */
  override onMouseMove(event: UserEvent): void {
    const { targetType, idShape } = this.lButtonClickTarget ?? {}
    // A handle takes nothing along once its shape isn't selected any more.
    if (!targetType || targetType === 'handle') return
    if (idShape && kavri.diagramManager.isShapeSelected(idShape)) return
    if (!shiftKeyOnly(event)) kavri.diagramManager.shapesUnselectAll()
    if (!idShape) return
    publish(Topic.shapeSelectByIdNoRefresh, idShape)
    kavri.diagramManager.publishSelectionChanged()
  }

  override onMouseUp(event: UserEvent): void {
    const target = this.lButtonClickTarget
    this.reset()
    if (target?.targetType === 'pan') publish(Topic.shapeUnselectAll)
    if (target?.targetType === 'shape' && target.idShape) this.clickShape(event, target.idShape)
  }

  private clickShape(event: UserEvent, idShape: string): void {
    const isSelected = kavri.diagramManager.isShapeSelected(idShape)
    if (isSelected && shiftKeyOnly(event)) publish(Topic.shapeUnselect, idShape)
    else if (isSelected) publish(Topic.shapeNotifyMouseUp, event, idShape)
    else {
      if (!shiftKeyOnly(event)) kavri.diagramManager.shapesUnselectAll()
      publish(Topic.shapeSelectById, idShape)
    }
  }

  override onMouseDblClick(event: UserEvent): void {
    const { targetType, idShape } = this.lButtonClickTarget ?? {}
    if (targetType !== 'shape' || !idShape) return
    if (!kavri.diagramManager.isShapeSelected(idShape)) {
      kavri.diagramManager.shapesUnselectAll()
      publish(Topic.shapeSelectById, idShape)
    }
    publish(Topic.shapeNotifyMouseDblClick, event, idShape)
  }

  /** Typing writes into the one selected shape that carries text. */
  override onKeyPress(event: KeyboardEvent): boolean {
    return kavri.transactor.selectedShapeKeyPress(event)
  }
}
