import type { BoxLike } from '../../../utility/GeomRect'
import { GeomRect } from '../../../utility/GeomRect'
import { agentOf } from '../../agents'
import { toBox } from '../../base/box'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinSegmentEdits } from '../../mixins/_MixinSegmentEdits'
import { _MixinText } from '../../mixins/_MixinText'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import { _ShapeBase, type StoreArguments } from '../../ShapeBase'
import type { ClusterCore } from './core'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinText,
  _MixinLineStyle,
  _MixinTransparency,
  _MixinViewVisibility,
  _MixinSegmentEdits,
)

/** What a cluster leaves to its core. */
export abstract class ClusterBase extends Base {
  protected get inner(): ClusterCore {
    return this.coreAgent
  }

  override getPropertyUI(): string | undefined {
    return this.inner.getPropertyUI() ?? super.getPropertyUI()
  }
  override canAlignToMap(): boolean {
    return this.inner.canAlignToMap()
  }
  alignToMap(): void {
    this.inner.alignToMap?.()
    this.refreshNonCoreElements()
  }
  getLocation(): object | undefined {
    return this.inner.getLocation?.()
  }
  getXScale(): number {
    return this.inner.getXScale?.() ?? 0
  }
  getYScale(): number {
    return this.inner.getYScale?.() ?? 0
  }
  override canAutoNumber(): boolean {
    return this.inner.canAutoNumber()
  }
  override canBeInsideStructure(): boolean {
    return this.inner.canBeInsideStructure()
  }
  override canConvertToStreet(): boolean {
    return this.inner.canConvertToStreet()
  }
  override canUngroup(): boolean {
    return this.inner.canUngroup()
  }
  getPreserveAspectRatio(): boolean {
    return this.inner.getPreserveAspectRatio?.() ?? false
  }
  setPreserveAspectRatio(keep: boolean): void {
    this.inner.setPreserveAspectRatio?.(keep)
  }
  override getSupportedTextPositions(): number[] {
    return this.inner.getSupportedTextPositions?.() ?? []
  }
  override onChangeRedo(): boolean {
    return this.inner.onChangeRedo?.() ?? true
  }
  override notifyAdded(isFirstTime?: boolean): void {
    super.notifyAdded(isFirstTime)
    this.inner.notifyAdded(isFirstTime)
  }
  override notifyStoring(): void {
    this.inner.notifyStoring?.()
  }
  override beforeStore(...output: StoreArguments): void {
    super.beforeStore(...output)
    this.inner.beforeStore?.(...output)
  }
  override isReadyToStore(): boolean {
    return super.isReadyToStore() && !this.inner.beforeStore
  }

  override offset(dx: number, dy: number): void {
    this.inner.offset(dx, dy)
    this.refreshNonCoreElements()
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    const box = this.inner.getBoundingBox()
    const text = this.getTextChild()
    const textBox = text?.parentNode === this.node ? agentOf(text).getBoundingBox() : undefined
    if (!box) return undefined
    return toBox(textBox && !textBox.IsRectEmpty() ? new GeomRect().AccumRect(box).IncludeRect(textBox) : box)
  }
}
