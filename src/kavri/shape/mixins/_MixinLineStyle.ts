import { kvrMeta, type StrokePattern, svgAttr } from '../../tenum'
import { getStrokePattern } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import { hasMixin, mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'

/** Line width and pattern. The dashes are derived from both, and grow with the width. */
export interface WithLineStyle {
  getLineWidth(): number
  /** Without a width, the shape takes that of what it is in. */
  setLineWidth(width: number | undefined): void
  getStrokePattern(): StrokePattern | undefined
  setStrokePattern(pattern: StrokePattern | undefined): void
}

export const _MixinLineStyle = mixin<WithLineStyle, _ShapeBase>([], (Base) => {
  abstract class LineStyle extends Base implements WithLineStyle {
    getLineWidth() {
      return Number.parseFloat(this.getEffectiveAttribute(svgAttr.strokeWidth) ?? '') || 0
    }
    setLineWidth(width: number | undefined) {
      this.setShapeAttr(svgAttr.strokeWidth, width)
      this.setStrokePattern(this.getStrokePattern())
    }

    getStrokePattern() {
      return this.getMetadata<StrokePattern>(kvrMeta.strokePattern)
    }
    setStrokePattern(pattern: StrokePattern | undefined) {
      if (this.getEffectiveAttribute(svgAttr.strokeWidth)) {
        this.setShapeAttr(svgAttr.strokeDashArray, getStrokePattern(pattern, this.getLineWidth()))
      }
      if (pattern !== this.getStrokePattern()) this.setMetadata(kvrMeta.strokePattern, pattern)
    }

    /** Dashes go only to a shape that also knows their pattern. */
    override copyAttributeTo(target: SVGElement, name: string) {
      if (name !== svgAttr.strokeDashArray) return super.copyAttributeTo(target, name)
      const agent = agentOf(target)
      if (!hasMixin(agent, _MixinLineStyle) || !super.copyAttributeTo(target, name)) return false
      agent.setMetadata(kvrMeta.strokePattern, this.getStrokePattern())
      return true
    }
  }
  return LineStyle
})
