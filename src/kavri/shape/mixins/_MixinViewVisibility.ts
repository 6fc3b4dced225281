import { kvrMeta, role, svgAttr } from '../../tenum'
import { kavri } from '../engine'
import { mixin } from '../mixin'
import { asView } from '../roles'
import type { _ShapeBase, StoreArguments } from '../ShapeBase'
import type { WithLifeCycle } from './_MixinLifeCycle'

/** The key of the diagram without an active view. */
const NO_VIEW = 0

/** Shows the shape only in some of the diagram's views. Views go by their keys. */
export interface WithViewVisibility {
  /** The views that show the shape; nothing when all do. */
  getVisibility(): number[] | undefined
  /** A list with "all" in it stands for every view. */
  setVisibility(keys: (number | string)[] | undefined): void
  isVisibleInView(key: number): boolean
  applyVisibilityForView(key: number): void
  beforeStore(...output: StoreArguments): void
  isReadyToStore(): boolean
}

export const _MixinViewVisibility = mixin<WithViewVisibility, _ShapeBase & WithLifeCycle>([], (Base) => {
  abstract class ViewVisibility extends Base implements WithViewVisibility {
    getVisibility() {
      const keys = this.getMetadata<number[]>(kvrMeta.view)
      // A list whose views are all gone would hide the shape for good.
      const isThere = (key: number) => key === NO_VIEW || kavri.diagramManager.findViewShapeByKey(key)
      return Array.isArray(keys) && keys.some(isThere) ? keys : undefined
    }
    setVisibility(keys: (number | string)[] | undefined) {
      this.setMetadata(kvrMeta.view, keys?.includes('all') ? undefined : keys)
      this.applyVisibilityForView(activeViewKey() ?? NO_VIEW)
    }
    isVisibleInView(key: number) {
      return this.getVisibility()?.includes(key) ?? true
    }
    override isVisibleInActiveView() {
      return !this.getVisibility() || this.isVisibleInView(activeViewKey() ?? NO_VIEW)
    }
    override isSelectable() {
      return this.isVisibleInActiveView()
    }

    applyVisibilityForView(key: number) {
      this.show(this.isVisibleInView(key))
      if (!this.isVisibleInView(key)) kavri.diagramManager.shapeUnselectById(this.getId())
    }
    private show(visible: boolean) {
      this.setShapeAttr(svgAttr.display, visible ? undefined : 'none')
    }

    override initExisting() {
      const succeeded = super.initExisting()
      this.show(this.isVisibleInActiveView())
      return succeeded
    }
    /** A shape drawn in a view belongs to that view. */
    override drawComplete() {
      super.drawComplete()
      const key = activeViewKey()
      if (this.hasOwnVisibility()) this.setVisibility(key === undefined ? undefined : [key])
    }
    override notifyAdded(flag?: boolean) {
      super.notifyAdded(flag)
      if (this.hasOwnVisibility()) this.setVisibility(undefined)
    }
    private hasOwnVisibility() {
      return this.hasViewVisibility() || !!this.getComponentAgent(role.core)?.hasViewVisibility()
    }

    override beforeStore(...output: StoreArguments) {
      super.beforeStore?.(...output)
      const [, , options] = output
      this.show(this.isVisibleInView(options?.viewKey ?? NO_VIEW))
    }
    override isReadyToStore() {
      return !super.beforeStore && !this.getVisibility() && !this.node.hasAttribute(svgAttr.display)
    }
  }
  return ViewVisibility
})

function activeViewKey(): number | undefined {
  return asView(kavri.diagramManager.findActiveView())?.getKey()
}
