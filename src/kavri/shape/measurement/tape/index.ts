/*
 * Shows a line as a measuring tape, with a band and scale that are rebuilt from it. The core line,
 * through its own Line agent, holds the two points; length, direction and box are derived from
 * them. Whatever changes the points, the colour, the unit or the zoom ends in
 * refreshNonCoreElements, which replaces the whole scale. The zoom acts through the sizes field,
 * which onResolutionChange fills.
 */
import { type Frame, pointInFrame } from '../../../measuring/markers'
import { agentName, Color, kvrMeta, MeasuringTapeSizes, role } from '../../../tenum'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { toDegrees } from '../../../utility/UtilityMath'
import { agentOf, registerShape } from '../../agents'
import { Line } from '../../basic/line'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinResolutionDependent } from '../../mixins/_MixinResolutionDependent'
import { _MixinStrokeOnly } from '../../mixins/_MixinStrokeOnly'
import { _MixinText } from '../../mixins/_MixinText'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import { boxAround } from '../../partBoxes'
import { replacePart } from '../../parts'
import { _ShapeBase, type PointsToUnits } from '../../ShapeBase'
import { getViewFontSize } from '../../viewFontSize'
import { createScale, type TapeSizes } from './scale'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinText,
  _MixinStrokeOnly,
  _MixinViewVisibility,
  _MixinResolutionDependent,
)

/** A straight band with a scale in the unit of measure, as wide on the screen at every zoom. */
export class MeasuringTape extends Base {
  override version = 1
  override propertyUI = 'MeasuringTapePropertyUI'
  /**
   * In user units, and all 0 until the first onResolutionChange.
   */
  private sizes: TapeSizes = { stroke: 0, font: 0, tick: 0, leastDistance: 0 }

  private get line(): Line {
    return agentOf(this.core, Line)
  }

  override initStart(): boolean {
    // The core must be a line element, since the geometry methods hand it to the Line agent.
    return this.initCoreMixin() && this.core.localName === 'line'
  }
  override initNew(): boolean {
    this.setMetadata(kvrMeta.tapeColor, Color.yellow)
    return true
  }

  getLength(): number {
    return this.line.getLength()
  }
  getPointStart(): GeomPoint {
    return this.line.getPointStart()
  }
  getPointStop(): GeomPoint {
    return this.line.getPointStop()
  }
  /**
   * The scale is a separate element that doesn't follow the line, so each change of a point has to
   * draw it again.
   */
  setPointStart(point: PointLike): void {
    this.line.setPointStart(point)
    this.refreshNonCoreElements()
  }
  setPointStop(point: PointLike): void {
    this.line.setPointStop(point)
    this.refreshNonCoreElements()
  }
  override offset(dx: number, dy: number): void {
    this.line.offset(dx, dy)
    this.refreshNonCoreElements()
  }

  /**
   * Places on the tape are given as distances along it and across it. The origin is the start
   * point and the rotation, in degrees, points to the stop.
   */
  private getFrame(): Frame {
    const zero = this.getPointStart()
    return { zero, rotation: toDegrees(zero.AngleFromHorizontal(this.getPointStop())) }
  }
  /** Around the band. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const [frame, { tick }] = [this.getFrame(), this.sizes]
    // The box is spanned by the two ends, each a cut across the band that reaches one tick to
    // either side. A level tape of length 100 with a tick of 5 gives 100 by 10.
    const edges = [0, this.getLength()].map(
      (along) => new GeomRect(pointInFrame(frame, along, tick), pointInFrame(frame, along, -tick)),
    )
    return boxAround(edges)
  }

  getTapeColor(): string {
    // A tape without a stored colour is drawn in the colour that new ones get.
    return this.getMetadata<string>(kvrMeta.tapeColor) ?? Color.yellow
  }
  setTapeColor(color: string): void {
    this.setMetadata(kvrMeta.tapeColor, color)
    this.refreshNonCoreElements()
  }
  /** The widths of its lines are the tape's own business. */
  setLineWidth(_width: number, noRefresh = false): void {
    // The width is ignored, but a refresh still follows unless the caller declines it.
    if (!noRefresh) this.refreshNonCoreElements()
  }

  override onResolutionChange(toUserUnits: PointsToUnits): void {
    const points = MeasuringTapeSizes
    this.sizes = {
      stroke: toUserUnits(points.strokeWidthSizePt, points.minStrokeWidthSizePx),
      font: toUserUnits(points.fontSizePt),
      tick: toUserUnits(points.majorUnitTickLengthPt),
      leastDistance: toUserUnits(points.minMinorMeasurementLengthPts),
    }
    this.refreshNonCoreElements()
  }
  override onUOMChange(): void {
    this.refreshNonCoreElements()
  }
  /** Zoom and unit may have changed while the tape was out of the drawing. */
  override onShapeAdd(): boolean {
    this.forceResolutionChange()
    return true
  }

  override refreshNonCoreElements(): void {
    const length = this.getLength()
    // Without a length there is no direction to lay a scale along. A scale that is already there
    // stays until the tape has a length again.
    if (!length) return
    const scale = createScale(this.getFrame(), length, this.getTapeColor(), this.sizes)
    // The new scale goes right after the core and so is painted over the line. The text is placed
    // last, when the scale is in the node.
    replacePart(this.node, role.measuringTape.measuringTape, scale, (made) => this.core.after(made))
    this.refreshTextPlacement()
  }

  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override supportsMeasurementPointSnap(): boolean {
    return true
  }
}

registerShape(agentName.measuringTape, MeasuringTape)
