import { type FlipType, flipType } from '../../tenum'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'

export interface WithFlip {
  /** What a mirror in the shape's own frame must do so that the user sees the flip asked for. */
  adjustFlipTypeForRotation(kind: FlipType): FlipType
}

export const _MixinFlip = mixin<WithFlip, _ShapeBase>([], (Base) => {
  abstract class Flip extends Base implements WithFlip {
    override canFlip() {
      return true
    }
    override flip(_kind: FlipType) {}

    adjustFlipTypeForRotation(kind: FlipType) {
      const rotation = this.getRotation()
      const onItsSide = (rotation > 45 && rotation < 135) || (rotation > 225 && rotation < 315)
      if (!onItsSide) return kind
      return kind === flipType.vertical ? flipType.horizontal : flipType.vertical
    }
  }
  return Flip
})
