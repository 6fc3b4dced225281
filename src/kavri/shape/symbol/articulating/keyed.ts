import { HandleBehavior, kvrAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { DragHandleDef } from '../../DragHandleDef'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _ShapeBase } from '../../ShapeBase'

/** Keeps the indices of their handles apart from those of the box. */
const FIRST_INDEX = 100

/** What a multi-part symbol knows by a key, and may show one handle of: a jointed part, or its projection. */
export abstract class KeyedPart extends compose(_ShapeBase, _MixinCore, _MixinLifeCycle) {
  override initStart(): boolean {
    return this.initCoreMixin()
  }

  /** 0 when it has none. */
  getKey(): number {
    return Number.parseInt(this.node.getAttribute(kvrAttr.key) ?? '', 10) || 0
  }

  protected keyedHandleDef(ptUser: GeomPoint | null | undefined, priority: number): DragHandleDef[] {
    const key = this.getKey()
    if (!key || !ptUser) return []
    const index = key + FIRST_INDEX
    const behavior = HandleBehavior.rotate
    return [this.createHandleDef(index, { index, behavior, priority, ptUser, componentKey: String(key) })]
  }
}
