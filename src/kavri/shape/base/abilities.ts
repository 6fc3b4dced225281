import {
  kvrMeta,
  type ResizeHandleType,
  resizeHandleType,
  type StretchLimits,
  type SymbolAlign,
  shapeOrder,
  stretchLimits,
} from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { _MixinMetadata } from '../_MixinMetadata'

/** What the editor may do with a shape. The answers here are those of a plain shape. */
export abstract class Abilities extends _MixinMetadata {
  isSelectable(): boolean {
    return true
  }
  isVisibleInActiveView(): boolean {
    return true
  }
  hasViewVisibility(): boolean {
    return false
  }
  isGroupable(): boolean {
    return false
  }
  canUngroup(): boolean {
    return false
  }
  canDelete(): boolean {
    return true
  }
  canCutCopy(): boolean {
    return true
  }
  /** Whether a drag with the Ctrl key copies the shape. */
  isCloneable(): boolean {
    return true
  }
  canArrange(): boolean {
    return true
  }
  /** Whether bringing to front acts on the selected component instead of the shape. */
  canArrangeSelf(): boolean {
    return false
  }
  canFlip(): boolean {
    return false
  }
  canAttachText(): boolean {
    return false
  }
  canAutoNumber(): boolean {
    return false
  }
  getAutoNumber(): boolean {
    return false
  }
  canSetProfile(): boolean {
    return false
  }
  canSetClosedPathProfile(): boolean {
    return false
  }
  canConvertToStreet(): boolean {
    return false
  }
  canConnectWithStreets(): boolean {
    return false
  }
  canCrop(): boolean {
    return false
  }
  canScale(): boolean {
    return false
  }
  /** Whether a press held down draws freehand. */
  canDrawContinuous(): boolean {
    return true
  }
  canBeInsideStructure(): boolean {
    return true
  }
  canAlignToMap(): boolean {
    return false
  }
  isAlignable(): boolean {
    return false
  }
  /** The layer that the shape must go to; the active one when there is none. */
  constrainedToLayer(): string | undefined {
    return undefined
  }
  hasProperties(): boolean {
    return true
  }
  supportsDrawResume(): boolean {
    return false
  }
  /** Whether moves, drags, rotations and flips act on the shape. */
  supportsFullShapeEditorOps(): boolean {
    return true
  }
  supportsMeasurementPointSnap(): boolean {
    return false
  }
  isDropTarget(_kind: string, _subKind: string, _pt: GeomPoint): boolean {
    return false
  }

  getCanRing(): boolean {
    return !!this.getRingNextSymbolName()
  }
  /** The symbol that shows the next aspect of this one. */
  getRingNextSymbolName(): string | undefined {
    return undefined
  }

  canControlResizing(): boolean {
    const type = this.getResizeHandleType()
    return !!type && type !== resizeHandleType.none
  }
  getResizeHandleType(): ResizeHandleType | undefined {
    return this.getMetadata(kvrMeta.resizeHandleType)
  }
  getShowResizeHandles(): boolean {
    return this.getMetadata(kvrMeta.showResizeHandles) ?? true
  }
  setShowResizeHandles(show: boolean): void {
    this.setMetadata(kvrMeta.showResizeHandles, show)
  }

  getStretchLimits(): StretchLimits {
    return this.getMetadata<StretchLimits>(kvrMeta.stretchLimits) || stretchLimits.locked
  }
  setStretchLimits(limits: string): void {
    if (Object.hasOwn(stretchLimits, limits)) this.setMetadata(kvrMeta.stretchLimits, limits)
  }

  /** Shapes of a higher group lie above those of a lower one. */
  getOrderGroup(): number {
    const group = this.getMetadata<number>(kvrMeta.orderGroup)
    return Number.isInteger(group) ? group! : shapeOrder.defaultOrder
  }
  setOrderGroup(group: number): void {
    this.setMetadata(kvrMeta.orderGroup, group)
  }

  /** What the shape aligns itself to. */
  getSymbolAlign(): SymbolAlign | undefined {
    return this.getMetadata(kvrMeta.symbolAlign)
  }
}
