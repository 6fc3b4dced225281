/*
 * Keeps stroke and fill in one colour by sending the stroke and fill setters through
 * setPrimaryColor, which writes both attributes.
 */
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'

/** A shape of one colour, which is stroke and fill at once. */
export const _MixinStrokeOnly = mixin<unknown, _ShapeBase>([], (Base) => {
  abstract class StrokeOnly extends Base {
    /**
     * The stroke alone can answer, as the setters give the fill the same colour.
     */
    override getPrimaryColor() {
      return this.getStrokeColor()
    }
    override setPrimaryColor(color: string | undefined) {
      this.setShapeAttr('stroke', color)
      this.setShapeAttr('fill', color)
    }
    override setStrokeColor(color: string | undefined) {
      this.setPrimaryColor(color)
    }
    override setFillColor(color: string | undefined) {
      this.setPrimaryColor(color)
    }
  }
  return StrokeOnly
})
