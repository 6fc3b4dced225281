import { clusterTextPosition } from '../../tenum'
import type { GeomAlignRect } from '../../utility/GeomAlignRect'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import type { WithCore } from './_MixinCore'
import type { WithText } from './_MixinText'
import { placeOnPerimeter } from './perimeterText'

/** The label stands outside one side of the core, or over it. */
export interface WithPerimeterText {
  /** Whether a label inside the shape sizes itself. */
  getAutoTextSize?(): boolean
  /** The middles of the sides that a label of that size stands beside: left, bottom, right, top. */
  getTextAnchors(size: number, length: number): GeomPoint[]
}

type Needs = _ShapeBase & WithCore & WithText & { getLineWidth?(): number }

export const _MixinPerimeterText = mixin<WithPerimeterText, Needs>([], (Base) => {
  abstract class PerimeterText extends Base implements WithPerimeterText {
    getAutoTextSize?(): boolean

    /** A label inside the shape keeps its size when all texts are resized. */
    override adjustTextSize(factor: number, role?: string) {
      const inside = this.getTextPosition() === clusterTextPosition.centerPosition
      if (!inside || this.getAutoTextSize?.() !== false) super.adjustTextSize(factor, role)
    }

    getTextAnchors(_size: number, _length: number) {
      const box = new GeomRect(this.coreAgent.getUntransformedBoundingBox())
      return box.getTransformedSegmentMidPoints(this.coreAgent.getTransformMatrix())
    }
    override getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
      const box = new GeomRect(this.coreAgent.getUntransformedBoundingBox())
      return placeOnPerimeter({
        position: this.getTextPosition(),
        middles: this.getTextAnchors(size, length),
        size,
        length,
        lineWidth: this.getLineWidth?.() ?? 0,
        centered: { width: box.Width(), height: box.Height(), alignHorz: 'center', alignVert: 'center' },
      })
    }
  }
  return PerimeterText
})
