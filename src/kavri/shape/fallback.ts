import { registerShape } from './agents'
import { compose } from './mixin'
import { _MixinTransformMatrix } from './mixins/_MixinTransformMatrix'
import { _ShapeBase } from './ShapeBase'

/** The agent of elements without a behaviour of their own: it places them by their transform. */
export class Fallback extends compose(_ShapeBase, _MixinTransformMatrix) {}

registerShape('fallback', Fallback)
