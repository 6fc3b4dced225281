import { svgAttr } from '../../tenum'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'

export interface WithTransparency {
  /** Whole percent. */
  getTransparency(): number
  /** What isn't a percentage counts as 0. */
  setTransparency(percent: number | string): void
}

export const _MixinTransparency = mixin<WithTransparency, _ShapeBase>([], (Base) => {
  abstract class Transparency extends Base implements WithTransparency {
    getTransparency() {
      const opacity = Number.parseFloat(this.node.getAttribute(svgAttr.opacity) ?? '1')
      return Number.isNaN(opacity) ? 0 : Math.round(100 - 100 * opacity)
    }
    setTransparency(percent: number | string) {
      const value = Number(percent)
      this.setShapeAttr(svgAttr.opacity, value >= 0 && value <= 100 ? 1 - value / 100 : 1)
    }
  }
  return Transparency
})
