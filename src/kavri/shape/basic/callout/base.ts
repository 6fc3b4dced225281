/*
 * Holds what callouts share: a leader line as the core, with a box, text and arrowhead that follow
 * it. Length, end points and moves are passed on to the leader, and the other parts are then
 * brought up to date by `refreshNonCoreElements`. The box keeps only its rotation and position as
 * its own, and may be absent. A change to the leader that skips the refresh would leave the other
 * parts behind.
 */
import { type _PosnBase, PosnCallout } from '../../../position'
import { calloutBoxType, kvrMeta, role, strokePattern, terminatorStyle, terminatorType } from '../../../tenum'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinTerminators } from '../../mixins/_MixinTerminators'
import { _MixinText } from '../../mixins/_MixinText'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import { _ShapeBase } from '../../ShapeBase'
import { getViewFontSize } from '../../viewFontSize'
import type { Rect } from '../closed/rect'
import type { Line } from '../line'
import { CALLOUT_LINE_WIDTH } from './create'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinText,
  _MixinLineStyle,
  _MixinTransparency,
  _MixinTerminators,
  _MixinViewVisibility,
)

/** A leader from what the callout points to, its tip, to the middle of its box. */
export abstract class CalloutBase extends Base {
  override version = 1

  get leader(): Line {
    return this.coreAgent as unknown as Line
  }
  get box(): Rect | undefined {
    return this.getComponentAgent<Rect>(role.calloutRect)
  }

  override initStart(): boolean {
    // The core must have been set up by the mixin before `leader` can be asked whether it behaves
    // as a line.
    return this.initCoreMixin() && typeof this.leader.setPointStart === 'function'
  }
  override initNew(): boolean {
    const defaults = {
      [kvrMeta.strokePattern]: strokePattern.solid,
      [kvrMeta.terminatorType]: terminatorType.startOnly,
      [kvrMeta.terminatorStyle]: terminatorStyle.arrowSimple,
      [kvrMeta.terminatorWidth]: this.getTerminatorProportions().usual * CALLOUT_LINE_WIDTH,
      [kvrMeta.calloutBoxType]: calloutBoxType.box,
      [kvrMeta.autoNumber]: false,
    }
    for (const [key, value] of Object.entries(defaults)) this.setMetadata(key, value)
    // Comes after the defaults, since the arrowhead width set there belongs to a line of
    // `CALLOUT_LINE_WIDTH` and a new line width carries it along in proportion. A font size of 12
    // gives a line of 2.4; without a size the line stays as created.
    const size = this.getInitialFontSize()
    if (size) this.setLineWidth(size / 5)
    return true
  }
  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }
  override getTerminatorProportions() {
    // In line widths: a line of 4 usually has an arrowhead of 20, and none narrower than 8.
    return { least: 2, usual: 5 }
  }

  getLength(): number {
    return this.leader.getLength()
  }
  getPointStart(): GeomPoint {
    return this.leader.getPointStart()
  }
  getPointStop(): GeomPoint {
    return this.leader.getPointStop()
  }
  /** The ends never meet. */
  setPointStart(point: PointLike): void {
    // A point equal to the other end is ignored without notice, and the callout stays as it was.
    if (this.getPointStop().isEqual(point)) return
    this.leader.setPointStart(point)
    this.refreshNonCoreElements()
  }
  setPointStop(point: PointLike): void {
    if (this.getPointStart().isEqual(point)) return
    this.leader.setPointStop(point)
    this.refreshNonCoreElements()
  }

  override offset(dx: number, dy: number): void {
    // Both ends move alike, so they cannot come to meet and need no check here.
    this.leader.offset(dx, dy)
    this.refreshNonCoreElements()
  }
  /** Only the box turns, with the text in it. */
  override getRotation(): number {
    return this.box?.getRotation() ?? 0
  }
  override getPosition(): PosnCallout {
    return new PosnCallout({ core: this.leader.getPosition(), rectangle: this.box?.getPosition() })
  }
  override setPosition(record: _PosnBase): void {
    const { core, rectangle } = record as PosnCallout
    this.leader.setPosition(core)
    // The rectangle is missing from a position taken while there was no box. The leader is placed
    // first and the refresh comes last, so that it works from both.
    if (rectangle) this.box?.setPosition(rectangle)
    this.refreshNonCoreElements()
  }
}
