/*
 * Holds the path of a line and the defaults it starts with. The core element carries the geometry,
 * and its agent, reached through path, answers for length and ends. Changes of the geometry go to
 * the path first and are followed by refreshNonCoreElements, which subclasses use to make the seen
 * parts again.
 */
import { kvrMeta, strokePattern, svgAttr, terminatorType, textPosition } from '../../../tenum'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinSegmentEdits } from '../../mixins/_MixinSegmentEdits'
import { _MixinStrokeOnly } from '../../mixins/_MixinStrokeOnly'
import { _MixinTerminators } from '../../mixins/_MixinTerminators'
import { _MixinText } from '../../mixins/_MixinText'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import type { PathCore } from '../../pathCore'
import { _ShapeBase } from '../../ShapeBase'
import { getViewFontSize } from '../../viewFontSize'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinText,
  _MixinLineStyle,
  _MixinStrokeOnly,
  _MixinTerminators,
  _MixinViewVisibility,
  _MixinSegmentEdits,
)

/** The path that the line is drawn along. */
export interface AxialCore extends PathCore {
  setPointStart(point: PointLike): void
  setPointStop(point: PointLike): void
}

/** A line and its parts: the path itself is only there to be hit, what is seen is made along it. */
export abstract class AxialBase extends Base {
  override version = 3

  /**
   * The cast is unchecked here; initStart has made sure that the core can move its ends.
   */
  get path(): AxialCore {
    return this.coreAgent as unknown as AxialCore
  }

  /**
   * The core has to be found before path can be asked. A core whose agent has no setPointStart
   * makes the start fail.
   */
  override initStart(): boolean {
    return this.initCoreMixin() && typeof this.path.setPointStart === 'function'
  }
  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.terminatorType, terminatorType.none)
    this.setMetadata(kvrMeta.showLength, false)
    this.setMetadata(kvrMeta.showInterval, false)
    this.initializeTextPosition(textPosition.topMiddle)
    // A text size of 10 gives a line width of 2. Without a size from the view, the width stays as
    // it is.
    const size = this.getInitialFontSize()
    if (size) this.setLineWidth(size / 5)
    return true
  }
  /**
   * Lines stored before version 2 have no setting for tick marks and get them switched off. The
   * cap is set whatever the version, as other caps would stick out past the ends.
   */
  override upgrade(storedVersion: number): boolean {
    if (storedVersion < 2) this.setMetadata(kvrMeta.showInterval, false)
    this.node.setAttribute(svgAttr.strokeLineCap, 'butt')
    return true
  }

  getLength(): number {
    return this.path.getLength()
  }
  getPointStart(): GeomPoint | null {
    return this.path.getPointStart()
  }
  getPointStop(): GeomPoint | null {
    return this.path.getPointStop()
  }
  /**
   * Moving the path alone would leave arrowheads, ticks and text at the old place, hence the
   * refresh after it.
   */
  setPointStart(point: PointLike): void {
    this.path.setPointStart(point)
    this.refreshNonCoreElements()
  }
  setPointStop(point: PointLike): void {
    this.path.setPointStop(point)
    this.refreshNonCoreElements()
  }
  override offset(dx: number, dy: number): void {
    this.path.offset(dx, dy)
    this.refreshNonCoreElements()
  }

  override getSupportedTextPositions(): number[] {
    const { topLeft, topMiddle, topRight, bottomRight, bottomMiddle, bottomLeft } = textPosition
    return [topLeft, topMiddle, topRight, bottomRight, bottomMiddle, bottomLeft]
  }
  /**
   * Undefined when the view gives no size; callers must have a fallback.
   */
  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }
}
